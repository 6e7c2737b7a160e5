// The lines of a grid in its three directions. Objects, grid spaces, patches and constraints leave their mark here
// before the cells between them are refined.
//
// Directions: 1 x, 2 y, 3 z. The three lists share nothing that changes, so each may be refined by a task of its own.
#pragma once

#include <array>
#include <iosfwd>
#include <span>

#include "base/Vector3D.h"
#include "base/ZYNBox.h"
#include "grid/GridRules.h"
#include "grid/PRJGridList.h"
#include "grid/SpaceLimits.h"

class GridConstIF;

// One for each direction of the room, null where there is none.
using AxisConstraints = std::array<GridConstIF*, 3>;
using AxisLimits = std::array<SpaceLimits, 3>;

class PRJKeyPointList final : public GridCollector {
 public:
  static constexpr uint32_t mostCells = 1 << 30;  // that a constraint can ask for; exact in single precision

  // Key points at the faces of the domain, and at each position.
  PRJKeyPointList(const ZYNDoubleBox& domain, const std::array<float, 3>& tolerances,
                  const KeyPointCreator* creator = nullptr);
  PRJKeyPointList(const std::array<std::span<const float>, 3>& positions, bool carriesBoundaryFlags = false);
  PRJKeyPointList(const PRJGridList& x, const PRJGridList& y, const PRJGridList& z) : lists_{x, y, z} {}
  // As `write` has left them.
  PRJKeyPointList(const LineSource& lines, GridFilePoints points, bool carriesBoundaryFlags = false);
  PRJKeyPointList(OSFile& file, GridFilePoints points, bool carriesBoundaryFlags = false);

  const GridRules& getRules() const { return rules_; }
  void setRules(const GridRules& rules) { rules_ = rules; }

  // Another direction than x and y is z.
  PRJGridList& getGridList(int direction) { return lists_[directionToIndex(direction)]; }
  const PRJGridList& getGridList(int direction) const { return lists_[directionToIndex(direction)]; }
  int getNumPoints(int direction) const;  // 0 for a direction that does not exist

  friend bool operator==(const PRJKeyPointList& a, const PRJKeyPointList& b) { return a.lists_ == b.lists_; }

  // --- Points and faces become key points

  void insertPoint(const Vector3D& position) override;
  void insertKeyPoint(const Vector3D& position, KeyPointCreator* creator, const AxisConstraints& constraints);
  // True when both faces have become new lines.
  bool insertKeyPointPair(KeyPointCreator* creator, float low, float high, int direction, float tolerance);

  // The answer is that of the z faces.
  bool addBoxFaces(const ZYNDoubleBox& box, KeyPointCreator* object) override {
    return addBoxFacesTolerance(box, object, 0);
  }
  bool addBoxFacesTolerance(const ZYNDoubleBox& box, KeyPointCreator* object, float tolerance);

  // The faces of an object that stands in grid spaces: `spaces` has null where it stands in none.
  void addBoxKeyPointsInSpace(const ZYNDoubleBox& box, KeyPointCreator* object, const AxisConstraints& constraints,
                              const std::array<const SpaceLimits*, 3>& spaces);

  // The space's own faces. `holder` is the space that holds it, if any.
  void addGridSpaceKeyPoints(KeyPointCreator* space, const SpaceLimits& limits, const SpaceLimits* holder,
                             bool useMinimumCellSize);

  // --- The lines between two faces

  // Lays out the lines between the faces of a box, which have been inserted before. Where the box is a clipped part of
  // an object, `whole` is the object's box, and the part gets its share of the cells.
  void applyBoxConstraints(const ZYNDoubleBox& box, const AxisConstraints& constraints, const AxisLimits& limits,
                           const ZYNDoubleBox* whole = nullptr);
  void applyBoxConstraints(const ZYNDoubleBox& box, const AxisConstraints& constraints, const SpaceLimits& limits,
                           const ZYNDoubleBox* whole = nullptr);
  void applyBoxConstraints(const ZYNDoubleBox& box, const AxisConstraints& constraints,
                           GridSpace* space) override;  // in gridding/GridSpace.cpp
  void addConstraintInDirection(const ZYNDoubleBox& box, int direction, GridConstIF* constraint,
                                const SpaceLimits& limits);

  // How close a line may come to another: the finest that the space allows, or finer if the constraint asks for it.
  static float constraintTolerance(const SpaceLimits& limits, int direction, const GridConstIF* constraint);

  void applyPatch(const PatchRule& rule, AppliedPatch& applied, int direction);

  // Over the whole extent of a direction: cells of at most a percentage of it, or a number of cells.
  bool refine(int direction, float percent, float minimumGap);
  bool distribute(int direction, int cells, float minimumGap);
  float percentOfExtent(float percent, int direction) const;  // a length; 0 for a direction that does not exist
  void smoothAll();

  // --- The text form: x, y and z one after the other.

  std::string toText() const;
  bool write(OSFile& file) const;
  std::ostream& print(std::ostream& out) const;

  static int directionToIndex(int direction) { return direction == 1 || direction == 2 ? direction - 1 : 2; }

 private:
  void applyConstraint(const ZYNDoubleBox& box, int index, const GridConstIF& constraint, const SpaceLimits& limits,
                       const ZYNDoubleBox* whole);

  std::array<PRJGridList, 3> lists_;
  GridRules rules_;
};

std::ostream& operator<<(std::ostream& out, const PRJKeyPointList& list);

// The share of a number of cells that falls to a part, rounded up.
int scaleCellCount(int cells, float part, float whole);
