#include <gtest/gtest.h>

#include "data/CodedEnum.h"
#include "data/Plate.h"

TEST(CodedEnum, IsLoadedByCodeSetByNameAndHandedBackByCode) {
  HoleTypeEnum type(1);
  EXPECT_TRUE(type.initFromModelValue(20));
  std::string text;
  type.getValueString(text);
  EXPECT_EQ(text, "round");
  long code = -1;
  EXPECT_FALSE(type.getModifiedModelValue(code));
  EXPECT_TRUE(type.setValueFromString("hexagonal"));
  EXPECT_TRUE(type.getModifiedModelValue(code));
  EXPECT_EQ(code, 40);
}
