/*
 * Tests how the settings of solids and fluids show themselves, limit what they accept and travel
 * between a model object and its data set. Solid plays the model object: sheet() fills a
 * SolidDataSet from it, a test edits that copy, and take() writes it back and answers the replaced
 * values as another data set, which take() can write back in turn. What is shown follows from the
 * values when updateVisibility runs, so a test that edits a data set directly calls it again
 * before looking.
 */
#include <gmock/gmock.h>

#include "attributes/OrderedCurve.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/AttributeDataSet.h"
#include "datasets/ElectricalResistivityProperties.h"
#include "datasets/FluidDataSet.h"
#include "datasets/PhaseChangeProperties.h"
#include "datasets/ThermalConductivityProperties.h"
#include "support/FakeResolver.h"
#include "support/SettingText.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::ElementsAre;
using testing::Pair;

namespace {

// The blocks of a solid, as a material's data set holds them.
struct SolidDataSet : Cloned<SolidDataSet, AttributeDataSet> {
  explicit SolidDataSet(AttributeResolver* resolver) : Cloned("Material", resolver) {}

  // The units stand ahead of the blocks that are handed references to them, because members are
  // built in the order of declaration. conductivity and phaseChange share temperatureUnit, so one
  // choice of unit serves both.
  ConductivityUnit conductivityUnit{*this, 2219};
  TemperatureUnit temperatureUnit{*this, 2220};
  SpecificHeatUnit specificHeatUnit{*this, 2221};
  ThermalConductivityProperties conductivity{*this, 2190, conductivityUnit, temperatureUnit};
  ElectricalResistivityProperties resistivity{*this};
  PhaseChangeProperties phaseChange{*this, specificHeatUnit, temperatureUnit};

  void updateVisibility() override {
    conductivity.updateVisibility();
    resistivity.updateVisibility();
    phaseChange.updateVisibility();
  }
  // The base class lays out its own part first, then the blocks append themselves to
  // attributeData. The order of these calls is the order that the tests expect on the sheet: name,
  // conductivity, resistivity, phase change.
  void fillPropertySheet(PropertySheet& sheet) override {
    AttributeDataSet::fillPropertySheet(sheet);
    conductivity.appendTo(attributeData);
    resistivity.appendTo(attributeData);
    phaseChange.appendTo(attributeData);
  }
};

// Index i of methods, numbers and tables belongs to entry i of the block's directions. Entry 0 is
// the one shown while type is 0; entries 1 to 3 are x, y and z, shown while type is 1.
struct Solid {
  int type = 0;
  int methods[6] = {};
  double numbers[6] = {1, 1, 1, 1, 1, 1};
  OrderedCurve tables[6];

  // One list of pairs serves both fill and apply, so a setting added here travels both ways. The
  // cast to a reference throws std::bad_cast if another kind of data set comes in.
  void exchange(Exchange& x, DataSet& all) {
    auto& set = dynamic_cast<SolidDataSet&>(all);
    x(set.conductivity.type, type, Change::parameter);
    for (int i = 0; i < 6; ++i) {
      ConductivityInputProperties& direction = set.conductivity.directions[i];
      x(direction.inputMethod, methods[i], Change::parameter);
      x(direction.conductivity, numbers[i], Change::parameter);
      x(direction.chart, tables[i], Change::parameter);
    }
  }
  std::unique_ptr<SolidDataSet> sheet(AttributeResolver* resolver = nullptr) {
    auto set = std::make_unique<SolidDataSet>(resolver);
    fill(*this, *set);
    // Runs after fill, since which inputs are shown depends on the type and input methods that
    // fill has just brought in.
    set->updateVisibility();
    return set;
  }
  std::unique_ptr<SolidDataSet> take(SolidDataSet& next) {  // answers the undo data
    auto previous = std::make_unique<SolidDataSet>(nullptr);
    DataChangeRecord record;
    // The previous data set starts empty of the model's values and gets them from apply as they
    // are replaced. A failed apply is reported here, but the test goes on.
    EXPECT_TRUE(apply(*this, next, *previous, record));
    return previous;
  }
};

}  // namespace

