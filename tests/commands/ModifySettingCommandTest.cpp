/*
 * Runs the commands that change one named setting, and the one that changes the transient
 * solution, against small applications made for the purpose. Most changes come in as script
 * elements, whose outcome or reason ScriptRun reports; one test edits the held data set as a user
 * would and replays the log. PlateSettings keeps the values in a plate, so each test can compare
 * the whole plate after a change, an undo or a redo.
 */
#include <gtest/gtest.h>

#include "commands/CommandManager.h"
#include "commands/ModifySettingCommand.h"
#include "commands/ModifyTransientSolutionCommand.h"
#include "commands/PlateSettings.h"
#include "data/Plate.h"
#include "support/ScriptRun.h"

using namespace zyncmd;
using zynscript::Outcome;

namespace {

TEST(ModifySettingCommand, ChangesOneSettingOrNothing) {
  // PlateSettings answers for both managers, so both elements have to behave alike.
  for (const std::string name : {"modify_solver_control", "modify_model_config"}) {
    SCOPED_TRACE(name);
    PlateSettings application;
    CommandManager commands(application);
    const auto run = [&](const char* attributes) {
      return ScriptRun(commands, '<' + name + ' ' + attributes + "/>").last;
    };
    // A value that is not accepted and a name that no property has are failures, whereas a missing
    // new_value makes the element incomplete.
    EXPECT_EQ(run("property_name='rows' new_value='800'"), Outcome::failed);
    EXPECT_EQ(run("property_name='rims' new_value='8'"), Outcome::failed);
    EXPECT_EQ(run("property_name='rows'"), Outcome::incompleteElement);
    EXPECT_FALSE(commands.undo());  // nothing was left to undo
    EXPECT_EQ(run("property_name='holeSize' new_value='20' unit='mm'"), Outcome::done);
    // The second pass starts from a redone change, so an undo after a redo is tried too.
    for (int step = 0; step < 2; ++step) {
      // The 20 mm of the script arrive as 0.02 in the plate.
      EXPECT_EQ(application.plate.holeSize, 0.02f);
      EXPECT_TRUE(commands.undo());
      EXPECT_EQ(application.plate, Plate());
      EXPECT_TRUE(commands.redo());
    }
    application.refuses = true;
    EXPECT_EQ(run("property_name='rows' new_value='8'"), Outcome::failed);
  }
}

// The edits go straight into held, and the commands pick them up from there. The plate is then
// reset, and the log alone must bring back both changes.
TEST(ModifySettingCommand, LogsWhatTheUserChanged) {
  PlateSettings application;
  CommandManager commands(application);
  std::string log;
  commands.setLog([&](const zynscript::XMLNode& element) { log += zynscript::writeXML(element); });
  application.held.rows.setValue(8);
  commands.registerCommand(std::make_unique<ModifySolverControlPropertyCommand>(application.held.rows));
  // The first command has already made held show the plate again, so this edit stands alone in the
  // second command.
  application.held.thick.setValue(true);
  commands.registerCommand(std::make_unique<ModifyModelConfigPropertyCommand>(application.held.thick));
  const Plate after = application.plate;
  EXPECT_EQ(after.rows, 8);
  application.plate = Plate();
  EXPECT_EQ(ScriptRun(commands, log).last, Outcome::done) << log;
  EXPECT_EQ(application.plate, after);
}

// This application overrides nothing and so has no solution to offer; the command must then end as
// done, not fail.
TEST(ModifyTransientSolutionCommand, HasNothingToDoWithoutASolution) {
  zyninterface::GuiInterfaceManager application;
  CommandManager commands(application);
  EXPECT_EQ(
      ScriptRun(commands, "<modify_transient_solution><save_time save_time_value='3'/></modify_transient_solution>")
          .last,
      Outcome::done);
}

// The application accepts any data set, so the reasons checked here do not come from a refusal by
// setData.
TEST(ModifyTransientSolutionCommand, TellsOfAPatchThatBringsNoSteps) {
  struct : zyninterface::GuiInterfaceManager, zyninterface::GuiTransientSolutionInterfaceManager {
    GuiTransientSolutionInterfaceManager& getGuiTransientSolutionInterfaceManager() override { return *this; }
    zyndata::TransientSolutionDataSet* getCurrentDataSet() override { return &held; }
    bool setData(zyndata::DataSet&, std::unique_ptr<zyndata::DataSet>&) override { return true; }
    zyndata::TransientSolutionDataSet held{nullptr};
  } application;
  CommandManager commands(application);
  // Completes the last attribute and closes the elements, so only the end of the patch varies. The
  // patch starts at 5 and the solution ends at 10: an end of 10 fits, 3 lies before the start and
  // 11 beyond the solution.
  const auto run = [&](std::string end) {
    return ScriptRun(commands, R"(<modify_transient_solution><overall solution_enabled="true" total_end_time="10"/>
        <time_patch time_patch_name="A" time_patch_start_time="5"
        time_patch_steps_type="minimumNumber" time_patch_steps_number="2" time_patch_step_size="1"
        time_patch_step_dist_type="uniform" time_patch_step_dist_index="1" time_patch_end_time=")" +
                                   end + "\"/></modify_transient_solution>")
        .reason;
  };
  EXPECT_EQ(run("10"), "");
  EXPECT_EQ(run("3"), "the time patch \"A\" does not end after its start");
  EXPECT_EQ(run("11"), "the time patch \"A\" reaches out of the solution's time: it brings no steps");
}

}  // namespace
