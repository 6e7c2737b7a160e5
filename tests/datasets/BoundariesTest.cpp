/*
 * Drives the sheets for ambient, surface exchange, occupancy and radiation settings through
 * filling, editing, applying and undoing, and checks which settings they show and which values
 * they refuse. Surroundings and Exchanger play the model objects: their exchange methods pair
 * settings with fields, and fill and apply work through those pairs. applyTo hands back a sheet
 * with the former values, so applying that sheet to the same object undoes the change. Visibility
 * is worked out by updateVisibility, so a test sets its choices first, then calls it, then looks.
 */
#include <gmock/gmock.h>

#include <array>

#include "attributes/OrderedCurve.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/AmbientDataSet.h"
#include "datasets/OccupancyDataSet.h"
#include "datasets/RadiationDataSet.h"
#include "datasets/SurfaceExchangeDataSet.h"
#include "support/FakeResolver.h"
#include "support/SettingText.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::ElementsAre;
using testing::Pair;

namespace {

template <class Set, class Object>
std::unique_ptr<Set> applyTo(Object& object, Set& next) {  // answers the undo data
  // The clone gives apply a sheet of the same concrete type to put the old values in, which is
  // also what makes the static_cast below valid.
  std::unique_ptr<DataSet> previous = next.clone();
  DataChangeRecord record;
  EXPECT_TRUE(apply(object, next, *previous, record));
  return std::unique_ptr<Set>(static_cast<Set*>(previous.release()));
}

std::vector<unsigned> shownIds(const AttributeDataSet& set) {
  std::vector<Property*> all;
  set.getProperties(all);
  std::vector<unsigned> shown;
  for (const Property* setting : all) {
    // Units and notes are dropped, so the expected lists need to name just the settings proper, in
    // the order getProperties gives them.
    const bool isUnit = setting->valueType == ValueType::unit || setting->valueType == ValueType::note;
    if (!isUnit && setting->visibility == Visibility::shown) shown.push_back(setting->propertyId);
  }
  return shown;
}

struct Surroundings {
  unsigned chosen = 0;
  std::array<float, 15> concentrations{};

  void exchange(Exchange& x, DataSet& all) {
    auto& set = dynamic_cast<AmbientDataSet&>(all);
    x(set.concentrationName, chosen);
    // The value belongs to whichever species is chosen, so chosen has to be exchanged first: when
    // the name moves from 2 to 5 in the same sheet, 0.25 must land in entry 5 and not in entry 2.
    // The comma lets the setter answer true after assigning.
    x(set.ambientConcentration, Access{[this] { return concentrations[chosen]; },
                                       [this](float value) { return concentrations[chosen] = value, true; }});
    x(set, concentrations);
  }
};

struct Exchanger {
  int method = 0, type = 0;
  float constant = 0;
  OrderedCurve profile{};

  void exchange(Exchange& x, DataSet& all) {
    auto& set = dynamic_cast<SurfaceExchangeDataSet&>(all);
    x(set.heatTransferMethod, method);
    x(set.volumeCoefficientType, type);
    x(set.constantCoeffValue, constant);
    x(set.curve, profile);
  }
};

}  // namespace

TEST(AmbientDataSet, ChangesOneSpeciesAndCarriesThemAllAsAWhole) {
  FakeResolver resolver;
  resolver.productFacts.offersConcentrations = true;
  // Two species are on offer, so position 1 in the sheet's list is the one kept in
  // concentrations[5], while kitchen starts on species 2.
  resolver.modelFacts.concentrations = {ConcentrationProperty::reverseMapValue(2),
                                        ConcentrationProperty::reverseMapValue(5)};
  Surroundings kitchen, hall;
  kitchen.chosen = 2;
  kitchen.concentrations[5] = 0.5f;
  const Surroundings before = kitchen;

  AmbientDataSet sheet(&resolver);
  fill(kitchen, sheet);
  sheet.concentrationName.setValue(1);
  sheet.ambientConcentration.setValue(0.25);
  const auto undo = applyTo(kitchen, sheet);
  EXPECT_EQ(kitchen.concentrations[5], 0.25f);
  EXPECT_EQ(kitchen.concentrations[2], 0);
  // Undo has two things to put back: the choice, from 5 to 2, and entry 5, from 0.25 to 0.5.
  applyTo(kitchen, *undo);
  EXPECT_EQ(kitchen.chosen, 2u);
  EXPECT_EQ(kitchen.concentrations, before.concentrations);

  AmbientDataSet copied(&resolver);
  fill(kitchen, copied);
  // Nothing was edited here, so the marking is what makes apply write the sheet. hall starts with
  // zeros and must receive the whole array, not just the entry of the chosen species.
  copied.markAllModified();
  const auto undoPaste = applyTo(hall, copied);
  EXPECT_EQ(hall.concentrations, kitchen.concentrations);
  applyTo(hall, *undoPaste);
  EXPECT_EQ(hall.concentrations, Surroundings().concentrations);
}

