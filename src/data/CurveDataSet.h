// A data set of one chart with one editable curve, which the data set of an attribute or a part holds as a member and
// lends its units. The model loads the curve, a user changes it, and the old data set keeps the previous one.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "data/CurvePoint.h"
#include "data/DataSet.h"
#include "data/GraphProperty.h"

namespace zyndata {

// What the chart data sets differ in:
//
//   {.key = "fanCurve", .id = 2178, .x = "volumeFlow", .y = "pressure", .graphType = 6, .tag = 1,
//    .limitsFollowPoints = false, .originWhenEmpty = true}
struct CurveSpec {
  std::string_view key;
  unsigned id;
  std::string_view x, y;
  unsigned graphType, tag;  // codes by which the application knows the chart and the style of its curve
  bool limitsFollowPoints;  // the ranges of new points follow the ends of the curve
  bool originWhenEmpty;     // a model without points shows the one point (0, 0); undo gives back none
  bool firstOption = true, secondOption = false;  // of the chart's editor
};

class CurveDataSet : public DataSet {
 public:
  // Units as of the data set that holds this one; null for a plain number.
  CurveDataSet(const CurveSpec& spec, const UnitProxy* x, const UnitProxy* y, AttributeResolver* resolver = nullptr);

  GraphProperty& getGraphProperty() const { return *graph_; }
  GraphCurve& ensureCurve();  // the selected one, else "specifiedCurve"

  // In SI units.
  void load(std::span<const CurvePoint> points);
  void store(std::span<const CurvePoint> points);  // as a change
  bool getChangedCurve(GraphCurve*& curve);
  std::optional<std::vector<CurvePoint>> getChangedPoints() const;  // nothing unless the curve was changed

  void show(bool shown);  // with a curve
  void addToGroup(LogicalGroup& group) { group.members.push_back(graph_.get()); }

  // How `update` has the model fill this data set again. It holds the model's object by id, for that may be gone; curve
  // and units then stay as they are.
  void setOwner(std::function<void(CurveDataSet&)> refill) { refill_ = std::move(refill); }
  void update() override;

  void fillPropertySheet(PropertySheet&) override {}  // the holder lays the chart out
  std::unique_ptr<DataSet> clone() const override;    // over the same units, without curve and owner

 protected:
  CurveDataSet(const CurveSpec& spec, std::unique_ptr<GraphProperty> graph, AttributeResolver* resolver);
  std::span<const CurvePoint> shownFor(std::span<const CurvePoint> points) const;  // what to load for them
  static void fill(GraphCurve& curve, std::span<const CurvePoint> points);
  static std::vector<CurvePoint> pointsOf(const GraphCurve* curve);  // none of no curve
  virtual void curveLoaded() {}  // the model has loaded or stored a curve: time for what stands beside it

 private:
  CurveSpec spec_;
  std::unique_ptr<GraphProperty> graph_;
  std::function<void(CurveDataSet&)> refill_;
};

// A row of an object's exchange list, for a curve that gives its `points` and can `assign` others:
// x(set->characteristic, characteristic_, Change::attribute);
template <class Curve>
void load(CurveDataSet& setting, const Curve& field) {
  setting.load(field.points());
}
template <class Curve>
void keep(CurveDataSet& setting, const Curve& field) {
  setting.store(field.points());
}
template <class Curve>
bool take(const CurveDataSet& setting, Curve& field) {
  const auto changed = setting.getChangedPoints();
  if (changed) field.assign(*changed);
  return changed.has_value();
}

}  // namespace zyndata
