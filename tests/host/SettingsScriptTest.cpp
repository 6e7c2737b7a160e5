// What a project solves and how, set by scripts.
#include <gmock/gmock.h>

#include <sstream>

#include "TimePatch.h"
#include "attributes/PRJFluidP.h"
#include "commands/CommandManager.h"
#include "commands/ModifySettingCommand.h"
#include "commands/ModifyTransientSolutionCommand.h"
#include "commands/SolverControlTableCommands.h"
#include "data/SolverVariables.h"
#include "host/AllAccounts.h"
#include "host/HeadlessHost.h"
#include "host/print/ScriptRunner.h"
#include "host/print/SettingsText.h"
#include "support/CommittedMessages.h"
#include "support/ScriptRun.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using zynscript::Outcome;

// Runs scripts against a project that is new for each test and compares the printed settings as
// text. That text leaves out whatever equals a new project, so an empty string means that nothing
// differs, and many expectations rest on this. Undo and redo go through the same command manager
// as the scripts. The log gathers what the manager reports, for the tests that ask what was logged
// or run it again.
class SettingsScripts : public testing::Test {
 protected:
  HeadlessHost host;
  // Built from host, so it has to stay declared below it: members are initialised in the order of
  // their declaration and destroyed in reverse.
  zyncmd::CommandManager commands{host};
  std::string log;

  SettingsScripts() {
    // Appends, so the log grows with each reported element until a test clears it. The elements
    // follow one another without a root, which is the form that run() takes, so a log can be fed
    // back as a script.
    commands.setLog([this](const zynscript::XMLNode& element) { log += zynscript::writeXML(element); });
  }
  void run(std::string_view elements) {
    // ASSERT_EQ leaves only this helper and not the test that called it. A reason that comes along
    // with Outcome::done does not fail the run; a test that cares about the reason makes its own
    // ScriptRun.
    const ScriptRun result(commands, elements);
    ASSERT_EQ(result.last, Outcome::done) << elements << result.reason;
  }
  std::string settings() {
    std::ostringstream text;
    printSettings(text, host);
    return text.str();
  }
  // Undoes the steps and redoes them; everything comes back each time.
  void expectExactUndo(int steps, const std::string& before) {
    // To be called right after the edits, with the number of steps that lead back to the given
    // text. It ends with those steps undone, so a test that wants to go on from the edited state
    // has to redo them first.
    const std::string after = settings();
    // Edits that change nothing would pass all the comparisons below, so they are ruled out here.
    EXPECT_NE(after, before);
    for (int i = 0; i < steps; ++i) EXPECT_TRUE(commands.undo());
    EXPECT_EQ(settings(), before);
    for (int i = 0; i < steps; ++i) EXPECT_TRUE(commands.redo());
    EXPECT_EQ(settings(), after);
    // The second round back shows that redone steps can be undone as exactly as those made by the
    // script itself.
    for (int i = 0; i < steps; ++i) EXPECT_TRUE(commands.undo());
    EXPECT_EQ(settings(), before);
  }
};

TEST_F(SettingsScripts, ShowWhatDiffersFromANewProject) {
  // The baseline for the whole fixture: a new project prints not even the heading.
  EXPECT_EQ(settings(), "");
  run(R"(<modify_model_config property_name="typeOfSolution" new_value="conductionOnly"/>
         <modify_solver_control property_name="outerIteration" new_value="200"/>
         <modify_solver_control property_name="falseTimeStepType" group_name="temperature" new_value="userSpecified"/>
         <modify_model_config property_name="solarRadiation" new_value="true"/>
         <modify_solar_configuration><new_value property_name="latitude" new_value="0.5" unit="rad"/>
         </modify_solar_configuration>
         <modify_units><new_value property_name="lengthUnit" new_value="mm"/></modify_units>)");
  // The lines come in an order of their own: the length unit was set last and is printed first.
  // The latitude went in as 0.5 rad and is printed in degrees, 0.5 * 180 / pi = 28.6479.
  EXPECT_EQ(settings(),
            "Settings\n"
            "  lengthUnit mm\n"
            "  typeOfSolution conductionOnly\n"
            "  solarRadiation true\n"
            "  outerIteration 200\n"
            "  falseTimeStepType temperature userSpecified\n"
            "  latitude 28.6479 deg\n");
  // Each of the six elements is one step, also the two that wrap their values in new_value
  // children.
  expectExactUndo(6, "");
}

