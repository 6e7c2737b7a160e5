/*
 * Checks the time patches of a transient solution, the table that lists them and the editor patch
 * that changes the selected ones together. Edits in a cell reach the patch, after which the table
 * is sorted again and the selection follows its patch to the new row. The editor shows what the
 * selected patches have in common and writes back values that the user entered. The switch for the
 * transient solution decides whether all of this can be edited.
 */
#include <gmock/gmock.h>

#include "datasets/TransientTimePatchesDataSet.h"
#include "support/SettingText.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

// The order of the members matters: the set is built on the overall data, and the table and the
// editor are references into the set.
struct Patches {
  explicit Patches(std::initializer_list<TransientTimePatchesDataSet::NewPatch> present = {}) {
    overall.transientSolution.initValue(true);
    for (const auto& [name, start, end] : present) set.createTimePatch(name, start, end);
    // The rows are refreshed once after the last patch, because names() reads the table and not
    // the patches.
    set.refreshTimePatchTable();
  }

  std::vector<std::string> names() const {
    std::vector<std::string> names;
    for (std::size_t row = 0; row < table.getNumberOfRows(); ++row) names.push_back(textOf(*table.getCell(row, 0)));
    return names;
  }
  TransientTimePatch& patch(std::size_t position) const { return *set.getTimePatches()[position]; }

  TransientOverallDataSet overall{nullptr};
  TransientTimePatchesDataSet set{overall};
  TransientTimePatchTableProperty& table = set.timePatchTable;
  TransientTimePatch& editor = set.editorPatch;
};

}  // namespace

TEST(TransientTimePatches, StandInTheOrderOfTimeWhateverTheUserEdits) {
  Patches patches;
  for (int i = 0; i < 3; ++i) patches.table.appendRow();
  EXPECT_THAT(patches.names(), ElementsAre("New Time Patch 1", "New Time Patch 2", "New Time Patch 3"));
  // The row added last is selected, which is the one that the edits below move about.
  EXPECT_THAT(patches.table.getSelectedRows(), ElementsAre(2));

  // The last one moves before the first: its end cannot pass its start.
  const auto enter = [&](std::size_t row, int column, const char* text) {
    const bool taken = patches.table.getCell(row, column)->setValueFromString(text);
    patches.table.modifyRow(row);
    return taken;
  };
  EXPECT_FALSE(enter(2, 2, "0.5"));
  // The start of 0 ties with that of New Time Patch 1, so the order is left to the ends. An end of
  // 0.5 in the next edit then brings the third patch to the front.
  EXPECT_TRUE(enter(2, 1, "0"));
  EXPECT_THAT(patches.names(), ElementsAre("New Time Patch 1", "New Time Patch 3", "New Time Patch 2"));
  EXPECT_TRUE(enter(1, 2, "0.5"));
  EXPECT_THAT(patches.names(), ElementsAre("New Time Patch 3", "New Time Patch 1", "New Time Patch 2"));
  // The selection belongs to the patch and not to the row number: it went from row 2 by way of row
  // 1 to row 0.
  EXPECT_THAT(patches.table.getSelectedRows(), ElementsAre(0));
  EXPECT_THAT(patches.set.getSelectedIntervals(), ElementsAre(Pair(0, 0.5)));

  // No change names a row whose cells go with their patch.
  EXPECT_EQ(patches.table.getCurrentChangeRow(), nullptr);
  EXPECT_EQ(patches.table.state, ValueState::loaded);

  // Row 0 is selected, so deleting row 1 removes both and leaves one patch.
  patches.table.deleteRow(1);  // and the selected one
  EXPECT_THAT(patches.names(), ElementsAre("New Time Patch 2"));
  // A row that does not exist is ignored.
  patches.table.deleteRow(7);
  EXPECT_THAT(patches.names(), ElementsAre("New Time Patch 2"));
  // The first patch is gone, so its number is free and is given out again.
  EXPECT_EQ(patches.set.makeNewTimePatchName(), "New Time Patch 1");

  patches.set.deleteTimePatches();
  EXPECT_THAT(patches.names(), IsEmpty());
}

// Start 1 puts a, z and c before b. Among these, end 4 goes before end 5, and the name settles the
// tie between a and z.
TEST(TransientTimePatches, AreSortedByStartEndAndName) {
  const Patches patches({{"b", 2, 3}, {"c", 1, 5}, {"z", 1, 4}, {"a", 1, 4}});
  EXPECT_THAT(patches.names(), ElementsAre("a", "z", "c", "b"));
}

TEST(TransientTimePatches, LieBetweenGivenTimes) {
  Patches patches({{"old", 0, 9}});
  // Replaces the patches that were there. Three times make two patches, and the second runs from 1
  // to 3 with a step size of 2; a single time makes none.
  patches.set.setTimePatchesFromTimes(std::vector<double>{0, 1, 3});
  EXPECT_THAT(patches.names(), ElementsAre("Time Patch 1", "Time Patch 2"));
  EXPECT_EQ(patches.patch(1).stepSize.value, 2);
  patches.set.setTimePatchesFromTimes(std::vector<double>{5});
  EXPECT_THAT(patches.names(), IsEmpty());
}

