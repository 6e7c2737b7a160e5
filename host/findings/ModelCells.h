// The cells that each piece of a model has in its finished grid. From these follows what the grid loses: pieces without
// a cell of their own (`GridLosses.cpp`), and solids that touch in the grid alone (`ClosedGaps.h`).
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "base/ZYNBox.h"
#include "grid/BoxIndex.h"
#include "grid/PRJGridList.h"

class PRJGrid;
class PRJTransfObj;

constexpr double negligibleShare = 0.01;  // the lines of a grid are single precision

// How much of a box another one has.
double shareAlong(int i, const ZYNDoubleBox& other, const ZYNDoubleBox& box);
double shareOf(const ZYNDoubleBox& other, const ZYNDoubleBox& box);
bool meetAlong(int i, const ZYNDoubleBox& a, const ZYNDoubleBox& b);

// One grid of the tree, by its own lines that are switched on.
class CellsOfGrid {
 public:
  CellsOfGrid(const PRJGrid& grid, std::size_t outer, int axes);

  const ZYNDoubleBox box;
  const std::size_t outer;  // the number of the grid in which it lies
  const ZYNSerial source;   // the object whose grid it is

  // Makes a box as wide along an axis as its cells are. False: it has none there.
  bool fit(int i, ZYNDoubleBox& object) const;

  // The cells that an object covers along an axis.
  struct Row {
    int count = 0;
    double widest = 0;
  };
  Row findRow(int i, const ZYNDoubleBox& cells) const;

 private:
  std::vector<PRJGridList> lines_;  // by axis; in a flat model nothing goes by those of z
};

struct CellBlock {
  std::size_t grid;
  ZYNDoubleBox box;

  // Whether both faces of a box lie on one line of the grid. It has a cell beside that line then, and does not reach
  // the middle of it.
  bool joinsFacesOf(const ZYNDoubleBox& object, int i) const;
};

class CellsOfTree {
 public:
  CellsOfTree(const PRJGrid& root, int axes);

  static constexpr std::size_t noGrid = SIZE_MAX;
  std::vector<CellsOfGrid> all;  // each before those in it

  std::vector<CellBlock> cellsOf(const ZYNDoubleBox& box) const;  // in each grid that shows some of it

 private:
  BoxIndex index_;
};

// What a part, or a primitive that stands alone, has in the grid.
struct ModelPiece {
  std::size_t part;  // of all that users have made, the number of that to which it belongs
  PRJTransfObj* object;
  ZYNDoubleBox box, boxOfPart;
  bool isSolid, isHole;
  std::vector<CellBlock> cells;
  bool isAsDrawn = false;  // neither lost nor much thicker in the grid

  bool fillsBox() const;  // not so a prism, or what is turned by an odd angle
};

class ModelCells {
 public:
  ModelCells(const PRJGrid& root, int axes);

  const ZYNDoubleBox domain;
  const CellsOfTree tree;
  std::vector<ModelPiece> pieces;

  void index();  // once all pieces are there; then the others can be asked
  std::vector<std::size_t> findMeeting(const ZYNDoubleBox& box) const { return pieceIndex_.findMeeting(box); }
  std::vector<const ModelPiece*> findSolidsIn(const CellBlock& cells) const;
  // Whether others have all of these cells: the solids that a box does not meet in the model, and the finer grids.
  bool isOfOthers(const CellBlock& cells, const ZYNDoubleBox& box) const;

 private:
  BoxIndex pieceIndex_, cellIndex_;
  std::vector<CellBlock> cells_;           // of all solids, and what finer grids have of others
  std::vector<const ModelPiece*> owners_;  // of these; null for a finer grid
};
