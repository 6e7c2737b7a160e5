/*
 * Checks when a SlabStack builds its primitives, what it shows while its record is invalid, and
 * how it keeps children added by users apart from those it makes. Changes mark the primitives as
 * out of date, and the next read through children(), a box or a count builds them once. The build
 * counter of SlabStack makes this visible, so the order of reads and changes matters in these
 * tests. Visitors, serials and placement under a turned assembly are covered as well.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <sstream>

#include "data/DataChangeRecord.h"
#include "smartparts/PartContents.h"
#include "smartparts/SmartPart.h"
#include "support/ModelObjects.h"
#include "support/RecordingVisitor.h"
#include "support/SlabStack.h"

using testing::ElementsAre;

namespace {

std::unique_ptr<SlabStack> makeStack(uint32_t count = 2) {
  SlabStackRecord record;
  record.count = count;
  record.identity.setName("Stack");
  return std::make_unique<SlabStack>(record);
}

// The primitives

TEST(SmartPart, BuildsWhenItIsReadAndAgainAfterEachChange) {
  PRJAssembly root;
  SlabStack& stack = *root.addChild(makeStack());
  EXPECT_EQ(stack.builds, 0);
  EXPECT_EQ(stack.children().size(), 2);
  EXPECT_DOUBLE_EQ(stack.getGlobalBox().hi[0], 1);
  EXPECT_EQ(stack.getNumberOfChildren(), 2);
  EXPECT_EQ(stack.builds, 1);

  // The order matters: the third change removes the block that the second added, and the fifth
  // removes the one from the fourth.
  const std::function<void()> changes[] = {
      [&] { stack.setName("Other"); },
      [&] { stack.addChild(std::make_unique<TestBlock>("Wire point")); },
      [&] { stack.removeChild(*stack.userChildren().front()); },
      [&] { stack.insertChildAfter(nullptr, std::make_unique<TestBlock>("Hole")); },
      [&] { stack.removeChild(stack.userChildren().front()->getSerial()); },
      [&] {
        stack.resizeTo({2, 1, 1});
      },
      [&] { stack.setFromRecord(SlabStackRecord()); }};
  int builds = 1;
  for (const auto& change : changes) {
    change();
    // The change alone must not build. Of the two reads that follow, the first builds and the
    // second finds the slabs ready, so the count grows by one.
    EXPECT_EQ(stack.builds, builds);
    stack.children();
    stack.children();
    EXPECT_EQ(stack.builds, ++builds);
  }
  // Moving the part and searching for an empty serial leave the primitives valid, so neither adds
  // a build.
  stack.translate({1, 0, 0});
  root.findBySerial(ZYNSerial());
  EXPECT_DOUBLE_EQ(stack.getGlobalBox().lo[0], 1);
  EXPECT_EQ(stack.builds, builds);
}

TEST(SmartPart, WithProblemsItShowsNothingAndKeepsItsPiecesForTheNextBuild) {
  SlabStack stack;
  // Kept as an address to compare at the end: the same piece must serve again after the invalid
  // record in between.
  const PRJTransfObj* const piece = stack.children().front().get();
  const SlabStackRecord sound = stack.getRecord();
  SlabStackRecord record = sound;
  record.count = 0;
  stack.setFromRecord(record);
  EXPECT_THAT(stack.validate(), ElementsAre(SlabStack::noSlabs));
  EXPECT_TRUE(stack.children().empty());
  EXPECT_TRUE(stack.hasNoChildren());
  EXPECT_FALSE(stack.getLocalBoundingBox().valid || stack.getGlobalBounds().valid);
  std::ostringstream text;
  stack.print(text);
  EXPECT_EQ(text.str(), "GOGenericObject Inconsistent\n");
  stack.setFromRecord(sound);
  EXPECT_DOUBLE_EQ(stack.getLocalBoundingBox().hi[0], 1);
  EXPECT_EQ(stack.children().front().get(), piece);
}

// Mode 2 stops at the part itself; mode 0 also walks the composite that holds the primitives. A
// single slab keeps the expected list short.
TEST(SmartPart, VisitorsSeeThePrimitivesOrThePartAlone) {
  const auto stack = makeStack(1);
  for (const uint32_t mode : {0, 2}) {
    RecordingVisitor visitor;
    visitor.traversalMode = mode;
    stack->accept(visitor);
    if (mode == 2) {
      EXPECT_THAT(visitor.calls, ElementsAre("enterGOGenericObject", "visitGOGenericObject", "leaveGOGenericObject"));
    } else {
      EXPECT_THAT(visitor.calls, ElementsAre("enterGOGenericObject", "visitPRJComposite", "visitPRJSolidCuboid",
                                             "leavePRJComposite", "leaveGOGenericObject"));
    }
  }
}

// What users put in

TEST(SmartPart, KeepsWhatUsersPutInApartFromItsPrimitives) {
  // Gives the second block called "Slab" the name "Slab:1". The primitives aren't affected and
  // share one name.
  ChildNaming::setUniqueChildNaming();
  SlabStack stack;
  stack.translate({5, 0, 0});
  TestBlock* const first = stack.addChild(std::make_unique<TestBlock>("Slab"));
  stack.addChild(std::make_unique<TestBlock>("Slab"));
  TestBlock* const inserted = stack.insertChild(1, std::make_unique<TestBlock>("Hole"));
  EXPECT_THAT(namesOf(stack.userChildren()), ElementsAre("Hole", "Slab", "Slab:1"));
  EXPECT_THAT(namesOf(stack.children()), ElementsAre("Slab", "Slab"));
  // Positions count from 1 among the user's children, so inserting at 1 pushed this block to 2. A
  // primitive has position 0.
  EXPECT_EQ(first->getSiblingPosition(), 2);
  EXPECT_EQ(stack.findChildByPosition(1), inserted);
  EXPECT_EQ(stack.findBySerial(first->getSerial()), first);
  EXPECT_DOUBLE_EQ(first->getGlobalBox().lo[0], 5);
  PRJTransfObj& primitive = *stack.children().front();
  EXPECT_EQ(primitive.getSiblingPosition(), 0);
  // Primitives belong to the build, so removeChild refuses them with null.
  EXPECT_EQ(stack.removeChild(primitive), nullptr);

  std::vector<PRJTransfObj*> all;
  stack.appendDescendants(all);
  // Two primitives and three user children; the part itself isn't counted.
  EXPECT_EQ(all.size(), 5);

  const auto removed = stack.removeChild(first->getSerial());
  EXPECT_EQ(removed->getParent(), nullptr);
  EXPECT_EQ(stack.userChildren().back()->getSiblingPosition(), 2);

  SlabStack copy(stack);
  // Assignment adds the source's children to those the copy constructor already brought, so both
  // names appear twice. The primitives aren't taken over, though the source was built.
  copy = stack;
  EXPECT_THAT(namesOf(copy.userChildren()), ElementsAre("Hole", "Slab:1", "Hole", "Slab:1"));
  EXPECT_FALSE(copy.isBuilt());
}

TEST(SmartPart, SerialsOfPrimitivesLeadToTheOutermostPart) {
  SlabStack outer;
  SlabStack* inner = nullptr;
  // Nests a part as a primitive of another. The callback runs in the build, so inner is null until
  // children() is read.
  outer.furnish = [&](SlabStack& part, auto&) { inner = &part.addPart<SlabStack>("Inner"); };
  outer.children();
  EXPECT_EQ(inner->children().front()->getSerial(), outer.getSerial());
  EXPECT_EQ(outer.findBySerial(outer.getSerial()), &outer);
  EXPECT_EQ(outer.findBySerial(inner->getSerial()), inner);
  outer.makeNewSerial();
  // This read passes the new serial of the outer part down to the primitives of the inner one.
  outer.children();
  EXPECT_EQ(inner->children().front()->getSerial(), outer.getSerial());
}

TEST(SmartPart, StandsWhereItsAssemblySays) {
  PRJAssembly root;
  PRJAssembly& turned = *root.addChild(std::make_unique<PRJAssembly>());
  SlabStack& built = *turned.addChild(makeStack());
  SlabStack& unbuilt = *turned.addChild(makeStack());
  built.children();
  turned.rotateAboutAxis('z', 90);
  turned.mirror({0, 0, 1}, {0, 0, 0});
  // One stack was built before the turn and one after, and both must agree. The last slab spans x
  // 0.25 to 1, which the turn maps to y, and the mirror moves its z range from 0 to 1 to -1 to 0.
  for (SlabStack* stack : {&built, &unbuilt}) {
    const ZYNDoubleBox box = stack->children().back()->getGlobalBox();
    EXPECT_NEAR(box.lo[1], 0.25, 1e-12);
    EXPECT_NEAR(box.hi[1], 1, 1e-12);
    EXPECT_NEAR(box.lo[2], -1, 1e-12);
  }
}

}  // namespace
