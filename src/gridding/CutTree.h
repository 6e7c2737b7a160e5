// The cuts that took a box apart, as a tree with its pieces at the ends. It tells which pieces touch each other without
// comparing all of them, so that nobody keeps neighbours up to date while the cutting goes on.
#pragma once

#include <tbb/scalable_allocator.h>

#include <vector>

#include "gridding/CutBox.h"

class CutTree {
 public:
  // The uncut box is part 0. A cut answers the number of the lower part; the upper one has the next.
  int cut(int part, const CutPlane& plane);
  void setPiece(int part, CutBox& piece, int id);  // it is not cut any more
  // Once every piece is set: they get their ids, and those that touch, also at an edge or a corner, become neighbours.
  void linkPieces() const;

 private:
  struct Part {
    double position = 0;
    int axis = -1;  // across which it was cut there; none for a piece
    int next = 0;   // the lower part, or the number of the piece
  };
  struct Bounds;
  struct Piece;
  std::vector<int> findSmallParts() const;
  std::vector<Piece> findPieces(int from, const Bounds& meeting) const;
  void linkPiecesOf(int part) const;

  std::vector<Part, tbb::scalable_allocator<Part>> parts_{{}};
  struct End {
    CutBox* box;
    int id;
  };
  std::vector<End, tbb::scalable_allocator<End>> pieces_;
};
