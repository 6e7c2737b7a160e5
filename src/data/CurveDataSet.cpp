/*
 * Moves points between plain lists and the selected curve of a single graph setting. load and
 * store both replace all points through ensureCurve and fill, but only store marks the graph as
 * modified. The way back is getChangedPoints, which tells an unchanged graph from one whose points
 * are gone.
 */
#include "data/CurveDataSet.h"

#include "data/Reload.h"

namespace zyndata {
namespace {

std::unique_ptr<GraphProperty> makeGraph(const CurveSpec& spec, const UnitProxy* x, const UnitProxy* y) {
  auto graph = std::make_unique<GraphProperty>(spec.id, spec.key);
  graph->setXAxis({spec.x, x});
  graph->setYAxis({spec.y, y});
  graph->setGraphType(spec.graphType);
  graph->setFirstCurveOption(spec.firstOption);
  graph->setSecondCurveOption(spec.secondOption);
  return graph;
}

}  // namespace

CurveDataSet::CurveDataSet(const CurveSpec& spec, const UnitProxy* x, const UnitProxy* y, AttributeResolver* resolver)
    : CurveDataSet(spec, makeGraph(spec, x, y), resolver) {}

// The graph must not be null, since it is registered and tied to this set at once.
CurveDataSet::CurveDataSet(const CurveSpec& spec, std::unique_ptr<GraphProperty> graph, AttributeResolver* resolver)
    : DataSet(resolver), spec_(spec), graph_(std::move(graph)) {
  addProperty(*graph_);
  graph_->setDataSet(*this);
}

// A curve that is already selected is returned as it is; the limits option of the spec reaches
// only a curve made here.
GraphCurve& CurveDataSet::ensureCurve() {
  if (GraphCurve* const selected = graph_->getSelectedCurve()) return *selected;
  GraphCurve& curve = graph_->selectCurve("specifiedCurve", {3, spec_.tag});
  curve.setLimitsFollowPoints(spec_.limitsFollowPoints);
  return curve;
}

std::span<const CurvePoint> CurveDataSet::shownFor(std::span<const CurvePoint> points) const {
  // Static, because the returned span points to it after the call has ended.
  static constexpr CurvePoint origin;
  return points.empty() && spec_.originWhenEmpty ? std::span(&origin, 1) : points;
}

void CurveDataSet::fill(GraphCurve& curve, std::span<const CurvePoint> points) {
  std::vector<std::pair<double, double>> values;
  values.reserve(points.size());
  for (const auto& [x, y] : points) values.emplace_back(x, y);
  // Clearing first makes this a replacement, so filling twice does not double the points. The
  // limits come last, as they are taken from the new points.
  curve.clearPoints();
  curve.appendPoints(values);
  curve.sortPoints();
  curve.updateLimitsFromPoints();
}

// Coordinates are narrowed from double to float, so digits beyond that precision are lost. A null
// curve gives no points.
std::vector<CurvePoint> CurveDataSet::pointsOf(const GraphCurve* curve) {
  std::vector<CurvePoint> points;
  if (!curve) return points;
  points.reserve(curve->getPointCount());
  for (const auto& [x, y] : curve->getValues()) points.push_back({static_cast<float>(x), static_cast<float>(y)});
  return points;
}

void CurveDataSet::load(std::span<const CurvePoint> points) {
  fill(ensureCurve(), shownFor(points));
  refresh();
  curveLoaded();
}

void CurveDataSet::store(std::span<const CurvePoint> points) {
  // Unlike load, passes an empty list on as it is, so no origin is put into stored data.
  fill(ensureCurve(), points);
  graph_->setModified();  // refreshes
  curveLoaded();
}

bool CurveDataSet::getChangedCurve(GraphCurve*& curve) {
  // Selects a curve before a changed graph is asked for one; the const getChangedPoints cannot do
  // this.
  if (graph_->state == ValueState::changed) ensureCurve();
  return graph_->getChangedCurve(curve);
}

std::optional<std::vector<CurvePoint>> CurveDataSet::getChangedPoints() const {
  GraphCurve* curve = nullptr;
  // No value means unchanged, while an empty list means changed and without points.
  if (!graph_->getChangedCurve(curve)) return std::nullopt;
  return pointsOf(curve);
}

void CurveDataSet::show(bool shown) {
  graph_->setVisible(shown);
  if (shown) ensureCurve();
}

void CurveDataSet::update() {
  reload({graph_->getXAxisUnit(), graph_->getYAxisUnit()}, [this] {
    if (refill_) refill_(*this);
  });
}

// Copies only the setup: spec, units and resolver. The new set builds its own graph, and neither
// the points nor `refill_` go with it.
std::unique_ptr<DataSet> CurveDataSet::clone() const {
  return std::make_unique<CurveDataSet>(spec_, graph_->getXUnitProxy(), graph_->getYUnitProxy(),
                                        getAttributeResolver());
}

}  // namespace zyndata
