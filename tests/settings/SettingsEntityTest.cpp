/*
 * Tests how turbulence, gravity, model data, global settings and overall control exchange their
 * values with the pages of the setup sheet. An object fills a page from its record; applying an
 * edited page changes the object, tells the listener and leaves the old values in a second page,
 * which undoes the edit when applied in turn. The fixture shares one listener, resolver and group
 * among the pages it makes, and the resolver decides which product and species they see. Other
 * tests cover what happens with foreign pages, unusual codes and attributes that are counted while
 * in use.
 */
#include <gtest/gtest.h>

#include <array>
#include <bit>
#include <limits>
#include <sstream>

#include "datasets/GlobalDataSet.h"
#include "datasets/GravityDataSet.h"
#include "datasets/ModelDataSet.h"
#include "datasets/ModelSetupChangeRecord.h"
#include "datasets/OverallControlDataSet.h"
#include "datasets/SolarDataSet.h"
#include "datasets/TransientListener.h"
#include "datasets/TransientSolutionDataSet.h"
#include "datasets/TurbulenceDataSet.h"
#include "datasets/VisibilityDataSet.h"
#include "settings/ModelSetupListener.h"
#include "settings/PRJGlobalSettings.h"
#include "settings/PRJGravity.h"
#include "settings/PRJModelData.h"
#include "settings/PRJOverallControl.h"
#include "settings/PRJTurbulence.h"
#include "settings/SolverControlListener.h"
#include "support/FakeResolver.h"
#include "support/ModelObjects.h"
#include "support/SettingText.h"
#include "support/SettingsEdits.h"

using namespace zyndata;

namespace {

// One counter serves all five callbacks, so a test can tell that a call notified nobody or
// notified once. The last gravity and global records are kept for checks of their content. No
// callback of TransientListener is overridden, so what arrives there is not counted.
struct Listener final : ModelSetupListener, SolverControlListener, TransientListener {
  int told = 0;
  GravityRecord gravity;
  GlobalSettingsRecord global;

  void modelDataChanged(const ModelDataRecord&) override { ++told; }
  void gravityChanged(const GravityRecord& record) override { ++told, gravity = record; }
  void globalSettingsChanged(const GlobalSettingsRecord& record) override { ++told, global = record; }
  void turbulenceChanged(const TurbulenceRecord&) override { ++told; }
  void overallControlChanged(const PRJOverallControl&) override { ++told; }
};

class SettingsEntities : public testing::Test {
 protected:
  // Both facts are used in the expected results: the market adds one edit to the overall control
  // page, and codes 8 and 9 are the species shown as concentration1 and concentration2.
  SettingsEntities() {
    resolver.productFacts.electronicsMarket = true;
    resolver.modelFacts.concentrations = {8, 9};
  }

  template <class Page>
  std::unique_ptr<Page> make() {
    // Pages have three kinds of constructor, and the first that fits is chosen at compile time.
    // Host is written out because make_unique cannot deduce its type from a braced list. A page
    // that fits neither of the first two forms must accept the listener alone.
    if constexpr (requires { Page({group, &listener, &resolver}); }) {
      return std::make_unique<Page>(typename Page::Host{group, &listener, &resolver});
    } else if constexpr (requires { Page(&listener, &resolver); }) {
      return std::make_unique<Page>(&listener, &resolver);
    } else {
      return std::make_unique<Page>(&listener);
    }
  }

  // Without the identities at the end of a record, which have gaps.
  template <class Record, class Entity, std::size_t words = sizeof(Record) / 4>
  static auto reader(const Entity& entity) {
    // Gives the record as 32-bit words, so an edit and its undo can be compared without naming
    // fields. The entity is held by reference and read anew at each call, so it must outlive the
    // reader. bit_cast compiles only for a trivially copyable record whose size is a multiple of
    // four bytes.
    return [&entity] {
      Record record;
      const auto all = std::bit_cast<std::array<uint32_t, sizeof(Record) / 4>>(entity.getRecord(record));
      return std::vector(all.begin(), all.begin() + words);
    };
  }

