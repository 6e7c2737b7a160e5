/*
 * Builds trees of spaces and checks that nesting depends on the boxes and not on the order of
 * insertion, that refused spaces leave the tree as it was, and that useless or cut spaces
 * disappear while their content finds a new place. Spaces are made with makeSpace or makePart and
 * hung into the tree by insertSpace, and rebuildSpaceTree arranges them anew. A space that leaves
 * the tree can still be looked at as long as its run exists. The last test runs a large random
 * model twice per version and compares the results.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <random>
#include <set>
#include <sstream>

#include "gridding/LocalGrids.h"
#include "gridding/SpaceTree.h"
#include "gridding/SpaceWalks.h"
#include "model/GridBuildError.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// For each box the one around it.
std::set<std::string> nestingOf(GridRun& run) {
  // Uses the boxes as text and not the spaces themselves, because each run makes its own. The set
  // also drops the order of siblings, which may depend on the order of insertion.
  std::set<std::string> nesting;
  for (const GridSpace& space : preorder(*run.root)) {
    for (const GridSpace* child : space.children) {
      std::ostringstream text;
      text << child->box << " in " << space.box;
      nesting.insert(text.str());
    }
  }
  return nesting;
}

TEST(SpaceTree, IsTheSameInWhateverOrderSpacesCome) {
  LocalGridModel model;
  std::vector<ZYNDoubleBox> boxes{{1, 7, 1, 7, 1, 7}, {2, 6, 2, 6, 2, 6}, {3, 4, 3, 4, 3, 4},
                                  {4, 5, 4, 5, 4, 5}, {7, 9, 7, 9, 7, 9}, {8, 9, 8, 9, 8, 9}};
  std::vector<int> order{0, 1, 2, 3, 4, 5};
  std::set<std::string> expected;
  // The order starts sorted, so the loop passes through all 720 permutations. The first one sets
  // the standard for the rest.
  do {
    GridRun run(model.input());
    for (const int i : order) ASSERT_TRUE(insertSpace(*run.root, makeSpace(run, boxes[i])));
    if (expected.empty()) expected = nestingOf(run);
    ASSERT_EQ(nestingOf(run), expected) << testing::PrintToString(order);
    rebuildSpaceTree(run);
    ASSERT_EQ(nestingOf(run), expected) << "rebuilt";
  } while (std::ranges::next_permutation(order).found);
  // Each of the six spaces has exactly one around it, the root included, and their boxes differ,
  // so there are six entries.
  EXPECT_EQ(expected.size(), boxes.size());
}

TEST(SpaceTree, RefusesByItsRulesAndChangesNothing) {
  LocalGridModel model;
  PRJTransfObj &first = model.addBlock("First", {1, 1, 1}, {4, 4, 4}), &other = model.addBlock("Other", {}, {1, 1, 1});
  // By default a space may have the box and even the creator of the one around it. One rule
  // refuses the same creator, another the same box whoever made it. The third does not stand in
  // the way here.
  const struct {
    PRJTransfObj* creator;
    PlaceRules rules;
    bool accepted;
  } cases[] = {{&first, {}, true},
               {&other, {.refuseSameCreator = true}, true},
               {&first, {.refuseSameCreator = true}, false},
               {&other, {.refuseSameBox = true}, false},
               {&other, {.requireDecomposable = true}, true}};
  for (const auto& [creator, rules, accepted] : cases) {
    GridRun run(model.input());
    GridSpace& around = makeSpace(run, first.getGlobalBox(), &first);
    GridSpace& inside = makeSpace(run, {2, 3, 2, 3, 2, 3}, &other);
    insertSpace(*run.root, around);
    insertSpace(*run.root, inside);
    GridSpace& same = makeSpace(run, first.getGlobalBox(), creator);
    EXPECT_EQ(insertSpace(*run.root, same, rules), accepted);
    EXPECT_THAT(run.root->children, ElementsAre(&around));
    // An accepted space slips in between the two and takes over the inner one. A refused one
    // leaves the inner one where it was.
    EXPECT_THAT(around.children, ElementsAre(accepted ? &same : &inside));
    EXPECT_EQ(inside.enclosing, accepted ? &same : &around);  // it goes on down like any other
  }
}

TEST(SpaceTree, LosesGridsThatAddNoLine) {
  LocalGridModel model;
  PRJTransfObj& useless = model.addBlock("Useless", {1, 1, 1}, {6, 6, 6});
  PRJTransfObj& useful = model.addBlock("Useful", {2, 2, 2}, {2, 2, 2});
  PRJTransfObj& same = model.addBlock("Same", {2, 2, 2}, {2, 2, 2});
  model.constrain(useful, 10);
  // The domain has all lines that the first grid needs.
  model.addBlock("X", {2, 8, 8}, {2, 1, 1});
  model.addBlock("Y", {8, 2, 8}, {1, 2, 1});
  model.addBlock("Z", {8, 8, 2}, {1, 1, 2});
  LocalGridRun run(model.input(), {&useless, &useful});
  // Has the same box as Useful and thus nothing to add to it, although another object made it.
  GridSpace& twin = makeSpace(run, run.spaces[1]->box, &same);
  insertSpace(*run.root, twin);
  for (int i = 1; i < 100; ++i) run.rootLines.insertPoint({i * 0.1, i * 0.1, i * 0.1});
  layRootLines(run);
  const GridSpace& ends = startSpaceLines(run);
  // Lines are filled in between the key points, so these have to exist first. Both steps work with
  // the same end lines.
  generateKeyPoints(*run.root, ends, Siblings::apart);
  generateLines(*run.root, ends, Siblings::apart);

  EXPECT_TRUE(removeRemovableGrids(run));
  // Useful moves up to the root when the grid around it goes, and its twin inside disappears as
  // well.
  EXPECT_THAT(run.root->children, ElementsAre(run.spaces[1]));
  EXPECT_THAT(run.spaces[1]->children, IsEmpty());
  EXPECT_EQ(run.spaces[0]->enclosing, nullptr);
  EXPECT_THAT(run.root->objects, testing::Contains(&useless));
  EXPECT_EQ(useless.grid.space, run.root);
  // One call removes whatever can go, so a second one finds nothing and says so.
  EXPECT_FALSE(removeRemovableGrids(run));
}

TEST(SpaceTree, ReplacesSpacesThatWereCutByTheirParts) {
  LocalGridModel model;
  PRJTransfObj& block = model.addBlock("Block", {1, 1, 1}, {4, 4, 4});
  LocalGridRun run(model.input(), {&block});
  GridSpace& whole = *run.spaces[0];
  GridSpace& low = makePart(whole, {1, 3, 1, 5, 1, 5}, GridSpace::atomic);
  GridSpace& high = makePart(whole, {3, 5, 1, 5, 1, 5}, GridSpace::atomic);
  // A part of a part. It still gets the block as its creator and object, and it ends up below the
  // low half because it lies within it.
  GridSpace& shared = makePart(low, {2, 3, 1, 5, 1, 5}, GridSpace::intersection);
  for (GridSpace* part : {&low, &high, &shared}) {
    EXPECT_EQ(part->creator, &block);
    EXPECT_THAT(part->objects, ElementsAre(&block));
    EXPECT_TRUE(insertSpace(*run.root, *part));
  }
  EXPECT_THAT(whole.children, ElementsAre(&low, &high));

  // What joins the space joins its parts, and leaves them with it.
  PRJTransfObj& late = model.addBlock("Late", {1, 1, 1}, {1, 1, 1});
  // The object reaches the shared part through the low half, so passing it on has to go down
  // through all levels of parts.
  whole.attachObject(late, whole);
  EXPECT_THAT(shared.objects, ElementsAre(&block, &late));
  // An object belongs to one space at a time. Joining the root takes it out of the whole block and
  // its parts.
  run.root->attachObject(late, *run.root);
  EXPECT_THAT(shared.objects, ElementsAre(&block));

  // The mark is what makes the rebuilding leave this space out. Its parts then hang directly from
  // the root, and the mark itself remains.
  whole.cut = GridSpace::wasCut;
  EXPECT_TRUE(rebuildSpaceTree(run));
  EXPECT_THAT(run.root->children, testing::UnorderedElementsAre(&low, &high));
  EXPECT_THAT(low.children, ElementsAre(&shared));
  EXPECT_EQ(whole.enclosing, nullptr);
  EXPECT_EQ(whole.cut, GridSpace::wasCut);
}

TEST(SpaceTree, TakesLinesOfRegionsInWhatWasCut) {
  LocalGridModel model;
  const auto region = makeCuboid<PRJRegionCuboid>("Region", {3, 2, 2}, {1, 1, 1});
  // The region is not added to the model, so its box is set here by hand.
  region->resetInflationBox();
  GridRun run(model.input());
  for (const double line : {1.0, 2.0, 3.0, 5.0}) run.rootLines.insertPoint({line, line, line});
  run.keySpace = &run.makeSpace(run.rootLines);
  GridSpace& cutter = makeSpace(run, {1, 3, 1, 5, 1, 5});
  GridSpace& cut = makeSpace(run, {2, 5, 1, 5, 1, 5});
  // What is left of the cut space begins at 3, where the cutter ends. The region in it touches
  // that face and spans 2 to 3 on the second axis, so the cutter has to take these two lines.
  GridSpace& rest = makePart(cut, {3, 5, 1, 5, 1, 5}, GridSpace::atomic);
  for (GridSpace* space : {&cutter, &cut, &rest}) insertSpace(*run.root, *space);
  rest.objects.push_back(region.get());
  cutter.cutTargets.push_back(&cut);
  takeOverAbuttingRegionKeyPoints(run);
  EXPECT_THAT(positionsOf(cutter.axes[1]), ElementsAre(2, 3));

  EXPECT_TRUE(rest.mergeAxesAndCheckBounds(cutter, false));
  EXPECT_FALSE(rest.boundaryMismatch);
  // The flag makes the difference: the same lines are merged as before, but now the ends at 1 and
  // 5 are checked against the cutter's 2 and 3.
  rest.mergeAxesAndCheckBounds(cutter, true);
  EXPECT_TRUE(rest.boundaryMismatch);  // there are no lines at its ends
  discardDescendants(*run.root);
  EXPECT_THAT(run.root->children, IsEmpty());
  // The space is no longer in the tree, which is reported and does no harm.
  EXPECT_FALSE(removeDescendant(rest));
}

// Many grids on top of one another, of which some are refused and others add nothing.
TEST(SpaceTree, MakesTheSameGridOfALargeModelEachTime) {
  LocalGridModel model;
  // A fixed seed, so that the model does not change from one execution to the next.
  std::mt19937 random(7);
  std::uniform_int_distribution<int> place(0, 8), size(1, 4), cells(1, 6);
  std::vector<PRJTransfObj*> blocks;
  for (int i = 0; i < 150; ++i) {
    const Vector3D position(place(random), place(random), place(random)), extent(size(random), size(random), 1);
    blocks.push_back(&model.addBlock(std::to_string(i).c_str(), position, extent));
    model.constrain(*blocks.back(), cells(random));
  }
  for (const int version : {1, 2, 4, 5, 6}) {
    std::vector<std::string> grids;
    // Both rounds use the same blocks but a new run, so a result that depended on addresses or on
    // leftovers of the first round could show up as a difference.
    for (int round = 0; round < 2; ++round) {
      GridInput input = model.input();
      input.griddingVersion = version;
      input.quiet = true;
      LocalGridRun run(input, blocks);
      rebuildSpaceTree(run);
      std::ostringstream grid;
      try {
        run.layLines();
        removeRemovableGrids(run);
      } catch (const GridBuildError& error) {  // two grids that overlap
        // A failure is a result, too: the second round has to stop with the same message and leave
        // the same tree.
        grid << error.what();
      }
      for (const GridSpace& space : preorder(*run.root)) grid << space.getCreatorPath() << '\n' << space.axes[0];
      grids.push_back(grid.str());
    }
    EXPECT_EQ(grids[0], grids[1]) << version;
  }
}

}  // namespace
