// Walks the model and gives the time steps of a transient solution the moments at which powers, sources and fans
// change.
#pragma once

#include "grid/GridVisitor.h"

class PRJGridList;

class TransientTimeGridVisitor final : public GridVisitor {
 public:
  explicit TransientTimeGridVisitor(PRJGridList& steps) : steps_(steps) {}

  void visitPRJSolidCuboid(PRJSolidCuboid& cuboid) override;
  void visitPRJSolidPrism(PRJSolidPrism& prism) override;
  void visitPRJSolidTet(PRJSolidTet& tet) override;
  void visitPRJSolidInvertedTet(PRJSolidInvertedTet& tet) override;
  void visitPRJSourceCuboid(PRJSourceCuboid& cuboid) override;
  void visitGOFan(GOFan& fan) override;

 private:
  void addHeat(PRJTransfObj& solid);
  void add(PRJTransfObj& object, const PRJTransientP* transient);

  PRJGridList& steps_;
};
