// Scripts on a real project: what their users see, and that every step can be taken back.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "StoredProjects.h"
#include "attributes/PRJFluidP.h"
#include "attributes/PRJGridConstraintP.h"
#include "attributes/PRJThermalP.h"
#include "attributes/PRJTransientP.h"
#include "base/ModelMessageSink.h"
#include "commands/CommandManager.h"
#include "commands/DeleteGeometryCommands.h"
#include "commands/GeometryStateCommands.h"
#include "commands/ModifyGeometryPropertyCommand.h"
#include "commands/RenameGeometryCommand.h"
#include "geometry/PRJCutOut.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJOverAll.h"
#include "host/HeadlessHost.h"
#include "host/print/ScriptRunner.h"
#include "host/print/TreeText.h"
#include "support/ScriptRun.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace {

using zynscript::Outcome;

class Scripts : public testing::Test {
 protected:
  HeadlessHost host;
  // Declared after the host it works on, so it is built later and destroyed earlier.
  zyncmd::CommandManager commands{host};
  std::vector<std::string> log;

  Scripts() {
    // Logged elements are kept as text, which lets a test join them into a script and run it
    // again.
    commands.setLog([this](const zynscript::XMLNode& element) { log.push_back(zynscript::writeXML(element)); });
  }
  void run(std::string_view elements) {
    const ScriptRun result(commands, elements);
    // A failed ASSERT leaves this helper but not the test that called it, so the test goes on with
    // whatever state was reached.
    ASSERT_EQ(result.last, Outcome::done) << result.reason;
  }
  std::string tree() {
    std::ostringstream text;
    printTree(text, host.project);
    return text.str();
  }
  // The tree shows names and sizes, which a newly made object could share with the old one.
  // Serials tell whether undo and redo bring back the same identities.
  std::string serials() {
    std::vector<PRJTransfObj*> all;
    host.project.geometricModel.getRootAssembly()->appendDescendants(all);
    std::string text;
    for (const PRJTransfObj* object : all) text += object->getSerial().makeString() + ' ';
    return text;
  }
  // Gives null both when the name is missing and when several objects share it, so a test that
  // dereferences the result needs a unique name.
  PRJTransfObj* find(const char* name) {
    const auto nodes = host.getGuiGeometryNodeInterfaceManager().findByName(name);
    return nodes.size() == 1 ? nodes.front()->asGeometry()->getPrjTransfObj() : nullptr;
  }
  // Needs a name that exists, because it takes the first match of the list without looking whether
  // there is one.
  zyninterface::GuiGeometryNodeInterface& nodeOf(const char* name) {
    return *host.getGuiGeometryNodeInterfaceManager().findByName(name).front()->asGeometry();
  }
};

// Leaves an assembly with two equal cuboids of 0.1 m, where the second is told apart as "Block:1".
// It takes three steps of the undo history.
constexpr std::string_view twoBlocks = R"(
  <create_geometry geometry_type="assembly"/>
  <create_geometry geometry_type="cuboid"><source_geometry name="Assembly"/></create_geometry>
  <create_geometry geometry_type="cuboid"><source_geometry name="Assembly"/></create_geometry>)";

TEST_F(Scripts, AreUndoneToTheEmptyRootAndRedone) {
  run(twoBlocks);
  // The undo at the end belongs to the script and takes back the cut, so the assembly is there
  // again while the deleted block stays away.
  run(R"(
    <modify_geometry property_name="sizeZ" new_value="1.6" unit="mm">
      <geometry_name name="Block"/><geometry_name name="Block:1"/>
    </modify_geometry>
    <rename_geometry new_name="Chip"><geometry_name name="Block:1"/></rename_geometry>
    <deactivate_geometry><geometry_name name="Chip"/></deactivate_geometry>
    <hide_geometry><geometry_name name="Assembly"/></hide_geometry>
    <delete_geometry><geometry_name name="Block"/></delete_geometry>
    <cut_geometry><geometry_name name="Assembly"/></cut_geometry>
    <undo/>)");
  const std::string after = tree(), ids = serials();
  EXPECT_EQ(after,
            "Root Assembly\n"
            "  Assembly             assembly   0.1 x 0.1 x 0.0016 m at (0, 0, 0)  hidden\n"
            "    Chip               cuboid     0.1 x 0.1 x 0.0016 m at (0, 0, 0)  deactivated\n");
  int steps = 0;
  while (commands.undo()) ++steps;
  // Three creations, then resize, rename, deactivate, hide and delete make 8. The cut is not among
  // them, since the script has already undone it.
  EXPECT_EQ(steps, 8);
  EXPECT_EQ(tree(), "Root Assembly\n");
  while (--steps > 0) commands.redo();
  // The loop before stops when the counter reaches 0, after 7 redos; this is the eighth, which
  // deletes the block again.
  commands.redo();
  EXPECT_EQ(tree(), after);
  EXPECT_EQ(serials(), ids);
}

TEST_F(Scripts, PlacePointsAndSlopedSolids) {
  const std::vector<std::string> steps{
      R"(<create_geometry geometry_type="monitor_point"/>)",
      R"(<modify_geometry property_name="positionY" new_value="20" unit="mm"><geometry_name name="Monitor Point"/>
         </modify_geometry>)",
      R"(<rename_geometry new_name="Outlet"><geometry_name name="Monitor Point"/></rename_geometry>)",
      R"(<create_geometry geometry_type="prism"/>)",
      R"(<create_geometry geometry_type="inverted_tetrahedron"/>)",
      R"(<modify_geometry property_name="sizeX" new_value="5" unit="mm">
           <geometry_name name="Prism"/><geometry_name name="Inverted Tetrahedron"/></modify_geometry>)",
      R"(<modify_geometry property_name="positionZ" new_value="1"><geometry_name name="Prism"/></modify_geometry>)"};
  // The first entry is the empty model, so entry i is the tree before step i and there is one more
  // tree than steps.
  std::vector<std::string> trees{tree()};
  for (const std::string& step : steps) run(step), trees.push_back(tree());
  // 20 mm appear as 0.02 m, while the position given without a unit counts as metres.
  EXPECT_EQ(trees.back(),
            "Root Assembly\n"
            "  Outlet               monitor_point        0 x 0 x 0 m at (0, 0.02, 0)\n"
            "  Prism                prism                0.005 x 0.1 x 0.1 m at (0, 0, 1)\n"
            "  Inverted Tetrahedron inverted_tetrahedron 0.005 x 0.1 x 0.1 m at (0, 0, 0)\n");
  // Testing before decrementing lets the unsigned index run from 6 down to 0 without wrapping
  // around. One undo suffices for the step that resizes two objects.
  for (std::size_t i = steps.size(); i-- > 0;) {
    EXPECT_TRUE(commands.undo());
    EXPECT_EQ(tree(), trees[i]);
  }
}

