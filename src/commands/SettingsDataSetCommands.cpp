#include "commands/SettingsDataSetCommands.h"

template class zynscript::MakerOf<zyncmd::CalculateAuxiliaryVariableCommand>;
template class zynscript::MakerOf<zyncmd::ModifyBciRomPreferencesCommand>;
template class zynscript::MakerOf<zyncmd::ModifyThermalNetlistPreferencesCommand>;
template class zynscript::MakerOf<zyncmd::ModifySolarConfigurationCommand>;
template class zynscript::MakerOf<zyncmd::ModifyVisibilityDistanceParametersCommand>;
template class zynscript::MakerOf<zyncmd::ModifyUnitsCommand>;
template class zynscript::MakerOf<zyncmd::ModifyUserPreferencesCommand>;
template class zynscript::MakerOf<zyncmd::ModifyConcentrationsCommand>;

namespace zyncmd {
void ModifyConcentrationsCommand::describeEdit(DataSet& edited) {
  const auto& table = dynamic_cast<zyndata::ConcentrationsDataSet&>(edited).getConcentrationsTableProperty();
  zynscript::append<zynscript::NewTableValueCommandArgument>(arguments, table, row_, column_).setSingleXMLNodeMode();
}

// What does not fit is refused before the project's own data set is touched.
CommandDoResult ModifyConcentrationsCommand::doAction() {
  auto& manager = managers().getGuiConcentrationsInterfaceManager();
  zyndata::ConcentrationsDataSet* const initialised = manager.getInitialisedConcentrationsDataSet();
  if (!initialised || !zynscript::argumentsTodataSet(arguments, *initialised)) return CommandDoResult::failed;
  return SettingsDataSetCommand::doAction();
}

std::unique_ptr<zynscript::Command> ModifyConcentrationsCommand::make(const zynscript::XMLNode& element) {
  auto cell = zynscript::NewTableValueCommandArgument::constructFromXML(element);
  if (!cell) return nullptr;
  cell->setSingleXMLNodeMode();
  zynscript::CommandArguments arguments;
  arguments.push_back(std::move(cell));
  return std::make_unique<ModifyConcentrationsCommand>(std::move(arguments));
}

}  // namespace zyncmd
