// A grid as cells and lines.
#include <algorithm>

#include "base/NearlyEqual.h"
#include "grid/PRJGrid.h"
#include "settings/PRJGridPatch.h"

const PRJGridList* PRJGrid::getGridList(int direction) const {
  // Null stands for a direction that is no axis, and callers that accept such a direction turn it
  // into their own answer.
  return axisToIndex(direction) < 0 ? nullptr : &lines_.getGridList(direction);
}

bool PRJGrid::hasBoundary(int direction, Side side) const {
  const PRJGridList* const list = getGridList(direction);
  return list && (side == Side::low ? list->getLowBoundaryFlag() : list->getHighBoundaryFlag());
}

int PRJGrid::getNumCells(int direction) const {
  const PRJGridList* const list = getGridList(direction);
  return std::max((list ? *list : lines_.getGridList(1)).getNumPoints() - 1, 0);
}

int PRJGrid::getNumInteriorCells(int direction) const {
  const PRJGridList* const list = getGridList(direction);
  return list ? std::max(list->getLastInteriorIndex() - list->getFirstInteriorIndex(), 0) : 0;
}

// --- Positions

double PRJGrid::getLinePosition(int line, int direction) const {
  const PRJGridList* const list = getGridList(direction);
  // A line outside the list gives the last one, even when it is below 0, so getCellStart answers
  // for cell 0 with the high end.
  return list ? list->getPosition(line) : 0;
}

float PRJGrid::getCellStart(int cell, int direction) const {
  return static_cast<float>(getLinePosition(cell - 1, direction));
}

float PRJGrid::getCellCentre(int cell, int direction) const {
  return static_cast<float>((getLinePosition(cell - 1, direction) + getLinePosition(cell, direction)) * 0.5);
}

Vector3D PRJGrid::getNodePosition(int i, int j, int k) const {
  return {getLinePosition(i, 1), getLinePosition(j, 2), getLinePosition(k, 3)};
}

Vector3D PRJGrid::getCellCentrePoint(int i, int j, int k) const {
  return {getCellCentre(i, 1), getCellCentre(j, 2), getCellCentre(k, 3)};
}

std::vector<float> PRJGrid::getLinePositions(int direction) const {
  std::vector<float> positions;
  // Needs a direction from 1 to 3, as it is not checked here.
  lines_.getGridList(direction).getInteriorPositions(positions);
  return positions;
}

ZYNDoubleBox PRJGrid::getBox() const {
  Vector3D low, high;
  for (int i = 0; i < 3; ++i) {
    const PRJGridList& list = lines_.getGridList(indexToAxis(i));
    low[i] = list.getFirstInteriorPosition();
    high[i] = list.getLastInteriorPosition();
  }
  return ZYNDoubleBox::fromCorners(low, high, false, 3);
}

bool PRJGrid::containsPosition(int direction, float position) const {
  const PRJGridList* const list = getGridList(direction);
  // Nearly equal is enough, so that a position on a face does not fall outside through rounding.
  return list && atLeastNearly(position, list->getFirstInteriorPosition()) &&
         atLeastNearly(list->getLastInteriorPosition(), position);
}

std::array<int, 3> PRJGrid::findNearestLineIndices(const Vector3D& point) const {
  std::array<int, 3> lines;
  for (int i = 0; i < 3; ++i) lines[i] = getGridList(indexToAxis(i))->findCellIndex(static_cast<float>(point[i]));
  return lines;
}

std::array<int, 3> PRJGrid::findPointIndicesAbove(const Vector3D& point) const {
  std::array<int, 3> lines;
  for (int i = 0; i < 3; ++i) lines[i] = getGridList(indexToAxis(i))->findPointIndexAbove(static_cast<float>(point[i]));
  return lines;
}

// --- Cells of the tree

PRJGridList::Cell PRJGrid::getSmallestCellSize(int direction) const {
  PRJGridList::Cell smallest;
  if (!getGridList(direction)) return smallest;
  for (const PRJGrid& grid : grids(*this)) {
    const PRJGridList::Cell cell = grid.getGridList(direction)->getSmallestCellSize();
    // This grid is taken without comparing, so the start value of `smallest` plays no part. On a
    // tie the grid met first stays.
    if (&grid == this || cell.size < smallest.size) smallest = cell;
  }
  return smallest;
}

