/*
 * Checks the small helpers that commands share: names of axes and directions, the order and
 * filtering of nodes in a tree, and the way arguments and the start command are written to the
 * log. Most are checked by going from one form to the other and back.
 */
#include <gtest/gtest.h>

#include "commands/ListCommandArgument.h"
#include "commands/NodeUtilities.h"
#include "commands/StartCommand.h"
#include "support/FakeApplication.h"

using namespace zyncmd;

TEST(NodeUtilities, AxesAndDirectionsByName) {
  for (const char* text : {"x_axis", "y_axis", "z_axis"}) EXPECT_EQ(axisToString(axisFromString(text)), text);
  // Case and blanks count, and whatever is not recognised becomes z.
  for (const char* text : {"X_AXIS", "x_axis ", ""}) EXPECT_EQ(axisFromString(text), DirectionType::z);
  for (unsigned code = 1; code <= 6; ++code) {
    const auto direction = static_cast<PrincipalDirections>(code);
    EXPECT_EQ(directionFromString(directionToString(direction)), direction);
  }
  // One past the last direction gives a name that reads back as none, unlike an unknown axis.
  EXPECT_EQ(directionToString(static_cast<PrincipalDirections>(7)), "invalid_axes");
  EXPECT_EQ(directionFromString("invalid_axes"), PrincipalDirections::none);
}

TEST(NodeUtilities, TopmostNodesInTheirOrder) {
  PlateNode root(nullptr, "root", 1);
  // The last reference is to y, two levels below a, so a check of the direct parent alone would
  // miss it.
  PlateNode &a = root.add("a"), &b = root.add("b"), &below = a.add("x").add("y");
  Nodes topmost;
  filterTopmostNodes({&below, &b, &a}, topmost);
  // The given order stays: b was listed before a, though it comes later in the tree.
  EXPECT_EQ(topmost, (Nodes{&b, &a}));
  EXPECT_FALSE(hasNoAncestorIn(&below, {&a}));
  // A node does not count as its own ancestor.
  EXPECT_TRUE(hasNoAncestorIn(&a, {&a, &b}));
  // A parent comes before what is below it, and all of that before the next sibling.
  EXPECT_TRUE(OrderByNodeTree(&a, &below) && OrderByNodeTree(&below, &b) && !OrderByNodeTree(&b, &a));
}

TEST(ListCommandArgument, WritesOneChildAValue) {
  zynscript::XMLNode command("c");
  ListCommandArgument("file", {"a", "b", "a"}).provideXMLForLog(command);
  ListCommandArgument("none", {}).provideXMLForLog(command);
  // The repeated value is written twice, and the empty list adds nothing.
  ASSERT_EQ(command.getChildren().size(), 3u);
  EXPECT_EQ(command.getChildren()[1].getText(), "b");
  EXPECT_EQ(command.getChildren()[2].getName(), "file");
}

TEST(StartCommand, IsMadeAgainFromItsLog) {
  for (int type = 1; type <= 10; ++type) {
    const auto logged = StartCommand(static_cast<StartCommand::StartType>(type)).provideNodeForLog();
    const auto again = StartCommand::make(logged);
    ASSERT_NE(again, nullptr);
    // Comparing the written form also shows that no type turns into another.
    EXPECT_EQ(zynscript::writeXML(again->provideNodeForLog()), zynscript::writeXML(logged));
  }
  EXPECT_EQ(StartCommand::make(zynscript::readXML("<start start_type='Solver'/>")), nullptr);
}
