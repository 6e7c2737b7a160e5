// The base of what has a place but no extent.
#pragma once

#include <array>

#include "model/PRJTransfObj.h"

class PRJPoint : public PRJTransfObj {
 public:
  using PRJTransfObj::PRJTransfObj;

  ZYNDoubleBox getLocalBoundingBox() override { return {0, 0, 0, 0, 0, 0, false, 3}; }

  // In the parent's frame.
  std::array<float, 3> getPointPosition() const {
    const Vector3D at = getRelativeOrigin();
    return {static_cast<float>(at.x), static_cast<float>(at.y), static_cast<float>(at.z)};
  }
  void setPointPosition(const std::array<float, 3>& at) { setPosition({at[0], at[1], at[2]}); }

  void offerSettings(zyndata::LocationDataSet& set) const override;
};
