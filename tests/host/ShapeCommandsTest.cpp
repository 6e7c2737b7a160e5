// Turning, lining up, resizing and repeating geometry by script.
#include <gtest/gtest.h>

#include <cstring>
#include <sstream>

#include "commands/AlignGeometryCommand.h"
#include "commands/CommandManager.h"
#include "commands/CopyCreateCommands.h"
#include "commands/RotateGeometryCommand.h"
#include "grid/PRJGrid.h"
#include "host/HeadlessHost.h"
#include "host/print/ScriptRunner.h"
#include "project/operations/ProjectGrid.h"
#include "support/CommittedMessages.h"
#include "support/ScriptRun.h"

namespace {

using zyncoreinterface::DirectionType;
using zynscript::Outcome;

// Runs command elements as a script against a headless host and compares where the geometry ends
// up. A test builds blocks with addBlock, passes XML to run, then reads extents through boxOf or a
// dump of the whole tree through places. Both give text, so a mismatch shows the numbers. Host and
// command manager are shared within one test, so elements act on what earlier ones left, and each
// undo has to match a step recorded before. Sizes and positions set directly on an object do not
// go through the command manager.
struct ShapeCommands : testing::Test {
  // Has to stay the first member: the two below are initialised from it in declaration order and
  // destroyed before it.
  HeadlessHost host;
  HostGeometryManager& geometry = host.getGuiGeometryNodeInterfaceManager();
  zyncmd::CommandManager commands{host};

