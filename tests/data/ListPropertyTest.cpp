/*
 * These tests cover lists whose items are marked and removed by id, and a list of save times that
 * drops repeated values. Times are stored in seconds and pass through the chosen unit when they
 * are entered or shown. Bulk and single additions have to lead to the same list.
 */
#include <gmock/gmock.h>

#include "data/ListProperty.h"
#include "data/Units.h"
#include "support/SettingText.h"

using namespace zyndata;
using testing::ElementsAre;

namespace {

struct SaveTimes {
  // Declared before the list, whose initialiser takes it.
  TimeUnit unit;
  SaveTimesListProperty list{400, "saveTimes", unit, nullptr};

  std::vector<double> times() const {
    std::vector<double> times;
    list.getSaveTimes(times);
    return times;
  }
};

}  // namespace

TEST(ListProperty, RemovesTheItemsThatTheUserHasMarked) {
  ListProperty list(401, "functions");
  for (const char* const name : {"fan", "pulse", "sun"}) {
    list.appendItem(std::make_unique<EntityListPropertyItem>(ZYNSerial(0, 0, 0, 1), name));
  }
  // Ids come from one running counter shared by the items, so the test counts from the first id it
  // finds instead of assuming a number.
  const std::uint32_t first = list.getItems()[0]->getId();
  EXPECT_EQ(list.getItems()[2]->getId(), first + 2);
  EXPECT_EQ(ListPropertyItem::nextId(), first + 3);

  list.markItems(std::vector{first});
  // A second marking replaces the first: "fan" loses its mark and stays, and "pulse" alone is
  // removed.
  list.markItems(std::vector{first + 1, 5u});
  list.removeMarkedItems();

  struct Names : ListPropertyItemVisitor {
    void visitText(const std::string& name) override { names.push_back(name); }
    void visitNumber(double) override { names.emplace_back("number"); }
    std::vector<std::string> names;
  } names;
  for (const auto& item : list.getItems()) item->visitValue(names);
  EXPECT_THAT(names.names, ElementsAre("fan", "sun"));

  const auto copy = list.clone();
  EXPECT_TRUE(dynamic_cast<const ListProperty&>(*copy).getItems().empty());
  EXPECT_EQ(copy->propertyId, 401u);
  // A list cannot be merged even with its own copy, and the attempt makes it invalid.
  EXPECT_FALSE(list.merge(*copy));
  EXPECT_FALSE(list.valid);
}

TEST(SaveTimesListProperty, TakesEachTimeOnce) {
  struct Case {
    std::vector<double> present, added, all;
  };
  // Times count as equal to about seven digits, so 1.0000001 repeats 1 while 1.000001 is new.
  // Close to zero a tiny difference is ignored as well: 1e-15 repeats 0, but 1e-9 does not. New
  // times keep the order of their arrival.
  const Case cases[] = {
      {{}, {1, 1.0000001}, {1}},
      {{}, {1, 1.000001}, {1, 1.000001}},
      {{3, 1}, {2, 1, 3, 2}, {3, 1, 2}},
      {{1e-15}, {0}, {1e-15}},
      {{1e-9}, {0}, {1e-9, 0}},
      {{0, 5e-16}, {1e-15}, {0, 5e-16}},  // near 0, past a neighbour that it does not equal
  };
  for (const Case& c : cases) {
    SaveTimes together, single;
    // addSaveTime does not look for repetitions, which lets the last case begin with both 0 and
    // 5e-16.
    for (const double time : c.present) together.list.addSaveTime(time), single.list.addSaveTime(time);
    together.list.addSaveTimes(c.added);
    for (const double time : c.added) single.list.addSaveTimeIfNew(time);
    EXPECT_EQ(together.times(), c.all);
    EXPECT_EQ(single.times(), c.all);
  }
}

TEST(SaveTimesListProperty, ReadsAndShowsTimesInTheChosenUnit) {
  SaveTimes save;
  ASSERT_TRUE(save.unit.setValueFromString("min"));
  for (const char* const text : {"2", "soon"}) save.list.addSaveTimeFromText(text);
  // Two minutes are stored as 120 seconds, and text that is no number counts as 0.
  EXPECT_THAT(save.times(), ElementsAre(120, 0));
  ASSERT_TRUE(save.unit.setValueFromString("s"));
  EXPECT_EQ(textOf(static_cast<DoubleListPropertyItem&>(*save.list.getItems()[0]).getValueProperty()), "120");
}
