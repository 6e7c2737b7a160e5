// How air passes a fixed flow: the attribute that the fixed flow keeps for itself and its face refers to. The ambient
// belongs to the project; here its serial and name are enough.
#pragma once

#include <iosfwd>

#include "attributes/GroupIdentities.h"
#include "attributes/PartAttribute.h"
#include "base/Vector3D.h"
#include "records/FixedFlowRecord.h"

class PRJFixedFlowP : public PartAttribute<PRJFixedFlowP, FixedFlowRecord, &ZYNVisitor::visitPRJFixedFlowP>,
                      public GroupIdentities {
  using R = FixedFlowRecord;

 public:
  static constexpr std::tuple own{
      &R::flowType, &R::flowRate,          &R::flowRateUnit,          &R::flowSpeed, &R::flowSpeedUnit,
      &R::flowDir,  &R::supplyTemperature, &R::supplyTemperatureUnit, &R::turbKE,    &R::turbKEUnit,
      &R::turbDiss, &R::turbDissUnit,      &R::flowDirection,         &R::direction, &R::freeAreaRatio,
      &R::ambient,  &R::transparentToSolar};
  using PartAttribute::PartAttribute;

  uint32_t getFlowType() const { return data.flowType; }
  bool isOutflow() const { return data.flowDir == 1; }
  uint32_t getFlowDir() const { return data.flowDir; }
  uint32_t getFlowDirection() const { return data.flowDirection; }
  Vector3D getDirectionVector() const { return {data.direction[0], data.direction[1], data.direction[2]}; }
  float getVolumeFlowRate() const { return data.flowType == 0 ? data.flowRate : 0; }  // 0 unless it is what is given
  float getFlowSpeed() const { return data.flowType == 1 ? data.flowSpeed : 0; }
  // Whether the flow brings a value of the solver's field variable along: turbulence, temperature or a species.
  static bool isSpecifiedVariable(int variable);

  const EntityRecord& getAmbientIdentity() const { return data.ambient; }
  void setAmbient(const PRJEntity* ambient);  // null: none

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  std::ostream& print(std::ostream& stream) const override;
};