  // "done", or why not.
  std::string run(std::string_view elements) {
    // A reason that comes along with a done outcome is dropped here. A test that wants both, as
    // for a change made only in part, has to use ScriptRun itself.
    const ScriptRun result(commands, elements);
    return result.last == Outcome::done ? "done" : result.reason.empty() ? "no reason" : result.reason;
  }
  // The name must exist, since front() is taken without a check. Where several share a name, the
  // first one found is meant.
  PRJTransfObj& object(const char* name) { return *geometry.findByName(name).front()->asGeometry()->getPrjTransfObj(); }
  void addBlock(const char* name, const ZYNDoubleBox& box, const char* parent = "Root Assembly") {
    const std::string element = "<create_geometry geometry_type=\"cuboid\"><source_geometry name=\"" +
                                std::string(parent) + "\"/></create_geometry><rename_geometry new_name=\"" + name +
                                "\"><geometry_name name=\"Block\"/></rename_geometry>";
    // A failed assertion in a helper that returns void leaves only the helper, so the calling test
    // goes on.
    ASSERT_EQ(run(element), "done");
    // The element creates the block under the name "Block" and renames it at once, so only now can
    // it be found by its own name.
    object(name).setGlobalSize(box.size(), 0);
    object(name).setGlobalPosition(box.lowerCorner());
  }
  std::string boxOf(const char* name) {
    std::ostringstream text;
    text << object(name).computeGlobalExtentBox();
    return text.str();
  }
  // Expected boxes pass through the same printing as measured ones, so the comparison is as fine
  // as the digits the stream prints, unlike the exact one in places.
  static std::string boxOf(const ZYNDoubleBox& box) {
    std::ostringstream text;
    text << box;
    return text.str();
  }
  std::string places() {  // of all geometry, to the last bit
    std::ostringstream text;
    // Names are written in walking order, so an added, lost or reordered object changes the text
    // even when no transform does.
    for (PRJTransfObj* one : withContent(object("Root Assembly"))) {
      text << one->getName();
      // Hexadecimal output loses no digits; decimal output at default precision would hide small
      // rounding differences.
      for (const double value : one->getRelativeTransform().toPlainRecord()) text << ' ' << std::hexfloat << value;
      text << '\n';
    }
    return text.str();
  }
  // The elements change something, which undo takes back exactly and redo makes again.
  void runAndBack(std::string_view elements) {
    // The elements must amount to one step, since a single undo has to bring back this text.
    const std::string before = places();
    ASSERT_EQ(run(elements), "done") << elements;
    const std::string after = places();
    EXPECT_NE(after, before);
    // The second round undoes what redo made rather than what the first run made, so redo must
    // leave a step that can be taken back as well. It ends redone: a following call starts from
    // the changed geometry.
    for (int i = 0; i < 2; ++i) {
      commands.undo();
      EXPECT_EQ(places(), before);
      commands.redo();
      EXPECT_EQ(places(), after);
    }
  }
};

// Boxes are written as low and high for x, then y, then z. Scaling keeps the lower corner and then
// moves: x from 1 to 2, scaled by 2 and moved by 0.5, gives 1.5 to 3.5. A factor of 0 leaves that
// size alone, and of two scale elements the later counts.
TEST_F(ShapeCommands, ChangeOneBox) {
  const struct {
    const char* element;
    // For a size delta, a translation other than 0 selects the lower face, and the delta gives the
    // distance: a z delta of 0.5 with translation 1 lowers the bottom from 0 to -0.5. With
    // translation 0, x and y grow at the upper face. Centring along z puts A, 1 high, around the
    // middle of B at 2, hence 1.5 to 2.5.
    ZYNDoubleBox box;
  } cases[] = {
      {R"(<graphical_modify_geometry><geometry_name name="A"/><scale x="2" y="0" z="1"/>
          <translation x="0.5" y="0" z="0"/></graphical_modify_geometry>)",
       {1.5, 3.5, 0, 1, 0, 1}},
      {R"(<graphical_modify_geometry><scale x="9" y="1" z="1"/><geometry_name name="A"/><scale x="1" y="1" z="1"/>
          <translation x="0" y="0" z="2"/></graphical_modify_geometry>)",
       {1, 2, 0, 1, 2, 3}},
      {R"(<resize_by_delta_geometry><geometry_name name="A"/><size_delta x="0.5" y="0" z="0"/>
          <translation x="-0.5" y="0" z="0"/></resize_by_delta_geometry>)",
       {0.5, 2, 0, 1, 0, 1}},
      {R"(<resize_by_delta_geometry><geometry_name name="A"/><size_delta x="0" y="0.25" z="0.5"/>
          <translation x="0" y="0" z="1"/></resize_by_delta_geometry>)",
       {1, 2, 0, 1.25, -0.5, 1}},
      {R"(<resize_by_delta_geometry><geometry_name name="A"/><size_delta x="1" y="1" z="1"/>
          <translation x="0" y="0" z="0"/></resize_by_delta_geometry>)",
       {1, 3, 0, 2, 0, 1}},
      {R"(<align_geometry direction1="x_axis" destination="minimum"><source_geometry name="B"/>
          <geometry_name name="A"/></align_geometry>)",
       {5, 6, 0, 1, 0, 1}},
      {R"(<align_geometry direction1="x_axis" direction2="y_axis" destination="maximum"><source_geometry name="B"/>
          <geometry_name name="A"/></align_geometry>)",
       {7, 8, 3, 4, 0, 1}},
      {R"(<align_geometry direction1="z_axis" destination="centre"><source_geometry name="B"/>
          <geometry_name name="A"/></align_geometry>)",
       {1, 2, 0, 1, 1.5, 2.5}}};
  addBlock("B", {5, 8, 2, 4, 0, 4});
  addBlock("A", {1, 2, 0, 1, 0, 1});
  for (const auto& one : cases) {
    ASSERT_EQ(run(one.element), "done") << one.element;
    EXPECT_EQ(boxOf("A"), boxOf(one.box)) << one.element;
    // Each case is one step, so one undo gives the next case the same starting box.
    commands.undo();
    EXPECT_EQ(boxOf("A"), boxOf({1, 2, 0, 1, 0, 1}));
  }
}