TEST_F(SettingsScripts, MakeTheSystemGridFiner) {
  // The size has to be known before the cells are set, because the maximum sizes are stored as
  // percentages of it. With 0.2 m along x, the 50 mm given further down become 25 percent.
  run(R"(<modify_geometry property_name="sizeX" new_value="0.2" unit="m"><geometry_name name="System"/></modify_geometry>)");
  EXPECT_EQ(settings(), "");  // the largest cell counts in percent
  // The resize may have left marks of its own. They are cleared so that the checks below see only
  // what the edits of the grid cause.
  host.project.state.clearMarks();
  // A unit and the choice of an axis change only how the grid is entered, so the grid has to stay
  // up to date after both.
  run(R"(<modify_solver_control property_name="lengthUnit" new_value="mm"/>
         <modify_solver_control property_name="direction" new_value="z"/>)");
  EXPECT_EQ(host.project.state.gridOutOfDate, 0u);
  // The order counts. The preset comes first, so that the sizes for x and y replace what it gave,
  // and overrideAll comes last, because the y axis takes no maximum size of its own while that is
  // chosen.
  run(R"(<modify_solver_control property_name="presetGridConstraints" new_value="medium"/>
         <modify_solver_control property_name="maximumSize" group_name="x" new_value="50"/>
         <modify_solver_control property_name="direction" new_value="y"/>
         <modify_solver_control property_name="maximumSize" group_name="y" new_value="125"/>
         <modify_solver_control property_name="direction" new_value="overrideAll"/>)");
  EXPECT_EQ(host.project.state.gridOutOfDate, 1u);
  EXPECT_EQ(host.project.state.solutionOutOfDate, 0u);
  // 50 mm of 200 mm are 25 percent, and 125 mm are 12.5 percent of a y extent of 1 m. Choosing
  // overrideAll leaves the stored values of the axes as they were, so all three still differ.
  const auto& directions = host.project.thermalGridSmooth.getRecordData().directions;
  EXPECT_FLOAT_EQ(directions[0].maximumSize, 25);
  EXPECT_FLOAT_EQ(directions[1].maximumSize, 12.5);  // by itself
  EXPECT_FLOAT_EQ(directions[2].maximumSize, 5);
  EXPECT_EQ(directions[2].minimumNumber, 38u);
  EXPECT_THAT(settings(), HasSubstr("maximumSize x 0.05 m"));  // also while the axes differ
  // The scripts made 1 + 2 + 5 = 8 steps, but only 7 are undone. The one that remains is the
  // resize, which the settings do not print, so the text is empty already.
  expectExactUndo(7, "");
}

TEST_F(SettingsScripts, SayWhatTheSystemGridDoesNotTake) {
  run(R"(<modify_solver_control property_name="direction" new_value="overrideAll"/>)");
  const std::string before = settings();
  // Each setting is paired with the choice that blocks it on the y axis. The element has to fail,
  // name that choice as the reason and leave the settings alone.
  for (const auto& [setting, choice] : {std::pair{"maximumSize", "direction is overrideAll"},
                                        {"minimumNumber", "minNoMaxSize is maximumSize"},
                                        {"smoothingValue", "direction is overrideAll"}}) {
    const ScriptRun result(commands, std::string("<modify_solver_control property_name='") + setting +
                                         "' group_name='y' new_value='0.5'/>");
    EXPECT_EQ(result.last, Outcome::failed);
    EXPECT_THAT(result.reason, HasSubstr(std::string("has no effect while ") + choice));
    EXPECT_EQ(settings(), before);
  }
  // The x axis differs from y here: while overrideAll is chosen, its entry speaks for all axes. So
  // the number is stored, and the reason only warns that it does not count yet.
  const ScriptRun result(commands,
                         "<modify_solver_control property_name='minimumNumber' group_name='x' new_value='9'/>");
  EXPECT_EQ(result.last, Outcome::done);
  EXPECT_THAT(result.reason, HasSubstr("has no effect while minNoMaxSize is maximumSize"));
  // The number was given for x and is read from the third axis, which shows that overrideAll
  // passes it on.
  EXPECT_EQ(host.project.thermalGridSmooth.getRecordData().directions[2].minimumNumber, 9u);
}

