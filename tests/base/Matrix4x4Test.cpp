/*
 * Checks the general 4x4 matrix against Transform3D, from which it converts implicitly. Points are
 * mapped forwards, back through the inverse, and through products in which the left factor acts
 * first. Inversion reports failure through its return value, and the determinant of the upper 3x3
 * part shows whether a matrix mirrors.
 */
#include <gtest/gtest.h>

#include "base/Matrix4x4.h"

TEST(Matrix4x4, MapsPointsThereAndBack) {
  const Transform3D placement = Transform3D::makeScaling({2, 3, 4}) * Transform3D::makeRotation(2, 40) *
                                Transform3D::makeUniformScale(0.5) * Transform3D::makeTranslation({1, 2, 3});
  const Matrix4x4 matrix = placement;
  const Vector3D point{1, -1, 5}, image = matrix.transformPoint(point);
  EXPECT_EQ(image, placement.transformPoint(point));

  Matrix4x4 back;
  ASSERT_TRUE(matrix.invert(back));
  EXPECT_EQ(back.transformPoint(image), point);
  // The right factor converts to a matrix here. The left one acts first, so the result is the
  // placement applied to the image.
  EXPECT_EQ((matrix * placement).transformPoint(point), placement.transformPoint(image));

  Transform3D again;
  matrix.toTransform3D(again);
  EXPECT_EQ(again, placement);
  // The matrix has no separate scale, so the uniform 0.5 comes back inside the 3x3 part and the
  // scale is 1. The transforms still compare equal.
  EXPECT_EQ(again.scale(), 1);
}

TEST(Matrix4x4, InvertsWithPivotsAndRefusesARowOfZeros) {
  Matrix4x4 exchange;  // x and y change places: the first pivot is 0
  exchange(0, 0) = exchange(1, 1) = 0;
  exchange(0, 1) = exchange(1, 0) = 1;
  Matrix4x4 out;
  ASSERT_TRUE(exchange.invert(out));
  // Exchanging two axes twice restores them, so this matrix is its own inverse.
  EXPECT_EQ(out, exchange);

  Matrix4x4 empty;
  empty(2, 2) = 0;
  EXPECT_FALSE(empty.invert(out));
  // A failed inversion leaves the output as it was, here with the result of the earlier one.
  EXPECT_EQ(out, exchange);
}

TEST(Matrix4x4, KnowsMirrorsByTheDeterminant) {
  Matrix4x4 matrix = Transform3D::makeUniformScale(2);
  EXPECT_DOUBLE_EQ(matrix.determinant3x3(), 8);
  // Doubling all axes gives 2 * 2 * 2 = 8; turning one round changes only the sign.
  matrix(0, 0) = -2;
  EXPECT_DOUBLE_EQ(matrix.determinant3x3(), -8);
  EXPECT_DOUBLE_EQ(Matrix4x4(Transform3D::makeRotation(1, 20)).determinant3x3(), 1);
  EXPECT_TRUE(matrix < Matrix4x4());
}

TEST(Matrix4x4, SendsAPointAtInfinityToTheOrigin) {
  Matrix4x4 perspective;
  // Makes the divisor 1 - x. At x = 1 it is 0 and the answer is the origin instead of infinities;
  // at x = 0.5 the point is divided by 0.5, which gives (1, 4, 6).
  perspective(0, 3) = -1;
  EXPECT_EQ(perspective.transformPoint({1, 2, 3}), Vector3D());
  EXPECT_EQ(perspective.transformPoint({0.5, 2, 3}), (Vector3D{1, 4, 6}));
}
