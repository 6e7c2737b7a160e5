/*
 * Converts a layer's measures from inches, takes over its cells and raises walls on its traced
 * outlines. The walls copy the height, so measureFromBottom has to come before them.
 */
#include "board/powermap/layer.h"

#include <utility>

#include "board/powermap/net.h"

namespace qx {

layer::layer(std::string name, float position, float thickness)
    : name_(std::move(name)), z_(position * metresPerInch), thickness_(thickness * metresPerInch) {}

void layer::setCells(std::vector<cell_value> cells, std::uint64_t rows, std::uint64_t columns) {
  cells_ = std::move(cells);
  rows_ = rows;
  columns_ = columns;
  // Once a power layer, it stays one, even if an empty list follows.
  carriesCells_ = carriesCells_ || !cells_.empty();
}

// At a depth of 3 in a stack of 10, a layer 2 thick gets the height 5. A second call would restore
// the depth.
void layer::measureFromBottom(float stackDepth) { z_ = stackDepth - (z_ + thickness_); }

void layer::buildWallPolygons(const net& owner) {
  if (!wallPolygons_.empty()) return;
  const float dx = owner.getDx(), dy = owner.getDy(), low = z_, high = z_ + thickness_;
  for (const outline& edge : outlines_) {
    std::vector<point3>& walls = wallPolygons_.emplace_back();
    for (std::size_t i = 1; i < edge.points.size(); ++i) {
      const grid_point &from = edge.points[i - 1], &to = edge.points[i];
      const float x = static_cast<float>(from.x) * dx, y = static_cast<float>(from.y) * dy;
      const float nextX = static_cast<float>(to.x) * dx, nextY = static_cast<float>(to.y) * dy;
      // Five points, the first repeated to close the rectangle. The net's offset is not added.
      walls.insert(walls.end(), {{x, y, low}, {nextX, nextY, low}, {nextX, nextY, high}, {x, y, high}, {x, y, low}});
    }
  }
}

}  // namespace qx
