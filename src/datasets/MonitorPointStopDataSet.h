// When a transient solution stops: a temperature for each monitor point that has a say. It needs a solution that is
// transient and solves temperature.
#pragma once

#include <optional>
#include <span>

#include "data/NodeNameProperty.h"
#include "data/TableProperty.h"
#include "data/Units.h"
#include "datasets/SettingsPage.h"

namespace zyndata {

struct MonitorPointStop {
  ZYNSerial monitorPoint;   // invalid: none yet
  double temperature = 25;  // in degrees Celsius
};

// Offers the monitor points that no other row has. A new row stands last, whatever position was asked for.
class MonitorPointTable : public TableProperty {
 public:
  MonitorPointTable(DataSet& owner, unsigned id, const UnitProxy* temperature);

  TableRow& addRow(std::size_t) override { return TableProperty::addRow(getNumberOfRows()); }

 protected:
  void createRowCells(TableRow& row) const override;

 private:
  std::shared_ptr<const SimpleNodeNamePropertyParent> monitorPoints_;
};

class MonitorPointStopDataSet : public SolverControlChildDataSet<MonitorPointStopDataSet> {
 public:
  explicit MonitorPointStopDataSet(const Host& host);
  ~MonitorPointStopDataSet() override;

  bool transient = false;  // whether the solution is; the host says so
  Switch transientMonitorPointStop{*this, 6529, "transientMonitorPointStop"};
  TemperatureUnit temperatureUnit{*this, 6530};
  MonitorPointTable monitorPointTable{*this, 6531, temperatureUnit};

  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  bool merge(const DataSet& other) override { return DataSet::merge(other); }
  void fillPropertySheet(PropertySheet& sheet) override;
  void updateVisibility(bool temperatureSolved);  // after the page was filled

  // The blank row, which has a temperature alone, stands last for the next monitor point.
  void fillTable(std::span<const MonitorPointStop> stops, std::optional<double> blankRow);
  void fillRow(TableRow& row, const MonitorPointStop& stop = {}) const;
  static MonitorPointStop readRow(const TableRow& row);
  // Before the model takes the user's edits. A monitor point that was given a second stop has one, with the temperature
  // of the latter, and only the last row may still wait for its point. Undo takes this back, too.
  void settleRows();
  PRJTransfObj* getMonitorPointOfRow(std::size_t index) const;  // null past the last row too
};

}  // namespace zyndata
