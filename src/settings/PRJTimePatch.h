// The steps of a transient solution between two times. The project's `PRJTimePatchList` owns it.
#pragma once

#include <memory>

#include "settings/PRJPatch.h"

namespace zyndata {
class TransientTimePatch;
}

class PRJTimePatch final : public PRJPatch {
 public:
  explicit PRJTimePatch(const TimePatchRecord& record) : PRJPatch(record.identity, record.values) {}
  std::unique_ptr<PRJTimePatch> clone() const;  // with a serial of its own

  void setRecord(const TimePatchRecord& record) { values_ = record.values; }  // serial and name stay
  TimePatchRecord getRecord() const { return {getIdentity(), values_}; }

  // Its row in the sheet of the transient solution. All values are taken, changed or not, and the times are stored in
  // the unit of the sheet, but undo brings their own back.
  void fillDataSet(zyndata::TransientTimePatch& set);
  void keepUnits(zyndata::TransientTimePatch& previous) const;
  void applyDataSet(zyndata::TransientTimePatch& set);

  void accept(ZYNVisitor& visitor) override;
  std::ostream& print(std::ostream& stream) const override;
};
