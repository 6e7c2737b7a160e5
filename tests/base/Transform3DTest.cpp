/*
 * Checks the placement of objects: a 3x3 matrix, a translation and a uniform scale, made by
 * factory functions and joined by products in which the left factor acts first. Besides points,
 * the tests follow what happens to axes, faces and sides, which the boxes rely on when they are
 * turned. Most expectations are small turns that can be followed by hand; the inverse is checked
 * by going there and back.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "base/Transform3D.h"
#include "base/ZYNBox.h"

namespace {

void expectNear(const Vector3D& a, const Vector3D& b, double distance) {
  EXPECT_LE((a - b).length(), distance) << a << " and " << b;
}

const Transform3D quarterAboutZ = Transform3D::makeRotation({0, 0, 1}, {}, 90);

}  // namespace

TEST(Transform3D, AppliesTheFirstFactorFirst) {
  const Transform3D move = Transform3D::makeTranslation({1, 0, 0}), turn = Transform3D::makeRotation(3, 90);
  // The origin moves to (1, 0, 0) and then turns to (0, 1, 0). In the other order the turn leaves
  // it in place and only the move shows.
  expectNear((move * turn).transformPoint({}), {0, 1, 0}, 1e-15);
  expectNear((turn * move).transformPoint({}), {1, 0, 0}, 0);
  EXPECT_EQ(turn, Transform3D::makeRotation('Z', 90));
  // The quaternion has length sqrt(2), so it must be normalised first; it then is a quarter turn
  // about z.
  expectNear(Transform3D::makeRotationFromQuaternion(0, 0, 1, 1).transformPoint({1, 2, 3}), {-2, 1, 3}, 1e-15);
  // The plane is x = 1 and its normal need not have length 1: x = 3 lies 2 beyond it and lands 2
  // before it, at -1.
  expectNear(Transform3D::makeMirror({2, 0, 0}, {1, 0, 0}).transformPoint({3, 5, 7}), {-1, 5, 7}, 0);
  expectNear(Transform3D::makeRotation({0, 0, 1}, {1, 1, 0}, 180).transformPoint({2, 1, 0}), {0, 1, 0}, 0);
}

// An axis too short to give a direction, an unknown letter or an axis number out of range yields a
// usable transform that does nothing, not an error or values that are not numbers.
TEST(Transform3D, IsTheIdentityWithoutDirection) {
  const Transform3D identity;
  EXPECT_EQ(Transform3D::makeRotation({1e-15, 0, 0}, {1, 2, 3}, 30), identity);
  EXPECT_EQ(Transform3D::makeRotation('w', 30), identity);
  EXPECT_EQ(Transform3D::makeRotation(0, 30), identity);
  EXPECT_EQ(Transform3D::makeRotationFromQuaternion(0, 0, 0, 0), identity);
  EXPECT_EQ(Transform3D::makeMirror({}, {1, 2, 3}), identity);
  EXPECT_EQ(Transform3D::makeOrientationFromDiagonal(4, {}, {1, 1, 1}), identity);
}

TEST(Transform3D, LeadsBackThroughTheInverseOfAnySequence) {
  const Transform3D steps[] = {
      Transform3D::makeScaling({2e-6, 3e-6, 0.5e-6}),  // a chip's size, in metres
      Transform3D::makeRotation(1, 33),
      Transform3D::makeTranslation({0.1, -4, 2}),
      Transform3D::makeMirror({1, 2, 3}, {0.5, 0, 0}),
      Transform3D::makeUniformScale(2.5),
      Transform3D::makeScaling({1, 4, 0.2}),
      Transform3D::makeRotation({1, 1, 0}, {3, 2, 1}, 71),
  };
  Transform3D whole;
  for (const Transform3D& step : steps) {
    // Checks after each step, so the first failure shows which kind of step the inverse cannot
    // undo.
    whole *= step;
    for (const Vector3D& point : {Vector3D{1, 1, 1}, Vector3D{-0.3, 0.7, 2}}) {
      expectNear(whole.inverse().transformPoint(whole.transformPoint(point)), point, 1e-8);
    }
  }
}

TEST(Transform3D, KeepsQuarterTurnsExact) {
  const Transform3D quarter = Transform3D::makeRotation({0, 3, 0}, {0.75, 8, -2.5}, 90);
  // All these numbers, and the turn's centre, are exact in binary. Any drift after four turns
  // would therefore come from the sine and cosine of the rotation.
  const ZYNDoubleBox box(0.25, 1.5, 2, 3, -1, 0.125);
  ZYNDoubleBox turned = box;
  for (int i = 0; i < 4; ++i) {
    turned = turned.transformed(quarter);
  }
  EXPECT_EQ(turned.lo, box.lo);
  EXPECT_EQ(turned.hi, box.hi);
  EXPECT_EQ(box.transformed(quarter).transformed(quarter.inverse()).lo, box.lo);
}

TEST(Transform3D, TellsWhereAxesFacesAndSidesPoint) {
  // Joins the axis and its direction into one signed number: -2 means against y.
  const auto image = [](const Transform3D& t, int axis) {
    const auto [to, reversed] = t.transformAxis(axis);
    return reversed ? -to : to;
  };
  EXPECT_EQ(image(quarterAboutZ, 1), 2);
  EXPECT_EQ(image(quarterAboutZ, 2), -1);
  EXPECT_EQ(image(quarterAboutZ, 3), 3);
  // A number that is no axis comes back unchanged.
  EXPECT_EQ(image(quarterAboutZ, 4), 4);
  EXPECT_EQ(quarterAboutZ.transformAxisIndex(0), 1);

  // This x axis points equally along -x and -y. With no clear winner the axis stays as it is, not
  // even reversed.
  const Transform3D halfway({{{-1, -1, 0}, {0, 1, 0}, {0, 0, 1}}}, {}, 1);
  EXPECT_EQ(image(halfway, 1), 1);

  // Faces 1 and 2 belong to x, 3 and 4 to y, 5 and 6 to z. The quarter turn sends the x pair to y
  // in order and the y pair to x exchanged, while 0 and 7 are no faces and pass through.
  const int faces[] = {0, 3, 4, 2, 1, 5, 6, 7};
  // After 30 degrees no face lies on a coordinate plane, so each keeps its number.
  const Transform3D oblique = Transform3D::makeRotation(3, 30);
  for (int face = 0; face < 8; ++face) {
    EXPECT_EQ(quarterAboutZ.transformFace(face), faces[face]);
    EXPECT_EQ(oblique.transformFace(face), face);
  }

  Transform3D flipped;
  flipped.flipRow(1);
  // Takes the side first and then the axis. Sides 1 and 3 are the two ends and change places on
  // the flipped axis only; 2 is neither end and stays.
  EXPECT_EQ(flipped.transformSide(1, 1), 3);
  EXPECT_EQ(flipped.transformSide(3, 1), 1);
  EXPECT_EQ(flipped.transformSide(2, 1), 2);
  EXPECT_EQ(flipped.transformSide(1, 2), 1);
}

TEST(Transform3D, SeparatesStretchFromTurn) {
  // The stretch acts before the turn, so the factors belong to the object's own axes. The 0
  // flattens z; getNonZeroScaleFactors replaces it by 1, which can be divided by.
  const Transform3D stretched = Transform3D::makeScaling({2, 3, 0}) * quarterAboutZ;
  EXPECT_EQ(stretched.getScaleFactors(), (Vector3D{2, 3, 0}));
  EXPECT_EQ(stretched.getNonZeroScaleFactors(), (Vector3D{2, 3, 1}));
  EXPECT_EQ(stretched.transformDirection({1, 0, 0}), (Vector3D{0, 2, 0}));
  EXPECT_EQ(stretched.transformDirectionUnscaled({1, 0, 0}), (Vector3D{0, 1, 0}));

  // The matrix doubles and the scale halves. Equality looks at what the transform does, not at how
  // it is stored.
  const Transform3D halves({{{2, 0, 0}, {0, 2, 0}, {0, 0, 2}}}, {}, 0.5);
  EXPECT_EQ(halves, Transform3D());
}

// The diagonal of an object drawn along x, y or z, and where its own corner (1, 2, 3) then lies.
TEST(Transform3D, OrientsAnObjectAlongItsDiagonal) {
  // Drawn along z with a diagonal of (2, 2, 2) the object stays as it is. With z negative its
  // corner goes from 3 to -3, and drawn along x its own z comes to lie along x, which gives (3, 2,
  // 1).
  const struct {
    int axis;
    Vector3D diagonal, image;
  } cases[] = {
      {1, {2, 2, 2}, {3, 2, 1}}, {1, {-2, 2, 2}, {-3, 2, 1}}, {1, {2, 2, -2}, {3, 1, 0}},
      {2, {2, 2, 2}, {1, 3, 2}}, {2, {2, -2, 2}, {1, -3, 2}}, {2, {-2, 2, -2}, {-3, 3, 0}},
      {3, {2, 2, 2}, {1, 2, 3}}, {3, {2, 2, -2}, {1, 2, -3}}, {3, {2, -2, 2}, {4, -1, 3}},
  };
  for (const auto& c : cases) {
    const Transform3D orientation = Transform3D::makeOrientationFromDiagonal(c.axis, {}, c.diagonal);
    SCOPED_TRACE(testing::Message() << c.axis << ' ' << c.diagonal);
    expectNear(orientation.transformPoint({1, 2, 3}), c.image, 1e-14);
  }
}

TEST(Transform3D, IsStoredAndPrintedFieldByField) {
  const Transform3D transform({{{1, 2, 3}, {4, 5, 6}, {7, 8, 9}}}, {11, 12, 13}, 10);
  // The stored record has the scale, 10, between the matrix and the translation, while the
  // constructor and the printed text have it last. Other readers of the record depend on this
  // order.
  const Transform3D::PlainRecord record{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13};
  EXPECT_EQ(transform.toPlainRecord(), record);
  EXPECT_EQ(Transform3D::fromPlainRecord(record).toPlainRecord(), record);

  std::ostringstream out;
  printTransform3D(out, transform);
  EXPECT_EQ(out.str(), "[\n1 2 3 \n4 5 6 \n7 8 9 \n]\n[ 11, 12, 13 ]\n\n10\n");
}
