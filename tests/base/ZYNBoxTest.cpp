#include <gtest/gtest.h>

#include "base/ZYNBox.h"

TEST(ZYNDoubleBox, TouchesUnderTheSameConditionsInMicrometresAndInMetres) {
  for (const double unit : {1e-6, 1.0, 1e3}) {
    const ZYNDoubleBox block(0, unit, 0, unit, 0, unit);
    for (const auto& [start, touches] : {std::pair(1.0, true), {1.0000001, true}, {1.000001, false}}) {
      const ZYNDoubleBox next(start * unit, 2 * unit, 0, unit, 0, unit);
      ZYNDoubleBox face;
      EXPECT_EQ(block.commonFace(face, next), touches) << start << " at " << unit;
      EXPECT_FALSE(block.intersect(face, next));
    }
  }
}
