// The base of the two solids into which a plane through three corners cuts a box: the tetrahedron, with its right angle
// at the origin, and the inverted one, a box without the corner opposite to that.
#pragma once

#include <vector>

#include "data/TypeCode.h"
#include "geometry/SlopedShape.h"

class PRJTet : public SlopedShape {
 public:
  using SlopedShape::SlopedShape;

  double getSurfaceArea();  // square metres; the legs have to lie along the global axes

  // In grid/SSSTetSlopeIterator.cpp.
  std::unique_ptr<SSSBoxCellIterator> createCellIterator(const ZYNIntBox& range, GeomGridInterface& grid) override;
  std::unique_ptr<SSSAbstSlopeIterator> createSlopeCellIterator(const ZYNIntBox& range,
                                                                GeomGridInterface& grid) override;

  // Where the lines of a grid through a range of cells meet the sloping face, as `CGPlane::interceptAlongAxis` answers:
  // those along x by their y and z, those along y by x and z, those along z by y and x, the last one running fastest.
  using SlopeIntercepts = std::array<std::vector<double>, 3>;
  SlopeIntercepts computeSlopeIntercepts(const ZYNIntBox& range, const GeomGridInterface& grid) const;

  // Two values that the host keeps with a tetrahedron.
  float getAuxValue1() const { return auxValues_[0]; }
  float getAuxValue2() const { return auxValues_[1]; }
  void setAuxValue1(float value) { auxValues_[0] = value; }
  void setAuxValue2(float value) { auxValues_[1] = value; }

  void exchangeRecords(RecordExchange& x) override;

 protected:
  CGPlane::Points getSlopePoints() const override;

 private:
  bool isInverted() const { return getTypeCode() == TypeCode::solidInvertedTet; }

  std::array<float, 2> auxValues_{};
};
