/*
 * Builds, combines and applies placements that consist of matrix rows, a uniform scale and a
 * translation. The make operations start from the identity and overwrite just the parts they need.
 * Composition and inversion first settle the matrix and the scale, then send the translation
 * through them. Codes of axes, faces and sides are mapped by the direction in which the matching
 * row points, with the sign of the scale included.
 */
#include "base/Transform3D.h"

#include <cmath>
#include <numbers>
#include <utility>

#include "base/Axis.h"

namespace {

using Rows = Transform3D::Rows;

struct SineAndCosine {
  double sine, cosine;
};

// The cosine of 90 degrees comes out near 6e-17 rather than 0, since pi is rounded. A caller that
// needs exact quarter turns has to snap the results.
SineAndCosine ofDegrees(double degrees) {
  const double angle = degrees * std::numbers::pi / 180;
  return {std::sin(angle), std::cos(angle)};
}

// What is nearly 0, 1 or -1 becomes exactly that.
double snapped(double value) {
  for (const double exact : {0.0, 1.0, -1.0}) {
    if (nearlyEqual(value, exact)) value = exact;
  }
  return value;
}

// A divisor for the row. Dividing by nearly nothing would wipe the row out to zero, whereas 1
// leaves it as it is.
double lengthOrOne(const Vector3D& row) {
  const double length = row.length();
  return nearlyZero(length) ? 1 : length;
}

Rows transposed(const Rows& m) {
  return {{{m[0].x, m[1].x, m[2].x}, {m[0].y, m[1].y, m[2].y}, {m[0].z, m[1].z, m[2].z}}};
}

// Compares each pair of rows once: the dot product must be 1 for a row with itself and 0
// otherwise. Handedness is not tested, so mirrors pass, and the negated comparison turns NaN away.
bool isOrthonormal(const Rows& m) {
  constexpr double rounding = 1e-13;
  for (int i = 0; i < 3; ++i) {
    for (int j = 0; j <= i; ++j) {
      if (!(std::abs(m[i].dot(m[j]) - (i == j)) <= rounding)) return false;
    }
  }
  return true;
}

// Transposing keeps rotations and mirrors exact. A matrix that flattens is transposed too, as it has no inverse.
Rows inverted(const Rows& m) {
  if (isOrthonormal(m)) return transposed(m);
  // The cross products of the rows, divided by the determinant, are the columns of the inverse,
  // hence the transposition at the end.
  Rows columns{m[1].cross(m[2]), m[2].cross(m[0]), m[0].cross(m[1])};
  const double determinant = m[0].dot(columns[0]);
  const double largest = m[0].length() * m[1].length() * m[2].length();
  // The product of the row lengths is the largest determinant such rows can have, which makes the
  // test relative. A stretch of 0.001 on each axis has a determinant of 1e-9 and is still
  // inverted.
  if (std::abs(determinant) <= 1e-14 * largest) return transposed(m);
  for (Vector3D& column : columns) column *= 1 / determinant;  // "/=" would take a micrometre's volume for zero
  return transposed(columns);
}

}  // namespace

Transform3D Transform3D::makeRotation(int axis, double degrees) {
  const int index = axisToIndex(axis > 3 ? axisOfLetter(static_cast<char>(axis)) : axis);
  Transform3D rotation;
  if (index < 0) return rotation;
  const auto [sine, cosine] = ofDegrees(degrees);
  const int next = cyclicIndex(index, 1), last = cyclicIndex(index, 2);
  // For the z axis, next is 0 and last is 1, so row 0 becomes (cosine, sine, 0) and 90 degrees
  // take x to y.
  rotation.rows_[next][next] = rotation.rows_[last][last] = cosine;
  rotation.rows_[next][last] = sine;
  rotation.rows_[last][next] = -sine;
  return rotation;
}

Transform3D Transform3D::makeRotation(const Vector3D& direction, const Vector3D& point, double degrees) {
  Transform3D rotation;
  if (nearlyZero(direction.length())) return rotation;
  auto [sine, cosine] = ofDegrees(degrees);
  sine = snapped(sine);
  cosine = snapped(cosine);
  const Vector3D n = direction.normalized();
  const double u = 1 - cosine;
  // Rodrigues' formula, transposed because points are rows. For the direction (0, 0, 1) it gives
  // the same matrix as the turn about z above.
  rotation.rows_ = {{{n.x * n.x * u + cosine, n.x * n.y * u + n.z * sine, n.x * n.z * u - n.y * sine},
                     {n.x * n.y * u - n.z * sine, n.y * n.y * u + cosine, n.y * n.z * u + n.x * sine},
                     {n.x * n.z * u + n.y * sine, n.y * n.z * u - n.x * sine, n.z * n.z * u + cosine}}};
  // Makes the point map to itself. A half turn about z through (1, 0, 0) takes it to (-1, 0, 0),
  // so the translation is (2, 0, 0).
  rotation.translation_ = point - rotation.timesMatrix(point);
  return rotation;
}