// Somebody has looked at it in its former size.
TEST_F(ShapeCommands, MoveABlockWithHolesAsItIsNow) {
  addBlock("B", {5, 8, 2, 4, 0, 4});
  // After halving, the block spans 0 to 0.5 in x and 0 to 1 in y. A quarter turn about its centre
  // (0.25, 0.5) swaps the two lengths: x from -0.25 to 0.75, y from 0.25 to 0.75.
  const struct {
    const char* element;
    ZYNDoubleBox box;
  } cases[] = {{R"(<rotate_geometry axis="z_axis" direction="clockwise"><geometry_name name="Block With Holes"/>
          </rotate_geometry>)",
                {-0.25, 0.75, 0.25, 0.75, 0, 1}},
               {R"(<align_geometry direction1="x_axis" destination="maximum"><source_geometry name="B"/>
          <geometry_name name="Block With Holes"/></align_geometry>)",
                {7.5, 8, 0, 1, 0, 1}}};
  for (const auto& one : cases) {
    ASSERT_EQ(run(R"(<create_geometry geometry_type="block_with_holes"><source_geometry name="Root Assembly"/>
                     </create_geometry>)"),
              "done");
    // Children made at full width must not count afterwards. Lining up by the old upper face at 1
    // would move the block by 7, to end at 7.5 instead of 8.
    object("Block With Holes").asComposite()->children();  // which are made then
    ASSERT_EQ(run(std::string(R"(<graphical_modify_geometry><geometry_name name="Block With Holes"/>
                  <scale x="0.5" y="1" z="1"/><translation x="0" y="0" z="0"/></graphical_modify_geometry>)") +
                  one.element),
              "done");
    EXPECT_EQ(boxOf("Block With Holes"), boxOf(one.box)) << one.element;
    // Creating, scaling and the case's own element are three steps. Without taking back all of
    // them, the next case would find a second block of the same name.
    for (int i = 0; i < 3; ++i) commands.undo();
  }
}

// A grid that was made keeps how far it reaches beyond the geometry.
TEST_F(ShapeCommands, LineUpFacesWhateverGridThereIs) {
  addBlock("B", {5, 8, 2, 4, 0, 4});
  ASSERT_EQ(run(R"(<create_geometry geometry_type="assembly"/>)"), "done");
  addBlock("A", {1, 2, 0, 1, 0, 1}, "Assembly");
  ASSERT_EQ(run(R"(<inflate_grid><geometry_name name="A"/></inflate_grid>)"), "done");
  // The grid has to exist before the alignment, or the inflated margin around A could not come
  // into play.
  calculateGrid(host.project);
  ASSERT_EQ(run(R"(<align_geometry direction1="x_axis" destination="minimum"><source_geometry name="B"/>
                   <geometry_name name="Assembly"/></align_geometry>)"),
            "done");
  // A is all the assembly holds, so its lower face is the assembly's and lands on B's at 5. If the
  // grid margin counted, A would stand off by that margin.
  EXPECT_EQ(boxOf("A"), boxOf({5, 6, 0, 1, 0, 1}));
}

TEST_F(ShapeCommands, TakeEveryStepBackExactly) {
  ASSERT_EQ(run(R"(<create_geometry geometry_type="assembly"/>)"), "done");
  // Thirds, sevenths and tenths have no exact binary form, and the turn and the offset of 1e5
  // below add more rounding. An undo that computed the inverse change could miss the last bits,
  // which places would show.
  addBlock("A", {1.0 / 3, 2, 0.1, 1, 0, 0.7}, "Assembly");
  addBlock("B", {0.3, 0.5, 0.1, 1.0 / 7, 0, 1e-3}, "Assembly");
  object("Assembly").rotateAboutAxis('z', 30);
  object("Assembly").translate({0.1, 1.0 / 3, 1e5});
  const std::string both = R"(<geometry_name name="A"/><geometry_name name="B"/>)";
  runAndBack("<rotate_geometry axis=\"x_axis\" direction=\"clockwise\">" + both + "</rotate_geometry>");
  runAndBack("<graphical_modify_geometry><scale x=\"0.3\" y=\"1\" z=\"7\"/><translation x=\"0.1\" y=\"0\" z=\"3\"/>" +
             both + "</graphical_modify_geometry>");
  runAndBack(
      "<resize_by_delta_geometry><size_delta x=\"0.3\" y=\"1\" z=\"7\"/><translation x=\"0.1\" y=\"0\" z=\"3\"/>" +
      both + "</resize_by_delta_geometry>");
  // Only B moves here; A is the one it is lined up with.
  runAndBack(R"(<align_geometry direction1="y_axis" destination="centre"><source_geometry name="A"/>
                <geometry_name name="B"/></align_geometry>)");
  runAndBack("<mirror_create_geometry plane=\"y_axis\" position=\"0.1\">" + both + "</mirror_create_geometry>");
  runAndBack("<graphical_drag_copy_geometry><translation x=\"0.1\" y=\"0\" z=\"3\"/>" + both +
             "</graphical_drag_copy_geometry>");
}

