// The edits that users can make of a setting: another value, a row of a table more or less, the points of a chart.
#pragma once

#include <string>
#include <vector>

#include "commands/CurveModifyCommandArgument.h"
#include "data/ListedChoice.h"
#include "data/TableProperty.h"
#include "support/SettingsEdits.h"

class EveryEdit {
 public:
  // Of settings of "geometry" or of an "attribute".
  explicit EveryEdit(std::string kind) : kind_(std::move(kind)) {}

  static std::size_t countWays(const zyndata::Property& setting) {
    std::uint64_t chosen;
    std::vector<std::string> names;
    const auto* const table = dynamic_cast<const zyndata::TableProperty*>(&setting);
    if (table) return ofRows + 2 * (table->getRow(0) ? table->getRow(0)->size() : 0);
    if (dynamic_cast<const zyndata::GraphProperty*>(&setting)) return std::size(curves());
    const auto* const choice = dynamic_cast<const zyndata::AbstractNameChoiceProperty*>(&setting);
    return choice ? choice->getChoices(chosen, names), names.size() : 1;
  }
  // Changes the setting in one of these ways, and answers the element that does the same, without the names of nodes.
  // None: this setting cannot be changed so.
  zynscript::XMLNode change(zyndata::Property& setting, std::size_t way) const {
    if (auto* const table = dynamic_cast<zyndata::TableProperty*>(&setting)) return changeTable(*table, way);
    if (auto* const chart = dynamic_cast<zyndata::GraphProperty*>(&setting)) return changeChart(*chart, way);
    if (!changeValueOf(setting, way)) return zynscript::XMLNode("");
    return elementOf("modify_", zynscript::NewValueCommandArgument(setting, "new_value"));
  }

 private:
  static constexpr std::size_t ofRows = 3;  // ways
  static const std::vector<std::vector<zyndata::ShownPoint>>& curves() {
    static const std::vector<std::vector<zyndata::ShownPoint>> all{{{1, 2}, {3, 1}}, {{2, 1}, {4, 3}, {5, 6}}, {}};
    return all;
  }

  template <class Argument>
  zynscript::XMLNode elementOf(const std::string& command, Argument&& argument) const {
    zynscript::XMLNode element(command + kind_);
    if constexpr (requires { argument.setSingleXMLNodeMode(); }) argument.setSingleXMLNodeMode();
    argument.provideXMLForLog(element);
    return element;
  }
  static bool changeValueOf(zyndata::Property& setting, std::size_t way) {
    auto* const choice = dynamic_cast<zyndata::AbstractNameChoiceProperty*>(&setting);
    auto* const text = dynamic_cast<zyndata::Value<std::string>*>(&setting);
    auto* const number = dynamic_cast<zyndata::Number*>(&setting);
    const bool isLarge = number && number->value > 1e6;  // where a little more is nothing
    if (text) text->setStoredValue(text->value + 'x');
    if (isLarge) number->setStoredValue(2 * number->value);
    if (!choice) return text || isLarge || changeValue(setting);
    std::uint64_t chosen;
    std::vector<std::string> names;
    choice->getChoices(chosen, names);
    return way < names.size() && choice->setValue(static_cast<unsigned>(way));
  }
  zynscript::XMLNode changeChart(zyndata::GraphProperty& chart, std::size_t way) const {
    zyndata::GraphCurve* const curve = chart.getSelectedCurve();
    if (!curve) return zynscript::XMLNode("");
    curve->clearPoints();
    for (const auto& [x, y] : curves()[way]) curve->createPoint().set(x, y);
    return elementOf("curve_modify_", zyncmd::CurveModifyCommandArgument(chart));
  }
  // A row more, a row less or another one selected, and another value in each cell of the first and of the last row.
  zynscript::XMLNode changeTable(zyndata::TableProperty& table, std::size_t way) const {
    const std::size_t rows = table.getNumberOfRows(), last = rows == 0 ? 0 : rows - 1;
    if (way < ofRows) {
      const char* const commands[] = {"table_create_row_", "table_delete_row_", "table_select_rows_"};
      if (way == 2 && kind_ != "attribute") return zynscript::XMLNode("");
      zynscript::XMLNode element(commands[way] + kind_);
      element.addAttribute("property_name", std::string(table.key.name));
      if (way > 0) element.addAttribute("row", static_cast<int>(last));
      if (way == 0) table.appendRow();
      if (way == 1 && rows > 0) table.deleteRow(last);
      return element;
    }
    const std::size_t columns = table.getRow(0)->size(), row = way - ofRows < columns ? 0 : last,
                      column = (way - ofRows) % columns;
    zyndata::Property& cell = *(*table.getRow(row))[column];
    if (!changeValueOf(cell, 0)) return zynscript::XMLNode("");
    return elementOf("table_modify_row_",
                     zynscript::NewTableValueCommandArgument(table, static_cast<int>(row), static_cast<int>(column)));
  }

  const std::string kind_;
};