Transform3D Transform3D::makeRotationFromQuaternion(double x, double y, double z, double w) {
  const double norm = std::sqrt(x * x + y * y + z * z + w * w);
  Transform3D rotation;
  // The parts are divided by the norm, so the quaternion need not have length 1. A norm of zero or
  // NaN gives the identity.
  if (!(norm > 0)) return rotation;
  for (double* part : {&x, &y, &z, &w}) *part /= norm;
  rotation.rows_ = {{{1 - 2 * (y * y + z * z), 2 * (x * y + z * w), 2 * (x * z - y * w)},
                     {2 * (x * y - z * w), 1 - 2 * (z * z + x * x), 2 * (y * z + x * w)},
                     {2 * (x * z + y * w), 2 * (y * z - x * w), 1 - 2 * (y * y + x * x)}}};
  return rotation;
}

Transform3D Transform3D::makeTranslation(const Vector3D& offset) {
  Transform3D translation;
  translation.translation_ = offset;
  return translation;
}

Transform3D Transform3D::makeUniformScale(double factor) {
  Transform3D scaling;
  scaling.scale_ = factor;
  return scaling;
}

// These factors go into the matrix and show as row lengths, which normalizedRotation() removes.
// The factor of makeUniformScale() is held in scale_ and survives it.
Transform3D Transform3D::makeScaling(const Vector3D& factors) {
  Transform3D scaling;
  for (int i = 0; i < 3; ++i) scaling.rows_[i][i] = factors[i];
  return scaling;
}

Transform3D Transform3D::makeMirror(const Vector3D& normal, const Vector3D& point) {
  const Vector3D n = normal.normalized();
  Transform3D mirror;
  // Subtracts twice the part along the normal. A zero normal stays zero when normalized, so the
  // identity remains.
  for (int i = 0; i < 3; ++i) {
    for (int j = 0; j < 3; ++j) mirror.rows_[i][j] -= 2 * n[i] * n[j];
  }
  // For the plane x = 3 the translation is (6, 0, 0), and a point at x = 3 goes to -3 + 6 = 3.
  mirror.translation_ = 2 * n.dot(point) * n;
  return mirror;
}

Transform3D Transform3D::makeOrientationFromDiagonal(int axis, const Vector3D& from, const Vector3D& to) {
  // The turn about the upright line through the middle, by the signs of the diagonal in the plane across the axis.
  struct Turn {
    int first, second;
    double secondNegative, bothNegative, firstNegative;
  };
  // One row for each axis index: the two coordinates across the axis, then the degrees for each
  // combination of negative signs.
  static constexpr Turn turns[] = {{1, 2, 90, 180, 270}, {0, 2, 270, 180, 90}, {0, 1, 270, 180, 90}};
  const int index = axisToIndex(axis);
  if (index < 0) return {};

  const Vector3D diagonal = to - from;
  const Turn& turn = turns[index];
  const bool first = diagonal[turn.first] < 0, second = diagonal[turn.second] < 0;
  Transform3D orientation;
  if (first || second) {
    // For axis 3 and the diagonal (-1, 2, 3) just the first sign is negative, which gives 90
    // degrees.
    const double degrees = !first ? turn.secondNegative : second ? turn.bothNegative : turn.firstNegative;
    orientation = makeRotation({0, 0, 1}, from + diagonal / 2, degrees);
  }
  switch (axis) {
    case 1:
      // The mirror at the plane x = z swaps these coordinates, so local z runs along +x. The turn
      // by -90 degrees takes z to -x instead.
      return orientation * (diagonal.x > 0 ? makeMirror({-1, 0, 1}, {}) : makeRotation('y', -90));
    case 2:
      return orientation * (diagonal.y > 0 ? makeMirror({0, -1, 1}, {}) : makeRotation('x', 90));
    default:
      return diagonal.z < 0 ? orientation * makeMirror({0, 0, 1}, {}) : orientation;
  }
}

Transform3D Transform3D::fromPlainRecord(const PlainRecord& r) {
  return {{{{r[0], r[1], r[2]}, {r[3], r[4], r[5]}, {r[6], r[7], r[8]}}}, {r[10], r[11], r[12]}, r[9]};
}

Transform3D::PlainRecord Transform3D::toPlainRecord() const {
  const auto& [a, b, c] = rows_;
  const Vector3D& t = translation_;
  return {a.x, a.y, a.z, b.x, b.y, b.z, c.x, c.y, c.z, scale_, t.x, t.y, t.z};
}

Vector3D Transform3D::getScaleFactors() const { return {rows_[0].length(), rows_[1].length(), rows_[2].length()}; }

Vector3D Transform3D::getNonZeroScaleFactors() const {
  return {lengthOrOne(rows_[0]), lengthOrOne(rows_[1]), lengthOrOne(rows_[2])};
}

