/*
 * Dots and spaces may be part of a project name; separators, line breaks and bare dot names may
 * not.
 */
#include <gtest/gtest.h>

#include "zynmisc/projectNameUtils.h"

TEST(ProjectName, IsOneFileName) {
  using zynmisc::projectNameUtils::isProjectNameValid;
  for (const char* name : {"Rack 12", "..a", "böard"}) EXPECT_TRUE(isProjectNameValid(name)) << name;
  for (const char* name : {"", ".", "..", "a/b", "..\\b", "a\nb"}) EXPECT_FALSE(isProjectNameValid(name)) << name;
}
