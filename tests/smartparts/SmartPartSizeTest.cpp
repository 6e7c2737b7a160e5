/*
 * Checks how a SlabStack takes new sizes and settings, and what is left when it is taken apart.
 * Sizes arrive through direct setters or through data sets; applying a data set fills a second one
 * with the former values, which serves as the undo. Further tests cover grid constraints found
 * through a localized space, and the text form of grid line lists. Sizes and positions are read
 * back through the global box, the record and the build counter.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <sstream>

#include "attributes/PRJThermalP.h"
#include "attributes/PRJTransientP.h"
#include "data/DataChangeRecord.h"
#include "smartparts/GridLineLists.h"
#include "support/FakeResolver.h"
#include "support/ModelObjects.h"
#include "support/SlabStack.h"

namespace {

// The tolerance absorbs the rounding that a turn by 90 degrees leaves in the coordinates.
void expectNear(const Vector3D& actual, const Vector3D& expected) {
  for (int i = 0; i < 3; ++i) EXPECT_NEAR(actual[i], expected[i], 1e-9) << "axis " << i;
}

// The turn by 90 degrees puts the unit box at x -1 to 0. Widths of 0 or 1e-9 leave an axis as it
// is. Asking for 3 along x tells the modes apart: mode 0 holds the lower corner, giving -1 to 2,
// while mode 1 holds the origin, giving -3 to 0. Both setters must agree for a stack that stands
// in no assembly.
TEST(SmartPartSize, KeepsTheLowerCornerOrTheOrigin) {
  const struct {
    Vector3D wanted;
    int mode;
    Vector3D size, corner;  // of the box in the assembly
  } cases[] = {{{0, 2, 3}, 1, {1, 2, 3}, {-1, 0, 0}},
               {{1e-9, 1000, 0}, 1, {1, 1000, 1}, {-1, 0, 0}},
               {{3, 1, 1}, 0, {3, 1, 1}, {-1, 0, 0}},
               {{3, 1, 1}, 1, {3, 1, 1}, {-3, 0, 0}}};
  for (const bool global : {false, true}) {
    for (const auto& [wanted, mode, size, corner] : cases) {
      SlabStack stack;
      stack.rotateAboutAxis('z', 90);
      global ? stack.setGlobalSize(wanted, mode) : stack.setRelativeSize(wanted, mode);
      expectNear(stack.getGlobalBox().size(), size);
      expectNear(stack.getGlobalBox().lowerCorner(), corner);
    }
  }
}

TEST(SmartPartSize, ARefusedSizeChangesNothing) {
  SlabStack stack;
  stack.mirror({1, 0, 0}, {0, 0, 0});
  // Builds now, so the counter would betray a refused size that still marked the slabs for
  // rebuilding.
  stack.children();
  EXPECT_FALSE(stack.takeGlobalSize({2 * SlabStack::largest, 1, 1}, 0));
  stack.stretchFaces({-2 * SlabStack::largest, 0, 0}, {1, Side::low}, {2, Side::low});
  // The move by 1 along x comes with a refused size and must be dropped with it, so the corner
  // stays at -1, where the mirror put it.
  stack.resizeAndMoveGlobal({2 * SlabStack::largest, 1, 1}, {1, 0, 0});
  expectNear(stack.getGlobalBox().lowerCorner(), {-1, 0, 0});
  EXPECT_EQ(stack.getRecord().count, 2);
  EXPECT_EQ(stack.builds, 1);
}

TEST(SmartPartSize, SettingsAreUndoneAndRedone) {
  SlabStack stack;
  SlabStackDataSet next;
  stack.fillDataSet(next);
  EXPECT_EQ(stack.builds, 0);  // nobody sees the size of the box
  EXPECT_FALSE(next.size.valid);
  EXPECT_FALSE(next.getAttachmentDataSet().radiation.valid);
  EXPECT_TRUE(next.getAttachmentDataSet().surface.valid);

  // Gives the axes sizes 2, 3 and 4, hence the volume of 24 below.
  for (int axis = 0; axis < 3; ++axis) next.ownSize[axis].setValue(axis + 2);
  next.count.setValue(3);
  SlabStackDataSet previous, again;
  zyndata::DataChangeRecord changes;
  stack.applyDataSet(next, previous, changes);
  EXPECT_EQ(stack.children().size(), 3);
  EXPECT_DOUBLE_EQ(stack.getRecord().volume, 24);
  // Undo works like any other edit: applying previous restores two slabs and fills again with the
  // values for the redo.
  stack.applyDataSet(previous, again, changes);
  EXPECT_EQ(stack.children().size(), 2);
  EXPECT_DOUBLE_EQ(stack.getRecord().volume, 1);
  stack.applyDataSet(again, previous, changes);
  EXPECT_EQ(stack.children().size(), 3);
  expectNear(stack.getGlobalBox().size(), {2, 3, 4});
}

TEST(SmartPartSize, AnAttributeOfAPieceIsASettingThatTheResolverHearsOf) {
  TestAttribute foam(AttributeType::material);
  FakeResolver resolver;
  resolver.addAttribute(AttributeType::material, "Foam", &foam);
  SlabStack stack;
  SlabStackDataSet next(&resolver), previous(&resolver), again(&resolver);
  zyndata::DataChangeRecord changes;
  stack.fillDataSet(next);
  next.filling.setAttachment(&foam, false);
  stack.applyDataSet(next, previous, changes);
  EXPECT_EQ(stack.attachments().find("material", "fill"), &foam);
  // One notice for the edit; undoing it below brings a second, so the resolver hears of both
  // directions.
  EXPECT_EQ(resolver.notices.size(), 1);
  stack.applyDataSet(previous, again, changes);
  EXPECT_EQ(stack.attachments().find("material", "fill"), nullptr);
  EXPECT_EQ(resolver.notices.size(), 2);
}

TEST(SmartPartSize, FollowsTheSpaceOfItsOwnGridWhenThatTakesItAsOne) {
  struct Whole : SlabStack {
    bool isDecomposableForGrid() const override { return false; }
  };
  TestAttribute constraint(AttributeType::gridConstraint);
  TestBlock space;
  space.attachGridConstraint(constraint, 1);
  SlabStack cut;
  Whole whole;
  // Both stacks get the same space. The decomposable one ignores its constraint, and the one that
  // counts as a whole takes it over.
  for (SlabStack* stack : {&cut, static_cast<SlabStack*>(&whole)}) stack->grid.localizedSpace = &space;
  const uint32_t mode = currentProductMode().analysis;
  EXPECT_EQ(cut.getGridConstraintAttribute(1, mode), nullptr);
  EXPECT_EQ(whole.getGridConstraintAttribute(1, mode), &constraint);

  EXPECT_FALSE(cut.hasThinFlags());
  // A flag on a single slab is enough for the part to report thin flags.
  cut.children().back()->grid.thinFlags = 1;
  EXPECT_TRUE(cut.hasThinFlags());
}

TEST(SmartPartSize, TakenApartItIsPlainSolidsWithAllThatShowedOnThem) {
  ThermalAttributeRecord record;
  initThermalRecord(record, "Power");
  record.totalPower = 8;
  PRJTransientP transient{TransientAttributeRecord()};
  PRJThermalP power(record, &transient);
  TestAttribute finish(AttributeType::surface), material(AttributeType::material);
  // Declared outside the inner block to outlive the stack, and after the attributes so that the
  // solids are destroyed before what they point to.
  GOGenericObject::Pieces pieces;
  {
    SlabStack stack;
    stack.furnish = [](SlabStack& part, auto& slabs) {
      // The part takes over this generated attribute, and decompose() must pass it on, since the
      // slab still refers to it once the stack is gone.
      slabs[0]->attachAttribute(part.generate(std::make_unique<TestAttribute>(AttributeType::radiation)));
      for (PRJSolidCuboid* slab : slabs) slab->scaleLocal({1, 1, 0});  // equal shares
    };
    stack.attachAttribute(power);
    stack.attachAttribute(finish, 1);
    stack.attachAttribute(material);
    stack.children();
    EXPECT_EQ(transient.getUseCount(), 1);
    // The stack is destroyed right after this, so the checks below read solids that must stand
    // without it.
    pieces = stack.decompose();
  }
  ASSERT_TRUE(pieces.assembly);
  // The radiation attribute and one thermal share. Equal shares of 8 / 2 = 4 let both solids use
  // the same one.
  ASSERT_EQ(pieces.attributes.size(), 2);
  ASSERT_EQ(pieces.assembly->children().size(), 2);
  // As primitives they answer with the part's serial; as solids they need serials that tell them
  // apart.
  EXPECT_NE(pieces.assembly->children()[0]->getSerial(), pieces.assembly->children()[1]->getSerial());
  const auto made = [&](uint32_t type) {
    return std::ranges::find(pieces.attributes, type, &Interface::IProperty::getTypeCode)->get();
  };
  EXPECT_EQ(pieces.assembly->children()[0]->getAttribute(AttributeType::radiation), made(AttributeType::radiation));
  for (const auto& slab : pieces.assembly->children()) {
    EXPECT_EQ(slab->getAttribute(AttributeType::thermal), made(AttributeType::thermal));
    EXPECT_EQ(slab->getAttribute(AttributeType::surface, 1), &finish);
    EXPECT_EQ(slab->getAttribute(AttributeType::material), &material);
  }
  EXPECT_EQ(made(AttributeType::thermal)->getPower(), 4);
  // The stack is gone and the solids carry a copied share, so nothing uses the original power.
  EXPECT_EQ(power.getUseCount(), 0);
  EXPECT_EQ(transient.getUseCount(), 2);  // of the power and of the copied share
  // Now that the solids are ordinary objects, their attachments count, one for each.
  EXPECT_EQ(finish.getUseCount(), 2);
}

TEST(GridLineLists, AreWrittenAxisByAxis) {
  // An empty list still gets its heading, and the dashed line between the axes isn't repeated
  // after the last one.
  std::ostringstream text;
  text << GridLineLists{{0, 1}, {}};
  EXPECT_EQ(text.str(),
            "-------------------------------\n"
            "         X Grid List -\n\n"
            "             0\n\n"
            "             1\n\n"
            "\n"
            "         -------------\n"
            "         Y Grid List -\n\n"
            "-------------------------------\n");
}

}  // namespace
