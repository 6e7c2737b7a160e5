/*
 * Checks two things that the record initialisers settle: negative extents become positive sizes,
 * and the units of the project are taken over.
 */
#include <gtest/gtest.h>

#include "data/TypeCode.h"
#include "model/records/DieRecord.h"
#include "model/records/ObjectRecord.h"
#include "model/records/TECRecord.h"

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
  // The other entries are zero, so the 1 expected below can only come from entry 3.
  units[3] = 1;
  EXPECT_EQ(
      initGeometryRecord(record, TypeCode::resistanceCuboid, "Resistance", nullptr, &units).constructionLengthUnit, 1u);
}

}  // namespace