TEST(AmbientDataSet, ShowsTurbulenceAndSpeciesWhereTheModelHasThem) {
  FakeResolver resolver;
  resolver.productFacts.offersConcentrations = true;
  // The resolver outlives the passes and nothing clears its species again, so the pass without
  // them has to come first. The checks after the loop rely on what the second pass left.
  for (const bool has : {false, true}) {
    resolver.modelFacts.solvesTurbulence = has;
    if (has) resolver.modelFacts.concentrations = {ConcentrationProperty::reverseMapValue(0)};
    AmbientDataSet set(&resolver);
    set.updateVisibility();
    for (const Property* setting :
         std::initializer_list<Property*>{&set.turbulentKineticEnergy, &set.turbulentDissipationRate,
                                          &set.concentrationName, &set.ambientConcentration}) {
      EXPECT_EQ(setting->visibility == Visibility::shown, has) << setting->key.name;
    }
  }
  AmbientDataSet set(&resolver);
  EXPECT_FALSE(set.ambientConcentration.setValue(1.5));
  // -274 lies just below absolute zero in degrees Celsius.
  EXPECT_FALSE(set.ambientTemperature.setValue(-274));
  EXPECT_EQ(layoutOf(set)[0],
            "attributeData_Ambient: name gaugePressure ambientTemperature radiantTemperature turbulentKinecticEnergy "
            "turbulentDissipationRate heatTransferCoefficient externalVelocityX0 externalVelocityY0 externalVelocityZ0 "
            "UNUSED_STRING concentrationName ambientConcentration UNUSED_STRING radiantTransient ambientTransient");
  FindProperties list;
  AmbientDataSet::appendFindProperties(list, &resolver);
  EXPECT_EQ(list.size(), 11u);
}

TEST(SurfaceExchangeDataSet, ShowsWhatTheMethodNeeds) {
  const struct {
    unsigned method, surface, volume, reference;
    std::vector<unsigned> shown;  // the chart is 147
  } cases[] = {{0, 0, 0, 1, {152, 153}},
               {0, 1, 0, 0, {152, 153, 155, 158}},
               {0, 1, 1, 1, {152, 153, 155, 158, 159}},
               {1, 1, 0, 1, {152, 154, 156, 158, 159, 160, 161}},
               {1, 1, 1, 1, {147, 152, 154, 160}}};
  for (const auto& expected : cases) {
    SurfaceExchangeDataSet set;
    // Hiding the name keeps its id out of the lists, which then depend on the four choices alone.
    set.name.setVisible(false);
    set.heatTransferMethod.value = expected.method;
    set.surfaceCoefficientType.value = expected.surface;
    set.volumeCoefficientType.value = expected.volume;
    set.referenceTemperatureType.value = expected.reference;
    set.updateVisibility();
    EXPECT_EQ(shownIds(set), expected.shown);
  }
}

TEST(SurfaceExchangeDataSet, KeepsTheProfileWhileAConstantCounts) {
  Exchanger sink{.method = 1, .type = 1};
  SurfaceExchangeDataSet sheet;
  const CurvePoint points[] = {{2, 20}, {1, 10}};
  sheet.curve.store(points);
  sheet.velocityUnit.setValue(1);
  EXPECT_TRUE(sheet.isModified());
  applyTo(sink, sheet);

  // Starting from type 1, the sink goes to type 0 and back, and gets a constant both times. The
  // curve is not touched in either sheet, so it must still be in the sink afterwards.
  for (const unsigned type : {0, 1}) {
    SurfaceExchangeDataSet next;
    fill(sink, next);
    next.volumeCoefficientType.setValue(type);
    next.constantCoeffValue.setValue(5);
    applyTo(sink, next);
  }
  SurfaceExchangeDataSet shown;
  fill(sink, shown);
  // The points were stored with 2 before 1 and come back ordered by their first number.
  EXPECT_THAT(pointsOf(shown.curve.ensureCurve()), ElementsAre(Pair(1, 10), Pair(2, 20)));
}

TEST(OccupancyDataSet, AsksForThePowerOfASpecifiedActivity) {
  OccupancyDataSet set;
  EXPECT_EQ(layoutOf(set)[0], "attributeData_Occupancy: name occupancyLevel activityLevel activityLevelValue");
  // Code 7 stands for one the choice does not know: it reads back as 1, so the power stays hidden.
  // Code 0 is the one that asks for it.
  for (const int code : {0, 1, 2, 3, 7}) {
    OccupancyDataSet people;
    people.activityLevel.initFromModelValue(code);
    people.updateVisibility();
    EXPECT_EQ(people.activityLevelValue.visibility == Visibility::shown, code == 0);
    EXPECT_EQ(people.activityLevel.getStoredModelValue(), code == 7 ? 1 : code);
  }
  // 32767 is the largest signed 16-bit number, and the level is refused from the next one on.
  EXPECT_TRUE(set.occupancyLevel.setValue(32767));
  EXPECT_FALSE(set.occupancyLevel.setValue(32768));
  EXPECT_FALSE(set.activityLevelValue.setValue(-1));
}

TEST(RadiationDataSet, AsksForTheToleranceOfASubdividedSurface) {
  for (const int code : {0, 1, 2, 3}) {
    RadiationDataSet set;
    set.surface.initFromModelValue(code);
    set.updateVisibility();
    EXPECT_EQ(set.subdividedSurfaceTolerance.visibility == Visibility::shown, code == 2);
    EXPECT_EQ(set.minimumAreaConsidered.visibility, Visibility::shown);
    // Codes 0 to 2 come back as they are, and 3 comes back as 0, since 3 % 3 is 0.
    EXPECT_EQ(set.surface.getStoredModelValue(), code % 3);
  }
  RadiationDataSet set;
  // Zero is refused as a tolerance but is a valid minimum area, so the two lower bounds must not
  // be merged into one rule.
  EXPECT_FALSE(set.subdividedSurfaceTolerance.setValue(0));
  EXPECT_TRUE(set.minimumAreaConsidered.setValue(0));
}
