/*
 * Checks which spaces an object is recorded in, which space limits it, and which spaces its lines
 * reach. Most cases start from two local grids that meet at x = 4. A LocalGridRun places and nests
 * everything in its constructor, so those cases just read the result, while others call single
 * steps on a bare GridRun and must record objects or insert spaces themselves. Objects and spaces
 * point to each other: a space lists its objects, and an object keeps the space that limits it
 * along each axis. The last case lays the cells of a heat sink with two fins.
 */
#include <gmock/gmock.h>

#include "data/TypeCode.h"
#include "gridding/HeatSinkFins.h"
#include "gridding/LocalGrids.h"
#include "gridding/ObjectNesting.h"
#include "gridding/SpaceTree.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// Two local grids side by side, and objects that lie in them in every way.
struct TwoGrids : LocalGridModel {
  // Low covers x from 1 to 4 and High from 4 to 7, both from 1 to 5 in Y and Z, so together they
  // make one box without a gap.
  PRJTransfObj& low = addBlock("Low", {1, 1, 1}, {3, 4, 4});
  PRJTransfObj& high = addBlock("High", {4, 1, 1}, {3, 4, 4});
};

TEST(ObjectNesting, RecordsAnObjectWhereverItReaches) {
  TwoGrids model;
  // A block that shares no more than a face with a grid is not in it, but a flat plate on the face
  // is. An object that reaches past the grids is recorded in the root as well.
  const struct {
    const char* what;
    Vector3D position, size;
    bool inLow, inHigh, inDomain;
  } cases[] = {{"inside one", {2, 2, 2}, {1, 1, 1}, true, false, false},
               {"in both", {3, 2, 2}, {2, 1, 1}, true, true, false},
               {"sticks out", {3, 2, 2}, {2, 1, 5}, true, true, true},
               {"around one", {0.5, 0.5, 0.5}, {3.5, 5, 5}, true, false, true},
               {"touches", {7, 1, 1}, {1, 1, 1}, false, false, true},
               {"plate", {2, 2, 2}, {1, 1, 0}, true, false, false},
               {"plate on the face", {1, 1, 5}, {3, 4, 0}, true, false, false},
               {"beside the domain", {12, 1, 1}, {1, 1, 1}, false, false, true}};
  for (const int version : {5, 6}) {
    for (const auto& [what, position, size, inLow, inHigh, inDomain] : cases) {
      PRJTransfObj& object = model.addBlock(what, position, size);
      GridInput input = model.input();
      input.griddingVersion = version;
      const bool isAround = version == 5 && std::string_view(what) == "around one";  // takes no part of a block's grid
      {
        // The run needs its own scope: its spaces hold pointers to the object, which is removed
        // right after.
        LocalGridRun run(input, {&model.low, &model.high});
        const auto records = [&](const GridSpace* space) { return std::ranges::count(space->objects, &object); };
        EXPECT_EQ(records(run.spaces[0]), inLow && !isAround) << what << version;
        EXPECT_EQ(records(run.spaces[1]), inHigh) << what << version;
        EXPECT_EQ(records(run.root), inDomain) << what << version;
        const bool isInside = inLow && !inHigh && !inDomain;
        // An object is limited by a local grid if it lies wholly in that one. If it is in both or
        // reaches outside, the root limits it.
        EXPECT_EQ(object.grid.axisSpaces[0], isInside ? run.spaces[0] : run.root) << what << version;
      }
      model.root.removeChild(object);
    }
  }
}

