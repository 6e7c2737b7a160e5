#include <gtest/gtest.h>

#include "data/DataSet.h"
#include "data/Plate.h"

using namespace zyndata;

TEST(DataSet, FindsItsMembersAndClonesEmpty) {
  auto* resolver = reinterpret_cast<AttributeResolver*>(0x10);  // kept, never used
  PlateDataSet set(resolver);
  EXPECT_EQ(set.getProperty(151), &set.holeSize);
  EXPECT_EQ(set.getProperty(128), &set.name);
  EXPECT_EQ(set.getProperty(999), nullptr);

  set.holeSize.initValue(0.1);
  const auto copy = set.clone();
  auto* plate = dynamic_cast<PlateDataSet*>(copy.get());
  ASSERT_NE(plate, nullptr);
  EXPECT_EQ(plate->getAttributeResolver(), resolver);
  EXPECT_FALSE(plate->holeSize.hasValue());
}
