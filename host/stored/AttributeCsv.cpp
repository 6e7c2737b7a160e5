/*
 * Turns the tables and curves that the sheet of an attribute shows into comma-separated text and
 * writes it to a file. exportAttribute remembers how the former file starts, lets writeTables do
 * the work and then compares the headings. writeTables has tablesOf collect the text from a filled
 * data set before it opens the file, so an attribute with nothing to show leaves the file alone;
 * attributes of the control type export themselves instead.
 */
#include "AttributeCsv.h"

#include <charconv>
#include <iterator>
#include <utility>

#include "StoredFile.h"
#include "attributes/AttributeTypes.h"
#include "data/GraphProperty.h"
#include "data/TableProperty.h"
#include "datasets/AttributeDataSet.h"
#include "files/OSFile.h"
#include "model/ShownInTurn.h"
#include "zynscript/Command.h"
#include "zynscript/XMLNode.h"

namespace {

using Fields = std::vector<std::string>;

// A line feed ends each line, so the text is empty only while no line was added. writeTables takes
// that as the sign that there is nothing to export.
class Csv {
 public:
  void addLine(const Fields& fields) {
    for (std::size_t i = 0; i < fields.size(); ++i) text_.append(i == 0 ? "" : ",").append(quoted(fields[i]));
    text_ += '\n';
  }
  const std::string& getText() const { return text_; }

 private:
  // A field with a comma, a quote or a line break goes between quotes, and quotes in it are
  // doubled: 2" pipe becomes "2"" pipe". Other fields stay as they are.
  static std::string quoted(const std::string& field) {
    if (field.find_first_of(",\"\r\n") == field.npos) return field;
    std::string whole = "\"";
    for (const char character : field) whole.append(character == '"' ? 2 : 1, character);
    return whole + '"';
  }

  std::string text_;
};

// Length with the unit m gives Length (m), and without a unit just Length.
std::string headed(std::string_view name, const std::string& unit) {
  return std::string(name) + (unit.empty() ? "" : " (" + unit + ')');
}

// A missing axis gives an empty heading, so the line keeps its two fields.
std::string headOf(const zyndata::GraphAxis* axis) {
  std::string unit;
  if (axis && axis->getUnit()) axis->getUnit()->getValueString(unit);
  return axis ? headed(axis->getName(), unit) : "";
}

// The shortest number that gives the held one when it is entered again. Attributes hold single precision, and more
// digits would show what rounding has left.
std::string textOf(const zyndata::Number& number) {
  const zyndata::UnitProxy* const proxy = number.limits.unit;
  const zyndata::UnitEnum* const unit = proxy ? &proxy->getUnit() : nullptr;
  double shown = number.value;
  if (unit) unit->fromSI(shown);
  constexpr int digitsOfFloat = 9;
  // Tries one to eight digits. The float next to 0.1 is done with one digit, as 0.1 leads back to
  // the same float; the float next to 1/3 needs eight, 0.33333334.
  for (int digits = 1; digits < digitsOfFloat; ++digits) {
    char text[32];
    const char* const end = std::to_chars(text, std::end(text), shown, std::chars_format::general, digits).ptr;
    double rounded = 0;
    std::from_chars(text, end, rounded);
    // Goes back to SI as an entry would, because the comparison has to be made with the held value
    // and not with the shown one.
    double held = rounded;
    if (unit) unit->toSI(held);
    if (static_cast<float>(held) == static_cast<float>(number.value)) return zynscript::textOf(rounded);
  }
  // Reached when eight digits are not enough, and for a value that is not a number, which equals
  // nothing.
  return zynscript::textOf(static_cast<float>(shown));
}

void addTable(Csv& csv, const zyndata::TableProperty& table) {
  Fields names;
  for (const auto& column : table.getColumns()) names.push_back(headed(column.getName(), column.getUnitName()));
  csv.addLine(names);
  for (std::size_t row = 0; row < table.getNumberOfRows(); ++row) {
    Fields fields;
    for (const zyndata::Cell& cell : *table.getRow(row)) {
      const auto* const number = dynamic_cast<const zyndata::Number*>(cell.get());
      std::string& field = fields.emplace_back();
      if (number)
        field = textOf(*number);
      else
        cell->getValueString(field);
    }
    csv.addLine(fields);
  }
}

// Curves stand below each other, each under a heading of its own, since their points need not
// share x values. Hidden and empty ones leave no heading behind.
void addCurves(Csv& csv, const zyndata::GraphProperty& chart) {
  for (const auto& curve : chart.getCurves()) {
    if (!curve->isShown() || curve->getPointCount() == 0) continue;
    csv.addLine({headOf(chart.getXAxis()), headOf(chart.getYAxis())});
    for (const auto& point : curve->getPoints()) {
      csv.addLine({textOf(*point->getXProperty()), textOf(*point->getYProperty())});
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
    // last changes with each chart, so a name is dropped only right after itself: charts A, A, B,
    // A give A, B, A.
    if (chart && std::exchange(last, chart->key.name) != chart->key.name) addCurves(csv, *chart);
  }
  return csv.getText();
}

bool writeTables(PRJProperty& attribute, zyndata::AttributeResolver& resolver, const std::string& path) {
  if (attribute.getTypeCode() == AttributeType::control) return attribute.exportTable(path);
  std::string text;
  // Does nothing once there is text, so with several states to show the first one that has a table
  // or curve is exported. The data set is made anew for each look, as the attribute shows
  // something else by then.
  const auto look = [&] {
    if (!text.empty()) return;
    const auto set = findAttributeClass(attribute.getTypeCode())->makeDataSet(&resolver);
    attribute.fillDataSet(*set);
    text = tablesOf(*set);
  };
  look();
  if (auto* const inTurn = dynamic_cast<ShownInTurn*>(&attribute)) inTurn->showEach(look);  // what is not on show now
  if (text.empty()) {
    zynscript::note('"' + std::string(attribute.getName()) + "\" has neither a table nor a curve");
    return false;
  }
  OSFile file(path);
  // What exists but is not a regular file, such as a directory, is not opened. close() counts as
  // well, because a write can fail as late as that.
  const bool isWritten = (!file.exists() || file.isRegularFile()) && file.open(FileMode::write, true) &&
                         file.putString(text) && file.close();
  if (!isWritten) zynscript::note('"' + zynscript::shownPath(path) + "\" cannot be written");
  return isWritten;
}

// Without a line feed the whole start is the heading.
std::string headingIn(const std::string& start) { return start.substr(0, start.find('\n')); }

}  // namespace

// What has the same heading is the table of an earlier run, and makes way without a word.
bool exportAttribute(PRJProperty& attribute, zyndata::AttributeResolver& resolver, const std::string& path) {
  // Has to be read before writeTables replaces the file. It is empty for a new file, and then
  // there is nothing to note.
  const std::string former = readStart(path);
  if (!writeTables(attribute, resolver, path)) return false;
  if (!former.empty() && headingIn(former) != headingIn(readStart(path))) noteReplacedOther(path);
  return true;
}
