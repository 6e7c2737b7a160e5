// How air leaves a supply opening: the attribute that the opening keeps for itself and its face refers to.
#pragma once

#include <iosfwd>

#include "attributes/PartAttribute.h"
#include "base/Vector3D.h"
#include "data/AttributeType.h"
#include "records/SupplyOpeningRecord.h"

class PRJSupplyRectangleP
    : public PartAttribute<PRJSupplyRectangleP, SupplyOpeningRecord, &ZYNVisitor::visitPRJProperty> {
 public:
  static constexpr std::tuple own{&SupplyOpeningRecord::flow};
  using PartAttribute::PartAttribute;

  uint32_t getTypeCode() const override { return AttributeType::supplyRectangle; }

  uint32_t getSupplyDirection() const { return data.flow.supplyDirection; }
  Vector3D getDirectionVector() const;
  float getFreeAreaRatio() const { return data.flow.freeAreaRatio; }
  uint32_t getShearDirection() const { return data.flow.shearDirection; }
  uint32_t getMaxVelocityLocation() const { return data.flow.maxVelocityLocation; }
  uint32_t getShearModel() const { return data.flow.shearModel; }
  float getTurbulenceValue(uint32_t variable) const;  // 5 kinetic energy, 6 dissipation rate; 0 for any other

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  std::ostream& print(std::ostream& stream) const override;
};