PRJGridList::Cell PRJGrid::getLargestCellSize(int direction) const {
  const PRJGridList* const list = getGridList(direction);
  return list ? list->getLargestCellSize() : PRJGridList::Cell();
}

std::int64_t PRJGrid::countCells() {
  // A parent of 10 x 10 x 10 cells with a sub-grid of 4 x 4 x 4 that covers 2 x 2 x 2 of them
  // gives 1000 - 8 + 64 = 1056. The first factor is widened so that the product is not formed in
  // int. Covered cells are taken off for each sub-grid, which counts on sub-grids that share no
  // cells of the parent.
  numCellsTotal_ = std::int64_t{getNumInteriorCells(1)} * getNumInteriorCells(2) * getNumInteriorCells(3);
  for (const auto& subgrid : subgrids_) {
    const ZYNIntBox covered = getObjectCellRange(subgrid->getBox(), FaceIndex::ofLine);
    if (covered.valid) numCellsTotal_ -= covered.cellCount();
    // The call renews the sub-grid's own total as well.
    numCellsTotal_ += subgrid->countCells();
  }
  return numCellsTotal_;
}

void PRJGrid::forEachFinestRow(const VisitRow& visit) const {
  std::vector<ZYNIntBox> covered;
  for (const auto& subgrid : subgrids_) {
    subgrid->forEachFinestRow(visit);
    if (ZYNIntBox cells = getObjectCellRange(subgrid->getBox()); cells.valid) covered.push_back(std::move(cells));
  }
  // Sorted by their first x cell, the boxes can be cut out of a row in one pass from low to high.
  std::ranges::sort(covered, {}, [](const ZYNIntBox& cells) { return cells.lo[0]; });

  std::array<int, 3> first, last;
  for (int i = 0; i < 3; ++i) {
    first[i] = getGridList(indexToAxis(i))->getFirstInteriorIndex() + 1;
    last[i] = getGridList(indexToAxis(i))->getLastInteriorIndex();
  }
  std::vector<const ZYNIntBox*> inLayer;
  for (int k = first[2]; k <= last[2]; ++k) {
    inLayer.clear();
    for (const ZYNIntBox& cells : covered) {
      // Filtering by layer once saves the test in each row and keeps the x order. The pointers
      // stay good because `covered` no longer grows.
      if (cells.lo[2] <= k && k <= cells.hi[2]) inLayer.push_back(&cells);
    }
    for (int j = first[1]; j <= last[1]; ++j) {
      // The first cell of the row not yet dealt with. With cells 1 to 10 and boxes over 3 to 5 and
      // 7 to 8, the visits are 1 to 2, 6 to 6 and 9 to 10.
      int next = first[0];
      for (const ZYNIntBox* cells : inLayer) {
        if (j < cells->lo[1] || j > cells->hi[1]) continue;
        if (next < cells->lo[0]) visit(*this, next, cells->lo[0] - 1, j, k);
        // The maximum keeps `next` from moving back when a box ends before an earlier one: after 3
        // to 8, a box over 4 to 5 leaves it at 9.
        next = std::max(next, cells->hi[0] + 1);
      }
      if (next <= last[0]) visit(*this, next, last[0], j, k);
    }
  }
}

// --- Single lines

bool PRJGrid::hasKeyPointAt(int direction, float position) const {
  const PRJGridList* const list = getGridList(direction);
  return list && list->hasKeyPointAt(position);
}

std::optional<PRJGrid::KeyPointOwner> PRJGrid::getKeyPointOwner(int direction, float position) const {
  for (const PRJGrid& grid : grids(*this)) {
    const auto point = grid.lines_.getGridList(direction).getKeyPointSerialAt(position);
    if (point) return KeyPointOwner{grid.sourceSerial, *point, grid.gridId};
  }
  return std::nullopt;
}

bool PRJGrid::hasUnownedKeyPoints() const {
  return std::ranges::any_of(std::array{1, 2, 3},
                             [&](int direction) { return lines_.getGridList(direction).hasKeyPointWithoutCreator(); });
}

void PRJGrid::deactivatePointsAt(int direction, float position) {
  // Works on this grid alone, whereas deactivateAllPoints goes through the tree.
  if (points_ == GridFilePoints::all && getGridList(direction)) {
    lines_.getGridList(direction).deactivatePoints(position);
  }
}