Transform3D Transform3D::normalizedRotation() const {
  Transform3D result = *this;
  for (Vector3D& row : result.rows_) row /= lengthOrOne(row);
  return result;
}

Transform3D Transform3D::rotationOnly() const { return {normalizedRotation().rows_, {}, 1}; }

Transform3D Transform3D::inverse() const {
  // A scale of 0 cannot be undone and stays 0 rather than becoming infinite.
  Transform3D back(inverted(rows_), {}, scale_ == 0 ? 0 : 1 / scale_);
  // Needs the inverted matrix and scale in place. With no rotation, scale 2 and translation (4, 0,
  // 0), the inverse has scale 0.5 and translation (-2, 0, 0).
  back.translation_ = back.transformDirection(-translation_);
  return back;
}

Transform3D Transform3D::operator*(const Transform3D& next) const {
  const Rows rows{next.timesMatrix(rows_[0]), next.timesMatrix(rows_[1]), next.timesMatrix(rows_[2])};
  return {rows, next.transformPoint(translation_), scale_ * next.scale_};
}

bool operator==(const Transform3D& a, const Transform3D& b) {
  // Rows are compared with the scale multiplied in, so a scale of 2 equals a matrix stretched by
  // 2.
  for (int i = 0; i < 3; ++i) {
    if (!(a.rows_[i] * a.scale_ == b.rows_[i] * b.scale_)) return false;
  }
  return a.translation_ == b.translation_;
}

Transform3D::AxisImage Transform3D::transformAxis(int axis) const {
  const int index = axisToIndex(axis);
  if (index < 0) return {axis, false};
  const Vector3D image = rows_[index] * scale_;
  for (int i = 0; i < 3; ++i) {
    const double size = std::abs(image[i]);
    // The strictly largest component wins, so an oblique image such as (0.9, 0.4, 0) still gives
    // axis 1. On a tie the code comes back unreversed.
    if (size > std::abs(image[cyclicIndex(i, 1)]) && size > std::abs(image[cyclicIndex(i, 2)])) {
      return {indexToAxis(i), image[i] < 0};
    }
  }
  return {axis, false};
}

int Transform3D::transformFace(int face) const {
  if (face < 1 || face > 6) return face;
  // Odd faces point up their axis, even ones down. Face 4 is -y, from row 1 with sense -1; a turn
  // of 90 degrees about z takes it to +x, face 1.
  const double sense = face % 2 == 1 ? 1 : -1;
  const Vector3D normal = (rows_[(face - 1) / 2] * sense * scale_).normalized();
  for (int i = 0; i < 3; ++i) {
    constexpr double oblique = 1e-8;
    // Stricter than transformAxis(): a face that is tilted beyond this limit keeps its code.
    if (std::abs(normal[cyclicIndex(i, 1)]) >= oblique || std::abs(normal[cyclicIndex(i, 2)]) >= oblique) continue;
    if (nearlyEqual(normal[i], 1)) return 2 * i + 1;
    if (nearlyEqual(normal[i], -1)) return 2 * i + 2;
  }
  return face;
}

int Transform3D::transformSide(int side, int axis) const {
  const int index = axisToIndex(axis);
  if ((side != 1 && side != 3) || index < 0) return side;
  // Side 1 gives -1 and side 3 gives 1, the outward sense along the axis. The answer tells the
  // side alone; transformAxis() tells the axis it lies on.
  const Vector3D outward = (rows_[index] * (side - 2) * scale_).normalized();
  for (const auto& [sense, image] : {std::pair(1, 3), std::pair(-1, 1)}) {
    for (int i = 0; i < 3; ++i) {
      if (nearlyEqual(outward[i], sense)) return image;
    }
  }
  return side;
}

void Transform3D::flipRow(int axis) {
  if (const int index = axisToIndex(axis); index >= 0) rows_[index] *= -1;
}

// Negates one global coordinate of what the matrix yields. Together with flipTranslation() on the
// same axis this mirrors the whole placement at that coordinate's zero plane, while flipRow()
// reverses a local axis.
void Transform3D::flipColumn(int axis) {
  const int index = axisToIndex(axis);
  if (index < 0) return;
  for (Vector3D& row : rows_) row[index] = -row[index];
}

void Transform3D::flipTranslation(int axis) {
  if (const int index = axisToIndex(axis); index >= 0) translation_[index] = -translation_[index];
}

std::ostream& printTransform3D(std::ostream& out, const Transform3D& transform) {
  out << '[' << std::endl;
  for (int i = 0; i < 3; ++i) {
    const Vector3D& row = transform.row(i);
    out << row.x << ' ' << row.y << ' ' << row.z << ' ' << std::endl;
  }
  out << ']' << std::endl;
  printVector3D(out, transform.translation()) << std::endl;
  return out << transform.scale() << std::endl;
}