  FakeResolver resolver;
  Listener listener;
  LogicalGroup group{"settings"};
  ModelSetupChangeRecord changes;
};

TEST_F(SettingsEntities, TakeEachEditOnceAndUndoIt) {
  PRJTurbulence turbulence({.type = 0, .velocityScale = 0.1f, .model = 3, .lengthScale = 0.7f});
  // The two unnamed pointers only carry the types of page and record into the lambda. They are
  // null and never read.
  const auto editsOfPage = [&]<class Page, class Record>(auto& entity, Page*, Record*) {
    return countUndoneEdits([&] { return make<Page>(); }, [&](DataSet& set) { entity.fillDataSet(set); },
                            [&](DataSet& next, DataSet& previous) { entity.applyDataSet(next, previous, changes); },
                            reader<Record>(entity), listener.told);
  };
  EXPECT_EQ(editsOfPage(turbulence, (TurbulenceDataSet*)nullptr, (TurbulenceRecord*)nullptr), 8);
  PRJGravity gravity(
      {.gravityOption = 2, .direction = {0.1f, 0.2f, 0.3f}, .userGravityValue = 1, .gravityValue = 1.6f});
  EXPECT_EQ(editsOfPage(gravity, (GravityDataSet*)nullptr, (GravityRecord*)nullptr), 8);
  PRJModelData model(
      {.storeHeatFluxes = 1, .storeGradT = 1, .storeBnAndSc = 1, .jouleHeating = 1, .recirculationRatio = 0.1f});
  EXPECT_EQ(editsOfPage(model, (ModelDataSet*)nullptr, (ModelDataRecord*)nullptr), 18);

  // The solar, visibility and transient pages edit the same model object as the page above, each
  // through its own pair of fill and apply methods.
  EXPECT_EQ(countUndoneEdits([&] { return make<SolarDataSet>(); }, [&](DataSet& set) { model.fillSolarDataSet(set); },
                             [&](DataSet& next, DataSet& old) { model.applySolarDataSet(next, old, changes); },
                             reader<ModelDataRecord>(model), listener.told),
            11);
  EXPECT_EQ(countUndoneEdits([&] { return make<VisibilityDataSet>(); },
                             [&](DataSet& set) { model.fillVisibilityDataSet(set); },
                             [&](DataSet& next, DataSet& old) { model.applyVisibilityDataSet(next, old, changes); },
                             reader<ModelDataRecord>(model), listener.told),
            8);
  // This page belongs to a solution instead of standing alone, so make cannot build it. The model
  // has nothing to fill into it, hence the empty callback, and takes over a single edit from it.
  TransientSolutionDataSet solution(&listener);
  EXPECT_EQ(countUndoneEdits([&] { return std::make_unique<TransientOverallDataSet>(&solution); }, [](DataSet&) {},
                             [&](DataSet& next, DataSet& old) { model.applyTransientDataSet(next, old, changes); },
                             reader<ModelDataRecord>(model), listener.told),
            1);

  PRJGlobalSettings global({.radiantTemperature = 20.1f, .ambientTemperature = 19.9f});
  // Only the first 22 words are compared, which leaves out the identities of the transients behind
  // them. This apply needs no change record.
  EXPECT_EQ(countUndoneEdits([&] { return make<GlobalDataSet>(); }, [&](DataSet& set) { global.fillDataSet(set); },
                             [&](DataSet& next, DataSet& old) { global.applyDataSet(next, old); },
                             reader<GlobalSettingsRecord, PRJGlobalSettings, 22>(global), listener.told),
            22);
  PRJOverallControl overall({.errorVariable = 2, .fanRelaxation = 0.7f, .couplingType = 1});
  // Is 1 here, as the fixture sets the market, so 16 edits are expected.
  const int networks = productFacts(&resolver).electronicsMarket;  // else nobody corrects them
  EXPECT_EQ(countUndoneEdits([&] { return make<OverallControlDataSet>(); },
                             [&](DataSet& set) { overall.fillDataSet(set, nullptr, true); },
                             [&](DataSet& next, DataSet& old) { overall.applyDataSet(next, old); },
                             reader<OverallControlRecord>(overall), listener.told),
            15 + networks);
}

TEST_F(SettingsEntities, LeaveTheSheetOfAnotherBlockAlone) {
  PRJTurbulence turbulence;
  const auto gravityPage = make<GravityDataSet>(), previousGravity = make<GravityDataSet>();
  const auto page = make<TurbulenceDataSet>();
  gravityPage->gravityG.setStoredValue(1);
  page->length.setStoredValue(5);
  // Neither call may do anything: in the first both pages belong to gravity, in the second just
  // the page for the old values does. The length of 5 is therefore not taken, and lengthScale
  // keeps its default of 0.025.
  turbulence.applyDataSet(*gravityPage, *previousGravity, changes);
  turbulence.applyDataSet(*page, *previousGravity, changes);
  TurbulenceRecord record;
  EXPECT_EQ(turbulence.getRecord(record).lengthScale, 0.025f);
  EXPECT_EQ(listener.told, 0);
  EXPECT_FALSE(previousGravity->isModified());
  // Filling a page of another kind must leave it without values as well.
  turbulence.fillDataSet(*previousGravity);
  EXPECT_FALSE(previousGravity->gravityG.hasValue());
}

// With option 1 an index picks an axis, such as 0 for +x, 4 for +z and 5 for -z. With option 2 the
// given vector is scaled to length 1: {3, 0, 4} has length 5 and becomes {0.6, 0, 0.8}, while a
// zero vector stays zero instead of being divided by its length. Option 0 ignores the index and
// points along -y.
TEST_F(SettingsEntities, TurnGravityIntoAUnitVector) {
  const struct {
    GravityRecord record;
    Vector3D direction;
  } cases[] = {{{}, {0, -1, 0}},
               {{.directionIndex = 0}, {1, 0, 0}},
               {{.directionIndex = 5}, {0, 0, -1}},
               {{.directionIndex = 9}, {0, 0, -1}},  // as it was
               {{.gravityOption = 2, .direction = {3, 0, 4}}, {0.6, 0, 0.8}},
               {{.gravityOption = 2, .direction = {0, 0, 0}}, {0, 0, 0}},
               {{.gravityOption = 0, .directionIndex = 0}, {0, -1, 0}}};
  // One object goes through all cases, so their order matters: index 9 is unknown and keeps the -z
  // of the case before it.
  PRJGravity gravity;
  for (const auto& [record, direction] : cases) {
    gravity.setRecord(record);
    EXPECT_EQ(gravity.getDirection(), direction) << record.gravityOption << ' ' << record.directionIndex;
  }
  // A new object has no earlier direction to keep, so here the same index leaves the zero vector.
  EXPECT_EQ(PRJGravity({.directionIndex = 9}).getDirection(), Vector3D());

  GravityRecord record;
  // The given value counts only if userGravityValue is set; otherwise 5 is replaced by 9.81.
  gravity.setRecord({.gravityValue = 5});
  EXPECT_EQ(gravity.getRecord(record).gravityValue, 9.81f);
  gravity.setRecord({.userGravityValue = 1, .gravityValue = 5});
  EXPECT_EQ(gravity.getRecord(record).gravityValue, 5);

  const auto next = make<GravityDataSet>(), previous = make<GravityDataSet>(), again = make<GravityDataSet>();
  next->gravityDirection.setStoredFromModelValue(4);
  gravity.applyDataSet(*next, *previous, changes);
  EXPECT_EQ(gravity.getDirection(), (Vector3D{0, 0, 1}));
  EXPECT_EQ(listener.gravity.directionIndex, 4);
  EXPECT_TRUE(changes.has(SetupChange::gravity));
  // previous received the old values during the apply above, although it was never filled, and
  // that is enough to return to -y.
  gravity.applyDataSet(*previous, *again, changes);
  EXPECT_EQ(gravity.getDirection(), (Vector3D{0, -1, 0}));

  std::ostringstream dump;
  PRJGravity().print(dump);
  EXPECT_EQ(dump.str(),
            " --------------------------------------------- \n Gravity option 1\n"
            " Input Gravity direction (normal) 3\n g value 9.810000e+00\n"
            "[ 0.000000e+00, -1.000000e+00, 0.000000e+00 ]\n\n"
            " --------------------------------------------- \n");
}

TEST_F(SettingsEntities, CountTheTransientsThatVaryTheAmbient) {
  TestAttribute day(AttributeType::transient), night(AttributeType::transient);
  day.setName("Day");
  // The resolver finds transients by name, so both are registered before any settings refer to
  // them.
  resolver.addAttribute(AttributeType::transient, "Day", &day);
  resolver.addAttribute(AttributeType::transient, "Night", &night);
  {
    // The inner block ends the life of the settings while the transients live on, so that the
    // count after it shows whether the destructor released them.
    PRJGlobalSettings global({}, &day);
    // Setting the transient already in use must not count it twice.
    global.setRecord({}, &day, nullptr);
    EXPECT_EQ(day.getUseCount(), 1u);

    const auto next = make<GlobalDataSet>(), previous = make<GlobalDataSet>(), again = make<GlobalDataSet>();
    global.fillDataSet(*next);
    // Day moves from ambient to radiant in one apply. It loses one use and gains another, so its
    // count stays 1, while Night goes from 0 to 1.
    next->ambientTransient.setAttachment(&night, false);
    next->radiantTransient.setAttachment(&day, false);
    global.applyDataSet(*next, *previous);
    EXPECT_EQ(global.getAmbientTransient(), &night);
    EXPECT_EQ(day.getUseCount(), 1u);
    EXPECT_EQ(night.getUseCount(), 1u);
    EXPECT_EQ(listener.global.radiantTransient.getName(), "Day");
    std::vector<PRJEntity*> transients;
    global.collectTransients(transients);
    // The ambient transient comes first, then the radiant one.
    EXPECT_EQ(transients, (std::vector<PRJEntity*>{&night, &day}));

    global.applyDataSet(*previous, *again);
    EXPECT_EQ(global.getAmbientTransient(), &day);
    EXPECT_EQ(global.getRadiantTransient(), nullptr);
    EXPECT_EQ(night.getUseCount(), 0u);
  }
  EXPECT_EQ(day.getUseCount(), 0u);

  GlobalSettingsRecord record;
  record.ambientTransient.setName("Gone");
  // A name in the record without the object itself is not kept. The record is read by the
  // constructor first and then overwritten by getRecord.
  EXPECT_EQ(PRJGlobalSettings(record).getRecord(record).ambientTransient.getName(), "");
}

TEST_F(SettingsEntities, ShowAnotherSpeciesWhereTheChosenOneIsNoLongerSolved) {
  PRJGlobalSettings global;
  // Species are chosen by an index from 0, so 1 means the second one, code 9, here and in the
  // global page below.
  PRJModelData model({.visibilityConcentration = 1});
  const auto choose = make<GlobalDataSet>(), previous = make<GlobalDataSet>();
  global.fillDataSet(*choose);
  choose->concentrationName.setStoredValue(1);
  global.applyDataSet(*choose, *previous);

  // Code 9 gives way to 10. The list still has a second entry, but it is not taken for the chosen
  // one: the global page falls back to the first species, and the visibility page shows no choice.
  resolver.modelFacts.concentrations = {8, 10};
  const auto shown = make<GlobalDataSet>();
  global.fillDataSet(*shown);
  EXPECT_EQ(textOf(shown->concentrationName), "concentration1");
  const auto smoke = make<VisibilityDataSet>();
  model.fillVisibilityDataSet(*smoke);
  EXPECT_FALSE(smoke->selectedConcentration.hasValue());

  resolver.modelFacts.concentrations = {8, 9};  // the fills have changed nothing
  const auto later = make<GlobalDataSet>();
  // With code 9 solved again the old choice returns, so a fill may change what is shown but not
  // what is stored.
  global.fillDataSet(*later);
  EXPECT_EQ(textOf(later->concentrationName), "concentration2");
}

TEST_F(SettingsEntities, ReplaceSolverCodesThatAreOutOfUse) {
  PRJOverallControl overall({.temperatureBlockCorrectionType = 1, .couplingType = 0});
  OverallControlRecord record;
  // The constructor replaces both codes, 1 by 0 and 0 by 1. getRecord fills record and also
  // returns it, so the next line reads the same copy.
  EXPECT_EQ(overall.getRecord(record).temperatureBlockCorrectionType, 0);
  EXPECT_EQ(record.couplingType, 1);

  UnitSettings units{};
  // The unit of temperature differences is taken from this entry. Other fills in these tests pass
  // null and so give no units.
  units[37] = 1;
  const auto page = make<OverallControlDataSet>();
  overall.fillDataSet(*page, &units, true);
  EXPECT_EQ(page->temperatureDifferenceUnit.getUnitIndex(), 1u);

  std::ostringstream dump;
  // These values are printed as integers, and a plain cast of either would be undefined. 1e20 is
  // limited to the largest 32-bit int, and NaN becomes 0.
  overall.setRecord({.fanRelaxation = 1e20f, .terminationPrecision = std::numeric_limits<float>::quiet_NaN()});
  overall.print(dump);
  EXPECT_NE(dump.str().find("Fan Relaxation             :2147483647\n"), std::string::npos) << dump.str();
  EXPECT_NE(dump.str().find("Termination Precision      :0\n"), std::string::npos);
}

}  // namespace