TEST_F(Scripts, TiltAFlatResistance) {
  const std::vector<std::string> steps{
      R"(<create_geometry geometry_type="resistance"/>)",
      R"(<modify_geometry property_name="collapse" new_value="z0LowFace"><geometry_name name="Resistance"/>
         </modify_geometry>)",
      R"(<modify_geometry property_name="about" new_value="xAxis"><geometry_name name="Resistance"/>
         </modify_geometry>)",
      R"(<modify_geometry property_name="rotate" new_value="30"><geometry_name name="Resistance"/></modify_geometry>)"};
  // Gives an empty text while there is no resistance, which is the state before the first step and
  // after the last undo.
  const auto state = [this] {
    PRJTransfObj* const resistance = find("Resistance");
    std::ostringstream text;
    if (resistance) text << resistance->computeGlobalBoundingBox();
    return text.str();
  };
  std::vector<std::string> states{state()};
  for (const std::string& step : steps) run(step), states.push_back(state());
  // After the second step the box has no depth in z, yet keeps its full 0.1 m in x and y.
  EXPECT_EQ(states[2], "[0,0.1 ; 0,0.1 ; 0,0]");
  // Turning the flat square by 30 degrees about x leaves 0.1 * cos 30 = 0.0866025 in y and raises
  // it by 0.1 * sin 30 = 0.05 in z.
  EXPECT_EQ(states.back(), "[0,0.1 ; 0,0.0866025 ; 0,0.05]");
  for (std::size_t i = steps.size(); i-- > 0;) {
    EXPECT_TRUE(commands.undo());
    // Setting the axis is a step of its own, so the undos match the list of steps one to one.
    EXPECT_EQ(state(), states[i]);
  }
}

TEST_F(Scripts, JoinTheNodesOfANetworkAndBringOneBackWithItsResistances) {
  run(R"(<create_geometry geometry_type="network_assembly"/>)");
  for (const char* name : {"A", "B", "C"}) {
    // Every new node gets the same default name, so it is renamed before the next is made and the
    // rename finds exactly one.
    run(R"(<create_geometry geometry_type="network_node"><source_geometry name="Network Assembly"/></create_geometry>)");
    run(std::string("<rename_geometry new_name=\"") + name +
        "\"><geometry_name name=\"Network Node\"/></rename_geometry>");
  }
  // Rows and columns count from 0. Columns 0 and 1 take the names of the two nodes, column 2 takes
  // the resistance between them.
  const auto set = [this](int row, int column, const char* value) {
    run("<table_modify_row_geometry property_name=\"resistanceTable\" row=\"" + std::to_string(row) + "\" column=\"" +
        std::to_string(column) + "\" new_value=\"" + value +
        "\"><geometry_name name=\"Network Assembly\"/></table_modify_row_geometry>");
  };
  // Reads the pairs from the model instead of the table, and writes a resistance of 5 between A
  // and B as "AB5 ".
  const auto resistances = [this] {
    std::ostringstream text;
    for (const NodeIdLink& pair : dynamic_cast<PRJNetworkAssembly&>(*find("Network Assembly")).getNodePairs()) {
      text << pair.first.getName() << pair.second.getName() << pair.value << ' ';
    }
    return text.str();
  };
  set(0, 0, "A"), set(0, 1, "B"), set(0, 2, "5");
  // The first row could be filled at once, but a second one has to be created before its cells are
  // set.
  run(R"(<table_create_row_geometry property_name="resistanceTable"><geometry_name name="Network Assembly"/>
         </table_create_row_geometry>)");
  set(1, 0, "C"), set(1, 1, "A"), set(1, 2, "7");
  const std::string joined = resistances();
  EXPECT_EQ(joined, "AB5 CA7 ");
  run(R"(<delete_geometry><geometry_name name="A"/><geometry_name name="B"/></delete_geometry>)");
  // A takes part in both pairs, so deleting it with B leaves none, although C is still there.
  EXPECT_EQ(resistances(), "");
  EXPECT_TRUE(commands.undo());
  // One undo has to restore both nodes and then the pairs between them, including the one that
  // leads to C, which was not deleted.
  EXPECT_EQ(resistances(), joined);
  run(R"(<rename_geometry new_name="X"><geometry_name name="A"/></rename_geometry>)");
  // Only the node was renamed, yet both pairs show the new name, so they follow the node and do
  // not keep a copy of its former name.
  EXPECT_EQ(resistances(), "XB5 CX7 ");
  while (commands.undo()) continue;
  EXPECT_EQ(tree(), "Root Assembly\n");
}

TEST_F(Scripts, AreRepeatedByTheirLog) {
  run(twoBlocks);
  run(R"(<localize_grid_geometry><geometry_name name="Block"/><geometry_name name="Block:1"/></localize_grid_geometry>
         <create_geometry geometry_type="region"/>)");
  const std::string first = tree();
  std::string script;
  // The script is put together before the undos below, so it holds just what led to the first
  // tree.
  for (const std::string& element : log) script += element;
  while (commands.undo()) {
  }
  run(script);
  EXPECT_EQ(tree(), first);
  // Looks at the second of the two blocks named in one command, to see that the repeated command
  // reached both.
  EXPECT_EQ(find("Block:1")->state.localizedGrid, 1u);
}

TEST_F(Scripts, TellEqualNamesApartByTheirPlaces) {
  run(twoBlocks);
  // The region made at the first block is placed next to it, ahead of the second block. After
  // renaming, the assembly thus holds cuboid, region, cuboid under one name; count="1" counts from
  // 0 and picks the region. The path from the root straight to "Part" means the source and none of
  // those in the assembly.
  run(R"(<create_geometry geometry_type="region"><source_geometry name="Block"/></create_geometry>
         <rename_geometry new_name="Part">
           <geometry_name name="Block"/><geometry_name name="Block:1"/><geometry_name name="Region"/>
         </rename_geometry>
         <create_geometry geometry_type="source"/>
         <rename_geometry new_name="Part"><geometry_name name="Source"/></rename_geometry>
         <hide_geometry><geometry_name><node name="Root Assembly"><node name="Assembly"><node name="Part" count="1"/>
           </node></node></geometry_name></hide_geometry>
         <deactivate_geometry><geometry_name><node name="Root Assembly"><node name="Part"/></node></geometry_name>
         </deactivate_geometry>)");
  EXPECT_EQ(tree(),
            "Root Assembly\n"
            "  Assembly             assembly   0.1 x 0.1 x 0.1 m at (0, 0, 0)\n"
            "    Part               cuboid     0.1 x 0.1 x 0.1 m at (0, 0, 0)\n"
            "    Part               region     0.1 x 0.1 x 0.1 m at (0, 0, 0)  hidden\n"
            "    Part               cuboid     0.1 x 0.1 x 0.1 m at (0, 0, 0)\n"
            "  Part                 source     0.1 x 0.1 x 0.1 m at (0, 0, 0)  deactivated\n");
}

