/*
 * Checks the round trip between an object and its data set. An object lists its fields once in
 * exchange, and that one list serves both fill, which loads the settings, and apply, which writes
 * modified settings to the object. While writing, apply puts the previous values into a second
 * data set and marks flags in a record. Applying that second set undoes the change and yields the
 * data for redoing it. Further tests cover mixed selections, refused values and settings that are
 * only shown.
 */
#include <gtest/gtest.h>

#include "data/Exchange.h"
#include "data/Plate.h"

using namespace zyndata;

namespace {

// Applies the change and hands back the undo data.
std::unique_ptr<DataSet> applyTo(Plate& plate, DataSet& next, FlagRecord& record, bool* changed = nullptr) {
  // A full PlateDataSet even if next is a plainer one, so there is room to keep fields that next
  // doesn't list.
  auto old = std::make_unique<PlateDataSet>();
  const bool any = apply(plate, next, *old, record);
  if (changed) *changed = any;
  return old;
}

// Applies undo data, which leaves the data of the opposite step.
std::unique_ptr<DataSet> swap(Plate& plate, std::unique_ptr<DataSet> kept) {
  // The marks are dropped here, since the callers compare just the plate.
  FlagRecord record;
  return applyTo(plate, *kept, record);
}

struct Edit {
  const char* what;
  std::function<void(PlateDataSet&)> make;
};

}  // namespace

TEST(Exchange, EveryChangeIsUndoneAndRedone) {
  const Edit edits[] = {
      {"one of two settings of a field", [](PlateDataSet& set) { set.transparency.setValue(0.5); }},
      {"the other one", [](PlateDataSet& set) { set.specifiedTransparency.setValue(0.75); }},
      {"a field that another one follows", [](PlateDataSet& set) { set.smallestCell.setValue(0.5); }},
      {"settings that exclude each other",
       [](PlateDataSet& set) {
         set.holeType.setValueFromString("round");
         set.thick.setValue(false);
       }},
      {"everything", [](PlateDataSet& set) { set.markAllModified(); }},
  };
  for (const Edit& edit : edits) {
    SCOPED_TRACE(edit.what);
    // Starts with hexagonal holes on a thick plate so that the round, thin edit changes both at
    // once. Undoing it has to bring the pair back together, although neither the old hole type nor
    // the new thickness fits the other.
    Plate plate{.holeType = 40, .thick = 1};  // hexagonal holes need a thick plate
    const Plate before = plate;
    PlateDataSet next;
    fill(plate, next);
    edit.make(next);
    FlagRecord record;
    auto kept = applyTo(plate, next, record);
    const Plate after = plate;
    EXPECT_FALSE(record.marked.empty());
    // Each swap produces the data for the next one. The second round therefore tests undo data
    // that itself came from a redo.
    for (int round = 0; round < 2; ++round) {
      kept = swap(plate, std::move(kept));
      EXPECT_TRUE(plate == before);
      kept = swap(plate, std::move(kept));
      EXPECT_TRUE(plate == after);
    }
  }
}

TEST(Exchange, SelectionThatDiffersIsChangedOnlyWhereTheUserDid) {
  Plate one, two;
  two.position = 5;
  two.rows = 7;
  const Plate oneBefore = one, twoBefore = two;
  PlateDataSet shown, second;
  fill(one, shown);
  fill(two, second);
  // Position and rows differ and become mixed, but the merge still succeeds because other settings
  // agree.
  EXPECT_TRUE(shown.merge(second));
  int rows = -1;
  EXPECT_FALSE(shown.rows.getValue(rows));

  FlagRecord record;
  // Starts as true so that false must have been written. It holds the answer for the last plate;
  // the comparisons below cover both.
  bool changed = true;
  for (Plate* plate : {&one, &two}) applyTo(*plate, shown, record, &changed);
  EXPECT_FALSE(changed);
  EXPECT_TRUE(one == oneBefore && two == twoBefore && record.marked.empty());

  shown.rows.setValue(9);
  for (Plate* plate : {&one, &two}) {
    applyTo(*plate, shown, record, &changed);
    EXPECT_TRUE(changed);
    EXPECT_EQ(plate->rows, 9);
  }
  // The rows were edited and reach both plates, while the differing position was not and stays 5.
  // The record shows geometry as the single mark.
  EXPECT_EQ(two.position, 5);
  EXPECT_EQ(record.marked, std::set{Flag::geometry});
}

