// Where an object stands and how it is turned: a matrix, a uniform scale and a translation. Points are rows, so
//
//   p' = (p * M) * scale + translation
//
// and row i of M is where the unit vector of axis i goes. A * B applies A first. The make operations answer a new
// transform; given no direction or normal they answer the identity. Angles are in degrees, right-handed.
#pragma once

#include <array>
#include <ostream>

#include "base/Vector3D.h"

class Transform3D {
 public:
  using Rows = std::array<Vector3D, 3>;
  using PlainRecord = std::array<double, 13>;  // M row by row, scale, translation

  Transform3D() = default;  // the identity
  Transform3D(const Rows& matrix, const Vector3D& translation, double scale)
      : rows_(matrix), translation_(translation), scale_(scale) {}

  // About a coordinate axis through the origin: 1, 2, 3 or a letter. Any other code gives the identity.
  static Transform3D makeRotation(int axis, double degrees);
  // About the line through `point`. Quarter and half turns are exact: faces land exactly on other faces.
  static Transform3D makeRotation(const Vector3D& direction, const Vector3D& point, double degrees);
  static Transform3D makeRotationFromQuaternion(double x, double y, double z, double w);
  static Transform3D makeTranslation(const Vector3D& offset);
  static Transform3D makeUniformScale(double factor);
  static Transform3D makeScaling(const Vector3D& factors);
  static Transform3D makeMirror(const Vector3D& normal, const Vector3D& point);
  // The quarter turns that lay an object along `axis` in the sense in which its diagonal was drawn.
  static Transform3D makeOrientationFromDiagonal(int axis, const Vector3D& from, const Vector3D& to);

  static Transform3D fromPlainRecord(const PlainRecord& record);
  PlainRecord toPlainRecord() const;
  void setIdentity() { *this = Transform3D(); }
  Transform3D withTranslation(const Vector3D& translation) const { return {rows_, translation, scale_}; }

  const Vector3D& row(int index) const { return rows_[index]; }
  const Vector3D& translation() const { return translation_; }
  double scale() const { return scale_; }

  Vector3D transformPoint(const Vector3D& point) const { return transformDirection(point) + translation_; }
  Vector3D transformDirection(const Vector3D& v) const { return timesMatrix(v) * scale_; }
  // The same without the stretch that the rows of the matrix hold; the uniform scale stays.
  Vector3D transformPointUnscaled(const Vector3D& point) const { return normalizedRotation().transformPoint(point); }
  Vector3D transformDirectionUnscaled(const Vector3D& v) const { return normalizedRotation().transformDirection(v); }

  Vector3D getScaleFactors() const;         // the lengths of the rows
  Vector3D getNonZeroScaleFactors() const;  // 1 in place of nearly nothing
  Transform3D normalizedRotation() const;   // rows of length 1
  Transform3D rotationOnly() const;         // the same without scale and translation

  // A matrix that flattens has no inverse; it is transposed, as a rotation is.
  Transform3D inverse() const;
  Transform3D operator*(const Transform3D& next) const;
  Transform3D& operator*=(const Transform3D& next) { return *this = *this * next; }
  friend bool operator==(const Transform3D& a, const Transform3D& b);  // nearly equal in effect

  // Where a local axis, face or side points globally. What falls on no axis keeps its code.
  struct AxisImage {
    int axis;
    bool reversed;
  };
  AxisImage transformAxis(int axis) const;
  int transformAxisIndex(int index) const { return transformAxis(index + 1).axis - 1; }
  int transformFace(int face) const;            // 1 +x, 2 -x, 3 +y, 4 -y, 5 +z, 6 -z
  int transformSide(int side, int axis) const;  // 1 low, 3 high

  // By axis code; other codes change nothing.
  void flipRow(int axis);
  void flipColumn(int axis);
  void flipTranslation(int axis);

 private:
  Vector3D timesMatrix(const Vector3D& v) const { return v.x * rows_[0] + v.y * rows_[1] + v.z * rows_[2]; }

  Rows rows_{{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};
  Vector3D translation_;
  double scale_ = 1;
};

std::ostream& printTransform3D(std::ostream& out, const Transform3D& transform);
