/*
 * Turns stops into table rows and back, and shows the table when the solution allows it. Each row
 * pairs a monitor point with a temperature, and the rows share one parent that lists monitor
 * points. The host sets transient and then passes on whether temperature is solved, since both
 * decide what can be seen or edited.
 */
#include "datasets/MonitorPointStopDataSet.h"

#include <limits>
#include <utility>

#include "data/AttributeResolver.h"
#include "data/TypeCode.h"

namespace zyndata {
namespace {

// By the columns of the table.
NodeNameProperty& monitorPointOf(const TableRow& row) { return static_cast<NodeNameProperty&>(*row[0]); }
// The casts are unchecked and rely on the constructor adding the monitor point first and the
// temperature second.
Number& temperatureOf(const TableRow& row) { return static_cast<Number&>(*row[1]); }

}  // namespace

MonitorPointTable::MonitorPointTable(DataSet& owner, unsigned id, const UnitProxy* temperature)
    : RowTable(owner, id, "monitorPointTable"),
      monitorPoints_(
          std::make_shared<SimpleNodeNamePropertyParent>(TypeCode::monitorPoint, owner.getAttributeResolver())) {
  addColumn({"monitorPoint", owner.getAttributeResolver()});
  addColumn({"temperature", temperature});
  setRowsCountAsContent(false);
  offersBlankRow_ = true;
}

void MonitorPointTable::createRowCells(TableRow& row) const {
  TableProperty::createRowCells(row);
  monitorPointOf(row).setParent(monitorPoints_);
}

void MonitorPointTable::fill(const std::vector<MonitorPointStop>& stops) {
  RowTable::fill(stops);
  // The last row has index count minus one; an empty list therefore passes -1.
  selectRow(static_cast<int>(getNumberOfRows()) - 1);
}

void MonitorPointTable::show(const TableRow& cells, const MonitorPointStop& stop) const {
  NodeNameProperty& monitorPoint = monitorPointOf(cells);
  AttributeResolver* const resolver = monitorPoint.getNodeReference().getResolver();
  monitorPoint.initNodeReference(stop.monitorPoint, resolver);  // one that is gone may come back
  if (resolver && resolver->getObject(stop.monitorPoint)) monitorPoint.setForceChanged(true);
  temperatureOf(cells).initValue(stop.temperature);
}

// Where the point of a stop was taken away, the next one needs a temperature of its own.
void MonitorPointTable::read(const TableRow& cells, MonitorPointStop& stop) const {
  // Stores the point now in the cell and keeps the earlier one for comparison. Going from a valid
  // point to none resets the whole stop, so the old temperature is not carried over to another
  // point. A row that had no point before still takes the temperature from its cell.
  const ZYNSerial before = std::exchange(stop.monitorPoint, monitorPointOf(cells).getNodeReference().getSerial());
  if (stop.monitorPoint.isInvalid() && !before.isInvalid()) {
    stop = makeRow();
  } else {
    readCell<Number>(cells, 1, stop.temperature);
  }
}

// Differs from a default stop, which showBlank uses and which has 25 degrees.
MonitorPointStop MonitorPointTable::makeRow() const { return {{}, std::numeric_limits<double>::quiet_NaN()}; }

PRJTransfObj* MonitorPointTable::getMonitorPointOf(std::size_t row) const {
  const TableRow* const cells = getRow(row);
  return cells ? monitorPointOf(*cells).getSelectedNode() : nullptr;
}

MonitorPointStopDataSet::MonitorPointStopDataSet(const Host& host) : SettingsPage(host) {
  transientMonitorPointStop.readOnlyReason = {"transientSolutionRequired", "first make transientSolution true"};
  temperatureUnit.setForceChanged(true);  // follows the one of the project
}
MonitorPointStopDataSet::~MonitorPointStopDataSet() = default;

void MonitorPointStopDataSet::fillPropertySheet(PropertySheet&) {
  layOutPage(transientMonitorPointStop, monitorPointTable);
}

void MonitorPointStopDataSet::updateVisibility() {
  transientMonitorPointStop.setVisible(isTemperatureSolved_);
  // Comes after setVisible, because it replaces the shown state by a read-only one. The reason set
  // in the constructor tells the user what is needed.
  if (isTemperatureSolved_ && !transient) transientMonitorPointStop.visibility = Visibility::readOnly;
  // The table needs all three conditions, so turning the switch off hides it together with its
  // unit.
  show(isTemperatureSolved_ && transient && transientMonitorPointStop.value, monitorPointTable, temperatureUnit);
}

}  // namespace zyndata
