#include "datasets/JunctionPowerTable.h"

#include "data/StringNodeNameProperty.h"

namespace zyndata {

JunctionPowerTable::JunctionPowerTable(DataSet& owner, unsigned id, const UnitProxy* powerUnit)
    : TableProperty(owner, id, "junctionPowerTable") {
  setRowsCountAsContent(false);
  setMergeable(true);
  addColumn({"junction", ValueType::junctionName});
  addColumn({"power", powerUnit, atLeast(0)});
}

void JunctionPowerTable::setJunctionPowers(std::span<const IndexedValue> powers,
                                           const StringNodeProviderInterface& provider,
                                           std::size_t maximumNumberOfRows) {
  deleteAllRows();
  for (const auto& [junction, power] : powers) {
    const TableRow& row = createRow();
    auto& name = cellOf<StringNodeNameProperty>(row, 0);
    name.setNode(&provider, junction, NetworkLink::noNode, propertyId);
    if (junction != NetworkLink::noNode) name.setForceChanged(true);
    cellOf<Number>(row, 1).initValue(power);
  }
  setMaximumNumberOfRows(maximumNumberOfRows);
  setLoaded();
}

void JunctionPowerTable::getJunctionPowers(std::vector<IndexedValue>& powers) const {
  for (const auto& row : rows_) powers.push_back(getJunctionPower(*row));
}

IndexedValue JunctionPowerTable::getJunctionPower(const TableRow& row) {
  return {cellOf<StringNodeNameProperty>(row, 0).getNodeIndex(), cellOf<Number>(row, 1).value};
}

void JunctionPowerTable::scalePower(double factor) {
  markModified();
  for (std::size_t i = 0; i < rows_.size(); ++i) {
    auto& power = cellOf<Number>(*rows_[i], 1);
    power.setStoredValue(power.value * factor);
    modifyRow(i);
  }
}

}  // namespace zyndata
