// What the tests of attributes share: a transient of that name, and the points of curves.
#pragma once

#include <vector>

#include "attributes/FanCurve.h"
#include "attributes/OrderedCurve.h"
#include "attributes/PRJTransientP.h"

inline PRJTransientP makeTransient(const char* name) {
  TransientAttributeRecord record;
  return PRJTransientP(initRecord(record, name));
}

inline std::vector<CurvePoint> pointsOf(const OrderedCurve& curve) {
  return {curve.points().begin(), curve.points().end()};
}

inline std::vector<CurvePoint> curveOf(const FanCurve& device) {
  return {device.getCurvePoints().begin(), device.getCurvePoints().end()};
}
