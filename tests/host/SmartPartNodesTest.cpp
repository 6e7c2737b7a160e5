// Smart parts in the geometry tree: users see what they put in, and the primitives come and go without nodes.
#include <gtest/gtest.h>

#include <sstream>

#include "attributes/PRJThermalP.h"
#include "attributes/PRJTransientP.h"
#include "host/HostGeometryManager.h"
#include "host/HostResolver.h"
#include "host/print/ScriptRunner.h"
#include "host/print/TreeText.h"
#include "support/SlabStack.h"

namespace {

// Follows one SlabStack, with a cuboid put in by the user and 8 W attached, through the printed
// tree, the nodes, deleting and bringing back, and a record that cannot be built. The slabs that
// the stack makes itself show in the tree but have no nodes.
std::string treeOf(Project& project) {
  std::ostringstream text;
  printTree(text, project);
  return text.str();
}

TEST(SmartPartNodes, ArePrintedWithTheirPrimitivesAndComeBackWhole) {
  Project project{Project::Roots::standard};
  SlabStack& stack = *project.geometricModel.getRootAssembly()->addChild(std::make_unique<SlabStack>());
  stack.setName("Stack");
  stack.addChild(std::make_unique<PRJSolidCuboid>())->setName("Inside");
  ThermalAttributeRecord record;
  initThermalRecord(record, "Power");
  record.totalPower = 8;
  PRJProperty& power = *project.attributeLibrary.add(std::make_unique<PRJThermalP>(record));
  stack.attachAttribute(power);

  HostResolver resolver(project);
  HostNodes nodes(project, resolver);
  HostGeometryManager geometry(project, nodes);
  const std::string before = treeOf(project);
  // The slabs share the 8 W by their thickness: 0.25 of it gives 2 W, 0.75 gives 6 W.
  EXPECT_EQ(before,
            "Root Assembly\n"
            "  Stack                           1 x 1 x 1 m at (0, 0, 0)  8 W\n"
            "    Slab               cuboid     0.25 x 1 x 1 m at (0, 0, 0)  2 W\n"
            "    Slab               cuboid     0.75 x 1 x 1 m at (0.25, 0, 0)  6 W\n"
            "    Inside             cuboid     1 x 1 x 1 m at (0, 0, 0)\n");
  // Only "Inside" counts here; names and type lists do not lead to the slabs.
  EXPECT_EQ(nodes.nodeOf(stack)->getChildren().size(), 1);
  EXPECT_EQ(nodes.findByName("Slab").size(), 0);
  EXPECT_EQ(resolver.listObjects(TypeCode::solidCuboid).size(), 1);

  // Keeps what was deleted, so that the reference to the stack stays valid and createNodes can put
  // it back.
  HostGeometryManager::DataSets removed;
  ASSERT_TRUE(geometry.deleteNodes({nodes.nodeOf(stack)->getId()}, &removed));
  // The slabs have to let go of the attribute, too.
  EXPECT_EQ(power.getUseCount(), 0);
  EXPECT_FALSE(stack.isBuilt());
  ASSERT_TRUE(geometry.createNodes(removed));
  EXPECT_EQ(treeOf(project), before);
  // The last child is the thicker slab, built anew with its share.
  EXPECT_EQ(stack.children().back()->getAttribute(AttributeType::thermal)->getPower(), 6);

  SlabStackRecord wrong;
  // Two impossible values, so that the text has to name two problems.
  wrong.count = 0;
  wrong.size.x = 0;
  stack.setFromRecord(wrong);
  EXPECT_NE(treeOf(project).find("cannot be built: problem 1, problem 2\n"), std::string::npos);
}

}  // namespace
