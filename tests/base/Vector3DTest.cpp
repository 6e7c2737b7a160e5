/*
 * Checks the comparison of doubles and the vectors built on it: when two numbers count as equal,
 * what a division by almost nothing gives, and the text form.
 */
#include <gtest/gtest.h>

#include <limits>
#include <sstream>

#include "base/Vector3D.h"

TEST(NearlyEqual, IsRelativeAndNarrowAroundZero) {
  const double nan = std::numeric_limits<double>::quiet_NaN();
  // The tolerance grows with the numbers: 0.2 is nothing at a million, but 1e-10 is much at 1e-9.
  // Around zero a tiny absolute limit between 1e-14 and 1e-13 takes over.
  const struct {
    double a, b;
    bool equal;
  } cases[] = {
      {-0.0, 0.0, true},       {0.0, 1e-14, true},     {0.0, 1e-13, false},   {1.0, 1.0 + 0x1p-22, true},
      {1.0, 1.0000003, false}, {1e6, 1e6 + 0.2, true}, {1e-9, 1.1e-9, false}, {nan, nan, false},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(nearlyEqual(c.a, c.b), c.equal) << c.a << " and " << c.b;
    // The order of the arguments must not matter.
    EXPECT_EQ(nearlyEqual(c.b, c.a), c.equal) << c.b << " and " << c.a;
  }
}

TEST(Vector3D, DividesByNearlyNothingWithoutInfinities) {
  const Vector3D v{1, 2, 3}, zero;
  // A divisor this small counts as zero, and the result is the zero vector rather than something
  // huge.
  EXPECT_EQ(v / 1e-15, zero);
  EXPECT_EQ(v / 0.0, zero);
  EXPECT_EQ((Vector3D{1e-15, 0, 0}.normalized()), zero);
  EXPECT_EQ((Vector3D{3, 0, 4}.normalized()), (Vector3D{0.6, 0, 0.8}));
}

TEST(Vector3D, IsWrittenInBrackets) {
  std::ostringstream out;
  printVector3D(out, {1, 2.5, -3}) << Point2D{1.5, -2};
  EXPECT_EQ(out.str(), "[ 1, 2.5, -3 ]\n(1.5,-2)");
}
