#include "SettingsText.h"

#include <algorithm>
#include <map>
#include <ostream>

#include "commands/ModifyContentCommand.h"
#include "data/AttachmentPropertyGroup.h"
#include "data/GraphProperty.h"
#include "data/Lengths.h"
#include "data/TableProperty.h"
#include "files/NumberText.h"
#include "host/HeadlessHost.h"
#include "host/edits/HeldValues.h"
#include "host/findings/Printable.h"

using zyndata::Property;

namespace {

using Lines = std::vector<std::string>;

void addLine(Lines& lines, std::string line) {  // some settings stand in two data sets
  if (std::ranges::find(lines, line) == lines.end()) lines.push_back(std::move(line));
}

// What a number of the sun counts from.
std::string_view explanationOf(const Property& setting) {
  constexpr unsigned angle = 9220, solarDay = 9222;
  return setting.propertyId == solarDay ? ", counted from the first of January"
         : setting.propertyId == angle  ? ", by which that axis lies east of north"
                                        : "";
}

// A gravity at an angle has a line beside the domain, and the axis that was chosen before it does not count.
bool isToldOfGravity(const Property& setting) {
  constexpr unsigned axis = 8705, firstComponent = 8707, lastComponent = 8709;
  const unsigned id = setting.propertyId;
  return id == axis ? setting.visibility == zyndata::Visibility::hidden : id >= firstComponent && id <= lastComponent;
}

// In the units that the setting has, but for lengths, which stand beside those of the tree. Much is held in single
// precision.
std::string numberText(const zyndata::Number& number, const Project& project) {
  static const int ofLengths = zyndata::LengthUnit().getUnitCategory();
  const zyndata::UnitEnum* const unit = number.limits.unit ? &number.limits.unit->getUnit() : nullptr;
  if (unit && unit->getUnitCategory() == ofLengths) {
    return shownLength(number.value, project) + ' ' + lengthUnitOf(project);
  }
  double shown = number.value;
  if (unit) unit->fromSI(shown);
  const std::string symbol = zyncmd::symbolOf(unit);
  return symbol.empty() ? shownNumber(shown) : shownNumber(shown) + ' ' + symbol;
}

std::string shownTextOf(const Property& setting, const Project& project, const Property* usual = nullptr);

// Of a table the rows that a new one does not have there.
std::string rowsOf(const zyndata::TableProperty& table, const zyndata::TableProperty* usual, const Project& project) {
  constexpr std::size_t mostRows = 12;  // the pieces of a part tell of more
  const auto textOfRow = [&](const zyndata::TableRow* cells) {
    std::string text;
    for (std::size_t i = 0; cells && i < cells->size(); ++i) {
      const auto* const attachment = dynamic_cast<const zyndata::AttachmentProperty*>((*cells)[i].get());
      if (attachment && !attachment->getAttachment()) continue;
      text.append(text.empty() ? "" : " ").append(shownTextOf(*(*cells)[i], project));
    }
    return text;
  };
  const std::size_t count = table.getNumberOfRows();
  std::map<std::size_t, std::string> rows;
  for (std::size_t i = 0; i < count && rows.size() <= mostRows; ++i) {
    std::string row = textOfRow(table.getRow(i));
    if (!usual || row != textOfRow(usual->getRow(i))) rows.emplace(i, std::move(row));
  }
  if (rows.size() > mostRows) return "of " + std::to_string(count) + " rows";
  std::string text;
  for (const auto& [i, row] : rows) {
    text.append(text.empty() ? "" : ", ").append(rows.size() < count ? "row " + std::to_string(i) + ": " : "") += row;
  }
  return text;
}

// Of each curve that counts, such as that of falling temperatures with hysteresis.
std::string pointsOf(const zyndata::GraphProperty& chart) {
  const auto isWithoutPoints = [](const zyndata::GraphCurve* curve) {  // and shows the origin
    return curve->getValues() == SettingValue::Points{{0, 0}};
  };
  std::vector<zyndata::GraphCurve*> curves = chart.getSelectedCurves();
  std::erase_if(curves, [](const zyndata::GraphCurve* curve) { return !curve->isShown(); });
  if (curves.size() > 1) std::erase_if(curves, isWithoutPoints);
  std::string text;
  for (const zyndata::GraphCurve* const curve : curves) {
    if (curve != chart.getSelectedCurve()) text.append(text.empty() ? "" : " ") += curve->getName();
    for (const auto& point : curve->getPoints()) {
      text.append(text.empty() ? "(" : " (").append(shownNumber(point->getDisplayedX())).append(", ");
      text += shownNumber(point->getDisplayedY()) + ')';
    }
  }
  if (text.empty()) return text;
  const std::string x = zyncmd::symbolOf(chart.getXAxisUnit()), y = zyncmd::symbolOf(chart.getYAxisUnit());
  if (!x.empty() || !y.empty()) text += " in " + x + (x.empty() || y.empty() ? "" : " and ") + y;
  return text;
}

// As a user reads it.
std::string shownTextOf(const Property& setting, const Project& project, const Property* usual) {
  const auto* const number = dynamic_cast<const zyndata::Number*>(&setting);
  const auto* const table = dynamic_cast<const zyndata::TableProperty*>(&setting);
  const auto* const chart = dynamic_cast<const zyndata::GraphProperty*>(&setting);
  return number  ? numberText(*number, project)
         : table ? rowsOf(*table, dynamic_cast<const zyndata::TableProperty*>(usual), project)
         : chart ? pointsOf(*chart)
                 : shownValueOf(setting);
}

std::string fullNameOf(const Property& setting) {
  const std::string name(setting.key.name), group(setting.key.qualifier);
  return group.empty() ? name : name + ' ' + group;
}

// In the unit of time, which has a line of its own.
void addTimes(Lines& lines, zyndata::TransientSolutionDataSet& solution) {
  const auto textOf = [](const Property& setting) {
    const auto* const number = dynamic_cast<const zyndata::Number*>(&setting);
    double shown = 0;
    return number && number->getValue(shown) ? shownNumber(shown) : shownValueOf(setting);
  };
  for (const auto& patch : solution.getTimePatchesDataSet().getTimePatches()) {
    std::string& line = lines.emplace_back("time_patch");
    for (const Property* const setting : patch->settings()) line += ' ' + textOf(*setting);
  }
  for (const auto& time : solution.getSaveTimesListProperty().getItems())
    lines.push_back("save_time " + textOf(dynamic_cast<zyndata::DoubleListPropertyItem&>(*time).getValueProperty()));
}

// Those that count in this project: the sun and the times have a switch each.
std::vector<const zyndata::DataSet*> blocksOf(HeadlessHost& host, const zyndata::DataSet& solver, bool hasSun,
                                              bool hasTimes) {
  auto& model = host.getGuiModelConfigInterfaceManager();
  auto& solution = *host.getGuiTransientSolutionInterfaceManager().getCurrentDataSet();
  std::vector<const zyndata::DataSet*> blocks = {host.getGuiUnitsInterfaceManager().getDataSet(),
                                                 host.getGuiUserPreferencesInterfaceManager().getDataSet(),
                                                 model.getDataSet(),
                                                 model.getVisibilityDataSet(),
                                                 host.getGuiConcentrationsInterfaceManager().getConcentrationsDataSet(),
                                                 &solver,
                                                 host.getGuiSolutionControlInterfaceManager().getBciRomDataSet()};
  if (hasSun) blocks.push_back(model.getSolarDataSet());
  if (hasTimes) blocks.push_back(&solution.getTransientOverallDataSet());
  return blocks;
}

bool canBeChosen(const Property& setting) {
  using enum zyndata::ValueType;
  constexpr zyndata::ValueType others[] = {group, colour, attachmentGroup, action, splitter, note, enumGroup};
  const auto* const chosen = dynamic_cast<const zyndata::AttachmentProperty*>(&setting);
  const bool isDrawnByUser = dynamic_cast<const zyndata::GraphProperty*>(&setting) && !setting.forceChanged;
  const bool isMixed = setting.state == zyndata::ValueState::mixed;  // for one of three directions that differ
  const bool hasValue = setting.hasValue() || isDrawnByUser || isMixed;
  const bool hasName = !setting.key.name.ends_with("STRING");
  return hasName && setting.valid && hasValue && !setting.isShownOnly && !(chosen && chosen->inherited) &&
         std::ranges::find(others, setting.valueType) == std::end(others);
}

// Of an object or an attribute. In place of what its sheet hides another value counts, but what hangs on it does in any
// case.
bool hasNoEffect(const Property& setting) {
  const bool isHidden = setting.visibility == zyndata::Visibility::hidden;
  return setting.valueType == zyndata::ValueType::unit ||
         (isHidden && !dynamic_cast<const zyndata::AttachmentProperty*>(&setting));
}

bool isSame(const SettingValue& a, const SettingValue& b) {
  return a.text == b.text && a.curves == b.curves && a.rows == b.rows;
}

// What a sheet says of a setting.
struct Said {
  std::string name, text;
  bool isChosen;    // and not as in a new one
  bool isOfGroup;   // whose name it has
  int selectedRow;  // of a table, on which the rest of the sheet depends

