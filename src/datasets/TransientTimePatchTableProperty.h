// The patches of time as a table of name, start and end. Its cells are the patches' own settings, and every edit of a
// row is an edit of the patches, after which their data set makes the rows anew in the order of time.
#pragma once

#include "data/TableProperty.h"
#include "datasets/TransientTimePatch.h"

namespace zyndata {

class TransientTimePatchesDataSet;

class TransientTimePatchTableProperty : public TableProperty {
 public:
  TransientTimePatchTableProperty(TransientTimePatchesDataSet& owner, unsigned id, const UnitProxy* timeUnit);

  void appendTimePatchRow(TransientTimePatch& patch);
  void fillTimePatchRow(std::size_t index, TransientTimePatch& patch);  // of a row that is there, without cells

  Property* getCell(std::size_t row, int column) const;  // null when there is none
  static Property* getNameCell(const TableRow& row) { return row.at(0).get(); }
  static Property* getStartCell(const TableRow& row) { return row.at(1).get(); }
  static Property* getEndCell(const TableRow& row) { return row.at(2).get(); }

  TableRow& addRow(std::size_t position) override;  // behind the last patch, wherever it was asked for; the last row
  void deleteRow(std::size_t index) override;       // and the selected ones
  void modifyRow(std::size_t index) override;
  void setSelectedRows(const std::set<int>& rows) override;

 protected:
  void createRowCells(TableRow&) const override {}

 private:
  TransientTimePatchesDataSet& owner_;
};

}  // namespace zyndata
