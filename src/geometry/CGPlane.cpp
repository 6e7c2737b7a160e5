/*
 * Finds where lines, segments and axis directions meet the plane of three points, and tests points
 * against their triangle. Construction fixes normal and area, and the queries only read.
 * `interceptAlongAxis` goes through `intersectLine` and `intersectParameter` to determinants of
 * the corners, while `intersectSegment` works from the stored normal.
 */
#include "geometry/CGPlane.h"

#include <limits>

#include "base/Axis.h"

// Members are initialised as declared, so `normal_` must stay before `area_`, which reads it.
CGPlane::CGPlane(const Points& points)
    : points_(points), normal_(polygonNormal(points)), area_(polygonProjectedArea(normal_, points)) {}

std::optional<double> CGPlane::intersectParameter(const Vector3D& p, const Vector3D& q) const {
  constexpr double parallel = std::numeric_limits<double>::epsilon();
  const auto& [a, b, c] = points_;
  // The 0 makes the last column a direction: the result is twice the triangle's area times the
  // part of q - p along the normal.
  const double slope = determinant4({1, 1, 1, 0}, {a, b, c, q - p});
  if (-parallel < slope && slope < parallel) return std::nullopt;
  return determinant4({1, 1, 1, 1}, {a, b, c, p}) / slope;
}

std::optional<Vector3D> CGPlane::intersectLine(const Vector3D& p, const Vector3D& q) const {
  const std::optional<double> t = intersectParameter(p, q);
  // t is 0 at p and -1 at q, hence p - q here.
  return t ? std::optional(p + *t * (p - q)) : std::nullopt;
}

std::optional<Vector3D> CGPlane::intersectSegment(const Vector3D& a, const Vector3D& b) const {
  const double along = normal_.dot(b - a), apart = normal_.dot(points_[0] - a);
  if (nearlyZero(along) || nearlyZero(apart)) return std::nullopt;
  const double t = apart / along;
  // Written so that NaN is refused, too.
  if (!(t > 0 && t < 1)) return std::nullopt;
  const Vector3D crossing = a + t * (b - a);
  return crossing == a || crossing == b ? std::nullopt : std::optional(crossing);
}

double CGPlane::interceptAlongAxis(const Vector3D& p, double delta, int axis) const {
  const int i = axisToIndex(axis);
  if (i < 0) return noIntercept;
  Vector3D q = p;
  // The step cancels out: from z = 1 with delta 2 towards the plane z = 0, t is 0.5 and 1 + 0.5 *
  // -2 = 0.
  q[i] += delta;
  const std::optional<Vector3D> crossing = intersectLine(p, q);
  return crossing ? (*crossing)[i] : noIntercept;
}

bool CGPlane::isInsideTriangle(const Vector3D& p, int i, int j) const {
  for (int k = 0; k < 3; ++k) {
    const Vector3D &corner = points_[cyclicIndex(k, 1)], one = points_[k] - corner,
                   other = points_[cyclicIndex(k, 2)] - corner, at = p - corner;
    // Dividing by the signed area makes the test independent of the corners' direction.
    double area = cross2D(one, other, i, j);
    if (nearlyZero(area)) area = 1e-15;
    if (cross2D(at, other, i, j) / area < 0 || cross2D(one, at, i, j) / area < 0) return false;
  }
  return true;
}

double CGPlane::determinant4(const std::array<double, 4>& coefficients, const std::array<Vector3D, 4>& points) {
  constexpr int others[4][3] = {{1, 2, 3}, {0, 2, 3}, {0, 1, 3}, {0, 1, 2}};
  double sum = 0;
  for (int k = 0; k < 4; ++k) {
    if (nearlyZero(coefficients[k])) continue;
    const double term =
        coefficients[k] * determinant3(points[others[k][0]], points[others[k][1]], points[others[k][2]]);
    sum += k % 2 == 0 ? term : -term;
  }
  return sum;
}

Vector3D polygonNormal(std::span<const Vector3D> corners) {
  if (corners.size() < 3) return {};
  return (corners[1] - corners[0]).cross(corners[2] - corners[1]).normalized();
}

double polygonProjectedArea(const Vector3D& normal, std::span<const Vector3D> corners) {
  const std::size_t count = corners.size();
  if (count < 3) return 0;
  Vector3D twice;
  for (std::size_t k = 0; k < count; ++k) {
    const Vector3D &at = corners[k], &next = corners[(k + 1) % count], &last = corners[(k + count - 1) % count];
    twice += {at.y * (next.z - last.z), at.z * (next.x - last.x), at.x * (next.y - last.y)};
  }
  // A 2 by 1 rectangle sums to 4 along its normal, giving 2.
  return 0.5 * normal.dot(twice);
}
