/*
 * Checks the walk over grid cells along the sloped face of a solid: which cells lie inside, which
 * the slope cuts, and how much of each is open. Solids are turned, mirrored and scaled within a
 * small grid of equal cells. The results are held against known volumes and areas, against a count
 * of sample points, and against the neighbouring cell, since both cells at a face must see the
 * same open share of it.
 */
#include <gtest/gtest.h>

#include <set>

#include "geometry/PRJSolidInvertedTet.h"
#include "geometry/PRJSolidPrism.h"
#include "geometry/PRJSolidTet.h"
#include "grid/SSSPrismSlopeIterator.h"
#include "model/GeomGridInterface.h"

namespace {

// Equal cells from `corner` on.
struct Grid : GeomGridInterface {
  Grid(const Vector3D& corner, double width, int cells) : corner(corner), width(width), cells(cells) {}
  int getNumCells(int) const override { return cells; }
  // Lines count from 0, but directions and cells from 1: cell n lies between lines n - 1 and n.
  // With corner 0 and width 0.25, cell 4 reaches from 0.75 to 1.
  double getLinePosition(int line, int direction) const override { return corner[direction - 1] + line * width; }
  GeomGridInterface* findSubgridHoldingObject(const ZYNDoubleBox&, int) override { return nullptr; }
  std::vector<GeomGridInterface*> collectSubgridsHoldingObject(const ZYNDoubleBox&, int) override { return {}; }
  ZYNDoubleBox getObjectCellExtent(const ZYNDoubleBox& box) override { return box; }
  ZYNIntBox all() const { return {1, cells, 1, cells, 1, cells}; }

