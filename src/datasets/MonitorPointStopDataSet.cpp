#include "datasets/MonitorPointStopDataSet.h"

#include <map>

#include "data/TypeCode.h"

namespace zyndata {
namespace {

// By the columns of the table.
NodeNameProperty& monitorPointOf(const TableRow& row) { return static_cast<NodeNameProperty&>(*row[0]); }
Number& temperatureOf(const TableRow& row) { return static_cast<Number&>(*row[1]); }

}  // namespace

MonitorPointTable::MonitorPointTable(DataSet& owner, unsigned id, const UnitProxy* temperature)
    : TableProperty(owner, id, "monitorPointTable"),
      monitorPoints_(
          std::make_shared<SimpleNodeNamePropertyParent>(TypeCode::monitorPoint, owner.getAttributeResolver())) {
  addColumn({"monitorPoint", owner.getAttributeResolver()});
  addColumn({"temperature", temperature});
  setRowsCountAsContent(false);
}

void MonitorPointTable::createRowCells(TableRow& row) const {
  TableProperty::createRowCells(row);
  monitorPointOf(row).setParent(monitorPoints_);
}

MonitorPointStopDataSet::MonitorPointStopDataSet(const Host& host) : SettingsPage(host) {
  transientMonitorPointStop.readOnlyReason = "transientSolutionRequired";
}
MonitorPointStopDataSet::~MonitorPointStopDataSet() = default;

void MonitorPointStopDataSet::fillPropertySheet(PropertySheet&) {
  layOutPage(transientMonitorPointStop, monitorPointTable);
}

void MonitorPointStopDataSet::updateVisibility(bool temperatureSolved) {
  transientMonitorPointStop.setVisible(temperatureSolved);
  if (temperatureSolved && !transient) transientMonitorPointStop.visibility = Visibility::readOnly;
  show(temperatureSolved && transient && transientMonitorPointStop.value, monitorPointTable, temperatureUnit);
}

void MonitorPointStopDataSet::fillTable(std::span<const MonitorPointStop> stops, std::optional<double> blankRow) {
  monitorPointTable.deleteAllRows();
  for (const MonitorPointStop& stop : stops) fillRow(monitorPointTable.createRow(), stop);
  if (blankRow) fillRow(monitorPointTable.createRow(), {{}, *blankRow});
  monitorPointTable.selectRow(static_cast<int>(monitorPointTable.getNumberOfRows()) - 1);
  monitorPointTable.setLoaded();
}

void MonitorPointStopDataSet::fillRow(TableRow& row, const MonitorPointStop& stop) const {
  AttributeResolver* const resolver = getAttributeResolver();
  const bool exists = resolver && resolver->getObject(stop.monitorPoint);
  NodeNameProperty& monitorPoint = monitorPointOf(row);
  monitorPoint.initNodeReference(stop.monitorPoint, resolver);  // one that is gone may come back
  if (exists) monitorPoint.setForceChanged(true);
  temperatureOf(row).initValue(stop.temperature);
}

MonitorPointStop MonitorPointStopDataSet::readRow(const TableRow& row) {
  return {monitorPointOf(row).getNodeReference().getSerial(), temperatureOf(row).value};
}

void MonitorPointStopDataSet::settleRows() {
  const RowChanges& edits = monitorPointTable.getRowChanges();
  if (edits.empty()) return;
  const auto pointOf = [](const TableRow& row) { return readRow(row).monitorPoint; };
  const bool endsBlank = edits.back().operation != RowOperation::deleted && pointOf(*edits.back().row).isInvalid();

  std::map<ZYNSerial, std::size_t> rowOf;
  std::vector<std::size_t> surplus;
  const std::size_t count = monitorPointTable.getNumberOfRows();
  for (std::size_t i = 0; i < count; ++i) {
    const TableRow& row = *monitorPointTable.getRow(i);
    const ZYNSerial point = pointOf(row);
    const bool isBlank = point.isInvalid(), isFirst = isBlank || rowOf.emplace(point, i).second;
    if (isFirst && !(isBlank && (i + 1 < count || !endsBlank))) continue;
    surplus.push_back(i);
    if (isFirst) continue;
    temperatureOf(*monitorPointTable.getRow(rowOf[point])).copyValue(temperatureOf(row));
    monitorPointTable.modifyRow(rowOf[point]);
  }
  while (!surplus.empty()) {
    monitorPointTable.deleteRow(surplus.back());
    surplus.pop_back();
  }
  const std::size_t left = monitorPointTable.getNumberOfRows();
  if (endsBlank && (left == 0 || !pointOf(*monitorPointTable.getRow(left - 1)).isInvalid())) {
    monitorPointTable.appendRow();
  }
}

PRJTransfObj* MonitorPointStopDataSet::getMonitorPointOfRow(std::size_t index) const {
  const TableRow* const row = monitorPointTable.getRow(index);
  return row ? monitorPointOf(*row).getSelectedNode() : nullptr;
}

}  // namespace zyndata
