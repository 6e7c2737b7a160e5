/*
 * Tests the pages that set up a model: which settings they offer for the facts of the product and
 * the model, which values they refuse, and what they keep while hidden. Alone puts one page in a
 * group of its own and lays it out; its update() then recomputes visibility and lists what is
 * shown, so tests alternate between changing a setting and calling update(). Pages that need no
 * layout are built directly and checked property by property. The change record is tested by
 * sending a data set through apply and its undo data after it.
 */
#include <gmock/gmock.h>

#include "data/Exchange.h"
#include "datasets/GravityDataSet.h"
#include "datasets/ModelDataSet.h"
#include "datasets/ModelSetupChangeRecord.h"
#include "datasets/SolarDataSet.h"
#include "datasets/SolverExportDataSet.h"
#include "datasets/TransientOverallDataSet.h"
#include "datasets/TurbulenceDataSet.h"
#include "datasets/VisibilityDataSet.h"
#include "support/FakeResolver.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;
using testing::Not;

namespace {

// A page that stands alone in its group, with all that it lays out.
template <class Page>
struct Alone {
  // The sheet lives just as long as the constructor. What the tests read later is the group, which
  // the page gets at construction and which shownIn lists.
  explicit Alone(AttributeResolver* resolver = nullptr) : page({group, nullptr, resolver}) {
    PropertySheet sheet;
    page.fillPropertySheet(sheet);
    // Decided at compile time: a page type without fillStoredVariablesGroup skips the call, where
    // a plain if would not compile for it.
    if constexpr (requires { page.fillStoredVariablesGroup(); }) page.fillStoredVariablesGroup();
  }
  // Recomputes before listing, so that a setting or a fact changed since the last call counts.
  std::vector<std::string_view> update() {
    page.updateVisibility();
    return shownIn(group);
  }
  // Stands ahead of page because page is built with a reference to it, and members are built in
  // the order of declaration.
  LogicalGroup group{"model"};
  Page page;
};

}  // namespace

TEST(ModelDataSet, OffersJouleHeatingInElectronics) {
  FakeResolver resolver;
  resolver.productFacts = {.electronicsMarket = true, .offersConcentrations = true};
  Alone<ModelDataSet> model(&resolver);
  EXPECT_THAT(model.update(),
              ElementsAre("typeOfSolution", "typeOfDimensionality", "typeOfRadiation", "jouleHeating", "solarRadiation",
                          "concentrations", "transientSolution", "fluidAttribute", "calculate", "storeMassFluxes",
                          "storeSurfaceTemperatures", "storePowerDensity", "storeHeatFluxes", "storeGradT"));
  // The list above lacks this setting although it is read-only and not hidden: shownIn leaves out
  // what can only be read. It joins the list once storeGradT and storeHeatFluxes are both on.
  EXPECT_EQ(model.page.storeBnAndSc.visibility, Visibility::readOnly);
  model.page.storeGradT.setValue(true), model.page.storeHeatFluxes.setValue(true);
  EXPECT_THAT(model.update(), Contains("storeBnAndSc"));
}

TEST(ModelDataSet, OffersResultsOfRoomsElsewhere) {
  FakeResolver resolver;
  resolver.productFacts.offersConcentrations = true;
  Alone<ModelDataSet> model(&resolver);
  model.page.storeLMA.setValue(true), model.page.storeVisibilityDistance.setValue(true);
  const auto room = model.update();
  EXPECT_THAT(room, IsSupersetOf({"storeMeanRadiantTemperature", "storeLMA", "recirculationRatio"}));
  EXPECT_THAT(room, Not(Contains("jouleHeating")));
  EXPECT_EQ(model.page.storeVisibilityDistance.visibility, Visibility::readOnly);  // without a species in use
  // The page is not built again. It asks the resolver during the update, so a species that appears
  // later is enough to open the visibility distance and its parameters.
  resolver.modelFacts.concentrations = {101};
  EXPECT_THAT(model.update(), IsSupersetOf({"storeVisibilityDistance", "visibilityDistanceParameters"}));

  // Not(AnyOf(...)) demands that none of the names is shown. One name left on the page would fail
  // the check.
  model.page.typeOfSolution.setValue(2);
  EXPECT_THAT(model.update(), Not(testing::AnyOf(Contains("concentrations"), Contains("storeMassFluxes"),
                                                 Contains("storeVisibilityDistance"))));
  model.page.typeOfSolution.setValue(1);
  EXPECT_THAT(model.update(), Not(testing::AnyOf(Contains("typeOfRadiation"), Contains("solarRadiation"),
                                                 Contains("storeHeatFluxes"))));
  model.page.typeOfSolution.setValue(0);
  // The list in room dates from before the species was added, so more is shown now and a superset
  // is the right comparison. storeLMA kept its value through both other types of solution.
  EXPECT_THAT(model.update(), IsSupersetOf(room));
  EXPECT_TRUE(model.page.storeLMA.value);
  EXPECT_FALSE(model.page.recirculationRatio.setValue(1));
}

