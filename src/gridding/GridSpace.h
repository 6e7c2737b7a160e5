// A working region of the grid generator: a box with its own lines in each direction. The root space covers the domain.
// An object with a grid of its own has a space, which becomes a grid at the end; other spaces only lend their box. The
// spaces form a tree. An object is recorded in the innermost space with a grid that contains it.
//
// The run makes and owns all spaces (`GridRun::makeSpace`); every pointer here only looks.
//
// The working box is `grid.bounds`: it follows the faces when these snap onto lines, and spaces are compared by it. The
// next space around this one that gets a grid is `grid.space`.
#pragma once

#include <array>
#include <cstddef>
#include <optional>
#include <string>
#include <vector>

#include "grid/BoxIndex.h"
#include "grid/BoxOverlap.h"
#include "grid/SpaceLimits.h"
#include "gridding/CompositeCutBox.h"
#include "gridding/GridSpaceAxis.h"
#include "model/PRJTransfObj.h"

class GridRun;
class PRJGridPatch;
class PRJKeyPointList;

class GridSpace : public PRJTransfObj {
 public:
  enum Kind { localized, auxiliary };         // gets a grid of its own, or only lends its box
  enum Part { whole, atomic, intersection };  // atomic: cut out of `origin`; intersection: shared by it and another one
  enum Cut { uncut, hasCut, wasCut };         // wasCut also if its grid was rejected

  GridSpace(GridRun& run, const ZYNDoubleBox& box, PRJTransfObj* creator, Kind kind);
  GridSpace(GridRun& run, const PRJKeyPointList& lines);  // auxiliary, with the very lines of the lists

  GridRun& run;
  std::size_t number = 0;  // in the order in which the run made its spaces
  PRJTransfObj* creator;   // whose grid it is; null for helpers
  Kind kind;
  ZYNDoubleBox box;
  std::array<GridSpaceAxis, 3> axes;
  std::array<float, 3> minimumCellSize{};
  GridSpace* enclosing = nullptr;      // not `getParent`, which is a composite
  std::vector<GridSpace*> children;    // without gaps; the operations below change them
  std::vector<GridSpace*> lineOrder;   // the children in the order in which they take lines
  std::vector<GridSpace*> dissolved;   // auxiliary spaces that gave their children away
  std::vector<PRJTransfObj*> objects;  // recorded here

  // Where local grids overlap, they are cut.
  Part part = whole;
  GridSpace* origin = nullptr;
  std::vector<GridSpace*> parts;  // cut out of this one
  CompositeCutBox pieces;         // starts whole, over `box`
  Cut cut = uncut;
  std::vector<GridSpace*> cutters, cutTargets, intersections, intersected, neighbours;
  bool mayBeCut = false, boundaryMismatch = false;

  bool isLocalized() const { return kind == localized; }
  std::string getCreatorPath() const;       // names the space for the user
  void setName(const char* name) override;  // cuts a long one without a word, since no user sees it

  // --- The tree. SpaceWalks.h goes through it, SpaceInsertion.h finds a space its place.

  // The child comes last, or in the place of the first sibling that it takes in. It leaves the space that held it.
  void addChild(GridSpace& child, const std::vector<GridSpace*>& takenIn = {});
  void removeChild(GridSpace& child);
  void removeChildren(const std::vector<GridSpace*>& some);
  void takeChildrenOf(GridSpace& other);
  // The children whose working boxes meet a box, touching included, in their order.
  std::vector<GridSpace*> findChildrenMeeting(const ZYNDoubleBox& box) const;
  GridSpace* findChildContaining(const ZYNDoubleBox& box) const;  // the first that gets a grid
  GridSpace& getNearestGrid();  // itself, or the next space around it that gets a grid
  // The space no longer gets a grid: after `handOverLinks` its objects go to the next grid around it.
  void giveUpGrid();
  void handOverLinks();  // spaces that had it as the next grid around them have the one around it

  // --- Its box

  ZYNDoubleBox getWorkingBox() const;
  void updateBoxFromBounds();  // after the working box has changed: the box, and the extents of axes without lines
  bool isFlat() const;
  bool abutsOnSide(int index, Side side, const GridSpace& other) const;  // the other one lies on that face

  // --- Its objects

