// A setting whose value is a table: typed columns, rows of cells, a selection, and a record of which row the user
// added, changed or deleted. A data set holds it as a member and gives it its columns.
//
// The model fills it: `deleteAllRows`, `createRow` and `initValue` of the cells for each row, `setLoaded`. The table
// editor and commands change it: `appendRow`, `deleteRow`, or the cells and then `modifyRow`. `data/RowTable.h` does
// both for an object that lists its rows as plain values.
#pragma once

#include <algorithm>
#include <cstddef>
#include <deque>
#include <limits>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "data/Property.h"
#include "data/TableColumnSpecification.h"

namespace zyndata {

// A cell belongs to its row, or to an object that the row only shows: Cell(&patch.name, false).
struct CellOwner {
  bool mine;
  CellOwner(bool mine = true) : mine(mine) {}
  template <class P>
  CellOwner(std::default_delete<P>) : mine(true) {}
  void operator()(Property* cell) const {
    if (mine) delete cell;
  }
};
using Cell = std::unique_ptr<Property, CellOwner>;
using TableRow = std::vector<Cell>;  // in column order

// A cell as the kind of setting that its column makes: cellOf<Number>(row, 2).
template <class Setting>
Setting& cellOf(const TableRow& row, std::size_t column) {
  return dynamic_cast<Setting&>(*row.at(column));
}

// Gives the field what the cell of a setting's own value holds, if anything.
template <class Setting, class Field>
void readCell(const TableRow& row, std::size_t column, Field& field) {
  const auto& cell = cellOf<Setting>(row, column);
  if (cell.hasValue()) field = static_cast<Field>(cell.value);
}

enum class RowOperation : unsigned { none, added, deleted, modified };

struct RowChange {
  static constexpr std::size_t behindAll = std::numeric_limits<std::size_t>::max();  // however many rows there are

  std::shared_ptr<TableRow> row;  // a deleted one too; null where the change names none
  std::size_t index = 0;
  RowOperation operation{};
  bool isQueued = false;  // for `getNextRowChange`
};
using RowChanges = std::deque<RowChange>;

// A row of an object after the edits: one that it had, a new one, or one that the user has entered anew.
struct EditedRow {
  static constexpr std::size_t none = std::numeric_limits<std::size_t>::max();

  std::size_t former;               // its place among the object's rows; none: it is new
  const TableRow* cells = nullptr;  // null: it stays as it was
};

class TableProperty : public Property {
 public:
  static constexpr std::size_t largestTable = 100'000;  // rows, unless the table sets another number; and columns

  TableProperty(unsigned id, std::string_view name) : Property(id, name, ValueType::table) {}
  TableProperty(DataSet& owner, unsigned id, std::string_view name);
  TableProperty(const TableProperty&) = delete;
  TableProperty& operator=(const TableProperty&) = delete;

  // Rows that exist already get no cell for a new column.
  void addColumn(TableColumnSpecification column) { columns_.push_back(column); }
  void replaceColumn(std::size_t index, TableColumnSpecification column);
  const std::vector<TableColumnSpecification>& getColumns() const { return columns_; }
  void deleteAllColumns() { columns_.clear(); }

  // Without a record, as the model fills the table.
  TableRow& createRow() { return createRowAt(rows_.size()); }
  TableRow& createRowAt(std::size_t index);
  TableRow& insertRowAt(std::shared_ptr<TableRow> row, std::size_t index);
  void removeRow(std::size_t index);
  void deleteAllRows() { rows_.clear(), numbers_.clear(), hasBlankRow_ = false; }
  // A table without rows may show one, which is the sheet's alone: filling it in adds the first.
  TableRow& createBlankRow() { return hasBlankRow_ = true, createRow(); }
  bool isBlank(std::size_t index) const { return hasBlankRow_ && index == 0; }
  void setLoaded();
  void resetState() override;

  TableRow* getRow(std::size_t index) const;  // null past the last row
  std::size_t getNumberOfRows() const { return rows_.size(); }
  bool isRowComplete(std::size_t index) const;  // whether every cell has a value
  // What a row stands for, where that stays the same whatever its cells say; empty in all other tables. To be asked
  // before anybody changes the rows.
  virtual std::string getRowKey(std::size_t /*index*/) const { return {}; }
  // Whether both hold the same row there and nobody has looked at its cells. False says nothing.
  virtual bool sharesUnseenRow(std::size_t /*index*/, const TableProperty& /*other*/) const { return false; }

  // Edits. The last is the current change. A new row always stands last; its change names the position that was asked
  // for.
  virtual TableRow& addRow(std::size_t position);
  TableRow& appendRow() { return addRow(rows_.size()); }
  virtual void deleteRow(std::size_t index);
  virtual void modifyRow(std::size_t index);

  // Records without an edit. They queue up, and the last is the current change.
  void recordRowChange(std::size_t index, bool added);  // else modified; past the last row: deleted
  void recordRowAdded(std::size_t index) { record(index, RowOperation::added); }
  void recordRowDeleted(std::size_t index) { record(index, RowOperation::deleted); }
  void recordRowModified(std::size_t index) { record(index, RowOperation::modified); }
  void forgetRowChange(std::size_t index);