TEST_F(SettingsScripts, AreRepeatedByTheirLog) {
  TemporaryDirectory directory;
  // Runs a script file through a ScriptRunner of its own, apart from the host of the fixture, and
  // answers the output from the root assembly on. What is printed before that is not compared.
  // Without that heading substr would throw, and the test would fail.
  const auto tail = [&](const char* script, const char* log) {
    std::ostringstream out, errors;
    EXPECT_EQ(ScriptRunner(out, errors).run(directory.path / script, directory.path / log), 0) << errors.str();
    return out.str().substr(out.str().find("\nRoot Assembly"));
  };
  // The undo and redo at the end belong to the test: the log has to lead to the same project
  // although a step was taken back and made again on the way.
  writeTextFile(directory.path / "script.xml", R"(<script>
    <modify_units><new_value property_name="timeUnit" new_value="min"/></modify_units>
    <create_geometry geometry_type="cuboid"/>
    <modify_geometry property_name="sizeX" new_value="0.5" unit="m"><geometry_name name="System"/></modify_geometry>
    <modify_transient_solution>
      <overall time_unit="min" solution_enabled="true" total_end_time="60"/>
      <time_patch time_patch_name="Start" time_patch_start_time="0" time_patch_end_time="5"
        time_patch_steps_type="minimumNumber" time_patch_steps_number="10" time_patch_step_size="1"
        time_patch_step_dist_type="increasingPower" time_patch_step_dist_index="1.5"/>
      <save_time save_time_value="0.1"/>
    </modify_transient_solution>
    <modify_model_config property_name="gravityType" new_value="gravityOff"/>
    <undo/>
    <redo/>
  </script>)");
  // The first run writes log.xml and the last one reads it as its script. The log of that second
  // run, again.xml, is not looked at.
  const std::string first = tail("script.xml", "log.xml");
  EXPECT_THAT(first, HasSubstr("totalEndTime 60 min"));
  EXPECT_THAT(first, HasSubstr("save_time 0.1"));
  EXPECT_EQ(tail("log.xml", "again.xml"), first);
}

TEST_F(SettingsScripts, EndAtWhatCannotBeSetAndLeaveTheSettings) {
  run(R"(<modify_model_config property_name="typeOfSolution" new_value="conductionOnly"/>)");
  const struct {
    const char *element, *reason;
    // Most cases expect a refusal, so they leave this out and get failed. The two that name
    // something other than a table for a row command state notTaken themselves.
    Outcome outcome = Outcome::failed;
  } cases[] = {
      {R"(<modify_solver_control property_name="outerIterations" new_value="2"/>)", "there is no setting"},
      {R"(<modify_solver_control property_name="outerIteration" new_value="40000"/>)", "cannot be \"40000\""},
      {R"(<modify_solver_control property_name="innerIterations" group_name="concentration5" new_value="9"/>)",
       "no use for"},
      {R"(<modify_solver_control property_name="transientMonitorPointStop" new_value="true"/>)", "cannot be changed"},
      {R"(<modify_model_config property_name="concentrations" new_value="true"/>)", "has no single value"},
      {R"(<modify_concentration property_name="concentrationsTable" row="1" column="0" new_value="Smoke"/>)",
       "cannot be changed"},
      {R"(<table_create_row_solver_control property_name="outerIteration"/>)", "no table is named", Outcome::notTaken},
      {R"(<table_delete_row_solver_control property_name="stops" row="0"/>)", "no table is named", Outcome::notTaken},
      {R"(<table_modify_row_solver_control property_name="monitorPointTable" row="7" column="1" new_value="9"/>)",
       "no cell in row 7"}};
  const std::string before = settings();
  for (const auto& [element, reason, outcome] : cases) {
    const ScriptRun result(commands, element);
    EXPECT_EQ(result.last, outcome) << element;
    EXPECT_THAT(result.reason, HasSubstr(reason)) << element;
    EXPECT_EQ(settings(), before) << element;
  }
  // One undo reaches the new project, so the only step is the one made before the cases. None of
  // the refused elements has left a step behind.
  EXPECT_TRUE(commands.undo());
  EXPECT_EQ(settings(), "");
}

