// A via of an imported net: a plated hole that joins two of its layers. The net owns it, and the layers it points to.
// Lengths are metres; what comes from the file is handed over in inches.
#pragma once

#include <array>
#include <cstddef>
#include <iosfwd>
#include <utility>

#include "board/powermap/via_shape.h"

namespace qx {

class layer;

template <std::size_t N>
struct corners {
  std::array<double, N> lower{}, upper{};
};

class via {
 public:
  via(const layer& start, const layer& end, float x, float y, float diameter, float power, float plating);  // inches

  const layer& getStartLayer() const { return *startLayer_; }  // the upper one
  const layer& getEndLayer() const { return *endLayer_; }
  float getStartLayerTop() const;
  float getEndLayerBottom() const;
  float getCentreX() const { return centreX_; }
  float getCentreY() const { return centreY_; }
  float getDiameter() const { return diameter_; }
  float getPower() const { return power_; }       // watts
  double getPlating() const { return plating_; }  // thickness
  double getHoleArea() const { return holeArea_; }
  double getOuterArea() const { return outerArea_; }
  bool isFilled() const { return filled_; }  // the plating leaves no hole

  // The square prism that stands for the via, with the cross-section area of the round one.
  const corners<3>& getBox() const { return box_; }
  corners<2> getFootprint() const;
  corners<3> getHoleBox() const;                // the same for the hole inside the plating
  std::pair<double, double> getZRange() const;  // between power layers; to the middle of a layer without power

  via_shape& getShape() { return shape_; }
  const via_shape& getShape() const { return shape_; }

  void orderLayers();  // by their depth, in a net that is still being read
  void computeBox();   // once the layers have their heights
  void print(std::ostream& out) const;

 private:
  corners<3> boxAround(double halfSide) const;

  const layer *startLayer_, *endLayer_;
  float centreX_, centreY_, diameter_, power_;
  via_shape shape_;
  corners<3> box_;
  double plating_, holeArea_, outerArea_;
  bool filled_;
};

}  // namespace qx
