/*
 * Tests grid and time patches, the lists that hold them and the transient control, first by direct
 * calls and then through the data sets of an edit sheet. Lists take patches as unique_ptr, and the
 * tests go on to reach them by raw pointer, index or serial. An edit runs in a fixed order: fill a
 * sheet from the object, change a property, apply the sheet while a second data set receives the
 * old values, then apply that second set to undo it. Host writes down each notification, so the
 * order in which changes are told is tested too.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "datasets/TransientListener.h"
#include "datasets/TransientSolutionDataSet.h"
#include "grid/PRJKeyPointList.h"
#include "model/GridBuildError.h"
#include "settings/PRJGridPatchList.h"
#include "settings/PRJTimePatchList.h"
#include "settings/PRJTransientControl.h"
#include "support/ModelMessages.h"

namespace {

GridPatchRecord gridRecord(uint32_t direction, PatchValues values = {}) { return {{}, direction, values}; }

std::unique_ptr<PRJGridPatch> gridPatch(uint32_t direction) {
  return std::make_unique<PRJGridPatch>(gridRecord(direction));
}

// Equality is about the lines a patch leads to, not about its fields. Units, the direction, and a
// size or power that the step type and distribution do not use are left out of it.
TEST(Patch, EqualPatchesAskForTheSameLines) {
  const PatchValues uniform{.start = 1, .end = 2, .stepType = 1, .cellCount = 5, .maximumSize = 0.1f, .power = 2.5f};
  // Copies uniform and replaces one field through a member pointer, so each case differs from the
  // base in a single value.
  const auto changed = [&](auto PatchValues::*member, auto to) {
    PatchValues values = uniform;
    values.*member = to;
    return values;
  };
  const struct {
    PatchValues values;
    bool equal;
  } cases[] = {
      {uniform, true},
      {changed(&PatchValues::startUnit, 3), true},
      {changed(&PatchValues::maximumSize, 0.2f), true},
      {changed(&PatchValues::power, 1.0f), true},
      {changed(&PatchValues::end, 2.00001f), false},
      {changed(&PatchValues::cellCount, 6), false},
      {changed(&PatchValues::stepType, 0), false},
      {changed(&PatchValues::distribution, 1), false},
  };
  const PRJGridPatch patch(gridRecord(1, uniform));
  // The patch on the left has direction 1 and those on the right direction 2, so the first case
  // also shows that direction does not count.
  for (const auto& [values, equal] : cases) EXPECT_EQ(patch.equals(PRJGridPatch(gridRecord(2, values))), equal);

  // With step type 2 the maximum size decides, so 0.1 against 0.2 makes the patches unequal, while
  // the same change under step type 1 above did not. getNumCells then has no value, although
  // cellCount still holds 5.
  PatchValues sized = changed(&PatchValues::stepType, 2), finer = sized;
  finer.maximumSize = 0.2f;
  EXPECT_FALSE(PRJTimePatch({{}, sized}).equals(PRJTimePatch({{}, finer})));
  EXPECT_EQ(PRJTimePatch({{}, sized}).getMaxSize(), 0.1f);
  EXPECT_EQ(PRJTimePatch({{}, sized}).getNumCells(), std::nullopt);
  // The record says 2.5, but the rule of this patch carries 1. That is why a different power left
  // the patches equal.
  EXPECT_EQ(patch.getRule().power, 1);
}

TEST(Patch, PrintsItsValues) {
  // Filled by position, so moving a field in PatchValues changes the output expected below: 1 and
  // 2 are the start and its unit, 3 and 4 the end and its unit. The eighth value, 8, is not
  // printed.
  const PatchValues values{1, 2, 3, 4, 0, 6, 7, 8, 1, 2.5f};
  GridPatchRecord record = gridRecord(2, values);
  record.identity.setName("Fine");
  std::ostringstream text;
  PRJGridPatch(record).print(text);
  // EndsWith leaves open whatever is printed before the name.
  EXPECT_THAT(text.str(), testing::EndsWith("Name - Fine\nUse Count - 0\nGridPatch \nstart location    1\n"
                                            "start location unit2\nend location      3\nend location Unit 4\n"
                                            "GridPatchStep     0\nnum cells         6\nmax size          7\n"
                                            "Patch distribution1\nPatch direction   2\nPatch power       2.5\n"));
}

TEST(GridPatch, KnowsWhereItWasApplied) {
  PRJGridPatch patch(gridRecord(2, {.start = 0.3f, .end = 0.8f, .cellCount = 3}));
  PRJKeyPointList lines(ZYNDoubleBox(0, 1, 0, 1, 0, 1), {1e-6f, 1e-6f, 1e-6f});
  // Applying the rule writes its outcome into patch.applied, which getAppliedBox needs. Along
  // direction 2 the box of the whole grid is narrowed to 0.3 to 0.8, and the other two axes keep 0
  // to 1.
  lines.applyPatch(patch.getRule(), patch.applied, 2);
  EXPECT_EQ(patch.applied.count, 3);
  EXPECT_TRUE(patch.getAppliedBox(2).equals(ZYNDoubleBox(0, 1, 0.3f, 0.8f, 0, 1)));
  // A copy has not been applied anywhere, so the count of 3 must not come along.
  EXPECT_EQ(PRJGridPatch(patch).applied.count, 0);

  // Has to exist before the failing call, as it gathers the message that goes with the exception.
  // The patch was applied along direction 2, so asking for its box along 1 throws.
  const ModelMessages messages;
  EXPECT_THROW(patch.getAppliedBox(1), GridBuildError);
  ASSERT_EQ(messages.all.size(), 1u);
  EXPECT_EQ(messages.all[0].number, 999u);
}

TEST(GridPatchList, StepsThroughTheDirections) {
  PRJGridPatchList list;
  std::vector<PRJGridPatch*> patches;
  // patches[0] lies in direction 1 and patches[1] to patches[3] in direction 3. The raw pointers
  // are kept because the list takes over ownership.
  for (const uint32_t direction : {1u, 3u, 3u, 3u}) {
    auto patch = gridPatch(direction);
    patches.push_back(patch.get());
    list.addPatch(std::move(patch));
  }
  // Positions count from 1 within a direction, so 0 and 4 both miss the three patches of direction
  // 3. Direction 7 does not exist, and the lookup lands in direction 3. The patch found becomes
  // the current one.
  EXPECT_EQ(list.getPatch(0, 3), nullptr);
  EXPECT_EQ(list.getPatch(4, 3), nullptr);
  EXPECT_EQ(list.getPatch(1, 7), patches[1]);
  EXPECT_EQ(list.getCurrentPatch(), patches[1]);

  // The list hands ownership back in a temporary, so the patch is destroyed at the end of this
  // line and patches[3] dangles from here on. As it was the last of its direction, the one before
  // it becomes current.
  EXPECT_EQ(list.removePatch(patches[3]->getSerial()).get(), patches[3]);
  EXPECT_EQ(list.getCurrentPatch(), patches[2]);
  auto between = gridPatch(1);
  PRJGridPatch* const inserted = between.get();
  // An unknown serial is refused without taking the patch, so the caller still owns it and can try
  // again below.
  EXPECT_FALSE(list.insertPatchAfter(std::move(between), ZYNSerial()));
  ASSERT_TRUE(between);
  // The new patch has direction 1 but goes where its neighbour is: it becomes the second of
  // direction 3, and direction 1 still starts with patches[0].
  EXPECT_TRUE(list.insertPatchAfter(std::move(between), patches[1]->getSerial()));
  EXPECT_EQ(list.getPatch(2, 3), inserted);
  EXPECT_EQ(list.selectDirection(1), patches[0]);
  EXPECT_EQ(list.selectDirection(2), nullptr);

  std::ostringstream text;
  PRJGridPatchList().print(text);
  EXPECT_EQ(text.str(),
            "GridPatchList \n direction 1\n number of patches 0\n direction 2\n number of patches 0\n"
            " direction 3\n number of patches 0\n");
}

TEST(TimePatchList, HasEachPatchOnce) {
  PRJTimePatchList list;
  auto first = std::make_unique<PRJTimePatch>(TimePatchRecord());
  // The copy keeps the serial of first and is refused as a duplicate, while clone gives a patch
  // that the list accepts beside it. Both are made before first is moved away.
  auto same = std::make_unique<PRJTimePatch>(*first), other = first->clone();
  const ZYNSerial serial = first->getSerial();
  EXPECT_TRUE(list.addPatch(std::move(first)));
  EXPECT_FALSE(list.addPatch(std::move(same)));
  EXPECT_TRUE(same);
  EXPECT_TRUE(list.addPatch(std::move(other)));
  EXPECT_EQ(list.getNumPatches(), 2u);
  // Unlike the grid list, this one counts from 0, so with two patches index 2 is already past the
  // end.
  EXPECT_EQ(list.getPatch(-1), nullptr);
  EXPECT_EQ(list.getPatch(2), nullptr);
  EXPECT_TRUE(list.removePatch(serial));
  EXPECT_FALSE(list.removePatch(serial));
  EXPECT_EQ(list.findPatch(serial), nullptr);
}

// The constructor sets flag back to 0 and keeps the other values of the record, here the end time
// of 60.
TEST(TransientControl, IsMadeWithoutTheFlag) {
  TransientControlRecord record;
  record.flag = 1;
  record.totalEndTime = 60;
  PRJTransientControl control(record);
  EXPECT_EQ(control.getRecord().flag, 0);
  EXPECT_EQ(control.getTotalEndTime(), 60);
  EXPECT_EQ(PRJTransientControl().getKeypointTolerance(), 1e-5f);
}

// What the host of a transient solution is told.
struct Host final : zyndata::TransientListener {
  void transientControlChanged(const TransientControlRecord& record) override {
    log << "ends " << record.totalEndTime << '\n';
  }
  void timePatchRemoved(const EntityRecord& identity) override { log << "removed " << identity.getName() << '\n'; }
  void timePatchModified(PRJTimePatch& patch) override { log << "modified " << patch.getName() << '\n'; }
  void timePatchAdded(PRJTimePatch& patch) override { log << "added " << patch.getName() << '\n'; }
  // Leaves an empty stream behind, so each expectation sees just what was told since the last
  // call.
  std::string takeLog() { return std::exchange(log, {}).str(); }

  std::ostringstream log;
};

TEST(TransientControl, IsEditedInTheSheet) {
  Host host;
  // One set holds the edit, before receives the values it replaces, and redo receives those that
  // the undo replaces.
  zyndata::TransientSolutionDataSet edited(&host), before(&host), redo(&host);
  zyndata::TransientOverallDataSet& next = edited.getTransientOverallDataSet();
  PRJTransientControl control;
  control.fillDataSet(next);
  control.fillDataSet(before.getTransientOverallDataSet());
  control.applyDataSet(next, before.getTransientOverallDataSet());
  EXPECT_EQ(host.takeLog(), "");

  next.totalEndTime.setValue(60);
  next.periodStartTime.setValue(5);
  // Two properties were changed, yet the host is told once per apply. The duration was not touched
  // and stays 1.
  control.applyDataSet(next, before.getTransientOverallDataSet());
  EXPECT_EQ(control.getTotalEndTime(), 60);
  EXPECT_EQ(control.getPeriodStartTime(), 5);
  EXPECT_EQ(control.getPeriodDuration(), 1);
  control.applyDataSet(before.getTransientOverallDataSet(), redo.getTransientOverallDataSet());
  EXPECT_EQ(control.getTotalEndTime(), 1);
  EXPECT_EQ(control.getPeriodStartTime(), 0);
  EXPECT_EQ(host.takeLog(), "ends 60\nends 1\n");
}

TEST(TimePatchList, IsEditedInTheSheetAndComesBackWhole) {
  Host host;
  zyndata::TransientSolutionDataSet edited(&host), before(&host), redo(&host);
  zyndata::TransientTimePatchesDataSet& next = edited.getTimePatchesDataSet();
  PRJTimePatchList list;
  for (const char* const name : {"Heat", "Hold", "Cool"}) {
    TimePatchRecord record{{}, {.start = 1, .end = 2, .stepType = 2, .maximumSize = 0.5f, .distribution = 3}};
    record.values.startUnit = 1, record.values.endUnit = 2;
    record.identity.setName(name);
    list.addPatch(std::make_unique<PRJTimePatch>(record));
  }
  // Puts the values and units of all patches into one text, so that a field lost on the way
  // through undo shows up in a single comparison.
  const auto print = [&] {
    std::ostringstream text;
    for (uint32_t i = 0; i < list.getNumPatches(); ++i) {
      const auto [identity, values] = list.getPatch(static_cast<int>(i))->getRecord();
      text << identity.getName() << ' ' << values.start << ' ' << values.end << ' ' << values.stepType << ' '
           << values.cellCount << ' ' << values.maximumSize << ' ' << values.distribution << ' ' << values.startUnit
           << values.endUnit << values.maximumSizeUnit << '\n';
    }
    return text.str();
  };
  const std::string original = print();

  list.fillDataSet(next);
  // Index 2 is Cool. Removals are told first, then each patch that stays is told as modified, even
  // Hold, whose values were not edited.
  next.removeTimePatch(2);
  next.getTimePatches()[0]->end.setValue(3);
  list.applyDataSet(next, before.getTimePatchesDataSet());
  EXPECT_EQ(host.takeLog(), "removed Cool\nmodified Heat\nmodified Hold\n");
  EXPECT_EQ(list.getPatch(0)->getEnd(), 3);

  // The undo has to bring back a patch that the list no longer holds, with units, size and
  // distribution as they were. It is told last, as added.
  list.applyDataSet(before.getTimePatchesDataSet(), redo.getTimePatchesDataSet());
  EXPECT_EQ(host.takeLog(), "modified Heat\nmodified Hold\nadded Cool\n");
  EXPECT_EQ(print(), original);

  // The patches take the time unit of the sheet as their own. The start stays 1, so choosing a
  // unit does not rescale the number.
  ASSERT_TRUE(edited.getTimeUnitProperty().setValueFromString("ms"));
  list.applyDataSet(next, before.getTimePatchesDataSet());
  const PatchValues values = list.getPatch(0)->getRecord().values;
  EXPECT_EQ(values.startUnit, edited.getTimeUnitProperty().value);
  EXPECT_EQ(values.start, 1);
}

}  // namespace
