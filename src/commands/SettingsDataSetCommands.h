// The commands that replace one block of settings. Each is a row: its name in scripts, and how its manager hands out
// and takes the data set.
#pragma once

#include "commands/AbstractDataSetCommand.h"
#include "datasets/ConcentrationsDataSet.h"

namespace zyncmd {

struct SettingsBlock {
  using Managers = zyninterface::GuiInterfaceManager;

  std::string_view name;
  zyndata::DataSet* (*get)(Managers&);
  bool (*set)(Managers&, zyndata::DataSet&, std::unique_ptr<zyndata::DataSet>& previous);
  zynscript::CommandFlags flags{};
};

template <const SettingsBlock& block>
class SettingsDataSetCommand : public AbstractDataSetCommand {
 public:
  static constexpr std::string_view description_ = block.name;

  explicit SettingsDataSetCommand(zynscript::CommandArguments arguments = {})
      : AbstractDataSetCommand(block.name, std::move(arguments), block.flags) {}

  static std::unique_ptr<Command> make(const zynscript::XMLNode& element) {
    zynscript::CommandArguments arguments;
    zynscript::xmlToArguments(arguments, element);
    return arguments.empty() ? nullptr : std::make_unique<SettingsDataSetCommand>(std::move(arguments));
  }

 protected:
  SettingsBlock::Managers& managers() const { return modelAccess(*this)->getGuiInterfaceManager(); }
  DataSet* getDataSet() const override { return block.get(managers()); }
  bool setData(DataSet& dataSet, std::unique_ptr<DataSet>& previous) override {
    return block.set(managers(), dataSet, previous);
  }
};

namespace settings {

using Managers = SettingsBlock::Managers;
using Set = zyndata::DataSet;
using Previous = std::unique_ptr<Set>;

// The managers of the auxiliary variables and of the thermal netlist hand nothing back, so these leave no step.
inline constexpr SettingsBlock auxiliaryVariables{
    "calculate_auxiliary_variable",
    [](Managers& all) { return all.getGuiModelConfigInterfaceManager().getAuxiliaryVariablesDataSet(); },
    [](Managers& all, Set& set, Previous&) {
      return all.getGuiModelConfigInterfaceManager().setAuxiliaryVariablesData(set);
    },
    {.canBeUndone = false, .mayTakeAWhile = true}};
inline constexpr SettingsBlock bciRom{
    "modify_bci_rom_preferences",
    [](Managers& all) { return all.getGuiSolutionControlInterfaceManager().getBciRomDataSet(); },
    [](Managers& all, Set& set, Previous& previous) {
      return all.getGuiSolutionControlInterfaceManager().setBciRomDataSet(set, previous);
    }};
inline constexpr SettingsBlock thermalNetlist{
    "modify_thermal_netlist_preferences",
    [](Managers& all) { return all.getGuiSolutionControlInterfaceManager().getThermalNetlistDataSet(); },
    [](Managers& all, Set& set, Previous&) {
      return all.getGuiSolutionControlInterfaceManager().setThermalNetlistDataSet(set);
    }};
inline constexpr SettingsBlock solar{
    "modify_solar_configuration",
    [](Managers& all) { return all.getGuiModelConfigInterfaceManager().getSolarDataSet(); },
    [](Managers& all, Set& set, Previous& previous) {
      return all.getGuiModelConfigInterfaceManager().setSolarData(set, previous);
    }};
inline constexpr SettingsBlock visibility{
    "modify_visibility_distance_parameters",
    [](Managers& all) { return all.getGuiModelConfigInterfaceManager().getVisibilityDataSet(); },
    [](Managers& all, Set& set, Previous& previous) {
      return all.getGuiModelConfigInterfaceManager().setVisibilityData(set, previous);
    }};
inline constexpr SettingsBlock units{"modify_units",
                                     [](Managers& all) { return all.getGuiUnitsInterfaceManager().getDataSet(); },
                                     [](Managers& all, Set& set, Previous& previous) {
                                       return all.getGuiUnitsInterfaceManager().setData(set, previous);
                                     }};
inline constexpr SettingsBlock userPreferences{
    "modify_user_preferences",
    [](Managers& all) { return all.getGuiUserPreferencesInterfaceManager().getDataSet(); },
    [](Managers& all, Set& set, Previous& previous) {
      return all.getGuiUserPreferencesInterfaceManager().setData(set, previous);
    },
    {.isForProject = false}};
inline constexpr SettingsBlock concentrations{
    "modify_concentration",
    [](Managers& all) -> Set* { return all.getGuiConcentrationsInterfaceManager().getConcentrationsDataSet(); },
    [](Managers& all, Set& set, Previous& previous) {
      auto& manager = all.getGuiConcentrationsInterfaceManager();
      const bool isTaken = manager.setData(set, previous);
      manager.postCommandRefresh();
      return isTaken;
    }};
inline constexpr SettingsBlock solverControl{
    "modify_solver_control", [](Managers& all) { return all.getGuiSolutionControlInterfaceManager().getDataSet(); },
    [](Managers& all, Set& set, Previous& previous) {
      return all.getGuiSolutionControlInterfaceManager().setData(set, previous);
    }};
inline constexpr SettingsBlock solverControlTable{"table_modify_row_solver_control", solverControl.get,
                                                  solverControl.set};
inline constexpr SettingsBlock modelConfig{
    "modify_model_config", [](Managers& all) { return all.getGuiModelConfigInterfaceManager().getDataSet(); },
    [](Managers& all, Set& set, Previous& previous) {
      return all.getGuiModelConfigInterfaceManager().setData(set, previous);
    }};

}  // namespace settings

class CalculateAuxiliaryVariableCommand final : public SettingsDataSetCommand<settings::auxiliaryVariables> {
  using SettingsDataSetCommand::SettingsDataSetCommand;
};
class ModifyBciRomPreferencesCommand final : public SettingsDataSetCommand<settings::bciRom> {
  using SettingsDataSetCommand::SettingsDataSetCommand;
};
class ModifyThermalNetlistPreferencesCommand final : public SettingsDataSetCommand<settings::thermalNetlist> {
  using SettingsDataSetCommand::SettingsDataSetCommand;
};
class ModifySolarConfigurationCommand final : public SettingsDataSetCommand<settings::solar> {
  using SettingsDataSetCommand::SettingsDataSetCommand;
};
class ModifyVisibilityDistanceParametersCommand final : public SettingsDataSetCommand<settings::visibility> {
  using SettingsDataSetCommand::SettingsDataSetCommand;
};
class ModifyUnitsCommand final : public SettingsDataSetCommand<settings::units> {
  using SettingsDataSetCommand::SettingsDataSetCommand;
};
class ModifyUserPreferencesCommand final : public SettingsDataSetCommand<settings::userPreferences> {
  using SettingsDataSetCommand::SettingsDataSetCommand;
};

// One cell of the table of species.
class ModifyConcentrationsCommand final : public SettingsDataSetCommand<settings::concentrations> {
 public:
  ModifyConcentrationsCommand(int row, int column) : row_(row), column_(column) {}  // that the user has changed
  explicit ModifyConcentrationsCommand(zynscript::CommandArguments arguments)
      : SettingsDataSetCommand(std::move(arguments)) {}

  CommandDoResult doAction() override;

  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

 private:
  void describeEdit(DataSet& edited) override;

  int row_ = 0, column_ = 0;
};

}  // namespace zyncmd
