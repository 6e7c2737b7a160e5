// A finished grid. The root covers the solution domain; every local grid lies in another one, its parent, to any depth.
// Each has its own lines in the three directions, and the solver works on the finest cells of the tree.
//
//   const std::unique_ptr<PRJGrid> grid = calculateGrid(input);
//   for (const PRJGrid& each : grids(*grid)) std::cout << each.gridId << ": " << each.getNumCells(1) << " cells\n";
//
// Directions are 1 x, 2 y, 3 z. Lines count from 0. Cell i lies between the lines i - 1 and i, so cells count from 1.
// Where a local grid ends inside its parent it has two more lines beyond its face, so that the solver finds neighbours
// for its outer cells; the interior is what lies between the faces. Ranges of cells name their first and last one.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <iosfwd>
#include <memory>
#include <optional>
#include <ranges>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "grid/GridAspectRatio.h"
#include "grid/PRJKeyPointList.h"
#include "model/GeomGridInterface.h"
#include "model/PRJEntity.h"

class PRJGridPatch;
class PRJTransfObj;

namespace zyndata {
class DataSet;
}

// A box whose cells are asked for: a region, or the face of one.
struct TaggedBox {
  enum Tag : uint32_t { region, face };

  ZYNDoubleBox box;
  uint32_t tag = region;
};

class PRJGrid final : public PRJEntity, public GeomGridInterface {
 public:
  explicit PRJGrid(PRJKeyPointList lines);
  // The lines of a grid file, and what may follow them: the number of sub-grids, these with the same layout, and a
  // substitute. The file of a sub-grid says where there are lines beyond its faces (`carriesBoundaryFlags`). What is
  // missing or cannot be read ends the tree. Lines that were left out on reading are no longer switched off.
  PRJGrid(const LineSource& file, GridFilePoints points, bool carriesBoundaryFlags);
  PRJGrid(const PRJGrid&) = delete;
  PRJGrid& operator=(const PRJGrid&) = delete;
  ~PRJGrid() override;

  int gridId = 0;          // 0 for the root, then by depth
  uint32_t level = 0;      // how deep its space lay when the grid was made
  ZYNSerial sourceSerial;  // of the object whose grid it is; null for the root
  bool automatic = false;  // asked for by no user
  bool locked = false;     // its connectivity is read as it stands
  void setCreator(const PRJTransfObj& creator, bool isAutomatic = false);  // its serial and name become the grid's
  ZYNSerial getSourceSerial() const override { return sourceSerial; }

  // --- The tree

  PRJGrid& addSubgrid(std::unique_ptr<PRJGrid> grid);  // this grid becomes its parent
  const std::vector<std::unique_ptr<PRJGrid>>& getSubgrids() const { return subgrids_; }
  std::vector<std::unique_ptr<PRJGrid>> takeSubgrids();  // leaves none
  PRJGrid* getParent() const { return parent_; }
  const PRJGrid& getRoot() const;
  bool isWithinGrid(const PRJGrid& other) const;  // it is that grid, or lies in it, by their ids
  PRJGrid* findGridByName(std::string_view name);
  int countGrids() const;
  int countFlaggedGrids() const;  // the automatic ones

  // One grid that stands for the whole tree where only one can be used: it has the lines of all. Without local grids
  // that is the grid itself.
  PRJGrid& getSubstitute() { return substitute_ ? *substitute_ : *this; }
  const PRJGrid& getSubstitute() const { return substitute_ ? *substitute_ : *this; }
  void setSubstitute(std::unique_ptr<PRJGrid> substitute) { substitute_ = std::move(substitute); }
  void makeSubstitute();  // of the lines as they are now

  // --- The objects that the application has given to this grid. Each knows it, until one of them goes.

  void addObject(PRJTransfObj& object);  // which leaves the grid that it had
  void forget(PRJTransfObj& object) override;
  void clearObjects();                            // of the whole tree
  std::vector<PRJTransfObj*> getObjects() const;  // in the order in which they came

  // --- Lines and cells

  const PRJKeyPointList& getLines() const { return lines_; }
  PRJKeyPointList& getLines() { return lines_; }
  void setLines(PRJKeyPointList lines) { lines_ = std::move(lines); }
  const PRJGridList* getGridList(int direction) const;  // null for a direction that does not exist
  bool hasBoundary(int direction, Side side) const;     // whether there are lines beyond that face

  int getNumCells(int direction) const override;  // of x for a direction that does not exist
  int getNumInteriorCells(int direction) const;
  // Positions in metres; 0 in a direction that does not exist. Past the end they are those of the last line.
  double getLinePosition(int line, int direction) const override;
  float getCellStart(int cell, int direction) const;
  float getCellCentre(int cell, int direction) const;
  Vector3D getNodePosition(int i, int j, int k) const;       // where three lines cross
  Vector3D getCellCentrePoint(int i, int j, int k) const;    // of a cell
  std::vector<float> getLinePositions(int direction) const;  // of the interior
  ZYNDoubleBox getBox() const;                               // of the interior
  bool containsPosition(int direction, float position) const;

  // For each direction the line nearest to a point, and the first one above it; -1 where there is none.
  std::array<int, 3> findNearestLineIndices(const Vector3D& point) const;
  std::array<int, 3> findPointIndicesAbove(const Vector3D& point) const;

  PRJGridList::Cell getSmallestCellSize(int direction) const;  // of the tree
  PRJGridList::Cell getLargestCellSize(int direction) const;   // of this grid
  // Of the tree: the interior cells of each grid that no sub-grid covers.
  std::int64_t countCells();
  std::int64_t getNumCellsTotal() const { return numCellsTotal_; }  // as last counted
  // Calls `visit(grid, i, j, k)` for every cell of the tree that no finer grid covers, row by row.
  template <class Visit>
  void forEachFinestCell(Visit visit) const;

