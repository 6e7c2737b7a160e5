// When the project's transient solution begins and ends, when its period does, and how close two time steps may come.
#pragma once

#include "records/TransientControlRecord.h"

class ZYNVisitor;

namespace zyndata {
class DataSet;
class Exchange;
}  // namespace zyndata

class PRJTransientControl {
 public:
  PRJTransientControl() = default;
  explicit PRJTransientControl(const TransientControlRecord& record) : record_(record) { record_.flag = 0; }

  void setRecord(const TransientControlRecord& record) { record_ = record; }
  const TransientControlRecord& getRecord() const { return record_; }
  TransientControlRecord& getRecord(TransientControlRecord& record) const { return record = record_; }
  void accept(ZYNVisitor& visitor);

  // Shown and taken by the timing of a transient solution. `previous` then undoes the change, and
  // the listener of the data set hears of it.
  void fillDataSet(zyndata::DataSet& set);
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous);
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set);

  float getTotalStartTime() const { return record_.totalStartTime; }
  float getTotalEndTime() const { return record_.totalEndTime; }
  float getPeriodStartTime() const { return record_.periodStartTime; }
  void setPeriodStartTime(float time) { record_.periodStartTime = time; }
  float getPeriodDuration() const { return record_.periodDuration; }
  float getKeypointTolerance() const { return record_.keypointTolerance; }

 private:
  TransientControlRecord record_;
};
