/*
 * Tells the packages of a model whether a grid ends inside or beside their networks. A visitor,
 * templated on the kind of tree, walks the model and asks the `isNetworkCut` that fits: one reads
 * the bounds of spaces, the other the boundaries of finished grids. A package without a network is
 * told false.
 */
#include "gridding/NetworkGridMarking.h"

#include <algorithm>

#include "geometry/PRJNetwork.h"
#include "grid/PRJGrid.h"
#include "gridding/GridRun.h"
#include "gridding/SpaceWalks.h"
#include "model/ZYNVisitor.h"
#include "smartparts/electronics/GONetwork.h"
#include "smartparts/electronics/SmartAssembly.h"

bool isNetworkCut(const ZYNDoubleBox& network, GridSpace& root) {
  const BoxBounds bounds = boundsOf(network, root.run.rules);
  return std::ranges::any_of(preorder(root), [&](const GridSpace& space) {
    const BoxOverlap overlap = classifyBoxOverlap(bounds, space.grid.bounds);
    // The network is the first box, so `contains` means a grid inside it. A grid that encloses the
    // network with room to spare does not count.
    return overlap.contains() || overlap.touches() || overlap.relation == BoxRelation::partial;
  });
}

namespace {

// With the next cell on each side, where the grid has one.
ZYNDoubleBox widenByOneCell(const PRJGrid& grid, const ZYNDoubleBox& box) {
  ZYNIntBox cells = grid.getObjectCellRange(box, PRJGrid::FaceIndex::ofLine);
  if (!cells.valid) return box;
  for (int i = 0; i < 3; ++i) {
    // Cells are numbered from 1, and the range stops at the ends of the grid: of 10 cells, 3 to 5
    // becomes 2 to 6, but 1 to 10 stays.
    cells.lo[i] -= cells.lo[i] > 1;
    cells.hi[i] += cells.hi[i] < grid.getNumCells(indexToAxis(i));
  }
  return grid.getCellBoxExtent({cells.lo[0], cells.hi[0], cells.lo[1], cells.hi[1], cells.lo[2], cells.hi[2], 0, 3});
}

}  // namespace

bool isNetworkCut(const ZYNDoubleBox& network, const PRJGrid& root) {
  return std::ranges::any_of(grids(root), [&](const PRJGrid& grid) {
    // The grid numbered 0 is passed over, so its outer boundary cuts no network.
    return grid.gridId != 0 &&
           (grid.boundaryCutsBox(network, 0) || grid.boundaryCutsBox(widenByOneCell(grid, network), 0));
  });
}

namespace {

template <class Grids>
class NetworkMarker final : public ZYNVisitor {
 public:
  explicit NetworkMarker(Grids& root) : root_(root) {}

  void visitGONetwork(GONetwork& package) override {
    PRJNetwork* const network = package.getNetwork();
    package.prepareNetworkForGrid(network && isNetworkCut(network->getGlobalBox(), root_));
  }
  void visitSmartAssembly(SmartAssembly& assembly) override { assembly.PRJComposite::accept(*this); }

 private:
  Grids& root_;
};

}  // namespace

void markCutNetworks(PRJTransfObj& model, GridSpace& root) {
  NetworkMarker<GridSpace> marker(root);
  model.accept(marker);
}

void markCutNetworks(PRJTransfObj& model, const PRJGrid& root) {
  NetworkMarker<const PRJGrid> marker(root);
  model.accept(marker);
}