TEST(Exchange, RefusedChangeLeavesObjectUndoDataAndRecordAlone) {
  Plate plate;
  const Plate before = plate;
  PlateDataSet next, old;
  fill(plate, next);
  // Loads the undo data so that its states tell what apply kept: a refused setting stays loaded, a
  // taken one becomes changed.
  fill(plate, old);
  next.name.setValue("");
  next.holeType.setValueFromString("hexagonal");
  FlagRecord record;
  EXPECT_FALSE(apply(plate, next, old, record));
  EXPECT_TRUE(plate == before && record.marked.empty());
  next.rows.setValue(4);  // beside a change that is taken
  EXPECT_TRUE(apply(plate, next, old, record));
  EXPECT_EQ(old.name.state, ValueState::loaded);
  EXPECT_EQ(old.holeType.state, ValueState::loaded);
  EXPECT_EQ(old.rows.state, ValueState::changed);
  EXPECT_EQ(record.marked, std::set{Flag::geometry});
}

TEST(Exchange, PlainerDataSetOfAMixedSelectionIsUndoneInFull) {
  Plate plate;
  // Knows fewer settings than the plate has, yet its undo must give back the complete plate.
  PartDataSet next;
  next.name.setValue("Grille");
  FlagRecord record;
  auto kept = applyTo(plate, next, record);
  EXPECT_EQ(plate.name, "Grille");
  swap(plate, std::move(kept));
  EXPECT_TRUE(plate == Plate());
}

TEST(Exchange, NumberThatItsFieldCannotHoldIsRefused) {
  Plate plate;
  PlateDataSet next, old;
  next.holeSize.setStoredValue(1e300);  // the field has single precision
  FlagRecord record;
  EXPECT_FALSE(apply(plate, next, old, record));
  EXPECT_TRUE(plate == Plate());
  next.holeSize.setStoredValue(1e-50);  // it may be divided by
  EXPECT_TRUE(apply(plate, next, old, record));
  // The smallest positive float is about 1.4e-45, so a plain conversion of 1e-50 would give 0. The
  // field has to end up above that.
  EXPECT_GT(plate.holeSize, 0);
}

TEST(Exchange, ValueThatIsOnlyShownIsNeverTaken) {
  struct Fan {
    float derating = 0.5f;
    void exchange(Exchange& x, DataSet& all) {
      auto& set = dynamic_cast<PlateDataSet&>(all);
      // Has a way to read but none to write, so the setting shows 2 * 0.5 = 1. Marking it as
      // modified below must not make apply write it or keep it as undo data.
      x(set.cellSize, Access{[&] { return 2 * derating; }});
      x(set.holeSize, derating, Flag::parameter);
    }
  } fan;
  PlateDataSet next, old;
  fill(fan, next);
  EXPECT_EQ(next.cellSize.value, 1);
  next.markAllModified();
  next.holeSize.setValue(0.25);
  FlagRecord record;
  EXPECT_TRUE(apply(fan, next, old, record));
  EXPECT_EQ(fan.derating, 0.25f);
  EXPECT_FALSE(old.cellSize.isModified());
}

TEST(Exchange, ReadsOnlyWhatItNeeds) {
  struct Board {  // whose values take a walk over its components
    void exchange(Exchange& x, DataSet& all) {
      auto& set = static_cast<PlateDataSet&>(all);
      // The comma operator counts the read and then gives the value, so reads tells how often the
      // board was asked.
      x(set.rows, Access{[this] { return ++reads, 3; }, [](int) { return true; }}, FlagRecord::Flag{});
      x(set.holeSize, Access{[this] { return ++reads, 0.5; }}, FlagRecord::Flag{});
    }
    int reads = 0;
  } board;
  PlateDataSet next, old;
  next.rows.setValid(false);
  fill(board, next);
  // The rows are not valid, so their reader is never called and the one read belongs to the hole
  // size.
  EXPECT_EQ(board.reads, 1);
  EXPECT_EQ(next.rows.state, ValueState::none);
  EXPECT_EQ(next.holeSize.value, 0.5);
  old.rows.setValid(false);
  FlagRecord record;
  // Nothing in next was modified, so apply has no reason to read the board and the count stays at
  // 1.
  EXPECT_FALSE(apply(board, next, old, record));
  EXPECT_EQ(board.reads, 1);
}
