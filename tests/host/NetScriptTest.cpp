// Nets as scripts import them from the files of a layout program, and as projects keep them.
#include <gmock/gmock.h>

#include "StoredProjects.h"
#include "board/PRJQXNet.h"

namespace {

using testing::AllOf;
using testing::HasSubstr;

class NetScripts : public testing::Test {
 protected:
  NetScripts() {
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

  UserDirectory user;
  std::filesystem::path map = user.directory.path / "vcc.csv";
};

}  // namespace

TEST_F(NetScripts, ANetComesWithItsLayersAndGoesAgain) {
  Program program;
  const std::string before = program.tree();
  ASSERT_EQ(program.run(create("net", map)), "");
  const std::string after = program.tree();
  EXPECT_THAT(after, AllOf(HasSubstr("VCC"), HasSubstr("TOP"), HasSubstr("BOTTOM"), HasSubstr("Vias")));
  std::filesystem::remove(map);
  EXPECT_EQ(program.run("<undo/>"), "");
  EXPECT_EQ(program.tree(), before);
  EXPECT_EQ(program.run("<redo/>"), "");
  EXPECT_EQ(program.tree(), after);
}

TEST_F(NetScripts, WhatIsNoPowerMapMakesNothing) {
  Program program;
  ASSERT_EQ(program.run(R"(<create_geometry geometry_type="assembly"/>)"), "");
  const std::string before = program.tree();
  const std::filesystem::path damaged = user.directory.path / "damaged.csv";
  writeTextFile(damaged, "Net VCC\nLayer: 7,TOP,0,1\n");
  EXPECT_THAT(program.run(create("net", damaged)), HasSubstr("damaged.csv"));
  EXPECT_THAT(program.run(create("net", user.directory.path / "gone.csv")), HasSubstr("gone.csv"));
  EXPECT_THAT(program.run(create("cuboid", map)), HasSubstr("is not made from a file"));
  EXPECT_THAT(program.run(R"(<create_geometry geometry_type="net"/>)"), HasSubstr("is made from a file"));
  EXPECT_EQ(program.tree(), before);
}

TEST_F(NetScripts, AStoredProjectHasTheMapsOfItsNets) {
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
    files.insert(net->getFilePath());
    EXPECT_EQ(net->getNet()->getTotalPower(), 3.75f);
    EXPECT_EQ(net->getNet()->getName(), "VCC \xB5");
  }
  EXPECT_EQ(files.size(), 2u);
}
