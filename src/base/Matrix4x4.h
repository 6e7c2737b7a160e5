// The homogeneous form of a Transform3D, as programs use it for products with other transforms and for its determinant,
// which is negative when a placement mirrors. Points are rows here too: (p, 1) * M.
#pragma once

#include <array>
#include <compare>
#include <ostream>

#include "base/Transform3D.h"
#include "base/Vector3D.h"

struct Matrix4x4 {
  std::array<double, 16> entries{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};  // row by row

  Matrix4x4() = default;  // the unit matrix
  Matrix4x4(const Transform3D& transform);

  void setIdentity() { *this = Matrix4x4(); }
  double& operator()(int row, int column) { return entries[4 * row + column]; }
  double operator()(int row, int column) const { return entries[4 * row + column]; }

  // With the perspective division; a point that goes to infinity becomes the origin.
  Vector3D transformPoint(const Vector3D& point) const;
  double determinant3x3() const;  // of the upper left block: the part without translation
  // False, and `out` unchanged, for a matrix with a row of zeros.
  bool invert(Matrix4x4& out) const;
  // Ignores the last column. The scale of the result is 1, its matrix holds any stretch.
  void toTransform3D(Transform3D& out) const;

  friend Matrix4x4 operator*(const Matrix4x4& a, const Matrix4x4& b);  // either may be a Transform3D
  // Exact, entry by entry: a key for sorted containers.
  friend auto operator<=>(const Matrix4x4&, const Matrix4x4&) = default;
  friend std::ostream& operator<<(std::ostream& out, const Matrix4x4& matrix);
};
