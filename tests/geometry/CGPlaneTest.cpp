/*
 * Checks planes through three points: their normal and area, where lines, segments and axes meet
 * them, and the test for points in the triangle, followed by the measures of polygons. Most cases
 * use the ground, a right triangle with legs of 1 at z = 0, so that the results can be seen
 * without calculation.
 */
#include <gtest/gtest.h>

#include <vector>

#include "geometry/CGPlane.h"

namespace {

const CGPlane ground(CGPlane::Points{{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}}});

TEST(CGPlane, HasTheNormalAndAreaOfItsPoints) {
  EXPECT_EQ(ground.getNormal(), (Vector3D{0, 0, 1}));
  EXPECT_EQ(ground.getArea(), 0.5);
  // The order of the points sets the direction of the normal, but the area stays positive.
  const CGPlane turned(CGPlane::Points{{{0, 0, 0}, {0, 1, 0}, {1, 0, 0}}}),
      line(CGPlane::Points{{{}, {1, 1, 1}, {2, 2, 2}}});
  EXPECT_EQ(turned.getNormal(), (Vector3D{0, 0, -1}));
  EXPECT_EQ(turned.getArea(), 0.5);
  // Points on one line give a zero normal, not a division by zero.
  EXPECT_EQ(line.getNormal(), Vector3D{});
  EXPECT_EQ(line.getArea() + CGPlane().getArea(), 0);
}

TEST(CGPlane, MeetsLinesAndSegments) {
  const Vector3D above{0.2, 0.2, 1}, on{0.2, 0.2, 0}, below{0.2, 0.2, -1};
  EXPECT_EQ(ground.intersectLine(above, below), on);
  // The parameter counts from the first point in the direction away from the second: 1 + (-0.5) *
  // (1 - (-1)) = 0.
  EXPECT_EQ(ground.intersectParameter(above, below), -0.5);
  EXPECT_FALSE(ground.intersectLine(above, {1, 0, 1}));
  EXPECT_EQ(ground.intersectSegment(above, below), on);
  // A segment that starts on the plane does not count as meeting it.
  EXPECT_FALSE(ground.intersectSegment(on, below));
  EXPECT_FALSE(ground.intersectSegment({0.2, 0.2, 2}, above));
  EXPECT_FALSE(ground.intersectSegment(above, {1, 0, 1}));

  // This is the plane x + y + z = 3. From (0.5, 1, 0.5) along axis 1 it is met at x = 3 - 1 - 0.5
  // = 1.5. The size and sign of delta do not matter, but 0 gives no intercept, and neither does an
  // axis beyond 3.
  const CGPlane slope(CGPlane::Points{{{3, 0, 0}, {0, 3, 0}, {0, 0, 3}}});
  const struct {
    double delta;
    int axis;
    double at;
  } cases[] = {{1, 1, 1.5}, {-7, 2, 2}, {1e-3, 3, 1.5}, {0, 3, CGPlane::noIntercept}, {1, 4, CGPlane::noIntercept}};
  for (const auto& [delta, axis, at] : cases) {
    EXPECT_NEAR(slope.interceptAlongAxis({0.5, 1, 0.5}, delta, axis), at, 1e-12) << axis;
  }
  EXPECT_EQ(ground.interceptAlongAxis(above, 1, 1), CGPlane::noIntercept);
}

TEST(CGPlane, KnowsWhatIsInItsTriangle) {
  // Only the two given coordinates count, so the height of 7 is ignored. A point on the edge is
  // inside.
  EXPECT_TRUE(ground.isInsideTriangle({0.2, 0.2, 7}, 0, 1));
  EXPECT_TRUE(ground.isInsideTriangle({0.5, 0, 0}, 0, 1));
  EXPECT_FALSE(ground.isInsideTriangle({1, 1, 0}, 0, 1));
}

TEST(CGPlane, MeasuresPolygons) {
  const std::vector<Vector3D> square{{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}};
  EXPECT_EQ(polygonNormal(square), (Vector3D{0, 0, 1}));
  EXPECT_EQ(polygonProjectedArea({0, 0, 1}, square), 1);
  // The area is negative when the polygon's normal points against the given direction.
  EXPECT_EQ(polygonProjectedArea({0, 0, -1}, square), -1);
  EXPECT_EQ(polygonProjectedArea({0, 0, 1}, std::span(square).first(2)), 0);
}

}  // namespace
