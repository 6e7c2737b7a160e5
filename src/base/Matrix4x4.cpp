/*
 * Turns placements into 4x4 matrices and back, multiplies and inverts them, and maps points.
 * Inversion factors a copy of the matrix once with luDecompose, then luBackSubstitute solves for
 * one column of the inverse at a time. Both work with the same list of row exchanges, which must
 * be applied in the order in which they were made.
 */
#include "base/Matrix4x4.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

using Column = std::array<double, 4>;
using RowExchanges = std::array<int, 4>;

// Crout's method: `a` becomes its lower and upper factors in one. The pivot of a column is the largest entry in
// relation to its row. False for a matrix with a row of zeros.
bool luDecompose(Matrix4x4& a, RowExchanges& exchanges) {
  // The reciprocal of each row's largest entry, so that pivots compare by relative size: 5 in a
  // row with entries up to 100 weighs 0.05, while 1 in a row up to 2 weighs 0.5 and wins.
  Column scale;
  for (int row = 0; row < 4; ++row) {
    double largest = 0;
    for (int column = 0; column < 4; ++column) largest = std::max(largest, std::abs(a(row, column)));
    if (largest == 0) return false;
    scale[row] = 1 / largest;
  }
  for (int column = 0; column < 4; ++column) {
    int pivot = column;
    double best = 0;
    for (int row = 0; row < 4; ++row) {
      for (int k = 0; k < std::min(row, column); ++k) a(row, column) -= a(row, k) * a(k, column);
      if (row < column) continue;
      if (const double weight = scale[row] * std::abs(a(row, column)); weight >= best) {
        best = weight;
        pivot = row;
      }
    }
    exchanges[column] = pivot;
    if (pivot != column) {
      for (int k = 0; k < 4; ++k) std::swap(a(pivot, k), a(column, k));
      // The row that stood at `column` is now at `pivot` and takes its scale along; the other
      // scale is no longer needed.
      scale[pivot] = scale[column];
    }
    // Two equal rows, for example, can leave a zero pivot. The tiny number keeps the division
    // finite, and the matrix still counts as decomposed.
    if (a(column, column) == 0) a(column, column) = 1e-20;
    for (int row = column + 1; row < 4; ++row) a(row, column) /= a(column, column);
  }
  return true;
}

// Replaces the right-hand side by the solution.
void luBackSubstitute(const Matrix4x4& lu, const RowExchanges& exchanges, Column& side) {
  // The lower factor has ones on its diagonal, so this pass does not divide; the pass upwards
  // divides by the pivots.
  for (int row = 0; row < 4; ++row) {
    std::swap(side[row], side[exchanges[row]]);
    for (int k = 0; k < row; ++k) side[row] -= lu(row, k) * side[k];
  }
  for (int row = 3; row >= 0; --row) {
    for (int k = row + 1; k < 4; ++k) side[row] -= lu(row, k) * side[k];
    side[row] /= lu(row, row);
  }
}

}  // namespace

// The last column keeps 0, 0, 0, 1 from the default entries. A scale of 2 turns the row (1, 0, 0)
// into (2, 0, 0); the translation is not scaled.
Matrix4x4::Matrix4x4(const Transform3D& transform) {
  for (int column = 0; column < 3; ++column) {
    for (int row = 0; row < 3; ++row) (*this)(row, column) = transform.row(row)[column] * transform.scale();
    (*this)(3, column) = transform.translation()[column];
  }
}

Vector3D Matrix4x4::transformPoint(const Vector3D& p) const {
  const Matrix4x4& m = *this;
  const auto image = [&](int j) { return p.x * m(0, j) + p.y * m(1, j) + p.z * m(2, j) + m(3, j); };
  const double w = image(3);
  if (std::abs(w) < 1e-6) return {};
  return {image(0) / w, image(1) / w, image(2) / w};
}

double Matrix4x4::determinant3x3() const {
  const Matrix4x4& m = *this;
  return m(0, 0) * m(1, 1) * m(2, 2) - m(0, 0) * m(1, 2) * m(2, 1) + m(1, 2) * m(0, 1) * m(2, 0) -
         m(0, 1) * m(1, 0) * m(2, 2) + m(1, 0) * m(0, 2) * m(2, 1) - m(1, 1) * m(0, 2) * m(2, 0);
}

bool Matrix4x4::invert(Matrix4x4& out) const {
  // Working on a copy also lets `out` be this matrix.
  Matrix4x4 lu = *this;
  RowExchanges exchanges;
  if (!luDecompose(lu, exchanges)) return false;
  for (int column = 0; column < 4; ++column) {
    Column unit{};
    unit[column] = 1;
    luBackSubstitute(lu, exchanges, unit);
    for (int row = 0; row < 4; ++row) out(row, column) = unit[row];
  }
  return true;
}

void Matrix4x4::toTransform3D(Transform3D& out) const {
  const auto row = [this](int i) { return Vector3D{(*this)(i, 0), (*this)(i, 1), (*this)(i, 2)}; };
  out = Transform3D({row(0), row(1), row(2)}, row(3), 1);
}

// As points are rows, the product applies `a` first, then `b`.
Matrix4x4 operator*(const Matrix4x4& a, const Matrix4x4& b) {
  Matrix4x4 product;
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) {
      double sum = 0;
      for (int k = 0; k < 4; ++k) sum += a(row, k) * b(k, column);
      product(row, column) = sum;
    }
  }
  return product;
}

std::ostream& operator<<(std::ostream& out, const Matrix4x4& matrix) {
  out << '[' << std::endl;
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) out << matrix(row, column) << ' ';
    out << std::endl;
  }
  return out << ']' << std::endl;
}
