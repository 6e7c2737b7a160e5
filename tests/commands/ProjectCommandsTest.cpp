// The commands that open, save and exchange projects: what they hand to the application, and what they write into the
// log.
#include <gtest/gtest.h>

#include "commands/ApplicationCommands.h"
#include "commands/CommandManager.h"
#include "commands/ProjectExchangeCommands.h"
#include "commands/ProjectSaveCommands.h"
#include "commands/ProjectTextCommands.h"
#include "data/Value.h"
#include "hostdata/UserPreferencesDataSet.h"
#include "support/CommittedMessages.h"
#include "support/EnvironmentVariable.h"
#include "support/FakeApplication.h"
#include "support/ScriptRun.h"

namespace {

using zynscript::Outcome;

// Notes every call with its texts.
struct Projects final : zyninterface::GuiProjectInterfaceManager {
  // Notes the call even when it is refused, as the comma only returns accepts after the text is
  // added. Tests can thus tell a refusal by the application from a command that never got this
  // far.
  bool note(const std::string& call) { return calls += call + ";", accepts; }
  bool loadProject(const std::string& name) override { return note("load " + name); }
  bool deleteProject(const std::string& name) override { return note("delete " + name); }
  bool unlockProject(const std::string& name) override { return note("unlock " + name); }
  bool saveProject() override { return note("save"); }
  // Sets bars between the texts, so an empty one still shows. Name A with no title and no notes,
  // saved with results in /d, gives "save as A|||at /d|results;".
  bool saveAsProject(const ProjectSaveData& s) override {
    return note("save as " + s.getProjectName() + '|' + s.getProjectTitle() + '|' + s.getProjectNotes() + '|' +
                (s.isSaveToCategory() ? "in " + s.getProjectCategory() : "at " + s.getSolutionDirectory()) + '|' +
                (s.isSaveWithResults() ? "results" : ""));
  }
  bool changeSolutionDirectory(const std::string& path) override { return note("solution " + path); }
  bool loadProjectDefinition(const std::string& c, const std::string& n) override { return note("new " + c + '/' + n); }
  bool deleteProjectDefinition(const std::string& c, const std::string& n) override {
    return note("delete " + c + '/' + n);
  }
  bool setDefaultProjectDefinition(const std::string& c, const std::string& n) override {
    return note("default " + c + '/' + n);
  }
  bool importProject(const std::string& file, const std::string& type) override {
    return note("import " + file + ' ' + type);
  }
  // Sets pending before it answers, so with accepts off a test gets a call that is both pending
  // and refused. The last flag is left as it came.
  bool exportProject(const std::string& file, const std::string& type, bool& pending, bool&) override {
    pending = exportsLater;
    return note("export " + file + ' ' + type);
  }
  // Writes "nothing" for a missing node instead of reading its name.
  bool exportAssembly(const std::string& file, const std::string& type, zyninterface::GuiGeometryNodeInterface* node,
                      bool& pending) override {
    pending = exportsLater;
    return note("export " + (node ? node->getNodeName() : "nothing") + ' ' + file + ' ' + type);
  }
  zyninterface::ProjectControlMessageHandler* getProjectControlMessageHandler() override { return nullptr; }

  std::string calls;
  bool accepts = true, exportsLater = false;
};

class ProjectCommands : public testing::Test {
 protected:
  // The usual test application with its project manager replaced by one that takes notes.
  struct Application final : FakeApplication {
    Projects& getGuiProjectInterfaceManager() override { return projects; }
    Projects projects;
  } application;
  zyncmd::CommandManager commands{application};
  std::string log;

