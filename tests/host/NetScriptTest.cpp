// Nets as scripts import them from the files of a layout program, and as projects keep them.
#include <gmock/gmock.h>

#include <set>

#include "StoredProjects.h"
#include "board/PRJQXNet.h"
#include "grid/PRJGrid.h"
#include "host/findings/GridLosses.h"
#include "project/operations/ProjectGrid.h"

namespace {

using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

// Runs script elements that import, copy, store and exchange nets, and checks what they leave in
// the printed tree. The constructor writes one small power map into the test's own directory. The
// tests import that map, change its text or delete it, so that what a net still knows afterwards
// has to come from the program or its project.
class NetScripts : public testing::Test {
 protected:
  NetScripts() {
    // Lengths are in inches: a cell of 0.1 becomes 0.00254 m. Layer 0 gives off 1 + 2 = 3 W in its
    // first row, layer 1 gives off 0.25 W in one cell, and the via adds 0.5 W, so the net has 3.75
    // W. The byte B5 is character 181, by which number the scripts below name the net.
    writeTextFile(map,
                  "Net \"VCC \xB5\"\r\nLayerCount = 2\nLayer: 0,TOP,0,0.1\nLayer: 1,BOTTOM,0.1,0.1\nX_offset = 0\n"
                  "Y_offset = 0\nDx = 0.1\nDy = 0.1\nN_x = 2\nN_y = 2\nVia: 0,1,0.1,0.1,0.02,0.5,x,0\n"
                  "Layer = 0\nRow 0: 1,2\nLayer = 1\nRow 1: 0,0.25\n");
  }
  static std::string create(const std::string& type, const std::filesystem::path& file, const char* source = "") {
    const std::string place = *source ? "<source_geometry name=\"" + std::string(source) + "\"/>" : "";
    return "<create_geometry geometry_type=\"" + type + "\" filename=\"" + file.string() + "\">" + place +
           "</create_geometry>";
  }

  // Stands before map, whose path is built from this directory: members are initialised in the
  // order of their declaration.
  UserDirectory user;
  std::filesystem::path map = user.directory.path / "vcc.csv";
};

}  // namespace

TEST_F(NetScripts, ANetComesWithItsLayersAndGoesAgain) {
  Program program;
  const std::string before = program.tree();
  ASSERT_EQ(program.run(create("net", map)), "");
  const std::string after = program.tree();
  EXPECT_THAT(after, HasSubstr("0.00508 x 0.00508 x 0.00508 m at (0, 0, 0)  3.75 W  grid lines at the outlines"));
  // A layer's body spans the cells that have power, not the whole net. Here that is both cells of
  // the first row; for BOTTOM below it is the single cell at 0.00254, 0.00254.
  EXPECT_THAT(after, ContainsRegex("TOP +net_layer +0.00508 x 0.00254 x 0.00254 m at .0, 0, 0.00254.  3 W\n"));
  EXPECT_THAT(after,
              ContainsRegex("BOTTOM +net_layer +0.00254 x 0.00254 x 0.00254 m at .0.00254, 0.00254, 0.  0.25 W\n"));
  EXPECT_THAT(after, ContainsRegex("Vias +net_vias .*  0.5 W\n"));
  // With the file gone, the redo has to bring the net back from what the program kept of it.
  std::filesystem::remove(map);
  EXPECT_EQ(program.run("<undo/>"), "");
  EXPECT_EQ(program.tree(), before);
  EXPECT_EQ(program.run("<redo/>"), "");
  EXPECT_EQ(program.tree(), after);
}

TEST_F(NetScripts, ALayerThinnerThanItsCellsIsTold) {
  Program program;
  const auto losses = [&] { return findGridLosses(program.project(), *calculateGrid(program.project())); };
  ASSERT_EQ(program.run(create("net", map)), "");
  EXPECT_THAT(losses(), testing::IsEmpty());
  // Cells are now at least 6 mm high, more than the 2.54 mm of a layer, so the grid cannot keep
  // that thickness.
  ASSERT_EQ(program.run("<modify_solver_control property_name='minimumSize' group_name='z' new_value='6' unit='mm'/>"),
            "");
  EXPECT_THAT(losses(), testing::ElementsAre(testing::EndsWith(" in place of 0.00254 m")));
}

TEST_F(NetScripts, ANetWithoutASizeIsTold) {
  Program program;
  std::string text = readTextFile(map);
  // The decimal comma makes the width read as 0. The import still succeeds with an empty result,
  // and the complaint comes in reason.
  writeTextFile(map, text.replace(text.find("Dx = 0.1"), 8, "Dx = 0,1"));
  ASSERT_EQ(program.run(create("net", map)), "");
  EXPECT_THAT(program.reason, HasSubstr("has no body: by its file it is 0 x 0.00508 x 0.00508 m"));
}