TEST_F(Scripts, MakeFacesOfACutOutSymmetryPlanesAndBack) {
  // Sets one face by its own name first and then all six together, so that the two undos can show
  // three different states.
  run(R"(<create_geometry geometry_type="cutout"/>
         <modify_geometry property_name="xLow" new_value="symmetry"><geometry_name name="Cutout"/></modify_geometry>
         <modify_geometry property_name="faces" new_value="symmetry"><geometry_name name="Cutout"/></modify_geometry>)");
  // This pointer stays in use across the undos. They take back the two changes of the faces but
  // not the creation, so the object lives on.
  const auto* const cutOut = dynamic_cast<PRJCutOut*>(find("Cutout"));
  ASSERT_TRUE(cutOut);
  const auto faces = [cutOut] {
    std::string types;
    // Faces count from 1 to 6, and each gives one digit, so the place in the text is the number of
    // the face less one.
    for (int face = 1; face <= 6; ++face) types += std::to_string(cutOut->getFaceType(face));
    return types;
  };
  EXPECT_EQ(faces(), "111111");
  EXPECT_TRUE(commands.undo());
  // The first change alone is left: the low x face is number 2, and 1 is the type of a symmetry
  // plane.
  EXPECT_EQ(faces(), "010000");
  EXPECT_TRUE(commands.undo());
  EXPECT_EQ(faces(), "000000");
}

TEST_F(Scripts, ShowTheFacesOfATurnedDomain) {
  // Seen against the z axis, a clockwise quarter turn takes the direction -x to +y, so the plane
  // set on the low x side has to be reported there.
  run(R"(<modify_geometry property_name="xLow" new_value="symmetry"><geometry_name name="System"/></modify_geometry>
         <rotate_geometry axis="z_axis" direction="clockwise"><geometry_name name="System"/></rotate_geometry>)");
  std::ostringstream text;
  printDomain(text, host.project);
  EXPECT_NE(text.str().find(", symmetry at +y\n"), std::string::npos) << text.str();
}

TEST_F(Scripts, KeepDeletedGeometryWhileItsPlaceIsMissing) {
  run(twoBlocks);
  run(R"(<delete_geometry><geometry_name name="Block"/><geometry_name name="Block:1"/></delete_geometry>)");
  auto& geometry = host.getGuiGeometryNodeInterfaceManager();
  zyncoreinterface::DataSets removed;
  // Removing the assembly behind the back of the command history leaves the next undo without a
  // parent for the two blocks.
  ASSERT_TRUE(geometry.deleteNodes({nodeOf("Assembly").getId()}, &removed));  // not by a command
  // The refused undo must leave the model alone and must not use up its step, because the same
  // undo is expected to work further down.
  EXPECT_FALSE(commands.undo());
  EXPECT_EQ(tree(), "Root Assembly\n");
  ASSERT_TRUE(geometry.createNodes(removed));
  // The same data may not be used for a second copy while the first one exists.
  EXPECT_FALSE(geometry.createNodes(removed));
  EXPECT_TRUE(commands.undo());
  EXPECT_TRUE(find("Block") && find("Block:1"));
}

TEST_F(Scripts, BringDeletedGeometryBackWithItsAttributes) {
  run(twoBlocks);
  auto& attributes = host.getGuiAttributeInterfaceManager();
  ThermalAttributeRecord record;
  initThermalRecord(record, "Hot").totalPower = 5;
  PRJProperty& hot = *host.project.attributeLibrary.add(std::make_unique<PRJThermalP>(record));
  // The attribute was added straight to the library, so attaching it is the first step after the
  // two blocks and the last one to be undone here.
  run(R"(<modify_geometry_attachment><geometry_name name="Block"/><attribute_name name="Hot"/>
         </modify_geometry_attachment>)");
  EXPECT_EQ(hot.getUseCount(), 1u);
  const zyncoreinterface::Ids ids{attributes.findByName("Hot").front()->getId()};
  zyncoreinterface::DataSets removed;
  // An attribute in use cannot be deleted; here the block still holds it.
  EXPECT_FALSE(attributes.deleteAttributes(ids, &removed));

  // Names a block and also the assembly that contains it, so the block is reached twice by one
  // deletion.
  run(R"(<delete_geometry><geometry_name name="Block"/><geometry_name name="Assembly"/></delete_geometry>)");
  // Deleted geometry that waits for an undo does not count as a user, which is what allows the
  // deletion of the attribute below.
  EXPECT_EQ(hot.getUseCount(), 0u);
  EXPECT_TRUE(attributes.deleteAttributes(ids, &removed));
  // The attribute has to be back before the undo, because the restored block looks for it.
  EXPECT_TRUE(attributes.createAttributes(removed));
  commands.undo();
  EXPECT_EQ(find("Block")->getSiblingPosition(), 1u);
  // Compares addresses, so the block must hold the very object from before and not an equal one
  // made anew.
  EXPECT_EQ(find("Block")->getAttribute(AttributeType::thermal), &hot);
  commands.undo();
  // The second undo takes back the attachment, and the block is as it was made.
  EXPECT_EQ(find("Block")->getAttribute(AttributeType::thermal), nullptr);
}

TEST_F(Scripts, BringAttributesBackThatWereDeletedOneByOne) {
  run(R"(<create_attribute attribute_type="thermal"/><create_attribute attribute_type="transient"/>
         <modify_attribute property_name="transientAttribute" new_value="Transient"><attribute_name name="Thermal"/>
         </modify_attribute>)");
  auto& attributes = host.getGuiAttributeInterfaceManager();
  zyncoreinterface::DataSets removed;
  // The order matters: the thermal attribute refers to the transient one, which is free to go once
  // its user is gone. Both deletions add to the same list.
  for (const char* name : {"Thermal", "Transient"}) {
    ASSERT_TRUE(attributes.deleteAttributes({attributes.findByName(name).front()->getId()}, &removed));
  }
  ASSERT_TRUE(attributes.createAttributes(removed));
  // A count of 1 shows that the thermal attribute is linked to the transient one again, and linked
  // once.
  EXPECT_EQ(host.project.attributeLibrary.findByName<PRJTransientP>("Transient")->getUseCount(), 1u);

  removed.clear();  // and those that went together
  zyncoreinterface::Ids both;
  for (const char* name : {"Thermal", "Transient"}) both.push_back(attributes.findByName(name).front()->getId());
  ASSERT_TRUE(attributes.deleteAttributes(both, &removed));
  // Creates the two in separate calls, so one of them comes back while its partner is still
  // missing. The link has to be complete once both are there.
  for (auto& one : removed) {
    zyncoreinterface::DataSets alone;
    alone.push_back(std::move(one));
    EXPECT_TRUE(attributes.createAttributes(alone));
  }
  EXPECT_EQ(host.project.attributeLibrary.findByName<PRJTransientP>("Transient")->getUseCount(), 1u);
}