  ProjectCommands() {
    // Gathers the elements as one text, which run leaves in place, so a test that compares it
    // clears it first.
    commands.setLog([this](const zynscript::XMLNode& element) { log += zynscript::writeXML(element); });
  }
  Outcome run(std::string_view element) { return ScriptRun(commands, element).last; }
};

// Each row is run as a script and checked twice, by the call it causes and by the log. The log
// must repeat the element to the letter, so the rows keep to the order of attributes and the
// spacing that writeXML produces.
TEST_F(ProjectCommands, HandTheirTextsOnAndStandInTheLogAsTheyCame) {
  constexpr struct {
    const char *element, *call;
  } rows[] = {
      {R"(<project_load project_name="A" />)", "load A;"},
      {R"(<project_load project_name="" />)", "load ;"},
      {R"(<project_new project_category="C" project_name="A" />)", "new C/A;"},
      {R"(<project_save />)", "save;"},
      {R"(<project_delete project_name="A" />)", "delete A;"},
      {R"(<project_unlock project_name="A" />)", "unlock A;"},
      {R"(<change_solution_directory directory_path="/d" />)", "solution /d;"},
      {R"(<project_delete_template project_category="C" project_name="A" />)", "delete C/A;"},
      {R"(<project_set_default project_category="C" project_name="A" />)", "default C/A;"},
      {R"(<project_save_as project_name="A" project_title="" solution_directory="/d" save_with_results="true" />)",
       "save as A|||at /d|results;"},
      {R"(<project_save_as project_name="A" project_title="T" project_notes="N" project_category="C" save_with_results="false" />)",
       "save as A|T|N|in C|;"},
      {R"(<project_import filename="/f" import_type="X" />)", "import /f X;"},
      {R"(<project_export filename="/f" export_type="ecxml" />)", "export /f ecxml;"},
  };
  for (const auto& [element, call] : rows) {
    log.clear();
    application.projects.calls.clear();
    EXPECT_EQ(run(element), Outcome::done) << element;
    EXPECT_EQ(application.projects.calls, call);
    EXPECT_EQ(log, std::string(element) + '\n');
  }
  // Given both a directory and a category, the command keeps to the directory, and the log must
  // not mention the category.
  log.clear();
  run(R"(<project_save_as project_name="A" solution_directory="/d" project_category="C"/>)");
  EXPECT_EQ(log.find("project_category"), std::string::npos);
  // These lack an attribute or carry a name that cannot serve for saving, such as an empty one,
  // one with a slash, or two dots. Loading is less strict: the table above hands on an empty name.
  for (const char* const element :
       {"<project_load/>", R"(<project_new project_name="A"/>)", R"(<project_save_as project_name=""/>)",
        R"(<project_save_as project_name="a/b"/>)", R"(<zoom_in_save_project project_name=".."/>)",
        R"(<change_solution_directory/>)", R"(<project_import filename="/f"/>)"}) {
    EXPECT_EQ(run(element), Outcome::incompleteElement) << element;
  }
}

// Each refused call must fail, and where the row has a number, one message with that number and
// the bare project name must follow. A 0 stands for no message at all.
TEST_F(ProjectCommands, ReportWhatWasRefused) {
  application.projects.accepts = false;
  constexpr struct {
    const char* element;
    int number;
  } rows[] = {{R"(<project_load project_name="A"/>)", 105},
              {R"(<project_new project_category="C" project_name="A"/>)", 105},
              {R"(<project_delete project_name="A"/>)", 104},
              {R"(<project_unlock project_name="A"/>)", 0}};
  for (const auto& [element, number] : rows) {
    // Made anew for each row, so it holds only that row's messages.
    const CommittedMessages messages;
    EXPECT_EQ(run(element), Outcome::failed);
    ASSERT_EQ(messages.all.size(), number == 0 ? 0u : 1u);
    if (number == 0) continue;
    EXPECT_EQ(messages.all[0].errorCode, messenger::getErrorNumber(15000, number));
    EXPECT_EQ(messages.all[0].text, "A");
  }
}

TEST_F(ProjectCommands, AskWhetherAnOlderFormatHoldsTheProject) {
  constexpr const char* const previous = R"(<project_export filename="/f" export_type="V2020.2 PDML"/>)";
  {
    // The enclosing block ends this setting before the next one is made.
    const EnvironmentVariable off("ZYNENABLEEXPORTPREVVERSION", std::nullopt);
    EXPECT_EQ(ScriptRun(commands, previous).reason,
              "\"V2020.2 PDML\" cannot hold this model, but \"V2021.1 PDML\" can");
  }
  const EnvironmentVariable on("ZYNENABLEEXPORTPREVVERSION", "");
  EXPECT_EQ(run(previous), Outcome::failed);  // the managers say no
  EXPECT_EQ(run(R"(<project_export filename="/f" export_type="ECXML"/>)"), Outcome::failed);
  // All the failures so far came before the application was asked to export.
  EXPECT_EQ(application.projects.calls, "");
  EXPECT_EQ(run(R"(<project_export filename="/f" export_type="QuorVANE PACK"/>)"), Outcome::done);
  // The type that a whole project may be exported to is refused for an assembly.
  EXPECT_EQ(run(R"(<assembly_export filename="/f" export_type="QuorVANE PACK"><geometry_name name="Root Assembly"/>
                   </assembly_export>)"),
            Outcome::failed);
}

// An export that ends later holds up the save behind it. Only the notice that it has ended lets
// the script go on.
TEST_F(ProjectCommands, WaitForTheEndOfAnExportAndHearNothingAfterIt) {
  auto& notices = application.comms.projectControl;
  application.projects.exportsLater = true;
  const std::string_view elements[] = {
      R"(<project_export filename="/f" export_type="X"/><project_save/>)",
      R"(<assembly_export filename="/f" export_type="X"><geometry_name name="Root Assembly"/></assembly_export>
         <project_save/>)"};
  for (const std::string_view element : elements) {
    application.projects.calls.clear();
    // Kept by name through the round, since its second element runs only when the notice comes.
    ScriptRun script(commands, element);
    EXPECT_EQ(application.projects.calls.find("save"), std::string::npos);
    // A notice of another kind must not end the wait.
    notices.tell(zyninterface::PCMessType::commandCenterReady);
    EXPECT_TRUE(commands.getPendingCommand());
    notices.tell(zyninterface::PCMessType::exportEnded);
    EXPECT_NE(application.projects.calls.find("save"), std::string::npos);
    // The command is over by now, so a second notice must find nobody waiting.
    notices.tell(zyninterface::PCMessType::exportEnded);
    EXPECT_FALSE(commands.getPendingCommand());
  }
  // The manager still sets pending but refuses the call. The refusal has to win, or the commands
  // would wait for a notice that does not come.
  application.projects.accepts = false;
  EXPECT_EQ(run(R"(<project_export filename="/f" export_type="X"/>)"), Outcome::failed);
  EXPECT_FALSE(commands.getPendingCommand());
}

// The command made without a node takes the selected one when it is registered, and calls nothing
// while none is selected.
TEST_F(ProjectCommands, ExportFromTheWindowWhatIsSelected) {
  commands.registerCommand(std::make_unique<zyncmd::AssemblyExportCommand>("/f", "X"));
  EXPECT_EQ(application.projects.calls, "");  // nothing is
  application.geometry.select({&application.geometry.root});
  commands.registerCommand(std::make_unique<zyncmd::AssemblyExportCommand>("/f", "X"));
  EXPECT_EQ(application.projects.calls, "export Root Assembly /f X;");
  // The node is named in the log, so the element does not depend on the selection.
  EXPECT_NE(log.find("<geometry_name>"), std::string::npos);
}

// Keeps a single number of the setup, which is enough to see whether a setup, its undo and its
// redo arrive.
struct Calibration final : zyninterface::GuiCalibrationSetupInterfaceManager {
  // Holds the power that was replaced.
  struct State final : zyninterface::CalibrationSetupUndoData {
    explicit State(double power) : power(power) {}
    double power;
  };
  bool doCalibrationSetup(const zyninterface::CalibrationSetupMessage& message,
                          zyninterface::HeldCalibration& undo) override {
    // Refuses before undo is filled, so a refused setup leaves nothing to go back to.
    if (!message.getRegenerateTimePatches()) return false;
    undo = std::make_unique<State>(std::exchange(power, message.getQolVisPower()));
    return true;
  }
  // Puts the held power in place and hands out the one it replaced, so the same call can undo and
  // redo. With 5 present and 1 held, the power becomes 1 and fresh holds 5.
  bool undoCalibrationSetup(const zyninterface::HeldCalibration& held, zyninterface::HeldCalibration& fresh) override {
    fresh = std::make_unique<State>(std::exchange(power, static_cast<const State&>(*held).power));
    return true;
  }
  double power = 1;
};

TEST(ApplicationCommands, QuitSwitchBetaModeAndCalibrate) {
  struct Window final : zyninterface::GuiSystemMessageInterfaceManager {
    void closeMainWindow() override { ++closed; }
    int closed = 0;
  };
  struct Preferences final : zyninterface::GuiUserPreferencesInterfaceManager {
    zyndata::DataSet* getDataSet() override { return &held; }
    // Notes each call as a digit and also stores the value, so that a command can read the present
    // state before it changes it.
    void setBetaEnable(bool on) override {
      states += on ? '1' : '0';
      // The cast to a reference throws if the property is not a switch.
      dynamic_cast<zyndata::Switch&>(*held.find("Preferences.BetaEnabled")).value = on;
    }
    zyndata::UserPreferencesDataSet held;
    std::string states;
  };
  struct Application final : FakeApplication {
    Window& getGuiSystemMessageInterfaceManager() override { return window; }
    Preferences& getGuiUserPreferencesInterfaceManager() override { return preferences; }
    Calibration& getGuiCalibrationSetupInterfaceManager() override { return calibration; }
    Window window;
    Preferences preferences;
    Calibration calibration;
  } application;
  zyncmd::CommandManager commands(application);

  // The answer belongs to the class and not to one command, so it has to be false again before
  // other tests run in the same process. Dropping the commands does that.
  EXPECT_FALSE(zyncmd::QuitCommand::isQuitting());
  EXPECT_EQ(ScriptRun(commands, "<quit/>").last, Outcome::done);
  EXPECT_EQ(application.window.closed, 1);
  EXPECT_TRUE(zyncmd::QuitCommand::isQuitting());
  commands.dropCommands();
  EXPECT_FALSE(zyncmd::QuitCommand::isQuitting());

  EXPECT_EQ(ScriptRun(commands, R"(<beta_enable enabled="true"/><undo/><redo/><undo/>)").last, Outcome::done);
  // On, undone, redone and undone once more.
  EXPECT_EQ(application.preferences.states, "1010");
  EXPECT_EQ(ScriptRun(commands, R"(<beta_enable enabled="false"/><undo/>)").last, Outcome::done);
  // The mode was off when it was switched off, so undo sets it to off again. An undo that merely
  // set the opposite would end in 1.
  EXPECT_EQ(application.preferences.states, "101000");  // it was off before

  // Left open, so each line below can add its own attributes before closing it.
  const std::string adjust = R"(<adjust_calibration_parameters qolvis_power="5" qolvis_duration="2" )";
  // The initial temperature is missing, and the setup must not run without it.
  EXPECT_EQ(ScriptRun(commands, adjust + "/>").last, Outcome::incompleteElement);
  // Nothing is said of the time patches, yet the manager accepts, so they are regenerated unless
  // the element says otherwise.
  EXPECT_EQ(ScriptRun(commands, adjust + R"(qolvis_temperature_initial="20"/>)").last, Outcome::done);
  EXPECT_EQ(application.calibration.power, 5);
  EXPECT_EQ(ScriptRun(commands, "<undo/>").last, Outcome::done);
  EXPECT_EQ(application.calibration.power, 1);
  // Goes from 1 to 5, back to 1 and to 5 again, so the data from each swap must serve the next
  // one.
  EXPECT_EQ(ScriptRun(commands, "<redo/><undo/><redo/>").last, Outcome::done);
  EXPECT_EQ(application.calibration.power, 5);
  EXPECT_EQ(ScriptRun(commands, adjust + R"(qolvis_temperature_initial="20" regenerate_time_patches="false"/>)").last,
            Outcome::failed);
  EXPECT_TRUE(commands.undo());  // the first one: the refused one left nothing to undo
  EXPECT_EQ(application.calibration.power, 1);
}

}  // namespace
