/*
 * Keeps the rows of a table together with a log of what was done to them, from which an object can
 * be brought up to date. Filling the table logs nothing; edits and records mark it as changed, set
 * the current change and, for a row that exists, add to the log. `getNextRowChange` hands out the
 * queued entries one by one, while `arrangeRows` replays the whole log. Expected rows are null
 * until `look` makes their cells, so code here that needs cells goes through it.
 */
#include "data/TableProperty.h"

#include <algorithm>
#include <numeric>
#include <unordered_set>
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
  // `numbers_` is empty unless rows were expected; otherwise it has one entry per row and must
  // shift along with `rows_`. A row that is put in complete has no number to be filled from, hence
  // `seen`.
  if (!numbers_.empty()) numbers_.insert(numbers_.begin() + static_cast<std::ptrdiff_t>(position), seen);
  return **rows_.insert(rows_.begin() + static_cast<std::ptrdiff_t>(position), std::move(row));
}

void TableProperty::removeRow(std::size_t index) {
  if (index >= rows_.size()) return;
  rows_.erase(rows_.begin() + static_cast<std::ptrdiff_t>(index));
  if (!numbers_.empty()) numbers_.erase(numbers_.begin() + static_cast<std::ptrdiff_t>(index));
}

void TableProperty::expectRows(std::size_t count) {
  rows_.resize(count);
  numbers_.resize(count);
  // A number stays with its row when others go: with 3 expected rows, removing the first leaves 1
  // and 2, so the row now at place 0 is still filled as number 1.
  std::iota(numbers_.begin(), numbers_.end(), std::size_t{0});
}

const std::shared_ptr<TableRow>& TableProperty::look(std::size_t index) const {
  std::shared_ptr<TableRow>& row = rows_.at(index);
  if (!row) {
    auto cells = std::make_shared<TableRow>();
    createRowCells(*cells);
    showNumbered(*cells, numbers_[index]);
    // Stored only when filled. If `showNumbered` throws, the row stays null and the next look
    // makes it again.
    row = std::move(cells);
  }
  return row;
}

TableRow* TableProperty::getRow(std::size_t index) const { return index < rows_.size() ? look(index).get() : nullptr; }

// Throws for an index past the last row, so callers here first make sure that there is one. An
// unseen row gets its cells by this, and a row without cells counts as complete.
bool TableProperty::isRowComplete(std::size_t index) const {
  return std::ranges::all_of(*look(index), [](const Cell& cell) { return cell->hasValue(); });
}

void TableProperty::setLoaded() {
  state = ValueState::loaded;
  changes_.clear();
}

void TableProperty::resetState() {
  Property::resetState();
  changes_.clear();
}

void TableProperty::add(RowChange change) {
  const auto isSame = [&](const RowChange& last) {
    return last.row == change.row && last.index == change.index && last.operation == change.operation &&
           last.isQueued == change.isQueued;
  };
  // Only a repeat of the last entry is dropped: modifying rows 2, 2, 3, 2 logs 2, 3, 2.
  if (changes_.empty() || !isSame(changes_.back())) changes_.push_back(std::move(change));
}

TableRow& TableProperty::addRow(std::size_t position) {
  // Both values must be taken before `createRow` lengthens the table. With 3 rows, `addRow(1)`
  // logs index 1, but `addRow(3)` logs `behindAll`, which `arrangeRows` cuts down to the length of
  // the object's list. The current change says 3.
  const bool isLast = position >= rows_.size();
  const std::size_t index = std::min(position, rows_.size());
  TableRow& row = createRow();
  state = ValueState::changed;
  current_ = {rows_.back(), index, RowOperation::added};
  add({rows_.back(), isLast ? RowChange::behindAll : index, RowOperation::added});
  return row;
}

void TableProperty::deleteRow(std::size_t index) {
  if (index >= rows_.size()) return;
  if (isBlank(index)) {
    hasBlankRow_ = false;
    return removeRow(index);
  }
  state = ValueState::changed;
  // Must come before `removeRow`: an unseen row can still be made here, and the shared pointer
  // then keeps the deleted cells alive for whoever reads the change.
  current_ = {look(index), index, RowOperation::deleted};
  add(current_);
  removeRow(index);
}

void TableProperty::modifyRow(std::size_t index) {
  state = ValueState::changed;
  if (index < rows_.size()) current_.row = look(index);
  current_.index = index;
  // Has to be settled before `hasBlankRow_` is cleared below. The first entry into a blank row is
  // logged as added, the next one as modified.
  current_.operation = isBlank(index) ? RowOperation::added : RowOperation::modified;
  current_.isQueued = false;
  hasBlankRow_ = hasBlankRow_ && !isBlank(index);
  if (index < rows_.size()) add(current_);
}

void TableProperty::record(std::size_t index, RowOperation operation) {
  if (index >= rows_.size()) return;
  state = ValueState::changed;
  current_ = {look(index), index, operation, true};
  add(current_);
}

void TableProperty::recordRowChange(std::size_t index, bool added) {
  if (index < rows_.size()) {
    record(index, added ? RowOperation::added : RowOperation::modified);
  } else {
    state = ValueState::changed;
    current_.index = index;
    current_.operation = RowOperation::deleted;
    add({nullptr, index, RowOperation::deleted});
  }
}

