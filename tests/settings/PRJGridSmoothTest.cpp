/*
 * Applies edited data sets to the grid smoothing settings and compares the resulting record. A
 * data set is filled from the settings, changed and applied; applying also fills a second data
 * set, which undoes the edit when it is applied in turn. The tests cover single edits, presets,
 * one direction against all three, limits on numbers, and a domain without extent.
 */
#include <gtest/gtest.h>

#include <array>
#include <bit>

#include "data/DataChangeRecord.h"
#include "datasets/SystemGridDataSet.h"
#include "settings/PRJGridSmooth.h"
#include "support/SettingsEdits.h"

using namespace zyndata;

namespace {

class PRJGridSmoothSheet : public testing::Test {
 protected:
  using Words = std::array<uint32_t, sizeof(GridSmoothRecord) / 4>;

  // Three directions that differ in everything.
  static GridSmoothRecord mixedRecord() {
    GridSmoothRecord record;
    record.directions = {{{1e-5f, 10.1f, 3, 1, 1}, {2e-5f, 20.2f, 4, 2, 0}, {3e-5f, 30.3f, 5, 3, 1}}};
    return record;
  }
  // Comparing the bits of the whole record shows whether undo restores every field exactly,
  // without a list of fields to keep up to date.
  static Words wordsOf(const PRJGridSmooth& settings) { return std::bit_cast<Words>(settings.getRecordData()); }

  std::unique_ptr<SystemGridDataSet> filled() {
    auto set = std::make_unique<SystemGridDataSet>();
    settings.fillDataSet(*set, extent);
    return set;
  }
  // Returns the data set that takes this edit back. Applying that one returns the redo in the same
  // way.
  std::unique_ptr<SystemGridDataSet> apply(SystemGridDataSet& next) {
    auto previous = std::make_unique<SystemGridDataSet>();
    settings.applyDataSet(next, *previous, changes, extent);
    return previous;
  }

