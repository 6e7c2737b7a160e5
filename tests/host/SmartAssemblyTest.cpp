// Smart assemblies in scripts: copies with attributes of their own, and every step back.
#include <gmock/gmock.h>

#include "GridText.h"
#include "ProjectText.h"
#include "StoredProjects.h"
#include "datasets/LocationDataSet.h"
#include "smartparts/electronics/SmartAssembly.h"

namespace {

using testing::ElementsAre;

std::string storedText(HeadlessHost& host) { return zynscript::writeXML(writeProject({}, host.project)); }

const std::string blockOfCopy =
    R"(<geometry_name><node name="Root Assembly"><node name="Smart Assembly:1"><node name="Block"/></node></node>
       </geometry_name>)";

// A heated block in a smart assembly, and a copy of both.
struct SmartAssemblies : UserDirectory, testing::Test {
  SmartAssemblies() {
    run(R"(<create_geometry geometry_type="smart_assembly"/>
           <create_geometry geometry_type="cuboid"><source_geometry name="Smart Assembly"/></create_geometry>
           <create_attribute attribute_type="thermal" id="heat"/>
           <modify_attribute property_name="totalPower" new_value="5"><attribute_name name="heat"/></modify_attribute>
           <modify_geometry_attachment><geometry_name name="Block"/><attribute_name name="heat"/>
           </modify_geometry_attachment>
           <copy_geometry><geometry_name name="Smart Assembly"/></copy_geometry>
           <paste_geometry><geometry_name name="Root Assembly"/></paste_geometry>)");
  }
  void run(const std::string& elements) { EXPECT_EQ(program.run(elements), "") << elements; }
  std::string text() { return storedText(program.host.open()); }
  // Of what stands under the root.
  std::vector<double> powers() {
    std::vector<double> powers;
    for (const auto& object : program.project().geometricModel.getRootAssembly()->userChildren()) {
      object->getTotalPower(powers.emplace_back(0));
    }
    return powers;
  }

  Program program;
};

TEST_F(SmartAssemblies, AndTheirCopiesAreChangedApart) {
  run(R"(<modify_attribute property_name="totalPower" new_value="7"><attribute_name name="Thermal"/></modify_attribute>)");
  EXPECT_THAT(powers(), ElementsAre(7, 5));
  for (auto* const node : program.host.getGuiGeometryNodeInterfaceManager().findByName("Block")) {
    const auto sheet = node->asGeometry()->getGeometryDataSet(false);
    bool isAttached;
    EXPECT_EQ(dynamic_cast<zyndata::LocationDataSet&>(*sheet).getAttachmentDataSet().thermal.getChosenName(isAttached),
              "Thermal");
  }
}

TEST_F(SmartAssemblies, ComeBackFromEveryStep) {
  const std::string copy = R"(<geometry_name name="Smart Assembly:1"/>)";
  const struct {
    std::string steps;
    int count;
    std::vector<double> powers;
  } cases[] = {
      {"<delete_geometry>" + blockOfCopy + "</delete_geometry>", 1, {5, 0}},
      {"<delete_geometry>" + copy + "</delete_geometry>", 1, {5}},
      {"<decompose_geometry>" + copy + "</decompose_geometry>", 1, {5, 5}},
      // What leaves an assembly keeps its heat, also when that goes.
      {"<promote_geometry>" + blockOfCopy + "</promote_geometry><delete_geometry>" + copy + "</delete_geometry>",
       2,
       {5, 5}},
      {R"(<modify_geometry property_name="thermalAttachment" new_value="noAttachment">)" + blockOfCopy +
           "</modify_geometry>",
       1,
       {5, 0}},
  };
  const std::string before = text();
  for (const auto& [steps, count, expected] : cases) {
    run(steps);
    const std::string after = text();
    EXPECT_EQ(powers(), expected) << steps;
    for (int turn = 0; turn < 2; ++turn) {
      for (int i = 0; i < count; ++i) EXPECT_TRUE(program.commands.undo());
      EXPECT_EQ(text(), before) << steps;
      for (int i = 0; i < count; ++i) EXPECT_TRUE(program.commands.redo());
      EXPECT_EQ(text(), after) << steps;
    }
    for (int i = 0; i < count; ++i) EXPECT_TRUE(program.commands.undo());
  }
}

TEST_F(SmartAssemblies, AreStoredWithTheirAttributes) {
  SmartAssemblyRecord record;
  record.representedType = TypeCode::fan;
  dynamic_cast<SmartAssembly&>(*program.find("Smart Assembly:1")).setFromRecord(record);
  const std::string written = text();
  HeadlessHost again(zynscript::readXML(written));
  EXPECT_EQ(storedText(again), written);
  const auto& copy =
      dynamic_cast<const SmartAssembly&>(*again.project.geometricModel.getRootAssembly()->userChildren()[1]);
  EXPECT_EQ(copy.getRepresentedType(), TypeCode::fan);
  ASSERT_EQ(copy.getAttributes().size(), 1u);
  EXPECT_EQ(copy.userChildren().front()->getAttribute(AttributeType::thermal), copy.getAttributes().front());
}

TEST_F(SmartAssemblies, CanBeReadAgainOnceTheyAreTakenApart) {
  run(R"(<create_geometry geometry_type="component"><source_geometry name="Smart Assembly:1"/></create_geometry>
         <decompose_geometry><geometry_name name="Smart Assembly:1"/></decompose_geometry>)");
  const std::string written = text();
  HeadlessHost again(zynscript::readXML(written));
  EXPECT_EQ(storedText(again), written);
}

TEST(SmartAssemblyGrid, HasTheLinesOfTheContent) {
  const auto gridIn = [](const std::string& type, const std::string& name) {
    HeadlessHost host;
    zyncmd::CommandManager commands(host);
    const ScriptRun result(commands, "<create_geometry geometry_type='" + type +
                                         "'/><create_geometry geometry_type='cuboid'><source_geometry name='" + name +
                                         "'/></create_geometry><localize_grid_geometry><geometry_name name='" + name +
                                         "'/></localize_grid_geometry>");
    EXPECT_EQ(result.reason, "");
    std::ostringstream text;
    printGridOf(text, host.project);
    return text.str();
  };
  const std::string grid = gridIn("smart_assembly", "Smart Assembly");
  EXPECT_THAT(grid, testing::HasSubstr("x 0 0.1 1"));
}

}  // namespace
