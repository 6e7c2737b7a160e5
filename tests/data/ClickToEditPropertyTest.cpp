/*
 * Checks merging for two settings that don't follow the usual comparison of values: one merges its
 * validity and visibility, the other stays as it is.
 */
#include <gtest/gtest.h>

#include "data/ClickToEditProperty.h"
#include "data/SplitterProperty.h"

using namespace zyndata;

TEST(ClickToEditProperty, MergesWhetherItIsThereButNotItsValue) {
  const struct {
    // The merge succeeds when the other setting is both valid and shown; lacking either one makes
    // it fail and passes that lack on to the editor.
    bool valid, shown, merged;
  } others[] = {{true, true, true}, {false, true, false}, {true, false, false}};
  for (const auto& expected : others) {
    ClickToEditProperty editor(1, "solarRadiation"), other(1, "solarRadiation");
    editor.initValue(true);
    other.initValue(false);
    other.setValid(expected.valid);
    other.setVisible(expected.shown);
    EXPECT_EQ(editor.merge(other), expected.merged);
    EXPECT_EQ(editor.valid, expected.valid);
    EXPECT_EQ(editor.visibility == Visibility::hidden, !expected.shown);
    EXPECT_EQ(editor.state, ValueState::loaded);
    // The other one holds false, yet the editor keeps true and stays loaded instead of becoming
    // mixed.
    EXPECT_TRUE(editor.value);
  }
}

TEST(SplitterProperty, StaysWhateverItIsMergedWith) {
  SplitterProperty line, titled("pattern");
  titled.setValid(false);
  EXPECT_TRUE(line.merge(titled));
  EXPECT_TRUE(line.valid);
  EXPECT_FALSE(line.isNamed());
  EXPECT_TRUE(titled.isNamed());
}
