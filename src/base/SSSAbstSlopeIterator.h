// Walks those cells of a range that a solid with a sloping face fills, or those that the face cuts, and tells of each
// how much of it is open. Open is the side that the face's normal points to; the solid lies on the other.
#pragma once

#include <array>

#include "base/SSSBoxCellIterator.h"

class SSSAbstSlopeIterator : public SSSBoxCellIterator {
 public:
  using Fractions = std::array<double, 3>;  // of a cell's faces, by axis index: 0 covered, 1 open

  // The slope axis is the global one along which the solid's own z runs; the cross axes are the two after it.
  int getSlopeAxis() const { return slopeAxis_; }
  int getFirstCrossAxis() const { return nextAxis(slopeAxis_, 1); }
  int getSecondCrossAxis() const { return nextAxis(slopeAxis_, 2); }

  // The next cell of the range, whatever the solid has of it.
  const CellTriple* nextCell() {
    const CellTriple* const cell = next();
    if (cell) evaluateCell(*cell);
    return cell;
  }
  // The next cell that the face cuts.
  const CellTriple* advance() override {
    const CellTriple* cell = nextCell();
    while (cell && !isCellCut()) cell = nextCell();
    return cell;
  }
  virtual void evaluateCell(const CellTriple& cell) = 0;

  // All that follows is told of the cell that was evaluated last.
  virtual bool isCellInside() const = 0;  // wholly in the solid
  virtual bool isCellOutside() const = 0;
  bool isCellCut() const { return !isCellInside() && !isCellOutside(); }
  virtual double getOpenVolumeFraction() const = 0;
  virtual Fractions getLowFaceFractions() const = 0;
  virtual Fractions getHighFaceFractions() const = 0;
  virtual double getCutFaceArea() const = 0;  // of the sloping face within the cell, square metres
  // Whether the sloping face meets the cell's faces along an axis. Tetrahedra do not tell.
  virtual bool isLowFaceCut(int /*axis*/) const { return false; }
  virtual bool isHighFaceCut(int /*axis*/) const { return false; }

 protected:
  SSSAbstSlopeIterator(const ZYNIntBox& range, int slopeAxis) : SSSBoxCellIterator(range), slopeAxis_(slopeAxis) {}

 private:
  int slopeAxis_;
};
