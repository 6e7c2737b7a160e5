// One layer of refinement. It lies over its members, the first one over the whole domain and each later one over what
// the layer before has refined, marks the cells that are too coarse, and makes a refined space of every box that holds
// such cells. Tags and boxes last only as long as the layer is refined.
#pragma once

#include <iosfwd>
#include <vector>

#include "gridding/GridSpaceAdaptive.h"
#include "gridding/LayerCutting.h"
#include "gridding/SnapshotTree.h"

class GeometryTagging;

class GridLayer final : public GridSpaceAdaptive {
 public:
  GridLayer(GridRun& run, const ClusteringArgs& args, const RefinementStrategy& strategy,
            const std::vector<GridSpaceAdaptive*>& members, int level);

  // False when nothing is refined.
  bool refine(const GeometryTagging& tagging, bool isLast, std::ostream* statistics = nullptr);
  // Records of objects that the members have resolved go on to the refined spaces, where these cover the whole object.
  void passResolvedRecords();
  bool isEmpty() const override;  // nothing asks for more, in no refined space either

  std::vector<GridSpaceAdaptive*> refined;
  std::vector<GridSpaceAdaptive*> findRefinedMeeting(const ZYNDoubleBox& box) const;  // that share volume with it

  // Of the last cuts.
  std::int64_t boxCount = 0;
  double globalFillRatio = 0;
  bool splitInterrupted = false;

  SnapshotTree::Layer snapshot;  // what it shows of itself, if anybody looks

  // --- For programs: `refine` needs neither

  // Cuts the pieces with that mark where a member ends inside them. Whether there were any.
  bool cutBoxesByMemberFaces(unsigned mark);
  GridCutBoxes makeMemberCutBoxesLinked(const TaggedCells& cells) const;  // with their neighbours

 private:
  std::vector<ZYNDoubleBox> boxesOfMembers() const;
  void cutCells(const TaggedCells& cells, std::ostream* statistics);
  void makeRefinedSpaces(bool isLast);
};
