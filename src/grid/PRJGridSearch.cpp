// Which grid of a tree holds an object, and whether another tree is the same.
#include <algorithm>
#include <cmath>

#include "base/NearlyEqual.h"
#include "grid/BoxIndex.h"
#include "grid/BoxOverlap.h"
#include "grid/PRJGrid.h"
#include "model/PRJComposite.h"

// --- A box and this grid

namespace {

// Whether the interval lies beyond the end of the lines by more than a cell.
bool isFarFrom(const PRJGridList& list, double low, double high) {
  // Both ends are measured with the cell next to them, so the list needs at least two lines.
  const int last = list.getNumPoints() - 1;
  const float first = list.getPosition(0), end = list.getPosition(last);
  // Each limit is the end line moved outward by the width of its own end cell. With lines at 0, 2,
  // 9 and 10 the limits are -2 and 11, and an interval that just reaches one of them is not yet
  // far.
  return high < 2 * first - list.getPosition(1) || low > 2 * end - list.getPosition(last - 1);
}

}  // namespace

// A cheap distance test comes first, then the box and the grid's own box are turned into cell
// indices by the same lookup and compared there. A box for which that lookup finds no valid cells
// is not contained.
bool PRJGrid::cellsContainBox(const ZYNDoubleBox& box, int side) const {
  for (int i = 0; i < 3; ++i) {  // as nearly all grids of a large tree are
    if (isFarFrom(*getGridList(indexToAxis(i)), box.lo[i], box.hi[i])) return false;
  }
  const ZYNIntBox cells = getObjectCellBox(box);
  if (!cells.valid) return false;
  const ZYNIntBox own = getObjectCellBox(getBox());
  if (!own.contains(cells, true)) return false;
  const int flat = axisToIndex(box.axis);
  if (!box.planar || flat < 0) return true;
  // Only a flat box gets here. Side 1 turns it away on the grid's lowest plane across its axis and
  // side 3 on the highest; another side, such as the 0 that several callers pass, accepts both
  // planes.
  return !(side == 1 && cells.lo[flat] == own.lo[flat]) && !(side == 3 && cells.hi[flat] == own.hi[flat]);
}

// Stricter than cellsContainBox, as the object must also keep clear of the outer interior lines.
// With interior indices 1 to 9, a solid object needs cells from 2 to 8, while a flat one may span
// 1 to 9 along its face.
bool PRJGrid::objectFitsCells(const ZYNDoubleBox& box) const {
  const ZYNIntBox cells = getObjectCellBox(box);
  if (!cells.valid) return false;
  for (int i = 0; i < 3; ++i) {
    const int direction = indexToAxis(i);
    const PRJGridList& list = *getGridList(direction);
    const int first = list.getFirstInteriorIndex(), last = list.getLastInteriorIndex();
    const int beyond = cells.planar && cells.axis != direction;  // along a face it may reach the ends
    // An object that starts exactly on the first interior line is let through when the grid has no
    // boundary on that side. One that starts lower still fails the test below.
    const bool atLowEnd = first == cells.lo[i] && !hasBoundary(direction, Side::low);
    const bool atHighEnd = last == cells.hi[i] && !hasBoundary(direction, Side::high);
    if (!atLowEnd && first - beyond >= cells.lo[i]) return false;
    if (!atHighEnd && last + beyond <= cells.hi[i]) return false;
  }
  return true;
}

bool PRJGrid::boxOverlapsCells(const ZYNDoubleBox& box, Flat counts) const {
  ZYNIntBox cells = getObjectCellBox(box);
  if (!cells.valid) {
    // The box reaches out of the grid. If that is so in one direction alone, its face there says where it lies.
    int found = 0;
    for (int i = 0; i < 3; ++i) {
      const double start = getCellStart(1, indexToAxis(i));
      // The face nearer to the start of the grid's cells is tried; on a tie it is the low one.
      const bool isHighNearer = std::abs(box.hi[i] - start) < std::abs(box.lo[i] - start);
      const ZYNIntBox face = getObjectCellBox(box.crossSection(isHighNearer ? 3 : 1, indexToAxis(i)));
      if (!face.valid) continue;
      ++found;
      cells = face;
    }
    if (found != 1) return false;
  }
  const ZYNIntBox shared = getObjectCellBox(getBox()).intersect(cells);
  int spanned = 0;
  // Only directions with a real extent count: a shared range from 3 to 5 does, one from 5 to 5 is
  // mere contact. A solid box needs all three, a flat one or one counted as a face needs two.
  for (int i = 0; i < 3; ++i) spanned += shared.lo[i] < shared.hi[i];
  return spanned >= (counts == Flat::asFace || box.planar ? 2 : 3);
}

