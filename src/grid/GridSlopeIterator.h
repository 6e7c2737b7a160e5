// What the iterators over prisms and tetrahedra share: the plane of the sloping face, and the cell that is looked at,
// in global metres.
#pragma once

#include "base/SSSAbstSlopeIterator.h"
#include "geometry/SlopedShape.h"

class GeomGridInterface;

class GridSlopeIterator : public SSSAbstSlopeIterator {
 public:
  void evaluateCell(const CellTriple& cell) final;

 protected:
  GridSlopeIterator(const ZYNIntBox& range, GeomGridInterface& grid, const SlopedShape& solid);

  virtual void evaluate() = 0;                                                           // the cell that was set
  double distance(const Vector3D& point) const { return normal_.dot(point - onFace_); }  // to the open side

  int slope_, first_, second_;  // the indices of the slope axis and of the cross axes
  Vector3D normal_, onFace_;
  Vector3D low_, size_;  // of the cell

 private:
  GeomGridInterface* grid_;
};

// Passes over all cells but those that lie wholly in the solid.
template <class SlopeIterator>
class InsideCells : public SlopeIterator {
 public:
  using SlopeIterator::SlopeIterator;
  const CellTriple* advance() override {
    const CellTriple* cell = this->nextCell();
    while (cell && !this->isCellInside()) cell = this->nextCell();
    return cell;
  }
};
