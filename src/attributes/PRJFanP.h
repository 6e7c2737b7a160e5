// What a fan says of its air, its power and its noise: the attribute that the fan keeps for itself. At another speed
// than the nominal one, which the derating factor gives, the fan laws tell its flow, pressure, power and noise.
#pragma once

#include <iosfwd>
#include <vector>

#include "attributes/FanCurve.h"
#include "attributes/PartAttribute.h"
#include "base/Vector3D.h"
#include "records/FanRecord.h"

class AttributeDump;
class PRJTransfObj;
namespace zyndata {
class FanDataSet;
}  // namespace zyndata

class PRJFanP : public PartAttribute<PRJFanP, FanRecord, &ZYNVisitor::visitPRJFanP>, public FanCurve {
  using R = FanRecord;

 public:
  // Both diameters are here as the last record had them. The fan writes its own over those of `toRecord`.
  static constexpr std::tuple own{&R::fanType,           &R::hubDiameter,    &R::outerDiameter,    &R::flowType,
                                  &R::flowRate,          &R::flowRateUnit,   &R::pressure,         &R::pressureUnit,
                                  &R::swirlType,         &R::swirlDirection, &R::swirlSpeed,       &R::swirlSpeedUnit,
                                  &R::inputPower,        &R::inputPowerUnit, &R::failed,           &R::flowDirection,
                                  &R::direction,         &R::freeAreaRatio,  &R::spreadAngle,      &R::spreadAngleUnit,
                                  &R::operatingPressure, &R::twistAngle,     &R::twistAngleUnit,   &R::swirlAngle,
                                  &R::swirlAngleUnit,    &R::axisFlowRate,   &R::axisFlowRateUnit, &R::axisPressure,
                                  &R::axisPressureUnit,  &R::powerOn,        &R::deratingFactor,   &R::noise};

  // The transient is the one given, whatever the record names.
  explicit PRJFanP(const FanRecord& record, PRJTransientP* transient = nullptr);
  void setFromRecord(const FanRecord& record, PRJTransientP* transient = nullptr);
  FanRecord& toRecord(FanRecord& record) const;

  uint32_t getFanType() const { return data.fanType; }
  bool isRectangular() const { return data.fanType != 0; }
  float getHubDiameter() const;
  float getOuterDiameter() const;
  uint32_t getFlowType() const { return data.flowType; }
  float getFlowRate() const { return runsByCurve() ? data.axisFlowRate : data.flowRate; }
  float getPressure() const { return runsByCurve() ? data.axisPressure : data.pressure; }
  uint32_t getSwirlType() const { return data.swirlType; }
  uint32_t getSwirlDirection() const { return data.swirlDirection; }
  float getSwirlSpeed() const { return data.swirlSpeed; }
  float getSwirlAngle() const { return data.swirlAngle; }
  float getTwistAngle() const { return data.twistAngle; }
  uint32_t getFlowDirection() const { return data.flowDirection; }
  Vector3D getDirectionVector() const { return {data.direction[0], data.direction[1], data.direction[2]}; }
  float getSpreadAngle() const { return data.spreadAngle; }
  float getFreeAreaRatio() const;  // 1 but in the product for rooms
  float getOperatingPressure() const { return data.operatingPressure; }
  void setOperatingPressure(float pressure) { data.operatingPressure = pressure; }
  float getInputPower() const { return data.inputPower; }
  float getNoise() const { return data.noise; }
  bool isPowerOn() const { return data.powerOn != 0; }
  bool hasFailed() const { return data.failed != 0; }

  // At the speed that the fan runs at, a share of the nominal one.
  float getFactor() const { return data.deratingFactor; }
  float getDeratedFlowRate() const { return getFactor() * getFlowRate(); }
  float getDeratedPressure() const { return getFactor() * getFactor() * getPressure(); }
  float getDeratedSwirlSpeed() const { return getFactor() * data.swirlSpeed; }
  float getDeratedPower() const;  // two laws whose numbers an installation may set
  float getDeratedNoise() const;

  void setTransient(PRJTransientP* transient) { attachTransient(transient); }
  void detachTransient() { attachTransient(nullptr); }
  void collectTransients(std::vector<PRJTransientP*>& transients) const;

  // The rows of the fan's list that are the attribute's. They ask the fan for the axis that it is turned about, and
  // tell the context of the data set which fan has a new curve.
  void exchange(zyndata::Exchange& x, zyndata::FanDataSet& set, const PRJTransfObj& fan);
  void fillCurveDataSet(zyndata::DataSet& set) const;  // nothing but a fan curve

  std::ostream& print(std::ostream& stream) const override;

 protected:
  Ends curveEnds() override { return {data.axisFlowRate, data.axisPressure}; }

 private:
  bool runsByCurve() const { return data.flowType == 2; }
  void shareUnits();
  void exchangeFlow(zyndata::Exchange& x, zyndata::FanDataSet& set);
  void exchangeDirection(zyndata::Exchange& x, zyndata::FanDataSet& set, const PRJTransfObj& fan);
  void exchangePower(zyndata::Exchange& x, zyndata::FanDataSet& set);
  void printCurve(AttributeDump& dump, std::ostream& stream) const;
};
