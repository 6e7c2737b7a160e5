/*
 * Exercises the tree of model objects through its calls: children hold numbered places, take
 * names, inherit material, move with their parent, and add up to boxes and power. Ownership passes
 * through unique_ptr while the tests keep raw pointers, which hold good just as long as the tree,
 * or the pointer returned by a removal, owns the object. Unique naming is one switch for all
 * composites, so the test that sets it also clears it. Assemblies copy their content when cloned
 * or assigned, where a plain composite keeps its own.
 */
#include <gtest/gtest.h>

#include <random>
#include <set>

#include "model/PRJAssembly.h"
#include "model/PRJComposite.h"
#include "support/ModelObjects.h"
#include "support/RecordingVisitor.h"

namespace {

std::unique_ptr<TestBlock> block(const char* name = "Block", uint32_t type = 1) {
  return std::make_unique<TestBlock>(name, type);
}
std::unique_ptr<PRJAssembly> assembly() { return std::make_unique<PRJAssembly>(); }

// Checks while it collects: positions must run 1, 2, 3 without a gap, and each child must name
// this composite as its parent. A space follows every name, the last one too.
std::string childNamesOf(PRJComposite& composite) {
  std::string names;
  uint32_t position = 0;
  for (const auto& child : composite.children()) {
    EXPECT_EQ(child->getSiblingPosition(), ++position);
    EXPECT_EQ(child->getParent(), &composite);
    names += std::string(child->getName()) + ' ';
  }
  return names;
}

TEST(PRJComposite, KeepsItsChildrenInOrderAndNumbered) {
  PRJAssembly root;
  EXPECT_EQ(root.insertChild(1, block()), nullptr);
  PRJTransfObj* const b = root.addChild(block("b"));
  root.insertChild(1, block("a"));
  PRJTransfObj* const d = root.addChild(block("d"));
  root.insertChildAfter(b, block("c"));
  // A null predecessor means the front. One that is no child of this root, as `elsewhere` below,
  // means the end.
  root.insertChildAfter(nullptr, block("0"));
  TestBlock elsewhere;
  root.insertChildAfter(&elsewhere, block("e"));
  EXPECT_EQ(childNamesOf(root), "0 a b c d e ");

  const auto removed = root.removeChild(b->getSerial());
  EXPECT_EQ(removed.get(), b);
  EXPECT_EQ(removed->getParent(), nullptr);
  EXPECT_EQ(removed->getSiblingPosition(), 0u);
  EXPECT_EQ(root.removeChild(*d).get(), d);
  EXPECT_EQ(root.removeChild(*removed), nullptr);
  EXPECT_EQ(childNamesOf(root), "0 a c e ");
  EXPECT_STREQ(root.findChildByPosition(3)->getName(), "c");

  PRJComposite::Objects released;
  root.releaseChildrenInto(released);
  EXPECT_EQ(released.size(), 4u);
  EXPECT_STREQ(released[0]->getName(), "0");
  EXPECT_EQ(released[0]->getParent(), nullptr);
}

TEST(PRJComposite, NumbersItsChildrenAfterAnyMixtureOfChanges) {
  PRJAssembly root;
  std::vector<PRJTransfObj*> expected;
  // The fixed seed repeats the same steps in each run. The first 200 steps only add; then each
  // round of five adds three and removes two, so 200 + 80 = 280 children are left.
  std::minstd_rand random(1);
  for (int step = 0; step < 600; ++step) {
    const std::size_t at = expected.empty() ? 0 : random() % expected.size();
    const auto place = expected.begin() + static_cast<std::ptrdiff_t>(at);
    if (expected.empty() || step % 5 < 2) {
      expected.push_back(root.addChild(block()));
    } else if (step % 5 == 2 || step < 200) {
      expected.insert(place, root.insertChild(static_cast<uint32_t>(at + 1), block()));
    } else {
      EXPECT_EQ((*place)->getSiblingPosition(), at + 1);
      // The removed child dies with the returned pointer at the end of this statement; its entry
      // in `expected` may be erased afterwards but not dereferenced.
      EXPECT_EQ(root.removeChild(**place).get(), *place);
      expected.erase(place);
    }
  }
  ASSERT_EQ(root.getNumberOfChildren(), expected.size());
  for (std::size_t i = 0; i < expected.size(); ++i) EXPECT_EQ(expected[i]->getSiblingPosition(), i + 1);
}

TEST(PRJComposite, LeavesARefusedChildWithItsOwner) {
  PRJAssembly root;
  PRJAssembly* const inner = root.addChild(assembly());
  std::unique_ptr<PRJAssembly> outer = assembly();
  // Assigning just the entity part copies the serial and leaves the children alone. `outer` now
  // passes for root, which must not become its own descendant. The name came along too, so it is
  // set afterwards.
  static_cast<PRJEntity&>(*outer) = root;  // an ancestor of `inner`
  outer->setName("kept");
  // std::move is only a cast here: a refused child stays in `outer`, which is why the same pointer
  // can serve the next two calls.
  EXPECT_EQ(inner->addChild(std::move(outer)), nullptr);
  ASSERT_TRUE(outer);
  EXPECT_STREQ(outer->getName(), "kept");
  EXPECT_EQ(inner->insertChildAfter(nullptr, std::move(outer)), nullptr);
  EXPECT_EQ(inner->adoptChild(std::move(outer), true), nullptr);
  EXPECT_TRUE(outer && inner->hasNoChildren());
}

TEST(PRJComposite, FindsAndRemovesAtEveryDepth) {
  PRJAssembly root;
  PRJAssembly *const middle = root.addChild(assembly()), *const inner = middle->addChild(assembly());
  PRJTransfObj* const found = inner->addChild(block());
  EXPECT_EQ(root.findBySerial(found->getSerial()), found);
  EXPECT_EQ(root.findBySerial(root.getSerial()), &root);
  std::vector<PRJTransfObj*> all;
  root.appendDescendants(all);
  EXPECT_EQ(all, (std::vector<PRJTransfObj*>{middle, inner, found}));
  EXPECT_TRUE(found->hasAncestor(root.getSerial()));
  EXPECT_EQ(found->findAncestorOfType(5), inner);
  // A deactivated object hides its whole branch: `found` is active itself, yet only `middle` is
  // collected.
  inner->state.deactivated = 1;
  all.clear();
  root.collectActiveDescendants({}, all);
  EXPECT_EQ(all, (std::vector<PRJTransfObj*>{middle}));
  EXPECT_EQ(root.removeChild(found->getSerial()).get(), found);
  EXPECT_TRUE(inner->hasNoChildren());
}

TEST(PRJComposite, HearsOfEveryChildThatLeaves) {
  struct Network : PRJComposite {
    std::unique_ptr<PRJTransfObj> clone() const override { return nullptr; }
    // Notes the name, or a question mark if the child still has a parent, so the expected text
    // also proves that the hook runs after the link is cut.
    void childLeft(PRJTransfObj& child) override { left += child.getParent() ? "?" : child.getName(); }
    std::string left;
  };
  PRJAssembly root;
  Network* const network = root.addChild(std::make_unique<Network>());
  PRJTransfObj* const a = network->addChild(block("a"));
  PRJTransfObj* const b = network->addChild(block("b"));
  network->addChild(block("c"));
  network->removeChild(*b);
  // Removal through the root reaches the nested child, and its direct parent is the one that hears
  // of it.
  root.removeChild(a->getSerial());
  PRJComposite::Objects rest;
  network->releaseChildrenInto(rest);
  EXPECT_EQ(network->left, "bac");
}

TEST(PRJComposite, GivesNewChildrenNamesOfTheirOwn) {
  // A taken name gets the lowest free number after its stem: with 3, 1 and 5 in use, Block:3
  // becomes Block:2. A free name stays. Type 13 is numbered when called Monitor Point but may
  // repeat the name Probe. The last name has 31 characters and is cut to 30, so that it fits into
  // 32 with ":1".
  const struct {
    std::vector<const char*> siblings;
    const char *name, *expected;
    uint32_t type = 1;
  } cases[] = {
      {{"Block", "Block:1"}, "Block", "Block:2"},
      {{"Block:3", "Block:1", "Block:5"}, "Block:3", "Block:2"},
      {{"Block"}, "Fan", "Fan"},
      {{"Block"}, "Block:2", "Block:2"},
      {{"Monitor Point"}, "Monitor Point", "Monitor Point:1", 13},
      {{"Probe"}, "Probe", "Probe", 13},
      {{"ABCDEFGHIJKLMNOPQRSTUVWXYZabcde"}, "ABCDEFGHIJKLMNOPQRSTUVWXYZabcde", "ABCDEFGHIJKLMNOPQRSTUVWXYZabcd:1"}};
  for (const auto& [siblings, name, expected, type] : cases) {
    PRJAssembly root;
    for (const char* sibling : siblings) root.addChild(block(sibling));
    PRJComposite::setUniqueChildNaming();
    EXPECT_STREQ(root.addChild(block(name, type))->getName(), expected);
    {
      // Suspends the renaming for this scope; at the closing brace the switch is on again.
      const PRJComposite::KeepNames keepNames;
      EXPECT_STREQ(root.addChild(block(name, type))->getName(), name);
    }
    EXPECT_TRUE(PRJComposite::isUniqueChildNaming());
    PRJComposite::clearUniqueChildNaming();
  }
  PRJAssembly root;
  root.addChild(block("Block:4"));
  // The answer is one past the number in use, although 1 to 3 are free; 0 says that no sibling has
  // this stem.
  EXPECT_EQ(root.nextFreeNameIndex(TestBlock("Block")), 5);
  EXPECT_EQ(root.nextFreeNameIndex(TestBlock("Fan")), 0);
}

TEST(PRJComposite, TakesItsContentAlong) {
  PRJAssembly root;
  PRJAssembly* const inner = root.addChild(assembly());
  PRJTransfObj* const deep = inner->addChild(block());
  // The origin of `deep` goes to (1, 0, 0), by 90 degrees about z to (0, 1, 0), and mirrored in
  // the plane y = 0 to (0, -1, 0). Removing the mirror must leave the box where it is.
  root.translateLocal({1, 0, 0});
  EXPECT_EQ(deep->getGlobalOrigin(), (Vector3D{1, 0, 0}));
  root.rotateAboutLine({0, 0, 1}, {}, 90);
  EXPECT_EQ(deep->getGlobalOrigin(), (Vector3D{0, 1, 0}));
  root.mirror({0, 1, 0}, {});
  EXPECT_EQ(deep->getGlobalOrigin(), (Vector3D{0, -1, 0}));
  const ZYNDoubleBox before = deep->getGlobalBox();
  root.removeMirror();
  EXPECT_FALSE(root.isMirrored());
  EXPECT_TRUE(deep->getGlobalBox().equals(before));
}

TEST(PRJComposite, AdoptsAChildWhereItStands) {
  PRJAssembly first, second;
  // The parents are turned about different lines, so a child that kept its relative transform
  // would end up elsewhere. The argument true makes adoptChild keep the global place.
  first.rotateAboutLine({0, 0, 1}, {1, 1, 1}, 30);
  second.rotateAboutLine({1, 0, 0}, {2, 1, 0}, 50);
  PRJTransfObj* const child = first.addChild(block());
  child->translateLocal({3, 4, 5});
  const Transform3D before = child->getGlobalTransform();
  second.adoptChild(first.removeChild(child->getSerial()), true);
  const Vector3D probe{1, 2, 3};
  EXPECT_EQ(child->getParent(), &second);
  EXPECT_EQ(child->toGlobalPoint(probe), before.transformPoint(probe));
}

TEST(PRJComposite, IsAsLargeAsWhatTakesPart) {
  PRJAssembly root;
  EXPECT_FALSE(root.computeGlobalBoundingBox().valid);
  root.addChild(block());
  root.addChild(block())->translateLocal({2, 0, 0});
  PRJTransfObj* const far = root.addChild(block());
  far->translateLocal({9, 0, 0});
  far->setAvailabilityMask(emAnalysis);
  root.addChild(block("Monitor Point", 13))->translateLocal({-9, 0, 0});
  root.addChild(assembly())->addChild(block("Monitor Point", 13))->translateLocal({-9, 0, 0});
  // Unit blocks at x = 0 and x = 2 span 0 to 3. The masked block at 9 and the type 13 blocks at -9
  // do not count. The local box does take in the masked block, hence 9 + 1 = 10.
  const ZYNDoubleBox taking(0, 3, 0, 1, 0, 1);
  EXPECT_TRUE(root.computeGlobalBoundingBox().equals(taking));
  EXPECT_TRUE(root.getGlobalBounds().equals(taking));
  BoxCache cache;
  EXPECT_TRUE(root.getCachedGlobalBox(cache).equals(taking));
  EXPECT_EQ(cache.size(), 3u);
  EXPECT_EQ(root.getLocalBoundingBox().hi[0], 10);
}

TEST(PRJComposite, DoesNotCountWhatIsEmpty) {
  struct EmptyPart : PRJAssembly {
    uint32_t getTypeCode() const override { return 40; }
  };
  PRJAssembly root;
  root.addChild(block())->translateLocal({5, 0, 0});
  root.addChild(assembly());
  PRJTransfObj* const part = root.addChild(std::make_unique<EmptyPart>());
  // If an empty assembly counted as a point at the origin, x would start at 0 instead of 5.
  const ZYNDoubleBox ofTheBlock(5, 6, 0, 1, 0, 1);
  EXPECT_TRUE(root.getLocalBoundingBox().equals(ofTheBlock));
  EXPECT_TRUE(root.getGlobalBounds().equals(ofTheBlock));
  EXPECT_FALSE(part->getGlobalBox().valid || part->getInflatedBox().valid);
}

TEST(PRJComposite, KeepsFlatBoxesOfOnePlaneFlat) {
  ZYNDoubleBox sum(0, 1, 0, 1, 1, 1, true, 3);
  // Planes 1e-9 apart count as one, so the union stays flat; a distance of 0.1 makes it an
  // ordinary box.
  uniteBoxes(sum, ZYNDoubleBox(1, 2, 0, 1, 1 + 1e-9, 1 + 1e-9, true, 3));
  EXPECT_TRUE(sum.planar && sum.axis == 3 && sum.hi[0] == 2);
  uniteBoxes(sum, ZYNDoubleBox(0, 1, 0, 1, 1.1, 1.1, true, 3));
  EXPECT_FALSE(sum.planar);
  EXPECT_EQ(sum.hi[2], 1.1);
}

TEST(PRJComposite, HandsItsMaterialDown) {
  TestAttribute copper(AttributeType::material), steel(AttributeType::material), other(AttributeType::thermal);
  PRJAssembly root;
  PRJAssembly* const inner = root.addChild(assembly());
  PRJTransfObj* const deep = inner->addChild(block());
  EXPECT_FALSE(root.attachAttribute(other));
  EXPECT_TRUE(root.attachAttribute(copper));
  // Origin 3 means attached to the object itself, 4 handed down by an ancestor, 0 none at all.
  EXPECT_EQ(root.getAttributeOrigin(AttributeType::material), 3);
  EXPECT_EQ(inner->getAttributeOrigin(AttributeType::material), 4);
  EXPECT_EQ(deep->getAttribute(AttributeType::material), &copper);
  inner->attachAttribute(steel);
  EXPECT_EQ(deep->getAttribute(AttributeType::material), &steel);
  std::unique_ptr<PRJTransfObj> alone = inner->removeChild(deep->getSerial());
  EXPECT_EQ(alone->getAttribute(AttributeType::material), nullptr);
  root.addChild(std::move(alone));
  EXPECT_EQ(deep->getAttribute(AttributeType::material), &copper);
  inner->detachAttribute(AttributeType::material);
  EXPECT_EQ(inner->getMaterial(), &copper);
  root.detachAttribute(AttributeType::material);
  EXPECT_EQ(inner->getAttributeOrigin(AttributeType::material), 0);
  EXPECT_EQ(copper.getUseCount(), 0u);
}

TEST(PRJComposite, TakesItsOwnContentAlongWhenAssigned) {
  struct Part : PRJComposite {
    std::unique_ptr<PRJTransfObj> clone() const override { return nullptr; }
  };
  TestAttribute copper(AttributeType::material);
  Part part, other;
  PRJTransfObj* const child = part.addChild(block());
  other.translateLocal({3, 0, 0});
  other.attachAttribute(copper);
  // Assignment between plain composites takes over place and material but keeps the children,
  // which must then follow to the new place and inherit the new material.
  part = other;
  EXPECT_EQ(child->getGlobalOrigin(), (Vector3D{3, 0, 0}));
  EXPECT_EQ(child->getAttribute(AttributeType::material), &copper);
}

TEST(PRJAssembly, CopiesItsContentWithSerialsOfTheirOwn) {
  TestAttribute copper(AttributeType::material);
  auto original = assembly();
  original->addChild(block())->attachAttribute(copper);
  original->addChild(block("keeps"))->keepsSerial = true;
  original->addChild(assembly())->addChild(block());
  original->setLightweight(true);

  std::unique_ptr<PRJTransfObj> copy = original->clone();
  std::vector<PRJTransfObj*> all{original.get(), copy.get()};
  original->appendDescendants(all);
  copy->appendDescendants(all);
  std::set<ZYNSerial> serials;
  for (const PRJTransfObj* object : all) serials.insert(object->getSerial());
  // Five objects on each side: the assembly, its three children and the nested block. All ten
  // serials differ, even that of the child with keepsSerial set.
  EXPECT_EQ(all.size(), 10u);
  EXPECT_EQ(serials.size(), 10u);
  EXPECT_TRUE(copy->isLightweight());
  EXPECT_EQ(copper.getUseCount(), 2u);
  original.reset();
  EXPECT_EQ(copy->asComposite()->children()[0]->getAttribute(AttributeType::material), &copper);
}

TEST(PRJAssembly, CanBeAssignedFromAPartOfItself) {
  PRJAssembly root;
  root.addChild(block("gone"));
  PRJAssembly* const inner = root.addChild(assembly());
  inner->setName("inner");
  inner->addChild(block("kept"));
  // The target owns the source, so name and content have to be taken before the old children go.
  // `inner` is no longer part of root afterwards and must not be used.
  root = *inner;
  EXPECT_STREQ(root.getName(), "inner");
  EXPECT_EQ(childNamesOf(root), "kept ");
}

TEST(PRJAssembly, SumsThePowerOfWhatTakesPart) {
  TestAttribute thermal(AttributeType::thermal, 2);
  PRJAssembly root;
  root.setName("Board");
  root.addChild(assembly())->addChild(block())->attachAttribute(thermal);
  root.addChild(block())->attachAttribute(thermal);
  PRJTransfObj* const off = root.addChild(block());
  off->attachAttribute(thermal);
  off->state.deactivated = 1;
  PowerMemo memo;
  double power = 0;
  EXPECT_TRUE(root.getTotalPower(power, &memo));
  EXPECT_EQ(power, 4);
  // The attribute changes without the memo hearing of it, so the remembered 2 + 2 = 4 is answered
  // again. A memo serves only while powers stay unchanged.
  thermal.power = 100;
  power = 0;
  EXPECT_TRUE(root.getTotalPower(power, &memo));
  EXPECT_EQ(power, 4);

  root.setAvailabilityMask(ignoredGeometry);
  testing::internal::CaptureStdout();
  EXPECT_FALSE(root.getTotalPower(power));
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "Assembly De-Activated or ignored <Board>\n");
  EXPECT_EQ(power, 4);
  EXPECT_FALSE(root.getFixedPower(power));
}

TEST(PRJAssembly, ShowsVisitorsWhatTheyAskFor) {
  PRJAssembly root;
  root.addChild(block());
  root.addChild(block())->state.deactivated = 1;
  root.addChild(block())->setAvailabilityMask(emAnalysis);
  RecordingVisitor all, active;
  active.traversalMode = 1;
  root.accept(all);
  root.accept(active);
  // The content is met between visit and leave of the composite, and the operation of the object's
  // own class comes last. Mode 1 lets one block of three through, the default two.
  const std::vector<std::string> expected{"visitPRJComposite", "visitPRJTransfObj", "leavePRJComposite",
                                          "visitPRJAssembly"};
  EXPECT_EQ(active.calls, expected);
  EXPECT_EQ(all.calls.size(), 5u);
}

}  // namespace