// Geometry named together turns about the centre of its joint box, here (2, 0.5), not each about
// its own. A's centre lies 1.5 to the left and goes 1.5 below, to (2, -1); B's goes to (2, 2).
TEST_F(ShapeCommands, TurnGeometryTogether) {
  addBlock("A", {0, 1, 0, 1, 0, 1});
  addBlock("B", {3, 4, 0, 1, 0, 1});
  const std::string before = boxOf("A") + boxOf("B");
  const std::string_view turn = R"(<rotate_geometry axis="z_axis" direction="counterclockwise">
      <geometry_name name="A"/><geometry_name name="B"/></rotate_geometry>)";
  ASSERT_EQ(run(turn), "done");
  EXPECT_EQ(boxOf("A") + boxOf("B"), boxOf({1.5, 2.5, -1.5, -0.5, 0, 1}) + boxOf({1.5, 2.5, 1.5, 2.5, 0, 1}));
  // With the first turn these make four quarter turns, a full circle.
  for (int i = 0; i < 3; ++i) run(turn);
  EXPECT_EQ(boxOf("A") + boxOf("B"), before);

  ASSERT_EQ(run(R"(<create_geometry geometry_type="assembly"/><create_geometry geometry_type="monitor_point">
                   <source_geometry name="Assembly"/></create_geometry>)"),
            "done");
  object("Monitor Point").setGlobalPosition({1, 0, 0});
  ASSERT_EQ(run(R"(<rotate_geometry axis="z_axis" direction="counterclockwise"><geometry_name name="A"/>
                   <geometry_name name="Assembly"/></rotate_geometry>)"),
            "done");
  // The point is not named itself but turns along with its assembly. About the centre (0.5, 0.5)
  // of A's box, its offset (0.5, -0.5) becomes (0.5, 0.5), which gives (1, 1).
  EXPECT_EQ(object("Monitor Point").getGlobalOrigin(), Vector3D(1, 1, 0));
}

// A is named both directly and through its assembly. It must move by 1, not 2, and be copied only
// as part of the assembly.
TEST_F(ShapeCommands, ChangeTheContentOfANamedAssemblyOnce) {
  ASSERT_EQ(run(R"(<create_geometry geometry_type="assembly"/>)"), "done");
  addBlock("A", {0, 1, 0, 1, 0, 1}, "Assembly");
  const std::string names = R"(<geometry_name name="A"/><geometry_name name="Assembly"/>)";
  ASSERT_EQ(run("<graphical_modify_geometry><scale x=\"1\" y=\"1\" z=\"1\"/><translation x=\"1\" y=\"0\" z=\"0\"/>" +
                names + "</graphical_modify_geometry>"),
            "done");
  EXPECT_EQ(boxOf("A"), boxOf({1, 2, 0, 1, 0, 1}));
  ASSERT_EQ(run("<mirror_create_geometry plane=\"x_axis\" position=\"0\">" + names + "</mirror_create_geometry>"),
            "done");
  // One is the original, the other sits in the mirrored assembly. Only the copied assembly itself
  // gets a numbered name; mirrored at x = 0, its content goes from 1..2 to -2..-1.
  EXPECT_EQ(geometry.findByName("A").size(), 2u);
  EXPECT_EQ(boxOf("Assembly:1"), boxOf({-2, -1, 0, 1, 0, 1}));
}

TEST_F(ShapeCommands, RepeatGeometryInRows) {
  addBlock("A", {0, 1, 0, 1, 0, 1});
  addBlock("Last", {0, 1, 0, 1, 0, 1});
  runAndBack(R"(<pattern_create_geometry><geometry_name name="A"/>
                <new_value property_name="pitch" group_name="first" new_value="2000" unit="mm"/>
                <new_value property_name="copies" group_name="first" new_value="3"/>
                <new_value property_name="pitch" group_name="second" new_value="4" unit="m"/>
                <new_value property_name="copies" group_name="second" new_value="2"/>
                <new_value property_name="direction" group_name="second" new_value="negZ"/></pattern_create_geometry>)");
  const auto& children = object("Root Assembly").asComposite()->userChildren();
  // The number of copies includes the original: 3 by 2 gives six blocks, and "Last" is the
  // seventh.
  ASSERT_EQ(children.size(), 7u);
  EXPECT_STREQ(children.front()->getName(), "A");
  // Copies go in right behind their original, ahead of what followed it.
  EXPECT_STREQ(children.back()->getName(), "Last");
  EXPECT_EQ(boxOf("A:1"), boxOf({2, 3, 0, 1, 0, 1}));
  // Numbering runs along the first direction before the second: A:1 and A:2 complete the first
  // row, A:3 to A:5 are the second. A:5 is therefore two pitches of 2 m along x and one of 4 m
  // down z. The first pitch also shows that 2000 mm is converted.
  EXPECT_EQ(boxOf("A:5"), boxOf({4, 5, 0, 1, -4, -3}));
}

