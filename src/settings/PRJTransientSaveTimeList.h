// The times, in seconds, at which a transient solution saves its results: ascending, and no two of them nearly equal.
// The project owns the list.
#pragma once

#include <cstddef>
#include <vector>

#include "model/PRJEntity.h"

namespace zyndata {
class SaveTimesListProperty;
}

class PRJTransientSaveTimeList : public PRJEntity {
 public:
  PRJTransientSaveTimeList() { setAvailabilityMask(emAnalysis); }
  PRJTransientSaveTimeList(const PRJTransientSaveTimeList& other) : PRJEntity(other), times_(other.times_) {
    setAvailabilityMask(thermalAnalysis);
  }
  PRJTransientSaveTimeList& operator=(const PRJTransientSaveTimeList&) = delete;

  void addSaveTime(float time);     // unless it is there already, or no finite number
  void removeSaveTime(float time);  // and what is nearly equal
  void clear() { times_.clear(); }

  std::size_t getCount() const { return times_.size(); }
  float getSaveTime(std::size_t index) const { return index < times_.size() ? times_[index] : 0; }
  const std::vector<float>& getSaveTimes() const { return times_; }
  void getSaveTimes(std::vector<double>& times) const;  // appends them

  // As the sheet of a transient solution lists them. Applying leaves the old list in `previous`, which undoes the
  // change, and tells the listener of each old and each new time.
  void fillDataSet(zyndata::SaveTimesListProperty& list) const;
  void applyDataSet(const zyndata::SaveTimesListProperty& next, zyndata::SaveTimesListProperty& previous);

  void accept(ZYNVisitor& visitor) override;
  std::ostream& print(std::ostream& stream) const override;

 private:
  std::vector<float> times_;
};