TEST(ThermalConductivityProperties, TakesANumberAndATableByDirection) {
  Solid solid;
  const auto byDirection = solid.sheet();
  byDirection->conductivity.type.setValue(1);
  byDirection->conductivity.directions[1].conductivity.setValue(20);
  byDirection->conductivity.directions[2].inputMethod.setValue(1);
  // Stored out of order on purpose: 50, 20, 80 must come back as 20, 50, 80.
  const CurvePoint points[] = {{50, 2}, {20, 1}, {80, 3}};
  byDirection->conductivity.directions[2].chart.store(points);
  const auto undo = solid.take(*byDirection);

  const auto sheet = solid.sheet();
  EXPECT_THAT(shownOn(*sheet),
              ElementsAre("name", "thermalConductivityType", "xInputMethod", "xConductivity", "yInputMethod",
                          "yConductivityTemperatureChart", "zInputMethod", "zConductivity", "phaseChangeEnabled"));
  EXPECT_THAT(pointsOf(sheet->conductivity.directions[2].chart.ensureCurve()),
              ElementsAre(Pair(20, 1), Pair(50, 2), Pair(80, 3)));

  sheet->conductivity.type.setValue(0);  // all else is kept for later
  solid.take(*sheet);
  EXPECT_THAT(shownOn(*solid.sheet()),
              ElementsAre("name", "thermalConductivityType", "inputMethod", "conductivity", "phaseChangeEnabled"));
  // Neither value is on the sheet with type 0, yet the x number and the three y points are still
  // in the model.
  EXPECT_EQ(solid.numbers[1], 20);
  EXPECT_EQ(solid.tables[2].points().size(), 3u);

  // This undo data was answered by the first take, so it holds the state before that: a number of
  // 1 and an empty table. The later change touched the type alone and does not get in its way.
  solid.take(*undo);
  EXPECT_EQ(solid.numbers[1], 1);
  EXPECT_TRUE(solid.tables[2].points().empty());
}

TEST(ThermalConductivityProperties, ShowsAllDirectionsInOneUnit) {
  Solid solid;
  const auto set = solid.sheet();
  ASSERT_TRUE(set->conductivityUnit.setValue(1));
  double first = 0, last = 0;
  EXPECT_TRUE(set->conductivity.directions[0].conductivity.getValue(first));
  // With type 0 the sheet shows entry 0 alone, so entry 5 is made visible by hand before its value
  // is read.
  set->conductivity.directions[5].conductivity.setVisible(true);
  EXPECT_TRUE(set->conductivity.directions[5].conductivity.getValue(last));
  // Both entries hold 1 and share a unit, so they read alike, but as a converted number and not as
  // 1. The stored value stays 1: changing the unit alters what is read, not what is kept.
  EXPECT_NE(first, 1);
  EXPECT_EQ(first, last);
  EXPECT_EQ(set->conductivity.directions[0].conductivity.value, 1);
  EXPECT_EQ(set->conductivity.directions[3].chart.getGraphProperty().getYAxisUnit(), &set->conductivityUnit);
  EXPECT_FALSE(set->conductivity.directions[0].conductivity.setValue(-1));

  FindProperties list;
  // 2190 is also the id that SolidDataSet passes to its conductivity block, so each id in this
  // list has to lead to a setting of the same name there. The assertion in the loop stops the test
  // before a null result is dereferenced.
  ThermalConductivityProperties::appendFindProperties(list, 2190);
  ASSERT_EQ(list.size(), 13u);
  for (const auto& property : list) {  // each as the setting that it finds
    ASSERT_TRUE(set->getProperty(property->propertyId));
    EXPECT_EQ(set->getProperty(property->propertyId)->key.name, property->key.name);
  }
}

TEST(ElectricalResistivityProperties, StandsInTheMainProductAlone) {
  FakeResolver resolver;
  EXPECT_THAT(shownOn(*Solid().sheet(&resolver)),
              ElementsAre("name", "thermalConductivityType", "inputMethod", "conductivity", "phaseChangeEnabled"));
}