TEST_F(SettingsScripts, ChangeAllThatACommandAsksForOrNothing) {
  const struct {
    // Written as group.setting=value, or setting=value without a group. Of each command, good and
    // next are accepted and wrong is refused.
    std::string command, good, wrong, next;  // a setting, with its group where it has one, and the value
  } cases[] = {{"modify_units", "lengthUnit=mm", "timeUnit=week", "powerUnit=mW"},
               {"modify_user_preferences", "AnalyzePreferences.ShowTitle=true", "Preferences.IterationFrequency=often",
                "Preferences.TimeStepFrequency=7"},
               {"modify_solar_configuration", "latitude=50", "solarCalculationType=clouds", "angle=5"},
               {"modify_visibility_distance_parameters", "maximumVisibilityDistance=9", "lengthUnit=mile",
                "proportionalityConstantType=reflectingSigns"},
               {"modify_bci_rom_preferences", "requiredAccuracy=0.5", "lowerHTC=-2", "upperHTC=5"}};
  run("<modify_model_config property_name='solarRadiation' new_value='true'/>");
  const auto element = [](const std::string& command, std::initializer_list<std::string> values) {
    std::string text = '<' + command + '>';
    for (const std::string& value : values) {
      // The search for the dot starts at the equals sign and goes back, so the dot in
      // "requiredAccuracy=0.5" is not taken for a group. Without a dot rfind gives npos, and
      // adding 1 wraps it to 0, which stands for no group. In "AnalyzePreferences.ShowTitle=true"
      // end is 28 and group is 19.
      const std::size_t end = value.find('='), group = value.rfind('.', end) + 1;
      if (group > 0)
        text += "<new_value group_name='" + value.substr(0, group - 1) + "' property_name='";
      else
        text += "<new_value property_name='";
      text += value.substr(group, end - group) + "' new_value='" + value.substr(end + 1) + "'/>";
    }
    return text + "</" + command + '>';
  };
  const std::string before = settings();
  for (const auto& [command, good, wrong, next] : cases) {
    SCOPED_TRACE(command);
    // The accepted value is run alone first, to have the text that it must give again after each
    // refusal.
    run(element(command, {next}));
    const std::string after = settings();
    EXPECT_NE(after, before);
    EXPECT_TRUE(commands.undo());
    log.clear();
    // Both orders are needed. With the good value first, a command that applies values one by one
    // would have changed something before it meets the wrong one.
    for (const std::string& refused : {element(command, {good, wrong}), element(command, {wrong, good})}) {
      const AllAccounts held(host.project);
      EXPECT_EQ(ScriptRun(commands, refused).last, Outcome::failed);
      EXPECT_EQ(held.difference(AllAccounts(host.project)), "");
      EXPECT_EQ(settings(), before);
      EXPECT_EQ(log, "");
      // A value kept from the refused command, but not yet visible in the settings, would come out
      // with the next accepted command. That is why the result has to equal the one from before
      // the refusal.
      run(element(command, {next}));
      EXPECT_EQ(settings(), after);
      EXPECT_TRUE(commands.undo());
      EXPECT_EQ(settings(), before);
      log.clear();
    }
    run(element(command, {good, next}));  // so it was the other that was refused
    EXPECT_TRUE(commands.undo());
  }
}

