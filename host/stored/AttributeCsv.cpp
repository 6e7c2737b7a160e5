#include "AttributeCsv.h"

#include <utility>

#include "attributes/AttributeTypes.h"
#include "data/GraphProperty.h"
#include "data/TableProperty.h"
#include "datasets/AttributeDataSet.h"
#include "files/OSFile.h"
#include "zynscript/Command.h"
#include "zynscript/XMLNode.h"

namespace {

using Fields = std::vector<std::string>;

class Csv {
 public:
  void addLine(const Fields& fields) {
    for (std::size_t i = 0; i < fields.size(); ++i) text_.append(i == 0 ? "" : ",").append(quoted(fields[i]));
    text_ += '\n';
  }
  const std::string& getText() const { return text_; }

 private:
  static std::string quoted(const std::string& field) {
    if (field.find_first_of(",\"\r\n") == field.npos) return field;
    std::string whole = "\"";
    for (const char character : field) whole.append(character == '"' ? 2 : 1, character);
    return whole + '"';
  }

  std::string text_;
};

std::string headed(std::string_view name, const std::string& unit) {
  return std::string(name) + (unit.empty() ? "" : " (" + unit + ')');
}

std::string headOf(const zyndata::GraphAxis* axis) {
  std::string unit;
  if (axis && axis->getUnit()) axis->getUnit()->getValueString(unit);
  return axis ? headed(axis->getName(), unit) : "";
}

void addTable(Csv& csv, const zyndata::TableProperty& table) {
  Fields names;
  for (const auto& column : table.getColumns()) names.push_back(headed(column.getName(), column.getUnitName()));
  csv.addLine(names);
  for (std::size_t row = 0; row < table.getNumberOfRows(); ++row) {
    Fields fields;
    for (const zyndata::Cell& cell : *table.getRow(row)) cell->getValueString(fields.emplace_back());
    csv.addLine(fields);
  }
}

// Curves hold single precision: its digits are enough, and more would show what rounding has left.
std::string textOf(double coordinate) { return zynscript::textOf(static_cast<float>(coordinate)); }

void addCurves(Csv& csv, const zyndata::GraphProperty& chart) {
  for (const auto& curve : chart.getCurves()) {
    if (curve->getPointCount() == 0) continue;
    csv.addLine({headOf(chart.getXAxis()), headOf(chart.getYAxis())});
    for (const auto& point : curve->getPoints()) {
      csv.addLine({textOf(point->getDisplayedX()), textOf(point->getDisplayedY())});
    }
  }
}

// Of what the sheet shows.
std::string tablesOf(zyndata::DataSet& set) {
  zyndata::PropertySheet sheet;
  set.fillPropertySheet(sheet);
  std::vector<zyndata::LogicalGroup*> groups;
  sheet.getGroups(groups);
  std::vector<zyndata::Property*> settings;
  for (const auto* const group : groups) group->collectMembers(settings);
  Csv csv;
  std::string_view last;  // chart: a second one with its name only repeats it
  for (const zyndata::Property* const setting : settings) {
    if (!setting->valid || setting->visibility == zyndata::Visibility::hidden) continue;
    if (const auto* const table = dynamic_cast<const zyndata::TableProperty*>(setting)) addTable(csv, *table);
    const auto* const chart = dynamic_cast<const zyndata::GraphProperty*>(setting);
    if (chart && std::exchange(last, chart->key.name) != chart->key.name) addCurves(csv, *chart);
  }
  return csv.getText();
}

}  // namespace

bool exportAttribute(PRJProperty& attribute, zyndata::AttributeResolver& resolver, const std::string& path) {
  if (attribute.getTypeCode() == AttributeType::control) return attribute.exportTable(path);
  const auto set = findAttributeClass(attribute.getTypeCode())->makeDataSet(&resolver);
  attribute.fillDataSet(*set);
  const std::string text = tablesOf(*set);
  if (text.empty()) {
    zynscript::note('"' + std::string(attribute.getName()) + "\" has neither a table nor a curve");
    return false;
  }
  OSFile file(path);
  const bool isWritten = (!file.exists() || file.isRegularFile()) && file.open(FileMode::write, true) &&
                         file.putString(text) && file.close();
  if (!isWritten) zynscript::note('"' + zynscript::shownPath(path) + "\" cannot be written");
  return isWritten;
}
