#include <gmock/gmock.h>

#include "commands/AbstractDataSetCommand.h"
#include "commands/AbstractSolverControlChangingCommand.h"
#include "commands/CommandManager.h"
#include "commands/PlateSettings.h"
#include "data/Plate.h"
#include "support/ScriptRun.h"

using namespace zyncmd;

TEST(AbstractDataSetCommand, LogsWhatTheUserChangedAndSwapsItBackAndForth) {
  PlateSettings settings;
  CommandManager manager(settings);
  std::string log;
  manager.setLog([&](const zynscript::XMLNode& element) { log += zynscript::writeXML(element); });
  const Plate before = settings.plate;
  settings.held.rows.setValue(8);
  settings.held.name.setValue("Case");
  manager.registerCommand(std::make_unique<ModifySettings>());
  const Plate after = settings.plate;
  EXPECT_EQ(after.rows, 8);

  EXPECT_TRUE(manager.undo());
  EXPECT_EQ(settings.plate, before);
  EXPECT_TRUE(manager.redo());
  EXPECT_EQ(settings.plate, after);
  EXPECT_TRUE(manager.undo());
  EXPECT_EQ(settings.plate, before);

  log.resize(log.find("<undo"));
  EXPECT_EQ(ScriptRun(manager, log).last, zynscript::Outcome::done);
  EXPECT_EQ(settings.plate, after);
}

// As long as a user has not written it: his script changes all that it asks for, or nothing.
TEST(AbstractDataSetCommand, AppliesThePartThatConvertsAndFails) {
  PlateSettings settings;
  CommandManager manager(settings);
  const std::pair<std::string, std::string> cases[] = {
      {"<new_value property_name='rims' new_value='8'/>", "there is no setting \"rims\""},
      {"<new_value property_name='thick'/>", "no attribute \"new_value\""}};
  for (const auto writer : {ScriptRun::Writer::user, ScriptRun::Writer::application}) {
    const bool isApplied = writer == ScriptRun::Writer::application;
    for (const auto& [other, reason] : cases) {
      const ScriptRun run(
          manager, "<modify_settings><new_value property_name='rows' new_value='8'/>" + other + "</modify_settings>",
          writer);
      EXPECT_EQ(run.last, zynscript::Outcome::failed);
      EXPECT_THAT(run.reason, testing::StartsWith(reason));
      EXPECT_EQ(settings.plate.rows, isApplied ? 8 : 3);
      EXPECT_EQ(manager.undo(), isApplied);
      EXPECT_EQ(settings.plate.rows, 3);
    }
  }
}

TEST(AbstractSolverControlChangingCommand, SwapsTheManagersDataSet) {
  struct Change : AbstractSolverControlChangingCommand {
    explicit Change(bool possible) : AbstractSolverControlChangingCommand("change"), possible(possible) {}
    bool makeTheChange() override {
      auto* const set = modelAccess(*this)->getGuiSolutionControlInterfaceManager().getDataSet();
      return possible && static_cast<PlateDataSet*>(set)->rows.setValue(5);
    }
    bool possible;
  };
  PlateSettings settings;
  CommandManager manager(settings);
  manager.registerCommand(std::make_unique<Change>(false));
  EXPECT_EQ(settings.plate.rows, 3);
  EXPECT_FALSE(manager.undo());
  manager.registerCommand(std::make_unique<Change>(true));
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(settings.plate.rows, 5);
    EXPECT_TRUE(manager.undo());
    EXPECT_EQ(settings.plate.rows, 3);
    EXPECT_TRUE(manager.redo());
  }
}
