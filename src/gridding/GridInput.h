// What a grid run reads from a project. All of it outlives the run.
#pragma once

#include <functional>
#include <memory>

class PRJAssembly;
class PRJComposite;
class PRJDeactiveKeypoints;
class PRJGridPatchList;
class PRJTransfObj;
class SnapshotTree;
struct GridSmoothRecord;

struct GridInput {
  PRJComposite* root = nullptr;  // the user's geometry
  PRJTransfObj* domain = nullptr;
  int griddingVersion = 6;
  bool twoDimensional = false;
  bool quiet = false;             // refused local grids are not reported
  unsigned mostOverlaps = 20000;  // of local grids; a model with more is not gridded
  const GridSmoothRecord *smoothing = nullptr, *thermalSmoothing = nullptr;  // null: those of a new project
  PRJGridPatchList* patches = nullptr;
  PRJDeactiveKeypoints* switchedOff = nullptr;
  SnapshotTree* snapshots = nullptr;  // null: nobody looks at the stages of the run
  // Takes the regions that automatic gridding has made, if it made any. Without it they go with the run.
  std::function<void(std::unique_ptr<PRJAssembly>)> keepClusters;
};
