#include "data/TableProperty.h"

#include <algorithm>

#include "data/DataSet.h"

namespace zyndata {

TableProperty::TableProperty(DataSet& owner, unsigned id, std::string_view name) : TableProperty(id, name) {
  owner.addProperty(*this);
}

void TableProperty::replaceColumn(std::size_t index, TableColumnSpecification column) {
  if (index < columns_.size()) columns_[index] = column;
}

void TableProperty::createRowCells(TableRow& row) const {
  row.reserve(row.size() + columns_.size());
  for (const TableColumnSpecification& column : columns_) {
    if (Cell cell = column.createCell()) row.push_back(std::move(cell));
  }
}

TableRow& TableProperty::createRowAt(std::size_t index) {
  auto row = std::make_shared<TableRow>();
  createRowCells(*row);
  return insertRowAt(std::move(row), index);
}

TableRow& TableProperty::insertRowAt(std::shared_ptr<TableRow> row, std::size_t index) {
  const std::size_t position = std::min(index, rows_.size());
  return **rows_.insert(rows_.begin() + static_cast<std::ptrdiff_t>(position), std::move(row));
}

void TableProperty::removeRow(std::size_t index) {
  if (index < rows_.size()) rows_.erase(rows_.begin() + static_cast<std::ptrdiff_t>(index));
}

TableRow* TableProperty::getRow(std::size_t index) const { return index < rows_.size() ? rows_[index].get() : nullptr; }

bool TableProperty::isRowComplete(std::size_t index) const {
  return std::ranges::all_of(*rows_.at(index), [](const Cell& cell) { return cell->hasValue(); });
}

TableRow& TableProperty::addRow(std::size_t position) {
  const std::size_t index = std::min(position, rows_.size());
  TableRow& row = createRow();
  state = ValueState::changed;
  current_ = {rows_.back(), index, RowOperation::added};
  return row;
}

void TableProperty::deleteRow(std::size_t index) {
  if (index >= rows_.size()) return;
  state = ValueState::changed;
  current_ = {rows_[index], index, RowOperation::deleted};
  removeRow(index);
}

void TableProperty::modifyRow(std::size_t index) {
  state = ValueState::changed;
  if (index < rows_.size()) current_.row = rows_[index];
  current_.index = index;
  current_.operation = RowOperation::modified;
}

void TableProperty::record(std::size_t index, RowOperation operation) {
  if (index >= rows_.size()) return;
  state = ValueState::changed;
  // A change that is recorded again counts once, or undo and redo would apply it twice.
  const RecordedChange change{index, operation};
  const bool known = !changes_.empty() && changes_.back() == change && current_.row == rows_[index];
  current_ = {rows_[index], index, operation};
  if (!known) changes_.push_back(change);
}

void TableProperty::recordRowChange(std::size_t index, bool added) {
  if (index < rows_.size()) {
    record(index, added ? RowOperation::added : RowOperation::modified);
  } else {
    state = ValueState::changed;
    current_.index = index;
    current_.operation = RowOperation::deleted;
  }
}

void TableProperty::forgetRowChange(std::size_t index) {
  const auto recorded = std::ranges::find(changes_, index, &RecordedChange::index);
  if (recorded != changes_.end()) changes_.erase(recorded);
}

bool TableProperty::getLastRowChange(RowChange& change) const {
  if (state != ValueState::changed) return false;
  change = current_;
  return true;
}

bool TableProperty::getNextRowChange(RowChange& change, bool& more) {
  more = false;
  if (!getLastRowChange(change)) return false;
  forgetRowChange(current_.index);
  if (changes_.empty()) return true;
  const RecordedChange& next = changes_.front();
  current_ = {next.index < rows_.size() ? rows_[next.index] : nullptr, next.index, next.operation};
  more = true;
  return true;
}

bool TableProperty::canAppendRow() const {
  if (rows_.size() >= maximumNumberOfRows_) return false;
  return incompleteRowsAllowed_ || rows_.empty() || isRowComplete(rows_.size() - 1);
}

bool TableProperty::canAddRow(bool force) const {
  if (force) return true;
  if (rowCountFixed_) return false;
  return !incompleteRowsAllowed_ || rows_.empty() || isRowComplete(0);
}

bool TableProperty::hasContent() const {
  if (forceChanged) return true;
  if (!rowsCountAsContent_ || rows_.empty()) return false;
  return incompleteRowsAllowed_ || rows_.size() > 1 || isRowComplete(0);
}

bool TableProperty::isEffectivelyEmpty() const {
  if (rows_.empty()) return true;
  return !incompleteRowsAllowed_ && rows_.size() == 1 && !isRowComplete(0);
}

void TableProperty::selectRow(int index) { setSelectedRows(index == -1 ? std::set<int>() : std::set{index}); }

bool TableProperty::merge(const Property& other) {
  if (!mergeable_) {
    setValid(false);
    return false;
  }
  if (!Property::merge(other)) return false;
  mergeCells(static_cast<const TableProperty&>(other));
  return true;
}

bool TableProperty::valueEquals(const Property& other) const {
  const auto* table = dynamic_cast<const TableProperty*>(&other);
  return table && table->rows_.size() == rows_.size();
}

void TableProperty::mergeCells(const TableProperty& other) {
  for (std::size_t row = 0; row < std::min(rows_.size(), other.rows_.size()); ++row) {
    const TableRow& theirs = *other.rows_[row];
    for (std::size_t column = 0; column < std::min(rows_[row]->size(), theirs.size()); ++column) {
      (*rows_[row])[column]->merge(*theirs[column]);
    }
  }
}

bool TableProperty::getColumnWidths(std::vector<unsigned>& widths) const {
  if (widthOfEachColumn_ > 0) {
    widths.assign(columns_.size(), widthOfEachColumn_);
  } else if (columnWidths_.empty()) {
    return false;
  } else {
    widths = columnWidths_;
  }
  return true;
}

void recordReverse(TableProperty& old, const RowChange& change) {
  if (change.operation != RowOperation::added || !change.row) {
    old.recordRowChange(change.index, change.operation == RowOperation::deleted);
    return;
  }
  // Undo deletes the new row, so the old table holds a copy of it, whose cells do not need the edited data set.
  TableRow& row = old.createRowAt(change.index);
  for (std::size_t column = 0; column < std::min(row.size(), change.row->size()); ++column) {
    row[column]->copyValue(*(*change.row)[column]);
  }
  old.recordRowDeleted(std::min(change.index, old.getNumberOfRows() - 1));
}

}  // namespace zyndata
