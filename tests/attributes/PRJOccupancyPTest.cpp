/*
 * Checks the heat that a group of people gives off, its text dump, and which edits mark a change
 * of power. One object serves all the cases, so each edit is undone and compared with a fresh
 * object before the next one.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "attributes/PRJOccupancyP.h"
#include "datasets/OccupancyDataSet.h"
#include "support/AttributeEdits.h"

namespace {

using zyndata::OccupancyDataSet;

TEST(PRJOccupancyP, HeatsByTheNumberAndTheActivityOfPeople) {
  OccupancyAttributeRecord record;
  initOccupancyRecord(record, "Office");
  record.occupancyLevel = 12;
  record.activityOption = 1;
  record.activityValue = 75;
  PRJOccupancyP people(record);
  EXPECT_EQ(people.getHeatLoad(), 960);
  std::ostringstream text;
  people.print(text);
  EXPECT_NE(text.str().find("\n       fOccupancyLevel= 1.200000e+01\n    fActivityOption=1\n"), std::string::npos);

  // Activity option 1 gives 80 per person and 12 * 80 = 960; option 2 gives 120, so two people
  // make 240. Option 3 uses the stored activityValue, 12 * 75 = 900. A new power unit alters
  // neither heat nor mark.
  const struct {
    std::function<void(OccupancyDataSet&)> change;
    float heat;
    bool marksPower;
  } cases[] = {{[](auto& set) { set.activityLevel.setValue(3); }, 900, true},
               {[](auto& set) { set.activityLevel.setValue(2), set.occupancyLevel.setValue(2); }, 240, true},
               {[](auto& set) { set.powerUnit.setValue(1); }, 960, false}};
  for (const auto& [change, heat, marksPower] : cases) {
    zyndata::DataChangeRecord changes;
    const auto undo = edit<OccupancyDataSet>(people, change, nullptr, &changes);
    EXPECT_EQ(people.getHeatLoad(), heat);
    EXPECT_EQ(changes.has(zyndata::Change::power), marksPower);
    applyTo(people, *undo);
    EXPECT_EQ(people.getHeatLoad(), 960);
    EXPECT_TRUE(people.isEqual(PRJOccupancyP(record)));
  }
  // The data set shows 3.9 people as 3. An edit that changes nothing must not write that truncated
  // number back.
  record.occupancyLevel = 3.9f;
  PRJOccupancyP few(record);
  edit<OccupancyDataSet>(few, [](auto& set) { EXPECT_EQ(set.occupancyLevel.value, 3); });
  EXPECT_EQ(few.getOccupancyLevel(), 3.9f);
}

}  // namespace
