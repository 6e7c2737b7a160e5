// Walks the model and learns what is to be gridded. Each object that takes part is recorded in the root space. One with
// a grid of its own offers a space for it to the tree; one whose constraints ask for finer cells around it gets a space
// over these, which only lends its faces.
#pragma once

#include <optional>
#include <string_view>

#include "gridding/GridSpace.h"
#include "gridding/GridVisitor.h"
#include "gridding/NetLines.h"

class GridRun;

class GenSolGridVisitor final : public GridVisitor {
 public:
  enum Pass {
    switchingOff,   // objects without thickness lose their local grids, before anybody counts these
    recording,      // objects enter the root space, and their spaces the tree
    finishing,      // before their faces become lines, their inflation boxes start anew
    recordingOnly,  // without spaces
    tagging,        // as `recording`, but every constraint makes a space
    slotWidths      // nothing but a cell of its own for each narrow slot of a wall
  };
  GenSolGridVisitor(GridRun& run, Pass pass);

  void visitPRJTransfObj(PRJTransfObj& object) override;
#define GRID_OBJECT(Class, spaces, constraints, ...) void visit##Class(Class& object) override;
#include "gridding/GridObjects.def"

 private:
  void record(PRJTransfObj& object);
  void switchOffIfFlat(PRJTransfObj& object) const;
  void addRegion(const PRJTransfObj& object, const char* suffix, const ZYNDoubleBox& box);
  bool needsInflationSpace(PRJTransfObj& object) const;
  void offerLocalizedSpace(PRJTransfObj& object);
  void addInflationSpace(PRJTransfObj& object);
  std::optional<ZYNDoubleBox> clipToDomain(const ZYNDoubleBox& box) const;
  GridSpace& makeSpace(const ZYNDoubleBox& box, PRJTransfObj& creator, GridSpace::Kind kind, std::string_view suffix);

  GridRun& run_;
  const Pass pass_;
  const bool modelHasLocalizedGrids_;
  NetTolerances netTolerances_{};
};
