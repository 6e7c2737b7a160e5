// Walks the model and lays out the lines between the faces of its objects, and in the regions beside them, as their
// grid constraints ask for it. The faces have to be lines by then.
#pragma once

#include "gridding/GridVisitor.h"

class GridRun;

class GridConstVisitor final : public GridVisitor {
 public:
  explicit GridConstVisitor(GridRun& run) : run_(run) {}  // writes into `run.rootLines`

  void visitPRJTransfObj(PRJTransfObj& object) override;
#define GRID_OBJECT(Class, spaces, constraints, ...) void visit##Class(Class& object) override;
#include "gridding/GridObjects.def"

 private:
  // `whole` is the extent of which a constraint may take a share; null where it takes none.
  void layOutLines(PRJTransfObj& object, const ZYNDoubleBox* whole);

  GridRun& run_;
};
