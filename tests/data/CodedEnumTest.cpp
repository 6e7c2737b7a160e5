/*
 * Checks choices whose entries pair a name with the code stored in the model. Values come in by
 * code, are changed by name or position, and go back as a code once modified. Instances share the
 * lists of their class, and a selector picks which one applies, until an instance asks for a list
 * of its own. The tests cover both kinds of list, codes and positions that match no row, and the
 * first use from several threads.
 */
#include <gtest/gtest.h>

#include <latch>
#include <thread>

#include "data/CodedEnum.h"
#include "data/Plate.h"
#include "support/SettingText.h"

using namespace zyndata;

namespace {

struct WallModelEnum : CodedEnum<WallModelEnum> {  // the second list lacks the last value
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"thick", 0}, {"thin", 1}, {"enclosureSet", 2}};
  // A code without a row is shown as position 1, so 7 reads as thin. With no otherCode, a position
  // without a row leaves the caller's code untouched.
  static constexpr unsigned otherIndex = 1;
  static constexpr std::optional<int> otherCode = std::nullopt;
  // The selector is the position in this vector: 0 offers the three rows, 1 just thick and thin.
  static std::vector<ValueList> lists() { return {without({}), first(2)}; }
};

struct AxisEnum : ShapedEnum<AxisEnum> {
  using ShapedEnum::ShapedEnum;
  static constexpr EnumRow rows[] = {{"none", 0}, {"xAxis", 1}, {"yAxis", 2}};
  static constexpr bool labelled = true;
};

}  // namespace

TEST(CodedEnum, IsLoadedByCodeSetByNameAndHandedBackByCode) {
  HoleTypeEnum type(1);
  EXPECT_TRUE(type.initFromModelValue(20));
  EXPECT_EQ(textOf(type), "round");
  long code = -1;
  // A value that was merely loaded is not handed back, so code stays as it was.
  EXPECT_FALSE(type.getModifiedModelValue(code));
  // Names must match exactly: another case, a part of the name, an empty text and a leading blank
  // are refused.
  for (const char* unknown : {"Round", "roun", "", " round"}) EXPECT_FALSE(type.setValueFromString(unknown));
  EXPECT_FALSE(type.setValue(3));
  EXPECT_EQ(type.state, ValueState::loaded);
  EXPECT_TRUE(type.setValueFromString("hexagonal"));
  EXPECT_TRUE(type.getModifiedModelValue(code));
  EXPECT_EQ(code, 40);

  // The stored setter doesn't refuse an unknown name. It leaves the choice at an invalid position,
  // which reads as Invalid Index and gives the code 0.
  type.setStoredValueFromString("octagonal");
  EXPECT_EQ(textOf(type), "Invalid Index");
  EXPECT_EQ(type.getStoredModelValue(), 0);
}

TEST(CodedEnum, EntryWithheldInOneInstanceIsFreeInAnother) {
  HoleTypeEnum thin(1), thick(1);
  thin.selector = 1;
  EXPECT_FALSE(thin.setValue(2));  // stored all the same
  EXPECT_EQ(thin.value, 2u);
  EXPECT_EQ(thin.getValueList()[2].unavailableReason, "perfPlateDisableHex");
  EXPECT_TRUE(thick.setValue(2));

  const auto copy = thin.clone();
  // The clone takes over the selector and therefore points at the very same shared list, not at a
  // copy.
  EXPECT_EQ(&dynamic_cast<HoleTypeEnum&>(*copy).getValueList(), &thin.getValueList());
  WallModelEnum wall(2, "modelingLevel");
  thick.copyValueList(wall);  // another class changes nothing
  EXPECT_TRUE(thick.getValueList()[2].available);
  thick.copyValueList(thin);
  EXPECT_FALSE(thick.getValueList()[2].available);
}

TEST(CodedEnum, OwnListBelongsToOneInstance) {
  AxisEnum shaped(1, "rotatedAbout"), plain(2, "rotatedAbout");
  // ownList detaches this instance from the shared list, so hiding xAxis here leaves plain free to
  // choose it.
  shaped.ownList()[1].setHidden(true).unavailableReason = {"rotatedAboutAngled", "it is turned"};
  EXPECT_FALSE(shaped.setValue(1));
  EXPECT_TRUE(plain.setValue(1));
  EXPECT_EQ(plain.getValueLabel(1), ":rotatedAbout_xAxis");
  EXPECT_EQ(plain.getValueLabel(3), "");
  const ValueList& shared = plain.getValueList();
  plain.copyValueList(shaped);
  EXPECT_FALSE(plain.getValueList()[1].available);
  // Copying from an instance without a list of its own drops the one taken from shaped and goes
  // back to the shared list.
  plain.copyValueList(AxisEnum(3, "rotatedAbout"));
  EXPECT_EQ(&plain.getValueList(), &shared);
}

TEST(CodedEnum, CodesAndPositionsWithoutARow) {
  WallModelEnum wall(1, "modelingLevel");
  wall.selector = 1;
  EXPECT_FALSE(wall.setValueFromString("enclosureSet"));
  wall.initFromModelValue(7);
  EXPECT_EQ(textOf(wall), "thin");
  // Position 9 has no row, but the stored setter takes it. The change is reported while code keeps
  // its -5, because there is no code to give.
  wall.setStoredValue(9);
  int code = -5;
  EXPECT_TRUE(wall.getModifiedModelValue(code));
  EXPECT_EQ(code, -5);
}

TEST(EnumValue, MatchesAnotherChoice) {
  AxisEnum one(1, "axis"), other(1, "axis");
  other.value = 2;
  EXPECT_FALSE(one.matchesValue(other, false));  // no value yet
  one.initValue(1);
  // With true the values have to agree, so 1 doesn't match 2 until 2 is among the extra values.
  // With false the differing value is no obstacle.
  EXPECT_FALSE(one.matchesValue(other, true));
  EXPECT_TRUE(one.matchesValue(other, false));
  one.extraValues = {2};
  EXPECT_TRUE(one.matchesValue(other, true));
}

TEST(CodedEnum, AllFirstCallersGetTheCompleteList) {
  constexpr int threads = 16;
  std::latch start(threads);
  std::vector<std::size_t> sizes(threads);
  {
    // Leaving the block joins the threads, so the sizes are complete before they are compared.
    // Each thread writes to its own element of a vector that no longer grows.
    std::vector<std::jthread> callers;
    for (std::size_t& size : sizes) {
      callers.emplace_back([&] {
        HoleTypeEnum type(1);
        // Holds the threads until the last has arrived, so that their calls for the list fall
        // together.
        start.arrive_and_wait();
        size = type.getValueList().size();
      });
    }
  }
  EXPECT_EQ(sizes, std::vector<std::size_t>(threads, 3));
}
