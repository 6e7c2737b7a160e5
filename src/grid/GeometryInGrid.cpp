// What primitives do with the lines and cells of a grid, which they know by name only.
#include "geometry/PRJHole.h"
#include "geometry/PRJResistanceCuboid.h"
#include "grid/PRJGrid.h"
#include "grid/PRJKeyPointList.h"

ZYNIntBox PRJResistanceCuboid::getCellIndexBox(const PRJGrid& grid) {
  return grid.getObjectCellRange(getGlobalBox(), PRJGrid::FaceIndex::ofLine);
}

// Puts two lines around a narrow slot that no line crosses, so that it lies within one cell. With
// a cell size of 1 and a slot from 4.9 to 5.1 they go in at 4.501 and 5.499.
void PRJHole::addSlotWidthKeyPoints(PRJKeyPointList& lines, float cellSize) {
  const int axis = getSlotWidthAxis(), i = axisToIndex(axis);
  if (i < 0) return;
  PRJGridList& list = lines.getGridList(axis);
  const ZYNDoubleBox slot = getGlobalBox();
  const auto low = static_cast<float>(slot.lo[i]), high = static_cast<float>(slot.hi[i]);
  constexpr double narrow = 0.4, halfCell = 0.499;
  if (high - low > narrow * cellSize) return;

  const int above = list.findPointIndexAbove(high);
  if (above <= 0 || above != list.findPointIndexAbove(low)) return;  // a line crosses the slot
  // Both new lines have to fall between the two lines around the slot. In that example the line
  // below must lie at 4.1 or lower and the one above at 5.9 or higher.
  const bool hasRoom = high - cellSize >= list.getPosition(above - 1) && list.getPosition(above) >= low + cellSize;
  if (!hasRoom) return;
  const float middle = (low + high) * 0.5f;
  for (const double offset : {-halfCell * cellSize, halfCell * cellSize}) {
    list.insert(static_cast<float>(middle + offset), {.isKeyPoint = true, .creator = this});
  }
}
