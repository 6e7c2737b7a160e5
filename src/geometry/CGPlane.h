// A plane through three points, and the triangle between them. By its answers programs find where grids meet sloping
// faces, so the order of the arithmetic counts.
#pragma once

#include <array>
#include <optional>
#include <span>

#include "base/Vector3D.h"

class CGPlane {
 public:
  using Points = std::array<Vector3D, 3>;
  static constexpr double noIntercept = -1e10;

  CGPlane() = default;  // all three points at the origin
  explicit CGPlane(const Points& points);

  const Points& getPoints() const { return points_; }
  // Of unit length; seen against it, the points run counter-clockwise. Points on one line have none.
  const Vector3D& getNormal() const { return normal_; }
  double getArea() const { return area_; }  // of the triangle

  // Where the line through p and q meets the plane, unless it runs beside it: the point, or t for p + t * (p - q).
  std::optional<Vector3D> intersectLine(const Vector3D& p, const Vector3D& q) const;
  std::optional<double> intersectParameter(const Vector3D& p, const Vector3D& q) const;
  // Where the way from a to b crosses the plane, the ends left out.
  std::optional<Vector3D> intersectSegment(const Vector3D& a, const Vector3D& b) const;
  // The coordinate at which the line through p along an axis meets the plane, or `noIntercept`. Any `delta` but 0 does.
  double interceptAlongAxis(const Vector3D& p, double delta, int axis) const;
  // Whether p is in the triangle or on its edge, looking at the coordinates i and j alone.
  bool isInsideTriangle(const Vector3D& p, int i, int j) const;

  // Of the matrix with the coefficients as first row, and the points as the columns below it.
  static double determinant4(const std::array<double, 4>& coefficients, const std::array<Vector3D, 4>& points);
  static double determinant3(const Vector3D& a, const Vector3D& b, const Vector3D& c) { return a.dot(b.cross(c)); }
  static double cross2D(const Vector3D& a, const Vector3D& b, int i, int j) { return a[i] * b[j] - a[j] * b[i]; }

 private:
  Points points_;
  Vector3D normal_;
  double area_ = 0;
};

// Of a flat polygon with its corners in their order. Fewer than three have neither.
Vector3D polygonNormal(std::span<const Vector3D> corners);  // that of the first three
// As it is seen along the normal: negative when the corners run clockwise.
double polygonProjectedArea(const Vector3D& normal, std::span<const Vector3D> corners);
