/*
 * Checks that die and TEC records get a positive size from negative extents, and that a geometry
 * record takes its constructionLengthUnit from the project's units.
 */
#include <gtest/gtest.h>

#include "data/TypeCode.h"
#include "records/DieRecord.h"
#include "records/ObjectRecord.h"
#include "records/TECRecord.h"

namespace {

TEST(SizedRecords, FillABoxThatWasDrawnBackwards) {
  DieRecord die;
  EXPECT_EQ(initDieRecord(die, "Die", nullptr, {1, -2, 3}).size, (Vector3D{1, 2, 3}));
  TECRecord cooler;
  EXPECT_EQ(initTECRecord(cooler, "TEC", nullptr, {-1, 2, -3}).size, (Vector3D{1, 2, 3}));
}

TEST(ObjectRecord, ShowsAnglesInTheUnitOfTheProject) {
  ObjectRecord record;
  UnitSettings units{};
  // The other entries are 0, so the 1 can come from entry 3 alone.
  units[3] = 1;
  EXPECT_EQ(
      initGeometryRecord(record, TypeCode::resistanceCuboid, "Resistance", nullptr, &units).constructionLengthUnit, 1u);
}

}  // namespace
