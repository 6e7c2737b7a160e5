/*
 * Builds grid constraints from records and checks their cell limits, the inflation around a box,
 * equality, change marks and undo. The make helper fills a record with defaults, lets a callback
 * alter it and constructs the constraint from the result. Edits pass through a
 * GridConstraintDataSet: edit applies a change and returns a data set holding the former state,
 * and applyTo applies such a set and returns its inverse. Undo and redo are therefore the same
 * call with different sets.
 */
#include <gtest/gtest.h>

#include "attributes/PRJGridConstraintP.h"
#include "base/ZYNBox.h"
#include "datasets/GridConstraintDataSet.h"
#include "model/UseRef.h"
#include "support/AttributeEdits.h"

namespace {

using zyndata::GridConstraintDataSet;

// The callback runs after the defaults are written, so what it sets wins. Calling an empty
// std::function throws, hence the check for the default argument.
PRJGridConstraintP make(const std::function<void(GridConstraintAttributeRecord&)>& change = {}) {
  GridConstraintAttributeRecord record;
  initGridConstraintRecord(record, "Fine");
  if (change) change(record);
  return PRJGridConstraintP(record);
}

// Axis 1 runs from 1 to 3. Its extent of 2, rather than 1, keeps a percentage of the box distinct
// from an absolute length.
const ZYNDoubleBox box(1, 3, 0, 1, 0, 1);

TEST(PRJGridConstraintP, StartsWithOneCellAndNoInflation) {
  const PRJGridConstraintP constraint = make();
  EXPECT_EQ(constraint.getMinimumSize(), 1e30f);
  EXPECT_EQ(constraint.getMinimumNumber(), 1u);
  EXPECT_EQ(constraint.getMaximumSize(), std::nullopt);
  EXPECT_FALSE(constraint.isConstraining(Side::low, 1, box) || constraint.isConstraining(Side::high, 1, box));
  EXPECT_EQ(constraint.getAvailabilityMask(), thermalAnalysis);  // of the running product
}

TEST(PRJGridConstraintP, MeasuresItsInflation) {
  PRJGridConstraintP constraint = make([](GridConstraintAttributeRecord& record) {
    record.lowSide.percentage = 10;
    record.highSide.inflationMode = 1;
    record.highSide.size = 0.05f;
  });
  // The low side takes 10 percent of the extent, 0.1 * 2 = 0.2, while the high side in
  // inflationMode 1 uses its size of 0.05 as it stands. Axis 4 is out of range and yields 0.
  EXPECT_FLOAT_EQ(constraint.getInflation(Side::low, 1, box), 0.2f);
  EXPECT_FLOAT_EQ(constraint.getInflation(Side::high, 1, box), 0.05f);
  EXPECT_EQ(constraint.getInflation(Side::low, 4, box), 0);
  EXPECT_TRUE(constraint.isConstraining(Side::low, 1, box));

  // A slab lies outside the box and touches the face it belongs to: 0.9 to 1 below, 3 to 3.1
  // above. The other two axes keep the extent of the box.
  const ZYNDoubleBox low = PRJGridConstraintP::makeInflationSlab(0.1f, Side::low, 1, box);
  const ZYNDoubleBox high = PRJGridConstraintP::makeInflationSlab(0.1f, Side::high, 1, box);
  EXPECT_TRUE(low.equals(ZYNDoubleBox(0.9f, 1, 0, 1, 0, 1)));
  EXPECT_TRUE(high.equals(ZYNDoubleBox(3, 3.1f, 0, 1, 0, 1)));

  constraint.setDefaultInflation();
  EXPECT_FLOAT_EQ(constraint.getInflation(Side::high, 1, box), 0.1f);
  EXPECT_FALSE(constraint.hasNoInflation());
}

// A side's own cell limits come back as a separate constraint, so the low side's maximum size and
// the high side's minimum number must not mix.
TEST(PRJGridConstraintP, HandsOutTheCellsOfASide) {
  const PRJGridConstraintP constraint = make([](GridConstraintAttributeRecord& record) {
    record.lowSide.cellMode = 2;
    record.lowSide.maximumSize = 0.25f;
    record.highSide.minimumNumber = 7;
  });
  EXPECT_EQ(constraint.makeInflationConstraint(Side::low)->getMaximumSize(), 0.25f);
  EXPECT_EQ(constraint.makeInflationConstraint(Side::high)->getMinimumNumber(), 7u);
}

TEST(PRJGridConstraintP, UndoesAndRepeatsEveryEdit) {
  const auto sizes = [](uint32_t isOn, uint32_t cellMode) {
    return [=](GridConstraintAttributeRecord& record) {
      record.hasMinimumSize = isOn;
      record.cellMode = cellMode;
      record.minimumSize = 0.5f;
      record.maximumSize = 0.2f;
    };
  };
  // Expected sizes follow from the stored 0.5 and 0.2. Switching the minimum on under cellMode 2
  // gives 0.1, half the maximum, unless the same edit supplies 0.05. Switching from a minimum
  // number to a maximum size gives 1.5, three times the minimum, even when the edit also supplies
  // 0.3. The remaining cases leave both sizes alone.
  const struct {
    std::function<void(GridConstraintAttributeRecord&)> before;
    std::function<void(GridConstraintDataSet&)> change;
    float minimum, maximum;
  } cases[] = {
      {sizes(0, 2), [](GridConstraintDataSet& set) { set.minimumSize.setValue(true); }, 0.1f, 0.2f},
      {sizes(0, 2),
       [](GridConstraintDataSet& set) { set.minimumSize.setValue(true), set.minimumSizeValue.setValue(0.05); }, 0.05f,
       0.2f},
      {sizes(1, 1), [](GridConstraintDataSet& set) { set.minNoMaxSize.setValue(0); }, 0.5f, 1.5f},
      {sizes(1, 1), [](GridConstraintDataSet& set) { set.minNoMaxSize.setValue(0), set.maximumSize.setValue(0.3); },
       0.5f, 1.5f},
      {sizes(1, 2), [](GridConstraintDataSet& set) { set.minNoMaxSize.setValue(1); }, 0.5f, 0.2f},
      {sizes(1, 2), [](GridConstraintDataSet& set) { set.minimumSize.setValue(false); }, 0.5f, 0.2f},
      {sizes(0, 1),
       [](GridConstraintDataSet& set) {
         set.lowSide.inflation.setValue(1), set.lowSide.size.setValue(2), set.highSide.minNoMaxSize.setValue(0);
       },
       0.5f, 0.2f}};
  for (const auto& [before, change, minimum, maximum] : cases) {
    SCOPED_TRACE(&change - &cases[0].change);
    PRJGridConstraintP constraint = make(before);
    const std::unique_ptr<PRJGridConstraintP> original = constraint.copy();
    const auto previous = edit<GridConstraintDataSet>(constraint, change);
    EXPECT_FALSE(constraint.isEqual(*original));
    EXPECT_EQ(constraint.getRecord().minimumSize, minimum);
    EXPECT_EQ(constraint.getRecord().maximumSize, maximum);
    const std::unique_ptr<PRJGridConstraintP> edited = constraint.copy();

    const auto next = applyTo(constraint, *previous);
    EXPECT_TRUE(constraint.isEqual(*original));
    applyTo(constraint, *next);
    EXPECT_TRUE(constraint.isEqual(*edited));
  }
}

TEST(PRJGridConstraintP, MarksAGridChangeWhileItIsInUse) {
  PRJGridConstraintP constraint = make();
  const auto change = [](GridConstraintDataSet& set) { set.lengthUnit.setValue(2); };
  zyndata::DataChangeRecord idle, used;
  edit<GridConstraintDataSet>(constraint, change, nullptr, &idle);
  // The named reference keeps the constraint in use until the test ends; a temporary would give up
  // its use before the second edit.
  const UseRef<PRJEntity> use(&constraint);
  edit<GridConstraintDataSet>(
      constraint, [](GridConstraintDataSet& set) { set.minimumNumber.setValue(4); }, nullptr, &used);
  EXPECT_FALSE(idle.has(zyndata::Change::gridConstraint));
  EXPECT_TRUE(used.has(zyndata::Change::gridConstraint));
  EXPECT_EQ(constraint.getMinimumNumber(), 4u);
}

// The constraint word and the length unit don't count towards equality, but a side's inflation
// percentage does.
TEST(PRJGridConstraintP, ComparesCellsAlone) {
  const PRJGridConstraintP constraint = make();
  EXPECT_TRUE(constraint.isEqual(make([](GridConstraintAttributeRecord& record) {
    record.constraintWord = 3;
    record.lengthUnit = 2;
  })));
  EXPECT_FALSE(
      constraint.isEqual(make([](GridConstraintAttributeRecord& record) { record.highSide.percentage = 0.1f; })));
}

}  // namespace
