/*
 * Checks a flow resistance: its coefficients per axis under two models and two formulas,
 * filtering, angled flow, and copying with a curve. Changes go through ResistanceDataSet, where
 * edit and applyTo each return the set that reverses what they did. Long undo chains are compared
 * by text dump, and single results through the getters.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "attributes/PRJResistanceP.h"
#include "datasets/ResistanceDataSet.h"
#include "support/AttributeEdits.h"
#include "support/FakeResolver.h"

namespace {

using zyndata::ResistanceDataSet;

ResistanceAttributeRecord grille() {
  ResistanceAttributeRecord record;
  initResistanceRecord(record, "Grille");
  // Coefficients 1, 2 and 3 along x, y and z differ, so a write to the wrong axis shows.
  for (int i = 0; i < 3; ++i) record.directions[i].coeffA = float(i + 1);
  return record;
}

std::string dumpOf(const PRJResistanceP& resistance) {
  std::ostringstream text;
  resistance.print(text);
  return text.str();
}

TEST(PRJResistanceP, KeepsItsCoefficientsWhileItsModelAndFormulaChange) {
  PRJResistanceP resistance(grille());
  const std::string before = dumpOf(resistance);
  // The steps build on one another. A planar resistance writes to the z axis alone, and a setting
  // of the other model or formula is ignored, so steps two and three change nothing. When one edit
  // switches the model and sets a value, the value is judged by the new model.
  const struct {
    std::function<void(ResistanceDataSet&)> change;
    std::array<float, 3> coefficients;  // along x, y and z
  } steps[] = {
      {[](ResistanceDataSet& set) { set.planar.lossCoefficient.setValue(7); }, {1, 2, 7}},
      {[](ResistanceDataSet& set) { set.volume[0].lossCoefficient.setValue(8); }, {1, 2, 7}},  // a volume's
      {[](ResistanceDataSet& set) { set.planar.aCoefficient.setValue(8); }, {1, 2, 7}},        // the other formula's
      {[](ResistanceDataSet& set) { set.resistanceType.setValue(1), set.volume[1].lossCoefficient.setValue(9); },
       {1, 9, 7}},
      {[](ResistanceDataSet& set) { set.formulaType.setValue(1), set.volume[2].aCoefficient.setValue(3); }, {1, 9, 3}},
      {[](ResistanceDataSet& set) { set.resistanceType.setValue(0), set.planar.aCoefficient.setValue(4); }, {1, 9, 4}}};
  std::vector<std::string> states{before};
  std::vector<std::unique_ptr<zyndata::DataSet>> undo;
  for (const auto& [change, coefficients] : steps) {
    undo.push_back(edit<ResistanceDataSet>(resistance, change));
    states.push_back(dumpOf(resistance));
    for (uint32_t axis = 1; axis <= 3; ++axis) {
      EXPECT_EQ(resistance.getCoeffA(axis), coefficients[axis - 1]) << undo.size() << ' ' << axis;
    }
  }
  // Slot i holds the set that reverses step i, and applying it stores the opposite set in the same
  // slot. Undo has to run backwards and redo forwards; states[i] is the text before step i and
  // states[i + 1] the text after it. The second round applies sets that were themselves made by
  // applyTo.
  for (int round = 0; round < 2; ++round) {  // undo and redo
    for (std::size_t i = undo.size(); i-- > 0;) {
      undo[i] = applyTo(resistance, *undo[i]);
      EXPECT_EQ(dumpOf(resistance), states[i]) << i;
    }
    for (std::size_t i = 0; i < undo.size(); ++i) {
      undo[i] = applyTo(resistance, *undo[i]);
      EXPECT_EQ(dumpOf(resistance), states[i + 1]) << i;
    }
  }
}

TEST(PRJResistanceP, FiltersASpeciesOfTheModelAndSendsTheFlowAtAnAngle) {
  FakeResolver resolver;
  resolver.productFacts.offersConcentrations = true;
  resolver.modelFacts.concentrations = {8, 9};
  PRJResistanceP resistance(grille());
  zyndata::DataChangeRecord changes;
  const auto undo = edit<ResistanceDataSet>(
      resistance,
      [](ResistanceDataSet& set) {
        EXPECT_EQ(set.filter.active.visibility, zyndata::Visibility::shown);
        set.filter.active.setValue(true);
        set.filter.percentages[1].setValue(30);
        set.externalAngledResistance.setValue(1);
        set.flowDirection[0].setValue(0.1);
        set.planar.freeAreaRatio.setValue(0.5);
      },
      &resolver, &changes);
  EXPECT_TRUE(changes.has(zyndata::Change::coefficients));
  // Species are counted from 1 in the getter but from 0 in the data set, so percentages[1] is
  // species 2. Numbers 0 and 16 yield 0, as do axes 0 and 4 for the free area ratio.
  EXPECT_EQ(resistance.getFilterEfficiency(2), 30);
  EXPECT_EQ(resistance.getFilterEfficiency(0) + resistance.getFilterEfficiency(16), 0);
  EXPECT_EQ(resistance.getAngleVector().x, 0.1);
  EXPECT_EQ(resistance.getFreeAreaRatio(3), 0.5f);
  EXPECT_EQ(resistance.getFreeAreaRatio(0) + resistance.getFreeAreaRatio(4), 0);
  applyTo(resistance, *undo);
  EXPECT_TRUE(resistance.isEqual(PRJResistanceP(grille())));
}

TEST(PRJResistanceP, IsCopiedWithItsCurveAndAisles) {
  PRJResistanceP resistance(grille());
  // Points are sorted by x, and a later one goes in front of an earlier one at the same x: (1, 2),
  // (2, 4), (2, 1), (3, 3).
  for (const CurvePoint point : {CurvePoint{2, 1}, {1, 2}, {3, 3}, {2, 4}}) resistance.addCurvePoint(point);
  EntityRecord aisle;
  aisle.setName("Cold");
  resistance.setGroup(GroupKind::coldAisle, aisle);

  const auto copy = resistance.copy();
  // Clearing the original's curve shows that the copy has its own points and that equality doesn't
  // look at the curve.
  resistance.clearCurve();
  EXPECT_TRUE(copy->isOtherEntity(resistance) && copy->isEqual(resistance));
  EXPECT_EQ(copy->getGroup(GroupKind::coldAisle).getName(), "Cold");
  ASSERT_EQ(copy->getCurvePointCount(), 4u);
  EXPECT_EQ(copy->getCurvePoint(1), (CurvePoint{2, 4}));
  // Both points at x = 2 go, leaving two. Index 9 is out of range: removal there does nothing, and
  // reading gives a default point.
  copy->removeCurvePointsAtX(2);
  copy->removeCurvePointAt(9);
  EXPECT_EQ(copy->getCurvePointCount(), 2u);
  EXPECT_EQ(copy->getCurvePoint(9), CurvePoint());

  ResistanceAttributeRecord record;
  EXPECT_TRUE(PRJResistanceP(copy->toRecord(record)).isEqual(*copy));
}

}  // namespace
