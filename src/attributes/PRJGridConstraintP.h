// How finely an object wants its cells along one axis: a least number or a largest size, perhaps a smallest size, and
// regions beside its two faces with cells of their own. Objects carry one for each axis; the grid generator reads it as
// a `GridConstIF`.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "attributes/RecordAttribute.h"
#include "model/GridConstIF.h"
#include "records/GridConstraintAttributeRecord.h"

namespace zyndata {
struct GridInflationGroup;
}

class PRJGridConstraintP : public RecordAttribute<PRJGridConstraintP, GridConstraintAttributeRecord,
                                                  AttributeType::gridConstraint, &ZYNVisitor::visitPRJGridConstraintP>,
                           public GridConstIF {
 public:
  using RecordAttribute::RecordAttribute;
  static uint32_t startMask(const GridConstraintAttributeRecord& record) { return recordedMask(record); }

  void setRecord(const GridConstraintAttributeRecord& record) override;  // with its mask
  void setFromRecord(const GridConstraintAttributeRecord& record) { setRecord(record); }
  GridConstraintAttributeRecord getRecord() const override;
  uint32_t getReservedWord() const override { return data.constraintWord; }

  bool hasMinimumSize() const override { return data.hasMinimumSize != 0 && data.minimumSize > 0; }
  float getMinimumSize() const override { return hasMinimumSize() ? data.minimumSize : 1e30f; }
  std::optional<float> getMaximumSize() const override;
  std::optional<uint32_t> getMinimumNumber() const override;

  float getInflation(Side side, int axis, const ZYNDoubleBox& box) const override;
  bool hasInflation(Side side, int axis, const ZYNDoubleBox& box) const override;
  bool isConstraining(Side side, int axis, const ZYNDoubleBox& box) const override {
    return hasMinimumSize() || hasInflation(side, axis, box);
  }
  std::unique_ptr<GridConstIF> makeInflationConstraint(Side side) const override;

  // The region of this thickness outside a face of the box.
  static ZYNDoubleBox makeInflationSlab(float thickness, Side side, int axis, const ZYNDoubleBox& box);

  bool hasNoInflation() const;
  void setDefaultInflation();  // 5 percent on both sides
  void clearInflation();

  // The same cells; identity and units do not count.
  bool isEqual(const PRJGridConstraintP& other) const;

  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;

  // Keep the smallest size below the largest, before the one is switched on or the other is chosen.
  void limitMinimumSize(bool switchOn);
  void limitMaximumSize(bool choose);

 private:
  const GridInflationRecord& regionOf(Side side) const { return side == Side::low ? data.lowSide : data.highSide; }
  static void exchangeSide(zyndata::Exchange& x, zyndata::GridInflationGroup& group, GridInflationRecord& side);
};
