#include "SettingsText.h"

#include <algorithm>
#include <ostream>

#include "HeadlessHost.h"
#include "ScriptRunner.h"
#include "commands/ModifyTransientSolutionCommand.h"
#include "data/TableProperty.h"
#include "datasets/SourceProperty.h"

using zyndata::Property;

namespace {

using Lines = std::vector<std::string>;

void addLine(Lines& lines, std::string line) {  // some settings stand in two data sets
  if (std::ranges::find(lines, line) == lines.end()) lines.push_back(std::move(line));
}

// As a script would set it.
template <class Argument>
void addSetting(Lines& lines, Argument argument) {
  zynscript::XMLNode element("");
  argument.setSingleXMLNodeMode();
  argument.provideXMLForLog(element);
  std::string line;
  for (const auto& [name, text, isUTF8] : element.getAttributes()) {
    const bool isPlace = name == "row" || name == "column";
    line.append(line.empty() ? "" : isPlace ? ", " + name + ' ' : " ").append(text);
  }
  addLine(lines, std::move(line));
}

std::string textOf(const Property& setting) {
  std::string text;
  setting.getStoredValueString(text);
  return text;
}

void addCells(Lines& lines, const zyndata::TableProperty& table, const zyndata::TableProperty& before) {
  for (std::size_t row = 0; row < table.getNumberOfRows(); ++row) {
    const zyndata::TableRow &cells = *table.getRow(row), *const old = before.getRow(row);
    for (std::size_t column = 0; column < cells.size(); ++column) {
      if (old && textOf(*cells[column]) == textOf(*old->at(column))) continue;
      addSetting(lines,
                 zynscript::NewTableValueCommandArgument(table, static_cast<int>(row), static_cast<int>(column)));
    }
  }
}

void addChanges(Lines& lines, const zyndata::DataSet& now, const zyndata::DataSet& before) {
  std::vector<Property*> settings, old;
  now.getProperties(settings);
  before.getProperties(old);
  for (std::size_t i = 0; i < settings.size(); ++i) {
    const Property& setting = *settings[i];
    const bool isHidden = setting.visibility == zyndata::Visibility::hidden;
    if (isHidden && dynamic_cast<const zyndata::SourceProperty*>(&setting)) continue;  // it follows what is solved
    const bool isShownOnly = setting.forceChanged || dynamic_cast<const zyndata::VariableControlTypeEnum*>(&setting);
    if (!setting.valid || !setting.hasValue() || isShownOnly) continue;
    if (setting.isModified()) continue;  // which is not the project's yet
    if (const auto* const table = dynamic_cast<const zyndata::TableProperty*>(&setting)) {
      addCells(lines, *table, dynamic_cast<const zyndata::TableProperty&>(*old[i]));
    } else if (textOf(setting) != textOf(*old[i])) {
      addSetting(lines, zynscript::NewValueCommandArgument(setting, "new_value"));
    }
  }
}

void addTimes(Lines& lines, zyndata::TransientSolutionDataSet& solution) {
  zynscript::XMLNode element("");
  zyncmd::TransientSolutionCommandArgument(solution).provideXMLForLog(element);
  for (const zynscript::XMLNode& times : element.getChildren()) {
    if (times.getName() == "overall") continue;
    std::string& line = lines.emplace_back(times.getName());
    for (const auto& attribute : times.getAttributes()) line += ' ' + attribute.text;
  }
}

std::vector<const zyndata::DataSet*> blocksOf(HeadlessHost& host) {
  auto& model = host.getGuiModelConfigInterfaceManager();
  auto& solution = *host.getGuiTransientSolutionInterfaceManager().getCurrentDataSet();
  return {host.getGuiUnitsInterfaceManager().getDataSet(),
          host.getGuiUserPreferencesInterfaceManager().getDataSet(),
          model.getDataSet(),
          model.getSolarDataSet(),
          model.getVisibilityDataSet(),
          host.getGuiConcentrationsInterfaceManager().getConcentrationsDataSet(),
          host.getGuiSolutionControlInterfaceManager().getDataSet(),
          host.getGuiSolutionControlInterfaceManager().getBciRomDataSet(),
          &solution.getTransientOverallDataSet()};
}

}  // namespace

void printSettings(std::ostream& out, HeadlessHost& host) {
  HeadlessHost unchanged;  // but with the same variables, which all have their settings
  unchanged.project.solver.getSolvedVariables() = host.project.solver.getSolvedVariables();
  unchanged.project.solver.updateVariableControls();
  Lines lines;
  const auto now = blocksOf(host), before = blocksOf(unchanged);
  for (std::size_t i = 0; i < now.size(); ++i) addChanges(lines, *now[i], *before[i]);
  addTimes(lines, *host.getGuiTransientSolutionInterfaceManager().getCurrentDataSet());
  if (!lines.empty()) out << "Settings\n";
  for (const std::string& line : lines) out << "  " << printable(line) << '\n';
}
