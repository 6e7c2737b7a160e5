// The spaces in which the grid generator refines by itself. There are three:
//
//   the root  over the domain, with the cells of the system grid
//   a layer   over the spaces that it refines, its members; it has the lines of all of them
//   a piece   a box that was cut out of a layer; it becomes a member of the next one, and a grid at the end
//
// Each knows which objects and local grids of the user meet it, and has resolved those for which its cells are fine
// enough. Spaces belong to the run, whose `keySpace` has all lines that they can take.
//
//   auto& root = run.makeSpace<GridSpaceAdaptive>(args, strategy, domain);
//   tagging.seedSpace(root);
//   root.buildRootLines();
//   auto& layer = run.makeSpace<GridSpaceAdaptive>(args, strategy, domain);
//   layer.takeMembers({&root}, 1);
//   TaggedCells cells = layer.makeCells();
//   tagging.tagCells(layer, cells);
#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <memory>
#include <vector>

#include "attributes/PRJGridConstraintP.h"
#include "base/Vector3D.h"
#include "geometry/PRJRegionCuboid.h"
#include "gridding/GridSpace.h"
#include "gridding/RefinementRecord.h"
#include "gridding/TaggedCells.h"

struct ClusteringArgs;
struct RefinementStrategy;

// The space of a user's grid, from the record that was made of it.
inline const GridSpace& spaceOf(const RefinementRecord& record) { return static_cast<const GridSpace&>(*record.key); }

class GridSpaceAdaptive : public GridSpace {
 public:
  // The root, or a layer before it takes its members.
  GridSpaceAdaptive(GridRun& run, const ClusteringArgs& args, const RefinementStrategy& strategy,
                    const ZYNDoubleBox& box);
  // A piece of a layer, with its lines. With `keepGridRecords` these include the faces of local grids that are finer
  // than the piece. Its levels follow from what meets it; with `directions`, bits of axes, these alone are refined.
  GridSpaceAdaptive(GridRun& run, const GridSpaceAdaptive& layer, const ZYNDoubleBox& box, bool keepGridRecords,
                    std::uint8_t directions = 0);

  const ClusteringArgs& args;          // outlive the run, as does the strategy
  const RefinementStrategy& strategy;  // of the layer
  int layerLevel = 0;                  // 0 for the root; a piece has that of its layer
  std::array<int, 3> levels{};         // by axis; never above that of the layer
  std::array<double, 3> cellSizes{};   // the largest that it may have, by axis; never above those it was cut from
  std::vector<GridSpaceAdaptive*> members;
  // What meets the space. A local grid that stays whole remains among the others when it is resolved.
  RefinementRecords objectRecords, resolvedObjectRecords, gridRecords, resolvedGridRecords;

  bool isEffective() const { return !resolvedObjectRecords.empty() || !resolvedGridRecords.empty(); }
  bool hasNoRecords() const { return !isEffective() && objectRecords.empty() && gridRecords.empty(); }
  virtual bool isEmpty() const;  // nothing in it asks for more
  int getMaxRecordLevel() const;
  std::uint8_t getTaggedDirections() const;  // along which something asks for more
  // What a record still asks for. A layer has the cells of its members, which are one level coarser.
  std::uint8_t tagsOf(const RefinementRecord& record) const {
    return record.tagsAt(members.empty() ? layerLevel : layerLevel - 1);
  }

  // Each adds those records of the list that meet the space.
  void addObjectRecords(const RefinementRecords& records);
  void addResolvedObjectRecords(const RefinementRecords& records);
  void addGridRecords(const RefinementRecords& records);
  void inheritRecords(const GridSpaceAdaptive& layer);

  // --- A layer

  // Their lines and records become those of the layer.
  void takeMembers(std::vector<GridSpaceAdaptive*> spaces, int level);
  std::vector<GridSpaceAdaptive*> findMembersMeeting(const ZYNDoubleBox& box) const;  // that share volume with it
  TaggedCells makeCells() const;                                                      // without tags

  // --- Lines

  void buildRootLines();
  bool hasCells() const;  // along every axis
  std::array<std::vector<double>, 3> getLinePositions() const;
  std::array<Vector3D, 8> getCellCorners(int i, int j, int k) const;  // counter-clockwise, first those of low z

  // The region cuboid that stands for a piece in the model, with a grid of its own. It brings the constraints for the
  // levels of the piece, so it can live in any assembly; copies of it have none.
  class CreatingObject final : public PRJRegionCuboid {
   public:
    CreatingObject(const char* name, const ZYNDoubleBox& box, const std::array<double, 3>& cellSizes);

   private:
    std::deque<PRJGridConstraintP> constraints_;
  };
  // Only once. The run has to end before the object does.
  std::unique_ptr<CreatingObject> releaseCreatingObject() { return std::move(region_); }

  GridSpace& makeAnother(const ZYNDoubleBox& box) override;

 private:
  void setLevelsAndName(std::uint8_t directions);
  void classifyRecords();
  void addLinesAtOwnFaces(const GridSpace& from);
  void buildLines(const std::vector<GridSpaceAdaptive*>& cutFrom, bool keepGridRecords);
  void addLinesOfRecords(const RefinementRecords& records);
  void addLinesOfGrids(const RefinementRecords& records);
  void addEvenLines();
  void divideTaggedDirections();

  std::unique_ptr<CreatingObject> region_;
  BoxIndex memberBoxes_, objectBoxes_, gridBoxes_;  // of a layer
};

bool sharesVolume(const ZYNDoubleBox& a, const ZYNDoubleBox& b);

// --- For programs: the generator resolves overlaps by `resolveOverlaps` (GridDecomposer.h)

// Of the spaces in another one, those that refine no direction beyond it go, and what was in them moves up.
void removeCoarseSpaces(GridSpaceAdaptive& around);
// Takes apart what overlaps in a run that has such a root. Coarse spaces go before and after that.
void resolveAdaptiveOverlaps(GridSpaceAdaptive& root);