TEST_F(SettingsScripts, OfferASpeciesOnceItIsActive) {
  const char* const choose = R"(<modify_model_config property_name="concentrationName" new_value="concentration2"/>)";
  // The same element fails here and succeeds below, so the only thing that makes the difference is
  // the activation in between.
  EXPECT_EQ(ScriptRun(commands, choose).last, Outcome::failed);
  run(R"(<modify_concentration property_name="concentrationsTable" row="0" column="2" new_value="true"/>
         <modify_concentration property_name="concentrationsTable" row="1" column="2" new_value="true"/>)");
  run(choose);
  run(R"(<modify_solver_control property_name="innerIterations" group_name="concentration2" new_value="9"/>
         <modify_solver_control property_name="errorVariable" new_value="concentration2"/>
         <modify_visibility_distance_parameters>
           <new_value property_name="selectedConcentration" new_value="concentration2"/>
         </modify_visibility_distance_parameters>)");
  // Two activations, the choice and three uses make 6 steps. The refused choice at the start
  // counts for none.
  expectExactUndo(6, "");
}

// The pressure was chosen, but the temperature is shown.
TEST_F(SettingsScripts, StoreTheErrorOfTheVariableThatIsShown) {
  const std::string edits[] = {R"(<modify_solver_control property_name="storeError" new_value="true"/>)",
                               R"(<modify_model_config property_name="typeOfSolution" new_value="conductionOnly"/>)"};
  // The flag serves as an index, so the first turn stores the error before the solution type
  // changes and the second turn after it. Both have to end with the error among the solved
  // variables. Each turn ends undone, which gives the next one a new project to start from.
  for (const bool isReversed : {false, true}) {
    run(edits[isReversed]);
    run(edits[!isReversed]);
    EXPECT_TRUE(host.project.solver.getSolvedVariables().contains(SolverVariable::fieldError));
    expectExactUndo(2, "");
  }
}

TEST_F(SettingsScripts, TakeATimeStepBeforeItCounts) {
  // The value comes before the type that makes it count. It has to be stored all the same and be a
  // step of its own, hence the two steps below.
  run(R"(<modify_solver_control property_name="falseTimeStepValue" group_name="temperature" new_value="2"/>
         <modify_solver_control property_name="falseTimeStepType" group_name="temperature"
           new_value="userSpecified"/>)");
  VarControlRecord record;
  EXPECT_EQ(host.project.solver.getVarControlRecord(record, SolverVariable::temperature).falseTimeStepValue, 2);
  expectExactUndo(2, "");
}

TEST_F(SettingsScripts, FillTheDomainFromTheModelsPage) {
  FluidAttributeRecord record;
  // Put into the library directly and not by a command, so there is no step for it. The single
  // undo below takes back only the choice of the fluid.
  host.project.attributeLibrary.add(std::make_unique<PRJFluidP>(initFluidRecord(record, "Water")));
  run(R"(<modify_model_config property_name="fluidAttribute" new_value="Water"/>)");
  EXPECT_STREQ(host.project.getDomainFluid()->getName(), "Water");
  EXPECT_TRUE(commands.undo());
  EXPECT_STREQ(host.project.getDomainFluid()->getName(), "Air");
  EXPECT_EQ(settings(), "");
}

