// The time patches of a project, in the order in which they are applied. The list owns them.
#pragma once

#include <iosfwd>
#include <memory>
#include <vector>

#include "settings/PRJTimePatch.h"

namespace zyndata {
class DataSet;
class TransientListener;
}  // namespace zyndata

class PRJTimePatchList {
 public:
  explicit PRJTimePatchList(float tolerance = 1e-6f) : tolerance_(tolerance) {}

  // Refused when a patch has the serial already; the caller still owns it then.
  bool addPatch(std::unique_ptr<PRJTimePatch>&& patch);
  std::unique_ptr<PRJTimePatch> removePatch(const ZYNSerial& serial);  // null when there is none
  PRJTimePatch* findPatch(const ZYNSerial& serial) const;

  uint32_t getNumPatches() const { return static_cast<uint32_t>(patches_.size()); }
  PRJTimePatch* getPatch(int index) const;  // from 0; null past either end
  float getTolerance() const { return tolerance_; }

  // The patches of a transient solution, matched with those of the list by position. Applying leaves in `previous` all
  // patches as they were, which undoes the change, and tells the listener of the data set.
  void fillDataSet(zyndata::DataSet& set) const;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous);
  void truncate(std::size_t count, zyndata::TransientListener* listener);  // deletes those behind the first ones

  std::ostream& print(std::ostream& stream) const;

 private:
  std::vector<std::unique_ptr<PRJTimePatch>> patches_;
  float tolerance_;
};