TEST(ObjectNesting, KeepsTheConstrainingSpaceInItsOlderForm) {
  TwoGrids model;
  PRJTransfObj& across = model.addBlock("Across", {3, 2, 2}, {2, 1, 1});
  PRJTransfObj& inside = model.addBlock("Inside", {2, 2, 2}, {1, 1, 1});
  LocalGridRun run(model.input(), {&model.low, &model.high});
  GridSpace &low = *run.spaces[0], &high = *run.spaces[1];
  for (PRJTransfObj* object : {&across, &inside}) {
    // The constructor of the run has nested the objects already. Without taking them out again,
    // the checks below would see those records too.
    for (GridSpace* space : {run.root, &low, &high}) space->eraseObject(*object);
    object->grid.axisSpaces.fill(nullptr);
    GridSpace* localized = nullptr;
    nestObjectLegacy(run, *object, object->getGlobalBox(), localized);
    // Set for the object that lies wholly in one grid, and left null for the one in both.
    EXPECT_EQ(localized, object == &inside ? &low : nullptr);
    // In this form the root limits even the inner object along the axes, and its local grid shows
    // in grid.space instead.
    EXPECT_EQ(object->grid.axisSpaces[0], run.root);
    EXPECT_EQ(object->grid.level, 1u);
    EXPECT_THAT(low.objects, Contains(object));
    EXPECT_EQ(std::ranges::count(high.objects, object), object == &across);
  }
  EXPECT_EQ(inside.grid.space, &low);
}

TEST(ObjectNesting, LeavesItsLinesInAllGridsThatItReaches) {
  TwoGrids model;
  model.constrain(model.low, 2);
  model.constrain(model.high, 2);
  model.addBlock("Across", {3, 2, 2}, {2, 1, 5});
  LocalGridRun run(model.input(), {&model.low, &model.high});
  run.layLines();
  // Across reaches from 3 to 5 in X, so one end falls into each grid. Its top at 7 is above both,
  // which end at 5, and goes to the root.
  EXPECT_THAT(positionsOf(run.spaces[0]->axes[0]), Contains(3));
  EXPECT_THAT(positionsOf(run.spaces[1]->axes[0]), Contains(5));
  for (const GridSpace* space : run.spaces) EXPECT_THAT(positionsOf(space->axes[1]), Contains(3));
  EXPECT_THAT(positionsOf(run.root->axes[2]), Contains(7));
}

TEST(ObjectNesting, PlacesObjectsInTheSmallestSpaceAroundThem) {
  TwoGrids model;
  PRJTransfObj& object = model.addBlock("Object", {2, 2, 2}, {1, 1, 1});
  PRJTransfObj& outside = model.addBlock("Outside", {8, 8, 8}, {1, 1, 1});
  GridRun run(model.input());
  recordObjects(run);
  const auto offer = [&](const ZYNDoubleBox& box, GridSpace::Kind kind) -> GridSpace& {
    return run.makeSpace(box, &model.low, kind);
  };
  // The boxes around Object shrink from 125 cubic metres here to 48 for the overlapping one and 8
  // for the region, and each smaller one must win.
  GridSpace& wide = offer({1, 6, 1, 6, 1, 6}, GridSpace::localized);
  GridSpace& overlapping = offer({0, 4, 0, 4, 1, 4}, GridSpace::localized);
  GridSpace& region = offer({1.5, 3.5, 1.5, 3.5, 1.5, 3.5}, GridSpace::auxiliary);
  ASSERT_TRUE(insertSpace(wide) && insertSpace(overlapping));
  findLimitingSpaces(run);
  EXPECT_EQ(object.grid.axisSpaces[2], &overlapping);
  EXPECT_EQ(outside.grid.axisSpaces[0], run.root);
  // A region is found through this list, without being inserted into the tree.
  run.inflationSpaces.push_back(&region);
  findLimitingSpaces(run, {&object, &outside}, InDomain::unplaced);
  EXPECT_EQ(object.grid.axisSpaces[0], &region);
  // With InDomain::unplaced an object that no such space contains gets null, not the root as in
  // the first call.
  EXPECT_EQ(outside.grid.axisSpaces[0], nullptr);
}

TEST(ObjectNesting, FollowsTheCutsUpToVersionThree) {
  for (const int version : {3, 4}) {
    TwoGrids model;
    GridInput input = model.input();
    input.griddingVersion = version;
    GridRun run(input);
    GridSpace& cutter = run.makeSpace(ZYNDoubleBox(1, 6, 1, 6, 1, 6), &model.high, GridSpace::localized);
    run.root->cutters.push_back(&cutter);
    // The search from space to cutter has to end even so.
    cutter.cutters.push_back(run.root);  // goes round in a circle
    run.root->attachObject(model.low, *run.root);
    nestObjectInPart(model.low, model.low.getGlobalBox());
    EXPECT_EQ(model.low.grid.space, version == 3 ? &cutter : run.root);
    // Version 3 moves the object out of the root into the space that cuts it, which contains its
    // whole box. Version 4 leaves it where it was attached.
    EXPECT_EQ(run.root->objects.size(), version == 3 ? 0u : 1u);
  }
}

