/*
 * Tells as lines of text how a project's settings differ from those of a fresh one. printSettings
 * builds a second, unchanged host, lists the same blocks of settings from both in the same order,
 * and lets addChanges go through them pair by pair. describeChanges compares two data sets, but
 * finds partners by identity and writes values as users see them. Both gather their lines through
 * addLine, so a repeated line stands once, at its first place. Comparing in printSettings goes by
 * stored text, and by shown text at the end of describeChanges.
 */
#include "SettingsText.h"

#include <algorithm>
#include <ostream>

#include "HeadlessHost.h"
#include "HeldValues.h"
#include "Printable.h"
#include "commands/ModifyContentCommand.h"
#include "commands/ModifyTransientSolutionCommand.h"
#include "data/AttachmentPropertyGroup.h"
#include "data/GraphProperty.h"
#include "data/TableProperty.h"
#include "datasets/SourceProperty.h"
#include "files/NumberText.h"

using zyndata::Property;

namespace {

using Lines = std::vector<std::string>;

void addLine(Lines& lines, std::string line) {  // some settings stand in two data sets
  if (std::ranges::find(lines, line) == lines.end()) lines.push_back(std::move(line));
}

// As a script would set it.
template <class Argument>
void addSetting(Lines& lines, Argument argument, std::string_view explanation = {}) {
  // The argument writes itself into this element, and only the attributes of the element itself
  // are read back. Their texts are joined by spaces without their names, but a row or column after
  // the first text gets its name too: the texts "a" and "b" with row "2" give "a b, row 2".
  zynscript::XMLNode element("");
  argument.setSingleXMLNodeMode();
  argument.provideXMLForLog(element);
  std::string line;
  for (const auto& [name, text, isUTF8] : element.getAttributes()) {
    const bool isPlace = name == "row" || name == "column";
    line.append(line.empty() ? "" : isPlace ? ", " + name + ' ' : " ").append(text);
  }
  addLine(lines, line.append(explanation));
}

// What a number of the sun counts from.
std::string_view explanationOf(const Property& setting) {
  // Any other setting gets an empty text, which addSetting can append without a test.
  constexpr unsigned angle = 9220, solarDay = 9222;
  return setting.propertyId == solarDay ? ", counted from the first of January"
         : setting.propertyId == angle  ? ", by which that axis lies east of north"
                                        : "";
}

std::string textOf(const Property& setting) {
  std::string text;
  setting.getStoredValueString(text);
  return text;
}

// Goes by the rows of the present table. Where the older one gives no such row, each cell of the
// row is told; rows that only the older one has leave no line.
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

// Pairs settings by position alone, so both data sets must list the same settings in the same
// order, and the older one at least as many. printSettings sees to that by giving its unchanged
// host the same solved variables.
void addChanges(Lines& lines, const zyndata::DataSet& now, const zyndata::DataSet& before) {
  std::vector<Property*> settings, old;
  now.getProperties(settings);
  before.getProperties(old);
  for (std::size_t i = 0; i < settings.size(); ++i) {
    const Property& setting = *settings[i];
    const bool isHidden = setting.visibility == zyndata::Visibility::hidden;
    if (isHidden && dynamic_cast<const zyndata::SourceProperty*>(&setting)) continue;  // it follows what is solved
    const bool isShownOnly = setting.forceChanged || dynamic_cast<const zyndata::VariableControlTypeEnum*>(&setting);
    // A mixed setting may have no value of its own, and would be dropped by the test for a value
    // if it were not let through here.
    const bool isMixed = setting.state == zyndata::ValueState::mixed;  // for one of three directions that differ
    if (!setting.valid || !(setting.hasValue() || isMixed) || isShownOnly) continue;
    if (setting.isModified()) continue;  // which is not the project's yet
    if (const auto* const table = dynamic_cast<const zyndata::TableProperty*>(&setting)) {
      // The cast is to a reference, so a partner that is not a table throws std::bad_cast instead
      // of being compared wrongly.
      addCells(lines, *table, dynamic_cast<const zyndata::TableProperty&>(*old[i]));
    } else if (textOf(setting) != textOf(*old[i])) {
      addSetting(lines, zynscript::NewValueCommandArgument(setting, "new_value"), explanationOf(setting));
    }
  }
}

// Nothing is compared here: once the project is transient, its times are told whether or not they
// are unusual.
void addTimes(Lines& lines, zyndata::TransientSolutionDataSet& solution) {
  zynscript::XMLNode element("");
  zyncmd::TransientSolutionCommandArgument(solution).provideXMLForLog(element);
  for (const zynscript::XMLNode& times : element.getChildren()) {
    // The overall settings are compared already, as blocksOf adds their data set when there are
    // times.
    if (times.getName() == "overall") continue;
    // Goes past addLine on purpose of the result: two equal entries both stay, as each is a time
    // of its own. A child "a" with the texts "0" and "10" gives "a 0 10".
    std::string& line = lines.emplace_back(times.getName());
    for (const auto& attribute : times.getAttributes()) line += ' ' + attribute.text;
  }
}

// Those that count in this project: the sun and the times have a switch each.
std::vector<const zyndata::DataSet*> blocksOf(HeadlessHost& host, const zyndata::DataSet& solver, bool hasSun,
                                              bool hasTimes) {
  auto& model = host.getGuiModelConfigInterfaceManager();
  auto& solution = *host.getGuiTransientSolutionInterfaceManager().getCurrentDataSet();
  // printSettings pairs the blocks of two hosts by position, so this order must not depend on the
  // host.
  std::vector<const zyndata::DataSet*> blocks = {host.getGuiUnitsInterfaceManager().getDataSet(),
                                                 host.getGuiUserPreferencesInterfaceManager().getDataSet(),
                                                 model.getDataSet(),
                                                 model.getVisibilityDataSet(),
                                                 host.getGuiConcentrationsInterfaceManager().getConcentrationsDataSet(),
                                                 &solver,
                                                 host.getGuiSolutionControlInterfaceManager().getBciRomDataSet()};
  // The switches come from the caller and not from this host. The unchanged host may have its sun
  // off, and with a switch of its own its list would be shorter or shifted against the other.
  if (hasSun) blocks.push_back(model.getSolarDataSet());
  if (hasTimes) blocks.push_back(&solution.getTransientOverallDataSet());
  return blocks;
}

// As a user reads it: cells by rows, points by pairs.
std::string shownTextOf(const Property& setting) {
  // The branches for tables and charts put a separator before each piece, and the last line cuts
  // off the first one. Two rows of two cells grow to " 1 2, 3 4" and come back as "1 2, 3 4".
  std::string text;
  if (const auto* const table = dynamic_cast<const zyndata::TableProperty*>(&setting)) {
    constexpr std::size_t mostRows = 12;  // the pieces of a part tell of more
    const std::size_t rows = table->getNumberOfRows();
    // Twelve rows are still written out; thirteen become "of 13 rows".
    if (rows > mostRows) return "of " + std::to_string(rows) + " rows";
    for (std::size_t row = 0; row < rows; ++row) {
      if (row > 0) text += ',';
      for (const zyndata::Cell& cell : *table->getRow(row)) text += ' ' + shownTextOf(*cell);
    }
  } else if (const auto* const chart = dynamic_cast<const zyndata::GraphProperty*>(&setting)) {
    for (const zyndata::GraphCurve* const curve : chart->getSelectedCurves()) {
      for (const auto& point : curve->getPoints()) {
        text += " (" + toString(point->getDisplayedX()) + ", " + toString(point->getDisplayedY()) + ')';
      }
    }
    const std::string x = zyncmd::symbolOf(chart->getXAxisUnit()), y = zyncmd::symbolOf(chart->getYAxisUnit());
    if (!x.empty() || !y.empty()) text += " in " + x + " and " + y;
  } else if (const auto* const number = dynamic_cast<const zyndata::Number*>(&setting)) {
    // Starts from the raw value, so there is something to show even if getValue leaves it alone.
    double shown = number->value;
    number->getValue(shown);
    const std::string symbol = number->limits.unit ? zyncmd::symbolOf(&number->limits.unit->getUnit()) : "";
    return symbol.empty() ? toString(shown) : toString(shown) + ' ' + symbol;  // held in single precision
  } else {
    return shownValueOf(setting);
  }
  // For an empty text the position is 0, and the result is empty too.
  return text.substr(std::min<std::size_t>(text.size(), 1));
}

// A chart counts as having a value whatever hasValue says. An attachment that is only inherited is
// left out, and so is a setting whose name ends in "STRING", which is taken for one without a
// name.
bool isSeen(const Property& setting) {
  using enum zyndata::ValueType;
  constexpr zyndata::ValueType others[] = {group, colour, unit, attachmentGroup, action, splitter, note, enumGroup};
  const auto* const chosen = dynamic_cast<const zyndata::AttachmentProperty*>(&setting);
  const bool hasValue = setting.hasValue() || dynamic_cast<const zyndata::GraphProperty*>(&setting);
  const bool hasName = !setting.key.name.ends_with("STRING");
  return hasName && setting.valid && hasValue && setting.visibility == zyndata::Visibility::shown &&
         !setting.forceChanged && !(chosen && chosen->inherited) &&
         std::ranges::find(others, setting.valueType) == std::end(others);
}

// Nearly always at the same place: a data set makes some settings when they are needed.
const Property* counterpartOf(const Property& setting, const std::vector<Property*>& others, std::size_t place) {
  // Id, name and qualifier must all agree. If the other data set lacks one earlier setting, the
  // partner of the one at 5 stands at 4: the quick look fails and the search finds it. Null means
  // that there is no partner.
  const auto isIt = [&](const Property* one) {
    return one->propertyId == setting.propertyId && one->key.name == setting.key.name &&
           one->key.qualifier == setting.key.qualifier;
  };
  if (place < others.size() && isIt(others[place])) return others[place];
  const auto found = std::ranges::find_if(others, isIt);
  return found == others.end() ? nullptr : *found;
}

bool isSame(const SettingValue& a, const SettingValue& b) {
  return a.text == b.text && a.points == b.points && a.rows == b.rows;
}

}  // namespace