TEST(ModelSetupChangeRecord, NamesWhatWasChangedAndUndone) {
  // Plays the model with two settings, each tied to its own kind of change, so that the record can
  // show one kind without the other.
  struct Model {
    int radiation = 0, dimensions = 1;
    void exchange(Exchange& x, DataSet& all) {
      auto& set = dynamic_cast<ModelDataSet&>(all);
      x(set.typeOfRadiation, radiation, SetupChange::radiation);
      x(set.typeOfDimensionality, dimensions, SetupChange::dimensionality);
    }
  } model;
  Alone<ModelDataSet> next, previous, unused;
  fill(model, next.page);
  next.page.typeOfRadiation.setValue(2);
  // The first pass applies the edit and collects the old values in previous; the second applies
  // previous and so undoes it, leaving radiation at 0 again. Both must report radiation and not
  // dimensionality. The record is made anew in each pass, or the mark of the first would still
  // stand in the second.
  for (auto [now, old] : {std::pair{&next.page, &previous.page}, {&previous.page, &unused.page}}) {
    ModelSetupChangeRecord record;
    EXPECT_TRUE(apply(model, *now, *old, record));
    EXPECT_TRUE(record.has(SetupChange::radiation));
    EXPECT_FALSE(record.has(SetupChange::dimensionality));
    EXPECT_TRUE(record.anyChanged());
  }
  EXPECT_EQ(model.radiation, 0);
  ModelSetupChangeRecord stored;
  // A change to what is stored is recorded but does not count for anyChanged.
  stored.mark(SetupChange::storedVariables);
  EXPECT_FALSE(stored.anyChanged());
}

TEST(TurbulenceDataSet, ShowsTheInputsOfItsModel) {
  Alone<TurbulenceDataSet> turbulence;
  EXPECT_THAT(turbulence.update(), ElementsAre("turbulenceType", "turbulenceModel", "multiplier"));
  // Model 3 swaps the multiplier for the stratification setting, and type 0 then removes
  // everything but the type itself. initFromModelValue takes the model's code, which need not be
  // the position in the list.
  turbulence.page.turbulenceModel.initFromModelValue(3);
  EXPECT_THAT(turbulence.update(), ElementsAre("turbulenceType", "turbulenceModel", "keModelStratification"));
  turbulence.page.turbulenceType.initFromModelValue(0);
  EXPECT_THAT(turbulence.update(), ElementsAre("turbulenceType"));
}

TEST(TurbulenceDataSet, WritesTheCodeOfItsProduct) {
  // The code written for the first type differs by product, so the test asks for it and expects
  // the matching first turbulence model. It holds in either product. Reading is more tolerant than
  // writing: 1, 2 and 5 all lead to index 0.
  const bool main = TurbulenceTypeEnum::modelValueFromIndex(0) == 1;
  TurbulenceModelEnum model(2);
  for (int code : {1, 2, 5}) EXPECT_EQ(TurbulenceTypeEnum::indexFromModelValue(code), 0u);
  EXPECT_EQ(model.getValueList()[0].name, main ? "revisedAlgebraic" : "cappedLvel");
  EXPECT_EQ(model.getValueList()[2].name, "lvelKEpsilon");
  EXPECT_EQ(TurbulenceModelEnum::indexFromModelValue(0), 1u);
}

TEST(GravityDataSet, ShowsAnAxisOrThreeComponents) {
  Alone<GravityDataSet> gravity;
  EXPECT_THAT(gravity.update(), ElementsAre("gravityType"));
  gravity.page.gravityType.initFromModelValue(1);
  EXPECT_THAT(gravity.update(), ElementsAre("gravityType", "gravityDirection", "value"));
  gravity.page.gravityType.setValue(2);
  gravity.page.magnitude.setValue(1);
  EXPECT_THAT(gravity.update(), ElementsAre("gravityType", "UNSEEN_STRING", "value", "gravityG"));

  // One direction can be ruled out at a time in this test: after the call with 6, entry 3 is
  // available again. The reason text is checked while the entry is still ruled out.
  gravity.page.gravityDirection.setDisabledDirection(3);
  EXPECT_FALSE(gravity.page.gravityDirection.getValueList()[3].available);
  EXPECT_EQ(gravity.page.gravityDirection.getValueList()[3].unavailableReason, "gravityDirectionDisable");
  gravity.page.gravityDirection.setDisabledDirection(6);
  EXPECT_TRUE(gravity.page.gravityDirection.getValueList()[3].available);
  EXPECT_EQ(GravityDirectionEnum::indexFromModelValue(7), 3u);
}

