/*
 * Runs the commands that change settings from scripts and checks which manager they reach, whether
 * undo brings the old values back and what a refusal gives. In the first test the setters of all
 * managers end in one function, which notes who was asked, applies the set to a single plate and
 * hands back the replaced values where the setter has room for them. The species have a manager of
 * their own that only counts calls, so a value found in its data set was put there by a test or by
 * a command. The last test turns an edit into a log and runs that log on a second manager.
 */
#include <gtest/gtest.h>

#include "commands/CommandManager.h"
#include "commands/SettingsDataSetCommands.h"
#include "data/AttributeType.h"
#include "data/Plate.h"
#include "support/FakeResolver.h"
#include "support/ScriptRun.h"

using namespace zyncmd;
using zyndata::DataSet;
using zyninterface::PreviousDataSet;

namespace {

// One plate's values serve as the settings of every manager, which each say that they were asked.
struct Application : zyninterface::GuiInterfaceManager,
                     zyninterface::GuiUnitsInterfaceManager,
                     zyninterface::GuiModelConfigInterfaceManager,
                     zyninterface::GuiSolutionControlInterfaceManager {
  // A class of its own, because its getDataSet and setData have the signatures that Application
  // already overrides for the units. In one class a single override would serve both, and asked
  // could not tell them apart.
  struct Preferences : zyninterface::GuiUserPreferencesInterfaceManager {
    explicit Preferences(Application& all) : all(all) {}
    DataSet* getDataSet() override { return &all.held; }
    bool setData(DataSet& set, PreviousDataSet& old) override { return all.take("preferences", set, &old); }
    Application& all;
  };

  Application() { fill(plate, held); }
  GuiUnitsInterfaceManager& getGuiUnitsInterfaceManager() override { return *this; }
  GuiModelConfigInterfaceManager& getGuiModelConfigInterfaceManager() override { return *this; }
  GuiSolutionControlInterfaceManager& getGuiSolutionControlInterfaceManager() override { return *this; }
  Preferences& getGuiUserPreferencesInterfaceManager() override { return preferences; }

  DataSet* getDataSet() override { return &held; }
  bool setData(DataSet& set, PreviousDataSet& old) override { return take("units", set, &old); }
  DataSet* getSolarDataSet() override { return &held; }
  bool setSolarData(DataSet& set, PreviousDataSet& old) override { return take("solar", set, &old); }
  DataSet* getVisibilityDataSet() override { return &held; }
  bool setVisibilityData(DataSet& set, PreviousDataSet& old) override { return take("visibility", set, &old); }
  DataSet* getAuxiliaryVariablesDataSet() override { return &held; }
  // This setter has no parameter for the old set, and neither has setThermalNetlistDataSet. Both
  // pass null to take, and nothing comes back for an undo.
  bool setAuxiliaryVariablesData(DataSet& set) override { return take("auxiliary", set, nullptr); }
  DataSet* getBciRomDataSet() override { return &held; }
  bool setBciRomDataSet(DataSet& set, PreviousDataSet& old) override { return take("rom", set, &old); }
  DataSet* getThermalNetlistDataSet() override { return &held; }
  bool setThermalNetlistDataSet(DataSet& set) override { return take("netlist", set, nullptr); }

  // The name is noted before the refusal, so asked tells who was reached even when nothing was
  // changed. A refusal leaves plate, held and the caller's old set alone. Otherwise apply collects
  // the replaced values in old, and held is reset and filled again to show the plate as it now is.
  bool take(const char* manager, DataSet& set, PreviousDataSet* previous) {
    asked = manager;
    if (refuses) return false;
    auto old = std::make_unique<PlateDataSet>();
    FlagRecord record;
    apply(plate, set, *old, record);
    held.resetAllStates();
    fill(plate, held);
    // Null for the two setters that hand nothing back; the old values are then dropped with old.
    if (previous) *previous = std::move(old);
    return true;
  }

  Plate plate;
  PlateDataSet held;
  std::string asked;
  bool refuses = false;
  Preferences preferences{*this};
};

struct SpeciesManager : zyninterface::GuiInterfaceManager, zyninterface::GuiConcentrationsInterfaceManager {
  SpeciesManager() { load(held), load(initialised); }
  GuiConcentrationsInterfaceManager& getGuiConcentrationsInterfaceManager() override { return *this; }
  zyndata::ConcentrationsDataSet* getConcentrationsDataSet() override { return &held; }
  zyndata::ConcentrationsDataSet* getInitialisedConcentrationsDataSet() override { return &initialised; }
  // Applies nothing and hands no old set back; it only counts that it was asked.
  bool setData(DataSet&, PreviousDataSet&) override { return ++applied, true; }
  void postCommandRefresh() override { ++refreshed; }
  void load(zyndata::ConcentrationsDataSet& set) {
    set.getConcentrationsTableProperty().fillRow({2, "Concentration 2", true, air});
    set.getConcentrationsTableProperty().setLoaded();
    set.updateRowStates();
  }

