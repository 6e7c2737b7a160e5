// The cells that the sloping face of a prism cuts. A prism is the same all along its slope axis, so what is open of a
// cell follows from the four corners of its cross-section.
#pragma once

#include "grid/GridSlopeIterator.h"

class PRJPrism;

class SSSPrismSlopeIterator : public GridSlopeIterator {
 public:
  SSSPrismSlopeIterator(const ZYNIntBox& range, GeomGridInterface& grid, const PRJPrism& prism);

  bool isCellInside() const override;
  bool isCellOutside() const override;
  double getOpenVolumeFraction() const override { return getHighFaceFractions()[slope_]; }
  Fractions getLowFaceFractions() const override;
  Fractions getHighFaceFractions() const override;
  double getCutFaceArea() const override;
  bool isLowFaceCut(int axis) const override;
  bool isHighFaceCut(int axis) const override;

  // Of the cross-section, from those of the faces around it.
  double getFaceFraction(const Fractions& low, const Fractions& high) const;
  // Which faces the slope leads through: 1 both low ones, 2 both high ones, 3 two on the same axis, 0 one of each.
  struct CutFaces {
    int kind, firstAxis, secondAxis;
  };
  CutFaces classifyCutFaces() const;

 private:
  void evaluate() override;
  Fractions edgeFractions(int side) const;  // without that of the cross-section
  bool isFaceCut(int axis, int side) const;
  bool risesAgainst() const {
    return normal_[first_] * normal_[second_] < 0;
  }  // along one cross axis, falls along the other

  // How far the corners of the cross-section lie outside, [first][second]: 0 low, 1 high. A slope that rises along both
  // axes has its extremes in 00 and 11, any other in 01 and 10.
  double corners_[2][2] = {};
  double tolerance_ = 0;  // a corner nearer than that counts as on the face
};

using SSSPrismCellIterator = InsideCells<SSSPrismSlopeIterator>;
