/*
 * Puts local grids into the tree of spaces one after another and checks where each ends up, when
 * inflation is given up to make room and when a space is refused. LocalGridRun does the inserting
 * in the order of the objects it is given, and its list of spaces keeps that order, with null for
 * a refused one. Further tests compare the search for children that meet a box with a plain scan,
 * and check how the gridding version is decided from the project and the environment.
 */
#include <gmock/gmock.h>

#include <random>
#include <ranges>

#include "gridding/GridEnvironment.h"
#include "gridding/LocalGrids.h"
#include "gridding/SpaceWalks.h"
#include "support/EnvironmentVariable.h"
#include "support/ModelMessages.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

// Version 1 does not let local grids overlap, so a space that does not fit has to shrink or be
// refused.
GridInput firstVersion(LocalGridModel& model) {
  GridInput input = model.input();
  input.griddingVersion = 1;
  return input;
}

TEST(SpaceInsertion, PutsLocalGridsInsideOneAnother) {
  LocalGridModel model;
  PRJTransfObj& middle = model.addBlock("Middle", {2, 2, 2}, {4, 4, 4});
  PRJTransfObj& inner = model.addBlock("Inner", {3, 3, 3}, {1, 1, 1});
  PRJTransfObj& outer = model.addBlock("Outer", {1, 1, 1}, {6, 6, 6});
  PRJTransfObj& beside = model.addBlock("Beside", {7, 1, 1}, {1, 1, 1});
  PRJTransfObj& alsoIn = model.addBlock("Also in", {6, 6, 6}, {1, 1, 1});
  // Outer comes after the blocks that lie in it, so its insertion has to take over Middle and Also
  // in from the root. Beside only shares the face at 7 with it and stays where it was.
  LocalGridRun run(firstVersion(model), {&beside, &middle, &inner, &alsoIn, &outer});
  const auto& [besideSpace, middleSpace, innerSpace, alsoInSpace, outerSpace] =
      std::tie(run.spaces[0], run.spaces[1], run.spaces[2], run.spaces[3], run.spaces[4]);
  EXPECT_THAT(run.root->children, ElementsAre(besideSpace, outerSpace));
  EXPECT_THAT(outerSpace->children, ElementsAre(middleSpace, alsoInSpace));
  EXPECT_THAT(middleSpace->children, ElementsAre(innerSpace));
  // The root has level 0, Outer 1, Middle 2 and Inner 3.
  EXPECT_EQ(innerSpace->grid.level, 3u);

  EXPECT_THAT(listPreorder(*run.root),
              ElementsAre(run.root, besideSpace, outerSpace, middleSpace, innerSpace, alsoInSpace));
  EXPECT_THAT(listPostorder(*run.root),
              ElementsAre(besideSpace, innerSpace, middleSpace, alsoInSpace, outerSpace, run.root));
  EXPECT_THAT(listBreadthFirst(*run.root),
              ElementsAre(run.root, besideSpace, outerSpace, middleSpace, alsoInSpace, innerSpace));
  // Each object belongs to its own grid.
  EXPECT_THAT(innerSpace->objects, ElementsAre(&inner));
  EXPECT_THAT(outerSpace->objects, ElementsAre(&outer));
  EXPECT_THAT(run.root->objects, IsEmpty());
}

TEST(SpaceInsertion, GivesUpInflationWhereBlocksStandApart) {
  LocalGridModel model;
  PRJTransfObj& low = model.addBlock("Low", {1, 1, 1}, {1, 1, 1});
  PRJTransfObj& high = model.addBlock("High", {5, 1, 1}, {1, 1, 1});
  PRJTransfObj& between = model.addBlock("Between", {3, 1, 1}, {1, 1, 1});
  // With inflation Low reaches up to 3.5 and High down to 3.5, while Between itself stands from 3
  // to 4. Room can be made because the solid blocks do not touch.
  model.constrain(low, 1, 1.5f);
  model.constrain(high, 1, 1.5f);
  model.constrain(between, 1, 0.75f);
  const ModelMessages messages;
  LocalGridRun run(firstVersion(model), {&low, &high, &between});
  EXPECT_THAT(messages.all, IsEmpty());
  ASSERT_THAT(run.root->children, ElementsAre(run.spaces[0], run.spaces[1], run.spaces[2]));
  // Both had reached into the block between them.
  const auto along = [&](int i) { return std::pair(run.spaces[i]->box.lo[0], run.spaces[i]->box.hi[0]); };
  EXPECT_LE(along(0).second, along(2).first);
  EXPECT_LE(along(2).second, along(1).first);
  // Inflation by 1.5 would lead to -0.5, but the domain begins at 0.
  EXPECT_EQ(along(0).first, 0);
  // The free side keeps its whole inflation: 6 plus 1.5. Just the side that faces Between has
  // given way.
  EXPECT_EQ(along(1).second, 7.5);
}

