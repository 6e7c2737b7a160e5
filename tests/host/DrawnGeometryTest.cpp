// What is drawn in the view stands where it was drawn, and faces the way in which the user has pointed.
#include <gmock/gmock.h>

#include "StoredProjects.h"
#include "data/TypeSet.h"
#include "project/operations/GeometryTypes.h"
#include "smartparts/GOHeatSink.h"
#include "smartparts/GOTEC.h"
#include "zyncoreinterface/InterfaceTypes.h"

namespace {

using testing::HasSubstr;

// Writes the command that a drag in the view would give. The position is the same in each call,
// (1, 2, 3), so the low corner along axis k (from 0) is k + 1 and swapped axes show.
// std::to_string keeps six decimals, so sizes finer than 1e-6 would be lost.
std::string drawn(std::string_view type, const std::string& direction, const std::string& source,
                  const Vector3D& size) {
  const auto triplet = [](const std::string& name, const Vector3D& at) {
    return '<' + name + " x='" + std::to_string(at.x) + "' y='" + std::to_string(at.y) + "' z='" +
           std::to_string(at.z) + "'/>";
  };
  return "<drag_create_geometry geometry_type='" + std::string(type) + "' direction='" + direction +
         "'><source_geometry name='" + source + "'/>" + triplet("position", {1, 2, 3}) + triplet("size", size) +
         "</drag_create_geometry>";
}

TEST(DrawnGeometry, FacesItsDirectionAndFillsItsBox) {
  constexpr const char* directions[] = {"positive_x", "positive_y", "positive_z",
                                        "negative_x", "negative_y", "negative_z"};
  Program program;
  // The rename keeps the name Assembly free, because the loop finds what it has drawn by the
  // default name of its type.
  ASSERT_EQ(program.run("<create_geometry geometry_type='rack'/><create_geometry geometry_type='assembly'/>"
                        "<rename_geometry new_name='Turned'><geometry_name name='Assembly'/></rename_geometry>"),
            "");
  // Half a turn about x reverses the y and z axes of the container. A direction taken in local
  // axes instead of global ones would therefore fail the checks.
  program.find("Turned")->rotateAboutAxis('x', 180);
  int count = 0;
  for (const GeometryType& type : geometryTypes()) {
    const TypeRow& row = *findTypeRow(type.typeCode);
    if ((row.traits & facesItsZ) == 0 || type.typeCode == TypeCode::component) continue;  // which is drawn by nobody
    const std::string source = (row.traits & needsItsContainer) != 0 ? "Rack" : "Turned";
    for (int i = 0; i < 6; ++i) {
      SCOPED_TRACE(std::string(type.defaultName) + ' ' + directions[i]);
      Vector3D size{0.2, 0.2, 0.2};
      // The box is thinner along the direction: negative_y is i = 4, so size becomes {0.2, 0.1,
      // 0.2}.
      size[i % 3] = 0.1;
      ASSERT_EQ(program.run(drawn(zyncoreinterface::getGuiGeometryNodeInterfaceTypeName(type.interfaceType),
                                  directions[i], source, size)),
                "");
      EXPECT_EQ(program.reason, "");
      PRJTransfObj& object = *program.find(std::string(type.defaultName).c_str());
      // Axes are counted from 1 here, so negative_y has to give axis 2 and reversed.
      const auto [axis, isReversed] = object.toGlobalAxis(3);
      EXPECT_EQ(axis, i % 3 + 1);
      EXPECT_EQ(isReversed, i >= 3);
      if (type.typeCode == TypeCode::board) {
        ASSERT_EQ(program.run("<modify_geometry property_name='modelingLevel' new_value='conducting'>"
                              "<geometry_name name='PCB'/></modify_geometry>"),
                  "");
      }
      const ZYNDoubleBox box = object.computeGlobalExtentBox();
      // A flat object has no extent along its direction and stands at the far side when it faces
      // backwards. For negative_x its low x is 1 + 0.1 = 1.1, with a size of 0.
      const bool isFlat = box.size()[i % 3] == 0;
      for (int k = 0; k < 3; ++k) {
        const double back = isFlat && k == i % 3 && isReversed ? size[k] : 0;
        EXPECT_NEAR(box.lo[k], k + 1 + back, 1e-6);
        EXPECT_NEAR(box.size()[k], isFlat && k == i % 3 ? 0 : size[k], 1e-6);
      }
      // The next drawing needs the default name again, so this one is taken back. A board has had
      // its modelingLevel changed as well, which makes two steps.
      ASSERT_EQ(program.run(type.typeCode == TypeCode::board ? "<undo/><undo/>" : "<undo/>"), "");
      ++count;
    }
  }
  // Guards against a loop that skips nearly everything: twelve types in six directions make 72.
  EXPECT_GE(count, 12 * 6);
}

TEST(DrawnGeometry, FitsItsFinsAtAnyAngle) {
  Program program;
  ASSERT_EQ(program.run("<create_geometry geometry_type='assembly'/>"), "");
  // At this angle the sides of the drawn box are not parallel to the x and y axes of the assembly.
  program.find("Assembly")->rotateAboutAxis('z', 45);
  ASSERT_EQ(program.run(drawn("heat_sink", "positive_z", "Assembly", {0.2, 0.2, 0.06})), "");
  const auto& sink = dynamic_cast<const GOHeatSink&>(*program.find("Heat Sink"));
  EXPECT_GT(sink.getRecord().baseThickness, 0.005);
  EXPECT_GT(sink.getRecord().fins.finThickness, 0.0005);
}

TEST(DrawnGeometry, KeepsTheCeramicOfACoolerWhereItFits) {
  Program program;
  ASSERT_EQ(program.run("<create_geometry geometry_type='assembly'/>"), "");
  program.find("Assembly")->rotateAboutAxis('x', 45);
  ASSERT_EQ(program.run(drawn("thermoelectric_cooler", "positive_z", "Assembly", {0.04, 0.05, 0.0501})), "");
  // Compared exactly, so even a rounding error from the turned container would fail.
  EXPECT_EQ(dynamic_cast<const GOTEC&>(*program.find("TEC")).getRecord().ceramicThickness, 0.00075);
}

TEST(DrawnGeometry, HasItsHolesAlongTheDirection) {
  Program program;
  ASSERT_EQ(program.run(drawn("block_with_holes", "positive_y", "Root Assembly", {1, 0.01, 1}) +
                        drawn("hole", "positive_y", "Block With Holes", {0.2, 0.01, 0.2})),
            "");
  EXPECT_EQ(program.reason, "");
  EXPECT_THAT(program.tree(), HasSubstr("hole             0.2 x 0.01 x 0.2 m at (1, 2, 3)"));
  // This hole is drawn across the block, whose holes run along y. The command still succeeds, and
  // the reason tells the size that the hole got instead of 0.2 x 0.3 x 0.2.
  EXPECT_EQ(program.run(drawn("hole", "positive_x", "Block With Holes", {0.2, 0.3, 0.2})), "");
  EXPECT_EQ(program.reason, "\"Hole:1\" has another size than drawn: 0.2 x 0.01 x 0.2 m");
}

TEST(DrawnGeometry, TellsItsSizeInTheChosenUnit) {
  Program program;
  ASSERT_EQ(program.run("<modify_units><new_value property_name='lengthUnit' new_value='mm'/></modify_units>" +
                        drawn("cylinder", "positive_z", "Root Assembly", {0.1, 0.1, 0.2})),
            "");
  // The command stays in metres while the answer is in mm: x grows from 0.1 to 0.2, y follows it
  // although its delta is 0, and z keeps its 0.2.
  EXPECT_EQ(program.run("<resize_by_delta_geometry><geometry_name name='Cylinder'/><size_delta x='0.1' y='0' z='0'/>"
                        "<translation x='0' y='0' z='0'/></resize_by_delta_geometry>"),
            "");
  EXPECT_EQ(program.reason, "\"Cylinder\" has become 200 x 200 x 200 mm large");
}

}  // namespace
