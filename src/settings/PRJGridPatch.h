// The lines of the system grid between two places along a direction. The project's `PRJGridPatchList` owns it.
#pragma once

#include <memory>

#include "base/ZYNBox.h"
#include "settings/PRJPatch.h"

class PRJGridPatch final : public PRJPatch {
 public:
  explicit PRJGridPatch(const GridPatchRecord& record)
      : PRJPatch(record.identity, record.values), direction_(record.direction) {}
  PRJGridPatch(const PRJGridPatch& other) : PRJPatch(other), direction_(other.direction_) {}  // not yet applied
  std::unique_ptr<PRJGridPatch> clone() const;  // with a serial of its own

  void setRecord(const GridPatchRecord& record) { direction_ = record.direction, values_ = record.values; }
  GridPatchRecord getRecord() const { return {getIdentity(), direction_, values_}; }
  uint32_t getDirection() const { return direction_; }  // 1 x, 2 y, 3 z

  // Between the lines where it was applied last; 0 to 1 in the other directions. Another direction than the patch's own
  // is an error: reported, and thrown as GridBuildError.
  ZYNDoubleBox getAppliedBox(uint32_t direction) const;

  void accept(ZYNVisitor& visitor) override;
  std::ostream& print(std::ostream& stream) const override;

  AppliedPatch applied;  // written by the line list that applies the patch

 private:
  uint32_t direction_;
};
