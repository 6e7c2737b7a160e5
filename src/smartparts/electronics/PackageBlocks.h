// The blocks of which a compact package is built: where each stands and which node of the network it is. Blocks with a
// resistance that the user has entered are as thick as that needs.
#pragma once

#include <vector>

#include "base/Vector3D.h"
#include "smartparts/electronics/Package.h"

struct PackageBlock {
  const char* name = "";
  Vector3D size, position;
  int node = none;  // 0 the junction

  static constexpr int none = -1;  // it lies collapsed on its lower face
};

class PackageBlocks {
 public:
  // Conductivities of the underfill, 0 without one, and of the material of the body.
  PackageBlocks(const CompactComponentRecord& record, double underfill, double body);

  // By the codes 1 to 25; of any other one, it has no more than the footprint of the body.
  const PackageBlock& at(int code) const;
  const std::vector<int>& getCodes() const { return codes_; }  // in their order, with a standoff that may not be made
  bool isMade(int code) const { return !isStandoff(code) || at(code).size.z > 0; }
  Vector3D getJunctionCentre() const;

  static bool isStandoff(int code) { return code >= 15 && code <= 18; }

 private:
  std::vector<PackageBlock> blocks_;  // by code
  std::vector<int> codes_;
};

// The codes alone.
std::vector<int> listBlockCodes(const CompactComponentRecord& record);