TEST_F(Scripts, WidenTheGridAroundGeometry) {
  run(twoBlocks);
  // Collects the constraint for each of the three axes, null where there is none. Comparing the
  // results compares addresses, which tells a shared constraint from an equal one.
  const auto constraintsOf = [this](const char* name) {
    std::vector<const PRJGridConstraintP*> found;
    for (int axis = 1; axis <= 3; ++axis)
      found.push_back(dynamic_cast<PRJGridConstraintP*>(find(name)->getGridConstraintAttribute(axis, 1)));
    return found;
  };
  const std::vector<const PRJGridConstraintP*> none(3);
  run(R"(<inflate_grid><geometry_name name="Block"/><geometry_name name="Block:1"/></inflate_grid>)");
  const auto inflated = constraintsOf("Block");
  ASSERT_TRUE(inflated[0]);
  EXPECT_FALSE(inflated[0]->hasNoInflation());
  EXPECT_EQ(inflated, std::vector(3, inflated[0]));  // one for all that had none
  // Both blocks were named in one command, so they share a single constraint as well.
  EXPECT_EQ(constraintsOf("Block:1"), inflated);
  // The constraint is edited by hand before the block is inflated again. The second inflation
  // finds one already in place and must not put a fresh one over the user's 20 percent.
  run(R"(<modify_attribute property_name="percentSize" group_name="lowSideInflation" new_value="20">
           <attribute_name name="Grid Constraint"/></modify_attribute>
         <inflate_grid><geometry_name name="Block"/></inflate_grid>)");
  EXPECT_EQ(constraintsOf("Block"), inflated);  // as its user has it

  run(R"(<deflate_grid><geometry_name name="Block"/><geometry_name name="Assembly"/></deflate_grid>)");
  // Deflating gives the block another constraint, one without inflation. The shared one stays as
  // it is, since the other block still uses it, and the assembly, which had none, gets none.
  EXPECT_TRUE(constraintsOf("Block")[0]->hasNoInflation());
  EXPECT_EQ(constraintsOf("Block:1"), inflated);
  EXPECT_EQ(constraintsOf("Assembly"), none);
  // Three steps lie on the history: the first inflation, the edit of the percentage and the
  // deflation. The second inflation changed nothing and left no step. The three undos here take
  // them back from the last to the first.
  commands.undo();
  EXPECT_EQ(constraintsOf("Block"), inflated);
  commands.undo();  // of the last change that had an effect
  commands.undo();
  EXPECT_EQ(constraintsOf("Block"), none);
  commands.redo();
  // Redo has to attach the constraint made the first time, because the pointers are compared with
  // the earlier ones.
  EXPECT_EQ(constraintsOf("Block"), inflated);
}

TEST_F(Scripts, MakeOneGridConstraintForGeometryNamedTwice) {
  run(twoBlocks);
  // Counts in the library and not on the block, where a superfluous constraint would not show.
  const auto count = [this] { return host.project.attributeLibrary.all<PRJGridConstraintP>().size(); };
  const std::size_t before = count();
  run(R"(<inflate_grid><geometry_name name="Block"/><geometry_name name="Block"/></inflate_grid>)");
  // The block has no constraint when the command starts, so naming it twice could lead to two; one
  // is expected.
  EXPECT_EQ(count(), before + 1);
}