// Cut means that the box shares cells with the grid but is not held by it. The side goes to the
// containment test, so a flat box on that end plane can count as cut.
bool PRJGrid::boundaryCutsBox(const ZYNDoubleBox& box, int side) const {
  return boxOverlapsCells(box) && !cellsContainBox(box, side);
}

// The grid with gridId 0 does not count its own boundary. Only direct subgrids are asked, not
// those further down.
bool PRJGrid::boundaryOrSubgridCutsBox(const ZYNDoubleBox& box) const {
  if (gridId != 0 && boundaryCutsBox(box, 0)) return true;
  return std::ranges::any_of(subgrids_, [&](const auto& subgrid) { return subgrid->boundaryCutsBox(box, 0); });
}

bool PRJGrid::boxMeetsGridBoundary(const ZYNDoubleBox& box) const {
  const ZYNDoubleBox own = getBox();
  // A box that the grid contains meets the boundary at once if they share a face plane; otherwise
  // the subgrids decide. The inside relation ends the search without asking them.
  switch (classifyBoxOverlap(own, box, lines_.getRules()).relation) {
    case BoxRelation::same:
    case BoxRelation::partial:
    case BoxRelation::touching:
      return true;
    case BoxRelation::inside:
      return false;
    case BoxRelation::contains:
      if (shareFacePlane(own, box)) return true;
      break;
    default:
      break;
  }
  return std::ranges::any_of(subgrids_, [&](const auto& subgrid) { return subgrid->boxMeetsGridBoundary(box); });
}

bool PRJGrid::isCutByPlane(const Vector3D& point, const Vector3D& normal) const {
  const ZYNDoubleBox box = getBox();
  bool above = false, below = false;
  for (unsigned corner = 0; corner < 8; ++corner) {
    double distance = 0;
    // The three bits of the corner number choose high or low for x, y and z, so corner 5 is high
    // in x and z and low in y. The normal is not scaled to unit length, so the distance grows with
    // it.
    for (int i = 0; i < 3; ++i) distance += ((corner >> i & 1 ? box.hi : box.lo)[i] - point[i]) * normal[i];
    // Corners on the plane count for neither side, so a plane that only touches a face, an edge or
    // a corner does not cut the box.
    if (nearlyZero(distance)) continue;
    (distance > 0 ? above : below) = true;
  }
  return above && below;
}

// --- A grid of the tree

const PRJGrid* PRJGrid::findSubgridAt(float x, float y, float z) const {
  const std::array point{x, y, z};
  const ZYNDoubleBox box = getBox();
  for (int i = 0; i < 3; ++i) {
    // The ends belong to the box. Written as a negation, the test also turns away a coordinate
    // that is not a number.
    if (!(point[i] >= box.lo[i] && point[i] <= box.hi[i])) return nullptr;
  }
  for (const auto& subgrid : subgrids_) {
    // The first subgrid that holds the point wins, so on a face shared by two the stored order
    // decides.
    if (const PRJGrid* const found = subgrid->findSubgridAt(x, y, z)) return found;
  }
  return this;
}

PRJGrid* PRJGrid::findGridOfObject(PRJTransfObj& object) {
  const ZYNDoubleBox own = object.computeGlobalBoundingBox();
  ZYNDoubleBox inDomain;
  // An object wholly outside the root's box has nothing to clip to, so its full box is used for
  // both.
  if (!getRoot().getBox().intersect(inDomain, own)) inDomain = own;
  return findGridOfBox(own, inDomain);
}

// Null means that this grid does not hold the box. Both boxes are handed down because each grid
// chooses for itself: the full one if it has boundaries on all six sides, else the part inside the
// domain.
PRJGrid* PRJGrid::findGridOfBox(const ZYNDoubleBox& own, const ZYNDoubleBox& inDomain) {
  const bool isInside = std::ranges::all_of(std::array{1, 2, 3}, [&](int direction) {
    return hasBoundary(direction, Side::low) && hasBoundary(direction, Side::high);
  });
  const ZYNDoubleBox& box = isInside ? own : inDomain;
  if (!cellsContainBox(box, 0)) return nullptr;
  for (const auto& subgrid : subgrids_) {
    PRJGrid* const found = subgrid->findGridOfBox(own, inDomain);
    // The grid found may lie several levels down and is tested again on every level on the way up.
    // If the object does not fit it, the next subgrid is tried, and this grid is the last resort.
    if (found && found->objectFitsCells(box)) return found;
  }
  return this;
}