  bool hasKeyPointAt(int direction, float position) const;
  struct KeyPointOwner {
    ZYNSerial grid, point;  // the objects that the grid and the line go back to
    int gridId;
  };
  std::optional<KeyPointOwner> getKeyPointOwner(int direction, float position) const;  // in the tree, parents first
  bool hasUnownedKeyPoints() const;

  // Switch lines off, here and in the whole tree. Grids that were read without such lines stay as they are.
  void deactivatePointsAt(int direction, float position);
  void deactivateAllPoints(int direction);
  void insertGridLine(int direction, float position);  // wherever it lies inside a grid of the tree
  bool canApplyGridPatch(const PRJGridPatch& patch) const;

  // --- Boxes in cells

  // The cells that a box covers, not valid when there are none. A flat box lies on the high side of its cells. At the
  // low end of the grid that is the first cell, or with `FaceIndex::ofLine` 0.
  enum class FaceIndex { ofCell, ofLine };
  ZYNIntBox getObjectCellRange(const ZYNDoubleBox& box, FaceIndex face = FaceIndex::ofCell) const;
  ZYNIntBox getObjectCellBox(const ZYNDoubleBox& box) const;  // the lines around these cells
  ZYNIntBox getRegionCellBox(const TaggedBox& region) const;  // a face is named from the cell above it
  ZYNDoubleBox getCellBoxExtent(const ZYNIntBox& cells) const;
  ZYNDoubleBox getObjectCellExtent(const ZYNDoubleBox& box) override;

  // --- Where objects lie. `side` says what a flat box may not lie on: 1 the first cells, 3 the last ones, 0 neither.

  bool cellsContainBox(const ZYNDoubleBox& box, int side) const;
  bool objectFitsCells(const ZYNDoubleBox& box) const;  // with a cell around it, except at the end of the domain
  enum class Flat { asVolume, asFace };                 // sharing a face is enough for a flat box, or for any
  bool boxOverlapsCells(const ZYNDoubleBox& box, Flat counts = Flat::asVolume) const;
  bool boundaryCutsBox(const ZYNDoubleBox& box, int side) const;
  bool boundaryOrSubgridCutsBox(const ZYNDoubleBox& box) const;  // that of a local grid: this one, or one right in it
  bool boxMeetsGridBoundary(const ZYNDoubleBox& box) const;      // or that of a grid in it
  bool isCutByPlane(const Vector3D& point, const Vector3D& normal) const;

  // The innermost grid; null outside this one.
  const PRJGrid* findSubgridAt(float x, float y, float z) const;
  PRJGrid* findGridOfObject(PRJTransfObj& object);
  // Of several sub-grids that contain a box, the last one.
  PRJGrid* findSubgridHoldingObject(const ZYNDoubleBox& box, int side) override;
  std::vector<GeomGridInterface*> collectSubgridsHoldingObject(const ZYNDoubleBox& box, int side) override;
  bool ownsObjectGrid(PRJTransfObj& object) const;  // the object's grid has this one in it, and the object reaches here

  // --- Comparing

  // Whether both trees are the same to the solver, which knows nothing of lines that are switched off.
  bool matchSolverGrid(const PRJGrid& other) const;
  friend bool operator==(const PRJGrid& a, const PRJGrid& b) { return a.lines_ == b.lines_; }

  // The largest width of one direction over the smallest of another one, of whichever grid of the tree has most of it.
  // Pairs 1 to 6 are z/x, y/x, x/z, x/y, z/y and y/z; any other answers 1.
  float getAspectRatio(int pair) const;
  double getMaxAspectRatio() const;
  GridAspectRatio findWorstAspectRatio() const;  // not valid when no width is above another

  // Shows the present grid in the settings of the system grid, or in a summary.
  void fillDataSet(zyndata::DataSet& set) const;

  // --- Texts for developers

  std::ostream& print(std::ostream& out) const override;  // the extents of its lines
  void printTree(std::ostream& out) const;                // the same for the tree, a line each
  void dumpTree(std::ostream& out) const;                 // with its objects

 private:
  class File;
  bool readTree(File& file, int level);  // false: the file says that it has none

  // The cells from `first` to `last` of a row.
  using VisitRow = std::function<void(const PRJGrid& grid, int first, int last, int j, int k)>;
  void forEachFinestRow(const VisitRow& visit) const;
  PRJGrid* findGridOfBox(const ZYNDoubleBox& own, const ZYNDoubleBox& inDomain);

  PRJKeyPointList lines_;
  GridFilePoints points_ = GridFilePoints::all;  // taken when the lines were read
  PRJGrid* parent_ = nullptr;
  std::vector<std::unique_ptr<PRJGrid>> subgrids_;
  std::unique_ptr<PRJGrid> substitute_;
  std::int64_t numCellsTotal_ = 0;
  std::unordered_map<PRJTransfObj*, std::size_t> objects_;  // with a number that grows
  std::size_t lastObject_ = 0;
};

// The grid and all below it, each before those in it. `Grid` is a PRJGrid, constant or not.
template <class Grid>
auto grids(Grid& root) {
  std::vector<Grid*> list, open{&root};
  while (!open.empty()) {
    Grid* const grid = open.back();
    open.pop_back();
    list.push_back(grid);
    for (const auto& subgrid : grid->getSubgrids() | std::views::reverse) open.push_back(subgrid.get());
  }
  return std::move(list) | std::views::transform([](Grid* grid) -> Grid& { return *grid; });
}

template <class Visit>
void PRJGrid::forEachFinestCell(Visit visit) const {
  forEachFinestRow([&](const PRJGrid& grid, int first, int last, int j, int k) {
    for (int i = first; i <= last; ++i) visit(grid, i, j, k);
  });
}