TEST_F(SettingsScripts, SteerTheDensityOfARegionThatIsFlatNoMore) {
  const auto modifyRegion = [&](const std::string& property, const std::string& value) {
    run("<modify_geometry property_name='" + property + "' new_value='" + value +
        "'><geometry_name name='Region'/></modify_geometry>");
  };
  // The fluid is attached while the region is flat, and only then does the region get its volume
  // back. The last element is the check: run() demands that the relaxation of the density is
  // accepted after this detour.
  run("<create_geometry geometry_type='region'/>");
  modifyRegion("collapse", "x0LowFace");
  modifyRegion("fluidAttachment", "Air");
  modifyRegion("collapse", "noCollapse");
  run("<modify_solver_control property_name='linearRelaxation' group_name='density' new_value='0.5'/>");
}

TEST_F(SettingsScripts, ReplaceTheTransientSolution) {
  run("<modify_transient_solution><overall solution_enabled='true' total_end_time='9'/>" + timePatch("Old", 0) +
      "<save_time save_time_value='4'/></modify_transient_solution>");
  const std::string before = settings();
  // Reset so that the mark below can come only from the replacement.
  host.project.state.gridOutOfDate = 0;
  // The times count in minutes and are stored in seconds: the end 1 becomes 60, the save times 0.5
  // and 2 become 30 and 120, and the last patch ends at 180. The old patch and save time are
  // replaced, not added to. The solution stays transient although this element does not say so.
  run("<modify_transient_solution><overall total_end_time='1' time_unit='min'/>" + timePatch("A", 0) +
      timePatch("B", 1) + timePatch("C", 2) +
      "<save_time save_time_value='0.5'/><save_time save_time_value='2'/></modify_transient_solution>");
  EXPECT_EQ(host.project.state.gridOutOfDate, 1u);
  EXPECT_TRUE(host.project.modelData.isTransient());
  EXPECT_EQ(host.project.transientControl.getTotalEndTime(), 60);
  EXPECT_EQ(host.project.timePatches.getNumPatches(), 3u);
  EXPECT_EQ(host.project.timePatches.getPatch(2)->getRecord().values.end, 180);
  EXPECT_THAT(host.project.transientSaveTimes.getSaveTimes(), ElementsAre(30, 120));
  expectExactUndo(1, before);

  const CommittedMessages messages;
  // Starts from the first solution again, since expectExactUndo has left it there. A refused part
  // does not stop the others: the start becomes 1, the end stays 9 and the incomplete patch is
  // left out. The outcome is still done, so only the reason tells what was dropped.
  const ScriptRun partly(commands,
                         "<modify_transient_solution><overall total_end_time='-5' total_start_time='1'/>"
                         "<time_patch time_patch_name='Short' time_patch_end_time='3'/></modify_transient_solution>");
  EXPECT_EQ(partly.last, Outcome::done);
  EXPECT_THAT(partly.reason, HasSubstr("the save times are gone"));
  EXPECT_THAT(partly.reason, HasSubstr("\"total_end_time\" cannot be \"-5\""));
  EXPECT_THAT(partly.reason, HasSubstr("the time patch \"Short\" lacks time_patch_start_time, "));
  EXPECT_EQ(host.project.transientControl.getTotalStartTime(), 1);
  EXPECT_EQ(host.project.transientControl.getTotalEndTime(), 9);
  ASSERT_EQ(messages.all.size(), 1u);
  EXPECT_EQ(messages.all[0].errorCode, messenger::getErrorNumber(15000, 110));
  EXPECT_EQ(messages.all[0].text, "Short");
  EXPECT_TRUE(commands.undo());
  EXPECT_EQ(settings(), before);

  // The number of steps has to be written as a plain whole number. An exponent is refused even
  // where its value, as with 1e2, would be whole.
  for (const char* const steps : {"1e2", "2.7"}) {
    const ScriptRun wrong(commands,
                          "<modify_transient_solution>" + timePatch("A", 0, steps) + "</modify_transient_solution>");
    EXPECT_EQ(wrong.last, Outcome::unknownWords);
    EXPECT_THAT(wrong.reason, HasSubstr("time_patch_steps_number"));
  }
  const ScriptRun outside(commands,
                          "<modify_transient_solution><overall total_start_time='5' total_end_time='4'/>"
                          "<save_time save_time_value='-3'/></modify_transient_solution>");
  EXPECT_THAT(outside.reason,
              testing::AllOf(HasSubstr("does not end after its start"), HasSubstr("nothing is saved: -3")));
  const ScriptRun idle(commands,
                       "<modify_transient_solution><overall solution_enabled='false' total_end_time='8'/>"
                       "</modify_transient_solution>");
  EXPECT_THAT(idle.reason, HasSubstr("the times have no effect while the transient solution is off"));
  // A unit alone sets no time, so the hint that times have no effect must not appear for it.
  const ScriptRun unit(commands, "<modify_transient_solution><overall time_unit='min'/></modify_transient_solution>");
  EXPECT_THAT(unit.reason, testing::Not(HasSubstr("no effect")));
}

