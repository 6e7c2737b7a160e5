/*
 * Moves concentrations between model entries and table rows, with entry n in row n - 1. Loading
 * goes through fillRow and then updateRowStates, which derives cell states from the loaded values.
 * applyRow goes the other way: changed cells go to the entry and its former values to a second
 * table, which ensureRowFor first grows to fit.
 */
#include "datasets/ConcentrationsTableProperty.h"

#include "data/AttributeType.h"
#include "data/DataSet.h"

namespace zyndata {

ConcentrationsTableProperty::ConcentrationsTableProperty(DataSet& owner, unsigned id)
    : TableProperty(owner, id, "concentrationsTable"), resolver_(owner.getAttributeResolver()) {
  setMaximumNumberOfRows(15);
  setRowsCountAsContent(false);
  columnWidths_ = {120, 240, 50};
  // The cell getters cast by column index, so the order has to stay name, fluid, active.
  addColumn({"concentrationName", ValueType::text});
  addColumn({"fluid", resolver_, AttributeType::fluid});
  addColumn({"active", ValueType::yesNo});
}

void ConcentrationsTableProperty::resetState() {
  TableProperty::resetState();
  for (const auto& row : rows_) {
    for (const Cell& cell : *row) cell->resetState();
  }
}

std::size_t ConcentrationsTableProperty::ensureRowFor(const ConcentrationEntry& entry) {
  while (getNumberOfRows() < entry.number) createRow();
  return getNumberOfRows();
}

void ConcentrationsTableProperty::fillRow(const ConcentrationEntry& entry) {
  // Number 0 has no row and would wrap around in the subtraction below. Number 3 in an empty table
  // makes three rows and fills row 2.
  if (entry.number == 0 || entry.number > largestTable) return;
  ensureRowFor(entry);
  const std::size_t row = entry.number - 1;
  getNameCell(row)->initValue(entry.name);
  getNameCell(row)->setForceChanged(true);
  getActiveCell(row)->initValue(entry.active);
  getActiveCell(row)->setForceChanged(false);
  getFluidCell(row)->initAttachment(entry.fluid, false);
}

bool ConcentrationsTableProperty::applyRow(ConcentrationEntry& entry, ConcentrationsTableProperty& old) const {
  const std::size_t row = std::size_t{entry.number} - 1;
  if (!getRow(row)) return false;
  bool active;
  const bool switched = getActiveCell(row)->getModifiedValue(active);
  if (switched) {
    old.ensureRowFor(entry);
    // The old table has to take the entry's value before the next line overwrites it.
    old.getActiveCell(row)->setStoredValue(entry.active);
    entry.active = active;
  }
  Interface::IProperty* fluid;
  const bool attached = getFluidCell(row)->getModifiedAttachment(fluid);
  if (attached) {
    old.ensureRowFor(entry);
    old.getFluidCell(row)->setAttachment(entry.fluid, false);
    entry.fluid = fluid;
  }
  return switched || attached;
}

void ConcentrationsTableProperty::updateRowStates() {
  for (std::size_t row = 0; row < getNumberOfRows(); ++row) updateRowState(row);
}

void ConcentrationsTableProperty::updateRowState(std::size_t row) {
  if (!getRow(row)) return;
  const bool hasFluid = getFluidCell(row)->getAttachment() != nullptr, active = getActiveCell(row)->value;
  getFluidCell(row)->attachmentRequired = hasFluid && active;
  // Replaces the false that fillRow set: a row with neither a fluid nor the active flag is forced
  // to count as changed.
  getActiveCell(row)->setForceChanged(!hasFluid && !active);
}

}  // namespace zyndata
