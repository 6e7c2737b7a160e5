#include "smartparts/RectangleOverlap.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "base/NearlyEqual.h"

namespace {

bool shareLength(double aStart, double aEnd, double bStart, double bEnd) {
  const double start = std::max(aStart, bStart), end = std::min(aEnd, bEnd);
  return start < end && !nearlyEqual(start, end);
}

}  // namespace

bool shareArea(const PlaneRectangle& a, const PlaneRectangle& b) {
  return shareLength(a[0], a[1], b[0], b[1]) && shareLength(a[2], a[3], b[2], b[3]);
}

// Goes through them in the order of their starts and compares each with those that have not ended yet. Along the axis
// on which they are shorter, those are few.
std::vector<std::size_t> findOverlaps(std::span<const PlaneRectangle> rectangles) {
  double length = 0, width = 0;
  for (const PlaneRectangle& one : rectangles) {
    if (std::isfinite(one[1] - one[0])) length += one[1] - one[0];
    if (std::isfinite(one[3] - one[2])) width += one[3] - one[2];
  }
  const std::size_t start = length <= width ? 0 : 2, end = start + 1;

  std::vector<std::size_t> order;
  for (std::size_t i = 0; i < rectangles.size(); ++i) {
    if (rectangles[i][start] < rectangles[i][end]) order.push_back(i);  // or it has no area, or is no rectangle
  }
  std::ranges::stable_sort(order, {}, [&](std::size_t i) { return rectangles[i][start]; });

  std::vector<std::size_t> partners(rectangles.size()), open;
  std::iota(partners.begin(), partners.end(), 0);
  for (const std::size_t i : order) {
    std::erase_if(open, [&](std::size_t other) { return rectangles[other][end] <= rectangles[i][start]; });
    for (const std::size_t other : open) {
      const bool areKnown = partners[i] != i && partners[other] != other;
      if (areKnown || !shareArea(rectangles[i], rectangles[other])) continue;
      if (partners[i] == i) partners[i] = other;
      if (partners[other] == other) partners[other] = i;
    }
    open.push_back(i);
  }
  return partners;
}
