#include <gtest/gtest.h>

#include "model/records/DieRecord.h"
#include "model/records/TECRecord.h"

namespace {

TEST(SizedRecords, FillABoxThatWasDrawnBackwards) {
  DieRecord die;
  EXPECT_EQ(initDieRecord(die, "Die", nullptr, {1, -2, 3}).size, (Vector3D{1, 2, 3}));
  TECRecord cooler;
  EXPECT_EQ(initTECRecord(cooler, "TEC", nullptr, {-1, 2, -3}).size, (Vector3D{1, 2, 3}));
}

}  // namespace
