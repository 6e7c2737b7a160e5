// The groups of a room that an airflow object belongs to: aisles, their sub-groups, and the group of a cooling unit. It
// stands inside the data set of objects that can join one.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/DataSet.h"
#include "data/ListedChoice.h"
#include "data/References.h"

namespace zyndata {

// The choice of one group of a kind, or of none.
class CIGroupAttachmentProperty : public Cloned<CIGroupAttachmentProperty, ListedChoice<NamedId>> {
 public:
  CIGroupAttachmentProperty(DataSet& owner, unsigned id, std::string_view name, unsigned kind);

  void initGroup(const PRJGroup* group);  // the first load wins
  void setGroup(const PRJGroup* group);   // as a change
  bool getModifiedGroup(PRJGroup*& group) const;
  const GroupId& getGroupId() const { return group_; }
  std::string getDisplayName(bool& hasGroup) const;
  // For property sheets that keep the last list on show.
  void selectCurrentChoice() { value = positionOf(group_.getId()); }

  bool merge(const Property& other) override;
  bool copyValue(const Property& from) override;

 protected:
  std::vector<NamedId> list(unsigned& chosen) const override;
  void choose(const NamedId& entry) override;
  std::optional<std::vector<NamedId>> find(std::string_view name) const override;

 private:
  GroupId group_;
};

class GroupAttachmentDataSet : public Cloned<GroupAttachmentDataSet, DataSet> {
 public:
  explicit GroupAttachmentDataSet(AttributeResolver* resolver);

  CIGroupAttachmentProperty hotAisle{*this, 1280, "hotAisleGroup", 0};
  CIGroupAttachmentProperty hotAisleSub{*this, 1281, "hotAisleSubGroup", 2};
  CIGroupAttachmentProperty coldAisle{*this, 1282, "coldAisleGroup", 1};
  CIGroupAttachmentProperty coldAisleSub{*this, 1283, "coldAisleSubGroup", 3};
  CIGroupAttachmentProperty cooler{*this, 1284, "coolerGroup", 4};

  void disableHotAisleGroups();
  void enableCoolerGroup() { cooler.setValid(true); }
  bool isCoolerGroupEnabled() const { return cooler.valid; }
  // Shows the kinds of which the project has groups. Called after the object has loaded its own.
  void updateGroupVisibility();
  void hideGroups() { groups_.setVisible(false); }
  LogicalGroup& getGroupsGroup() { return groups_; }

  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  LogicalGroup groups_{"groups", "Object"};
};

// A membership in an object's list of fields.
void load(CIGroupAttachmentProperty& setting, PRJGroup* field);
void keep(CIGroupAttachmentProperty& setting, PRJGroup* field);
bool take(const CIGroupAttachmentProperty& setting, PRJGroup*& field);

}  // namespace zyndata