TEST(TransientOverallDataSet, CanBeReadWhileTheSolutionIsSteady) {
  TransientOverallDataSet times(nullptr);
  times.totalEndTime.initValue(120);
  // While the solution is steady the times are read-only, not hidden, so they can still be read
  // and converted.
  times.updateEnabledStates();
  EXPECT_EQ(times.totalEndTime.visibility, Visibility::readOnly);
  double shown = 0;
  EXPECT_TRUE(times.totalEndTime.getValue(shown));
  // 120 seconds read as 2 minutes, while the stored value stays at 120.
  ASSERT_TRUE(times.timeUnit.setValueFromString("min"));
  EXPECT_TRUE(times.totalEndTime.getValue(shown));
  EXPECT_EQ(shown, 2);
  EXPECT_EQ(times.totalEndTime.value, 120);
  times.transientSolution.setValue(true);
  times.updateEnabledStates();
  EXPECT_EQ(times.totalEndTime.visibility, Visibility::shown);
  EXPECT_FALSE(times.totalStartTime.setValue(-1));
}

TEST(SolarDataSet, ShowsWhatTheCalculatorFoundAndAppliesNothingOfIt) {
  // Answers for one day and one latitude alone and leaves the results untouched otherwise. Finding
  // 800 and 62 on the page therefore proves that both inputs reached the calculator.
  struct Noon : SolarCalculator {
    void compute(const SolarInputs& inputs, SolarResults& results) override {
      if (inputs.day == 172 && inputs.latitude == 51.5) results = {800, 180, 62};
    }
  } noon;
  SolarDataSet solar(nullptr);
  solar.latitude.setValue(51.5);
  solar.solarDay.setValue(172);
  solar.calculate(noon);
  EXPECT_EQ(solar.calculatedSolarIntensity.value, 800);
  EXPECT_EQ(solar.solarAltitude.value, 62);
  // Calculated results must not travel to the model as if the user had entered them, so marking
  // everything as modified passes over the solar altitude.
  solar.markAllModified();
  EXPECT_FALSE(solar.solarAltitude.isModified());
  EXPECT_EQ(solar.getProperty(9231), nullptr);

  solar.solarCalculationType.initFromModelValue(false);
  solar.updateVisibility();
  EXPECT_EQ(solar.cloudiness.visibility, Visibility::hidden);
  EXPECT_EQ(solar.calculatedSolarIntensity.visibility, Visibility::readOnly);
  SolarDataSet other(nullptr);
  // Availability belongs to the single property and not to its type: ruling out values on one page
  // leaves the other page as it was.
  solar.angleMeasuredFrom.setAllValuesAvailable(false);
  EXPECT_FALSE(solar.angleMeasuredFrom.getValueList()[1].available);
  EXPECT_TRUE(other.angleMeasuredFrom.getValueList()[1].available);
}

TEST(VisibilityDataSet, ShowsTheConstantOfAChangedTypeEachTime) {
  VisibilityDataSet smoke(nullptr, nullptr);
  smoke.proportionalityConstantType.initFromModelValue(0);
  smoke.predefinedProportionalityConstantValue.initValue(8.5);
  smoke.updateVisibility();
  EXPECT_EQ(smoke.predefinedProportionalityConstantValue.value, 8.5);  // as the model has it
  // A new type replaces the constant with its own, here 3. Going back to type 0 gives 8 and not
  // the earlier 8.5, since a value from the model survives just as long as the type is unchanged.
  smoke.proportionalityConstantType.setValue(1);
  smoke.updateVisibility();
  EXPECT_EQ(smoke.predefinedProportionalityConstantValue.value, 3);
  smoke.proportionalityConstantType.setValue(0);
  smoke.updateVisibility();
  EXPECT_EQ(smoke.predefinedProportionalityConstantValue.value, 8);
  // Type 2 has no predefined constant to show, so the field for a value of one's own takes its
  // place.
  smoke.proportionalityConstantType.setValue(2);
  smoke.updateVisibility();
  EXPECT_EQ(smoke.proportionalityConstantValue.visibility, Visibility::shown);
  EXPECT_EQ(smoke.predefinedProportionalityConstantValue.visibility, Visibility::hidden);
  EXPECT_EQ(SpecificExtinctionCoefficientTypeEnum::indexFromModelValue(5), 1u);
}

TEST(SolverExportDataSet, ClonesWithoutItsFile) {
  SolverExportDataSet exported, copy;
  exported.setExportFilePath("rom.zip");
  // Assignment carries the export path along, whereas clone() does not. The clone is a temporary
  // that lasts to the end of its statement, long enough for the cast and the call.
  copy = exported;
  EXPECT_EQ(copy.getExportFilePath(), "rom.zip");
  EXPECT_EQ(dynamic_cast<SolverExportDataSet&>(*copy.clone()).getExportFilePath(), "");
  BciRomExportFormatEnum format(1);
  format.initFromModelValue(2);
  EXPECT_EQ(format.getFileFilter(), "VHDL-AMS Files (*.zip)");
}