std::vector<std::string> describeChanges(const zyndata::DataSet& now, const zyndata::DataSet& usual,
                                         const IsTold& isTold) {
  std::vector<Property*> settings, others;
  now.getProperties(settings);
  usual.getProperties(others);
  // Collected in a pass of its own, so that a member is left out even if it comes before its
  // group.
  std::vector<const Property*> parts;  // that one entry stands for
  for (Property* const setting : settings) {
    auto* const group = dynamic_cast<zyndata::PropertyGroup*>(setting);
    if (!group || !group->uniform) continue;
    std::vector<Property*> members;
    group->getMemberProperties(members);
    parts.insert(parts.end(), members.begin(), members.end());
  }
  Lines lines;
  for (std::size_t i = 0; i < settings.size(); ++i) {
    const Property& setting = *settings[i];
    if (!isSeen(setting) || std::ranges::find(parts, &setting) != parts.end() || isTold(setting)) continue;
    const Property* const other = counterpartOf(setting, others, i);
    // Two tests in turn: first the values, then, if they differ, the texts. A difference that
    // users could not see in the line makes no line.
    if (other && isSame(valueOf(setting), valueOf(*other))) continue;
    const std::string group(setting.key.qualifier), text = shownTextOf(setting);
    if (other && text == shownTextOf(*other)) continue;                   // such as a node of its own
    // A "false" is told only if the partner has a value to differ from. An empty text is dropped
    // as well. With a qualifier the line reads name, qualifier, value; without one, name and
    // value.
    const bool isOff = text == "false" && !(other && other->hasValue());  // which a new one cannot even say
    if (!text.empty() && !isOff)
      addLine(lines, std::string(setting.key.name) + (group.empty() ? " " : ' ' + group + ' ') + text);
  }
  return lines;
}