  PRJGridSmooth settings{mixedRecord()};
  // The three extents differ, so a size computed with the wrong axis shows up.
  Vector3D extent{1, 2, 4};
  DataChangeRecord changes;
};

TEST_F(PRJGridSmoothSheet, TakesEachEditAndUndoesIt) {
  int told = 0;
  const auto applyAndCount = [&](DataSet& next, DataSet& previous) {
    const Words before = wordsOf(settings);
    settings.applyDataSet(next, previous, changes, extent);
    // Counts the calls that altered at least one word of the record.
    told += wordsOf(settings) != before;
  };
  EXPECT_EQ(countUndoneEdits([] { return std::make_unique<SystemGridDataSet>(); },
                             [&](DataSet& set) { settings.fillDataSet(set, extent); }, applyAndCount,
                             [&] { return wordsOf(settings); }, told),
            20);
  EXPECT_TRUE(changes.has(Change::gridSmoothing));
}

TEST_F(PRJGridSmoothSheet, APresetFillsAllDirectionsByTheirExtents) {
  const Words start = wordsOf(settings);
  const auto set = filled();
  set->presetGridConstraints.setStoredValue(PresetGridAction::indexFromPreset(2));
  const auto previous = apply(*set);
  const GridSmoothRecord& record = settings.getRecordData();
  for (int i = 0; i < 3; ++i) {
    const GridSmoothRecord::Direction& direction = record.directions[i];
    // The smallest size is a length and grows with the extent: for z it is 0.00055078619 * 4,
    // about 0.0022. The largest size is a percentage and so equal in all directions.
    EXPECT_FLOAT_EQ(direction.minimumSize, 0.00055078619 * extent[i]);
    EXPECT_FLOAT_EQ(direction.maximumSize, 7.308546415f);
    EXPECT_EQ(direction.minimumNumber, 60u);
    EXPECT_EQ(direction.smoothingValue, 27u);
  }
  EXPECT_EQ(record.direction, 0u);
  EXPECT_EQ(record.directions[1].minNoMaxSize, 0u);

  const auto redo = apply(*previous);
  EXPECT_EQ(wordsOf(settings), start);
  apply(*redo);
  EXPECT_EQ(record.directions[2].minimumNumber, 60u);

  const auto none = filled();
  none->presetGridConstraints.setStoredValue(0);
  apply(*none);
  EXPECT_EQ(record.smoothingOn, 0u);
  EXPECT_EQ(record.directions[2].minimumNumber, 1u);
}

TEST_F(PRJGridSmoothSheet, ChangesAllDirectionsTogetherAndThenOne) {
  const auto numbers = [&] {
    const auto& [x, y, z] = settings.getRecordData().directions;
    return std::array{x.minimumNumber, y.minimumNumber, z.minimumNumber};
  };
  // Direction 0 edits all three together, with the values of axes[0] standing for them.
  settings.setDirection(0);
  const Words start = wordsOf(settings);
  const auto all = filled();
  all->axes[0].minimumNumber.setStoredValue(20);
  all->axes[1].smoothingValue.setStoredValue(9);  // not on show
  const auto beforeAll = apply(*all);
  EXPECT_EQ(numbers(), (std::array{20u, 20u, 20u}));
  EXPECT_EQ(settings.getRecordData().directions[1].smoothingValue, 2u);

  const auto one = filled();
  // Directions count from 1 and axes from 0, so direction 2 belongs to axes[1].
  one->direction.setStoredFromModelValue(2);
  one->axes[1].minimumNumber.setStoredValue(7);
  const auto beforeOne = apply(*one);
  EXPECT_EQ(numbers(), (std::array{20u, 7u, 20u}));
  // Undo has to run backwards, the latest edit first, because each data set restores the state
  // just before its own edit.
  apply(*beforeOne);
  EXPECT_EQ(numbers(), (std::array{20u, 20u, 20u}));
  apply(*beforeAll);
  EXPECT_EQ(wordsOf(settings), start);
}

TEST_F(PRJGridSmoothSheet, RaisesALargestSizeThatIsBelowTheSmallest) {
  GridSmoothRecord record = mixedRecord();
  // 1 % of the extent of 2 m is 0.02 m, which is less than the smallest size of 0.1 m.
  record.directions[1] = {.minimumSize = 0.1f, .maximumSize = 1, .minNoMaxSize = 0};
  settings.setRecord(record);
  const Words start = wordsOf(settings);
  const auto set = filled();
  // This stores the 0 that the record already has, and the largest size is raised all the same, to
  // twice the smallest.
  set->axes[1].minNoMaxSize.setStoredFromModelValue(0);
  const auto previous = apply(*set);
  EXPECT_FLOAT_EQ(settings.getMaxSizePercent(2), 10);  // 0.2 m of 2 m
  apply(*previous);
  EXPECT_EQ(wordsOf(settings), start);
}

TEST_F(PRJGridSmoothSheet, LimitsWhatBecomesAnInteger) {
  GridSmoothRecord record = mixedRecord();
  // This is above 2147483647, the largest signed 32-bit integer, and undo still has to bring it
  // back unchanged.
  record.directions[0].smoothingValue = 4'000'000'000;
  settings.setRecord(record);
  const Words start = wordsOf(settings);
  const auto set = filled();
  // A double this large cannot be converted to an integer, so it must be limited first.
  set->axes[0].minimumNumber.setStoredValue(1e300);
  set->axes[0].smoothingValue.setStoredValue(51);
  const auto previous = apply(*set);
  EXPECT_EQ(settings.getRecordData().directions[0].minimumNumber, 2147483647u);
  EXPECT_EQ(settings.getRecordData().directions[0].smoothingValue, 50u);
  apply(*previous);
  EXPECT_EQ(wordsOf(settings), start);
}

TEST_F(PRJGridSmoothSheet, KeepsThePercentageOfADomainWithoutExtent) {
  extent.z = 0;
  const auto set = filled();
  EXPECT_EQ(set->axes[2].maximumSize.value, 0);
  // A length has no percentage of an extent of 0, so the 30.3 in the record must survive this
  // edit.
  set->axes[2].maximumSize.setStoredValue(1);
  set->presetGridConstraints.setStoredValue(PresetGridAction::indexFromPreset(0));
  apply(*set);
  EXPECT_EQ(settings.getMaxSizePercent(3), 30.3f);
  EXPECT_EQ(settings.getRecordData().directions[2].minimumSize, 3e-5f);
}

TEST(PRJGridSmooth, BelongsToTheAnalysisOfItsRecord) {
  GridSmoothRecord record;
  record.availabilityMask = emAnalysis;
  PRJGridSmooth settings(record);
  EXPECT_EQ(settings.getAvailabilityMask(), emAnalysis);
  // The new record brings its own mask, which replaces that of the old one.
  settings.setRecord({});
  EXPECT_EQ(settings.getAvailabilityMask(), availabilityUnset);
}

}  // namespace
