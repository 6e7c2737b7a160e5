/*
 * Works out the box, edges and area of a cuboid whose local frame is the unit cube, be it full or
 * collapsed to a plate. getGlobalEdges starts from the local box, so a collapsed axis drops out
 * there, and measure and applyAreaFactor tell a plate from a box by the number of edges left.
 */
#include "geometry/PRJCuboid.h"

#include <cmath>
#include <limits>
#include <ostream>

#include "base/Axis.h"

std::ostream& PRJCuboid::print(std::ostream& stream) const {
  return Collapsible::print(stream) << "CollapsedTo - " << getCollapsedTo() << "\nCollDirn - " << getCollapseDirection()
                                    << '\n';
}

ZYNDoubleBox PRJCuboid::getLocalBoundingBox() {
  const int to = getCollapsedTo(), direction = getCollapseDirection();
  if (to == 0 || direction == 0) return Collapsible::getLocalBoundingBox();
  Vector3D low, high{1, 1, 1};
  // The collapsed axis gets equal ends: for index 2 and to == 2 the box runs from (0, 0, 0.5) to
  // (1, 1, 0.5).
  if (const int i = axisToIndex(direction); i >= 0) low[i] = high[i] = to == 2 ? 0.5 : to == 3 ? 1 : 0;
  return ZYNDoubleBox::fromCorners(low, high, true, direction);
}

// Requests are settled one after the other, one that is passed over counting as 1. Global ones are compared with the
// others only while these are below a limit.
Vector3D PRJCuboid::settled(const Vector3D& asked, const Vector3D& now, bool global) const {
  const double largest = global ? 1e9 : std::numeric_limits<double>::infinity();
  Vector3D wanted = asked, size = now;
  for (int i = 0; i < 3; ++i) {
    const double length = std::abs(wanted[i]);
    const double one = std::abs(wanted[cyclicIndex(i, 1)]), other = std::abs(wanted[cyclicIndex(i, 2)]);
    // Asking for (1e6, 1e6, 0.001) leaves the third size as it is, since 1e-8 times the hypotenuse
    // of the others is about 0.014.
    const bool isNothing = one < largest && other < largest && 1e-8 * std::hypot(one, other) > length;
    if (wanted[i] < 0 || nearlyZero(length) || isNothing || now[i] == 0) {
      wanted[i] = 1;
    } else {
      size[i] = wanted[i];
    }
  }
  return size;
}

std::vector<Vector3D> PRJCuboid::getGlobalEdges() {
  std::vector<Vector3D> edges;
  const Vector3D size = getLocalBoundingBox().size();
  for (int i = 0; i < 3; ++i) {
    Vector3D edge;
    edge[i] = size[i];
    edge = getGlobalTransform().transformDirection(edge);
    if (edge.length() != 0) edges.push_back(edge);
  }
  return edges;
}

double PRJCuboid::measure(const std::vector<Vector3D>& edges) {
  if (edges.empty()) return 1;
  if (edges.size() == 1) return edges[0].length();
  const Vector3D face = edges[0].cross(edges[1]);
  return edges.size() == 2 ? face.length() : std::abs(face.dot(edges[2]));
}

bool PRJCuboid::applyAreaFactor(double& power) {
  const std::vector<Vector3D> edges = getGlobalEdges();
  const bool isBox = edges.size() == 3;
  // Edges of 2, 3 and 4 at right angles give 2 * (6 + 8 + 12) = 52, while a plate counts with one
  // side.
  power *= isBox ? 2 * (measure({edges[0], edges[1]}) + measure({edges[0], edges[2]}) + measure({edges[1], edges[2]}))
                 : measure(edges);
  return true;
}
