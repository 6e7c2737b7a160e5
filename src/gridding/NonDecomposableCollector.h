// Finds what no grid may cut: fans, fixed flows, networks, openings and their like. Each that has no grid of its own
// gets a space over its inflated box, as far as that lies in the domain, and with it a grid constraint that keeps a
// thin object from falling between two lines. The spaces are the run's, and stand in no tree yet.
//
//   NonDecomposableCollector collector(run, NonDecomposableCollector::decomposition);
//   run.input.root->accept(collector);
//   for (GridSpace* space : collector.spaces) insertSpace(*run.root, *space);
#pragma once

#include <vector>

#include "model/ZYNVisitor.h"

class GridRun;
class GridSpace;

class NonDecomposableCollector final : public ZYNVisitor {
 public:
  enum Mode { decomposition, clustering };
  NonDecomposableCollector(GridRun& run, Mode mode) : run_(run), mode_(mode) {}

  std::vector<GridSpace*> spaces;  // each is the `grid.localizedSpace` of its creator

  bool acceptsChild(PRJTransfObj& object) override;
  void visitGORecircDevBase(GORecircDevBase& device) override;  // which walks its openings without asking
  void visitSmartAssembly(SmartAssembly& assembly) override;    // whose content counts as that of a plain one

 private:
  GridRun& run_;
  Mode mode_;
};
