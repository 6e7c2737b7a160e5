/*
 * Finds which cells of a tree of nested grids a box takes up, and which solids or finer grids
 * share them. A box is widened to the grid's active lines, and each grid keeps only what its finer
 * grids do not show. `ModelCells` is filled in steps: the tree at construction, then the pieces,
 * then `index`, which the questions about solids and pieces depend on. Overlaps are measured as
 * shares of a box, and shares up to about a hundredth count as none.
 */
#include "ModelCells.h"

#include <algorithm>
#include <functional>
#include <map>
#include <utility>

#include "base/Axis.h"
#include "base/NearlyEqual.h"
#include "geometry/PRJCuboid.h"
#include "grid/BoxCover.h"
#include "grid/PRJGrid.h"

// With a box from 0 to 4 and another from 3 to 10 the overlap is 3 to 4, so the share is 0.25. A
// flat box has no width to divide by: it gets 1 where the other reaches it, else 0.
double shareAlong(int i, const ZYNDoubleBox& other, const ZYNDoubleBox& box) {
  const double low = std::max(box.lo[i], other.lo[i]), high = std::min(box.hi[i], other.hi[i]);
  return box.isFlatAlong(i) ? atLeastNearly(high, low) : std::max(0.0, high - low) / (box.hi[i] - box.lo[i]);
}
double shareOf(const ZYNDoubleBox& other, const ZYNDoubleBox& box) {
  return shareAlong(0, other, box) * shareAlong(1, other, box) * shareAlong(2, other, box);
}
bool meetAlong(int i, const ZYNDoubleBox& a, const ZYNDoubleBox& b) {
  // The larger of both shares counts, so a small box in a large one meets it: 1 mm in 1 m is a
  // share of 0.001 one way but 1 the other.
  return std::max(shareAlong(i, a, b), shareAlong(i, b, a)) > negligibleShare;
}

namespace {

template <class Boxed>
BoxIndex indexOfBoxes(const std::vector<Boxed>& all) {
  std::vector<ZYNDoubleBox> boxes;
  for (const Boxed& one : all) boxes.push_back(one.box);
  return BoxIndex(boxes);
}

}  // namespace

// --- Grids

CellsOfGrid::CellsOfGrid(const PRJGrid& grid, std::size_t outer, int axes)
    : box(grid.getBox()), outer(outer), source(grid.getSourceSerial()) {
  // The grid numbers its axes from 1, `lines_` from 0. With 2 axes there is no entry for z, which
  // `fit` and `findRow` take as nothing to do.
  for (int axis = 1; axis <= axes; ++axis) {
    const PRJGridList& all = *grid.getGridList(axis);
    std::vector<float> active;
    for (int line = 0; line < all.getNumPoints(); ++line) {
      if (all.isPointActive(line)) active.push_back(all.getPosition(line));
    }
    lines_.emplace_back(active, axis);
  }
}

bool CellsOfGrid::fit(int i, ZYNDoubleBox& object) const {
  const auto index = static_cast<std::size_t>(i);
  if (index >= lines_.size()) return true;
  const PRJGridList& lines = lines_[index];
  const bool isFlat = object.isFlatAlong(i);
  const auto low = static_cast<float>(object.lo[index]), high = static_cast<float>(object.hi[index]);
  PRJGridList::CellRange range = lines.getCellRange(low, high);
  // Cell n lies between the lines n - 1 and n. For a flat object first is last + 1, so both bounds
  // below read the same line and the object stays flat.
  if (isFlat) range.first = (range.last = lines.findCellIndex(low)) + 1;
  if (range.first < 1) return false;
  object.lo[index] = std::max<double>(box.lo[index], lines.getPosition(range.first - 1));
  object.hi[index] = std::min<double>(box.hi[index], lines.getPosition(range.last));
  return isFlat ? object.lo[index] <= object.hi[index] : object.lo[index] < object.hi[index];  // else beyond its face
}

CellsOfGrid::Row CellsOfGrid::findRow(int i, const ZYNDoubleBox& cells) const {
  const auto index = static_cast<std::size_t>(i);
  Row row;
  if (index >= lines_.size()) return row;
  const PRJGridList& lines = lines_[index];
  const auto [first, last] =
      lines.getCellRange(static_cast<float>(cells.lo[index]), static_cast<float>(cells.hi[index]));
  for (int cell = std::max(first, 1); cell <= last; ++cell) {
    row.widest = std::max<double>(row.widest, lines.getPosition(cell) - lines.getPosition(cell - 1));
    ++row.count;
  }
  return row;
}

bool CellBlock::joinsFacesOf(const ZYNDoubleBox& object, int i) const {
  const double middle = (box.lo[i] + box.hi[i]) / 2;
  return !object.isFlatAlong(i) && (middle < object.lo[i] || object.hi[i] < middle);
}

