// A multiplier over time: the curve of a transient function.
#pragma once

#include "data/CurveDataSet.h"

namespace zyndata {

class TransientTimeCurveDataSet : public CurveDataSet {
 public:
  // The graph type is 7, 8 or 9, for a transient, a function and a sub-function.
  TransientTimeCurveDataSet(std::string_view name, const UnitProxy& timeUnit, unsigned graphType)
      : CurveDataSet({.key = name,
                      .id = 2178,
                      .x = "time",
                      .y = "multiplier",
                      .graphType = graphType,
                      .tag = 1,
                      .limitsFollowPoints = false,
                      .originWhenEmpty = true},
                     &timeUnit, nullptr) {}

  UnitEnum& getTimeUnitProperty() const { return *getGraphProperty().getXAxisUnit(); }
  void markCurvesEdited() { getGraphProperty().setCurvesEdited(); }

  // Seconds and multipliers, in any order; none leaves the curve empty.
  void setCurve(std::span<const std::pair<double, double>> points) {
    clearCurve();
    ensureCurve().appendPoints(points);
    ensureCurve().sortPoints();
    ensureCurve().updateLimitsFromPoints();
  }
  void clearCurve() { ensureCurve().clearPoints(); }

  void update() override {
    if (!getGraphProperty().forceChanged) CurveDataSet::update();
  }
  std::unique_ptr<DataSet> clone() const override { return nullptr; }
};

}  // namespace zyndata
