// Holes in blocks and walls by script, and every step back.
#include <gtest/gtest.h>

#include <sstream>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJSurfaceP.h"
#include "commands/CommandManager.h"
#include "host/HeadlessHost.h"
#include "host/print/ScriptRunner.h"
#include "host/print/TreeText.h"
#include "host/stored/ProjectText.h"
#include "smartparts/GOEnclosure.h"
#include "support/ScriptRun.h"

namespace {

using zynscript::Outcome;

// Edits holes by script and checks the printed tree after the edits, then steps back and forth
// through the history to see the same trees again. The run() helper adds a tree to the list after
// a successful element, and set() and create() go through it, so the list mirrors the undo history
// one to one. Changes made directly on the objects leave no tree and no step. A test that undoes
// on its own must not compare with the list afterwards, unless it has returned to the last state.
class HoleScripts : public testing::Test {
 protected:
  HeadlessHost host;
  zyncmd::CommandManager commands{host};
  // Starts with the tree of the empty project as the state before the first step. It has to stay
  // below the host, which tree() reads during initialization.
  std::vector<std::string> trees{tree()};

  // An element must make exactly one undo step, or the list and the history drift apart. On a
  // refusal the assertion leaves this helper without adding a tree, but the test itself continues.
  void run(const std::string& element) {
    const ScriptRun result(commands, element);
    ASSERT_EQ(result.last, Outcome::done) << result.reason;
    trees.push_back(tree());
  }
  void set(const std::string& object, const std::string& setting, const std::string& value) {
    run("<modify_geometry property_name=\"" + setting + "\" new_value=\"" + value + "\"><geometry_name name=\"" +
        object + "\"/></modify_geometry>");
  }
  void create(const std::string& type, const std::string& source) {
    run("<create_geometry geometry_type=\"" + type + "\"><source_geometry name=\"" + source + "\"/></create_geometry>");
  }
  // Empty when the element was accepted. No tree is recorded, so an element that is refused here
  // must leave the project and the history as they were.
  std::string refusal(const std::string& element) { return ScriptRun(commands, element).reason; }
  std::string tree() {
    std::ostringstream text;
    printTree(text, host.project);
    return text.str();
  }
  // Gives null both when no node has the name and when several share it, so a test has to keep
  // names unique.
  PRJTransfObj* find(const char* name) {
    const auto nodes = host.getGuiGeometryNodeInterfaceManager().findByName(name);
    return nodes.size() == 1 ? nodes.front()->asGeometry()->getPrjTransfObj() : nullptr;
  }
  void expectTheWayBackAndForth() {
    // The second round undoes steps that were redone, which may fail even if the first way back
    // worked.
    for (int round = 0; round < 2; ++round) {
      // The last tree is the current state and needs no undo. With three trees i runs through 1
      // and 0, and the redo below through 1 and 2, which ends in the current state again.
      for (std::size_t i = trees.size() - 1; i-- > 0;) {
        ASSERT_TRUE(commands.undo());
        ASSERT_EQ(tree(), trees[i]);
      }
      for (std::size_t i = 1; i < trees.size(); ++i) {
        commands.redo();
        ASSERT_EQ(tree(), trees[i]);
      }
    }
  }
};

TEST_F(HoleScripts, CutHolesIntoAPlainBlock) {
  // Put into the library directly, so it is no undo step and is still there when the steps that
  // refer to it are redone.
  PRJMaterialP& glass = *host.project.attributeLibrary.add(std::make_unique<PRJMaterialP>(MaterialAttributeRecord()));
  glass.setName("Glass");
  create("cuboid", "Root Assembly");
  create("hole", "Block");
  create("hole", "Block");
  for (const char* name : {"Hole", "Hole:1"}) {
    set(name, "holeLengthX", "0.02");
    set(name, "holeWidthY", "0.02");
  }
  set("Hole", "positionX", "0.05");
  set("Hole:1", "holeReplaceWith", "material");
  set("Hole:1", "holeMaterial", "Glass");
  // Along x the strip of the holes reads 0 to 0.02 glass, 0.02 to 0.05 solid, 0.05 to 0.07 open
  // and 0.07 to 0.1 solid; one piece 0.08 high fills the rest. The filled hole appears twice, as
  // the piece of glass and as the hole itself.
  EXPECT_EQ(tree(),
            "Root Assembly\n"
            "  Block                      block_with_holes 0.1 x 0.1 x 0.1 m at (0, 0, 0)\n"
            "    Hole:1                   cuboid           0.02 x 0.02 x 0.1 m at (0, 0, 0)\n"
            "    Root Assembly Block Cub1 cuboid           0.03 x 0.02 x 0.1 m at (0.02, 0, 0)\n"
            "    Root Assembly Block Cub2 cuboid           0.03 x 0.02 x 0.1 m at (0.07, 0, 0)\n"
            "    Root Assembly Block Cub3 cuboid           0.1 x 0.08 x 0.1 m at (0, 0.02, 0)\n"
            "    Hole                     hole             0.02 x 0.02 x 0.1 m at (0.05, 0, 0)\n"
            "    Hole:1                   hole             0.02 x 0.02 x 0.1 m at (0, 0, 0)  Glass  holeReplaceWith "
            "material\n");
  expectTheWayBackAndForth();
}

TEST_F(HoleScripts, MakeABlockPlainAgainWithItsLastHole) {
  PRJSurfaceP& paint = *host.project.attributeLibrary.add(std::make_unique<PRJSurfaceP>(SurfaceAttributeRecord()));
  create("cuboid", "Root Assembly");
  find("Block")->attachAttribute(paint);
  create("hole", "Block");
  EXPECT_EQ(find("Block")->getTypeCode(), TypeCode::blockWithHoles);
  // The finish is not shown while the block has holes, but it is kept and has to return with the
  // last hole.
  EXPECT_FALSE(find("Block")->getAttribute(AttributeType::surface));
  create("hole", "Block");
  set("Block", "sizeX0", "0.3");
  // Deletes both holes in one element and thus in one step. The size that was set while there were
  // holes must remain on the plain block.
  run(R"(<delete_geometry><geometry_name name="Hole"/><geometry_name name="Hole:1"/></delete_geometry>)");
  EXPECT_EQ(tree(),
            "Root Assembly\n"
            "  Block                cuboid     0.3 x 0.1 x 0.1 m at (0, 0, 0)\n");
  EXPECT_EQ(find("Block")->getAttribute(AttributeType::surface), &paint);
  expectTheWayBackAndForth();
  // Goes back to the empty project, where there is no block to ask. Wherever the block is plain on
  // the way, it has to carry its finish.
  while (commands.undo()) {
    if (find("Block") && find("Block")->getTypeCode() == TypeCode::solidCuboid) {
      EXPECT_EQ(find("Block")->getAttribute(AttributeType::surface), &paint);
    }
  }
}

// Attributes of every type that solids carry. A block with holes keeps its finish, too, and shows none.
TEST_F(HoleScripts, LeaveOnABlockWhatHangsThere) {
  create("cuboid", "Root Assembly");
  std::vector<uint32_t> types;
  // Going by the table of rules brings a new attribute type into the test without a change here.
  // The attribute just created is the last of its type in the library.
  for (const AttributeRule& rule : attributeRules) {
    if (!rule.isForHost || !find("Block")->canAttachAttribute(rule.type)) continue;
    host.getGuiAttributeInterfaceManager().createAttribute(rule.type, false);
    find("Block")->attachAttribute(*host.project.attributeLibrary.all(rule.type).back());
    types.push_back(rule.type);
  }
  create("hole", "Block");
  set("Hole", "holeLengthX", "0.02");
  for (const uint32_t type : types) {
    for (const auto& piece : find("Block")->asComposite()->children()) {
      // Pieces must carry the attributes of the block, with the finish as the one exception;
      // finding a finish on a piece fails as well.
      EXPECT_EQ(piece->getAttribute(type) != nullptr, type != AttributeType::surface)
          << findAttributeClass(type)->defaultName;
    }
  }
  run("<delete_geometry><geometry_name name='Hole'/></delete_geometry>");
  for (const uint32_t type : types) {
    EXPECT_TRUE(find("Block")->getAttribute(type)) << findAttributeClass(type)->defaultName;
  }
}

TEST_F(HoleScripts, LeaveABlockWithHolesWhenAPastedHoleGoes) {
  create("block_with_holes", "Root Assembly");
  // This block just supplies a hole to copy. The target was made with the type for holes, so it
  // must keep that type when the paste is undone and no hole is left, unlike a cuboid that got its
  // type from a hole.
  create("cuboid", "Root Assembly");
  create("hole", "Block");
  run(R"(<copy_geometry><geometry_name name="Hole"/></copy_geometry>)");
  run(R"(<paste_geometry><geometry_name name="Block With Holes"/></paste_geometry>)");
  EXPECT_EQ(find("Block With Holes")->asComposite()->userChildren().size(), 1u);
  commands.undo();
  EXPECT_EQ(find("Block With Holes")->getTypeCode(), TypeCode::blockWithHoles);
  EXPECT_EQ(find("Block With Holes")->asComposite()->userChildren().size(), 0u);
}

TEST_F(HoleScripts, OpenAndVentAnEnclosure) {
  create("enclosure", "Root Assembly");
  create("hole", "Wall (Low X)");
  set("Hole", "positionY", "0.5");
  set("Wall (Low X)", "sideExists", "false");
  set("Wall (High X)", "sideExists", "false");
  set("Wall (Low X)", "sideExists", "true");
  set("Enclosure", "sizeX0", "2");
  run(R"(<delete_geometry><geometry_name name="Hole"/></delete_geometry>)");
  // A wall stays of this type without its hole, where a plain block would turn back into a cuboid.
  EXPECT_EQ(find("Wall (Low X)")->getTypeCode(), TypeCode::blockWithHoles);
  expectTheWayBackAndForth();
  // A wall can be neither deleted nor copied by itself, and a hole needs a wall, not the
  // enclosure, as its source.
  for (const char* element :
       {R"x(<delete_geometry><geometry_name name="Wall (Low X)"/></delete_geometry>)x",
        R"x(<copy_geometry><geometry_name name="Wall (Low X)"/></copy_geometry>)x",
        R"x(<create_geometry geometry_type="hole"><source_geometry name="Enclosure"/></create_geometry>)x"}) {
    EXPECT_NE(refusal(element), "") << element;
  }
  run(R"(<delete_geometry><geometry_name name="Enclosure"/></delete_geometry>)");
  // Runs through the whole history once more, now with the deletion, so the walls and their
  // settings must come back with the enclosure.
  expectTheWayBackAndForth();
}

TEST_F(HoleScripts, FindTheWallsInAStoredProject) {
  create("enclosure", "Root Assembly");
  create("hole", "Wall (Low X)");
  set("Hole", "positionY", "0.5");
  set("Wall (High Y)", "sideExists", "false");
  set("Wall (High X)", "modelingLevel", "thick");
  set("Enclosure", "sizeX0", "2");
  create("cuboid", "Root Assembly");
  create("hole", "Block");
  // Picks the fourth user child of the part at position 1, so the enclosure has to be made before
  // the block.
  const auto serialOf = [](Project& project) {
    return project.geometricModel.getRootAssembly()
        ->findChildByPosition(1)
        ->asComposite()
        ->userChildren()[3]
        ->getSerial();
  };
  // Goes through the XML text and not just the stored form in memory, so what the text loses shows
  // up below.
  HeadlessHost read(zynscript::readXML(zynscript::writeXML(writeProject({}, host.project))));
  std::ostringstream text;
  printTree(text, read.project);
  EXPECT_EQ(text.str(), tree());
  EXPECT_EQ(serialOf(read.project), serialOf(host.project));
  // The serial must also be registered with the project that was read, not merely stand in the
  // wall.
  EXPECT_TRUE(read.project.objects.find(serialOf(host.project)));
}

}  // namespace