CellsOfTree::CellsOfTree(const PRJGrid& root, int axes) {
  std::map<const PRJGrid*, std::size_t> numbers{{nullptr, noGrid}};
  for (const PRJGrid& grid : grids(root)) {
    numbers[&grid] = all.size();
    // Throws unless the outer grid already has its number, so outer grids must come first and the
    // root can have no parent.
    all.emplace_back(grid, numbers.at(grid.getParent()), axes);
  }
  index_ = indexOfBoxes(all);
}

std::vector<CellBlock> CellsOfTree::cellsOf(const ZYNDoubleBox& box) const {
  std::map<std::size_t, std::pair<ZYNDoubleBox, double>> found;  // by grid, with the share that no finer one has
  for (const std::size_t number : index_.findMeeting(box)) {
    const CellsOfGrid& grid = all[number];
    const auto outer = found.find(grid.outer);
    // Only the grid directly outside loses the share, as a still finer one lies within this one.
    // If two finer grids have 0.6 and 0.4 of the cells, nothing is left and the outer block is
    // dropped below.
    if (outer != found.end()) outer->second.second -= shareOf(grid.box, outer->second.first);
    if (ZYNDoubleBox cells = box; grid.fit(0, cells) && grid.fit(1, cells) && grid.fit(2, cells)) {
      found[number] = {cells, 1};
    }
  }
  std::vector<CellBlock> shown;
  for (const auto& [grid, cells] : found) {
    if (cells.second > negligibleShare) shown.push_back({grid, cells.first});
  }
  return shown;
}

// --- Pieces

bool ModelPiece::fillsBox() const {
  auto* const cuboid = dynamic_cast<PRJCuboid*>(object);
  // A unit cube turned by 45 degrees about one axis has a box of volume 2 but a volume of 1
  // itself, so it does not fill it.
  return cuboid && nearlyEqual(PRJCuboid::measure(cuboid->getGlobalEdges()), box.volume());
}

ModelCells::ModelCells(const PRJGrid& root, int axes) : domain(root.getBox()), tree(root, axes) {}

void ModelCells::index() {
  // A finer grid is entered as cells taken from the grid around it, with no owner. `cells_` and
  // `owners_` must keep the same order and length.
  for (const CellsOfGrid& grid : tree.all) cells_.push_back({grid.outer, grid.box});
  owners_.resize(cells_.size());
  for (const ModelPiece& piece : pieces) {
    if (!piece.isSolid) continue;  // thousands of vias can lie in one cell, and take it from nobody
    cells_.insert(cells_.end(), piece.cells.begin(), piece.cells.end());
    // These point into `pieces`, which must not grow or move afterwards.
    owners_.resize(cells_.size(), &piece);
  }
  cellIndex_ = indexOfBoxes(cells_);
  pieceIndex_ = indexOfBoxes(pieces);
}

std::vector<const ModelPiece*> ModelCells::findSolidsIn(const CellBlock& cells) const {
  std::vector<const ModelPiece*> found;
  for (const std::size_t number : cellIndex_.findMeeting(cells.box)) {
    // A piece with several blocks here is listed once for each.
    if (owners_[number]) found.push_back(owners_[number]);
  }
  return found;
}

bool ModelCells::isOfOthers(const CellBlock& cells, const ZYNDoubleBox& box) const {
  const auto meets = [&](const ZYNDoubleBox& other) {
    return meetAlong(0, other, box) && meetAlong(1, other, box) && meetAlong(2, other, box);
  };
  std::vector<std::pair<double, std::size_t>> others;
  double share = 0;
  for (const std::size_t number : cellIndex_.findMeeting(cells.box)) {
    const ModelPiece* const owner = owners_[number];
    // A solid that the box meets in the model is no other, and neither is the piece itself.
    if (cells_[number].grid != cells.grid || (owner && meets(owner->box))) continue;
    others.emplace_back(shareOf(cells_[number].box, cells.box), number);
    share += others.back().first;
  }
  // The sum counts overlaps twice, so it can only be too high: below 0.99 the cells cannot be
  // covered. Two equal blocks of 0.6 sum to 1.2 and pass, but the cover then leaves 0.4.
  if (share < 1 - negligibleShare) return false;
  // Those in each other have the same cells, which count once.
  std::ranges::sort(others, std::greater());
  BoxCover rest(cells.box);
  for (const auto& [most, number] : others) {
    if (rest.left.empty()) return true;
    rest.take(cells_[number].box);
  }
  share = 0;
  for (const ZYNDoubleBox& left : rest.left) share += shareOf(left, cells.box);
  return share < negligibleShare;
}
