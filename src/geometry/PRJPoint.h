// The base of what has a place but no extent.
#pragma once

#include <array>

#include "model/PRJTransfObj.h"

class PRJPoint : public PRJTransfObj {
 public:
  using PRJTransfObj::PRJTransfObj;

  ZYNDoubleBox getLocalBoundingBox() override { return {0, 0, 0, 0, 0, 0, false, 3}; }

  std::array<float, 3> getPointPosition() const;  // in the parent's frame
  void setPointPosition(const std::array<float, 3>& at) { setPosition({at[0], at[1], at[2]}); }

  void offerSettings(zyndata::LocationDataSet& set) const override;
};
