// The chart of a multiplier over temperature: one curve for rising temperatures, and with hysteresis another for
// falling ones.
#pragma once

#include "data/GraphProperty.h"

namespace zyndata {

class TemperatureCurveProperty : public GraphProperty {
 public:
  TemperatureCurveProperty(unsigned id, const UnitProxy* temperatureUnit);

  void ensureCurves();
  GraphCurve* getIncreasingCurve() const;  // null until `ensureCurves`
  GraphCurve* getDecreasingCurve() const;
  Switch& getHysteresisProperty() { return hysteresis_; }

  // False, and nothing written, unless the chart was changed.
  bool getChangedCurves(GraphCurve*& increasing, GraphCurve*& decreasing, bool& hysteresis) const;

  // Follows a change of the hysteresis. A falling curve of one point, as it is made, starts out as the rising one.
  void onCurvesChanged() override;
  // The hysteresis was on before there was any curve, so the falling one has yet to start.
  bool awaitsFirstCurve = false;
  // No curve in use may have a temperature twice, as the model keeps them: in single precision.
  bool isCurveEditable(std::string& reason) override;

  void setForceChanged(bool on) override;
  void collectRelatedProperties(std::vector<Property*>& related) const override;

 private:
  Switch hysteresis_{0, "enableHysteresis"};
};

}  // namespace zyndata
