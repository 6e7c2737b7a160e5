/*
 * Keeps a fan's curve and the two values behind curveEnds in step, in both directions. Edits of
 * the points end in followCurve, which writes the last flow and the first pressure to the device,
 * except when undo brings a curve back. Changes of the values rebuild the points through assign
 * instead.
 */
#include "attributes/FanCurve.h"

#include <algorithm>
#include <vector>

#include "attributes/ChartOwner.h"
#include "base/NearlyEqual.h"

void FanCurve::addCurvePoints(std::span<const CurvePoint> points) {
  curve_.addAll(points);
  followCurve();
}

void FanCurve::insertCurvePoint(CurvePoint point) {
  curve_.add(point, SameX::putInFront);
  followCurve();
}

void FanCurve::removeCurvePointAt(std::size_t index) {
  if (index >= curve_.size()) return;
  curve_.removeAt(index);
  followCurve();
}

void FanCurve::removeCurvePointsAtFlow(float flow) {
  curve_.removeAtX(flow);
  followCurve();
}

void FanCurve::applyCurveDataSet(const zyndata::CurveDataSet& next, zyndata::CurveDataSet& previous) {
  if (applyChart(next, previous, curve_)) followCurve();
}

void FanCurve::setMaximumFlow(float flow) {
  curveEnds().flow = flow;
  if (curve_.empty()) return;
  const std::span<const CurvePoint> old = curve_.points();
  const bool isThere = nearlyEqual(old.back().x, flow);  // a curve may end in a drop, which then stays, too
  std::vector<CurvePoint> points;
  for (std::size_t i = 0; i + 1 < old.size(); ++i) {
    // With flows 0, 5, 8 and 10 and a new flow of 7, the points at 0 and 5 stay, 8 goes, and the
    // last point moves from 10 to 7.
    if (i == 0 || isThere || old[i].x < flow) points.push_back({std::min(old[i].x, flow), old[i].y});
  }
  points.push_back({flow, old.back().y});
  curve_.assign(points);
}

void FanCurve::setStagnationPressure(float pressure) {
  curveEnds().pressure = pressure;
  if (curve_.empty()) return;
  std::vector<CurvePoint> points(curve_.points().begin(), curve_.points().end());
  points.front().y = pressure;
  curve_.assign(points);
}

void FanCurve::startCurve() {
  const auto [flow, pressure] = curveEnds();
  curve_.assign(std::vector<CurvePoint>{{0, pressure}, {flow, 0}});
}

void FanCurve::followValues() {
  if (curve_.size() < 2) return startCurve();
  const auto [flow, pressure] = curveEnds();
  // Leaves at least the first and the last point, so front and back below are two different ones.
  setMaximumFlow(flow);
  std::vector<CurvePoint> points(curve_.points().begin(), curve_.points().end());
  points.front() = {0, pressure};
  points.back().y = 0;
  curve_.assign(points);
}

void FanCurve::takeCurve(const OrderedCurve& next, bool isUndo) {
  curve_ = next;
  if (!isUndo) followCurve();
}

void FanCurve::followCurve() {
  if (curve_.empty()) return;
  // The bindings are references into the device, so the assignments below change its values in
  // spite of the const.
  const auto [flow, pressure] = curveEnds();
  flow = curve_.points().back().x;
  pressure = curve_.points().front().y;
}
