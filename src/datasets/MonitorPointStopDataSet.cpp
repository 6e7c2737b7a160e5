#include "datasets/MonitorPointStopDataSet.h"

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
  monitorPoint.initNodeReference(exists ? stop.monitorPoint : ZYNSerial(), resolver);
  if (exists) monitorPoint.setForceChanged(true);
  temperatureOf(row).initValue(stop.temperature);
}

MonitorPointStop MonitorPointStopDataSet::readRow(const TableRow& row) {
  return {monitorPointOf(row).getNodeReference().getSerial(), temperatureOf(row).value};
}

PRJTransfObj* MonitorPointStopDataSet::getMonitorPointOfRow(std::size_t index) const {
  const TableRow* const row = monitorPointTable.getRow(index);
  return row ? monitorPointOf(*row).getSelectedNode() : nullptr;
}

}  // namespace zyndata