TEST_F(NetScripts, WhatIsNoPowerMapMakesNothing) {
  Program program;
  ASSERT_EQ(program.run(R"(<create_geometry geometry_type="assembly"/>)"), "");
  const std::string before = program.tree();
  const std::filesystem::path damaged = user.directory.path / "damaged.csv";
  writeTextFile(damaged, "Net VCC\nLayer: 7,TOP,0,1\n");
  EXPECT_THAT(program.run(create("net", damaged)), HasSubstr("damaged.csv"));
  EXPECT_THAT(program.run(create("net", user.directory.path / "gone.csv")), HasSubstr("gone.csv"));
  // File and type have to fit in both directions: a cuboid refuses a file, and a net refuses to be
  // made without one.
  EXPECT_THAT(program.run(create("cuboid", map)), HasSubstr("is not made from a file"));
  EXPECT_THAT(program.run(R"(<create_geometry geometry_type="net"/>)"), HasSubstr("is made from a file"));
  EXPECT_EQ(program.tree(), before);
}

TEST_F(NetScripts, AStoredProjectHasTheMapsOfItsNets) {
  // On the heap, so that this program can end before the second one loads the project.
  auto first = std::make_unique<Program>();
  ASSERT_EQ(first->run(create("net", map) + R"(
      <copy_geometry><geometry_name name="VCC &#181;"/></copy_geometry><paste_geometry/>
      <project_save_as project_name="Nets"/>)"),
            "");
  const std::string before = first->tree();
  first.reset();
  std::filesystem::remove(map);
  Program second;
  ASSERT_EQ(second.run(R"(<project_load project_name="Nets"/>)"), "");
  EXPECT_EQ(second.tree(), before);
  std::vector<PRJTransfObj*> objects;
  second.project().geometricModel.getRootAssembly()->appendDescendants(objects);
  std::set<std::string> files;
  for (PRJTransfObj* const object : objects) {
    auto* const net = dynamic_cast<PRJQXNet*>(object);
    if (!net) continue;
    // The pasted net has a map file of its own, so two nets give two paths; a shared file would
    // leave one in the set.
    files.insert(net->getFilePath());
    // An exact comparison works, as 1, 2, 0.25, 0.5 and their sums are held in binary without
    // rounding.
    EXPECT_EQ(net->getNet()->getTotalPower(), 3.75f);
    EXPECT_EQ(net->getNet()->getName(), "VCC \xB5");
  }
  EXPECT_EQ(files.size(), 2u);
}

// Their maps, and not the names that their files have in one program or another.
TEST_F(NetScripts, EachNetKeepsItsOwnMap) {
  const std::filesystem::path other = user.directory.path / "other" / "vcc.csv",
                              part = user.directory.path / "part.xml";
  std::string text = readTextFile(map);
  // Both replacements are as long as what they replace. The new map has 5 + 2 + 0.25 + 0.5 = 7.75
  // W, so together with the first one the model shows 11.5 W.
  text.replace(text.find("VCC"), 3, "GND").replace(text.find("0: 1,2"), 6, "0: 5,2");
  writeTextFile(other, text);
  const std::string names = " filename=\"" + part.string() + '"', type = "_type=\"V2021.1 PDML\"";
  Program first, second;
  ASSERT_EQ(first.run(create("net", other) + "<assembly_export export" + type + names +
                      "><geometry_name name=\"GND &#181;\"/></assembly_export>"),
            "");
  ASSERT_EQ(second.run(create("net", map) + "<assembly_import import" + type + names +
                       "><geometry_name name=\"Root Assembly\"/></assembly_import>"),
            "");
  const std::string before = second.tree();
  EXPECT_THAT(before, HasSubstr("Total power  11.5 W"));
  // The folder of a program can be removed under it, as by who tidies up.
  std::filesystem::remove_all(std::filesystem::path(second.project().projectDirectory).parent_path());
  ASSERT_EQ(second.run(R"(<project_save_as project_name="Nets"/><project_load project_name="Nets"/>)"), "");
  EXPECT_EQ(second.tree(), before);
  const std::filesystem::path file = user.directory.path / "projects" / "Nets" / "project.xml";
  std::string stored = readTextFile(file);
  EXPECT_THAT(stored, Not(HasSubstr("fileName=")));
  // Earlier releases wrote such names, and opened the wrong file by them.
  for (std::size_t at = 0; (at = stored.find("<part", at)) != stored.npos; ++at) {
    // Goes in right behind the element's name, five characters on. Both nets then claim the same
    // file name, and a load that went by it would give them one map.
    stored.insert(at + 5, " fileName=\"vcc.csv\"");
  }
  writeTextFile(file, stored);
  ASSERT_EQ(second.run(R"(<project_load project_name="Nets"/><copy_geometry><geometry_name name="GND &#181;"/>
                          </copy_geometry><paste_geometry/><project_save/><project_load project_name="Nets"/>)"),
            "");
  // This is 3.75 + 7.75 + 7.75. One map for all three nets would give 11.25 or 23.25.
  EXPECT_THAT(second.tree(), HasSubstr("Total power  19.25 W"));
}