TEST_F(Scripts, EndAtWhatCannotBeDoneAndLeaveTheModel) {
  run(twoBlocks);
  // Each case pairs an element with how it must end and with a part of the reason its user gets.
  // The texts are excerpts, so a list of allowed words can grow at its end without touching the
  // case.
  const struct {
    const char *element, *reason;
    Outcome outcome;
  } cases[] = {
      {R"(<modify_geometry property_name="sizeZ" new_value="1"><geometry_name name="Blok"/></modify_geometry>)",
       "no geometry is named \"Blok\"", Outcome::nothingToActOn},
      {R"(<modify_geometry property_name="weight" new_value="1"><geometry_name name="Block"/></modify_geometry>)",
       "there is no setting \"weight\", only name, deActivate,", Outcome::notTaken},
      {R"(<modify_geometry property_name="zSize" new_value="1"><geometry_name name="Block"/></modify_geometry>)",
       "only sizeZ (m, cm, mm, micron, in, ft, U, mil), size", Outcome::notTaken},
      {R"(<modify_solver_control property_name="falseTimeStepType" group_name="heat" new_value="userSpecified"/>)",
       "\"falseTimeStepType\" needs one of these as its group_name: pressure, xVelocity,", Outcome::failed},
      {R"(<modify_solver_control property_name="terminationResidualsAutoValue" new_value="2"/>)",
       "\"terminationResidualsAutoValue\" needs one of these as its group_name: pressure,", Outcome::failed},
      {R"(<modify_solver_control property_name="velocityUnit" group_name="xVelocity" new_value="ft/s"/>)",
       "\"velocityUnit\" needs no group_name", Outcome::failed},
      {R"(<modify_geometry property_name="sizeZ" new_value="0"><geometry_name name="Block"/></modify_geometry>)",
       "\"sizeZ\" cannot be \"0\", only a number above 0 m", Outcome::notTaken},
      {R"(<modify_geometry property_name="ambientX0Low" new_value="noAttachment"><geometry_name name="Block"/>
          </modify_geometry>)",
       "there is no setting \"ambientX0Low\"", Outcome::notTaken},
      {R"(<modify_geometry><geometry_name name="Block"/></modify_geometry>)", "", Outcome::incompleteElement},
      {R"(<modify_geometry property_name="sizeZ" new_value="1" unit="furlong"><geometry_name name="Block"/>
          </modify_geometry>)",
       "the unit of \"sizeZ\" cannot be \"furlong\", only m, cm, mm,", Outcome::notTaken},
      {R"(<modify_geometry property_name="lengthUnit" new_value="furlong"><geometry_name name="Block"/>
          </modify_geometry>)",
       "\"lengthUnit\" cannot be \"furlong\", only m, cm, mm,", Outcome::notTaken},
      {R"(<modify_geometry property_name="hide" new_value="yes"><geometry_name name="Block"/></modify_geometry>)",
       "\"hide\" cannot be \"yes\", only true, false", Outcome::notTaken},
      {R"(<modify_geometry property_name="thermalAttachment" new_value="Hot"><geometry_name name="Block"/></modify_geometry>)",
       "cannot be \"Hot\", only noAttachment, Conducting", Outcome::notTaken},
      {R"(<modify_geometry_attachment><geometry_name name="Block"/><attribute_name type="heat" name="Conducting"/>
          </modify_geometry_attachment>)",
       "\"type\" cannot be \"heat\", only fluid, material, surface, resistance,", Outcome::unknownWords},
      {R"(<rename_geometri/>)", "only rename_geometry, ", Outcome::unknownCommand},
      {R"(<create_geometry geometry_type="heatsink"/>)", "cannot be \"heatsink\", only heat_sink, ",
       Outcome::unknownWords},
      {R"(<create_geometry geometry_type="component"><source_geometry name="Block"/></create_geometry>)",
       "no component can stand at \"Block\", only in smart_assembly, pcb", Outcome::failed},
      {R"(<create_geometry geometry_type="cuboid"><source_geometry name="Blok"/></create_geometry>)",
       "no geometry is named", Outcome::nothingToActOn},
      {R"(<create_geometry geometry_type="cuboid"><geometry_source name="Block"/></create_geometry>)",
       "the element \"geometry_source\", only for", Outcome::incompleteElement},
      {R"(<cut_geometry><geometry_nam name="Block"/></cut_geometry>)", "geometry_nam", Outcome::incompleteElement},
      {R"(<inflate_grid><geometry_nam name="Block"/></inflate_grid>)", "geometry_nam", Outcome::incompleteElement},
      {R"(<inflate_grid geometry_name="Block"/>)", "the attribute \"geometry_name\"", Outcome::unknownWords},
      {R"(<inflate_grid>Block</inflate_grid>)", "the text \"Block\"", Outcome::unknownWords},
      {R"(<modify_geometry property_name="sizeZ" new_value="3" units="mm"><geometry_name name="Block"/>
          </modify_geometry>)",
       "the attribute \"units\", only for \"group_name\", \"unit\"", Outcome::unknownWords},
      {R"(<hide_geometry><geometry_name name="Block"/><geometry_nam name="Block:1"/></hide_geometry>)",
       "the element \"geometry_nam\"", Outcome::unknownWords},
      {R"(<hide_geometry><geometry_name><node name="Root Assembly"><node name="Assembly" count="no"/></node>
          </geometry_name></hide_geometry>)",
       "attribute \"count\" cannot be \"no\"", Outcome::unknownWords},
      {R"(<modify_geometry_attachment><geometry_name name="Block"/></modify_geometry_attachment>)",
       "no element \"attribute_name\"", Outcome::incompleteElement},
      {R"(<delete_geometry><geometry_name name="Root Assembly"/></delete_geometry>)", "cannot be deleted",
       Outcome::failed},
      {R"(<rename_geometry new_name="x"><geometry_name name="Blok"/></rename_geometry>)", "no geometry is named",
       Outcome::failed},
      {R"(<modify_geometry_attachment><geometry_name name="Assembly"/>
           <attribute_name name="Non-conducting"/></modify_geometry_attachment>)",
       "takes no thermal attribute", Outcome::failed},
      {R"(<table_create_row_geometry property_name="sizeZ"><geometry_name name="Block"/></table_create_row_geometry>)",
       "no table is named", Outcome::notTaken},
  };
  // Taken once for all cases, which works because none of them may change the model.
  const std::string before = tree();
  for (const auto& [element, reason, outcome] : cases) {
    const ScriptRun result(commands, element);
    EXPECT_EQ(result.last, outcome) << element;
    // An empty reason is found in any text, so that case checks the outcome and the tree alone.
    EXPECT_NE(result.reason.find(reason), std::string::npos) << element << '\n' << result.reason;
    // Matters most for elements that are right in part, such as hiding one block by a proper name
    // and another by a misspelt element: the proper half must not be carried out.
    EXPECT_EQ(tree(), before) << element;
  }
}

TEST_F(Scripts, EditDifferentClassesTogether) {
  run(twoBlocks);
  run(R"(<create_geometry geometry_type="region"><source_geometry name="Assembly"/></create_geometry>)");
  auto& geometry = host.getGuiGeometryNodeInterfaceManager();
  zyncoreinterface::SelectionDependantState state;
  const zyncoreinterface::Nodes both{&nodeOf("Block"), &nodeOf("Region")};
  // Fills one set of data for both objects, which differ in class and therefore in the attributes
  // they can take.
  geometry.getSelectionDependantState(both, state);
  auto& set = dynamic_cast<zyndata::LocationDataSet&>(*state.getDataSet());
  // Neither material nor fluid may be offered, since the selection has no such setting in common.
  EXPECT_FALSE(set.getAttachmentDataSet().material.valid || set.getAttachmentDataSet().fluid.valid);
  // The names differ, so the joint field holds no single value. It must not be written back as if
  // it were one, which the last check of this test looks at.
  EXPECT_EQ(set.name.state, zyndata::ValueState::mixed);
  // Changes a single field, so the rest of the set goes back as it was read.
  set.position[2].setValue(3);
  zyncoreinterface::KeptData replaced, again;
  // What the call replaces is handed out in the second set of data; giving that back in turn
  // restores the former position.
  EXPECT_TRUE(geometry.setData(both, set, replaced));
  EXPECT_EQ(find("Region")->getRelativeOrigin().z, 3);
  EXPECT_TRUE(geometry.setData(replaced, again));
  EXPECT_EQ(find("Region")->getRelativeOrigin().z, 0);
  EXPECT_STREQ(both[1]->getNodeName().c_str(), "Region");
}