  std::string line() const { return name + ' ' + text; }
  friend bool operator==(const Said&, const Said&) = default;
};

// Of a thing with one sheet, what it has chosen alone.
std::vector<Said> readSheet(const zyndata::DataSet& sheet, const zyndata::DataSet& usual, bool isOnly,
                            const Project& project, const IsTold& isTold) {
  std::vector<Property*> settings, others;
  sheet.getProperties(settings);
  usual.getProperties(others);
  std::vector<const Property*> parts;  // that one entry stands for
  for (Property* const setting : settings) {
    auto* const group = dynamic_cast<zyndata::PropertyGroup*>(setting);
    if (!group || !group->uniform) continue;
    std::vector<Property*> members;
    group->getMemberProperties(members);
    parts.insert(parts.end(), members.begin(), members.end());
  }
  std::vector<Said> all;
  for (std::size_t i = 0; i < settings.size(); ++i) {
    const Property& setting = *settings[i];
    if (!canBeChosen(setting) || std::ranges::find(parts, &setting) != parts.end() || isTold(setting)) continue;
    const Property* const other = findCounterpart(setting, others, i);
    bool isUsual = other && isSame(valueOf(setting), valueOf(*other));
    if (isUsual && isOnly) continue;
    const std::string text = shownTextOf(setting, project, other);
    isUsual = isUsual || (other && text == shownTextOf(*other, project))  // such as a node of its own
              || (text == "false" && !(other && other->hasValue()));      // which a new one cannot even say
    const auto* const table = dynamic_cast<const zyndata::TableProperty*>(&setting);
    Said said{fullNameOf(setting), text + std::string(explanationOf(setting)), !isUsual, !setting.key.qualifier.empty(),
              table ? table->getFirstSelectedRow() : -1};
    if (!text.empty() && std::ranges::find(all, said) == all.end()) all.push_back(std::move(said));
  }
  return all;
}

}  // namespace