  Vector3D corner;
  double width;
  int cells;
};

using Cell = std::array<uint32_t, 3>;
std::set<Cell> cellsOf(SSSBoxCellIterator& iterator) {
  std::set<Cell> cells;
  while (const CellTriple* const cell = iterator.advance()) cells.insert(cell->cell);
  return cells;
}

// The share of a cell on the side of a plane that its normal points to, counted point by point.
double countOpen(const Grid& grid, const CellTriple& cell, const Vector3D& onFace, const Vector3D& normal) {
  constexpr int steps = 20;
  int open = 0;
  for (int i = 0; i < steps * steps * steps; ++i) {
    const Vector3D at{(i % steps + 0.5) / steps, (i / steps % steps + 0.5) / steps, (i / steps / steps + 0.5) / steps};
    const Vector3D low{cell[0] - 1., cell[1] - 1., cell[2] - 1.};
    open += normal.dot(grid.corner + (low + at) * grid.width - onFace) > 0;
  }
  return open / std::pow(steps, 3);
}

TEST(SlopeIterator, TellsInnerCellsFromThoseThatTheSlopeCuts) {
  Grid grid({0, 0, 0}, 0.25, 4);
  PRJSolidPrism prism;
  for (int quarter = 0; quarter < 4; ++quarter) {
    const auto inside = cellsOf(*prism.createCellIterator(grid.all(), grid));
    const auto cut = cellsOf(*prism.createSlopeCellIterator(grid.all(), grid));
    EXPECT_EQ(inside.size(), 6u * 4);
    EXPECT_EQ(cut.size(), (4u + 3) * 4);  // with those that touch the slope along an edge
    // The right angle starts out in cell {1, 1, 1}. After a quarter turn the slope cuts that cell,
    // and after a half turn it lies outside.
    EXPECT_EQ(inside.contains(Cell{1, 1, 1}), quarter == 0);
    prism.rotateAboutLine({0, 0, 1}, {0.5, 0.5, 0}, 90);
  }
  const struct {
    std::unique_ptr<PRJTransfObj> solid;
    double volume;
  } cases[] = {{std::make_unique<PRJSolidPrism>(), 1. / 2},
               {std::make_unique<PRJSolidTet>(), 1. / 6},
               {std::make_unique<PRJSolidInvertedTet>(), 5. / 6}};
  for (const auto& [solid, volume] : cases) {
    solid->mirror({1, 0, 0}, {0.5, 0, 0});
    const auto cells = solid->createSlopeCellIterator(grid.all(), grid);
    // The sum needs nextCell to stop at wholly open cells too: for the prism, 16 halved cells give
    // 8 / 64 and 24 open ones 24 / 64, together 0.5.
    double open = 0, area = 0;
    while (cells->nextCell()) open += cells->getOpenVolumeFraction() / 64, area += cells->getCutFaceArea();
    EXPECT_NEAR(open, 1 - volume, 1e-3);
    // The prism's slope is a rectangle of 1 by sqrt(2). The other two solids have a triangle with
    // three sides of sqrt(2), whose area is sqrt(0.75).
    EXPECT_NEAR(area, volume == 0.5 ? std::sqrt(2) : std::sqrt(0.75), 1e-9);
  }
}

TEST(SlopeIterator, CountsACellOnceThatTheSlopeOnlyTouches) {
  Grid grid({0, 0, 0}, 0.25, 4);
  PRJSolidPrism prism;
  for (int eighth = 0; eighth < 8; ++eighth) {  // every other time the slope lies on the faces of cells
    const auto cells = prism.createSlopeCellIterator(grid.all(), grid);
    // In an odd eighth the slope is the plane x = 0.5 or y = 0.5, which is a grid line. A layer of
    // 16 cells taken for the wrong side would shift the sum by 16 / 64 = 0.25.
    double open = 0;
    while (cells->nextCell()) open += cells->getOpenVolumeFraction() / 64;
    EXPECT_NEAR(open, 0.5, 1e-6) << eighth;
    prism.rotateAboutLine({0, 0, 1}, {0.5, 0.5, 0}, 45);
  }
}

TEST(SlopeIterator, KnowsWhatIsOpenHoweverTheSolidIsTurned) {
  for (const double scale : {1., 1e-6}) {  // a solid of a micrometre, a metre away
    const Vector3D place{1, 1, 1}, size{scale, scale, scale};
    // At the small scale the cells are 5e-7 wide beside coordinates near 1, so a fixed tolerance
    // for lengths could swallow whole cells.
    Grid grid(place - size, scale / 2, 6);
    for (const double degrees : {0., -45., 30., 200.}) {
      const std::unique_ptr<SlopedShape> solids[] = {
          std::make_unique<PRJSolidPrism>(EntityRecord{}, place, size),
          std::make_unique<PRJSolidTet>(EntityRecord{}, place, size),
          std::make_unique<PRJSolidInvertedTet>(EntityRecord{}, place, size)};
      for (const auto& solid : solids) {
        solid->rotateAboutLine({0, 0, 1}, place, degrees);
        solid->rotateAboutLine({0, 1, 0}, place, 90);
        const Vector3D onFace = solid->getSlopePlane().getPoints()[0], normal = solid->getGlobalSlopeNormal();
        const auto cells = solid->createSlopeCellIterator(grid.all(), grid);
        EXPECT_EQ(cells->getSlopeAxis(), 1);
        SSSAbstSlopeIterator::Fractions before{};
        while (const CellTriple* const cell = cells->nextCell()) {
          // Sampling sees a plane parallel to a cell face only in steps of 1 / 20, and can be off
          // by half a step, 0.025.
          EXPECT_NEAR(cells->getOpenVolumeFraction(), countOpen(grid, *cell, onFace, normal), 0.03)
              << solid->getTypeCode() << " turned by " << degrees << " in " << *cell;
          // In the first cell of a row, `before` still belongs to the end of another row.
          // Elsewhere it is the left neighbour's, as long as the cells come along x without gaps.
          if ((*cell)[0] > 1) {
            EXPECT_NEAR(cells->getLowFaceFractions()[0], before[0], 1e-6);
          }
          before = cells->getHighFaceFractions();
        }
      }
    }
  }
}

TEST(SSSPrismSlopeIterator, NamesTheFacesThatTheSlopeLeadsThrough) {
  Grid grid({0, 0, 0}, 1, 2);
  const struct {
    Vector3D size;
    Cell cell;
    int kind, first, second;
    double open;
  } cases[] = {{{1.5, 1.5, 1}, {2, 1, 1}, 1, 1, 2, 0.875},  // the solid has a corner of the cell
               {{1.5, 1.5, 1}, {1, 1, 1}, 2, 1, 2, 0.125},
               {{8, 0.75, 1}, {1, 1, 1}, 3, 1, 1, 0.296875}};
  // In the first case the slope is x + y = 1.5 and leaves the solid a triangle of 0.5 * 0.5 / 2 =
  // 0.125 in the cell. In the third it falls from 0.75 to 0.65625 across the cell, so 1 - 0.703125
  // is open.
  for (const auto& [size, cell, kind, first, second, open] : cases) {
    const PRJSolidPrism prism(EntityRecord{}, {0, 0, 0}, size);
    SSSPrismSlopeIterator cells(grid.all(), grid, prism);
    cells.evaluateCell({cell});
    const auto found = cells.classifyCutFaces();
    EXPECT_TRUE(cells.isCellCut());
    EXPECT_EQ(found.kind * 100 + found.firstAxis * 10 + found.secondAxis, kind * 100 + first * 10 + second);
    EXPECT_NEAR(cells.getOpenVolumeFraction(), open, 1e-12);
    EXPECT_FALSE(cells.isLowFaceCut(3) || cells.isHighFaceCut(3));
  }
}

}  // namespace
