/*
 * Checks the project's model data by applying edits and reading its record back. The concentration
 * tests follow the use counts of the fluid attributes, which have to rise and fall as a species
 * takes or drops a fluid. Others cover values that depend on further settings, undo of the
 * visibility constants, units that only the first project takes, and the order of visits and
 * dumped lines.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

#include "datasets/ConcentrationsDataSet.h"
#include "datasets/ModelDataSet.h"
#include "datasets/ModelSetupChangeRecord.h"
#include "datasets/VisibilityDataSet.h"
#include "settings/PRJModelData.h"
#include "support/FakeResolver.h"
#include "support/ModelObjects.h"
#include "support/RecordingVisitor.h"

using namespace zyndata;

namespace {

ModelDataRecord recordOf(const PRJModelData& model) {
  ModelDataRecord record;
  return model.getRecord(record);
}

TEST(PRJModelData, SolvesASpeciesWithItsFluidUntilAnotherIsChosen) {
  FakeResolver resolver;
  TestAttribute water(AttributeType::fluid), oil(AttributeType::fluid);
  water.setName("Water");
  for (TestAttribute* const fluid : {&water, &oil}) resolver.addAttribute(AttributeType::fluid, "fluid", fluid);
  {
    // The model lives in a block of its own, so that it is destroyed before the last check, which
    // expects its destructor to release the water. The attributes are declared outside and outlive
    // it.
    PRJModelData model;
    // Makes one edit from start to end: fills a data set from the model, lets the caller change
    // the table, and applies it. Returns the undo data set and the species that changed.
    const auto edit = [&](auto change) {
      auto next = std::make_unique<ConcentrationsDataSet>(&resolver);
      auto previous = std::make_unique<ConcentrationsDataSet>(&resolver);
      model.fillConcentrationsDataSet(*next);
      change(next->getConcentrationsTableProperty());
      std::vector<ConcentrationRecord> changed;
      model.applyConcentrationsDataSet(*next, *previous, changed);
      return std::pair(std::move(previous), changed);
    };
    const auto [previous, changed] = edit([&](ConcentrationsTableProperty& table) {
      // Table rows count from 0 and species from 1, so row 2 is species 3.
      table.getActiveCell(2)->setValue(true);
      table.getFluidCell(2)->setAttachment(&water, false);
    });
    ASSERT_EQ(changed.size(), 1u);
    EXPECT_EQ(changed[0].number, 3u);
    EXPECT_EQ(changed[0].solve, 1u);
    EXPECT_EQ(changed[0].fluid.getName(), "Water");
    EXPECT_EQ(water.getUseCount(), 1u);

    // Only the fluid is replaced, and the model has to release the water as it takes the oil.
    edit([&](ConcentrationsTableProperty& table) { table.getFluidCell(2)->setAttachment(&oil, false); });
    EXPECT_EQ(water.getUseCount(), 0u);
    EXPECT_EQ(model.getConcentrationFluid(3), &oil);

    ConcentrationsDataSet again(&resolver);
    std::vector<ConcentrationRecord> undone;
    // This data set dates from before the first edit, so it undoes both at once: the species is no
    // longer solved and the oil is released.
    model.applyConcentrationsDataSet(*previous, again, undone);
    EXPECT_EQ(undone.size(), 1u);
    EXPECT_EQ(model.getConcentrationRecord(3).solve, 0u);
    EXPECT_EQ(oil.getUseCount(), 0u);

    model.setConcentration({.number = 15, .solve = 1, .fluid = {}, .reverse = 1}, &oil);
    EXPECT_EQ(model.getConcentrationRecord(15).reverse, 1u);
    // Species 15 changes from oil to water, which brings the use count of the oil back to 0.
    model.setConcentration(15, 1, &water, 0);
    model.setConcentration(0, 1, &oil, 0);  // there are none of these
    // Species run from 1 to 15. A number outside is ignored, so the oil gains no use, and reading
    // species 16 gives an unsolved record with that number.
    model.setConcentration(16, 1, &oil, 0);
    EXPECT_EQ(oil.getUseCount(), 0u);
    EXPECT_EQ(model.getConcentrationRecord(16).number, 16u);
    EXPECT_EQ(model.getConcentrationRecord(16).solve, 0u);
    EXPECT_EQ(model.getConcentrationFluid(0), nullptr);
  }
  EXPECT_EQ(water.getUseCount(), 0u);
}

TEST(PRJModelData, StoresBnAndScOnlyWithWhatTheyAreMadeOf) {
  LogicalGroup group{"model"};
  ModelSetupChangeRecord changes;
  // The heat fluxes are stored from the start, which leaves the temperature gradient as the one
  // condition still to be met.
  PRJModelData model({.storeHeatFluxes = 1});
  const auto make = [&] { return std::make_unique<ModelDataSet>(ModelDataSet::Host{group}); };
  const auto next = make(), previous = make();
  next->storeBnAndSc.setStoredValue(true);
  model.applyDataSet(*next, *previous, changes);
  EXPECT_EQ(recordOf(model).storeBnAndSc, 0);
  next->storeGradT.setStoredValue(true);
  // The request for Bn and Sc is still in the same data set, and now it takes effect.
  model.applyDataSet(*next, *previous, changes);
  EXPECT_EQ(recordOf(model).storeBnAndSc, 1);
}

TEST(PRJModelData, HasTheConstantsOfTheSignsAndTheFireInUse) {
  FakeResolver resolver;
  ModelSetupChangeRecord changes;
  PRJModelData model;
  VisibilityDataSet next(nullptr, &resolver), previous(nullptr, &resolver), again(nullptr, &resolver);
  next.proportionalityConstantType.setStoredFromModelValue(1);
  next.specificExtinctionCoefficientType.setStoredFromModelValue(2);
  next.specificExtinctionCoefficientValue.setStoredValue(5000);
  model.applyVisibilityDataSet(next, previous, changes);
  EXPECT_EQ(recordOf(model).proportionalityInUse, 3);
  // Type 2 makes the entered value count; the undo below returns to 7600.
  EXPECT_EQ(recordOf(model).extinctionInUse, 5000);
  model.applyVisibilityDataSet(previous, again, changes);
  EXPECT_EQ(recordOf(model).proportionalityInUse, 8);
  EXPECT_EQ(recordOf(model).extinctionInUse, 7600);
}

TEST(PRJModelData, TakesTheUnitsOfTheFirstProjectOfTheProcess) {
  UnitSettings units{};
  units[0] = 2, units[64] = 1;
  PRJModelData first, second;
  first.setInitialUnits(&units);
  // The units are taken once per process, so this call changes nothing. The test therefore needs
  // to be the first in its process to pass units.
  second.setInitialUnits(&units);
  EXPECT_EQ(recordOf(first).lengthUnit, 2u);
  EXPECT_EQ(recordOf(first).extinctionUnit, 1u);
  EXPECT_EQ(recordOf(second).lengthUnit, 0u);
}

TEST(PRJModelData, IsVisitedAndDumpedWithItsSpecies) {
  PRJModelData model;
  model.setConcentration(3, 1, nullptr, 0);
  RecordingVisitor visitor;
  model.accept(visitor);
  // One visit opens the model and one call leaves it, with the 15 species between them.
  ASSERT_EQ(visitor.calls.size(), 17u);
  EXPECT_EQ(visitor.calls.front(), "visitPRJModelData");
  EXPECT_EQ(visitor.calls[1], "visitPRJConcentration");
  EXPECT_EQ(visitor.calls.back(), "leavePRJModelData");

  std::ostringstream dump;
  model.print(dump);
  const std::string text = dump.str();
  EXPECT_EQ(std::ranges::count(text, '\n'), 70);
  EXPECT_NE(text.find("   Maximum Visibility Distance 50\n"), std::string::npos);
  // Index and value stand side by side: species 3 has index 2, so "Conc21" is index 2 with solve
  // 1, and "Conc20" is index 2 with reverse 0.
  EXPECT_NE(text.find("   Solve Conc21\n   Conc Fluid \n   Reverse Conc20\n"), std::string::npos);
}

}  // namespace
