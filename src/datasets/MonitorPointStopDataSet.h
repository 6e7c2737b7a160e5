// When a transient solution stops: a temperature for each monitor point that has a say. It needs a solution that is
// transient and solves temperature.
#pragma once

#include <memory>
#include <vector>

#include "data/NodeNameProperty.h"
#include "data/RowTable.h"
#include "data/Units.h"
#include "datasets/SettingsPage.h"

namespace zyndata {

struct MonitorPointStop {
  ZYNSerial monitorPoint;   // invalid: none yet
  double temperature = 25;  // in degrees Celsius; not a number: none yet

  friend bool operator==(const MonitorPointStop&, const MonitorPointStop&) = default;
};
inline ZYNSerial keyOf(const MonitorPointStop& stop) { return stop.monitorPoint; }

// Offers the monitor points that no other row has. A new row stands last, whatever position was asked for.
class MonitorPointTable : public RowTable<MonitorPointStop> {
 public:
  MonitorPointTable(DataSet& owner, unsigned id, const UnitProxy* temperature);

  TableRow& addRow(std::size_t) override { return TableProperty::addRow(getNumberOfRows()); }
  void fill(const std::vector<MonitorPointStop>& stops) override;  // and selects the last
  void show(const TableRow& cells, const MonitorPointStop& stop) const override;
  void read(const TableRow& cells, MonitorPointStop& stop) const override;
  MonitorPointStop makeRow() const override;
  void showBlank(const TableRow& cells) const override { show(cells, {}); }
  PRJTransfObj* getMonitorPointOf(std::size_t row) const;  // null past the last row too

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
  void updateVisibility(bool temperatureSolved) {  // after the page was filled
    isTemperatureSolved_ = temperatureSolved;
    updateVisibility();
  }
  void updateVisibility() override;

 private:
  bool isTemperatureSolved_ = false;
};

}  // namespace zyndata
