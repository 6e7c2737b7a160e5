#include "commands/DieSourceCommands.h"

#include "commands/ArgumentNames.h"
#include "commands/NodeUtilities.h"
#include "datasets/DieDiscreteSourceProperty.h"
#include "datasets/DieTotalCoverageSourceProperty.h"

template class zynscript::MakerOf<zyncmd::DieDiscreteSourceModifyGeometryCommand>;
template class zynscript::MakerOf<zyncmd::DieTotalCoverageModifyGeometryCommand>;

namespace zyncmd {
namespace {

using zyndata::DieDiscreteSourceProperty;
using zyndata::DieDiscreteSourceRecord;
using zyndata::DieSourceProperty;
using zyndata::DieTotalCoverageSourceProperty;
using zyndata::UnitEnum;
using zynscript::note;
using zynscript::XMLNode;

constexpr std::string_view powerUnit = "power_unit", lengthUnit = "length_unit", source = "discrete_source",
                           sourceName = "source_name", xDivisions = "x0_direction", yDivisions = "y0_direction";
constexpr std::string_view numberNames[] = {"x_start", "x_end", "y_start", "y_end", "power_value"};
constexpr double DieDiscreteSourceRecord::*numbers[] = {
    &DieDiscreteSourceRecord::xStart, &DieDiscreteSourceRecord::xEnd, &DieDiscreteSourceRecord::yStart,
    &DieDiscreteSourceRecord::yEnd, &DieDiscreteSourceRecord::power};
constexpr std::size_t powerIndex = 4;

// The table that the command is for, or null with a note.
template <class Table>
Table* findTable(SelectionDependantState& settings, const std::string& name, std::string_view expected) {
  auto* const entry =
      name == expected ? dynamic_cast<DieSourceProperty*>(getPropertyFromSelection(&settings, name)) : nullptr;
  auto* const table = entry ? dynamic_cast<Table*>(&entry->getTableProperty()) : nullptr;
  if (!table) note('"' + name + "\" is not \"" + std::string(expected) + "\" of a die");
  return table;
}

// Powers and places on the die are not negative.
bool enter(double shown, const UnitEnum& unit, std::string_view attribute, double& held) {
  held = shown;
  if (shown >= 0 && unit.toSI(held) == 0) return true;
  note('"' + std::string(attribute) + "\" cannot be " + zynscript::textOf(shown));
  return false;
}

}  // namespace

// Discrete sources

DieDiscreteSourceModifyCommandArgument::DieDiscreteSourceModifyCommandArgument(const Setting& edited)
    : CommandArgument(argumentNames::propertyName), propertyName_(edited.key.name) {
  const auto* const table = dynamic_cast<const DieDiscreteSourceProperty*>(&edited.getTableProperty());
  if (!table) return;
  powerUnit_ = symbolOf(&table->getPowerUnit());
  lengthUnit_ = symbolOf(&table->getLengthUnit());
  std::vector<DieDiscreteSourceRecord> records;
  table->fillSourceRecords(records);
  for (const DieDiscreteSourceRecord& record : records) {
    Source& written = sources_.emplace_back(Source{record.name});
    for (std::size_t i = 0; i < written.numbers.size(); ++i) {
      written.numbers[i] =
          zynscript::shownExactly(record.*numbers[i], i == powerIndex ? table->getPowerUnit() : table->getLengthUnit());
    }
  }
}

DieDiscreteSourceModifyCommandArgument::DieDiscreteSourceModifyCommandArgument(const XMLNode& command)
    : CommandArgument(argumentNames::propertyName) {
  command.getAttribute(argumentNames::propertyName, propertyName_);
  command.getAttribute(powerUnit, powerUnit_);
  command.getAttribute(lengthUnit, lengthUnit_);
  const zynscript::OptionalLookups optional;
  const std::vector<const XMLNode*> given = command.getChildren({source});
  noteMissing(given, numberNames);
  for (const XMLNode* const child : given) {
    Source& read = sources_.emplace_back();
    child->getAttribute(sourceName, read.name);
    for (std::size_t i = 0; i < read.numbers.size(); ++i) child->getAttribute(numberNames[i], read.numbers[i]);
  }
}

void DieDiscreteSourceModifyCommandArgument::provideXMLForLog(XMLNode& command) const {
  command.addAttribute(argumentNames::propertyName, propertyName_);
  command.addAttribute(powerUnit, powerUnit_);
  command.addAttribute(lengthUnit, lengthUnit_);
  for (const Source& written : sources_) {
    XMLNode& child = command.addChild(XMLNode(source));
    child.addAttribute(sourceName, written.name);
    for (std::size_t i = 0; i < written.numbers.size(); ++i) child.addAttribute(numberNames[i], written.numbers[i]);
  }
}

bool DieDiscreteSourceModifyCommandArgument::applyTo(SelectionDependantState& settings) const {
  auto* const table = findTable<DieDiscreteSourceProperty>(settings, propertyName_, "sourceDefinitionDiscrete");
  if (!table) return false;
  if (sources_.empty()) {
    note("no element \"" + std::string(source) + '"');
    return false;
  }
  UnitEnum &ofPower = table->getPowerUnit(), &ofLength = table->getLengthUnit();
  if (!chooseUnit(&ofPower, powerUnit, powerUnit_) || !chooseUnit(&ofLength, lengthUnit, lengthUnit_)) return false;
  std::vector<DieDiscreteSourceRecord> records;
  records.reserve(sources_.size());
  for (const Source& given : sources_) {
    DieDiscreteSourceRecord& record = records.emplace_back();
    record.name = given.name;
    for (std::size_t i = 0; i < given.numbers.size(); ++i) {
      if (!enter(given.numbers[i], i == powerIndex ? ofPower : ofLength, numberNames[i], record.*numbers[i]))
        return false;
    }
  }
  table->setSources(records);
  table->setModified();
  return true;
}

// A grid over the whole die

DieTotalCoverageModifyCommandArgument::DieTotalCoverageModifyCommandArgument(const Setting& edited)
    : CommandArgument(argumentNames::propertyName), propertyName_(edited.key.name) {
  const auto* const table = dynamic_cast<const DieTotalCoverageSourceProperty*>(&edited.getTableProperty());
  if (!table) return;
  powerUnit_ = symbolOf(&table->getPowerUnit());
  columns_ = table->getNumberInX().value;
  rows_ = table->getNumberInY().value;
  for (std::size_t row = 0; row < table->getNumberOfRows(); ++row) {
    for (const zyndata::Cell& cell : *table->getRow(row)) {
      powers_.push_back(
          zynscript::shownExactly(static_cast<const zyndata::Number&>(*cell).value, table->getPowerUnit()));
    }
  }
}

DieTotalCoverageModifyCommandArgument::DieTotalCoverageModifyCommandArgument(const XMLNode& command)
    : CommandArgument(argumentNames::propertyName) {
  command.getAttribute(argumentNames::propertyName, propertyName_);
  command.getAttribute(powerUnit, powerUnit_);
  command.getAttribute(xDivisions, columns_);
  command.getAttribute(yDivisions, rows_);
  const zynscript::OptionalLookups optional;
  const std::vector<const XMLNode*> given = command.getChildren({argumentNames::newValue});
  noteMissing(given, {{argumentNames::newValue}});
  for (const XMLNode* const child : given) {
    child->getAttribute(argumentNames::newValue, powers_.emplace_back(0));
    std::string unused;
    child->getAttribute(argumentNames::propertyName, unused);
  }
}

void DieTotalCoverageModifyCommandArgument::provideXMLForLog(XMLNode& command) const {
  command.addAttribute(argumentNames::propertyName, propertyName_);
  command.addAttribute(powerUnit, powerUnit_);
  command.addAttribute(xDivisions, columns_);
  command.addAttribute(yDivisions, rows_);
  for (const double shown : powers_) {
    XMLNode& child = command.addChild(XMLNode(argumentNames::newValue));
    child.addAttribute(argumentNames::propertyName, "die_total_coverage");
    child.addAttribute(argumentNames::newValue, shown);
  }
}

bool DieTotalCoverageModifyCommandArgument::applyTo(SelectionDependantState& settings) const {
  auto* const table = findTable<DieTotalCoverageSourceProperty>(settings, propertyName_, "sourceDefinitionTotal");
  if (!table) return false;
  const auto cells = std::int64_t{columns_} * rows_;
  if (columns_ < 1 || rows_ < 1 || cells < 2 || cells != static_cast<std::int64_t>(powers_.size())) {
    note(std::to_string(powers_.size()) + " powers do not fill a grid of " + std::to_string(columns_) + " x " +
         std::to_string(rows_) + " divisions");
    return false;
  }
  if (!chooseUnit(&table->getPowerUnit(), powerUnit, powerUnit_)) return false;
  std::vector<double> held(powers_.size());
  for (std::size_t i = 0; i < held.size(); ++i) {
    if (!enter(powers_[i], table->getPowerUnit(), argumentNames::newValue, held[i])) return false;
  }
  const auto rows = static_cast<std::size_t>(rows_);
  if (rows <= table->getMaximumNumberOfRows()) table->setPowerValues(held, static_cast<std::size_t>(columns_), rows);
  if (table->getNumberOfRows() != rows || !table->getNumberInX().setValue(columns_) ||
      !table->getNumberInY().setValue(rows_)) {
    note("the table does not take so many divisions");
    return false;
  }
  table->setModified();
  return true;
}

}  // namespace zyncmd