TEST(SpaceInsertion, RefusesASpaceThatFindsNoRoomAndChangesNothing) {
  LocalGridModel model;
  PRJTransfObj& around = model.addBlock("Around", {1, 1, 1}, {8, 8, 8});
  PRJTransfObj& small = model.addBlock("Small", {7, 2, 2}, {0.5, 0.5, 0.5});
  PRJTransfObj& first = model.addBlock("First", {2, 2, 2}, {2, 2, 2});
  // Reaches from 3 to 6 and so into the solid part of First, which ends at 4. Giving up inflation
  // cannot help here.
  PRJTransfObj& second = model.addBlock("Second", {3, 3, 3}, {3, 3, 3});
  model.constrain(around, 1, 0.5f);
  model.constrain(first, 1, 0.5f);
  ModelMessages messages;
  LocalGridRun run(firstVersion(model), {&around, &small, &first, &second});
  ASSERT_THAT(run.spaces, ElementsAre(testing::NotNull(), testing::NotNull(), testing::NotNull(), nullptr));
  ASSERT_THAT(messages.all, SizeIs(1));
  EXPECT_EQ(messages.all[0].number, 5u);
  EXPECT_THAT(*messages.all[0].text, HasSubstr("Object <->Second> has not created its localized grid"));
  EXPECT_THAT(*messages.all[0].text, HasSubstr("from object: <->First>"));
  // First still has its inflated box, 2 to 4 with 0.5 on each side, and the next line checks that
  // its axes agree with it.
  EXPECT_TRUE(run.spaces[2]->box.equals(ZYNDoubleBox(1.5, 4.5, 1.5, 4.5, 1.5, 4.5))) << run.spaces[2]->box;
  EXPECT_EQ(run.spaces[2]->axes[0].getHigh(), 4.5f);
  EXPECT_THAT(run.spaces[0]->children, ElementsAre(run.spaces[1], run.spaces[2]));
  // The refused object is not lost: it belongs to the space around it, like an object without a
  // local grid.
  EXPECT_THAT(run.spaces[0]->objects, ElementsAre(&around, &second));

  messages.all.clear();
  // The objects still point to spaces of the first run and have to be released before another run
  // takes them.
  run.unlinkObjects();
  GridInput quiet = firstVersion(model);
  quiet.quiet = true;
  const LocalGridRun again(quiet, {&first, &second});
  EXPECT_THAT(messages.all, IsEmpty());
}

// The first block would have made room for it.
TEST(SpaceInsertion, GivesBackInflationForASpaceThatIsRefused) {
  LocalGridModel model;
  PRJTransfObj& first = model.addBlock("First", {1, 1, 1}, {1, 1, 1});
  PRJTransfObj& refused = model.addBlock("Refused", {2.5, 1, 1}, {3, 1, 1});
  PRJTransfObj& inItsWay = model.addBlock("In its way", {5, 1, 1}, {2, 1, 1});
  model.constrain(first, 1, 1);
  model.constrain(refused, 1, 0.25f);
  const ModelMessages messages;
  // Refused reaches down to 2.25 with its inflation, and First could withdraw from 3 to make room.
  // But Refused also runs into the solid block that begins at 5, so it gets no space, and First
  // has to be back at 3. That takes the order given here, with both others in place before it.
  const LocalGridRun run(firstVersion(model), {&first, &inItsWay, &refused});
  ASSERT_EQ(run.spaces[2], nullptr);
  EXPECT_TRUE(run.spaces[0]->box.equals(ZYNDoubleBox(0, 3, 0, 3, 0, 3))) << run.spaces[0]->box;
  EXPECT_EQ(first.getInflatedBox().hi[0], 3);
  EXPECT_EQ(refused.getInflatedBox().lo[0], 2.25);
}

