/*
 * Checks that products of counts up to and including ten million pass, that larger ones do not,
 * and that neither 64-bit overflow nor a zero factor misleads the result.
 */
#include <gtest/gtest.h>

#include "smartparts/ChildCount.h"

TEST(ChildCount, AllowsTenMillionPrimitives) {
  constexpr uint64_t huge = UINT64_MAX;
  EXPECT_FALSE(tooManyPrimitives({}));
  EXPECT_FALSE(tooManyPrimitives({1000, 1000, 10}));
  EXPECT_TRUE(tooManyPrimitives({1000, 1000, 11}));
  EXPECT_FALSE(tooManyPrimitives({3, 3'333'333}));
  EXPECT_TRUE(tooManyPrimitives({3, 3'333'334}));
  EXPECT_TRUE(tooManyPrimitives({huge, huge, huge, 2}));
  EXPECT_FALSE(tooManyPrimitives({huge, huge, 0}));
}
