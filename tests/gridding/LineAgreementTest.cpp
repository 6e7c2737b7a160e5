/*
 * Lays grid lines over small models with local grids and checks how the lines of neighbouring,
 * nested and overlapping spaces fit together. Most cases describe blocks and constraints in a
 * model, hand them to a LocalGridRun, which places the spaces in its constructor, then lay the
 * lines and read them from the root and the spaces of the run. The cases for key lines and cell
 * shares build their spaces by hand on a bare GridRun instead, so they must fill rootLines before
 * they make the key space from them. One case takes the whole way through calculateGrid.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "grid/PRJGrid.h"
#include "gridding/CalculateGrid.h"
#include "gridding/KeyLines.h"
#include "gridding/LocalGrids.h"
#include "gridding/PartGrids.h"
#include "gridding/SpaceTree.h"
#include "gridding/SpaceWalks.h"

namespace {

using testing::ElementsAre;
using testing::IsSupersetOf;

// The runs belong to the derived struct, so they are destroyed before the objects and constraints
// of the bases, to which their spaces point.
struct AgreementModel : LocalGridModel {
  // Lines at every twentieth of a metre, from which the local grids can choose.
  LocalGridRun& lay(int version, const std::vector<PRJTransfObj*>& localized) {
    GridInput chosen = input();
    chosen.griddingVersion = version;
    LocalGridRun& run = runs.emplace_back(chosen, localized);
    // From 0.05 to 9.95, which leaves out the ends of the domain at 0 and 10. The points must be
    // in before layLines, which builds the lines of the spaces after those of the root.
    for (int i = 1; i < 200; ++i) run.rootLines.insertPoint({i * 0.05, i * 0.05, i * 0.05});
    run.layLines();
    return run;
  }
  // A deque, because lay hands out references to its runs and a growing vector would move them.
  std::deque<LocalGridRun> runs;
};

// Writes the tree of spaces in preorder as one text, so that two runs can be compared without
// matching their spaces by address.
std::string gridOf(GridRun& run) {
  std::ostringstream text;
  for (const GridSpace& space : preorder(*run.root)) {
    text << space.getCreatorPath() << space.box;
    for (const GridSpaceAxis& axis : space.axes) text << '\n' << axis;
  }
  return text.str();
}

std::vector<float> linesWithin(const GridSpaceAxis& axis, float low, float high) {
  std::vector<float> lines = positionsOf(axis);
  // Lines on either bound stay, so the faces of a block count among its lines.
  std::erase_if(lines, [=](float line) { return line < low || line > high; });
  return lines;
}

// The fine grid needs few further cells to have all lines of the coarse one, which would need many.
TEST(LineAgreement, LetsTheGridThatGainsFewerCellsTakeTheLinesOfTheOther) {
  for (const int version : {3, 4, 5, 6, 888}) {
    AgreementModel model;
    // Coarse ends at x = 3, where Fine begins, and Inner lies within Fine. All share the range
    // from 1 to 3 in Y and Z, so lines can pass from one to the other there.
    PRJTransfObj& coarse = model.addBlock("Coarse", {1, 1, 1}, {2, 2, 2});
    PRJTransfObj& fine = model.addBlock("Fine", {3, 1, 1}, {2, 2, 2});
    PRJTransfObj& inner = model.addBlock("Inner", {3.5, 1.5, 1.5}, {1, 1, 1});
    model.constrain(coarse, 7);
    model.constrain(fine, 20);
    model.constrain(inner, 16);
    const LocalGridRun& run = model.lay(version, {&coarse, &fine, &inner});
    for (const int i : {1, 2}) {
      const auto& [taken, taking, within] =
          std::tie(run.spaces[0]->axes[i], run.spaces[1]->axes[i], run.spaces[2]->axes[i]);
      // Seven even cells over two metres put the second line near 1.571, and the closest root line
      // is 1.55. Steps of a tenth, as twenty cells would have them, go from 1.5 to 1.6.
      EXPECT_THAT(linesWithin(taken, 1, 3), testing::Contains(1.55f)) << version;
      // Seven cells need eight lines and twenty need 21, so a count below twelve shows that the
      // coarse grid did not take the lines of the fine one.
      EXPECT_LT(linesWithin(taken, 1, 3).size(), 12u) << version;
      EXPECT_THAT(linesWithin(taking, 1, 3), IsSupersetOf(linesWithin(taken, 1, 3))) << version;
      // Inner reaches from 1.5 to 2.5 along both axes, so the lines are compared within that range
      // alone.
      EXPECT_THAT(linesWithin(within, 1.5f, 2.5f), IsSupersetOf(linesWithin(taken, 1.5f, 2.5f))) << version;
    }
  }
}

TEST(LineAgreement, LosesGridsThatAddNothing) {
  for (const int version : {5, 6}) {
    AgreementModel model;
    PRJTransfObj& useless = model.addBlock("Useless", {1, 1, 1}, {4, 4, 4});
    PRJTransfObj& useful = model.addBlock("Useful", {6, 6, 6}, {2, 2, 2});
    GridConstraintAttributeRecord beside;
    // A region on the high side of X alone, from 5 to 5.5, and no minimum number of cells for the
    // block itself.
    beside.highSide.inflationMode = 1, beside.highSide.size = 0.5f;
    useless.attachGridConstraint(model.constraints.emplace_back(beside), 1);
    model.constrain(useful, 10);
    LocalGridRun& run = model.lay(version, {&useless, &useful});
    // The run still lists both spaces in the order of the objects; the tree has kept the second
    // alone.
    EXPECT_THAT(run.root->children, ElementsAre(run.spaces[1])) << version;
    EXPECT_THAT(positionsOf(run.root->axes[0]), IsSupersetOf({1.0f, 5.0f, 5.5f})) << version;  // the region stays
  }
}

// Both blocks end at faces of their local grid; the upper one ends at the domain, too.
TEST(LineAgreement, GoesOnWithLinesWhereAnObjectReachesTheFaceOfItsGrid) {
  for (const bool flat : {false, true}) {
    AgreementModel model;
    PRJTransfObj& block = model.addBlock("Block", {2, 2, 2}, {4, 4, 4});
    // AtX starts on the low X face of Block and AtZ on its low Z face, both at 2.
    model.addBlock("AtX", {2, 3.05, 3.55}, {1, 0.5, 0.4});
    model.addBlock("AtZ", {4.05, 4.15, 2}, {0.5, 0.5, 1});
    model.constrain(block, 5);
    GridInput input = model.input();
    input.twoDimensional = flat;
    // Not made by lay, whose even root lines would include 3.05 and 4.05 whether or not an object
    // asks for them.
    LocalGridRun run(input, {&block});
    run.layLines();
    EXPECT_THAT(positionsOf(run.root->axes[1]), IsSupersetOf({3.05f, 3.55f}));
    const std::vector<float> x = positionsOf(run.root->axes[0]);
    // AtZ touches a face across Z, so its X lines go on into the root in three dimensions but not
    // in a flat model. A count of one also rules out doubled lines.
    EXPECT_EQ(std::ranges::count(x, 4.05f), flat ? 0 : 1);
    EXPECT_EQ(std::ranges::count(x, 4.55f), flat ? 0 : 1);
  }
}

TEST(KeyLines, GoToTheNeighboursThatCoverAFaceTogether) {
  LocalGridModel model;
  PRJTransfObj& edge = model.addBlock("Edge", {2, 2.5, 2.5}, {1, 1, 1});
  for (const bool covered : {true, false}) {
    GridRun run(model.input());
    for (int i = 1; i < 100; ++i) run.rootLines.insertPoint({i * 0.1, i * 0.1, i * 0.1});
    // Made from the root lines, so these must be complete by now.
    run.keySpace = &run.makeSpace(run.rootLines);
    const auto addSpace = [&](const ZYNDoubleBox& box) -> GridSpace& {
      GridSpace& space = run.makeSpace(box, run.input.domain, GridSpace::localized);
      run.root->addChild(space);
      return space;
    };
    GridSpace& child = addSpace({2, 5, 2, 5, 2, 5});
    GridSpace& low = addSpace({1, 2, 2, 3, 2, 5});
    // Low covers y from 2 to 3 of the child's face at x = 2. High covers the rest up to 5, or ends
    // at 3.2 and leaves open a part of Edge, which reaches from 2.5 to 3.5.
    GridSpace& high = addSpace({1, 2, 3, covered ? 5 : 3.2, 2, 5});
    child.neighbours = {&low, &high};
    child.objects = {&edge};
    edge.resetInflationBox();
    testing::internal::CaptureStdout();
    addKeyLines(*run.root, child);
    const std::string told = testing::internal::GetCapturedStdout();
    const std::vector<float> ofEdge{2.5, 3.5}, ofChild{2, 5}, ofBoth{2, 2.5, 3.5, 5};
    EXPECT_EQ(positionsOf(high.axes[2]), covered ? ofEdge : std::vector<float>());
    // With the face covered, the lines of Edge go to the neighbours and the root keeps those of
    // the child. Otherwise the root takes all four.
    EXPECT_EQ(positionsOf(run.root->axes[2]), covered ? ofChild : ofBoth);
    // Position 0 means that the output starts with the message; npos means that it is absent.
    EXPECT_EQ(told.find("internal abutting not covered: Edge, 0, "), covered ? std::string::npos : 0u);
  }
}

TEST(PartGrids, GetTheirShareOfTheCells) {
  LocalGridModel model;
  const struct {
    int version;
    double high;
    int cells;  // of three in three metres
    bool isClipped = true;
  } cases[] = {{6, 2, 1}, {6, 2.5, 2}, {6, 4, 3}, {4, 3, 2}, {6, 2.5, 2, false}};
  // The share follows from the length: from 1 to 2.5 is half of the three metres, which makes one
  // and a half cells and must give two.
  for (const auto& [version, high, cells, isClipped] : cases) {
    GridInput input = model.input();
    input.griddingVersion = version;
    GridRun run(input);
    for (int i = 1; i < 100; ++i) run.rootLines.insertPoint({i * 0.1, i * 0.1, i * 0.1});
    run.keySpace = &run.makeSpace(run.rootLines);
    const ZYNDoubleBox whole(1, 4, 1, 4, 1, 4);
    GridSpace& space = run.makeSpace(whole, run.input.domain, GridSpace::localized);
    GridSpace& part = makePart(space, {1, high, 1, 4, 1, 4}, GridSpace::atomic);
    // The part needs both its ends as lines before the stretch between them can be divided.
    part.axes[0].addNearestReferencePoints(std::array{1.0f, static_cast<float>(high)}, run.keySpace->axes[0]);
    // The last case passes no box to clip with and must still get the two cells of the second
    // case.
    part.distributeAxis(whole, 0, {.minimumNumber = 3}, 0, isClipped ? &whole : nullptr);
    EXPECT_EQ(part.axes[0].getNumPoints(), cells + 1) << version << ' ' << high;
  }
}

// What two grids share is laid out for both, and the region below one of them ends a hair above the floor.
TEST(PartGrids, DivideARegionThatEndsBesideALine) {
  LocalGridModel model;
  PRJTransfObj& high = model.addBlock("High", {1, 1, 1.500001}, {1, 1, 1});
  PRJTransfObj& other = model.addBlock("Other", {1.5, 1.5, 1.7}, {2, 2, 1.6});
  model.constrain(other, 7);
  GridConstraintAttributeRecord record;
  // The region reaches 1.5 down from 1.500001 and so ends at 0.000001, not on the floor at 0.
  record.lowSide.inflationMode = 1, record.lowSide.size = 1.5;
  record.lowSide.minimumNumber = 8;
  high.attachGridConstraint(model.constraints.emplace_back(record), 3);
  // calculateGrid chooses the local grids by this state, whereas a LocalGridRun is told its
  // objects.
  high.state.localizedGrid = other.state.localizedGrid = 1;
  const auto grid = calculateGrid(model.input());
  ASSERT_THAT(grid->getSubgrids(), testing::SizeIs(4));
  for (const auto& own : grid->getSubgrids()) {
    // Grids that start above the floor pass unchecked. Those that reach it need nine cells along
    // Z, more than the eight that the region asks for.
    EXPECT_TRUE(own->getBox().lo[2] > 0 || own->getNumInteriorCells(3) >= 9) << own->getBox();
  }
}

TEST(LineAgreement, MakesTheSameGridOfOverlappingChipsEachTime) {
  AgreementModel model;
  std::vector<PRJTransfObj*> chips;
  for (int i = 0; i < 12; ++i) {
    // Chips are 0.9 wide but 0.7 apart, so each overlaps the next by 0.2 in X. In Y they start at
    // 1, 1.5 and 2 in turn, and the last one ends at x = 9.1, still in the domain.
    chips.push_back(&model.addBlock(std::to_string(i).c_str(), {0.5 + i * 0.7, 1 + i % 3 * 0.5, 1}, {0.9, 1, 0.5}));
    model.constrain(*chips.back(), 4 + i % 4);
  }
  for (const int version : {2, 3, 4, 5, 6, 888}) {
    const std::string grid = gridOf(model.lay(version, chips));
    // The first run stays alive in the model, so the spaces of the second lie at other addresses,
    // and an order that depends on pointers could show as a different text.
    EXPECT_EQ(gridOf(model.lay(version, chips)), grid) << version;
  }
}

}  // namespace
