// The base of the prisms: half of a box, cut along its diagonal. The right-angled edge stands on the prism's own z
// axis, and the sloping face leads from the end of its x to the end of its y.
#pragma once

#include "geometry/SlopedShape.h"

class PRJPrism : public SlopedShape {
 public:
  using SlopedShape::SlopedShape;

  Vector3D getScaledSlopeNormal() const;  // in the prism's own directions
  double getSurfaceArea();                // square metres; 0 unless the prism lies along a global axis

  // In grid/SSSPrismSlopeIterator.cpp.
  std::unique_ptr<SSSBoxCellIterator> createCellIterator(const ZYNIntBox& range, GeomGridInterface& grid) override;
  std::unique_ptr<SSSAbstSlopeIterator> createSlopeCellIterator(const ZYNIntBox& range,
                                                                GeomGridInterface& grid) override;

 protected:
  CGPlane::Points getSlopePoints() const override { return {{{1, 0, 0}, {0, 1, 0}, {1, 0, 1}}}; }
};
