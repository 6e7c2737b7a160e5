/*
 * A small tree of nested grids serves for many of the checks: counting and finding cells, placing
 * boxes and objects, merging lines into a substitute grid, and reading back text. Cells count from
 * 1 and lines from 0, so cell n lies between lines n - 1 and n. The finer grids carry two border
 * cells beyond each face, which getNumCells includes and getNumInteriorCells leaves out. Grids and
 * objects refer to each other, and either may be destroyed first.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "datasets/SystemGridDataSet.h"
#include "grid/PRJGrid.h"
#include "hostdata/GridSummaryDataSet.h"
#include "support/EvenLines.h"
#include "support/GridLineSupport.h"
#include "support/ModelMessages.h"
#include "support/ModelObjects.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;

// A domain of 10 metres with cells of one metre, in it a finer grid from 2 to 4 and one from 4 to 8, in which there is
// another one from 5 to 6.
struct Tree : testing::Test {
  // Declared first, as the grids below are added to it by their initialisers; large comes before
  // inner for the same reason.
  PRJGrid root{evenLines(0, 10, 10)};
  PRJGrid& small = add(root, "Small", evenLines(2, 4, 4, true));
  PRJGrid& large = add(root, "Large", evenLines(4, 8, 8, true));
  PRJGrid& inner = add(large, "Inner", evenLines(5, 6, 5, true));

  PRJGrid& add(PRJGrid& parent, const char* name, PRJKeyPointList lines) {
    PRJGrid& grid = parent.addSubgrid(std::make_unique<PRJGrid>(std::move(lines)));
    grid.setName(name);
    grid.gridId = root.countGrids() - 1;
    return grid;
  }
};

ZYNDoubleBox cubeBetween(double low, double high) { return {low, high, low, high, low, high, false, 3}; }
ZYNDoubleBox faceAt(double z, double low, double high) { return {low, high, low, high, z, z, true, 3}; }

TEST_F(Tree, AWalkOverTheFinestCellsMeetsEveryPlaceOnce) {
  std::int64_t cells = 0;
  double volume = 0;
  root.forEachFinestCell([&](const PRJGrid& grid, int i, int j, int k) {
    ++cells;
    const ZYNDoubleBox box = grid.getCellBoxExtent({i, i, j, j, k, k, 0, 3});
    volume += box.volume();
    const Vector3D centre = grid.getCellCentrePoint(i, j, k);
    // A failure here ends only this call of the lambda, not the walk.
    ASSERT_EQ(
        root.findSubgridAt(static_cast<float>(centre.x), static_cast<float>(centre.y), static_cast<float>(centre.z)),
        &grid);
  });
  EXPECT_NEAR(volume, 1000, 1e-3);
  // Small replaces 8 root cells by 64 and Large 64 by 512; Inner takes the place of 8 cells of
  // Large with 125. That makes 1621.
  EXPECT_EQ(cells, (1000 - 8 - 64) + 64 + (512 - 8) + 125);
  EXPECT_EQ(root.countCells(), cells);
  EXPECT_EQ(large.getNumCellsTotal(), 512 - 8 + 125);
}

TEST_F(Tree, CellsLieBetweenLinesAndTheInteriorBetweenTheFaces) {
  EXPECT_EQ(small.getNumCells(1), 8);
  EXPECT_EQ(small.getNumInteriorCells(1), 4);
  EXPECT_TRUE(small.getBox().equals(cubeBetween(2, 4)));
  EXPECT_THAT(small.getLinePositions(7), ElementsAre(2, 2.5, 3, 3.5, 4));
  EXPECT_EQ(root.getCellCentre(1, 1), 0.5f);
  EXPECT_EQ(root.getCellStart(1, 2), 0);
  EXPECT_EQ(root.getLinePosition(99, 3), 10);
  EXPECT_EQ(root.getLinePosition(1, 4), 0);
  // The finer grids are searched as well: Inner cuts its metre into five.
  EXPECT_NEAR(root.getSmallestCellSize(1).size, 0.2, 1e-6);
  EXPECT_EQ(root.getLargestCellSize(1).size, 1);
  EXPECT_THAT(root.findNearestLineIndices({1.2, 2.7, 30}), ElementsAre(1, 3, -1));
  EXPECT_THAT(root.findPointIndicesAbove({1.2, 2.7, 30}), ElementsAre(2, 3, 10));
  EXPECT_TRUE(root.containsPosition(1, 10) && !small.containsPosition(1, 1.9f) && !root.containsPosition(0, 1));
}

TEST_F(Tree, TellsTheCellsOfABox) {
  using enum PRJGrid::FaceIndex;
  EXPECT_EQ(root.getObjectCellRange(cubeBetween(2, 4)), ZYNIntBox(3, 4, 3, 4, 3, 4));
  EXPECT_EQ(root.getObjectCellBox(cubeBetween(2, 4)), ZYNIntBox(2, 4, 2, 4, 2, 4));
  EXPECT_EQ(root.getObjectCellRange(faceAt(0, 2, 4)), ZYNIntBox(3, 4, 3, 4, 1, 1, 3, 3));
  EXPECT_EQ(root.getObjectCellRange(faceAt(0, 2, 4), ofLine), ZYNIntBox(3, 4, 3, 4, 0, 0, 3, 3));
  // The extent grows to the cells that the box touches, from 2.2 and 3.8 out to 2 and 4.
  EXPECT_TRUE(root.getObjectCellExtent(faceAt(5, 2.2, 3.8)).equals(faceAt(5, 2, 4)));
  EXPECT_FALSE(root.getObjectCellExtent(cubeBetween(12, 13)).valid);
  // A region's face takes the cell above it: z = 5 gives cell 6, and at 10 there is none left.
  EXPECT_EQ(root.getRegionCellBox({faceAt(5, 2, 4), TaggedBox::face}), ZYNIntBox(3, 4, 3, 4, 6, 6, 3, 3));
  EXPECT_FALSE(root.getRegionCellBox({faceAt(10, 2, 4), TaggedBox::face}).valid);
}

TEST_F(Tree, FindsTheGridThatHoldsABox) {
  // From 5.5 to 7 a box sticks out of Inner, so Large is the finest grid that holds it. A box in
  // no finer grid gets a null pointer, though collecting names the root.
  const struct {
    ZYNDoubleBox box;
    GeomGridInterface* held;
    std::vector<GeomGridInterface*> together;
  } cases[] = {{cubeBetween(2.5, 3), &small, {&small}},
               {cubeBetween(5.2, 5.8), &inner, {&inner}},
               {cubeBetween(5.5, 7), &large, {&inner}},
               {cubeBetween(0, 1), nullptr, {&root}}};
  for (const auto& [box, held, together] : cases) {
    EXPECT_EQ(root.findSubgridHoldingObject(box, 0), held) << box;
    if (held != &large) {
      EXPECT_EQ(root.collectSubgridsHoldingObject(box, 0), together) << box;
    }
  }
  EXPECT_EQ(root.findSubgridHoldingObject(faceAt(2, 2.5, 3), 0), &small);
  // Lying on the boundary of Small counts as being held with 0 as the second argument, but not
  // with 1.
  EXPECT_EQ(root.findSubgridHoldingObject(faceAt(2, 2.5, 3), 1), nullptr);
  EXPECT_TRUE(small.boundaryCutsBox(cubeBetween(3, 5), 0) && !small.boundaryCutsBox(cubeBetween(2.5, 3.5), 0));
  EXPECT_TRUE(root.boundaryOrSubgridCutsBox(cubeBetween(1, 3)) && !root.boundaryOrSubgridCutsBox(cubeBetween(9, 10)));
  EXPECT_TRUE(root.boxMeetsGridBoundary(cubeBetween(4, 5)) && !root.boxMeetsGridBoundary(cubeBetween(8.5, 9)));
  EXPECT_TRUE(root.isCutByPlane({5, 5, 5}, {1, 1, 0}) && !root.isCutByPlane({0, 0, 0}, {1, 1, 1}));
}

TEST_F(Tree, ObjectsAndGridsGoInAnyOrder) {
  auto first = std::make_unique<TestBlock>(), second = std::make_unique<TestBlock>();
  TestBlock last;
  second->translate({5, 5, 5});
  second->setGlobalSize({1, 1, 1}, 0);
  {
    PRJGrid domain(evenLines(0, 10, 10));
    PRJGrid& fine = domain.addSubgrid(std::make_unique<PRJGrid>(evenLines(4, 8, 8, true)));
    fine.gridId = 1;
    for (TestBlock* block : {first.get(), second.get(), &last}) domain.addObject(*block);
    // This block goes before its grid, while second and last outlive the domain, so either side
    // has to drop its link when it is destroyed.
    first.reset();
    EXPECT_THAT(domain.getObjects(), ElementsAre(second.get(), &last));
    EXPECT_EQ(second->findRegionObject(), &fine);
    EXPECT_EQ(domain.findGridOfObject(*second), &fine);
    EXPECT_TRUE(fine.ownsObjectGrid(*second) && !fine.ownsObjectGrid(last));
    // An object belongs to one grid at a time; adding it to root takes it out of the domain.
    root.addObject(last);
    EXPECT_THAT(domain.getObjects(), SizeIs(1));
  }
  EXPECT_EQ(second->grid.holder, nullptr);
  EXPECT_EQ(last.findRegionObject(), &root);
  root.clearObjects();
  EXPECT_EQ(last.findRegionObject(), nullptr);
}

TEST_F(Tree, HasOneGridWithAllLines) {
  EXPECT_EQ(&root.getSubstitute(), &root);
  root.insertGridLine(1, 5.1f);
  root.makeSubstitute();
  EXPECT_THAT(root.getSubstitute().getLinePositions(2),
              testing::Pointwise(testing::FloatEq(), {0.f,  1.f,  2.f,  2.5f, 3.f,  3.5f, 4.f,  4.5f, 5.f, 5.2f, 5.4f,
                                                      5.5f, 5.6f, 5.8f, 6.f,  6.5f, 7.f,  7.5f, 8.f,  9.f, 10.f}));
  // The merged grid has 21 lines in direction 2, hence 20 cells; the line at 5.1 makes one more in
  // direction 1.
  EXPECT_EQ(root.getSubstitute().getNumCells(1), 21);
  EXPECT_EQ(small.getNumCells(1), 8);  // the line lies outside

  const ModelMessages messages;
  add(small, "Empty", PRJKeyPointList(evenLines(2, 3, 0 + 1)));
  small.getSubgrids()[0]->setLines(
      {PRJGridList(std::array{2.f}, 1), PRJGridList(std::array{2.f}, 2), PRJGridList(std::array{2.f}, 3)});
  root.makeSubstitute();
  ASSERT_THAT(messages.all, SizeIs(3));
  EXPECT_EQ(messages.all[0].number, 16u);
}

TEST_F(Tree, SwitchesOnTheLinesThatItNeeds) {
  RecordingCreator chip("Chip");
  PRJKeyPointList lines(evenLines(0, 10, 10));
  lines.getGridList(1).insertKeyPointDefault(&chip, 4.5f);
  PRJGrid grid(std::move(lines));
  grid.deactivatePointsAt(1, 4.5f);
  // A line is there already but switched off, and inserting at its position switches it on again.
  grid.insertGridLine(1, 4.5f);
  EXPECT_TRUE(grid.getGridList(1)->isPointActive(grid.getGridList(1)->findCellIndex(4.5f)));
}

// --- The solver's view, and files

LineSource linesIn(std::istream& text) {
  // The stream is held by reference and must outlive the source.
  return [&](std::string& line) { return static_cast<bool>(std::getline(text, line)); };
}

// The layout is the one that the reading constructor expects: the lines, the number of subgrids,
// the subgrids themselves in the same form, and a 0 for no substitute grid.
std::string textOf(const PRJGrid& grid) {
  std::string text = grid.getLines().toText() + std::to_string(grid.getSubgrids().size()) + '\n';
  for (const auto& subgrid : grid.getSubgrids()) text += textOf(*subgrid);
  return text + "0\n";
}

TEST_F(Tree, IsTheSameWhenItIsReadAgain) {
  root.deactivatePointsAt(1, 9);
  inner.deactivateAllPoints(2);
  std::istringstream text(textOf(root));
  PRJGrid read(linesIn(text), GridFilePoints::active, false);
  EXPECT_EQ(read.countGrids(), 4);
  EXPECT_EQ(read.getNumCells(1), 9);
  EXPECT_TRUE(read.matchSolverGrid(root) && root.matchSolverGrid(read));
  // Without the line at 9 the root has 900 cells, of which 72 give way to Small and Large. Inner
  // has one cell left in direction 2, so 5 * 1 * 5 = 25.
  EXPECT_EQ(read.getNumCellsTotal(), PRJGrid(evenLines(0, 10, 10)).countCells() - 100 - 72 + 64 + 512 - 8 + 25);

  read.deactivateAllPoints(3);  // the file has left out what is off
  EXPECT_TRUE(read.matchSolverGrid(root));
  // What is switched off in the argument does matter, so the match ends here.
  inner.deactivatePointsAt(1, 5.2f);
  EXPECT_FALSE(read.matchSolverGrid(root));
}

TEST(PRJGrid, TakesAFileAsFarAsItGoes) {
  const std::string lines = evenLines(0, 1, 1).toText(), fine = evenLines(0, 1, 1, true).toText();
  // A count far beyond the text yields just the subgrids that can be read, and a word in place of
  // a count is taken as 0.
  const struct {
    std::string rest;
    int grids, cells;
    bool hasSubstitute;
  } cases[] = {{"", 1, 1, false},
               {"2000000000\n" + fine, 2, 1, false},
               {"-1\n" + fine, 1, 0, false},
               {"0\n1\n" + lines, 1, 1, true},
               {"many\n1\n" + lines, 1, 1, true}};
  for (const auto& [rest, count, cells, hasSubstitute] : cases) {
    std::istringstream text(lines + rest);
    const PRJGrid grid(linesIn(text), GridFilePoints::all, false);
    EXPECT_EQ(grid.countGrids(), count) << rest;
    EXPECT_EQ(grid.getNumCellsTotal(), cells) << rest;
    EXPECT_EQ(&grid.getSubstitute() != &grid, hasSubstitute) << rest;
  }

  int read = 0;
  // Each line can pass for a count of one subgrid, so the nesting would go on; the constructor
  // stops at 1000 grids, and the source itself ends after ten million lines.
  const LineSource endless = [&](std::string& line) { return line = "1 1", ++read < 10'000'000; };
  EXPECT_EQ(PRJGrid(endless, GridFilePoints::all, false).countGrids(), 1000);
}

// --- What users read

TEST_F(Tree, NamesTheWorstAspectRatio) {
  const PRJGridList coarse(std::array{0.f, 10.f}, 3);
  root.setLines({root.getLines().getGridList(1), root.getLines().getGridList(2), coarse});
  root.takeSubgrids();
  EXPECT_EQ(root.getAspectRatio(1), 10);
  EXPECT_EQ(root.getAspectRatio(3), 0.1f);
  EXPECT_EQ(root.getAspectRatio(0), 1);
  EXPECT_EQ(root.getAspectRatio(7), 1);
  std::ostringstream text;
  text << root.findWorstAspectRatio() << ", " << GridAspectRatio();
  // The backslashes keep two question marks and an equals sign from being read as a trigraph.
  EXPECT_EQ(text.str(), "Z=0 Z=10 X=0 X=1 => 10, \?\?\?=0 \?\?\?=0 \?\?\?=0 \?\?\?=0 => 1");

  root.countCells();
  zyndata::SystemGridDataSet settings;
  zyndata::GridSummaryDataSet summary;
  root.fillDataSet(settings);
  root.fillDataSet(summary);
  EXPECT_EQ(settings.maximumAspectRatio.value, 10);
  EXPECT_EQ(summary.totalNoOfCells.value, 100);

  PRJGrid empty({PRJGridList(std::array{1.f}, 1), coarse, coarse});
  EXPECT_EQ(empty.getMaxAspectRatio(), 1);
  EXPECT_FALSE(empty.findWorstAspectRatio().valid);
}

TEST_F(Tree, KnowsWhoMadeALine) {
  TestBlock block("Chip");
  inner.setCreator(block);
  inner.getLines().getGridList(2).insert(5.5f, {.isKeyPoint = true, .creator = &block});
  const auto owner = root.getKeyPointOwner(2, 5.5f);
  ASSERT_FALSE(owner.has_value() && owner->gridId == inner.gridId);  // a coarser grid has it, too
  // The name looked up is that of the creator; the grid itself is called Inner.
  EXPECT_EQ(root.findGridByName("Chip"), &inner);
  EXPECT_EQ(root.findGridByName("Nothing"), nullptr);
  EXPECT_EQ(inner.getSourceSerial(), block.getSerial());
  EXPECT_TRUE(inner.isWithinGrid(large) && !inner.isWithinGrid(small));
}

TEST_F(Tree, PrintsItsExtents) {
  std::ostringstream text;
  root.printTree(text);
  EXPECT_THAT(text.str(), HasSubstr("\n        [X : entries=10 first=4.6"));
}

}  // namespace
