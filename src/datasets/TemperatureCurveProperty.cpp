/*
 * Keeps the rising and the falling curve of a multiplier in one chart, together with the switch
 * for hysteresis. Both curves are found by name, and ensureCurves has to make them before their
 * pointers are used. On a change, onCurvesChanged shows or hides the falling curve and may start
 * it as a copy of the rising one, while isCurveEditable turns down curves that repeat a
 * temperature.
 */
#include "datasets/TemperatureCurveProperty.h"

#include <algorithm>

namespace zyndata {
namespace {

constexpr std::string_view increasingCurve = "increasingCurve", decreasingCurve = "decreasingCurve";

// Which stands for no curve.
bool isOrigin(const GraphCurve& curve) { return curve.getValues() == std::vector{std::pair(0., 0.)}; }

bool repeatsTemperature(const GraphCurve* curve) {
  if (!curve) return false;
  const auto sameX = [](const auto& a, const auto& b) {
    return static_cast<float>(a->getX()) == static_cast<float>(b->getX());
  };
  // Neighbours alone are compared, so equal temperatures are found where they stand next to each
  // other. As floats, 20 and 20.0000001 are the same.
  return std::ranges::adjacent_find(curve->getPoints(), sameX) != curve->getPoints().end();
}

}  // namespace

TemperatureCurveProperty::TemperatureCurveProperty(unsigned id, const UnitProxy* temperatureUnit)
    : GraphProperty(id, "transientTemperatureChart") {
  setXAxis({"temperature", temperatureUnit});
  setYAxis({"multiplier"});
  setGraphType(6);
  setFirstCurveOption(true);
  setSecondCurveOption(false);
}

void TemperatureCurveProperty::ensureCurves() {
  const auto ensure = [this](std::string_view name, unsigned kind) {
    if (!findCurve(name)) selectCurve(name, {kind, 1}).setLimitsFollowPoints(false);
  };
  ensure(increasingCurve, 2);
  ensure(decreasingCurve, 13);
}

GraphCurve* TemperatureCurveProperty::getIncreasingCurve() const { return findCurve(increasingCurve); }

GraphCurve* TemperatureCurveProperty::getDecreasingCurve() const { return findCurve(decreasingCurve); }

bool TemperatureCurveProperty::getChangedCurves(GraphCurve*& increasing, GraphCurve*& decreasing,
                                                bool& hysteresis) const {
  if (state != ValueState::changed) return false;
  increasing = getIncreasingCurve();
  decreasing = getDecreasingCurve();
  hysteresis = hysteresis_.value;
  return true;
}

void TemperatureCurveProperty::onCurvesChanged() {
  // Starts as true for the call that awaitsFirstCurve alone lets through, when the switch itself
  // was not modified.
  bool on = true;
  if (!hysteresis_.getModifiedValue(on) && !awaitsFirstCurve) return;
  ensureCurves();
  GraphCurve& falling = *getDecreasingCurve();
  // A hidden falling curve is replaced while it has a single point, a shown one while it is
  // awaited and still the origin. A falling curve of several points thus survives switching the
  // hysteresis off and on.
  if (on && (falling.isShown() ? awaitsFirstCurve && isOrigin(falling) : falling.getPointCount() == 1)) {
    falling.clearPoints();
    for (const auto& point : getIncreasingCurve()->getPoints()) falling.appendPoint(point->getX(), point->getY());
    falling.updateLimitsFromPoints();
    // If the rising curve is itself still (0, 0), so is the copy, and the next change copies
    // again. A rising curve of (20, 1) and (80, 2) ends the wait.
    awaitsFirstCurve = isOrigin(falling);
  }
  falling.setShown(on);
}

bool TemperatureCurveProperty::isCurveEditable(std::string& reason) {
  if (!repeatsTemperature(getIncreasingCurve()) && !(hysteresis_.value && repeatsTemperature(getDecreasingCurve())))
    return true;
  reason = "nonUniqueTemperatureValues";
  return false;
}

void TemperatureCurveProperty::setForceChanged(bool on) {
  GraphProperty::setForceChanged(on);
  hysteresis_.setForceChanged(on);
}

void TemperatureCurveProperty::collectRelatedProperties(std::vector<Property*>& related) const {
  GraphProperty::collectRelatedProperties(related);
  related.push_back(const_cast<Switch*>(&hysteresis_));
}

}  // namespace zyndata