void printSettings(std::ostream& out, HeadlessHost& host) {
  const SolverPages& solver = *host.getGuiSolutionControlInterfaceManager().getDataSet();
  HeadlessHost unchanged;  // but with the same variables, which all have their settings
  // The variables must be there before the controls are updated and the pages filled, or the two
  // lists of solver settings would not match by position.
  unchanged.project.solver.getSolvedVariables() = host.project.solver.getSolvedVariables();
  unchanged.project.solver.updateVariableControls();
  // Uses the notifier of the unchanged host, so it is declared after that host and goes before it.
  SolverPages usual(*unchanged.getGuiProjectInterfaceManager().getAttributeNotifier());
  // The extent is that of the project being described, so whatever is worked out from the size of
  // the domain starts alike on both sides and does not show up as a change.
  fillSolverPages(unchanged.project, usual, domainExtentOf(host.project));
  const bool hasSun = host.getGuiModelConfigInterfaceManager().getSolarDataSet()->solarRadiation.value;
  const bool hasTimes = host.project.modelData.isTransient();
  Lines lines;
  const auto now = blocksOf(host, solver, hasSun, hasTimes), before = blocksOf(unchanged, usual, hasSun, hasTimes);
  for (std::size_t i = 0; i < now.size(); ++i) addChanges(lines, *now[i], *before[i]);
  if (hasTimes) addTimes(lines, *host.getGuiTransientSolutionInterfaceManager().getCurrentDataSet());
  // Without lines there is no heading either. Lines are made printable only here, after repeats
  // were sorted out.
  if (!lines.empty()) out << "Settings\n";
  for (const std::string& line : lines) out << "  " << printable(line) << '\n';
}
