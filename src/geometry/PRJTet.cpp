/*
 * Describes the sloping face of a tetrahedron or of its inverted form, the box without that
 * corner. The slope's points determine the plane, from which come its share of the surface and the
 * intercepts with the grid lines.
 */
#include "geometry/PRJTet.h"

#include <algorithm>

#include "model/GeomGridInterface.h"
#include "records/RecordExchange.h"

CGPlane::Points PRJTet::getSlopePoints() const {
  // These are the three neighbours of the corner (1, 1, 1), which is the one cut off.
  if (isInverted()) return {{{0, 1, 1}, {1, 0, 1}, {1, 1, 0}}};
  return {{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};
}

double PRJTet::getSurfaceArea() {
  const Vector3D size = getGlobalBox().size();
  const double threeFaces = size.x * size.y + size.y * size.z + size.x * size.z;
  // The inverted form has three whole faces and three halves, the other three halves alone: 1.5 or
  // 0.5 times their sum.
  return (isInverted() ? 1.5 : 0.5) * threeFaces + getSlopePlane().getArea();
}

PRJTet::SlopeIntercepts PRJTet::computeSlopeIntercepts(const ZYNIntBox& range, const GeomGridInterface& grid) const {
  // Each pair names the outer and the inner loop. Readers of the flat lists must count in the same
  // order: along z, the x index runs fastest.
  constexpr int across[3][2] = {{1, 2}, {0, 2}, {1, 0}};
  const CGPlane slope = getSlopePlane();
  SlopeIntercepts intercepts;
  for (int along = 0; along < 3; ++along) {
    const auto [outer, inner] = across[along];
    const auto low = [&](int i) { return std::max(range.lo[i], 0); };
    Vector3D at;
    at[along] = grid.getLinePosition(low(along), along + 1);
    const double delta = grid.getLinePosition(range.hi[along], along + 1) - at[along];
    for (int i = low(outer); i <= range.hi[outer]; ++i) {
      at[outer] = grid.getLinePosition(i, outer + 1);
      for (int j = low(inner); j <= range.hi[inner]; ++j) {
        at[inner] = grid.getLinePosition(j, inner + 1);
        intercepts[along].push_back(slope.interceptAlongAxis(at, delta, along + 1));
      }
    }
  }
  return intercepts;
}

void PRJTet::exchangeRecords(RecordExchange& x) {
  x("auxValue1", auxValues_[0]);
  x("auxValue2", auxValues_[1]);
}
