// Smart parts as scripts make and change them.
#include <gmock/gmock.h>

#include <sstream>

#include "HeadlessHost.h"
#include "ScriptRunner.h"
#include "commands/CommandManager.h"
#include "support/ScriptRun.h"

namespace {

using testing::HasSubstr;
using testing::Not;

class PartScripts : public testing::Test {
 protected:
  std::string treeAfter(std::string_view elements) {
    const ScriptRun result(commands_, elements);
    EXPECT_EQ(result.last, zynscript::Outcome::done) << result.reason;
    std::ostringstream text;
    printTree(text, host_.project);
    return text.str();
  }

 private:
  HeadlessHost host_;
  zyncmd::CommandManager commands_{host_};
};

}  // namespace

TEST_F(PartScripts, ACylinderIsMadeChangedAndTakenBack) {
  const std::string before = treeAfter(R"(<create_geometry geometry_type="cylinder"/>)");
  EXPECT_THAT(before, HasSubstr("cylinder   1 x 1 x 1 m at (-0.5, -0.5, 0)\n    Cuboid Centre "));
  EXPECT_THAT(before, HasSubstr("\n    Prism 8 "));
  const std::string after = treeAfter(R"(
      <modify_geometry property_name="radius" new_value="0.2"><geometry_name name="Cylinder"/></modify_geometry>
      <modify_geometry property_name="stepCount" new_value="1"><geometry_name name="Cylinder"/></modify_geometry>)");
  EXPECT_THAT(after, HasSubstr("0.4 x 0.4 x 1 m at (-0.2, -0.2, 0)\n"));
  EXPECT_THAT(after, Not(HasSubstr("Prism 5")));
  EXPECT_EQ(treeAfter("<undo/><undo/>"), before);
  EXPECT_EQ(treeAfter("<redo/><redo/>"), after);
}

TEST_F(PartScripts, ASlopingBlockBecomesThick) {
  const std::string before = treeAfter(R"(<create_geometry geometry_type="sloping_block"/>)");
  EXPECT_THAT(before, HasSubstr("    SlopingPlatePrimitive"));
  const std::string after = treeAfter(R"(
      <modify_geometry property_name="modelingLevel" new_value="thick"><geometry_name name="Sloping Block"/>
      </modify_geometry>)");
  EXPECT_THAT(after, HasSubstr("    HighYPrism0"));
  EXPECT_EQ(treeAfter("<undo/>"), before);
}
