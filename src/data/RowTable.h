// A table of an object's rows, which are plain values. The table says how a row stands in its cells:
//
//   class LinkTable : public RowTable<Link> {
//    public:
//     using RowTable::RowTable;  // and the columns
//     void show(const TableRow& cells, const Link& link) const override;
//     void read(const TableRow& cells, Link& link) const override;
//   };
//
// Nobody looks at most rows of a large table, so the cells of a row are made when somebody does. A row also holds what
// none of its cells shows, such as the parameters of a function, since edits and undo move rows as a whole.
//
// The object has it in its list of fields (`data/Exchange.h`), which fills the sheet, takes the edits and keeps the
// changed rows for undo:
//
//   x(set->linkTable, Access{[this] { return links_; }, [this](const std::vector<Link>& rows) { ... }}, Change::power);
#pragma once

#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

#include "data/RowDifference.h"
#include "data/TableProperty.h"

namespace zyndata {

template <class Row, class Table = TableProperty>
class RowTable : public Table {
 public:
  template <class... More>
  RowTable(DataSet& owner, unsigned id, More&&... more)
      : Table(owner, id, std::forward<More>(more)...), changedRows(owner, id + changedRowsOffset, "changedRows") {}

  // Fills a new row's cells, and reads what they hold: what has no value stays as it was.
  virtual void show(const TableRow& cells, const Row& row) const = 0;
  virtual void read(const TableRow& cells, Row& row) const = 0;
  virtual Row makeRow() const { return {}; }  // as a user adds one
  // Of a table without rows, where it has one.
  virtual void showBlank(const TableRow& cells) const { show(cells, makeRow()); }
  // Rows that the sheet leaves out stay where they are among the others.
  virtual bool isShown(const Row&) const { return true; }

  virtual void fill(const std::vector<Row>& rows) {
    this->deleteAllRows();
    filled_.clear();
    filled_.reserve(rows.size());
    std::ranges::copy_if(rows, std::back_inserter(filled_), [this](const Row& row) { return isShown(row); });
    this->expectRows(filled_.size());
    if (filled_.empty() && offersBlankRow_) showBlank(this->createBlankRow());
    this->setLoaded();
  }
  const std::vector<Row>& getFilled() const { return filled_; }  // the rows that it showed then
  // Gives the rows what the user has changed. False: nothing.
  bool takeEdits(std::vector<Row>& rows) const {
    if (!this->isModified() || this->getRowChanges().empty()) return false;
    std::vector<std::size_t> shown, others;
    for (std::size_t i = 0; i < rows.size(); ++i) (isShown(rows[i]) ? shown : others).push_back(i);
    std::vector<Row> edited;
    edited.reserve(rows.size() + 1);
    auto other = others.begin();
    const auto passOthers = [&](std::size_t before) {
      for (; other != others.end() && *other < before; ++other) edited.push_back(std::move(rows[*other]));
    };
    for (const auto& [former, cells] : this->arrangeRows(shown.size())) {
      if (former != EditedRow::none) passOthers(shown[former]);
      Row& row = edited.emplace_back(former == EditedRow::none ? makeRow() : std::move(rows[shown[former]]));
      if (cells) read(*cells, row);
    }
    passOthers(rows.size());
    rows = std::move(edited);
    return true;
  }

  bool sharesUnseenRow(std::size_t index, const TableProperty& other) const override {
    const auto* const table = sameKind<RowTable>(*this, other);
    if (!table) return false;
    const std::size_t own = this->getUnseenNumber(index), its = table->getUnseenNumber(index);
    return own != Table::seen && its != Table::seen && filled_[own] == table->filled_[its];
  }

  ChangedRows<Row> changedRows;  // of undo data alone

 protected:
  void showNumbered(const TableRow& cells, std::size_t number) const override { show(cells, filled_[number]); }

  bool offersBlankRow_ = false;

 private:
  std::vector<Row> filled_;
};

template <class Row, class Table>
void load(RowTable<Row, Table>& table, const std::vector<Row>& rows) {
  table.fill(rows);
}
template <class Row, class Table>
void keep(RowTable<Row, Table>& table, const std::vector<Row>& before, const std::vector<Row>& now) {
  keep(table.changedRows, before, now);
}
template <class Row, class Table>
bool holdsEdits(const RowTable<Row, Table>& table) {
  return !table.changedRows.isModified();
}
template <class Row, class Table>
bool take(const RowTable<Row, Table>& table, std::vector<Row>& rows) {
  return take(table.changedRows, rows) || table.takeEdits(rows);
}

}  // namespace zyndata