// What somebody has entered in the window and not confirmed is no part of a script's edit.
TEST_F(SettingsScripts, KeepWhatAWindowHasBegunOutOfTheLog) {
  // These values are set in the data of the window without registering a command, so they stay
  // unconfirmed. The script that follows may neither log them nor carry them into the project,
  // whose end time remains 1.
  auto& transient = *host.getGuiTransientSolutionInterfaceManager().getCurrentDataSet();
  transient.getTransientOverallDataSet().totalEndTime.setValue(77);
  transient.getSaveTimesListProperty().addSaveTime(66);
  run("<modify_transient_solution><overall solution_enabled='true'/></modify_transient_solution>");
  EXPECT_THAT(log, testing::Not(testing::AnyOf(HasSubstr("77"), HasSubstr("66"))));
  EXPECT_EQ(host.project.transientControl.getTotalEndTime(), 1);
}

// Another edit leaves a time patch alone, also one with more steps than a user may enter.
TEST_F(SettingsScripts, KeepATimePatchThatNobodyCouldEnter) {
  TimePatchRecord record;
  record.values.end = 1;
  record.values.cellCount = 20'000;
  // Added directly to the project, past the limit of 10000 steps that an entry has to keep.
  ASSERT_TRUE(host.project.timePatches.addPatch(std::make_unique<PRJTimePatch>(record)));
  auto& transient = *host.getGuiTransientSolutionInterfaceManager().getCurrentDataSet();
  transient.getTransientOverallDataSet().transientSolution.setValue(true);
  transient.getTransientOverallDataSet().totalEndTime.setValue(77);
  commands.registerCommand(std::make_unique<zyncmd::ModifyTransientSolutionCommand>());
  EXPECT_EQ(host.project.transientControl.getTotalEndTime(), 77);
  EXPECT_EQ(host.project.timePatches.getPatch(0)->getRecord().values.cellCount, 20'000u);

  // Now the patch itself is edited, but only its end. The step count that was not touched has to
  // survive this too.
  transient.getTimePatchesDataSet().getTimePatches().front()->end.setValue(2);
  commands.registerCommand(std::make_unique<zyncmd::ModifyTransientSolutionCommand>());
  EXPECT_EQ(host.project.timePatches.getPatch(0)->getRecord().values.end, 2);
  EXPECT_EQ(host.project.timePatches.getPatch(0)->getRecord().values.cellCount, 20'000u);
}

TEST_F(SettingsScripts, GiveATimePatchNoMoreStepsThanAUserMayHave) {
  // The limit holds with the transient solution on and off. A patch of 5 s with steps of 1e-6 s
  // would need 5 million of them; held to 10000, the step becomes 5 / 10000 = 5e-4.
  for (const std::string isTransient : {"true", "false"}) {
    const ScriptRun tiny(commands, "<modify_transient_solution><overall solution_enabled='" + isTransient + R"('/>
        <time_patch time_patch_name="A" time_patch_start_time="0" time_patch_end_time="5"
          time_patch_steps_type="maximumSize" time_patch_steps_number="1" time_patch_step_size="1e-6"
          time_patch_step_dist_type="uniform" time_patch_step_dist_index="1"/></modify_transient_solution>)");
    EXPECT_THAT(tiny.reason, HasSubstr("10000 at most"));
    EXPECT_FLOAT_EQ(host.project.timePatches.getPatch(0)->getRecord().values.maximumSize, 5e-4f);
  }
}

TEST_F(SettingsScripts, AddChangeAndDeleteStopsOfMonitorPoints) {
  run(R"(<create_geometry geometry_type="monitor_point"/>
         <create_geometry geometry_type="monitor_point"/>
         <modify_transient_solution><overall solution_enabled="true"/></modify_transient_solution>
         <modify_solver_control property_name="transientMonitorPointStop" new_value="true"/>
         <table_modify_row_solver_control property_name="monitorPointTable" row="0" column="0"
           new_value="Monitor Point"/>)");
  // Changing the unit there and back leaves no difference in the text, but it makes two steps that
  // count in the last check.
  run(R"(<modify_solver_control property_name="temperatureUnit" new_value="K"/>
         <modify_solver_control property_name="temperatureUnit" new_value="°C"/>)");
  const std::string before = settings();
  run(R"(<table_create_row_solver_control property_name="monitorPointTable"/>
         <table_modify_row_solver_control property_name="monitorPointTable" row="1" column="0"
           new_value="Monitor Point:1"/>
         <table_modify_row_solver_control property_name="monitorPointTable" row="1" column="1" new_value="80"/>)");
  EXPECT_THAT(settings(), HasSubstr(", Monitor Point:1 80 \u00B0C\n"));
  expectExactUndo(3, before);
  // expectExactUndo has left the three steps undone, and the row has to exist again before it can
  // be deleted.
  for (int i = 0; i < 3; ++i) commands.redo();
  run(R"(<table_delete_row_solver_control property_name="monitorPointTable" row="1"/>)");
  EXPECT_EQ(settings(), before);
  // There are 5 + 2 + 3 + 1 = 11 steps by now. Undoing 9 leaves the two created monitor points,
  // which the settings do not print.
  expectExactUndo(9, "");
}

TEST_F(SettingsScripts, LogWhatWasEditedInTheWindows) {
  run(R"(<create_geometry geometry_type="monitor_point"/>)");
  // The monitor point stays when the edits are undone, so its creation must not be part of the
  // script that is run again.
  log.clear();
  auto& solver = host.getGuiSolutionControlInterfaceManager();
  SolverPages& pages = *solver.getDataSet();
  pages.overall.outerIteration.setValue(300);
  commands.registerCommand(std::make_unique<zyncmd::ModifySolverControlPropertyCommand>(pages.overall.outerIteration));
  zyndata::MonitorPointTable& stops = solver.getDataSet()->stops.monitorPointTable;
  zyndata::cellOf<zyndata::Number>(*stops.getRow(0), 1).setValue(70);
  stops.modifyRow(0);
  commands.registerCommand(std::make_unique<zyncmd::TableModifyRowSolverControlCommand>(stops, 0, 1));
  auto& transient = *host.getGuiTransientSolutionInterfaceManager().getCurrentDataSet();
  transient.getTransientOverallDataSet().transientSolution.setValue(true);
  transient.getTransientOverallDataSet().totalEndTime.setValue(7);
  transient.getSaveTimesListProperty().addSaveTime(3);
  commands.registerCommand(std::make_unique<zyncmd::ModifyTransientSolutionCommand>());
  // The log is copied because running it reports new elements, which the callback appends to the
  // log while the script is being read.
  const std::string after = settings(), script = log;
  EXPECT_THAT(after, testing::AllOf(HasSubstr("outerIteration 300"), HasSubstr("monitorPointTable 70"),
                                    HasSubstr("totalEndTime 7"), HasSubstr("save_time 3")));
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(commands.undo());
  EXPECT_EQ(settings(), "");
  run(script);
  EXPECT_EQ(settings(), after);
}

}  // namespace
