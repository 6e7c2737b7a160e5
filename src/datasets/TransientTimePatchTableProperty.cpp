/*
 * Connects the table of patches with the data set that owns them. Cells point to the patches' own
 * name, start and end, and a row's index is used as its patch's position, so rows and patches must
 * be in the same order. Adding and deleting change the patches first and then have the owner
 * rebuild the rows. Selecting rows marks the patches and refreshes the editor through the owner.
 */
#include "datasets/TransientTimePatchTableProperty.h"

#include "datasets/TransientTimePatchesDataSet.h"

namespace zyndata {

TransientTimePatchTableProperty::TransientTimePatchTableProperty(TransientTimePatchesDataSet& owner, unsigned id,
                                                                 const UnitProxy* timeUnit)
    : TableProperty(owner, id, "timePatchTable"), owner_(owner) {
  setRowsCountAsContent(false);
  tableOption_ = thirdTableOption_ = true;
  addColumn({"timePatchName", ValueType::text});
  addColumn({"timePatchStartTime", timeUnit});
  addColumn({"timePatchEndTime", timeUnit});
  columnWidths_ = {130, 80, 80};
}

void TransientTimePatchTableProperty::appendTimePatchRow(TransientTimePatch& patch) {
  createRow();
  fillTimePatchRow(getNumberOfRows() - 1, patch);
}

void TransientTimePatchTableProperty::fillTimePatchRow(std::size_t index, TransientTimePatch& patch) {
  TableRow& row = *rows_.at(index);
  // The order is that of the columns and of getNameCell, getStartCell and getEndCell. Cells are
  // appended, so a second fill would double them.
  for (Property* const cell : std::initializer_list<Property*>{&patch.name, &patch.start, &patch.end}) {
    row.push_back(Cell(cell, false));
  }
  owner_.updateTimePatch(index);
}

Property* TransientTimePatchTableProperty::getCell(std::size_t row, int column) const {
  const TableRow* const cells = getRow(row);
  if (!cells || column < 0 || static_cast<std::size_t>(column) >= cells->size()) return nullptr;
  return (*cells)[static_cast<std::size_t>(column)].get();
}

TableRow& TransientTimePatchTableProperty::addRow(std::size_t) {
  const auto [name, start, end] = owner_.getNewTimePatchDefaults();
  TransientTimePatch& patch = owner_.createTimePatch(name, start, end);
  owner_.deselectAllTimePatches();
  // Must precede the refresh, which rebuilds the selection from these marks.
  patch.setSelected(true);
  owner_.refreshTimePatchTable();
  // The new patch starts where the last one ends, so it sorts last while the patches are in order
  // and each end is after its start.
  return *rows_.back();
}

void TransientTimePatchTableProperty::deleteRow(std::size_t index) {
  std::set<int> rows = getSelectedRows();
  if (index < getNumberOfRows()) rows.insert(static_cast<int>(index));
  // Also marks the patches at these positions, which is what the deletion goes by.
  setSelectedRows(rows);
  owner_.deleteSelectedTimePatches();
  owner_.refreshTimePatchTable();
}

void TransientTimePatchTableProperty::modifyRow(std::size_t index) {
  deleteAllRows();  // the recorded change would keep a row whose cells go with their patch
  TableProperty::modifyRow(index);
  owner_.refreshTimePatchTable();
}

void TransientTimePatchTableProperty::setSelectedRows(const std::set<int>& rows) {
  TableProperty::setSelectedRows(rows);
  owner_.selectTimePatches(rows);
}

}  // namespace zyndata
