/*
 * Carries control entries into table rows and back, and draws power over temperature in two
 * charts. The free functions fillRow and readRow convert a single row. showEntry loads the
 * selected entry into the editable chart, while ControlCurvesDataSet collects named curves and
 * limit points for the summary. The summary is a data set of its own that borrows the units of the
 * control, so the control passes some calls on to it by hand.
 */
#include "datasets/ControlAttributeDataSet.h"

#include <iterator>

namespace zyndata {
namespace {

constexpr CurveSpec controlChartSpec{.key = "powerTemperatureChart",
                                     .id = 154,
                                     .x = "temperature",
                                     .y = "power",
                                     .graphType = 2,
                                     .tag = 0,
                                     .limitsFollowPoints = false,
                                     .originWhenEmpty = true};
// New curves take these in turn: with 13 values, the 14th curve gets index 13 % 13 = 0 and starts
// again at the first.
constexpr unsigned curveKinds[] = {0, 1, 3, 4, 5, 7, 8, 9, 10, 11, 12, 13, 14};  // of the summary, by colour

// These index the cells of a row and decide the casts below, so they have to follow the order in
// which the ControlAttributeDataSet constructor adds its columns.
enum Column : std::size_t { frequency, low, high, curveDefined };

std::unique_ptr<Number> makeLoaded(unsigned id, std::string_view key, const UnitProxy* unit, double value) {
  auto number = std::make_unique<Number>(id, key, unit);
  number->initValue(value);
  return number;
}

}  // namespace

void fillRow(const TableRow& row, const ControlEntry* entry) {
  // Without an entry the cells keep their values, and the three numbers are forced to count as
  // changed; with one, that mark is taken off.
  if (entry) {
    static_cast<Number&>(*row[frequency]).initValue(entry->frequency);
    static_cast<Number&>(*row[low]).initValue(entry->low);
    static_cast<Number&>(*row[high]).initValue(entry->high);
    // A curve counts as defined from two points on; a single point gives no line.
    static_cast<Switch&>(*row[curveDefined]).initValue(entry->curve.size() > 1);
  }
  for (const Column column : {frequency, low, high}) row[column]->setForceChanged(!entry);
  row[curveDefined]->auxiliaryFlag = true;
}

// The curveDefined cell is not read back, for it is derived from the number of points in the
// entry's curve.
void readRow(const TableRow& row, ControlEntry& entry) {
  const auto read = [&row](Column column, double& value) {
    if (row[column]->hasValue()) value = static_cast<const Number&>(*row[column]).value;
  };
  read(frequency, entry.frequency);
  read(low, entry.low);
  read(high, entry.high);
}

ControlCurvesDataSet::ControlCurvesDataSet(const UnitProxy* temperatureUnit, const UnitProxy* powerUnit) {
  graph_.setXAxis({"temperature", temperatureUnit});
  graph_.setYAxis({"power", powerUnit});
  graph_.setGraphType(3);
  graph_.setCurvesEdited();
  graph_.setThirdCurveOption(true);
  graph_.setFirstCurveOption(false);
  graph_.setSecondCurveOption(false);
  addProperty(graph_);
  graph_.setDataSet(*this);
}

void ControlCurvesDataSet::clearCurves() {
  graph_.clearAll();
  colours_ = 0;
}

void ControlCurvesDataSet::setCurve(std::string_view name, std::span<const CurvePoint> points) {
  // A curve that is already there keeps its kind and takes no new colour; just its points are
  // replaced.
  GraphCurve* curve = graph_.findCurve(name);
  if (!curve) {
    curve = &graph_.addCurve(name, {curveKinds[colours_++ % std::size(curveKinds)], 0});
    curve->setLimitsFollowPoints(false);
  }
  curve->clearPoints();
  for (const auto& [temperature, power] : points) curve->appendPoint(temperature, power);
  // The points may come in any order, so they are sorted once all are in.
  curve->sortPoints();
}

void ControlCurvesDataSet::addLimitPoint(int key, std::string_view name, double temperature, double power) {
  // Key 1 is the low limit and key 0 the high one, the same numbers that showEntry uses as places.
  // Each limit has its own pair of ids: 150 and 152 for low, 151 and 153 for high.
  const bool isLow = key == 1;
  auto x = makeLoaded(isLow ? 150 : 151, name, graph_.getXUnitProxy(), temperature);
  auto y = makeLoaded(isLow ? 152 : 153, "power", graph_.getYUnitProxy(), power);
  show(false, *x, *y);
  graph_.addKeyedPoint(std::move(x), std::move(y), key);
}

void ControlCurvesDataSet::setForceChangedAll(bool on) {
  // Switching on takes the third curve option away; switching off does not bring it back.
  if (on) graph_.setThirdCurveOption(false);
  DataSet::setForceChangedAll(on);
}

// The copy shares the unit proxies, which therefore have to outlive it, and starts without curves
// or limit points.
std::unique_ptr<DataSet> ControlCurvesDataSet::clone() const {
  return std::make_unique<ControlCurvesDataSet>(graph_.getXUnitProxy(), graph_.getYUnitProxy());
}

// The chart is built with the units, so they have to stay declared before it in the class.
ControlAttributeDataSet::ControlAttributeDataSet(AttributeResolver* resolver)
    : Cloned("Control", resolver), powerTemperatureChart(controlChartSpec, temperatureUnit, powerUnit, resolver) {
  frequencyTable.addColumn({"frequency", frequencyUnit});
  frequencyTable.addColumn({"tLow", temperatureUnit});
  frequencyTable.addColumn({"tHigh", temperatureUnit});
  frequencyTable.addColumn({"curveDefined", ValueType::yesNo});
}
ControlAttributeDataSet::~ControlAttributeDataSet() = default;

void ControlAttributeDataSet::showEntry(std::string_view label, const ControlEntry& entry) {
  GraphProperty& graph = powerTemperatureChart.getGraphProperty();
  graph.setTitle(label);
  // Without this, the limits of the entry shown before would stay beside the new ones.
  graph.clearKeyedProperties();
  const auto mark = [&](unsigned id, std::string_view key, double temperature, int place) {
    auto limit = makeLoaded(id, key, temperatureUnit, temperature);
    limit->setForceChanged(true);
    graph.addKeyedProperty(std::move(limit), place);
  };
  mark(157, "tLow", entry.low, 1);
  mark(158, "tHigh", entry.high, 0);
  powerTemperatureChart.load(entry.curve);
  powerTemperatureChart.show(true);
}

void ControlAttributeDataSet::markAllModified() {
  allEntriesModified = true;
  AttributeDataSet::markAllModified();
}

void ControlAttributeDataSet::setForceChangedAll(bool on) {
  // The summary's graph is registered with the summary and not with this data set, so the call is
  // handed on here.
  controlSummary.setForceChangedAll(on);
  AttributeDataSet::setForceChangedAll(on);
}

// With the chart, for a change of the curve alone is one to be undone.
void ControlAttributeDataSet::getProperties(std::vector<Property*>& properties) const {
  powerTemperatureChart.getProperties(properties);
  AttributeDataSet::getProperties(properties);
}

void ControlAttributeDataSet::fillPropertySheet(PropertySheet& sheet) {
  AttributeDataSet::fillPropertySheet(sheet);
  // The order of these calls is the order of the members in the group: unit, summary, table,
  // chart.
  append(attributeData, frequencyUnit);
  controlSummary.addToGroup(attributeData);
  append(attributeData, frequencyTable);
  powerTemperatureChart.addToGroup(attributeData);
}

}  // namespace zyndata
