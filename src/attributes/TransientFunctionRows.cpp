/*
 * Carries the rows of functions between a transient and the controls of its sheet. load shows the
 * rows and the parameters of the selected one, and keep stores the earlier state where something
 * differs. take goes the other way: from a set that holds previous values it reads them back,
 * otherwise it works out what the user has edited. Rows are settled before parameters, because the
 * parameters belong to the row that is selected by then.
 */
#include "attributes/TransientFunctionRows.h"

#include <utility>

#include "attributes/SelectedRow.h"
#include "data/Exchange.h"

using zyndata::SubFunctionEntry;
using zyndata::SubFunctionParameter;
using zyndata::TransientAttributeDataSet;
using zyndata::TransientSubFuncTypeEnum;
using zyndata::TransientTimeProperties;

namespace zyndata {

bool operator==(const SubFunctionEntry& a, const SubFunctionEntry& b) {
  if (a.serial != b.serial || a.name != b.name || a.start != b.start || a.end != b.end) return false;
  // At least one function is null here, so the entries are equal only if both are.
  if (!a.function || !b.function) return a.function == b.function;
  SubFunctionAttributeRecord first, second;
  return a.function->toRecord(first) == b.function->toRecord(second);
}

}  // namespace zyndata

namespace {

constexpr auto lastParameter = static_cast<unsigned>(SubFunctionParameter::rise);

// Makes the functions what their rows say by now. A new one is linear. A range that is no number is not taken.
void followRows(std::vector<SubFunctionEntry>& entries, uint32_t rateUnit) {
  for (SubFunctionEntry& entry : entries) {
    SubFunctionAttributeRecord record;
    // The unit counts for a new function alone: toRecord puts an existing one's own values over
    // it.
    record.coefficientUnit = rateUnit;
    if (entry.function) {
      entry.function->toRecord(record);
    } else if (entry.name.empty()) {
      entry.name = "Sub-Function";
    }
    record.identity.setName(entry.name);
    record.start = static_cast<float>(entry.start);
    record.end = static_cast<float>(entry.end);
    // makeSubFunction may give nothing for a record. An existing function is then restored with
    // its old name and range, while a new row stays without one and is erased below.
    if (auto function = makeSubFunction(record)) {
      entry = entryOf(std::move(function));
    } else if (entry.function) {
      entry = entryOf(makeSubFunction(entry.function->toRecord(record)));
    }
  }
  std::erase_if(entries, [](const SubFunctionEntry& entry) { return !entry.function; });
}

// Another shape keeps the place, the identity, the range, the base line, the zero time and the units.
void takeParameters(const TransientTimeProperties& time, SubFunctionEntry& entry) {
  SubFunctionAttributeRecord record;
  entry.function->toRecord(record);
  // The shape comes first, because the rate unit and the parameters are set on the function that
  // is built from it. Coefficient, parameter and fall time begin at 0 for another shape. If no
  // function can be made of that, the old shape stays with its values.
  if (uint32_t kind = record.kind; take(time.subFunctionType, kind) && kind != record.kind) {
    SubFunctionAttributeRecord other = record;
    other.kind = kind;
    other.coefficient = other.parameter = other.fallTime = 0;
    if (makeSubFunction(other)) record = other;
  }
  auto function = makeSubFunction(record);
  if (uint32_t unit = 0; take(time.reciprocalOfTimeUnit, unit) && function->hasRate()) function->setRateUnit(unit);
  for (unsigned i = 0; i <= lastParameter; ++i) {
    const auto parameter = static_cast<SubFunctionParameter>(i);
    if (float value = 0; take(time[parameter], value)) function->setParameter(parameter, value);
  }
  entry = entryOf(std::move(function));
}

// What a user has changed: the rows, which of them is selected, and the parameters of that one. A new row is selected.
void takeEdits(const TransientTimeProperties& time, TransientFunctionRows& field, uint32_t rateUnit) {
  const auto& table = time.subFunctionTable;
  std::vector<SubFunctionEntry>& entries = field.entries;
  int row = table.getFirstSelectedRow();
  if (table.isModified() && table.getRowChanges().empty()) {  // the sheet of another transient hands over what it has
    ZYNSerial selected;
    for (std::size_t i = 0; i < table.getFilled().size(); ++i) {
      const SubFunctionEntry& piece = table.getFilled()[i];
      if (!piece.function) continue;
      const bool isOwn = std::ranges::find(entries, piece.serial, &SubFunctionEntry::serial) != entries.end();
      // A function that is already here by its serial is not added twice; others go to the end as
      // copies. The selection takes the serial from the new entry, since that is the one the copy
      // goes by.
      if (!isOwn) entries.push_back(entryOf(piece.function->copy()));
      if (table.isRowSelected(static_cast<int>(i))) selected = isOwn ? piece.serial : entries.back().serial;
    }
    field.selected = selected;
    row = static_cast<int>(field.selectedRow());
  } else if (takeRowEdits(table, field, row)) {
    for (std::size_t i = 0; i < entries.size(); ++i) {
      // An entry without a function is a new row, and the last of them becomes the selected one.
      // This has to be found out before followRows, which gives functions to the new rows or
      // erases them.
      if (!entries[i].function) row = static_cast<int>(i);
    }
    followRows(entries, rateUnit);
  }
  // followRows may have erased entries, so the row can lie behind the end by now. Nothing is
  // selected then, and the serial is empty.
  const bool isSelected = row >= 0 && static_cast<std::size_t>(row) < entries.size();
  if (isSelected) takeParameters(time, entries[static_cast<std::size_t>(row)]);
  field.selected = isSelected ? entries[static_cast<std::size_t>(row)].serial : ZYNSerial();
}

}  // namespace

