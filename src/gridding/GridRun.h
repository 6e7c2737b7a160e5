// One grid generation, on the stack of whoever makes a grid. The run owns everything that is made on the way; nothing
// of it goes before the run ends, and however it ends, the model's objects know nothing of it afterwards.
//
//   GridRun run(input);
//   recordObjects(run);
//   nestObjects(run);
//   layRootLines(run);   // now `run.rootLines` has the lines of the domain
#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

#include "grid/GridRules.h"
#include "grid/PRJKeyPointList.h"
#include "gridding/GridInput.h"
#include "gridding/GridSpace.h"
#include "model/PRJTransfObj.h"
#include "records/GridSmoothRecord.h"

// What developers ask of a run through the environment, as it was when the run began.
struct GridSwitches {
  GridSwitches();

  std::optional<bool> clusters;  // the grid is refined by itself or not, whatever the project says
  bool writesStatistics, takesAllKeyLines;
  bool cutsFans, cutsSlopes, cutsPackages;  // with local grids, which otherwise go round them
};

class GridRun {
 public:
  explicit GridRun(const GridInput& input);  // which has a domain
  GridRun(const GridInput& input, const GridRules& rules);
  GridRun(const GridRun&) = delete;
  GridRun& operator=(const GridRun&) = delete;
  ~GridRun();

  // Clears the links of the model's objects to this run's spaces, and no others. The spaces stay.
  void unlinkObjects();

  // Puts regions into the model, below its root. The project's registry does not list them, and they go when the run
  // ends, unless somebody takes them out first.
  PRJAssembly& addToModel(std::unique_ptr<PRJAssembly> clusters);
  std::unique_ptr<PRJAssembly> takeFromModel();  // null when there are none

  // The constructor gets the run before the arguments.
  template <std::derived_from<GridSpace> Space = GridSpace, class... A>
  Space& makeSpace(A&&... arguments) {
    auto space = std::make_unique<Space>(*this, std::forward<A>(arguments)...);
    Space& made = *space;
    made.number = spaces_.size();
    spaces_.push_back(std::move(space));
    return made;
  }
  // Local grids that have left the tree, or never found a place in it.
  std::vector<GridSpace*> listSpacesOutsideTree() const;
  // A line that stands in no list; its address stays.
  const PRJBasePoint& makeLine(PRJBasePoint line) { return lines_.emplace_back(std::move(line)); }
  // Helper regions and their constraints. What is kept first goes last, so a constraint comes before its region.
  template <std::derived_from<PRJEntity> T>
  T& keep(std::unique_ptr<T> helper) {
    T& kept = *helper;
    helpers_.push_back(std::move(helper));
    return kept;
  }

  const GridInput input;
  const GridSmoothRecord smoothing;         // of the input, or of a new project
  const GridSmoothRecord thermalSmoothing;  // of thermal analyses; no largest cell size is below the smallest
  const GridRules rules;
  const GridSwitches switches;
  SnapshotTree* const snapshots;            // of the input: null, or takes the stages as geometry (SnapshotTree.h)
  PRJKeyPointList rootLines;                // of the domain
  GridSpace* root = nullptr;                // over the domain
  GridSpace* keySpace = nullptr;            // has all lines from which local grids choose (SpaceLines.h)
  std::vector<GridSpace*> inflationSpaces;  // offered, and in no tree yet
  // The root, and level by level the local grids, as they stood before spaces of inflation came between them. In this
  // order their faces become lines of the domain: of two faces that are close, the later one moves.
  std::vector<GridSpace*> gridSpaces;
  // The lines of each imported net, by direction (NetLines.h).
  using NetLines = std::array<std::vector<const PRJBasePoint*>, 3>;
  std::unordered_map<const PRJTransfObj*, NetLines> netLines;
  BoxCache boxes;                    // global boxes of objects
  std::int64_t partialOverlaps = 0;  // of spaces, met while they were put into the tree
  int namedSpaces = 0;               // adaptive spaces have numbers in their names
  int sharedSpaces = 0;              // and so have those that two others share

 private:
  std::vector<PRJTransfObj*> listObjects() const;  // of the model

  PRJAssembly* clusters_ = nullptr;
  std::deque<PRJBasePoint> lines_;
  std::vector<std::unique_ptr<PRJEntity>> helpers_;
  std::vector<std::unique_ptr<GridSpace>> spaces_;
};
