// Libraries outlast programs and projects, and give back what was put into them.
#include <gtest/gtest.h>

#include "StoredProjects.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJSurfaceP.h"
#include "attributes/PRJTransientP.h"
#include "zynscript/NodePath.h"

namespace {

// Builds the nested elements that name a place in the libraries. The path is empty for the top
// library or starts with a slash: "/Boards" becomes "User/Boards", which gives an element for User
// with one for Boards inside. Each slash separates, so an entry whose own name holds one cannot be
// named this way.
std::string inLibrary(const std::string& path, const char* element = "library_name") {
  std::string open, close, step;
  std::istringstream steps("User" + path);
  for (; std::getline(steps, step, '/');) {
    open += "<library name=\"" + step + "\">";
    close += "</library>";
  }
  return '<' + std::string(element) + '>' + open + close + "</" + element + '>';
}

// The tree with the names of libraries and entries.
std::string treeOf(Program& program) {
  std::string text;
  // A lambda cannot call itself by name, so it is handed itself as the first argument.
  const auto add = [&text](const auto& self, const zynguinodes::GuiNode& node) -> void {
    text += node.getNodeName();
    const auto children = node.getChildren();
    if (children.empty()) return;
    text += '(';
    for (const auto* const child : children) self(self, *child), text += ' ';
    // A space follows each child, and the last one becomes the closing bracket: "User(Block "
    // turns into "User(Block)". Nodes without children have returned before, so there always is a
    // space to replace.
    text.back() = ')';
  };
  for (const auto* const top : program.host.getGuiLibraryInterfaceManager().getRootLibrary()) add(add, *top);
  return text;
}

// Each test has a user directory of its own, and the programs started within one test share it.
// What one program leaves in the libraries is therefore there for the next, while projects begin
// anew with each program.
class Libraries : public testing::Test {
 protected:
  UserDirectory user;
  // Initialised from user, so it has to be declared after it.
  const std::filesystem::path file = user.directory.path / "libraries" / "libraries.xml";
  const std::string createBoards =
      R"(<create_library library_name="Boards" directory="">)" + inLibrary("", "library_parent") + "</create_library>";
  const std::string saveBlock =
      "<save_to_library>" + inLibrary("/Boards") + R"(<geometry_name name="Block"/></save_to_library>)";
  const std::string loadBlock = "<load_from_library>" + inLibrary("/Boards/Block") + "</load_from_library>";
};

// The second round starts a new program on the same user directory. It can create "Boards" again
// only because the first round deleted it, as a name that is taken is refused.
TEST_F(Libraries, TakeTheScriptOfTheirDescriptionAsOftenAsItIsRun) {
  for (int i = 0; i < 2; ++i) {
    Program program;
    EXPECT_EQ(program.run(createBoards), "");
    EXPECT_EQ(program.run(R"(<create_geometry geometry_type="cuboid"/>)" + saveBlock), "");
    EXPECT_EQ(treeOf(program), "User(Boards(Block))");
    EXPECT_EQ(program.run("<delete_library>" + inLibrary("/Boards") + "</delete_library>"), "");
    EXPECT_EQ(treeOf(program), "User");
  }
}

// An assembly is saved with a part inside that has a changed size, a material and a name that
// looks like a path. A second program has to get the same tree back, and undo and redo have to
// treat the part and its material as one step.
TEST_F(Libraries, GiveAssembliesBackWithAllThatHungOnThem) {
  // Outlives the first program, so that the second one can be compared with it.
  std::string tree;
  {
    Program first;
    // The assembly and the cuboid in it are both called "Block" at first, so the inner one is
    // renamed by its full path from the root.
    ASSERT_EQ(first.run(createBoards + R"(
      <create_geometry geometry_type="assembly"/><rename_geometry new_name="Block"><geometry_name name="Assembly"/>
      </rename_geometry>
      <create_geometry geometry_type="cuboid"><source_geometry name="Block"/></create_geometry>
      <rename_geometry new_name="../x"><geometry_name><node name="Root Assembly"><node name="Block"><node name="Block"/>
      </node></node></geometry_name></rename_geometry>
      <modify_geometry property_name="sizeX" new_value="3" unit="mm"><geometry_name name="../x"/></modify_geometry>)"),
              "");
    Project& project = first.project();
    project.attributes.getTypicalMaterial(ProjectAttributes::Typical::copper);
    // The material belongs to the part inside, not to the assembly that is saved, so it comes
    // along only if the content is searched too.
    first.find("../x")->attachAttribute(*project.attributeLibrary.all<PRJMaterialP>().front());
    ASSERT_EQ(first.run(saveBlock), "");
    ASSERT_EQ(
        first.run("<save_to_library>" + inLibrary("/Boards") + R"(<geometry_name name="../x"/></save_to_library>)"),
        "");
    tree = first.tree();
  }
  Program second;
  EXPECT_EQ(treeOf(second), "User(Boards(Block ../x))");
  const auto countMaterials = [&] { return second.project().attributeLibrary.all<PRJMaterialP>().size(); };
  const std::size_t before = countMaterials();
  ASSERT_EQ(second.run(loadBlock), "");
  EXPECT_EQ(second.tree(), tree);
  EXPECT_TRUE(second.find("../x")->getAttribute(AttributeType::material));
  const ZYNSerial serial = second.find("../x")->getSerial();
  // The library brings one material with it, the one attached to the part.
  EXPECT_EQ(countMaterials(), before + 1);
  ASSERT_TRUE(second.commands.undo());
  EXPECT_EQ(second.tree(), "Root Assembly\n");
  EXPECT_EQ(countMaterials(), before);
  ASSERT_TRUE(second.commands.redo());
  // Redo brings back the same object with its serial, not a newly made one, so later steps that
  // refer to it still find it.
  EXPECT_EQ(second.find("../x")->getSerial(), serial);
  // The slash in the name splits it into ".." and "x". No entry is found there, and the command
  // has to report that.
  EXPECT_EQ(second.run("<load_from_library>" + inLibrary("/Boards/../x") + "</load_from_library>").empty(), false);
}

// Loading an attribute the project already has is refused by itself, but with a geometry named it
// attaches the one that is there. In no case may a second copy of the material or its finish
// appear.
TEST_F(Libraries, GiveAnAttributeOnce) {
  {
    Program first;
    Project& project = first.project();
    project.attributes.getTypicalMaterial(ProjectAttributes::Typical::copper);
    const std::string name = project.attributeLibrary.all<PRJMaterialP>().front()->getName();
    ASSERT_EQ(first.run("<save_to_library>" + inLibrary("") + "<attribute_name type=\"material\" name=\"" + name +
                        "\"/></save_to_library>"),
              "");
  }
  Program second;
  // Cuts the name out of the tree: "User(" has five characters and the closing bracket is the
  // sixth to go. "User(Copper)" has twelve, so six are kept from place 5 on.
  const std::string name = treeOf(second).substr(5, treeOf(second).size() - 6);
  // Left open at the end, so that a geometry can be named before the closing tag.
  const std::string load = "<load_from_library>" + inLibrary('/' + name);
  ASSERT_EQ(second.run(R"(<create_geometry geometry_type="cuboid"/>)" + load + "</load_from_library>"), "");
  const auto& library = second.project().attributeLibrary;
  // The finishes are counted after the material was loaded, so this includes any that came with
  // it. Later loads must not raise the number.
  const std::size_t finishes = library.all<PRJSurfaceP>().size();
  EXPECT_EQ(library.all<PRJMaterialP>().size(), 1u);
  EXPECT_EQ(second.run(load + "</load_from_library>"), "the project has it already");
  EXPECT_EQ(second.run(load + R"(<geometry_name name="Block"/></load_from_library>)"), "");
  EXPECT_EQ(second.find("Block")->getAttribute(AttributeType::material), library.all<PRJMaterialP>().front());
  EXPECT_EQ(library.all<PRJMaterialP>().size(), 1u);
  EXPECT_EQ(library.all<PRJSurfaceP>().size(), finishes);
  while (second.commands.undo()) continue;
  // With every step undone, the finish has to leave together with the material that brought it.
  EXPECT_TRUE(library.all<PRJMaterialP>().empty());
  EXPECT_TRUE(library.all<PRJSurfaceP>().empty());
  while (second.commands.redo()) continue;
  EXPECT_TRUE(second.find("Block")->getAttribute(AttributeType::material));

  while (second.commands.undo()) continue;
  // Nothing uses the loaded material here, so the flush takes it away again, and its finish too.
  ASSERT_EQ(second.run(load + "</load_from_library><flush_attribute/>"), "");
  // Undo takes back the flush alone, since the load is a step of its own before it. Going round
  // twice shows that the links are restored just as they were and do not pile up.
  for (int i = 0; i < 2; ++i) {  // with the finish that came along
    EXPECT_TRUE(library.all<PRJMaterialP>().empty() && library.all<PRJSurfaceP>().empty());
    ASSERT_TRUE(second.commands.undo());
    EXPECT_EQ(library.all<PRJMaterialP>().front()->attachments().getOwn().size(), 1u);
    EXPECT_EQ(library.all<PRJSurfaceP>().size(), finishes);
    ASSERT_TRUE(second.commands.redo());
  }
}

TEST_F(Libraries, TakeAllAttributesOfACommandAtOnce) {
  Program program;
  // The second attribute asks for a name that is taken and becomes "Thermal:1".
  ASSERT_EQ(program.run("<create_attribute attribute_type='thermal'/><create_attribute attribute_type='thermal'/>"),
            "");
  const std::string save = "<save_to_library>" + inLibrary("");
  ASSERT_EQ(program.run(save + "<attribute_name name='Thermal'/><attribute_name name='Thermal:1'/></save_to_library>"),
            "");
  EXPECT_EQ(treeOf(program), "User(Thermal Thermal:1)");
}

// Two programs have a "Pulse" each, with different values. The loaded one must neither replace the
// other nor be taken for it, and it must be recognised later although it had to change its name.
TEST_F(Libraries, MistakeNoAttributeForAnotherOneOfItsName) {
  const auto addPulse = [](Program& program, float multiplier) {
    Project& project = program.project();
    TypedAttributeRecord record = findAttributeClass(AttributeType::transient)->makeRecord("Pulse", nullptr);
    project.attributes.createAttribute(record);
    project.attributeLibrary.findByName<PRJTransientP>("Pulse")->addTimePoint(1, multiplier);
  };
  Program first, second;
  addPulse(first, 2), addPulse(second, 3);
  ASSERT_EQ(first.run("<save_to_library>" + inLibrary("") + "<attribute_name name='Pulse'/></save_to_library>"), "");
  const std::string load = "<load_from_library>" + inLibrary("/Pulse") + "</load_from_library>";
  EXPECT_EQ(second.run(load), "");
  // The command succeeds, so run gives no error; the new name is told in reason instead.
  EXPECT_EQ(second.reason, "names that are taken have changed: \"Pulse\" to \"Pulse:1\"");
  // The project has this pulse already, under the name "Pulse:1". It is found by its content, so
  // loading it again is refused.
  EXPECT_NE(second.run(load), "");
  const auto pulses = second.project().attributeLibrary.all<PRJTransientP>();
  ASSERT_EQ(pulses.size(), 2u);
  // The project's own pulse comes first and keeps its multiplier of 3; the loaded one follows with
  // 2.
  EXPECT_EQ(pulses[0]->getPointValues(0).y, 3);
  EXPECT_EQ(pulses[1]->getPointValues(0).y, 2);

  Program third;  // where attributes of another type have these names
  // Names are taken across types: the two thermal attributes hold "Pulse" and "Pulse:1", so the
  // transient one becomes "Pulse:2".
  ASSERT_EQ(third.run("<create_attribute attribute_type='thermal' id='a'/><create_attribute attribute_type='thermal'/>"
                      "<rename_attribute new_name='Pulse'><attribute_name name='a'/></rename_attribute>"
                      "<rename_attribute new_name='Pulse:1'><attribute_name name='Thermal:1'/></rename_attribute>" +
                      load),
            "");
  EXPECT_NE(third.run(load), "");
  EXPECT_TRUE(third.project().attributeLibrary.findByName<PRJTransientP>("Pulse:2"));
}

TEST_F(Libraries, AreArrangedAsATree) {
  Program program;
  // Saving the same block twice gives two entries of one name; only libraries are refused for a
  // name that is taken.
  ASSERT_EQ(program.run(R"(<create_geometry geometry_type="cuboid"/>)" + createBoards + saveBlock + saveBlock), "");
  ASSERT_EQ(program.run("<create_library library_name=\"Old\" directory=\"\">" + inLibrary("", "library_parent") +
                        "</create_library>"),
            "");
  EXPECT_NE(program.run(createBoards), "");  // there is one
  // A name that looks like a path is refused for a library, though geometries may have one.
  EXPECT_NE(program.run("<create_library library_name=\"../x\" directory=\"\">" + inLibrary("", "library_parent") +
                        "</create_library>"),
            "");
  EXPECT_EQ(program.run("<copy_library>" + inLibrary("/Boards") + "</copy_library><paste_library>" + inLibrary("/Old") +
                        "</paste_library>"),
            "");
  EXPECT_EQ(treeOf(program), "User(Boards(Block Block) Old(Boards(Block Block)))");
  // Cutting only marks the entry. The tree stays as it is until the paste.
  EXPECT_EQ(program.run("<cut_library>" + inLibrary("/Boards/Block") + "</cut_library>"), "");
  EXPECT_EQ(treeOf(program), "User(Boards(Block Block) Old(Boards(Block Block)))");
  // Two entries answer to "/Boards/Block", but only one of them moves.
  EXPECT_EQ(program.run("<paste_library>" + inLibrary("/Old") + "</paste_library>"), "");
  EXPECT_EQ(treeOf(program), "User(Boards(Block) Old(Boards(Block Block) Block))");
  EXPECT_EQ(program.run("<move_library_node>" + inLibrary("/Old") + inLibrary("/Boards", "new_parent") +
                        "</move_library_node>"),
            "");
  EXPECT_EQ(treeOf(program), "User(Boards(Block Old(Boards(Block Block) Block)))");
  // "Old" is inside "Boards" by now, so the move would put a library into its own content.
  EXPECT_NE(program.run("<move_library_node>" + inLibrary("/Boards") + inLibrary("/Boards/Old", "new_parent") +
                        "</move_library_node>"),
            "");
  EXPECT_EQ(program.run("<modify_library property_name=\"name\" new_value=\"New\">" + inLibrary("/Boards/Old") +
                        "</modify_library><undo/><redo/>"),
            "");
  EXPECT_EQ(treeOf(program), "User(Boards(Block New(Boards(Block Block) Block)))");
  // A new program reads the libraries from the disk, so this shows that all the steps above, undo
  // and redo included, were written there.
  EXPECT_EQ(treeOf(*std::make_unique<Program>()), treeOf(program));
}

// The block is saved into "Boards" after the cut. The paste has to move the library as it is by
// then, not as it was when it was cut.
TEST_F(Libraries, KeepWhatIsSavedIntoThemBetweenCutAndPaste) {
  Program program;
  ASSERT_EQ(program.run(R"(<create_geometry geometry_type="cuboid"/>)" + createBoards +
                        "<create_library library_name=\"Old\" directory=\"\">" + inLibrary("", "library_parent") +
                        "</create_library>"),
            "");
  ASSERT_EQ(program.run("<cut_library>" + inLibrary("/Boards") + "</cut_library>" + saveBlock + "<paste_library>" +
                        inLibrary("/Old") + "</paste_library>"),
            "");
  EXPECT_EQ(treeOf(program), "User(Old(Boards(Block)))");
}

// The library is named twice in one command. If the second mention noted "New" as the former name,
// undo would leave it at that instead of going back to "Boards".
TEST_F(Libraries, HaveTheirFormerNameBackAlsoWhenNamedTwice) {
  Program program;
  ASSERT_EQ(program.run(createBoards + "<modify_library property_name=\"name\" new_value=\"New\">" +
                        inLibrary("/Boards") + inLibrary("/Boards") + "</modify_library>"),
            "");
  ASSERT_TRUE(program.commands.undo());
  EXPECT_EQ(treeOf(program), "User(Boards)");
}

// The renamed library is deleted at the end, yet undo has to get past all these steps to the
// cuboid created before them. A library step that stopped the undoing would leave the cuboid in
// the tree.
TEST_F(Libraries, DoNotKeepStepsBeforeThemFromBeingUndone) {
  Program program;
  ASSERT_EQ(program.run("<create_geometry geometry_type='cuboid'/>" + createBoards +
                        "<modify_library property_name=\"name\" new_value=\"New\">" + inLibrary("/Boards") +
                        "</modify_library><delete_library>" + inLibrary("/New") + "</delete_library>"),
            "");
  while (program.commands.undo()) continue;
  EXPECT_EQ(program.tree(), "Root Assembly\n");
}

// One command may give several libraries the same name, side by side. The top one is named too,
// but stays "User" without making the command fail.
TEST_F(Libraries, GetOneNameTogetherButForTheTopOne) {
  Program program;
  ASSERT_EQ(
      program.run("<create_library library_name=\"Old\" directory=\"\">" + inLibrary("", "library_parent") +
                  "</create_library>" + createBoards + "<modify_library property_name=\"name\" new_value=\"New\">" +
                  inLibrary("") + inLibrary("/Old") + inLibrary("/Boards") + "</modify_library>"),
      "");
  EXPECT_EQ(treeOf(program), "User(New New)");
}

TEST_F(Libraries, LeaveNoStepWhereNothingChanges) {
  Program program;
  const std::string rename = "<modify_library property_name=\"name\" new_value=\"Boards\">" + inLibrary("/Boards");
  // Attaches the fluid to the system as well, which is what makes a later undo visible in the
  // tree.
  const std::string load = "<load_from_library>" + inLibrary("/Fluid") + R"(<geometry_name name="System"/>)";
  ASSERT_EQ(program.run(createBoards + "<create_attribute attribute_type='fluid'/><save_to_library>" + inLibrary("") +
                        "<attribute_name name='Fluid'/></save_to_library>" + load + "</load_from_library>"),
            "");
  const std::string tree = program.tree();
  // The library has this name already, and the system has this fluid, so neither command changes
  // anything.
  ASSERT_EQ(program.run(rename + "</modify_library>" + load + "</load_from_library>"), "");
  // A single undo has to reach the first load. If either idle command had left a step, the tree
  // would be the same after it.
  ASSERT_TRUE(program.commands.undo());
  EXPECT_NE(program.tree(), tree);
}

TEST_F(Libraries, ArePassedOnAsFiles) {
  const std::string path = (user.directory.path / "boards.xml").string();
  const std::string import =
      "<import_library filename=\"" + path + "\" import_type=\"\">" + inLibrary("") + "</import_library>";
  Program program;
  ASSERT_EQ(program.run(R"(<create_geometry geometry_type="cuboid"/>)" + createBoards + saveBlock + saveBlock), "");
  const std::string tree = treeOf(program);
  ASSERT_EQ(program.run("<export_library filename=\"" + path + "\">" + inLibrary("/Boards") + "</export_library>"), "");
  ASSERT_EQ(program.run("<delete_library>" + inLibrary("/Boards") + "</delete_library>"), "");
  // The libraries have no "Boards" at this point, so the tree that comes back can only stem from
  // the exported file.
  ASSERT_EQ(program.run(import), "");
  EXPECT_EQ(treeOf(program), tree);

  const std::string whole = readTextFile(path), stored = readTextFile(file);
  // Each pair damages the exported file in one way: an unknown kind of entry, an unknown type of
  // geometry, a wrong element and a name that is not allowed. The texts must occur in the file, as
  // replace throws when find gives npos.
  for (const auto& [text, by] : {std::pair("kind=\"geometry\"", "kind=\"other\""), std::pair("cuboid", "cube"),
                                 std::pair("<library ", "<script "), std::pair("name=\"Boards\"", "name=\"../B\"")}) {
    // Starts from the whole file each time, so that one damage does not hide the next.
    std::string damaged = whole;
    damaged.replace(damaged.find(text), std::string_view(text).size(), by);
    writeTextFile(path, damaged);
    EXPECT_NE(program.run(import), "") << by;
  }
  // The four failed imports must leave the user's libraries untouched to the last character,
  // without a part that was read before the error.
  EXPECT_EQ(readTextFile(file), stored);

  // What cannot be read is not replaced either.
  writeTextFile(file, "<libraries");
  Program other;
  EXPECT_NE(other.run(createBoards), "");
  // Writing here would destroy whatever could still be saved from the damaged file.
  EXPECT_EQ(readTextFile(file), "<libraries");
}

// Both programs run at once on the same libraries. Saving must add to what is on the disk then,
// not write back what the program has read earlier.
TEST_F(Libraries, KeepWhatOtherProgramsPutIntoThem) {
  Program first, second;
  ASSERT_EQ(first.run(R"(<create_geometry geometry_type="cuboid"/>)" + createBoards), "");
  // "Boards" was created by the other program after this one had started, and is found all the
  // same.
  ASSERT_EQ(second.run(R"(<create_geometry geometry_type="cuboid"/>)" + saveBlock), "");
  // Writing back an older state would lose the block of the second program here.
  ASSERT_EQ(first.run(saveBlock), "");
  EXPECT_EQ(treeOf(first), "User(Boards(Block Block))");
  EXPECT_EQ(second.run("<refresh_library>" + inLibrary("") + "</refresh_library>"), "");
  EXPECT_EQ(treeOf(second), treeOf(first));
}

}  // namespace