TEST_F(ShapeCommands, SayWhyNothingWasDone) {
  addBlock("A", {0, 1, 0, 1, 0, 1});
  // Supplies a target for each kind of refusal below: an assembly with nothing in it, a point
  // without a size, and a hole and a component that cannot turn about every axis.
  ASSERT_EQ(run(R"(<create_geometry geometry_type="monitor_point"/><create_geometry geometry_type="assembly"/>
                   <create_geometry geometry_type="block_with_holes"><source_geometry name="Root Assembly"/>
                   </create_geometry>
                   <create_geometry geometry_type="hole"><source_geometry name="Block With Holes"/></create_geometry>
                   <create_geometry geometry_type="pcb"><source_geometry name="Root Assembly"/></create_geometry>
                   <create_geometry geometry_type="component"><source_geometry name="PCB"/></create_geometry>)"),
            "done");
  const std::string before = places();
  for (
      const char* element :
      {R"(<rotate_geometry axis="z_axis" direction="clockwise"><geometry_name name="Root Assembly"/></rotate_geometry>)",
       R"(<rotate_geometry axis="z_axis" direction="clockwise"><geometry_name name="Nobody"/></rotate_geometry>)",
       R"(<rotate_geometry axis="z_axis" direction="clockwise"><geometry_name name="Assembly"/></rotate_geometry>)",
       R"(<rotate_geometry axis="x_axis" direction="clockwise"><geometry_name name="Hole"/></rotate_geometry>)",
       R"(<rotate_geometry axis="y_axis" direction="clockwise"><geometry_name name="Component"/></rotate_geometry>)",
       R"(<graphical_modify_geometry><scale x="1" y="1" z="1"/><geometry_name name="A"/></graphical_modify_geometry>)",
       R"(<graphical_modify_geometry><scale x="2" y="1" z="1"/><translation x="0" y="0"/><geometry_name name="A"/>
           </graphical_modify_geometry>)",
       R"(<graphical_modify_geometry><scale x="2" y="1" z="1"/><translation x="0" y="0" z="0"/>
           <geometry_name name="Monitor Point"/></graphical_modify_geometry>)",
       R"(<align_geometry direction1="up" destination="centre"><source_geometry name="A"/>
           <geometry_name name="Monitor Point"/></align_geometry>)",
       R"(<align_geometry direction1="x_axis" destination="centre"><geometry_name name="A"/></align_geometry>)",
       R"(<mirror_create_geometry plane="x_axis"><geometry_name name="A"/></mirror_create_geometry>)",
       R"(<mirror_create_geometry plane="x_axis" position="0"><geometry_name name="Root Assembly"/>
           </mirror_create_geometry>)",
       R"(<pattern_create_geometry><geometry_name name="A"/><new_value property_name="pitch" group_name="first"
           new_value="-1"/><new_value property_name="copies" group_name="first" new_value="3"/>
           </pattern_create_geometry>)",
       R"(<pattern_create_geometry><geometry_name name="A"/><new_value property_name="copies" group_name="first"
           new_value="3"/><new_value property_name="direction" group_name="first" new_value="negX"/>
           </pattern_create_geometry>)"}) {
    const std::string reason = run(element);
    // "no reason" is what run returns for a failure without a message, so this demands an
    // explanation as well as a refusal.
    EXPECT_TRUE(reason != "done" && reason != "no reason") << element << reason;
    // A refused element must not leave part of its change behind.
    EXPECT_EQ(places(), before) << element;
  }
  EXPECT_TRUE(run(R"(<rotate_geometry axis="x_axis" direction="clockwise"><geometry_name name="Hole"/>
                     </rotate_geometry>)")
                  .starts_with("turns about z_axis alone"));
  EXPECT_EQ(run(R"(<pattern_create_geometry><geometry_name name="A"/><new_value property_name="copies"
                   group_name="first" new_value="3"/></pattern_create_geometry>)"),
            "a pattern needs a pitch and a number of copies");
}