TEST(TransientTimePatches, AreEditedTogetherWhereTheUserEntersAValue) {
  Patches patches({{"a", 0, 1}, {"b", 1, 2}, {"c", 2, 3}});
  patches.patch(0).steps.setValue(4);
  patches.patch(1).steps.setValue(5);
  // The steps of a and c differ, so the editor shows them as mixed, while their equal index is
  // shown as an ordinary value.
  patches.table.setSelectedRows({0, 2});
  EXPECT_EQ(patches.editor.steps.state, ValueState::mixed);
  EXPECT_EQ(patches.editor.index.state, ValueState::loaded);

  // Only the kind of steps is entered here. The mixed number must not be written back, or a would
  // lose its 4.
  ASSERT_TRUE(patches.editor.stepsType.setValueFromString("minimumNumber"));
  patches.set.updateStates();
  EXPECT_EQ(patches.editor.steps.state, ValueState::mixed);
  patches.set.applyEditorPatch();
  const auto kinds = [&] {
    std::vector<std::pair<unsigned, int>> kinds;
    for (const auto& patch : patches.set.getTimePatches())
      kinds.emplace_back(patch->stepsType.value, patch->steps.value);
    return kinds;
  };
  EXPECT_THAT(kinds(), ElementsAre(Pair(1, 4), Pair(0, 5), Pair(1, 1)));  // the last raises its own
  // Now a number is entered, so both selected patches take 8, while b keeps its kind and its 5
  // throughout.
  ASSERT_TRUE(patches.editor.steps.setValue(8));
  patches.set.applyEditorPatch();
  EXPECT_THAT(kinds(), ElementsAre(Pair(1, 8), Pair(0, 5), Pair(1, 8)));
  EXPECT_THAT(patches.names(), ElementsAre("a", "b", "c"));
}

TEST(TransientTimePatches, ShowWhatTheirKindOfStepsNeeds) {
  Patches patches;
  TransientTimePatch& patch = patches.set.createNewTimePatch("new", 0, 2);
  // Collects the keys of the visible settings in their order, so that a whole set can be compared
  // at once.
  const auto shown = [&] {
    std::vector<std::string_view> keys;
    for (const Property* setting : patch.settings()) {
      if (setting->visibility == Visibility::shown) keys.push_back(setting->key.name);
    }
    return keys;
  };
  EXPECT_THAT(shown(), ElementsAre("name", "start", "end", "stepsType", "steps", "distributionType", "index"));
  EXPECT_FALSE(patch.steps.setValue(0));

  // This kind asks for a step size in place of a number, a distribution and an index. The
  // visibility follows only after updateDependentProperties.
  patch.stepsType.setValue(2);
  patch.updateDependentProperties();
  EXPECT_THAT(shown(), ElementsAre("name", "start", "end", "stepsType", "stepSize"));
  EXPECT_EQ(textOf(patch.distributionType), "uniform");
  // The lowest step size depends on the length of the patch, here 2: a size of 0.0002 makes 10,000
  // steps and is taken, while 0.0001 would make 20,000 and is refused.
  EXPECT_FALSE(patch.stepSize.setValue(0.0001));
  EXPECT_TRUE(patch.stepSize.setValue(0.0002));

  // With no length there is nothing to derive a lowest size from, so 1e-9 is taken; zero is still
  // refused.
  patch.end.setStoredValue(0);  // without length
  patch.updateDependentProperties();
  EXPECT_FALSE(patch.stepSize.setValue(0));
  EXPECT_TRUE(patch.stepSize.setValue(1e-9));
}

TEST(TransientTimePatches, CanBeReadButNotEditedWithoutATransientSolution) {
  Patches patches({{"a", 0, 60}});
  patches.table.selectRow(0);
  // True only if the table and every setting of both the editor and the patch are read-only, so
  // one forgotten setting is enough to fail.
  const auto readOnly = [&] {
    bool all = patches.table.visibility == Visibility::readOnly;
    for (TransientTimePatch* patch : {&patches.editor, &patches.patch(0)}) {
      for (const Property* setting : patch->settings()) all = all && setting->visibility == Visibility::readOnly;
    }
    return all;
  };
  // Goes off, on and off again, so that the way back to read-only is covered too.
  for (const bool on : {false, true, false}) {
    patches.overall.transientSolution.setValue(on);
    patches.set.updateStates();
    EXPECT_EQ(readOnly(), !on);
    EXPECT_EQ(patches.patch(0).name.visibility == Visibility::shown, on);
  }
  // The unit can still change while editing is off. It affects the displayed text, 1 minute, and
  // leaves the stored 60 seconds alone.
  ASSERT_TRUE(patches.overall.timeUnit.setValueFromString("min"));
  EXPECT_EQ(textOf(*patches.table.getCell(0, 2)), "1");
  EXPECT_EQ(patches.patch(0).end.value, 60);

  // Laid out twice, because a second pass must neither repeat nor lose an entry.
  for (int i = 0; i < 2; ++i) {
    EXPECT_THAT(layoutOf(patches.set),
                ElementsAre(testing::EndsWith(": timePatchTable"),
                            testing::EndsWith(": stepsType steps stepSize distributionType index")));
  }
}
