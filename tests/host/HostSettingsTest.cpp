// Units, preferences and the transient solution of the host's project, as commands change them.
#include <gmock/gmock.h>

#include "commands/CommandManager.h"
#include "data/NumericValue.h"
#include "geometry/PRJOverAll.h"
#include "host/HeadlessHost.h"
#include "project/operations/NumberedRequests.h"
#include "support/ScriptRun.h"

namespace {

using testing::ElementsAre;
using zyninterface::PreviousDataSet;

// The units are edited in the manager's own set, applied with setData, and taken back by applying
// what the first call left in undo.
TEST(HostSettings, ShowNewObjectsInTheChosenUnits) {
  HeadlessHost host;
  zyncmd::CommandManager commands(host);
  HostUnits& units = host.getGuiUnitsInterfaceManager();
  // Gives false both when no unit has the key and when the unit refuses the text, so a misspelt
  // key fails the test instead of passing unnoticed.
  const auto choose = [&](std::string_view key, const char* text) {
    for (const auto& unit : dynamic_cast<zyndata::UnitsDataSet&>(*units.getDataSet()).getUnits()) {
      if (unit->key.name == key) return unit->setValueFromString(text);
    }
    return false;
  };
  EXPECT_TRUE(choose("lengthUnit", "mm"));
  // Octal 260 is the degree sign in Latin-1. An octal escape ends after three digits, so the F
  // stays a letter; a hexadecimal escape would have taken it in as another digit.
  EXPECT_TRUE(choose("temperatureDifferenceUnit", "\260F"));
  PreviousDataSet undo, redo;
  ASSERT_TRUE(units.setData(*units.getDataSet(), undo));
  // Applying a set also clears its marks of change.
  EXPECT_FALSE(units.getDataSet()->isModified());
  EXPECT_EQ(host.project.getUnitSettings()[0], 2u);
  EXPECT_EQ(host.project.getUnitSettings()[37], 1u);  // not at the place of its category
  ScriptRun(commands, "<create_geometry geometry_type=\"cuboid\"/>");
  // A new object takes over the index of the project's length unit, the 2 seen above at place 0.
  EXPECT_EQ(host.project.geometricModel.getRootAssembly()->userChildren()[0]->state.lengthUnit, 2u);
  ASSERT_TRUE(units.setData(*undo, redo));
  EXPECT_EQ(host.project.getUnitSettings(), UnitSettings());
}

TEST(HostSettings, OfferNoUnitThatIsTheOnlyOne) {
  HeadlessHost host;
  const auto& set = dynamic_cast<zyndata::UnitsDataSet&>(*host.getGuiUnitsInterfaceManager().getDataSet());
  // A list of one entry leaves nothing to choose, so such a unit must not be in the set at all.
  for (const auto& unit : set.getUnits()) EXPECT_GT(unit->getValueList().size(), 1u) << unit->key.name;
}

TEST(HostSettings, ChangeTheProjectsCopyOfThePreferences) {
  HeadlessHost host;
  HostPreferences& preferences = host.getGuiUserPreferencesInterfaceManager();
  zyndata::UserPreferencesDataSet& set = *preferences.getDataSet();
  EXPECT_FALSE(set.find("DBPreferences.SnapSize")->valid);  // the project keeps none
  EXPECT_TRUE(set.find("AnalyzePreferences.ShowTitle")->setValueFromString("true"));
  // Two colours of the project have nearly the same name. Green is 0.5 in the text, so it has to
  // arrive in resultTopBackgroundColor while topBackgroundColor keeps its 0.
  EXPECT_TRUE(set.find("AnalyzePreferences.TopBackgroundColor")->setValueFromString("0.25 0.5 1"));
  EXPECT_TRUE(set.find("Preferences.IterationFrequency")->setValueFromString("7"));
  PreviousDataSet undo, redo;
  ASSERT_TRUE(preferences.setData(set, undo));
  const ProjectPreferences& kept = host.project.preferences;
  EXPECT_EQ(kept.showTitle, 1u);
  EXPECT_EQ(kept.resultTopBackgroundColor.green, 0.5);
  EXPECT_EQ(kept.topBackgroundColor.green, 0);
  EXPECT_EQ(kept.iterationFrequency, 7u);
  ASSERT_TRUE(preferences.setData(*undo, redo));
  EXPECT_EQ(kept.showTitle, 0u);
  EXPECT_EQ(kept.resultTopBackgroundColor.green, 0);
  // 100 is what the project held before the 7 was applied.
  EXPECT_EQ(kept.iterationFrequency, 100u);
  // A set of another kind is refused with false.
  EXPECT_FALSE(preferences.setData(*host.getGuiUnitsInterfaceManager().getDataSet(), redo));
}

TEST(HostSettings, ReplaceTheTransientSolutionInOneStep) {
  HeadlessHost host;
  HostTransientSolution& solution = host.getGuiTransientSolutionInterfaceManager();
  // A save time and a patch are there beforehand, so that the step has something to replace and
  // undo has something to bring back.
  host.project.transientSaveTimes.addSaveTime(5);
  host.project.timePatches.addPatch(std::make_unique<PRJTimePatch>(TimePatchRecord()));
  // This set holds one save time and no patch. Applying it replaces whole lists: the 5 goes, and
  // the patch goes because the new list is empty.
  zyndata::TransientSolutionDataSet next(nullptr);
  next.getTransientOverallDataSet().transientSolution.setValue(true);
  next.getTransientOverallDataSet().totalEndTime.setValue(60);
  next.getSaveTimesListProperty().addSaveTime(30);
  PreviousDataSet undo, redo, again;
  ASSERT_TRUE(solution.setData(next, undo));
  // Used after the first step and again after redo, as both must lead to the same state.
  const auto expectNew = [&] {
    EXPECT_TRUE(host.project.modelData.isTransient());
    EXPECT_EQ(host.project.transientControl.getTotalEndTime(), 60);
    EXPECT_EQ(host.project.timePatches.getNumPatches(), 0u);
    EXPECT_THAT(host.project.transientSaveTimes.getSaveTimes(), ElementsAre(30));
  };
  expectNew();
  EXPECT_TRUE(solution.getCurrentDataSet()->isTransientSolution());
  ASSERT_TRUE(solution.setData(*undo, redo));
  EXPECT_FALSE(host.project.modelData.isTransient());
  EXPECT_EQ(host.project.transientControl.getTotalEndTime(), 1);
  EXPECT_EQ(host.project.timePatches.getNumPatches(), 1u);
  EXPECT_THAT(host.project.transientSaveTimes.getSaveTimes(), ElementsAre(5));
  // Redo applies what the undo step handed out, not the set named next, so this also shows that
  // undo records the state it replaces.
  ASSERT_TRUE(solution.setData(*redo, again));
  expectNew();
}

TEST(HostSettings, ShowTheTimesThatRequestsHaveSetSince) {
  HeadlessHost host;
  HostTransientSolution& solution = host.getGuiTransientSolutionInterfaceManager();
  solution.getCurrentDataSet()->getTransientOverallDataSet().totalEndTime.setValue(7);  // an edit that is given up
  NumberedRequests requests(host.project);
  TransientControlRecord control;
  control.totalEndTime = 60;
  TimePatchRecord patch;
  EXPECT_EQ(requests.settingsRecordOperation(611, NumberedRequests::bytesOf(control)), 1);
  EXPECT_EQ(requests.listRecordOperation(708, NumberedRequests::bytesOf(patch)), 1);
  zyndata::TransientSolutionDataSet& page = *solution.getCurrentDataSet();
  // The page is filled from the project again when it is asked for: neither the abandoned 7 nor
  // the former end time may show.
  EXPECT_EQ(page.getTransientOverallDataSet().totalEndTime.value, 60);
  page.getTransientOverallDataSet().transientSolution.setValue(true);
  PreviousDataSet undo, redo;
  // The && fixes the order: undo is filled by the first call before the second one reads it.
  ASSERT_TRUE(solution.setData(page, undo) && solution.setData(*undo, redo));
  // The page carried the times set by requests, so applying it and taking it back must leave them
  // as they were.
  EXPECT_EQ(host.project.transientControl.getTotalEndTime(), 60);
  EXPECT_EQ(host.project.timePatches.getNumPatches(), 1u);
}

TEST(HostSettings, KeepWhatIsExported) {
  HeadlessHost host;
  auto& solver = host.getGuiSolutionControlInterfaceManager();
  zyndata::BciRomDataSet& set = *solver.getBciRomDataSet();
  EXPECT_TRUE(set.requiredAccuracy.setValue(0.25));
  PreviousDataSet undo, redo;
  EXPECT_TRUE(solver.setBciRomDataSet(set, undo));
  SolverExportRecord record;
  // 0.25 has an exact binary form, so narrowing it to float loses nothing and the comparison can
  // be exact.
  EXPECT_EQ(host.project.solverExport.getRecord(record).requiredAccuracy, 0.25f);
  EXPECT_FALSE(set.isModified());
  EXPECT_TRUE(solver.setBciRomDataSet(*undo, redo));
  EXPECT_EQ(host.project.solverExport.getRecord(record).requiredAccuracy, 0.001f);
  EXPECT_FALSE(solver.setBciRomDataSet(*host.getGuiUnitsInterfaceManager().getDataSet(), undo));

  set.setExportFilePath("rom.zip");
  set.resetValidStates();  // as a command does
  // The path has to reach the project although the valid states were reset just before.
  EXPECT_TRUE(solver.setBciRomDataSet(*solver.getBciRomDataSet(), undo));
  EXPECT_EQ(host.project.solverExport.getExportName(), "rom.zip");
  host.project.solverExport.clearExport();
  // The set follows the project here too: once the export is cleared there, the path it showed is
  // gone.
  EXPECT_EQ(solver.getBciRomDataSet()->getExportFilePath(), "");
}

}  // namespace
