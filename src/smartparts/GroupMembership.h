// How smart parts join the aisles and the groups of coolers of a room. Which of them a part can join are the group rows
// of its `attachRules`; GOGenericObject calls all of this.
#pragma once

#include <array>

#include "model/PRJGroup.h"

class PRJTransfObj;
namespace zyndata {
class DataChangeRecord;
class Exchange;
class LocationDataSet;
}  // namespace zyndata

bool canJoinGroups(const PRJTransfObj& part);

// Lets a data set show the groups that the part can join. A selection of different parts shares a plain one.
void offerGroups(zyndata::LocationDataSet& set, const PRJTransfObj& part);

// The rows of the groups that the part can join. The resolver hears of each membership that begins or ends. A part that
// may not be in a cold and a hot aisle at once leaves the one when it joins the other.
void exchangeGroups(zyndata::Exchange& x, zyndata::LocationDataSet& set, PRJTransfObj& part);

// At its end, names in the record the kinds of groups that the part has joined or left meanwhile.
class GroupChanges {
 public:
  GroupChanges(const PRJTransfObj& part, zyndata::DataChangeRecord& record);
  GroupChanges(const GroupChanges&) = delete;
  GroupChanges& operator=(const GroupChanges&) = delete;
  ~GroupChanges();

 private:
  using Groups = std::array<const PRJGroup*, static_cast<std::size_t>(GroupKind::cooler) + 1>;
  Groups present() const;

  const PRJTransfObj& part_;
  zyndata::DataChangeRecord& record_;
  Groups before_;
};