SubFunctionEntry entryOf(std::unique_ptr<PRJTransientSubFunction> function) {
  // The function must not be null. It is moved only after the braces, because the serial is read
  // last in them and would otherwise be asked of an empty pointer.
  SubFunctionEntry entry{function->getName(), function->getTStart(), function->getTEnd(), nullptr,
                         function->getSerial()};
  entry.function = std::move(function);
  return entry;
}

void load(TransientAttributeDataSet& set, const TransientFunctionRows& field) {
  TransientTimeProperties& time = set.time;
  const std::ptrdiff_t row = field.selectedRow();
  const PRJTransientSubFunction* const selected =
      row < 0 ? nullptr : field.entries[static_cast<std::size_t>(row)].function.get();
  time.subFunctionTable.fill(field.entries);
  time.subFunctionTable.selectRow(static_cast<int>(row));
  load(time.subFunctionType, selected ? selected->getKind() : TransientSubFuncTypeEnum::none);
  time.reciprocalOfTimeUnit.initValue(selected ? selected->getRateUnit() : 0);
  for (unsigned i = 0; i <= lastParameter; ++i) {
    const auto parameter = static_cast<SubFunctionParameter>(i);
    time[parameter].initValue(selected ? selected->getParameter(parameter).value_or(0) : 0);
  }
}

void keep(TransientAttributeDataSet& set, const TransientFunctionRows& before, const TransientFunctionRows& now) {
  keep(set.time.subFunctionTable, before.entries, now.entries);
  if (before.selected != now.selected) set.time.selectedFunction.setStoredValue(before.selected);
}

bool take(const TransientAttributeDataSet& set, TransientFunctionRows& field) {
  if (set.holdsPrevious) {
    // The rows are taken in a statement of their own, so that || cannot skip them when the
    // selection has changed as well.
    const bool hasRows = take(set.time.subFunctionTable.changedRows, field.entries);
    return take(set.time.selectedFunction, field.selected) || hasRows;
  }
  const TransientFunctionRows before = field;
  const zyndata::AttributeResolver* const project = set.getAttributeResolver();
  takeEdits(set.time, field, project ? project->getUnitSettings()[zyndata::ReciprocalOfTimeUnit::category] : 0);
  // The comparison decides and not the edits, since takeParameters builds the selected function
  // anew even where its values stay the same.
  return !(field == before);
}
