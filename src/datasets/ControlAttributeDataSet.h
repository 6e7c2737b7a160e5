// The settings of a control: how the power of a part follows its temperature, at each of its frequencies. A table lists
// the frequencies with their limits of operation. One chart shows the power of the one that is selected, to be edited
// there, another one those of all.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "base/EntityRecord.h"
#include "data/CurveDataSet.h"
#include "data/Units.h"
#include "datasets/AttributeDataSet.h"
#include "datasets/TransientSubFunctionTableProperty.h"

namespace zyndata {

// One frequency of a control.
struct ControlEntry {
  unsigned key = 0;                 // in its control
  double frequency = 0;             // Hz
  double low = 0, high = 0;         // the limits of operation, in degrees Celsius
  std::vector<CurvePoint> curve{};  // W over degrees Celsius
  EntityRecord identity{};          // of the entry itself

  friend bool operator==(const ControlEntry&, const ControlEntry&) = default;
};
inline unsigned keyOf(const ControlEntry& entry) { return entry.key; }
void fillRow(const TableRow& row, const ControlEntry* entry);
void readRow(const TableRow& row, ControlEntry& entry);  // what the row has no value for stays

// A new frequency comes last, wherever in the table it was asked for.
class ControlFrequencyTable : public PiecesTableProperty<ControlEntry> {
 public:
  using PiecesTableProperty::PiecesTableProperty;
  TableRow& addRow(std::size_t) override { return PiecesTableProperty::addRow(getNumberOfRows()); }
  ControlEntry makeRow() const override { return {.frequency = 1e9, .low = 10, .high = 100}; }
};

// The powers of all frequencies, each under its name, with the points at which operation begins and ends. Nobody edits
// them.
class ControlCurvesDataSet : public DataSet {
 public:
  ControlCurvesDataSet(const UnitProxy* temperatureUnit, const UnitProxy* powerUnit);

  GraphProperty& getGraphProperty() { return graph_; }
  void clearCurves();  // and their points; the next ones take their colours from the first on
  void setCurve(std::string_view name, std::span<const CurvePoint> points);
  void addLowLimitPoint(double temperature, double power) { addLimitPoint(1, "tLow", temperature, power); }
  void addHighLimitPoint(double temperature, double power) { addLimitPoint(0, "tHigh", temperature, power); }
  void addToGroup(LogicalGroup& group) { group.members.push_back(&graph_); }

  void setForceChangedAll(bool on) override;
  void fillPropertySheet(PropertySheet&) override {}  // the control's lays it out
  std::unique_ptr<DataSet> clone() const override;

 private:
  void addLimitPoint(int key, std::string_view name, double temperature, double power);

  GraphProperty graph_{147, "controlSummary"};
  std::size_t colours_ = 0;  // given since the last clearing
};

class ControlAttributeDataSet : public Cloned<ControlAttributeDataSet, AttributeDataSet> {
 public:
  explicit ControlAttributeDataSet(AttributeResolver* resolver);
  ~ControlAttributeDataSet() override;

  PowerUnit powerUnit{*this, 164};
  TemperatureUnit temperatureUnit{*this, 162};
  FrequencyUnit frequencyUnit{*this, 163};
  ControlFrequencyTable frequencyTable{*this, 161, "controlFrequencyTable"};
  UndoValue<unsigned> selectedKey{*this, 170, "selectedKey"};  // of the frequency; 0: none
  CurveDataSet powerTemperatureChart;                          // of the selected frequency
  ControlCurvesDataSet controlSummary{temperatureUnit, powerUnit};

  void showEntry(std::string_view label, const ControlEntry& entry);  // in the chart, with its limits

  // The control takes all entries of the table, in place of the changes of rows.
  bool allEntriesModified = false;
  void markAllModified() override;

  void setForceChangedAll(bool on) override;
  void getProperties(std::vector<Property*>& properties) const override;
  void fillPropertySheet(PropertySheet& sheet) override;
};

}  // namespace zyndata
