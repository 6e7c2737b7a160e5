#include <gtest/gtest.h>

#include "data/Exchange.h"
#include "data/Plate.h"

using namespace zyndata;

namespace {

// Applies the change and hands back the reduced undo data, as the host keeps it.
std::unique_ptr<DataSet> applyTo(Plate& plate, DataSet& next, FlagRecord& record, bool* changed = nullptr) {
  auto old = std::make_unique<PlateDataSet>();
  const bool any = apply(plate, next, *old, record);
  if (changed) *changed = any;
  return ChangedSettings::of(std::move(old));
}

// Applies undo data, which leaves the data of the opposite step.
std::unique_ptr<DataSet> swap(Plate& plate, std::unique_ptr<DataSet> kept) {
  PlateDataSet whole;
  dynamic_cast<ChangedSettings&>(*kept).putInto(whole);
  FlagRecord record;
  return applyTo(plate, whole, record);
}

struct Change {
  const char* what;
  std::function<void(PlateDataSet&)> make;
};

}  // namespace

TEST(Exchange, EveryChangeIsUndoneAndRedone) {
  const Change changes[] = {
      {"one of two settings of a field", [](PlateDataSet& set) { set.transparency.setValue(0.5); }},
      {"the other one", [](PlateDataSet& set) { set.specifiedTransparency.setValue(0.75); }},
      {"a field that another one follows", [](PlateDataSet& set) { set.smallestCell.setValue(0.5); }},
      {"settings that exclude each other",
       [](PlateDataSet& set) {
         set.holeType.setValueFromString("round");
         set.thick.setValue(true);
       }},
      {"everything", [](PlateDataSet& set) { set.markAllModified(); }},
  };
  for (const Change& change : changes) {
    SCOPED_TRACE(change.what);
    Plate plate;
    const Plate before = plate;
    PlateDataSet next;
    fill(plate, next);
    change.make(next);
    FlagRecord record;
    auto kept = applyTo(plate, next, record);
    const Plate after = plate;
    EXPECT_FALSE(record.marked.empty());
    for (int round = 0; round < 2; ++round) {
      kept = swap(plate, std::move(kept));
      EXPECT_TRUE(plate == before);
      kept = swap(plate, std::move(kept));
      EXPECT_TRUE(plate == after);
    }
  }
}
