// An equipment rack: it draws cool air in and blows it out warmer.
#pragma once

#include "attributes/PRJRackP.h"
#include "smartparts/GORecircDevBase.h"

class GORack : public RecircDevice<GORack, PRJRackP, RackRecord, TypeCode::rack, &ZYNVisitor::visitGORack,
                                   &ZYNVisitor::leaveGORack> {
 public:
  static constexpr const char* primitiveName = "RackPrimitive";
  using RecircDevice::RecircDevice;

  bool getTotalPower(double& power, PowerMemo* = nullptr) override {  // always, even when it is 0
    power = getRecircAttribute().getRackPower();
    return true;
  }
};
