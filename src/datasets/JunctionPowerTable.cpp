/*
 * Shows the powers of a network's junctions as a table of two columns, the junction's name and its
 * power. setJunctionPowers fills the rows, show and read pass single rows between the stored
 * values and the cells, and getJunctionPowers gathers the result. Column 0 is the name and column
 * 1 the power wherever cells are fetched, so the order of the columns in the constructor has to
 * stay.
 */
#include "datasets/JunctionPowerTable.h"

#include "data/StringNodeNameProperty.h"

namespace zyndata {

JunctionPowerTable::JunctionPowerTable(DataSet& owner, unsigned id, const UnitProxy* powerUnit)
    : RowTable(owner, id, "junctionPowerTable") {
  setRowsCountAsContent(false);
  setMergeable(true);
  addColumn({"junction", ValueType::junctionName});
  addColumn({"power", powerUnit, atLeast(0)});
}

void JunctionPowerTable::setJunctionPowers(std::span<const IndexedValue> powers,
                                           const StringNodeProviderInterface& provider,
                                           std::size_t maximumNumberOfRows) {
  // The provider is set before the rows are filled because show looks up the junction names
  // through it. It is only watched, so the table does not keep it alive.
  provider_ = provider.watch();
  setMaximumNumberOfRows(maximumNumberOfRows);
  fill({powers.begin(), powers.end()});
}

void JunctionPowerTable::show(const TableRow& cells, const IndexedValue& power) const {
  auto& name = cellOf<StringNodeNameProperty>(cells, 0);
  name.setNode(provider_.lock().get(), power.index, NetworkLink::noNode, propertyId);
  if (power.index != NetworkLink::noNode) name.setForceChanged(true);
  cellOf<Number>(cells, 1).initValue(power.value);
}

void JunctionPowerTable::read(const TableRow& cells, IndexedValue& power) const {
  const auto& cell = cellOf<Number>(cells, 1);
  // An invalid or empty cell leaves the stored power as it was. The junction's index is not read
  // back here.
  if (cell.valid && cell.hasValue()) power.value = cell.value;
}

std::string JunctionPowerTable::getRowKey(std::size_t index) const {
  // The key is the junction's index, not the row's: a first row for junction 12 has the key "12".
  // A row past the filled ones has an empty key.
  return index < getFilled().size() ? std::to_string(getFilled()[index].index) : std::string();
}

void JunctionPowerTable::getJunctionPowers(std::vector<IndexedValue>& powers) const {
  // Appends to what the caller's vector already holds, and ends at the first index without a row.
  for (std::size_t i = 0; const TableRow* const row = getRow(i); ++i) powers.push_back(getJunctionPower(*row));
}

IndexedValue JunctionPowerTable::getJunctionPower(const TableRow& row) {
  return {cellOf<StringNodeNameProperty>(row, 0).getNodeIndex(), cellOf<Number>(row, 1).value};
}

// The general merge passes over a table that is hidden, but its powers can be scaled, too.
bool JunctionPowerTable::merge(const Property& other) {
  const bool agree = TableProperty::merge(other);
  const auto* const theirs = dynamic_cast<const JunctionPowerTable*>(&other);
  // The result stays that of the general merge; a difference found here shows only in the state
  // and the cells.
  if (theirs && hasValue()) {
    if (!valueEquals(*theirs)) state = ValueState::mixed;
    mergeCells(*theirs);
  }
  return agree;
}

void JunctionPowerTable::scalePower(double factor) {
  // A table in the mixed state is left alone, without being marked as modified.
  if (state == ValueState::mixed) return;
  markModified();
  for (std::size_t i = 0; const TableRow* const row = getRow(i); ++i) {
    auto& power = cellOf<Number>(*row, 1);
    // Rows without a valid junction cell and powers that differ between merged objects are
    // skipped. Elsewhere a power of 10 with a factor of 1.5 becomes 15, and its row is marked.
    if (!row->front()->valid || power.state == ValueState::mixed) continue;
    power.setStoredValue(power.value * factor);
    modifyRow(i);
  }
}

}  // namespace zyndata
