#include "geometry/OuterSurface.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <iterator>
#include <string_view>
#include <utility>

#include "geometry/CGPlane.h"
#include "geometry/PRJCuboid.h"

namespace {

// Each as the corners around it in the box of the solid, where 1 stands for a high x, 2 for a high y and 4 for a high
// z.
std::vector<std::string_view> listFaces(PRJTransfObj& solid) {
  switch (solid.getTypeCode()) {
    case TypeCode::solidPrism:
      return {"021", "456", "0154", "0462", "1265"};
    case TypeCode::solidTet:
      return {"021", "014", "042", "124"};
    case TypeCode::solidInvertedTet:
      return {"0231", "0154", "0462", "135", "263", "456", "365"};
    case TypeCode::slopingPlate:
      return {"0176"};
    default:
      break;
  }
  if (!dynamic_cast<const PRJCuboid*>(&solid)) return {};
  constexpr std::string_view box[] = {"0462", "0154", "0231", "1375", "2673", "4576"};
  const int flat = solid.getLocalBoundingBox().flatAxis();
  return flat != 0 ? std::vector{box[flat - 1]} : std::vector(std::begin(box), std::end(box));
}

struct Face {
  std::size_t solid = 0;
  std::vector<Vector3D> corners{};  // counter-clockwise about the normal
  Vector3D normal{};
  double distance = 0;  // of its plane from the origin
};

std::vector<Face> facesOf(PRJTransfObj& solid, std::size_t index, const Vector3D& origin) {
  const ZYNDoubleBox box = solid.getLocalBoundingBox();
  std::vector<Face> faces;
  for (const std::string_view corners : listFaces(solid)) {
    Face& face = faces.emplace_back(Face{.solid = index});
    for (const char corner : corners) {
      const auto at = [&](std::size_t axis) { return ((corner - '0') >> axis & 1 ? box.hi : box.lo)[axis]; };
      face.corners.push_back(solid.toGlobalPoint({at(0), at(1), at(2)}) - origin);
    }
    // Each edge is normalized before, or the faces of a very small solid would have none.
    const Vector3D one = face.corners[1] - face.corners[0], other = face.corners[2] - face.corners[1];
    face.normal = one.normalized().cross(other.normalized()).normalized();
  }
  return faces;
}

// What of a face lies on another one of its plane.
double commonArea(const Face& face, const Face& other) {
  std::vector<Vector3D> common = face.corners;
  for (std::size_t k = 0; k < other.corners.size() && !common.empty(); ++k) {
    const Vector3D &from = other.corners[k], &to = other.corners[(k + 1) % other.corners.size()];
    const Vector3D inwards = other.normal.cross(to - from);
    std::vector<Vector3D> inside;
    for (std::size_t i = 0; i < common.size(); ++i) {
      const Vector3D &at = common[i], &next = common[(i + 1) % common.size()];
      const double here = inwards.dot(at - from), there = inwards.dot(next - from);
      if (here >= 0) inside.push_back(at);
      if ((here < 0) != (there < 0)) inside.push_back(at + (next - at) * (here / (here - there)));
    }
    common = std::move(inside);
  }
  return std::abs(polygonProjectedArea(face.normal, common));
}

// The normals of both sides of a plane lead the same way after this.
bool isReversed(const Vector3D& normal) {
  constexpr double rounding = 1e-6;
  for (int i = 0; i < 3; ++i) {
    if (std::abs(normal[i]) > rounding) return normal[i] < 0;
  }
  return false;
}

}  // namespace

std::vector<double> getOuterAreas(std::span<PRJTransfObj* const> solids) {
  std::vector<double> areas(solids.size());
  std::array<std::vector<Face>, 2> sides;  // of all planes; faces that touch lie on different ones
  double extent = 0;
  for (std::size_t i = 0; i < solids.size(); ++i) {
    std::vector<Face> faces = facesOf(*solids[i], i, solids.front()->getGlobalOrigin());
    Vector3D sum;
    double count = 0;
    for (const Face& face : faces) {
      areas[i] += std::abs(polygonProjectedArea(face.normal, face.corners));
      for (const Vector3D& corner : face.corners) sum += corner, ++count;
    }
    if (faces.size() == 1) continue;
    for (Face& face : faces) {
      const Vector3D fromInside = face.corners[0] - sum / count;
      const bool isOutwards = face.normal.dot(fromInside) > 0, leadsBack = isReversed(face.normal);
      face.distance = face.normal.dot(face.corners[0]) * (leadsBack ? -1 : 1);
      extent = std::max(extent, face.corners[0].length());
      sides[isOutwards != leadsBack].push_back(std::move(face));
    }
  }
  const double tolerance = 1e-7 * extent;
  std::ranges::sort(sides[1], {}, &Face::distance);
  for (const Face& face : sides[0]) {
    auto other = std::ranges::lower_bound(sides[1], face.distance - tolerance, {}, &Face::distance);
    for (; other != sides[1].end() && other->distance <= face.distance + tolerance; ++other) {
      const bool isParallel = std::abs(face.normal.dot(other->normal)) > 1 - 1e-9;
      if (!isParallel || other->solid == face.solid) continue;
      const double shared = commonArea(face, *other);
      areas[face.solid] -= shared;
      areas[other->solid] -= shared;
    }
  }
  for (double& area : areas) area = std::max(area, 0.);
  return areas;
}
