// How a via is drawn: as a square prism with the cross-section area of the round via. Its via owns it; the point lists
// are built when they are asked for.
#pragma once

#include <vector>

#include "board/powermap/points.h"

namespace qx {

class via;

// √π/4: half the side of the square that has the area of a circle of diameter 1.
inline constexpr float halfSideOfDiameter = 0.44311348f;

class via_shape {
 public:
  void buildFootprint(const via& owner);   // appends the four corners
  void buildWireframe(const via& owner);   // appends one line through all twelve edges
  bool ensureWireframe(const via& owner);  // builds what is still missing
  void appendPoint(float x, float y, float z) { wireframe_.push_back({x, y, z}); }

  const std::vector<point2>& getFootprintPoints() const { return footprint_; }
  const std::vector<point3>& getWireframePoints() const { return wireframe_; }

 private:
  std::vector<point2> footprint_;
  std::vector<point3> wireframe_;
};

}  // namespace qx