// The index of children answers what a look at all of them would, however the tree has changed.
TEST(GridSpace, FindsTheChildrenThatMeetABox) {
  LocalGridModel model;
  GridRun run(model.input());
  // The fixed seed repeats the same sequence, so a round that fails can be found again by its
  // number.
  std::mt19937 random(1);
  std::uniform_int_distribution<int> place(0, 8), extent(1, 3), step(0, 5);
  const auto someBox = [&] {
    const double x = place(random), y = place(random), z = place(random);
    return ZYNDoubleBox(x, x + extent(random), y, y + extent(random), z, z + extent(random));
  };
  GridSpace& root = *run.root;
  for (int round = 0; round < 300; ++round) {
    GridSpace* const some = root.children.empty() ? nullptr : root.children[place(random) % root.children.size()];
    // Of six equally likely steps one removes a child, one moves a child, one puts a new space
    // between the root and a child, and three add a space. The tree therefore tends to grow. An
    // empty root can only be added to.
    switch (some ? step(random) : 5) {
      case 0:
        root.removeChild(*some);
        break;
      case 1:
        some->grid.bounds = boundsOf(someBox(), run.rules);
        // The bounds were written directly, so the box has to follow them before anything searches
        // by it.
        some->updateBoxFromBounds();
        break;
      case 2: {
        GridSpace& around = run.makeSpace(someBox(), nullptr, GridSpace::localized);
        root.addChild(around, {some});
        ASSERT_THAT(around.children, ElementsAre(some));
        break;
      }
      default:
        root.addChild(run.makeSpace(someBox(), nullptr, GridSpace::localized));
    }
    // This space never joins the tree. It serves for its box alone.
    const GridSpace& asked = run.makeSpace(someBox(), nullptr, GridSpace::auxiliary);
    const auto meets = [&](const GridSpace* child) {
      return std::ranges::all_of(std::views::iota(0, 3), [&](int i) {
        // Both comparisons include equality, so boxes that merely share a face, an edge or a
        // corner count as meeting.
        return child->box.lo[i] <= asked.box.hi[i] && asked.box.lo[i] <= child->box.hi[i];
      });
    };
    std::vector<GridSpace*> expected;
    std::ranges::copy_if(root.children, std::back_inserter(expected), meets);
    // Compares the order, too: the search has to return children in the order in which the root
    // holds them.
    ASSERT_EQ(root.findChildrenMeeting(asked.box), expected) << round;
  }
}

TEST(GridRules, FollowTheProjectUnlessTheEnvironmentForcesThem) {
  // Each variable that is set costs one message. Version 2 with the first one set does not allow
  // overlap, while 6 with both set does. Values outside the known range end at version 6, but 0
  // comes without overlap and 889 with it.
  const struct {
    int asked;
    bool v10, v11;
    int version;
    bool mayOverlap;
    std::size_t messages;
  } cases[] = {{6, false, false, 6, true, 0},  {1, false, false, 1, false, 0}, {2, true, false, 2, false, 1},
               {1, false, true, 1, false, 1},  {6, true, true, 6, true, 2},    {0, false, false, 6, false, 0},
               {889, false, false, 6, true, 0}};
  for (const auto& [asked, v10, v11, version, mayOverlap, count] : cases) {
    const auto set = [](bool on) { return on ? std::optional<std::string>("") : std::nullopt; };
    const EnvironmentVariable old("V10_GRIDDING", set(v10)), present("V11_GRIDDING", set(v11));
    const ModelMessages messages;
    const GridRules rules = GridEnvironment().decideRules(asked);
    EXPECT_EQ(rules.version, version) << asked;
    EXPECT_EQ(rules.mayOverlap, mayOverlap) << asked;
    EXPECT_EQ(messages.all.size(), count) << asked;
  }
}

}  // namespace
