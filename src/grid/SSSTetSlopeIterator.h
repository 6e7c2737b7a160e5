// The cells that the sloping face of a tetrahedron cuts, of either kind. What is open of a cell is added up from
// samples, ten along each of its sides.
#pragma once

#include "grid/GridSlopeIterator.h"

class PRJTet;

class SSSTetSlopeIterator : public GridSlopeIterator {
 public:
  SSSTetSlopeIterator(const ZYNIntBox& range, GeomGridInterface& grid, const PRJTet& tet);

  bool isCellInside() const override { return openVolume_ < 0.001; }
  bool isCellOutside() const override { return openVolume_ > 0.999; }
  double getOpenVolumeFraction() const override { return openVolume_; }
  Fractions getLowFaceFractions() const override { return openLow_; }
  Fractions getHighFaceFractions() const override { return openHigh_; }
  double getCutFaceArea() const override;

 private:
  void evaluate() override;
  double solidLength(const Vector3D& start, int along) const;
  double solidArea(Vector3D start, int across, int along) const;

  double openVolume_ = 0;
  Fractions openLow_{}, openHigh_{};
};

using SSSTetCellIterator = InsideCells<SSSTetSlopeIterator>;