  // The order matters: the sets are constructed with the address of project, and load, called from
  // the constructor, puts air into their rows.
  FakeResolver project;
  Interface::IProperty* air = project.addAttribute(AttributeType::fluid, "Air");
  zyndata::ConcentrationsDataSet held{&project}, initialised{&project};
  int applied = 0, refreshed = 0;
};

}  // namespace

TEST(SettingsDataSetCommands, EachReachesItsManagerAndIsUndoneWhereThatHandsSomethingBack) {
  struct Case {
    std::string name, manager;
    // Whether the setter hands the old set back, and so whether an undo can restore the 3 rows.
    bool comesBack;
  };
  const Case cases[] = {{"modify_units", "units", true},
                        {"modify_user_preferences", "preferences", true},
                        {"modify_solar_configuration", "solar", true},
                        {"modify_visibility_distance_parameters", "visibility", true},
                        {"modify_bci_rom_preferences", "rom", true},
                        {"modify_thermal_netlist_preferences", "netlist", false},
                        {"calculate_auxiliary_variable", "auxiliary", false}};
  for (const auto& [name, manager, comesBack] : cases) {
    SCOPED_TRACE(name);
    // Made anew for each case, so that the plate starts with 3 rows and no step of an earlier
    // command is left to undo.
    Application application;
    CommandManager commands(application);
    // One property name does for all of them, since every manager hands out the same plate's set.
    const std::string element = '<' + name + "><new_value property_name='rows' new_value='8'/></" + name + '>';
    EXPECT_EQ(ScriptRun(commands, element).last, zynscript::Outcome::done);
    EXPECT_EQ(application.asked, manager);
    EXPECT_EQ(application.plate.rows, 8);
    // The result is not looked at, as two of the commands leave nothing to undo; the rows tell
    // instead: 3 where the old set came back, still 8 where it did not.
    commands.undo();
    EXPECT_EQ(application.plate.rows, comesBack ? 3 : 8);
    application.refuses = true;
    // The same element that was done above now fails, so the refusal of the manager is what
    // decides.
    EXPECT_EQ(ScriptRun(commands, element).last, zynscript::Outcome::failed);
  }
  EXPECT_FALSE(CalculateAuxiliaryVariableCommand().canBeUndone());
  EXPECT_TRUE(CalculateAuxiliaryVariableCommand().mayTakeAWhile());
}

// Row 7 does not exist, and the command must find that out in the data set before it calls
// setData: applied stays 0. Row 1 then goes through once.
TEST(SettingsDataSetCommands, ACellOfTheSpeciesIsTriedBeforeItIsApplied) {
  SpeciesManager species;
  CommandManager commands(species);
  const auto run = [&](const std::string& row) {
    // The name comes from the table's own key, so the script follows it if it changes.
    return ScriptRun(commands, "<modify_concentration property_name='" +
                                   std::string(species.held.getConcentrationsTableProperty().key.name) + "' row='" +
                                   row + "' column='0' new_value='Smoke'/>");
  };
  EXPECT_EQ(run("7").last, zynscript::Outcome::failed);
  EXPECT_EQ(species.applied, 0);
  const ScriptRun done = run("1");
  EXPECT_EQ(done.last, zynscript::Outcome::done) << done.reason;
  EXPECT_EQ(species.applied, 1);
  // One refresh for both runs together, so the failed one asked for none.
  EXPECT_EQ(species.refreshed, 1);
}

// The edit is made in the held set first and the command is told only the row and column, so the
// new value in the log has to be read from the cell.
TEST(SettingsDataSetCommands, ACellThatTheUserChangedStandsInTheLog) {
  SpeciesManager species;
  CommandManager commands(species);
  std::string log;
  commands.setLog([&](const zynscript::XMLNode& element) { log += zynscript::writeXML(element); });
  species.held.getConcentrationsTableProperty().getNameCell(1)->setValue("Smoke");
  species.held.getConcentrationsTableProperty().modifyRow(1);
  commands.registerCommand(std::make_unique<ModifyConcentrationsCommand>(1, 0));
  EXPECT_EQ(species.applied, 1);

  SpeciesManager other;
  CommandManager replay(other);
  // The second manager has not seen the edit and its setData stores nothing, so Smoke can get into
  // its set only by the command that the log describes.
  const ScriptRun run(replay, log);
  EXPECT_EQ(run.last, zynscript::Outcome::done) << log << run.reason;
  EXPECT_EQ(other.held.getConcentrationsTableProperty().getNameCell(1)->value, "Smoke");
}
