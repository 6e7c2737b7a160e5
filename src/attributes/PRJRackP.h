// What a rack says of its air and its heat.
#pragma once

#include "attributes/PRJRecircDevBaseP.h"

class PRJRackP : public RecircAttribute<PRJRackP, RackRecord, &ZYNVisitor::visitPRJRackP> {
 public:
  using RecircAttribute::RecircAttribute;

  float getRackPower() const { return data.heat.power; }
  uint32_t getThermalType() const override { return 5; }

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
};