  // The object lies in this space; the owner, which gets a grid, records it, and so do the owner's parts.
  void attachObject(PRJTransfObj& object, GridSpace& owner);
  void eraseObject(const PRJTransfObj& object);
  void adoptObjectsOf(const std::vector<const GridSpace*>& others);  // those that it lacks
  void reattachObjects();                                            // to the next grid around this space

  // --- Its lines. It takes them over from other spaces, or chooses from those of `run.keySpace`.

  // Takes the other's lines within its extent. The ends of the space have to be lines then: otherwise the user reads
  // it, and GridBuildError is thrown. True when there are new lines.
  bool distributeAxesAgainst(const GridSpace& other);
  // Takes them although its ends may be no lines.
  bool mergeAxesFrom(const GridSpace& other);
  // With `marks`, a space whose ends are no lines afterwards gets `boundaryMismatch`.
  bool mergeAxesAndCheckBounds(const GridSpace& other, bool marks);
  void addAxisPoints(const GridSpace& other);  // the other's first and last lines, which also become the extent

  // Takes the lines at the faces of another space, or of an object. Those of an object stay as far from other lines
  // as the smallest cell that its constraints, or the space that limits its lines, allow.
  void addNeighbourKeyPoints(const GridSpace& other);
  void addNeighbourKeyPoints(const GridSpace& other, int direction);
  void addConstraintKeyPointsAll(const PRJTransfObj& object);
  void addConstraintKeyPoints(const PRJTransfObj& object, int direction);  // by the space that limits it along x
  // The face of an object may have moved onto a line that this space has left out. It moves back and gets a line there,
  // unless the space has another one close by.
  void addLinesOfMovedFaces(PRJTransfObj& object);

  // Takes the lines of the imported nets that a space has recorded. It may be this one.
  void addNetKeyPoints(const GridSpace& from);

  // Into which cells a stretch is divided. With a size the number does not count.
  struct Cells {
    std::optional<float> maximumSize = {};
    std::optional<uint32_t> minimumNumber = {};
  };
  // Where a region ends along one axis: on a line, if one stands closer than the gap.
  LineInterval findEnds(const ZYNDoubleBox& region, int index, float minimumGap) const;
  // Divides what lies in the box along one axis. Where an object lies in the box only in part, `whole` is its full box,
  // and the cells in the box are its share of the number.
  void distributeAxis(const ZYNDoubleBox& box, int index, const Cells& cells, float minimumGap,
                      const ZYNDoubleBox* whole = nullptr);
  void distributeAxisByNumber(int index, int number, float minimumGap);
  void refineAxis(int index, double percentOfExtent, float minimumGap);
  void applyGridConstraints(PRJTransfObj& object);
  void applyGridPatch(const PRJGridPatch& patch, float minimumGap);

  // The lines around a box, by index. A face that lies on a line takes that line, except with `widened`: then the high
  // one takes the next. `within` limits the search.
  ZYNIntBox computeCellBox(const ZYNDoubleBox& box, bool widened, const ZYNIntBox* within = nullptr) const;

  std::unique_ptr<PRJTransfObj> clone() const override { return nullptr; }
  uint32_t getTypeCode() const override { return 1; }
  ZYNSerial getSourceSerial() const override { return creator ? creator->getSerial() : ZYNSerial(); }
  ZYNDoubleBox getLocalBoundingBox() override { return box; }
  Vector3D getRelativeOrigin() const override { return box.lowerCorner(); }
  void addKeyPoints(float position, int axis, std::optional<Side> side) override;

  virtual GridSpace& makeAnother(const ZYNDoubleBox& box);  // of the same class, for the same creator

 protected:
  // Takes the lines that another space has where an object ends.
  void addLinesAtFaces(const GridSpace& from, const PRJTransfObj& object, int index, float minimumGap);

 private:
  void indexChild(GridSpace& child);
  void propagateObjectToParts(PRJTransfObj& object);

  // Boxes of children by number, with the child of each. What has gone or grown since is passed over.
  BoxIndex childBoxes_;
  std::vector<GridSpace*> boxOwners_;
  // As a child: its rank among its siblings, and its box in the index.
  std::ptrdiff_t rank_ = 0;
  std::size_t boxNumber_ = 0;
  BoxBounds indexedBounds_{};
};

SpaceLimits limitsOf(const GridSpace* space);  // null: outside any space

// How `a` lies to `b`, by their working boxes.
inline BoxOverlap classifySpaces(const GridSpace& a, const GridSpace& b) {
  return classifyBoxOverlap(a.grid.bounds, b.grid.bounds);
}