TEST_F(Scripts, CommandsOfTheWindowsLogWhatTheyDid) {
  run(twoBlocks);
  auto& geometry = host.getGuiGeometryNodeInterfaceManager();
  geometry.select({&nodeOf("Block"), &nodeOf("Block:1")});
  // A reference into the state the manager keeps for its current selection, so the blocks have to
  // be selected before this line.
  auto& set = dynamic_cast<zyndata::LocationDataSet&>(*geometry.getSelectionDependantStatePtr()->getDataSet());
  set.size[0].setValue(0.5);
  // Drops the entries that made the blocks, so the script built further down holds just the
  // commands registered from here on.
  log.clear();
  // The first two commands name no geometry and work on the selection, unlike the rename, which is
  // given its node.
  commands.registerCommand(std::make_unique<zyncmd::ModifyGeometryPropertyCommand>(set.size[0]));
  commands.registerCommand(std::make_unique<zyncmd::HideGeometryCommand>());
  commands.registerCommand(std::make_unique<zyncmd::RenameGeometryCommand>("Chip", nodeOf("Block")));
  commands.registerCommand(
      std::make_unique<zyncmd::LightweightCommand>(zyncoreinterface::Nodes{geometry.getRootNodes().front()}, true));
  geometry.select({geometry.getRootNodes().front()});
  // The root is selected while this command gets an empty list, and the check below still expects
  // the root to be lightweight.
  commands.registerCommand(std::make_unique<zyncmd::LightweightCommand>(zyncoreinterface::Nodes{}, false));
  EXPECT_TRUE(host.project.geometricModel.getRootAssembly()->isLightweight());
  // The selection has to be set again, since it was moved to the root in between and the deletion
  // takes whatever is selected.
  geometry.select({&nodeOf("Chip"), &nodeOf("Block:1")});
  commands.registerCommand(std::make_unique<zyncmd::DeleteGeometryCommand>());
  EXPECT_EQ(tree(), "Root Assembly\n  Assembly             assembly\n");
  EXPECT_TRUE(geometry.getSelection().empty());
  // Six commands were registered, but four entries are expected in the log.
  ASSERT_EQ(log.size(), 4u);
  std::string script;
  for (const std::string& element : log) script += element;
  // Noted before the undos, to be compared with what the replayed log leaves behind.
  const std::string after = serials();
  for (int i = 0; i < 6; ++i) commands.undo();
  // The first command had made this 0.5, so the resize is undone before the script repeats it.
  EXPECT_EQ(find("Block")->getRelativeExtentSize().x, 0.1);
  run(script);
  EXPECT_EQ(serials(), after);
}

// Runs whole script files the way a user starts them, and judges by the returned number, the
// printed text and the log that is left.
class Runner : public testing::Test {
 protected:
  TemporaryDirectory directory;
  // Both streams collect the output of several runs, so a test that looks at a later run empties
  // them first.
  std::ostringstream out, errors;

  // Writes the script anew for every run and leaves a log next to it. In these tests 0 means that
  // the script ran to its end, 1 that a command could not be carried out, and 2 that the script or
  // its log could not be used.
  int run(const std::string& script) {
    writeTextFile(directory.path / "script.xml", script);
    return ScriptRunner(out, errors).run(directory.path / "script.xml", directory.path / "log.xml");
  }
  // Cuts off the path of the temporary directory, which differs from run to run. It needs the file
  // name to be in the text, as substr throws when find has found nothing.
  std::string reason() const { return errors.str().substr(errors.str().find("script.xml")); }
};

TEST_F(Runner, ShowsEveryCommandAndTheTree) {
  EXPECT_EQ(run("<script>\n<create_geometry geometry_type=\"cuboid\"/>\n"
                "<hide_geometry><geometry_name name=\"Block\"/><geometry_name name=\"Blok\"/></hide_geometry>\n"
                "</script>"),
            0);
  EXPECT_EQ(out.str(),
            "   2  create_geometry geometry_type=\"cuboid\"\n"
            "   3  hide_geometry Block Blok\n"
            "      warning: no geometry is named \"Blok\", only Block, Root Assembly, System\n"
            "Root Assembly\n"
            "  Block                cuboid     0.1 x 0.1 x 0.1 m at (0, 0, 0)  hidden\n" +
                newDomain);
  EXPECT_EQ(errors.str(), "1 warning\n");
  std::ostringstream again;
  // The log is itself a script that the runner takes, here without writing another log.
  EXPECT_EQ(ScriptRunner(again, errors).run(directory.path / "log.xml"), 0);
  EXPECT_TRUE(again.str().ends_with("at (0, 0, 0)  hidden\n" + newDomain));
}

TEST_F(Runner, PutsTheReasonBehindAllThatIsPrinted) {
  const std::filesystem::path file = directory.path / "both.txt";
  {
    // Two streams append to one file, as when a shell sends output and errors to the same place.
    // Each has its own buffer, so the order in the file depends on when the runner flushes the
    // first.
    std::ofstream all(file, std::ios::app), reasons(file, std::ios::app);
    writeTextFile(directory.path / "script.xml",
                  "<script><hide_geometry><geometry_name name=\"A\"/></hide_geometry></script>");
    EXPECT_EQ(ScriptRunner(all, reasons).run(directory.path / "script.xml"), 1);
  }
  const std::string text = readTextFile(file);
  // Both streams are closed by now, so the file is complete. The summary has to stand before the
  // reason.
  EXPECT_GT(text.find("script.xml:1: "), text.find("Total power")) << text;
}

TEST_F(Runner, ShowsWhatTheModelPosts) {
  // A flush of the stream ends up in sync, which serves as a hook to post messages in the middle
  // of a run.
  struct : std::stringbuf {
    bool isTold = false;
    int sync() override {  // after the line of a command
      // The flag is set before the posts, so a flush they may cause themselves returns here and
      // does not post again.
      if (std::exchange(isTold, true)) return 0;
      ModelMessageSink::post(ModelMessageSink::general, ModelMessageSink::warning, ModelMessageSink::wholeText,
                             L"5 \u00B5m");
      // Messages without a whole text are shown by number, offset by their group: 3 of the general
      // group becomes 1003, and 5 of the files group becomes 4005.
      ModelMessageSink::post(ModelMessageSink::general, ModelMessageSink::information, 3, "Direction X");
      ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, 5);
      return 0;
    }
  } text;
  std::ostream shown(&text);
  writeTextFile(directory.path / "script.xml", "<script><create_geometry geometry_type=\"assembly\"/></script>");
  EXPECT_EQ(ScriptRunner(shown, errors).run(directory.path / "script.xml"), 0);
  // The messages stand beneath the command because its line is flushed before anything else is
  // printed; the posts hang on that flush.
  EXPECT_EQ(text.str(),
            "   1  create_geometry geometry_type=\"assembly\"\n"
            "      warning: 5 \u00B5m\n"
            "      information: message 1003: Direction X\n"
            "      error: message 4005\n"
            "Root Assembly\n"
            "  Assembly             assembly\n" +
                newDomain);
}