// Goes down to the innermost grid, with later subgrids taking precedence. The first one that holds
// the box decides; its siblings are not tried afterwards.
PRJGrid* PRJGrid::findSubgridHoldingObject(const ZYNDoubleBox& box, int side) {
  for (const auto& subgrid : subgrids_ | std::views::reverse) {
    if (!subgrid->cellsContainBox(box, side)) continue;
    PRJGrid* const inner = subgrid->findSubgridHoldingObject(box, side);
    return inner ? inner : subgrid.get();
  }
  return nullptr;
}

namespace {

// Lists the innermost grids whose boundary cuts a box.
struct CutGrids {
  const ZYNDoubleBox& box;
  int side;
  std::vector<GeomGridInterface*> grids{};
  ZYNDoubleBox held{};  // what they have of the box

  // True once they hold the box together; then the search is over.
  bool collect(PRJGrid& grid, bool& found) {
    // Shared by all direct subgrids: if the boundary of one of them cuts the box, this grid is not
    // listed itself.
    bool foundBelow = false;
    for (const auto& subgrid : grid.getSubgrids()) {
      if (collect(*subgrid, foundBelow)) return true;
    }
    if (!grid.boundaryCutsBox(box, side)) return false;
    found = true;
    if (!foundBelow) {
      grids.push_back(&grid);
      if (ZYNDoubleBox part; grid.getBox().intersect(part, box)) uniteBoxes(held, part);
    }
    return held.valid && held.equals(box);
  }
};

}  // namespace

std::vector<GeomGridInterface*> PRJGrid::collectSubgridsHoldingObject(const ZYNDoubleBox& box, int side) {
  // Starting from the innermost holder keeps the search to the part of the tree that matters.
  PRJGrid* const inner = findSubgridHoldingObject(box, side);
  PRJGrid& start = inner ? *inner : *this;
  CutGrids cut{box, side};
  bool found = false;
  // A list that does not cover the whole box is dropped, and the starting grid alone is the
  // answer.
  if (!cut.collect(start, found)) return {&start};
  return cut.grids;
}

bool PRJGrid::ownsObjectGrid(PRJTransfObj& object) const {
  // The cast gives null both for an object without a holder and for a holder that is not a
  // PRJGrid.
  const auto* const holder = dynamic_cast<const PRJGrid*>(object.grid.holder);
  if (!holder || !isWithinGrid(*holder)) return false;
  return gridId == 0 || boxOverlapsCells(object.computeGlobalBoundingBox(), Flat::asFace);
}

// --- Another tree

namespace {

// Lets two lists be compared by their active lines alone. The two end positions are handed over
// without asking whether they are active.
PRJGridList makeActiveLineList(const PRJGridList& list) {
  PRJGridList active(list.getPosition(0), list.getPosition(list.getNumPoints() - 1), list.getDefaultTolerance(), 0);
  for (int i = 0; i < list.getNumPoints(); ++i) {
    if (list.isPointActive(i)) active.insertGridPoint(list.getPosition(i), 1e-10f);
  }
  return active;
}

// Of several with the same box only the first one is compared.
bool matchSolverSubgrids(const PRJGrid& grid, const PRJGrid& other) {
  std::vector<ZYNDoubleBox> boxes;
  for (const auto& candidate : other.getSubgrids()) boxes.push_back(candidate->getBox());
  const BoxIndex index(boxes);
  // The order of the subgrids does not matter. The index only narrows the candidates; the overlap
  // test under the grid's rules decides which box is the same, and a subgrid without a counterpart
  // fails the match.
  return std::ranges::all_of(grid.getSubgrids(), [&](const auto& subgrid) {
    const ZYNDoubleBox box = subgrid->getBox();
    for (const std::size_t number : index.findMeeting(box)) {
      if (classifyBoxOverlap(box, boxes[number], grid.getLines().getRules()).relation != BoxRelation::same) continue;
      return subgrid->matchSolverGrid(*other.getSubgrids()[number]);
    }
    return false;
  });
}

}  // namespace

bool PRJGrid::matchSolverGrid(const PRJGrid& other) const {
  for (int direction = 1; direction <= 3; ++direction) {
    if (makeActiveLineList(*getGridList(direction)) != makeActiveLineList(*other.getGridList(direction))) return false;
  }
  // Subgrids are looked up in one direction only, so without the equal count a third subgrid in
  // the other tree would go unnoticed when this one has two.
  return subgrids_.size() == other.subgrids_.size() && matchSolverSubgrids(*this, other);
}