TEST(ObjectNesting, TellsWhoCoversABox) {
  TwoGrids model;
  LocalGridRun run(model.input(), {&model.low, &model.high});
  GridSpace &low = *run.spaces[0], &high = *run.spaces[1];
  const ZYNDoubleBox across(2, 6, 2, 3, 2, 3), outside(6, 8, 2, 3, 2, 3);
  EXPECT_THAT(coverBySpaces(*run.root, model.low, across, Root::leftOut).spaces, UnorderedElementsAre(&low, &high));
  // The box from 2 to 6 passes from Low to High at 4 with no part left over. The other one goes on
  // to 8, past the end of High at 7, so it needs the root to be complete.
  EXPECT_TRUE(coverBySpaces(*run.root, model.low, across, Root::leftOut).complete);
  EXPECT_FALSE(coverBySpaces(*run.root, model.low, outside, Root::leftOut).complete);
  EXPECT_THAT(coverBySpaces(*run.root, model.low, outside, Root::counts).spaces, ElementsAre(&high, run.root));
  // A space given twice is listed once.
  EXPECT_THAT(coverBySpaces({&low, &high, &low}, across).spaces, ElementsAre(&low, &high));
  // Changes the space for good, so this check must come last.
  high.kind = GridSpace::auxiliary;
  EXPECT_THAT(coverBySpaces({&high}, across).spaces, IsEmpty());
}

// Two fins with a gap of two metres, which wants three cells.
struct Sink : PRJAssembly {
  uint32_t getTypeCode() const override { return TypeCode::heatSink; }
  void applyGridConstraintsToSpace(GridSpace& space) override {
    // Needs both fins as the first two children, in this order.
    PRJTransfObj *const first = children()[0].get(), *const second = children()[1].get();
    layFinCells(space, *this, {.gaps = {{2, first, second}}, .fins = {first, second}, .inGap = 3, .inFin = 2});
  }
};

TEST(HeatSinkFins, HaveTheirCellsInWhicheverDirectionTheSinkIsTurned) {
  for (const bool turned : {false, true}) {
    LocalGridModel model;
    PRJTransfObj& around = model.addBlock("Around", {1, 1, 1}, {8, 8, 8});
    Sink& sink = *model.root.addChild(std::make_unique<Sink>());
    sink.addChild(makeCuboid<PRJSolidCuboid>("Fin 1", {2, 2, 2}, {4, 1, 2}));
    sink.addChild(makeCuboid<PRJSolidCuboid>("Fin 2", {2, 5, 2}, {4, 1, 2}));
    model.constrain(sink, 1);
    // The turn takes y to x = 10 - y, so the gap from 3 to 5 in Y lies from 5 to 7 in X.
    if (turned) sink.rotateAboutLine({0, 0, 1}, {5, 5, 0}, 90);
    LocalGridRun run(model.input(), {&around});
    EXPECT_THAT(run.spaces[0]->objects, Contains(&sink));
    EXPECT_EQ(sink.children()[0]->grid.axisSpaces[0], run.spaces[0]);
    for (int i = 1; i < 100; ++i) run.rootLines.insertPoint({i * 0.1, i * 0.1, i * 0.1});
    run.layLines();
    const GridSpaceAxis& axis = run.spaces[0]->axes[turned ? 0 : 1];
    const float gap = turned ? 5 : 3;
    // Three cells in the gap have two lines between them, and the two cells of a fin have one. The
    // metre below the gap is Fin 1, or Fin 2 once the sink is turned.
    EXPECT_EQ(axis.countPointsBetween(gap, gap + 2), 2) << axis;
    EXPECT_EQ(axis.countPointsBetween(gap - 1, gap), 1) << axis;
  }
}

}  // namespace