TEST_F(ShapeCommands, LeaveWhatIsCarriedInItsPlace) {
  ASSERT_EQ(run(R"(<create_geometry geometry_type="pcb"/>
      <modify_geometry property_name="modelingLevel" new_value="conducting"><geometry_name name="PCB"/></modify_geometry>
      <create_geometry geometry_type="component"><source_geometry name="PCB"/></create_geometry>
      <modify_geometry property_name="modelingOption" new_value="solidComponent"><geometry_name name="Component"/>
      </modify_geometry><create_geometry geometry_type="block_with_holes"><source_geometry name="Root Assembly"/>
      </create_geometry>
      <create_geometry geometry_type="hole"><source_geometry name="Block With Holes"/></create_geometry>)"),
            "done");
  const double height = object("Component").getGlobalOrigin().z;
  // ScriptRun is used directly because the change succeeds in part: the height doubles, the move
  // along z is left out, and the reason says so.
  const ScriptRun resized(commands, R"(<graphical_modify_geometry><geometry_name name="Component"/>
      <scale x="1" y="1" z="2"/><translation x="0" y="0" z="1"/></graphical_modify_geometry>)");
  EXPECT_EQ(resized.last, Outcome::done);
  EXPECT_EQ(resized.reason, "\"Component\" stays in place along z_axis");
  EXPECT_EQ(object("Component").getGlobalOrigin().z, height);

  const std::string before = places();
  EXPECT_EQ(run(R"(<rotate_geometry axis="z_axis" direction="clockwise"><geometry_name name="Hole"/>
                   </rotate_geometry>)"),
            "done");
  EXPECT_EQ(places(), before);  // it is square, so there is no step: this takes back the one before
  const ZYNDoubleBox large = object("Component").computeGlobalExtentBox();
  commands.undo();
  // Had the turn of the hole recorded an empty step, undo would have used that up and both heights
  // would be equal.
  EXPECT_LT(object("Component").computeGlobalExtentBox().size().z, large.size().z);
}

TEST_F(ShapeCommands, LogWhatTheWindowsAsked) {
  addBlock("A", {0, 1, 0, 1, 0, 1});
  addBlock("B", {3, 4, 2, 3, 0, 1});
  // Runs a command built in code, undoes it, and runs the text it logged, which must lead to
  // exactly the same places. The closing undo restores the start for the next command.
  const auto redoneFromLog = [&](std::unique_ptr<zynscript::Command> command) {
    const std::string before = places();
    // Stays in place if nothing is logged, and then fails as a script.
    std::string element = "nothing";
    commands.setLog([&](const zynscript::XMLNode& logged) { element = writeXML(logged); });
    commands.registerCommand(std::move(command));
    const std::string after = places();
    // The log has to be off before the replay, which could overwrite the text, and before this
    // function returns, since the callback refers to a local variable.
    commands.setLog({});
    EXPECT_NE(after, before);
    commands.undo();
    EXPECT_EQ(run(element), "done") << element;
    EXPECT_EQ(places(), after) << element;
    commands.undo();
  };
  using zyncmd::AlignGeometryCommand, zyncmd::RotateGeometryCommand;
  // The commands below are given no geometry, so the selection decides what they act on.
  geometry.select({geometry.findByName("A").front(), geometry.findByName("B").front()});
  redoneFromLog(std::make_unique<RotateGeometryCommand>(RotateGeometryCommand::RotationDirection::counterclockwise,
                                                        DirectionType::z));
  redoneFromLog(std::make_unique<AlignGeometryCommand>(AlignGeometryCommand::AlignDestination::centre,
                                                       std::vector{DirectionType::y, DirectionType::x}));
  redoneFromLog(std::make_unique<zyncmd::MirrorCreateGeometryCommand>(DirectionType::y, 0.1));
  redoneFromLog(std::make_unique<zyncmd::GraphicalDragCopyGeometryCommand>(Vector3D(0, 0.1, 5)));
  zyndata::PatternDataSet pattern;
  ASSERT_TRUE(pattern.first.pitch.setValue(0.5));
  ASSERT_TRUE(pattern.first.copies.setValue(3));
  // The pattern is made of A alone, so the selection is narrowed first.
  geometry.select({geometry.findByName("A").front()});
  redoneFromLog(std::make_unique<zyncmd::PatternCreateGeometryCommand>(pattern));
}

}  // namespace