std::vector<std::string> describeChanges(const Sheets& sheets, const zyndata::DataSet& usual, const Project& project,
                                         const IsTold& isTold) {
  const auto isLeftOut = [&](const Property& setting) { return hasNoEffect(setting) || isTold(setting); };
  std::vector<std::vector<Said>> all;
  for (const auto& sheet : sheets) {
    std::vector<Said> said = readSheet(*sheet, usual, sheets.size() == 1, project, isLeftOut);
    if (std::ranges::find(all, said) == all.end()) all.push_back(std::move(said));  // what is gone shows another thing
  }
  std::map<std::pair<std::string_view, std::string_view>, std::size_t> uses;  // of a value, and with "" of a setting
  for (const std::vector<Said>& sheet : all) {
    for (const Said& said : sheet) ++uses[{said.name, said.text}], ++uses[{said.name, ""}];
  }
  const auto isInAll = [&](const Said& said, std::string_view text) { return uses[{said.name, text}] >= all.size(); };
  Lines lines;
  for (const Said& said : all.front()) {
    if (said.isChosen && isInAll(said, said.text)) lines.push_back(said.line());
  }
  for (const std::vector<Said>& sheet : all) {
    for (const Said& said : sheet) {
      if (isInAll(said, said.text) || !(said.isChosen || isInAll(said, ""))) continue;
      said.isOfGroup ? addLine(lines, said.line()) : lines.push_back(said.line());
    }
  }
  return lines;
}

void printSettings(std::ostream& out, HeadlessHost& host) {
  const SolverPages& solver = *host.getGuiSolutionControlInterfaceManager().getDataSet();
  HeadlessHost unchanged;  // but with the same variables, which all have their settings
  unchanged.project.solver.getSolvedVariables() = host.project.solver.getSolvedVariables();
  unchanged.project.solver.updateVariableControls();
  SolverPages usual(*unchanged.getGuiProjectInterfaceManager().getAttributeNotifier());
  fillSolverPages(unchanged.project, usual, domainExtentOf(host.project));
  const bool hasSun = host.getGuiModelConfigInterfaceManager().getSolarDataSet()->solarRadiation.value;
  const bool hasTimes = host.project.modelData.isTransient();
  Lines lines;
  const auto now = blocksOf(host, solver, hasSun, hasTimes), before = blocksOf(unchanged, usual, hasSun, hasTimes);
  const auto isTold = [](const Property& setting) {
    return setting.isModified() ||  // in a window, and not the project's yet
           isToldOfGravity(setting) || dynamic_cast<const zyndata::VariableControlTypeEnum*>(&setting);
  };
  for (std::size_t i = 0; i < now.size(); ++i) {
    for (const Said& said : readSheet(*now[i], *before[i], true, host.project, isTold)) {
      if (said.isChosen) addLine(lines, said.line());
    }
  }
  if (hasTimes) addTimes(lines, *host.getGuiTransientSolutionInterfaceManager().getCurrentDataSet());
  if (!lines.empty()) out << "Settings\n";
  for (const std::string& line : lines) out << "  " << printable(line) << '\n';
}
