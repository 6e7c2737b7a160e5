/*
 * Keeps a die's named rectangular sources as table rows and converts them to and from model
 * records. Loading goes through setSources, and edits come back through getChangedSources, which
 * answers only once the table's state is changed. A CSV import reaches replaceRows through the
 * base class, after the file's rows have been checked. Every path relies on one column order: the
 * name, four coordinates, then the power. Problem flags are kept beside the rows and are filled by
 * the data set on request.
 */
#include "datasets/DieDiscreteSourceProperty.h"

#include <unordered_set>

#include "base/CutText.h"
#include "data/DataSet.h"
#include "data/StringProperty.h"
#include "files/NumberText.h"

namespace zyndata {
namespace {

using Source = DieDiscreteSourceRecord;

// The order is that of the number columns: entry i belongs to column firstNumber + i, so entry 4,
// the power, is column 5. Moving an entry without its column would swap values between fields.
constexpr double Source::*numbers[] = {&Source::xStart, &Source::xEnd, &Source::yStart, &Source::yEnd, &Source::power};
// These positions must agree with the order in which the constructor adds its columns.
constexpr std::size_t name = 0, firstNumber = 1, power = 5, columnCount = 6;

StringProperty& nameIn(const TableRow& row) { return static_cast<StringProperty&>(*row[name]); }

// Needs a row that already has its six cells. The pattern takes 1 to 32 characters of any kind,
// line breaks included, and 32 is also the longest name a record holds.
void setUpNewCells(TableRow& row) {
  nameIn(row).setPattern(R"([\w\W]{1,32})");
  for (std::size_t column = firstNumber; column < columnCount; ++column) {
    auto& number = static_cast<Number&>(*row[column]);
    number.setValue(0);
    number.limits.setMinimum(0, LimitKind::inclusive);
  }
}

}  // namespace

DieDiscreteSourceProperty::DieDiscreteSourceProperty(DataSet& owner, unsigned id, std::string_view name,
                                                     UnitEnum& powerUnit, UnitEnum& lengthUnit)
    : DieSourceTable(owner, id, name),
      changedRows(owner, id + changedRowsOffset, "changedRows"),
      powerUnit_(powerUnit),
      lengthUnit_(lengthUnit) {
  tableOption_ = true;
  columnWidths_ = {220, 100, 100, 100, 100, 100, 30, 30};
  // The order of these calls fixes the column numbers that the constants at the top stand for. The
  // four coordinates share one length unit, and the power has its own.
  addColumn({"sourceName", ValueType::text});
  for (std::string_view coordinate : {"xStart", "xEnd", "yStart", "yEnd"}) addColumn({coordinate, lengthUnit});
  addColumn({"power", powerUnit});
}

// Replaces the whole table, so no earlier row or edit survives a load.
void DieDiscreteSourceProperty::setSources(const std::vector<Source>& sources) {
  deleteAllRows();
  rows_.reserve(sources.size());
  for (const Source& source : sources) {
    const TableRow& row = createRow();
    nameIn(row).initValue(source.name);
    for (std::size_t i = 0; i < std::size(numbers); ++i) {
      Number& number = numberIn(row, firstNumber + i);
      number.initValue(source.*numbers[i]);
      number.limits.setMinimum(0, LimitKind::inclusive);
    }
  }
  // One 0 for each new row, since flags from before would belong to rows that are gone.
  problemFlags_.assign(sources.size(), 0);
  setLoaded();
}

// On false the caller's list is left as it was. On true it holds one record for each row, in row
// order.
bool DieDiscreteSourceProperty::getChangedSources(std::vector<Source>& sources) const {
  if (state != ValueState::changed) return false;
  fillSourceRecords(sources);
  for (std::size_t i = 0; i < sources.size(); ++i) {
    // The full text is in the cell alone, because the record was already cut. A name of 40
    // characters gives a record of 32 and a message, while one of exactly 32 gives no message.
    const bool isCut = nameIn(*rows_[i]).value.size() > Source::longestName;
    if (isCut) tellThatTextWasCut("the name of a source", Source::longestName, sources[i].name);
  }
  return true;
}

// Works whatever the state of the table and cuts long names without a word; getChangedSources adds
// the check and the message.
void DieDiscreteSourceProperty::fillSourceRecords(std::vector<Source>& sources) const {
  sources.clear();
  sources.reserve(rows_.size());
  for (const auto& row : rows_) {
    Source& source = sources.emplace_back();
    source.name = nameIn(*row).value.substr(0, Source::longestName);
    for (std::size_t i = 0; i < std::size(numbers); ++i) source.*numbers[i] = numberIn(*row, firstNumber + i).value;
  }
}

// Takes columns 1 to 4 and stops before the power, because the array has just four places.
std::vector<std::array<double, 4>> DieDiscreteSourceProperty::getSourceRectangles() const {
  std::vector<std::array<double, 4>> rectangles;
  rectangles.reserve(rows_.size());
  for (const auto& row : rows_) {
    auto& rectangle = rectangles.emplace_back();
    for (std::size_t i = 0; i < rectangle.size(); ++i) rectangle[i] = numberIn(*row, firstNumber + i).value;
  }
  return rectangles;
}

void DieDiscreteSourceProperty::scalePower(double factor) {
  for (const auto& row : rows_) numberIn(*row, power).setStoredValue(numberIn(*row, power).value * factor);
}

// The base class makes the row and its cells first, since the initialization writes into them. An
// import calls the base version instead, to avoid the naming and selecting done here for each row.
TableRow& DieDiscreteSourceProperty::addRow(std::size_t position) {
  TableRow& row = DieSourceTable::addRow(position);
  initializeNewRow(row);
  selectRow(static_cast<int>(getCurrentChangeIndex()));
  return row;
}

void DieDiscreteSourceProperty::initializeNewRow(TableRow& row) const {
  setUpNewCells(row);
  nameIn(row).setValue(makeDefaultSourceName());
}

// Tries numbers upwards from the row count. With three rows it tries DiscreteSource3 first, then
// DiscreteSource4 if that is taken. The loop ends because n rows hold at most n different names,
// so n + 1 tries are enough.
std::string DieDiscreteSourceProperty::makeDefaultSourceName() const {
  // The views point into the cells' own text, so the rows must not change while this set is in
  // use.
  std::unordered_set<std::string_view> taken;
  for (const auto& row : rows_) taken.insert(nameIn(*row).value);
  for (std::size_t number = rows_.size();; ++number) {
    std::string free = "DiscreteSource" + std::to_string(number);
    if (!taken.contains(free)) return free;
  }
}

bool DieDiscreteSourceProperty::collectSourceProblems() {
  problemFlags_.clear();
  return owner_.collectProblemIds(problemFlags_);
}

// Each line has six fields by now, because the base class compares it with the number of columns
// before calling this. That is what makes the indexing below valid.
void DieDiscreteSourceProperty::replaceRows(const CsvRows& rows) {
  deleteAllRows();
  rows_.reserve(rows.size());
  for (const auto& fields : rows) {
    TableRow& row = DieSourceTable::addRow(rows_.size());  // without a name of its own: finding one looks at all rows
    setUpNewCells(row);
    nameIn(row).setValue(fields[name]);
    for (std::size_t column = firstNumber; column < columnCount; ++column) {
      numberIn(row, column).setValue(doubleFromText(fields[column]));
    }
  }
  // Selects the last imported row: index 2 after three lines. A file without lines passes the
  // column check too, and then the index is -1.
  selectRow(static_cast<int>(rows_.size()) - 1);
  // Comes after the loop because the flags are one a row and must describe the new rows.
  collectSourceProblems();
}

void load(DieDiscreteSourceProperty& setting, const std::vector<Source>& sources) { setting.setSources(sources); }

// Records the difference for undo alone; the rows of the table are not touched.
void keep(DieDiscreteSourceProperty& setting, const std::vector<Source>& before, const std::vector<Source>& now) {
  keep(setting.changedRows, before, now);
}

// An undo change goes first, and the table's own edits are asked for only if there is none.
bool take(const DieDiscreteSourceProperty& setting, std::vector<Source>& sources) {
  return take(setting.changedRows, sources) || setting.getChangedSources(sources);
}

}  // namespace zyndata