  // All changes since the table was loaded, in the order in which an object takes them.
  const RowChanges& getRowChanges() const { return changes_; }
  // What they make of an object's rows, in their new order. One with fewer rows than the table has nothing to change or
  // delete past them.
  std::vector<EditedRow> arrangeRows(std::size_t count) const;

  // False when the table has not been changed.
  bool getLastRowChange(RowChange& change) const;
  // Gives the current change and moves on to the next one recorded; `more` tells whether there is one.
  bool getNextRowChange(RowChange& change, bool& more);
  bool hasSeveralRowChanges() const { return std::ranges::count(changes_, true, &RowChange::isQueued) > 1; }
  const TableRow* getCurrentChangeRow() const { return current_.row.get(); }
  std::size_t getCurrentChangeIndex() const { return current_.index; }

  // What the editor may offer.
  bool canAppendRow() const;
  bool canAddRow(bool force) const;
  bool canInsertRow() const { return canAddRow(false); }
  bool isAvailable() const { return hasValue() && valid && visibility != Visibility::hidden; }
  bool hasContent() const;
  bool isEffectivelyEmpty() const;

  // The selection does not follow rows that are added or deleted.
  virtual void setSelectedRows(const std::set<int>& rows) { selectedRows_ = rows; }
  const std::set<int>& getSelectedRows() const { return selectedRows_; }
  void selectRow(int index);  // that one alone; -1: none
  int getFirstSelectedRow() const { return selectedRows_.empty() ? -1 : *selectedRows_.begin(); }
  bool isRowSelected(int index) const { return selectedRows_.contains(index); }

  // Of several selected objects: a table that does not allow merging is not offered for them; one that does is mixed
  // where the numbers of rows differ, and else merged cell by cell.
  bool merge(const Property& other) override;
  bool valueEquals(const Property& other) const override;  // as many rows
  void mergeCells(const TableProperty& other);

  // How the table behaves, as its data set settles it.
  void setMaximumNumberOfRows(std::size_t count) { maximumNumberOfRows_ = count; }
  std::size_t getMaximumNumberOfRows() const { return maximumNumberOfRows_; }
  void setIncompleteRowsAllowed(bool allowed) { incompleteRowsAllowed_ = allowed; }
  void setRowsCountAsContent(bool count) { rowsCountAsContent_ = count; }
  bool rowsCountAsContent() const { return rowsCountAsContent_; }
  void setMergeable(bool mergeable) { mergeable_ = mergeable; }
  bool isMergeable() const { return mergeable_; }
  void setRowCountFixed(bool fixed) { rowCountFixed_ = fixed; }
  bool isRowCountFixed() const { return rowCountFixed_; }

  // Hints for the host's table editor.
  void setRowFlag(bool on) { rowFlag_ = on; }
  bool isRowFlagClear() const { return !rowFlag_; }
  void setTableFlag(bool on) { tableFlag_ = on; }
  bool getTableFlag() const { return tableFlag_; }
  bool getTableOption() const { return tableOption_; }
  bool getSecondTableOption() const { return secondTableOption_; }
  bool getThirdTableOption() const { return thirdTableOption_; }
  bool getColumnWidths(std::vector<unsigned>& widths) const;  // in pixels; false: left to the editor

 protected:
  virtual void createRowCells(TableRow& row) const;  // one for each column that has cells

  // Gives a table without rows so many, whose cells are made when somebody looks at them. `showNumbered` fills these.
  void expectRows(std::size_t count);
  virtual void showNumbered(const TableRow& /*cells*/, std::size_t /*number*/) const {}
  static constexpr std::size_t seen = std::numeric_limits<std::size_t>::max();
  // The number of an expected row, from 0, while nobody has looked at it.
  std::size_t getUnseenNumber(std::size_t index) const {
    return index < rows_.size() && !rows_[index] ? numbers_[index] : seen;
  }

  // Set by the constructor of a concrete table.
  bool tableOption_ = false, secondTableOption_ = false, thirdTableOption_ = false;
  std::vector<unsigned> columnWidths_;
  unsigned widthOfEachColumn_ = 0;  // where their number changes

  std::vector<TableColumnSpecification> columns_;
  // The current change holds its row too. Null: expected, and `getRow` makes it.
  mutable std::vector<std::shared_ptr<TableRow>> rows_;

 private:
  const std::shared_ptr<TableRow>& look(std::size_t index) const;
  void record(std::size_t index, RowOperation operation);
  void add(RowChange change);
  RowChanges::iterator findQueued(std::size_t index);

  std::vector<std::size_t> numbers_;  // of all rows, if any was expected
  RowChange current_;
  RowChanges changes_;
  std::set<int> selectedRows_;
  std::size_t maximumNumberOfRows_ = largestTable;
  bool incompleteRowsAllowed_ = false, rowsCountAsContent_ = true, mergeable_ = false, rowCountFixed_ = false;
  bool rowFlag_ = false, tableFlag_ = false, hasBlankRow_ = false;
};

}  // namespace zyndata
