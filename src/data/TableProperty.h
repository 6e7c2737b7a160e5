// A setting whose value is a table: typed columns, rows of cells, a selection, and a record of which row the user
// added, changed or deleted. A data set holds it as a member and gives it its columns.
//
// The model fills it: `deleteAllRows`, `createRow` and `initValue` of the cells for each row, `setLoaded`. The table
// editor and commands change it: `appendRow`, `deleteRow`, or the cells and then `modifyRow`. The model takes these
// changes row by row with `applyRowChanges`, which writes the reverse into the previous data set's table.
#pragma once

#include <cstddef>
#include <deque>
#include <limits>
#include <memory>
#include <set>
#include <string_view>
#include <unordered_set>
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

enum class RowOperation : unsigned { none, added, deleted, modified };

struct RowChange {
  static constexpr std::size_t behindAll = std::numeric_limits<std::size_t>::max();  // however many rows there are

  std::shared_ptr<TableRow> row;  // a deleted one too; null where the change names none
  std::size_t index = 0;
  RowOperation operation{};
};
using RowChanges = std::deque<RowChange>;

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
  void deleteAllRows() { rows_.clear(); }
  void setLoaded();
  void resetState() override;

  TableRow* getRow(std::size_t index) const;  // null past the last row
  std::size_t getNumberOfRows() const { return rows_.size(); }
  bool isRowComplete(std::size_t index) const;  // whether every cell has a value

  // Edits. The last is the current change. A new row always stands last; its change names the position that was asked
  // for.
  virtual TableRow& addRow(std::size_t position);
  TableRow& appendRow() { return addRow(rows_.size()); }
  virtual void deleteRow(std::size_t index);
  virtual void modifyRow(std::size_t index);

  // Records for undo data. They queue up, and the last is the current change.
  void recordRowChange(std::size_t index, bool added);  // else modified; past the last row: deleted
  void recordRowAdded(std::size_t index) { record(index, RowOperation::added); }
  void recordRowDeleted(std::size_t index) { record(index, RowOperation::deleted); }
  void recordRowModified(std::size_t index) { record(index, RowOperation::modified); }
  void forgetRowChange(std::size_t index);

  // All changes since the table was loaded, in the order in which an object takes them. They stay: one edited table may
  // serve several objects.
  const RowChanges& getRowChanges() const { return edits_; }

  // False when the table has not been changed.
  bool getLastRowChange(RowChange& change) const;
  // Gives the current change and moves on to the next one recorded; `more` tells whether there is one.
  bool getNextRowChange(RowChange& change, bool& more);
  bool hasSeveralRowChanges() const { return changes_.size() > 1; }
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

  // Set by the constructor of a concrete table.
  bool tableOption_ = false, secondTableOption_ = false, thirdTableOption_ = false;
  std::vector<unsigned> columnWidths_;
  unsigned widthOfEachColumn_ = 0;  // where their number changes

  std::vector<TableColumnSpecification> columns_;
  std::vector<std::shared_ptr<TableRow>> rows_;  // the current change holds its row too

 private:
  struct RecordedChange {
    std::size_t index;
    RowOperation operation;
    bool operator==(const RecordedChange&) const = default;
  };
  void record(std::size_t index, RowOperation operation);
  void edit(RowChange change);

  friend class RowChangeWalk;
  std::shared_ptr<TableRow> copyOf(const TableRow& row) const;  // whose cells do not need the other data set
  void recordReverse(RowChange change);

  RowChange current_;
  std::deque<RecordedChange> changes_;
  RowChanges edits_;
  bool restores_ = false;  // undo data, whose edits run backwards
  std::set<int> selectedRows_;
  std::size_t maximumNumberOfRows_ = largestTable;
  bool incompleteRowsAllowed_ = false, rowsCountAsContent_ = true, mergeable_ = false, rowCountFixed_ = false;
  bool rowFlag_ = false, tableFlag_ = false;
};

// One object's way through the changes of an edited table. An object with fewer rows has nothing to change or delete
// past them, and one that has as many as it takes gets no new one. A new row comes with what was changed in it later
// on.
class RowChangeWalk {
 public:
  // `old` holds the rows that the object has now, and receives the reverse of every change that it takes.
  RowChangeWalk(TableProperty& edited, TableProperty& old);

  // The next change for this object: with the index that the row has there, and of a deleted row with its own values.
  bool next(RowChange& change);

 private:
  bool place(RowChange& change);

  TableProperty &edited_, &old_;
  std::size_t next_ = 0;
  std::vector<std::shared_ptr<TableRow>> rows_;          // of the object, by now
  std::unordered_set<const TableRow*> added_, passing_;  // added by the user, and those of them that were deleted again
};

// How a model object takes the changes of a table: before the first one `fillOld` fills the previous data set's table
// with the object's present rows; `apply` changes the object.
//
//   applyRowChanges(edited.links, old.links, [&] { fillLinks(old.links); }, [&](const RowChange& change) { ... });
template <class FillOld, class Apply>
void applyRowChanges(TableProperty& edited, TableProperty& old, FillOld fillOld, Apply apply) {
  if (edited.getRowChanges().empty()) return;
  fillOld();
  RowChangeWalk walk(edited, old);
  for (RowChange change; walk.next(change);) apply(change);
}

}  // namespace zyndata
