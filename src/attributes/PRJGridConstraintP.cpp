/*
 * Holds the cell limits of one axis and works out the inflation regions beside the two faces of a
 * box. A region's thickness comes from getInflation, its box from makeInflationSlab and its cells
 * from makeInflationConstraint, which hands out a separate constraint. Edits arrive through
 * applyDataSet and exchange, where two limit methods adjust the smallest or largest size as a
 * switch or mode is set. The low and high side have records of the same form, so the helpers take
 * one side at a time.
 */
#include "attributes/PRJGridConstraintP.h"

#include "base/Axis.h"
#include "base/NearlyEqual.h"
#include "base/ZYNBox.h"
#include "data/CodeMap.h"
#include "data/DataChangeRecord.h"
#include "datasets/GridConstraintDataSet.h"

namespace {

// Any other mode counts as a least number of cells, as getMinimumNumber shows.
constexpr uint32_t ofLimitedSize = 2;  // a cell mode
using CellModes = zyndata::CodeMap<1, ofLimitedSize, 1>;

// Compares all stored values, also those the current modes do not use: two sides set by percentage
// still differ if their sizes do.
bool sameSide(const GridInflationRecord& a, const GridInflationRecord& b) {
  return a.inflationMode == b.inflationMode && a.cellMode == b.cellMode && a.minimumNumber == b.minimumNumber &&
         allNearlyEqual({{a.size, b.size}, {a.percentage, b.percentage}, {a.maximumSize, b.maximumSize}});
}

// Looks at the values and not at the modes, so a size left over in percentage mode still counts as
// inflation here.
bool isWithoutInflation(const GridInflationRecord& side) {
  return allNearlyEqual({{side.size, 0}, {side.percentage, 0}, {side.maximumSize, 0}}) && side.minimumNumber == 0;
}

// Mode 0 makes getInflation use the percentage, and cell mode 1 makes the region count cells by
// number.
void setPercentage(GridInflationRecord& side, float percentage, uint32_t minimumNumber) {
  side.inflationMode = 0;
  side.percentage = percentage;
  side.cellMode = 1;
  side.minimumNumber = minimumNumber;
}

}  // namespace

// The availability mask is set apart from data, so copying the record alone would leave the old
// mask in force.
void PRJGridConstraintP::setRecord(const GridConstraintAttributeRecord& record) {
  data = record;
  setAvailabilityMask(maskFromRecord(record.availabilityMask));
}

GridConstraintAttributeRecord PRJGridConstraintP::getRecord() const {
  GridConstraintAttributeRecord record;
  return toRecord(record);
}

// Exactly one of this and getMinimumNumber has a value, since they test the same mode in opposite
// ways.
std::optional<float> PRJGridConstraintP::getMaximumSize() const {
  return data.cellMode == ofLimitedSize ? std::optional(data.maximumSize) : std::nullopt;
}

std::optional<uint32_t> PRJGridConstraintP::getMinimumNumber() const {
  return data.cellMode != ofLimitedSize ? std::optional(data.minimumNumber) : std::nullopt;
}

// Mode 1 is a fixed size, for which neither axis nor box matters. Mode 0 is a percentage of the
// box's length along the axis: 5 percent of a box from 0 to 2 gives 0.1. An unknown axis in mode
// 0, or a higher mode, gives 0.
float PRJGridConstraintP::getInflation(Side side, int axis, const ZYNDoubleBox& box) const {
  const GridInflationRecord& region = regionOf(side);
  if (region.inflationMode > 1) return 0;
  if (region.inflationMode == 1) return region.size;
  const int i = axisToIndex(axis);
  return i < 0 ? 0 : static_cast<float>(box.hi[i] - box.lo[i]) * (region.percentage / 100);
}

// Depends on the box as well as the settings: 5 percent of a box without extent along the axis is
// no inflation.
bool PRJGridConstraintP::hasInflation(Side side, int axis, const ZYNDoubleBox& box) const {
  return !nearlyZero(getInflation(side, axis, box));
}

std::unique_ptr<GridConstIF> PRJGridConstraintP::makeInflationConstraint(Side side) const {
  const GridInflationRecord& region = regionOf(side);
  // Starting from a full copy keeps the object's smallest size in force within the region; just
  // the cell mode, largest size and least number are the region's own.
  GridConstraintAttributeRecord record = data;
  record.cellMode = region.cellMode;
  record.maximumSize = region.maximumSize;
  record.minimumNumber = region.minimumNumber;
  return std::make_unique<PRJGridConstraintP>(record);
}

