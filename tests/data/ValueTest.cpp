/*
 * Follows single values through loading, merging, editing and parsing. A value starts empty, is
 * loaded by initValue(), may become mixed when merged with a differing one, and is changed by
 * setValue(); the getters succeed or fail according to that state and to the valid and visible
 * flags. The remaining tests cover which texts are accepted, what a cloned StringProperty keeps,
 * and the debug output.
 */
#include <gtest/gtest.h>

#include "data/StringProperty.h"
#include "data/Value.h"

using namespace zyndata;

TEST(Value, GoesThroughTheStatesOfAnExchange) {
  Switch hide(1, "hide"), other(1, "hide");
  bool value = true;
  EXPECT_FALSE(hide.getValue(value));
  EXPECT_TRUE(hide.initValue(false));
  EXPECT_FALSE(hide.initValue(true));  // the first load wins
  EXPECT_TRUE(hide.getValue(value));
  EXPECT_FALSE(value);
  // A loaded value can be read but does not count as modified.
  EXPECT_FALSE(hide.getModifiedValue(value));

  other.initValue(true);
  EXPECT_FALSE(hide.merge(other));
  EXPECT_EQ(hide.state, ValueState::mixed);
  // A mixed value has nothing to give and cannot be loaded again; only setValue() gets it out of
  // that state.
  EXPECT_FALSE(hide.getValue(value));
  EXPECT_FALSE(hide.initValue(true));

  EXPECT_TRUE(hide.setValue(true));
  EXPECT_EQ(hide.state, ValueState::changedFromMixed);
  EXPECT_TRUE(hide.getModifiedValue(value));
  hide.setVisible(false);
  EXPECT_FALSE(hide.getVisibleValue(value));
  hide.setValid(false);
  EXPECT_FALSE(hide.getModifiedValue(value));
}

TEST(Value, MergingKeepsWhatOnlyOneObjectOffersOffTheSheet) {
  Value<int> hidden(1, "count"), invalid(1, "count"), empty(1, "count");
  hidden.initValue(3);
  hidden.setVisible(false);
  invalid.setValid(false);
  // Each partner makes merge() answer false, though two of them do not even lead to a mixed state:
  // the hidden one only hides the result and the invalid one only makes it invalid. A partner
  // without a value makes it mixed.
  for (auto [other, state, valid, visibility] : {std::tuple(&hidden, ValueState::loaded, true, Visibility::hidden),
                                                 std::tuple(&invalid, ValueState::loaded, false, Visibility::shown),
                                                 std::tuple(&empty, ValueState::mixed, true, Visibility::shown)}) {
    Value<int> count(1, "count");
    count.initValue(3);
    EXPECT_FALSE(count.merge(*other));
    EXPECT_EQ(count.state, state);
    EXPECT_EQ(count.valid, valid);
    EXPECT_EQ(count.visibility, visibility);
  }
}

TEST(Value, TextsThatDoNotParseChangeNothing) {
  Switch on(1, "on");
  Value<int> count(2, "count");
  count.setValue(7);
  for (const char* text : {"True", "1", " true", ""}) EXPECT_FALSE(on.setValueFromString(text)) << text;
  // 99999999999 is a number but does not fit into an int, so it is refused rather than cut down.
  for (const char* text : {"many", "", "99999999999"}) {
    EXPECT_FALSE(count.setValueFromString(text)) << text;
    EXPECT_FALSE(count.setStoredValueFromString(text)) << text;
  }
  EXPECT_EQ(count.value, 7);
  Value<unsigned> unsignedCount(3, "unsigned");
  // A minus sign is refused for an unsigned value, which would otherwise wrap round to a huge
  // number.
  EXPECT_FALSE(unsignedCount.setValueFromString(" -1") || unsignedCount.setStoredValueFromString("-1"));
  // Leading blanks are skipped and reading stops at the first character that does not belong to
  // the number, so this gives 12, and the later minus does no harm.
  EXPECT_TRUE(unsignedCount.setValueFromString(" 12-1"));
  EXPECT_EQ(unsignedCount.value, 12u);
  EXPECT_TRUE(count.setValueFromString("  -12abc"));
  EXPECT_EQ(count.value, -12);
  EXPECT_TRUE(on.setValueFromString("true"));
  EXPECT_TRUE(on.value);
}

TEST(StringProperty, TakesAnyTextAndIsClonedWithoutIt) {
  StringProperty name(128, "name", ValueType::solutionSet);
  // The pattern is kept and handed on to clones, but setValueFromString() does not enforce it: the
  // text below has blanks, a percent sign and a line break.
  name.setPattern("[a-z]+");
  const std::string text = "  %s, longer than thirty-two characters\n";
  EXPECT_TRUE(name.setValueFromString(text));
  EXPECT_EQ(name.value, text);

  const auto copy = name.clone();
  auto& cloned = dynamic_cast<StringProperty&>(*copy);
  EXPECT_EQ(cloned.getPattern(), "[a-z]+");
  // The clone falls back to the plain text type, although the original was made as solutionSet.
  EXPECT_EQ(cloned.valueType, ValueType::text);
  EXPECT_FALSE(cloned.hasValue());
  EXPECT_TRUE(cloned.copyValue(name));
  EXPECT_EQ(cloned.value, text);
  EXPECT_EQ(cloned.state, ValueState::changed);
  EXPECT_FALSE(cloned.copyValue(Switch(1, "on")));
  EXPECT_TRUE(StringProperty(1, "a").isLessThan(name));
}

TEST(Value, DebugLineTakesNamesAsTheyAre) {
  // As a format string this name would make printf read and write through arguments that are not
  // there, so it has to be printed as data.
  Value<double> size(1, "%s%n");
  size.initValue(2.5);
  // dump() writes the first half of the line to stdout and the rest to stderr, hence the two
  // captures.
  testing::internal::CaptureStdout();
  testing::internal::CaptureStderr();
  size.dump();
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "Name <%s%n> valid <1> ");
  EXPECT_EQ(testing::internal::GetCapturedStderr(), " Value<2.5> Current State <1>\n");
}
