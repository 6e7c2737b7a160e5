/*
 * Checks that names are limited to 32 characters on one line, and that records count as the same
 * only if serial and name both agree.
 */
#include <gtest/gtest.h>

#include "base/EntityRecord.h"

TEST(EntityRecord, NamesAreCutAndStayOnOneLine) {
  EntityRecord record;
  record.setName(std::string(40, 'x'));
  EXPECT_EQ(record.getName(), std::string(32, 'x'));
  record.setName("a\nb");
  EXPECT_EQ(record.getName(), "a b");
}

TEST(EntityRecord, SameNeedsSerialAndName) {
  const EntityRecord upper{{{1, 2, 3, 4}}, "A"}, lower{{{1, 2, 3, 4}}, "a"}, other{{{1, 2, 3, 5}}, "A"};
  EXPECT_TRUE(isSameEntityRecord(upper, EntityRecord(upper)));
  // Case matters in the name.
  EXPECT_FALSE(isSameEntityRecord(upper, lower));
  // One differing word in the serial is enough.
  EXPECT_FALSE(isSameEntityRecord(upper, other));
}
