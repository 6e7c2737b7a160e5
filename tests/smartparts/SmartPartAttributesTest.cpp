/*
 * Checks what the slabs of a SlabStack report when attributes or groups are put on the stack, on
 * an assembly above it or on a slab itself. Reading children() builds the slabs if a build is due,
 * and the furnish callback runs during that build. The tests change attachments around such reads
 * and compare getAttribute, the build counter and the use counts. After rebuildLater they fetch
 * the slabs again, since earlier references may no longer hold.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "attributes/PRJThermalP.h"
#include "attributes/PRJTransientP.h"
#include "data/AttributeType.h"
#include "smartparts/PartContents.h"
#include "support/ModelObjects.h"
#include "support/SlabStack.h"

using testing::ElementsAre;

namespace {

// A slab without a thermal attribute gives -1, which keeps it apart from one whose attribute has
// power 0.
std::vector<double> powersOf(SlabStack& stack) {
  std::vector<double> powers;
  for (const auto& slab : stack.children()) {
    const Interface::IProperty* const thermal = slab->getAttribute(AttributeType::thermal);
    powers.push_back(thermal ? thermal->getPower() : -1);
  }
  return powers;
}

TEST(SmartPartAttributes, ReachThePrimitivesExceptWhereTheseHaveTheirOwn) {
  // Declared ahead of the stack, so they are destroyed after it and the pointers it holds stay
  // valid to the end.
  TestAttribute finish(AttributeType::surface), whole(AttributeType::surface), builtIn(AttributeType::surface);
  constexpr int xHigh = 1, yHigh = 3;
  SlabStack stack;
  // Attached without a face, so on slab 0 it answers for both faces and hides what the stack
  // offers. It must be set before the first children() call, which builds.
  stack.furnish = [&](SlabStack&, auto& slabs) { slabs[0]->attachAttribute(builtIn); };
  PRJTransfObj& own = *stack.children()[0];
  PRJTransfObj& plain = *stack.children()[1];
  const auto finishes = [&](int face) {
    return std::pair(own.getAttribute(AttributeType::surface, face), plain.getAttribute(AttributeType::surface, face));
  };
  using Pair = std::pair<Interface::IProperty*, Interface::IProperty*>;

  stack.attachAttribute(finish, xHigh);
  EXPECT_EQ(finishes(xHigh), Pair(&builtIn, &finish));
  EXPECT_EQ(finishes(yHigh), Pair(&builtIn, nullptr));
  stack.attachAttribute(whole);
  EXPECT_EQ(finishes(yHigh), Pair(&builtIn, &whole));
  EXPECT_EQ(stack.getAttributeOrigin(AttributeType::surface, yHigh), AttributeOrigin::allFaces);
  stack.detachAttribute(AttributeType::surface, xHigh);
  EXPECT_EQ(finishes(xHigh), Pair(&builtIn, &whole));
  stack.detachAttribute(AttributeType::surface);
  EXPECT_EQ(finishes(xHigh), Pair(&builtIn, nullptr));
  // The first children() call made the one build; attaching and detaching reached the finished
  // slabs without another.
  EXPECT_EQ(stack.builds, 1);

  stack.attachAttribute(finish, xHigh);
  stack.rebuildLater();
  EXPECT_EQ(stack.children()[1]->getAttribute(AttributeType::surface, xHigh), &finish);
  // The stack counts as the one user. Slabs that show its finish add nothing, nor does what
  // furnish attaches to them, hence 0 for builtIn.
  EXPECT_EQ(finish.getUseCount(), 1);
  EXPECT_EQ(builtIn.getUseCount(), 0);

  EXPECT_TRUE(stack.canAttachAttribute(AttributeType::thermal));
  EXPECT_FALSE(stack.canAttachAttribute(AttributeType::radiation));  // stored for the primitives all the same
  TestAttribute fluid(AttributeType::fluid);
  EXPECT_FALSE(stack.attachAttribute(fluid));
}

TEST(SmartPartAttributes, MaterialComesFromThePartOrFromAboveIt) {
  TestAttribute outer(AttributeType::material), own(AttributeType::material);
  PRJAssembly root;
  root.attachAttribute(outer);
  SlabStack& stack = *root.addChild(std::make_unique<SlabStack>());
  TestBlock& inside = *stack.addChild(std::make_unique<TestBlock>());
  const auto materialOfASlab = [&] { return stack.children().front()->getAttribute(AttributeType::material); };
  EXPECT_EQ(materialOfASlab(), &outer);
  stack.attachAttribute(own);
  EXPECT_EQ(materialOfASlab(), &own);
  // A block the user put in doesn't take the part's material, unlike the slabs beside it.
  EXPECT_EQ(inside.getAttribute(AttributeType::material), nullptr);
  stack.detachAttribute(AttributeType::material);
  EXPECT_EQ(materialOfASlab(), &outer);
  root.detachAttribute(AttributeType::material);
  EXPECT_EQ(materialOfASlab(), nullptr);
}

TEST(SmartPartAttributes, PiecesThatStayLetGoOfWhatMayBeDeleted) {
  TestAttribute material(AttributeType::material), finish(AttributeType::surface);
  const auto power = makePower(10);
  struct Kept : SlabStack {
    // Hands out a list the struct owns, so the pieces survive deletePrimitives and the test can
    // look at what remains on them.
    const Children& primitives() const override { return pieces; }
    Children pieces;
  } part;
  part.pieces.add(std::make_unique<PRJSolidCuboid>());
  const PRJTransfObj& piece = *part.pieces.front();
  for (Interface::IProperty* attribute :
       {static_cast<Interface::IProperty*>(&material), static_cast<Interface::IProperty*>(&finish),
        static_cast<Interface::IProperty*>(power.get())}) {
    part.attachAttribute(*attribute);
  }
  EXPECT_THAT(powersOf(part), ElementsAre(10));
  EXPECT_EQ(piece.getAttribute(AttributeType::material), &material);
  // The pieces live on while the attributes might be deleted, so their attachments must go. The
  // next children() call, inside powersOf, puts them back.
  part.deletePrimitives();
  EXPECT_TRUE(piece.attachments().getAll().empty());
  EXPECT_THAT(powersOf(part), ElementsAre(10));
  EXPECT_EQ(piece.getAttribute(AttributeType::material), &material);
  EXPECT_EQ(piece.getAttribute(AttributeType::surface, 2), &finish);

  const SlabStackRecord sound = part.getRecord();
  SlabStackRecord impossible = sound;
  // Without slabs the record is invalid and build() fails, so the piece stays bare until a sound
  // record returns.
  impossible.count = 0;
  part.setFromRecord(impossible);
  EXPECT_FALSE(part.build());
  part.detachAttribute(AttributeType::surface);
  part.attachAttribute(finish);  // nor does an impossible part give them anything new
  EXPECT_TRUE(piece.attachments().getAll().empty());
  part.setFromRecord(sound);
  EXPECT_THAT(powersOf(part), ElementsAre(10));
  EXPECT_EQ(piece.getAttribute(AttributeType::surface, 2), &finish);
}

TEST(SmartPartAttributes, GroupsReachBuiltPrimitivesAtOnce) {
  PRJBlockCorrection correction;
  SlabStack stack;
  PRJTransfObj& slab = *stack.children().front();
  stack.join(correction);
  EXPECT_EQ(slab.getGroup(GroupKind::blockCorrection), &correction);
  stack.rebuildLater();
  EXPECT_EQ(stack.children().front()->getGroup(GroupKind::blockCorrection), &correction);
  EXPECT_EQ(correction.getUseCount(), 1);
  stack.leave(GroupKind::blockCorrection);
  EXPECT_EQ(stack.children().front()->getGroup(GroupKind::blockCorrection), nullptr);
}

TEST(SmartPartAttributes, PowerIsSharedByVolume) {
  const auto power = makePower(10), other = makePower(4);
  SlabStack stack;
  // Turned so that shares taken from global boxes would show: at 45 degrees, slabs 0.25 and 0.75
  // thick have box footprints of 0.78 and 1.53, about 1:2, while their volumes are 1:3.
  stack.rotateAboutAxis('z', 45);
  stack.attachAttribute(*power);
  EXPECT_THAT(powersOf(stack), ElementsAre(2.5, 7.5));
  EXPECT_STREQ(stack.children().front()->getAttribute(AttributeType::thermal)->entity().getName(),
               "GOPartsPower 2.500 W");
  power->setPower(20);  // in the library
  EXPECT_THAT(powersOf(stack), ElementsAre(5, 15));
  stack.attachAttribute(*other);
  EXPECT_THAT(powersOf(stack), ElementsAre(1, 3));
  other->setPower(0);
  EXPECT_THAT(powersOf(stack), ElementsAre(0, 0));
  // With no power to split, the slabs report the attached attribute itself rather than a generated
  // share.
  EXPECT_EQ(stack.children().front()->getAttribute(AttributeType::thermal), other.get());
  stack.detachAttribute(AttributeType::thermal);
  EXPECT_THAT(powersOf(stack), ElementsAre(-1, -1));
  EXPECT_EQ(stack.builds, 1);
  EXPECT_EQ(power->getUseCount() + other->getUseCount(), 0);
}

TEST(SmartPartAttributes, OnlyActivePrimitivesWithoutHeatOfTheirOwnTakeAShare) {
  const auto power = makePower(10), own = makePower(1);
  SlabStackRecord record;
  record.count = 4;  // volumes 1, 3, 5, 7
  SlabStack stack(record);
  stack.furnish = [&](SlabStack&, auto& slabs) {
    slabs[1]->state.deactivated = 1;
    slabs[2]->attachAttribute(*own);
  };
  stack.attachAttribute(*power);
  // Slab 1 is inactive and slab 2 keeps its own 1 W, so volumes 1 and 7 split the power: 10 * 1/8
  // = 1.25 and 10 * 7/8 = 8.75.
  EXPECT_THAT(powersOf(stack), ElementsAre(1.25, -1, 1, 8.75));

  // Replaces the former callback, so no slab is inactive or heated any more. With volumes of 0
  // there is no ratio to split by, and the shares become equal, 10 / 4.
  stack.furnish = [](SlabStack&, auto& slabs) {
    for (PRJSolidCuboid* slab : slabs) slab->scaleLocal({1, 1, 0});
  };
  stack.rebuildLater();
  EXPECT_THAT(powersOf(stack), ElementsAre(2.5, 2.5, 2.5, 2.5));  // nothing has a volume
}

}  // namespace
