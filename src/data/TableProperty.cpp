#include "data/TableProperty.h"

#include <algorithm>
#include <utility>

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

void TableProperty::setLoaded() {
  state = ValueState::loaded;
  edits_.clear();
  restores_ = false;
}

void TableProperty::resetState() {
  Property::resetState();
  edits_.clear();
}

void TableProperty::edit(RowChange change) {
  const auto isSame = [&](const RowChange& last) {
    return last.row == change.row && last.index == change.index && last.operation == change.operation;
  };
  if (edits_.empty() || !isSame(edits_.back())) edits_.push_back(std::move(change));
}

TableRow& TableProperty::addRow(std::size_t position) {
  const bool isLast = position >= rows_.size();
  const std::size_t index = std::min(position, rows_.size());
  TableRow& row = createRow();
  state = ValueState::changed;
  current_ = {rows_.back(), index, RowOperation::added};
  edit({rows_.back(), isLast ? RowChange::behindAll : index, RowOperation::added});
  return row;
}

void TableProperty::deleteRow(std::size_t index) {
  if (index >= rows_.size()) return;
  state = ValueState::changed;
  current_ = {rows_[index], index, RowOperation::deleted};
  edit(current_);
  removeRow(index);
}

void TableProperty::modifyRow(std::size_t index) {
  state = ValueState::changed;
  if (index < rows_.size()) current_.row = rows_[index];
  current_.index = index;
  current_.operation = RowOperation::modified;
  if (index < rows_.size()) edit(current_);
}

void TableProperty::record(std::size_t index, RowOperation operation) {
  if (index >= rows_.size()) return;
  state = ValueState::changed;
  // A change that is recorded again counts once, or undo and redo would apply it twice.
  const RecordedChange change{index, operation};
  const bool known = !changes_.empty() && changes_.back() == change && current_.row == rows_[index];
  current_ = {rows_[index], index, operation};
  if (!known) changes_.push_back(change);
  edit(current_);
}

void TableProperty::recordRowChange(std::size_t index, bool added) {
  if (index < rows_.size()) {
    record(index, added ? RowOperation::added : RowOperation::modified);
  } else {
    state = ValueState::changed;
    current_.index = index;
    current_.operation = RowOperation::deleted;
    edit({nullptr, index, RowOperation::deleted});
  }
}

namespace {

template <class Changes>
void eraseFirst(Changes& changes, std::size_t index) {
  const auto first = std::ranges::find(changes, index, &Changes::value_type::index);
  if (first != changes.end()) changes.erase(first);
}

}  // namespace

void TableProperty::forgetRowChange(std::size_t index) {
  eraseFirst(changes_, index);
  eraseFirst(edits_, index);
}

bool TableProperty::getLastRowChange(RowChange& change) const {
  if (state != ValueState::changed) return false;
  change = current_;
  return true;
}

bool TableProperty::getNextRowChange(RowChange& change, bool& more) {
  more = false;
  if (!getLastRowChange(change)) return false;
  eraseFirst(changes_, current_.index);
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

std::shared_ptr<TableRow> TableProperty::copyOf(const TableRow& row) const {
  auto copy = std::make_shared<TableRow>();
  createRowCells(*copy);
  for (std::size_t column = 0; column < std::min(row.size(), copy->size()); ++column) {
    (*copy)[column]->copyValue(*row[column]);
  }
  return copy;
}

void TableProperty::recordReverse(RowChange change) {
  state = ValueState::changed;
  restores_ = true;
  current_ = change;
  edits_.push_front(std::move(change));
}

RowChangeWalk::RowChangeWalk(TableProperty& edited, TableProperty& old) : edited_(edited), old_(old), rows_(old.rows_) {
  if (edited.restores_) return;  // it goes back step by step
  for (const RowChange& change : edited.edits_) {
    if (change.operation == RowOperation::added) added_.insert(change.row.get());
    if (change.operation == RowOperation::deleted && added_.contains(change.row.get())) {
      passing_.insert(change.row.get());
    }
  }
}

bool RowChangeWalk::next(RowChange& change) {
  while (next_ < edited_.edits_.size()) {
    change = edited_.edits_[next_++];
    const bool isNew = added_.contains(change.row.get()), comesLater = change.operation != RowOperation::added;
    if (passing_.contains(change.row.get()) || (isNew && comesLater) || !place(change)) continue;
    edited_.selectRow(static_cast<int>(change.index));
    return true;
  }
  return false;
}

bool RowChangeWalk::place(RowChange& change) {
  const std::size_t count = rows_.size();
  if (change.operation == RowOperation::added) {
    if (!edited_.restores_ && count >= old_.getMaximumNumberOfRows()) return false;
    change.index = std::min(change.index, count);
    const auto row = rows_.insert(rows_.begin() + static_cast<std::ptrdiff_t>(change.index), old_.copyOf(*change.row));
    old_.recordReverse({*row, change.index, RowOperation::deleted});
    return true;
  }
  if (change.index >= count) return false;
  std::shared_ptr<TableRow>& present = rows_[change.index];
  if (change.operation == RowOperation::modified) {
    old_.recordReverse({std::exchange(present, old_.copyOf(*change.row)), change.index, RowOperation::modified});
  } else {
    change.row = present;
    old_.recordReverse({present, change.index, RowOperation::added});
    rows_.erase(rows_.begin() + static_cast<std::ptrdiff_t>(change.index));
  }
  return true;
}

}  // namespace zyndata