// The slab lies outside the box and touches its face. For a box from 0 to 2 and a thickness of
// 0.1, the low side gives -0.1 to 0 and the high side 2 to 2.1. The other axes keep their extent,
// and an unknown axis returns the whole box.
ZYNDoubleBox PRJGridConstraintP::makeInflationSlab(float thickness, Side side, int axis, const ZYNDoubleBox& box) {
  std::array<float, 3> lo, hi;  // the grid's slabs are made in single precision
  for (int i = 0; i < 3; ++i) lo[i] = static_cast<float>(box.lo[i]), hi[i] = static_cast<float>(box.hi[i]);
  if (const int i = axisToIndex(axis); i >= 0) {
    if (side == Side::low) {
      // The face must be copied before it is moved; the other way round, the slab would end at its
      // own outer edge and have no thickness.
      hi[i] = lo[i], lo[i] -= thickness;
    } else {
      lo[i] = hi[i], hi[i] += thickness;
    }
  }
  return {lo[0], hi[0], lo[1], hi[1], lo[2], hi[2]};
}

bool PRJGridConstraintP::hasNoInflation() const {
  return isWithoutInflation(data.lowSide) && isWithoutInflation(data.highSide);
}

void PRJGridConstraintP::setDefaultInflation() {
  for (GridInflationRecord* const side : {&data.lowSide, &data.highSide}) setPercentage(*side, 5, 1);
}

void PRJGridConstraintP::clearInflation() {
  for (GridInflationRecord* const side : {&data.lowSide, &data.highSide}) setPercentage(*side, 0, 0);
}

bool PRJGridConstraintP::isEqual(const PRJGridConstraintP& other) const {
  const GridConstraintAttributeRecord &a = data, &b = other.data;
  return a.cellMode == b.cellMode && a.minimumNumber == b.minimumNumber && a.hasMinimumSize == b.hasMinimumSize &&
         allNearlyEqual({{a.minimumSize, b.minimumSize}, {a.maximumSize, b.maximumSize}}) &&
         sameSide(a.lowSide, b.lowSide) && sameSide(a.highSide, b.highSide);
}

// Halves the largest size when the two conflict: a smallest of 3 with a largest of 2 becomes 1.
// Without a largest size in force there is nothing to keep below.
void PRJGridConstraintP::limitMinimumSize(bool switchOn) {
  if (switchOn && data.cellMode == ofLimitedSize && data.minimumSize >= data.maximumSize) {
    data.minimumSize = data.maximumSize * 0.5f;
  }
}

// Here the smallest size wins: with 3 against a largest of 2, the largest becomes 4. The result is
// 1 above in stored units.
void PRJGridConstraintP::limitMaximumSize(bool choose) {
  if (choose && hasMinimumSize() && data.minimumSize >= data.maximumSize) data.maximumSize = data.minimumSize + 1;
}

// The grid of an object follows only a constraint that is in use.
void PRJGridConstraintP::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                      zyndata::DataChangeRecord& record) {
  // Takes the marks for a constraint nobody uses; the new values are still applied to it.
  zyndata::DataChangeRecord unused;
  PRJProperty::applyDataSet(next, previous, getUseCount() > 0 ? record : unused);
}

void PRJGridConstraintP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::GridConstraintDataSet*>(&all)) {
    using enum zyndata::Change;
    const bool isUndo = all.holdsPrevious;  // brings sizes back as they were, whether or not they go together
    const auto cellMode = CellModes::field(data.cellMode);

    x(set->minimumSize,
      zyndata::Access{[this] { return data.hasMinimumSize != 0; },
                      [&](bool on) {
                        // Skipped on undo, or a restored smallest size could be changed again at
                        // once.
                        if (!isUndo) limitMinimumSize(on);
                        data.hasMinimumSize = on;
                      }},
      gridConstraint);
    x(set->minimumSizeValue, data.minimumSize, gridConstraint);
    x(set->lengthUnit, data.lengthUnit, gridConstraint);
    x(set->minimumNumber, data.minimumNumber, gridConstraint);
    x(set->maximumSize, data.maximumSize, gridConstraint);
    x(set->minNoMaxSize,
      zyndata::Access{cellMode.get,
                      [&](int choice) {
                        // The sheet numbers its choices its own way, so the choice is turned into
                        // a cell mode before it is compared.
                        if (!isUndo) limitMaximumSize(CellModes::toCode(choice) == ofLimitedSize);
                        return cellMode.set(choice);
                      }},
      gridConstraint);
    exchangeSide(x, set->highSide, data.highSide);
    exchangeSide(x, set->lowSide, data.lowSide);
  }
  PRJProperty::exchange(x, all);
}

// Works on whichever side is passed in, so group and side must belong together; swapping one of
// them would cross the two faces.
void PRJGridConstraintP::exchangeSide(zyndata::Exchange& x, zyndata::GridInflationGroup& group,
                                      GridInflationRecord& side) {
  using enum zyndata::Change;
  x(group.inflation, side.inflationMode, gridConstraint);
  x(group.size, side.size, gridConstraint);
  x(group.percentSize, side.percentage, gridConstraint);
  x(group.minNoMaxSize, CellModes::field(side.cellMode), gridConstraint);
  x(group.minimumNumber, side.minimumNumber, gridConstraint);
  x(group.maximumSize, side.maximumSize, gridConstraint);
}
