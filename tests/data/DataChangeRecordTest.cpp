/*
 * Checks the record that collects what an edit has changed and later tells how much must be
 * redone. Marks add up in the record, and its combined queries answer from both the flags and the
 * sets of changed groups. The reach of an edit runs from display through solution to grid.
 */
#include <gtest/gtest.h>

#include "data/DataChangeRecord.h"

namespace {

using namespace zyndata;

TEST(DataChangeRecord, KeepsWhatWasMarked) {
  DataChangeRecord record;
  EXPECT_FALSE(record.hasFlag0Or13Or8Or9OrChanges() || record.hasFlag18Or0Or1());
  record.mark(Change::name, Change::display);
  EXPECT_TRUE(record.has(Change::name) && record.has(Change::display) && record.hasFlag18Or0Or1());
  EXPECT_FALSE(record.has(Change::geometry) || record.hasFlag0Or13());
  record.addChangedGroup(3);
  EXPECT_TRUE(record.isGroupChanged(3) && record.hasFlag0Or13Or8Or9OrChanges());
  // Empties the set holding group 3. The name and display marks made earlier don't count for this
  // query, so it turns false.
  record.clearSets();
  EXPECT_FALSE(record.hasFlag0Or13Or8Or9OrChanges());
}

TEST(DataChangeRecord, MaterialsMarkMoreThanOtherAttributes) {
  DataChangeRecord record;
  // Type 3 answers the common question but leaves flag2 and flag3 unset; type 2 sets those as
  // well.
  record.addChangedAttribute(3);
  EXPECT_TRUE(record.isMaterialOrSurfaceChanged());
  EXPECT_FALSE(record.has(Change::flag2) || record.has(Change::flag3));
  record.addChangedAttribute(2);
  EXPECT_TRUE(record.has(Change::flag2) && record.has(Change::flag3));
}

// It matters which flags share one call: parameter marked together with power reaches the
// solution, but parameter and name marked in two calls reach the grid. A call without flags also
// means the grid.
TEST(DataChangeRecord, TellsHowFarAnEditReachesByWhatIsMarkedTogether) {
  const struct {
    void (*edit)(DataChangeRecord& record);
    Reach reach;
  } cases[] = {{[](auto&) {}, Reach::display},
               {[](auto& record) { record.mark(Change::flag2, Change::display); }, Reach::display},
               {[](auto& record) { record.markUnit(); }, Reach::display},
               {[](auto& record) { record.markAttached(5, Change::power, Change::geometry); }, Reach::display},
               {[](auto& record) { record.mark(Change::power, Change::parameter); }, Reach::solution},
               {[](auto& record) { record.mark(); }, Reach::grid},
               {[](auto& record) { record.mark(Change::parameter), record.mark(Change::name); }, Reach::grid},
               {[](auto& record) { record.mark(Change::power, Change::geometry); }, Reach::grid}};
  for (const auto& [edit, reach] : cases) {
    // A fresh record per case, because marks would carry over into the next one.
    DataChangeRecord record;
    edit(record);
    EXPECT_EQ(record.getReach(), reach);
  }
}

}  // namespace