void PRJGrid::deactivateAllPoints(int direction) {
  if (!getGridList(direction)) return;
  for (PRJGrid& grid : grids(*this)) {
    if (grid.points_ == GridFilePoints::all) grid.lines_.getGridList(direction).deactivatePoints();
  }
}

void PRJGrid::insertGridLine(int direction, float position) {
  if (!getGridList(direction)) return;
  for (PRJGrid& grid : grids(*this)) {
    PRJGridList& list = grid.lines_.getGridList(direction);
    // Where a key point stands at the position already, the insertion is refused and that point
    // may be switched off. The second step is what brings such a line back.
    list.insertGridPointInside(position, 1e-9f);
    list.reactivateKeyPoint(position, false);  // one that users have switched off
  }
}

bool PRJGrid::canApplyGridPatch(const PRJGridPatch& patch) const {
  const PRJGridList* const list = getGridList(static_cast<int>(patch.getDirection()));
  return list && list->canApplyPatch(patch.getRule());
}

// --- Boxes in cells

ZYNIntBox PRJGrid::getObjectCellRange(const ZYNDoubleBox& box, FaceIndex face) const {
  std::array<PRJGridList::CellRange, 3> cells;
  for (int i = 0; i < 3; ++i) {
    const auto [low, high] = intervalOf(box, i, true);
    cells[i] = getGridList(indexToAxis(i))->getCellRange(low, high);
  }
  if (const int flat = axisToIndex(box.axis); box.planar && flat >= 0) {
    const int cellCount = getNumCells(box.axis);
    int line = getGridList(box.axis)->findCellIndex(static_cast<float>(box.lo[flat]));
    if (face == FaceIndex::ofCell) line = line < 0 ? cellCount : std::min(std::max(line, 1), cellCount);
    cells[flat] = {line, line};
  }
  const auto& [x, y, z] = cells;
  // Side 3 puts a flat box on the high side of its cells. A volume gets axis 3 too, so `planar`
  // has to be tested before the axis is used.
  return {x.first, x.last, y.first, y.last, z.first, z.last, box.planar ? 3 : 0, box.planar ? box.axis : 3};
}

ZYNIntBox PRJGrid::getObjectCellBox(const ZYNDoubleBox& box) const {
  const ZYNIntBox cells = getObjectCellRange(box, FaceIndex::ofLine);
  std::array<int, 3> low = cells.lo;
  for (int i = 0; i < 3; ++i) low[i] -= !(cells.planar && cells.axis == indexToAxis(i));
  return {low[0], cells.hi[0], low[1], cells.hi[1], low[2], cells.hi[2], cells.side, cells.axis};
}

ZYNIntBox PRJGrid::getRegionCellBox(const TaggedBox& region) const {
  if (region.tag == TaggedBox::region) return getObjectCellRange(region.box);
  const int flat = axisToIndex(region.box.axis);
  if (region.tag != TaggedBox::face || !region.box.planar || flat < 0) return {};
  const PRJGridList& list = *getGridList(region.box.axis);
  const auto position = static_cast<float>(region.box.lo[flat]);
  int layer = list.findCellIndex(position);
  if (layer < 0) return {};
  if (std::abs(position - list.getPosition(layer)) < list.getCurrentTolerance()) ++layer;
  // A face on the last line has no cell above it.
  if (layer > getNumCells(region.box.axis)) return {};
  ZYNIntBox cells = getObjectCellRange(region.box);
  cells.lo[flat] = cells.hi[flat] = layer;
  return cells;
}

ZYNDoubleBox PRJGrid::getCellBoxExtent(const ZYNIntBox& cells) const {
  Vector3D low, high;
  for (int i = 0; i < 3; ++i) {
    low[i] = getCellStart(cells.lo[i], indexToAxis(i));
    high[i] = getLinePosition(cells.hi[i], indexToAxis(i));
  }
  if (const int flat = axisToIndex(cells.axis); cells.planar && flat >= 0) {
    low[flat] = high[flat] = cells.side == 1 ? low[flat] : high[flat];
  }
  return ZYNDoubleBox::fromCorners(low, high, cells.planar, cells.axis);
}

ZYNDoubleBox PRJGrid::getObjectCellExtent(const ZYNDoubleBox& box) {
  const ZYNIntBox cells = getObjectCellRange(box, FaceIndex::ofLine);
  return cells.valid ? getCellBoxExtent(cells) : ZYNDoubleBox();
}