TEST(ElectricalResistivityProperties, KeepsItsRangeInOrder) {
  FakeResolver resolver;
  resolver.productFacts.mainProduct = true;
  SolidDataSet set(&resolver);
  ElectricalResistivityProperties& block = set.resistivity;
  // At this point electricalResistivity has not been set to 1, so the temperatures that go with it
  // are hidden.
  set.updateVisibility();
  EXPECT_EQ(block.resistivityTlow.visibility, Visibility::hidden);
  block.electricalResistivity.initFromModelValue(1);
  block.resistivityTlow.initValue(20), block.resistivityThigh.initValue(80);
  set.updateVisibility();
  EXPECT_EQ(block.resistivityTlow.visibility, Visibility::shown);
  // Each bound may be reached but not passed: with 20 and 80 at the last updateVisibility, Tlow
  // takes 80 and refuses 80.5. Thigh still takes 20 although Tlow has moved to 80 meanwhile,
  // because no update has run since; 19 lies below the earlier 20.
  EXPECT_TRUE(block.resistivityTlow.setValue(80));
  EXPECT_FALSE(block.resistivityTlow.setValue(80.5));
  EXPECT_TRUE(block.resistivityThigh.setValue(20));
  EXPECT_FALSE(block.resistivityThigh.setValue(19));
  // Just below absolute zero, which is -273.15 degrees Celsius.
  EXPECT_FALSE(block.resistivityTref.setValue(-273.2));
}

TEST(PhaseChangeProperties, HidesAndKeepsItsValuesWhileOff) {
  SolidDataSet set(nullptr);
  set.phaseChange.latentHeat.initValue(2e5);
  set.phaseChange.phaseChangeEnabled.initValue(true);
  set.updateVisibility();
  EXPECT_EQ(set.phaseChange.latentHeat.visibility, Visibility::shown);
  set.phaseChange.phaseChangeEnabled.setValue(false);
  set.updateVisibility();
  EXPECT_EQ(set.phaseChange.latentHeat.visibility, Visibility::hidden);
  // Switching phase change off hides the latent heat but leaves its 2e5 in place, ready for
  // switching on again.
  EXPECT_EQ(set.phaseChange.latentHeat.value, 2e5);
  EXPECT_FALSE(set.phaseChange.meltTemperatureBand.setValue(0));
  EXPECT_TRUE(set.phaseChange.meltTemperature.setValue(-300));
}

TEST(FluidDataSet, ShowsWhatItsModelsNeed) {
  FluidDataSet fluid(nullptr);
  fluid.conductivity.type.initFromModelValue(0);
  fluid.updateVisibility();
  EXPECT_THAT(shownOn(fluid), ElementsAre("name", "conductivityType", "conductivity", "viscosityType", "viscosity",
                                          "densityType", "density", "specificHeat", "expansivity"));
  // Type 1 adds a coefficient and a reference temperature to conductivity and viscosity. For
  // density it swaps the plain value and the expansivity for a molecular weight.
  fluid.conductivity.type.setValue(1);
  fluid.viscosity.type.setValue(1);
  fluid.densityType.setValue(1);
  fluid.updateVisibility();
  EXPECT_THAT(shownOn(fluid), ElementsAre("name", "conductivityType", "conductivity", "conductivityCoeff",
                                          "conductivityTref", "viscosityType", "viscosity", "viscosityCoeff",
                                          "viscosityTref", "densityType", "molecularWeight", "specificHeat"));
  // A mixed type does not say which model applies, so even the value that types 0 and 1 both show
  // is hidden.
  fluid.conductivity.type.state = ValueState::mixed;
  fluid.updateVisibility();
  EXPECT_EQ(fluid.conductivity.value.visibility, Visibility::hidden);
}

TEST(FluidDataSet, OffersDiffusivityWhereThereAreSpecies) {
  FakeResolver resolver;
  resolver.productFacts.offersConcentrations = true;
  FluidDataSet fluid(&resolver);
  fluid.updateVisibility();
  EXPECT_EQ(fluid.diffusivityInPrimaryFluid.visibility, Visibility::shown);
  FindProperties list;
  FluidDataSet::appendFindProperties(list, &resolver);
  EXPECT_EQ(list.size(), 14u);
}

TEST(FluidDataSet, TellsItsTemperatureUnitsApart) {
  FluidDataSet fluid(nullptr);
  // The two units have the same name, so a lookup by name alone could not tell them apart; the
  // qualifier and the property id do.
  EXPECT_EQ(fluid.conductivity.temperatureUnit.key.name, fluid.viscosity.temperatureUnit.key.name);
  EXPECT_EQ(fluid.conductivity.temperatureUnit.key.qualifier, "conductivity");
  EXPECT_EQ(fluid.viscosity.temperatureUnit.key.qualifier, "viscosity");
  EXPECT_EQ(fluid.getProperty(2183), &fluid.conductivity.reference);
  EXPECT_EQ(fluid.getProperty(2195), &fluid.viscosity.temperatureUnit);
}