RowChanges::iterator TableProperty::findQueued(std::size_t index) {
  return std::ranges::find_if(changes_,
                              [index](const RowChange& change) { return change.isQueued && change.index == index; });
}

void TableProperty::forgetRowChange(std::size_t index) {
  if (const auto first = findQueued(index); first != changes_.end()) changes_.erase(first);
}

bool TableProperty::getLastRowChange(RowChange& change) const {
  if (state != ValueState::changed) return false;
  change = current_;
  return true;
}

bool TableProperty::getNextRowChange(RowChange& change, bool& more) {
  more = false;
  if (!getLastRowChange(change)) return false;
  // The current change is the last one recorded, so it comes first and the rest follow from the
  // oldest. After records for rows 2, 5 and 7, the calls give 7, 2 and 5, with `more` false at 5;
  // a further call gives 5 again. Entries lose only their mark and stay in the log for
  // `arrangeRows`.
  if (const auto told = findQueued(current_.index); told != changes_.end()) told->isQueued = false;
  const auto next = std::ranges::find(changes_, true, &RowChange::isQueued);
  if (next == changes_.end()) return true;
  current_ = {next->index < rows_.size() ? look(next->index) : nullptr, next->index, next->operation};
  more = true;
  return true;
}

std::vector<EditedRow> TableProperty::arrangeRows(std::size_t count) const {
  std::vector<EditedRow> rows(count);
  for (std::size_t i = 0; i < count; ++i) rows[i].former = i;
  const auto isFormer = [](const EditedRow& row) { return row.former != EditedRow::none; };
  bool isMixed = false;  // a new row stands before a former one; in the table it stands last
  const auto findFormer = [&](std::size_t index) {
    // New rows stand last in the table, so a logged index counts former rows only. While none is
    // mixed in, that is also the place in the list. After `addRow(1)` on 3 rows the list is 0,
    // new, 1, 2, and index 2 has to find the last entry, at place 3.
    if (!isMixed) return index < rows.size() && isFormer(rows[index]) ? rows.begin() + index : rows.end();
    return std::ranges::find_if(rows, [&](const EditedRow& row) { return isFormer(row) && index-- == 0; });
  };
  std::unordered_set<const TableRow*> added;
  for (const RowChange& change : changes_) {
    const TableRow* const cells = change.row.get();
    if (change.operation == RowOperation::added) {
      if (!added.insert(cells).second) continue;
      const std::size_t place = std::min(change.index, rows.size());
      isMixed = isMixed || (place < rows.size() && isFormer(rows[place]));
      rows.insert(rows.begin() + place, {EditedRow::none, cells});
      continue;
    }
    const bool isNew = added.contains(cells), isDeleted = change.operation == RowOperation::deleted;
    // The entry of a new row already points to its cells and so shows later modifications.
    // Deleting it takes the entry out again, and nothing is left of either change.
    if (isNew && !isDeleted) continue;
    const auto row = isNew ? std::ranges::find(rows, cells, &EditedRow::cells) : findFormer(change.index);
    if (row == rows.end()) continue;
    if (isDeleted) {
      rows.erase(row);
    } else {
      row->cells = cells;
    }
  }
  return rows;
}

bool TableProperty::canAppendRow() const {
  if (rows_.size() >= maximumNumberOfRows_) return false;
  return incompleteRowsAllowed_ || rows_.empty() || isRowComplete(rows_.size() - 1);
}

bool TableProperty::canAddRow(bool force) const {
  // `force` outweighs even a fixed number of rows.
  if (force) return true;
  if (rowCountFixed_) return false;
  return !incompleteRowsAllowed_ || rows_.empty() || isRowComplete(0);
}

bool TableProperty::hasContent() const {
  if (forceChanged) return true;
  if (!rowsCountAsContent_ || rows_.empty()) return false;
  // Where incomplete rows are not allowed, a single unfinished row does not count as content.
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
  // The cast checks nothing, so `other` must be a table by now. `valueEquals` compares only the
  // numbers of rows; differences between cells are left to the cells' own `merge`.
  mergeCells(static_cast<const TableProperty&>(other));
  return true;
}

bool TableProperty::valueEquals(const Property& other) const {
  const auto* table = sameKind(*this, other);
  return table && table->rows_.size() == rows_.size();
}

void TableProperty::mergeCells(const TableProperty& other) {
  // Rows and cells that only one side has are left alone. Unseen rows are made in both tables.
  for (std::size_t row = 0; row < std::min(rows_.size(), other.rows_.size()); ++row) {
    const TableRow &own = *look(row), &theirs = *other.look(row);
    for (std::size_t column = 0; column < std::min(own.size(), theirs.size()); ++column) {
      own[column]->merge(*theirs[column]);
    }
  }
}

bool TableProperty::getColumnWidths(std::vector<unsigned>& widths) const {
  // One width for all columns takes precedence over the list: 60 with 5 columns gives five times
  // 60. If neither is set, `widths` stays untouched.
  if (widthOfEachColumn_ > 0) {
    widths.assign(columns_.size(), widthOfEachColumn_);
  } else if (columnWidths_.empty()) {
    return false;
  } else {
    widths = columnWidths_;
  }
  return true;
}

}  // namespace zyndata
