// Walks the model and learns what is to be gridded: each object that takes part is recorded in the root space.
#pragma once

#include "model/ZYNVisitor.h"

class GridRun;

class GenSolGridVisitor final : public ZYNVisitor {
 public:
  enum Pass {
    recording,  // objects enter the root space
    finishing   // before their faces become lines, their inflation boxes start anew
  };
  GenSolGridVisitor(GridRun& run, Pass pass) : run_(run), pass_(pass) {}

  void visitPRJTransfObj(PRJTransfObj& object) override;
  void visitPRJComposite(PRJComposite& composite) override;
  void visitPRJSolidCuboid(PRJSolidCuboid& cuboid) override;
  void visitPRJSourceCuboid(PRJSourceCuboid& cuboid) override;
  void visitPRJNetworkCuboid(PRJNetworkCuboid& cuboid) override;
  void visitPRJRegionCuboid(PRJRegionCuboid& cuboid) override;

 private:
  void record(PRJTransfObj& object);
  void visitWhole(PRJTransfObj& object);

  GridRun& run_;
  Pass pass_;
};