TEST_F(Runner, ShowsAnyTextOnItsLine) {
  // The name contains a tab and an escape character, written as character references. Both come
  // out as blanks, so a name can neither break its line nor steer the terminal.
  EXPECT_EQ(run("<script><create_geometry geometry_type=\"cuboid\"/>\n"
                "<rename_geometry new_name=\"\u00FC&#9;&#27;[2J\"><geometry_name name=\"Block\"/></rename_geometry>"
                "</script>"),
            0);
  EXPECT_EQ(out.str(),
            "   1  create_geometry geometry_type=\"cuboid\"\n"
            "   2  rename_geometry new_name=\"\u00FC  [2J\" Block\n"
            "Root Assembly\n"
            "  \u00FC  [2J               cuboid     0.1 x 0.1 x 0.1 m at (0, 0, 0)\n" +
                newDomain);
}

TEST_F(Runner, SaysWhatBecameOfALongName) {
  // The names given below have 34 characters, two more than fit.
  const std::string name(32, 'n'), element = "<rename_geometry new_name=\"" + name + "nn\"><geometry_name name=\"";
  const std::string modify = "<modify_geometry property_name=\"name\" new_value=\"" + name + "nn\">";
  // The name is set in two ways, by renaming and by changing the property, and both go through the
  // same script.
  EXPECT_EQ(run("<script><create_geometry geometry_type=\"cuboid\"/>" + element +
                "Block\"/></rename_geometry><create_geometry geometry_type=\"region\"/>" + modify +
                "<geometry_name name=\"Region\"/></modify_geometry></script>"),
            0);
  const std::string warning = "warning: a name has at most 32 characters, so it is now \"" + name + "\"\n";
  EXPECT_NE(out.str().find(warning), std::string::npos) << out.str();
  // Emptied, so that the search below sees the output of the second run alone.
  out.str("");
  EXPECT_EQ(ScriptRunner(out, errors).run(directory.path / "log.xml"), 0);
  // No warning comes from the log, so it must hold the name as it was shortened and not as it was
  // given.
  EXPECT_EQ(out.str().find("warning"), std::string::npos) << out.str();
}

TEST_F(Runner, RunsASingleCommandAndNothingThatIsNone) {
  // A command may be the root of the file, without a script element around it.
  EXPECT_EQ(run("<create_geometry geometry_type=\"assembly\"/>"), 0);
  EXPECT_TRUE(out.str().ends_with("Root Assembly\n  Assembly             assembly\n" + newDomain));
  // The strings with zero bytes are given their length, as they would otherwise end at the first
  // zero; they are UTF-16, with and without a byte order mark. The literal with "Gr" is split
  // because a hexadecimal escape would take the following "e" as another digit.
  const struct {
    std::string file, reason;
    int result;
  } cases[] = {
      {"<undo/>", ":1: undo: there is nothing to undo", 1},
      {"\n<scrip><undo/></scrip>", ":2: \"scrip\" is neither \"script\" nor a command", 2},
      {"<script>create_geometry</script>", ":1: \"script\" has no use for the text \"create_geometry\"", 2},
      {"<script>\n<!-- Gr\xFC\xDF"
       "e -->\n</script>",
       ":2: this is not UTF-8", 2},
      {std::string("\xFF\xFE<\0u\0", 6), ":1: this is not UTF-8", 2},
      {std::string("<\0u\0/\0>\0", 8), ":1: this is not UTF-8", 2},
      {"<script><start start_type=\"solver\"/></script>", ":1: start: there is no solver", 1},
  };
  for (const auto& [file, reason, result] : cases) {
    // Without this, the reason of the first case would be found again in all later ones.
    errors.str("");
    EXPECT_EQ(run(file), result) << file;
    // The method has to be called through this, because the name is taken by the text of the case.
    EXPECT_EQ(this->reason(), "script.xml" + reason + '\n');
  }
}

TEST_F(Runner, KeepsTheScriptFromItsLog) {
  const std::filesystem::path script = directory.path / "script.xml", link = directory.path / "link.xml";
  writeTextFile(script, "<script><undo/><undo/></script>");
  // The two paths differ while the file is the same, so comparing names would not be enough to
  // notice it.
  std::filesystem::create_symlink(script, link);
  EXPECT_EQ(ScriptRunner(out, errors).run(script, link), 2);
  EXPECT_EQ(reason(), "script.xml: the log would take the place of the script\n");
  // The script has 8 + 7 + 7 + 9 = 31 characters, so the size shows that it was neither emptied
  // nor written to.
  EXPECT_EQ(std::filesystem::file_size(script), 31u);
}

TEST_F(Runner, TakesNothingButAFormerLogForItsLog) {
  const std::string script = "<script><create_geometry geometry_type=\"cuboid\"/></script>";
  // The second run finds the log of the first in its place and may replace it.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(run(script), 0) << errors.str();
  const std::filesystem::path other = directory.path / "log.xml";
  // An ordinary script now stands where the log should go, and it must survive.
  writeTextFile(other, script);
  out.str("");
  EXPECT_EQ(run("<script/>"), 2);
  // Nothing was printed, so the refusal comes before the first command is run.
  EXPECT_EQ(out.str(), "");
  EXPECT_NE(errors.str().find("log.xml: this file is no log"), std::string::npos) << errors.str();
  EXPECT_EQ(readTextFile(other), script);
}

