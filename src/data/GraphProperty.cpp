/*
 * Owns the curves and loose points of a chart, finds curves by name or selection, and replaces a
 * curve's points from a CSV file. An edit ends in `setModified`, which marks the setting changed
 * before it refreshes the data set, if there is one. An import passes its rows through the member
 * `csvRows_`, which the row check reads too, and touches the curve only once every check has
 * passed.
 */
#include "data/GraphProperty.h"

#include <algorithm>

#include "base/ModelMessageSink.h"
#include "data/DataSet.h"

namespace zyndata {
namespace {

struct HelpTopic {
  unsigned flag = 0;
  std::string_view topic;
};
// Indexed by the graph type, so the order of the rows matters: type 1 gives flag 1 and
// "Dialog_CoolerCapacity", while 10 or more gives flag 0 and an empty topic.
constexpr HelpTopic helpTopics[] = {
    {1, "Dialog_FanCurve"},         {1, "Dialog_CoolerCapacity"},  {0, "Dialog_ControlPowerVsTempCurve"},
    {0, "Dialog_ControlSummary"},   {0, "Dialog_SurfaceExchange"}, {0, "Dialog_PowerVsTempCurve"},
    {0, "Dialog_TransTemperature"}, {0, "Dialog_TransTime"},       {0, "Dialog_TransFunc"},
    {0, "Dialog_TransSubFunc"}};

enum ImportMessage : unsigned { noRows = 4, badRow = 5 };

void report(ImportMessage number, const char* text) {
  ModelMessageSink::post(ModelMessageSink::csvImport, ModelMessageSink::error, number, text);
}

}  // namespace

void GraphProperty::setModified() {
  state = ValueState::changed;
  if (dataSet_) dataSet_->refresh();
}

GraphCurve* GraphProperty::findCurve(std::string_view name) const {
  const auto found = std::ranges::find_if(curves_, [name](const auto& curve) { return curve->getName() == name; });
  return found == curves_.end() ? nullptr : found->get();
}

GraphCurve& GraphProperty::addCurve(std::string_view name, CurveStyle style) {
  // A curve that already has this name is returned as it is, and the style passed in is ignored.
  if (GraphCurve* const curve = findCurve(name)) return *curve;
  return *curves_.emplace_back(std::make_unique<GraphCurve>(name, style, *this));
}

GraphCurve& GraphProperty::selectCurve(std::string_view name, CurveStyle style) {
  GraphCurve& curve = addCurve(name, style);
  curve.select();
  return curve;
}

void GraphProperty::removeCurve(std::string_view name) {
  // The erasure compares addresses, not names, so `name` may even be a view of the removed curve's
  // own name.
  if (const GraphCurve* const curve = findCurve(name))
    std::erase_if(curves_, [curve](const auto& other) { return other.get() == curve; });
}

std::vector<GraphCurve*> GraphProperty::getSelectedCurves() const {
  std::vector<GraphCurve*> selected;
  for (const auto& curve : curves_) {
    if (curve->isSelected()) selected.push_back(curve.get());
  }
  return selected;
}

GraphCurve* GraphProperty::getSelectedCurve() const {
  const auto selected = std::ranges::find_if(curves_, [](const auto& curve) { return curve->isSelected(); });
  return selected == curves_.end() ? nullptr : selected->get();
}

// True means only that the setting was changed: `curve` is then null if none is selected. On false
// it is left untouched.
bool GraphProperty::getChangedCurve(GraphCurve*& curve) const {
  if (state != ValueState::changed) return false;
  curve = getSelectedCurve();
  return true;
}

void GraphProperty::addPoint(std::unique_ptr<Number> x, std::unique_ptr<Number> y) {
  points_.push_back(std::make_unique<GraphPoint>(std::move(x), std::move(y)));
}

void GraphProperty::addKeyedPoint(std::unique_ptr<Number> x, std::unique_ptr<Number> y, int key) {
  keyedPoints_[key].push_back(std::make_unique<GraphPoint>(std::move(x), std::move(y)));
}

void GraphProperty::addKeyedProperty(std::unique_ptr<Property> property, int key) {
  keyedProperties_[key].push_back(std::move(property));
}

void GraphProperty::clearAll() {
  curves_.clear();
  points_.clear();
  keyedPoints_.clear();
  keyedProperties_.clear();
}

void GraphProperty::getHelpTopic(unsigned& flag, std::string& topic) const {
  const HelpTopic found = graphType_ < std::size(helpTopics) ? helpTopics[graphType_] : HelpTopic{};
  flag = found.flag;
  topic = found.topic;
}

void GraphProperty::setCurvesEdited() {
  curvesEdited_ = true;
  setForceChanged(true);
}

bool GraphProperty::hasPointInEveryRow() const {
  if (csvRows_.empty()) {
    report(noRows, nullptr);
    return false;
  }
  // These limits are built afresh from the axis units, not taken from the curve, so an import may
  // reach beyond the curve's present ends.
  const ValueLimits<double> x(getXUnitProxy()), y(getYUnitProxy());
  const auto isPoint = [&](const auto& row) { return row.size() >= 2 && x.accepts(row[0]) && y.accepts(row[1]); };
  const auto bad = std::ranges::find_if_not(csvRows_, isPoint);
  if (bad == csvRows_.end()) return true;
  // Rows are counted from 1 in the message: a bad row at index 2 is reported as "3".
  report(badRow, std::to_string(bad - csvRows_.begin() + 1).c_str());
  return false;
}

bool GraphProperty::importCsv(const std::string& fileName, GraphCurve& curve) {
  if (!dataSet_) return false;
  csvRows_.clear();
  csvImport_.setFileName(fileName);
  // The order matters: the row check needs the numbers just read, and a failure at any step skips
  // the rest and leaves the curve's points alone.
  const bool accepted = csvImport_.importNumbers(csvRows_) && dataSet_->validate() && hasPointInEveryRow();
  if (accepted) {
    curve.clearPoints();
    for (const auto& row : csvRows_) {
      // The file holds numbers in the axis units, but `appendPoint` takes SI; without a unit they
      // pass unchanged.
      double x = row[0], y = row[1];
      if (getXUnitProxy()) getXUnitProxy()->toSI(x);
      if (getYUnitProxy()) getYUnitProxy()->toSI(y);
      curve.appendPoint(x, y);
    }
    // The file may list its rows in any order, and the limits are read from the first and last
    // point, so sorting comes first.
    curve.sortPoints();
    curve.updateLimitsFromPoints();
  }
  csvRows_.clear();
  if (accepted) setModified();
  return accepted;
}

void GraphProperty::collectRelatedProperties(std::vector<Property*>& related) const {
  related.clear();
  for (UnitEnum* const unit : {getXAxisUnit(), getYAxisUnit()}) {
    if (unit) related.push_back(unit);
  }
}

}  // namespace zyndata