TEST_F(Runner, TellsWhoGetsAGridOfHisOwnAndWhoLosesIt) {
  const std::string first = "<geometry_name name=\"Block\"/>", both = first + "<geometry_name name=\"Block:1\"/>";
  // The line break at the end puts each command on a line of its own, which gives the numbers 2 to
  // 4 in the expected output.
  const auto localize = [](const std::string& names) {
    return "<localize_grid_geometry>" + names + "</localize_grid_geometry>\n";
  };
  // The command works as a switch on the whole list. Block has its own grid after the first call,
  // so the second one adds just Block:1; in the third both have one, and both lose it.
  EXPECT_EQ(run("<script><create_geometry geometry_type=\"cuboid\"/><create_geometry geometry_type=\"cuboid\"/>\n" +
                localize(first) + localize(both) + localize(both) + "<undo/></script>"),
            0);
  // The text begins with a line break, so the first number must stand at the start of a line. The
  // undo is followed directly by the tree, without a message.
  EXPECT_THAT(out.str(), testing::HasSubstr(R"(
   2  localize_grid_geometry Block
      information: "Block": now with a grid of its own
   3  localize_grid_geometry Block Block:1
      information: "Block:1": now with a grid of its own
   4  localize_grid_geometry Block Block:1
      warning: "Block", "Block:1": no longer with a grid of its own
   5  undo
Root)"));
}

TEST_F(Runner, SaysWhereAndWhyItEnded) {
  EXPECT_EQ(run("<script>\n<create_geometry geometry_type=\"assembly\"/>\n\n<hide_geometry>"
                "<geometry_name name=\"Blok\"/></hide_geometry>\n<undo/></script>"),
            1);
  EXPECT_EQ(reason(),
            "script.xml:4: hide_geometry: no geometry is named \"Blok\", only Root Assembly, System, Assembly\n");
  // The undo behind the failed command was not run, or the assembly would be gone. The tree is
  // printed in spite of the failure.
  EXPECT_TRUE(out.str().ends_with("Root Assembly\n  Assembly             assembly\n" + newDomain));
  errors.str("");
  // The undo element is not closed, so the file cannot be read as XML at all. The exact place
  // depends on the parser, so only the start of the reason is compared.
  EXPECT_EQ(run("<script>\n<undo>\n</script>"), 2);
  EXPECT_TRUE(reason().starts_with("script.xml:"));
  errors.str("");
  EXPECT_EQ(ScriptRunner(out, errors).run(directory.path), 2);
  EXPECT_EQ(ScriptRunner(out, errors).run("/proc/self/mem"), 2);  // opens, but cannot be read
  writeTextFile(directory.path / "script.xml", "<script/>");
  // Opening this Linux device works, but writing to it reports a full disk, so the log fails
  // although the script has nothing to do.
  EXPECT_EQ(ScriptRunner(out, errors).run(directory.path / "script.xml", "/dev/full"), 2);
}

TEST_F(Scripts, EditTheDomainThatStandsBesideTheGeometry) {
  PRJOverAll& domain = *host.project.getThermalDomain();
  const Vector3D before = domain.getRelativeExtentSize();
  run(R"(<modify_geometry property_name="sizeX" new_value="0.5" unit="m"><geometry_name name="System"/>
         </modify_geometry>)");
  EXPECT_NEAR(domain.getRelativeExtentSize().x, 0.5, 1e-12);
  // Resizing the domain must mark the grid as outdated.
  EXPECT_EQ(host.project.state.gridOutOfDate, 1u);
  EXPECT_TRUE(commands.undo());
  // Compared exactly, so undo has to put back the stored size and may not calculate it from the
  // new one.
  EXPECT_EQ(domain.getRelativeExtentSize().x, before.x);
  // The domain can be resized but not deleted, copied, promoted or given children.
  for (const char* const command :
       {R"(<delete_geometry><geometry_name name="System"/></delete_geometry>)",
        R"(<copy_geometry><geometry_name name="System"/></copy_geometry>)",
        R"(<create_geometry geometry_type="cuboid"><source_geometry name="System"/></create_geometry>)",
        R"(<promote_geometry><geometry_name name="System"/></promote_geometry>)"}) {
    EXPECT_NE(ScriptRun(commands, command).last, Outcome::done) << command;
  }
  // The domain is not part of this tree, which must still be empty after the refused commands.
  EXPECT_EQ(tree(), "Root Assembly\n");
}

TEST_F(Scripts, FillTheDomainThroughItsNodeAlone) {
  HostGeometryManager& geometry = host.getGuiGeometryNodeInterfaceManager();
  // The fluid of the new project, held by reference to see later that this very object returns.
  const PRJFluidP& air = *host.project.getDomainFluid();
  FluidAttributeRecord record;
  const PRJProperty& water =
      *host.project.attributeLibrary.add(std::make_unique<PRJFluidP>(initFluidRecord(record, "Water")));
  auto& attributes = host.getGuiAttributeInterfaceManager();
  auto* const node = dynamic_cast<zyninterface::GuiAttributeInterface*>(attributes.findByName("Water").front());
  zyncoreinterface::KeptData undo, redo, again;
  // Hands out what it replaces, so the fluid can be switched back and forth without the command
  // history.
  ASSERT_TRUE(geometry.attachAttribute(nodeOf("System"), node, undo));
  EXPECT_EQ(water.getUseCount(), 1u);
  // The use has moved from one fluid to the other, and the domain was the only user of the first.
  EXPECT_EQ(air.getUseCount(), 0u);
  // Giving back the replaced data fills the next set with what was there until now, which is then
  // used to repeat the change.
  ASSERT_TRUE(geometry.setData(undo, redo));
  EXPECT_EQ(host.project.getDomainFluid(), &air);
  ASSERT_TRUE(geometry.setData(redo, again));
  EXPECT_EQ(host.project.getDomainFluid(), &water);
  EXPECT_GT(host.project.solver.getSolvedVariables().getCount(), 0u);
}

TEST_F(Scripts, TakeTheStopsOfMonitorPointsAlong) {
  // The first point is renamed at once, which leaves its default name free for the first point in
  // the assembly; the second one there becomes "Monitor Point:1".
  run(R"(<create_geometry geometry_type="monitor_point"/>
         <rename_geometry new_name="Outlet"><geometry_name name="Monitor Point"/></rename_geometry>
         <create_geometry geometry_type="assembly"/>
         <create_geometry geometry_type="monitor_point"><source_geometry name="Assembly"/></create_geometry>
         <create_geometry geometry_type="monitor_point"><source_geometry name="Assembly"/></create_geometry>)");
  // Kept across the deletion and its undo, after which the same object is expected at this
  // address.
  const PRJTransfObj* const point = find("Monitor Point");
  SolverControls& solver = host.project.solver;
  // Lists the stop values in the order in which the solver keeps them.
  const auto stops = [&solver] {
    constexpr uint32_t temperature = 7;
    std::vector<float> values;
    for (const PRJVarTerminator& stop : solver.getVarControl(temperature).getTerminators()) {
      values.push_back(stop.getStopValue());
    }
    return values;
  };
  // The count before any stop is set, because the point may have other users whose number is of no
  // interest here.
  const uint32_t unused = point->getUseCount();
  solver.setTemperatureMonitorValue(*point, 85);
  solver.setTemperatureMonitorValue(*find("Outlet"), 60);
  solver.setTemperatureMonitorValue(*find("Monitor Point:1"), 70);
  EXPECT_EQ(point->getUseCount(), unused + 1);
  run(R"(<delete_geometry><geometry_name name="Assembly"/></delete_geometry>)");
  // Deleting the assembly takes both of its points along, and with them the stops at 85 and 70.
  // The point outside keeps its own.
  EXPECT_EQ(stops(), std::vector<float>{60});
  EXPECT_TRUE(commands.undo());
  // The stops return to their former places, with 60 between them, and are not added at the end.
  EXPECT_EQ(stops(), (std::vector<float>{85, 60, 70}));
  double value = 0;
  EXPECT_TRUE(solver.getTemperatureMonitorValue(*point, value));
  EXPECT_EQ(value, 85);
  // One use more than at the start, as before the deletion: the restored stop counts once, not
  // twice.
  EXPECT_EQ(point->getUseCount(), unused + 1);
}

}  // namespace
