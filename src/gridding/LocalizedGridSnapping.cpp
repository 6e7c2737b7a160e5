/*
 * Puts the faces of local grids among the root lines, moves each box to where its faces ended up,
 * and gives up grids that became flat or that touch a kept one where this is disallowed. Grids are
 * handled in the order of the run's list, and each works on the root lines as the ones before left
 * them, so the order decides which of two rivals stays. Reactivation looks lines up by the boxes
 * as they stand, so it finds the snapped lines only once the boxes have been updated.
 */
#include "gridding/LocalizedGridSnapping.h"

#include <algorithm>
#include <string>

#include "base/ModelMessageSink.h"
#include "gridding/GridEnvironment.h"
#include "gridding/GridRun.h"
#include "gridding/GridSpaceAdaptive.h"

namespace {

std::vector<GridSpace*> listLocalGrids(const GridRun& run) {
  // Works on a copy, so the caller's loop keeps its list while grids are given up.
  std::vector<GridSpace*> spaces = run.gridSpaces;
  std::erase_if(spaces, [&](const GridSpace* space) { return space == run.root || !space->isLocalized(); });
  return spaces;
}

void giveUp(GridSpace& space, const std::string& why, const GridSpace* rival = nullptr) {
  std::string text = "Due to minimum cell size, a localized grid was snapped to " + why + "Object <" +
                     space.getCreatorPath() +
                     "> has not created its localized grid: but note that its localizing setting has not been altered.";
  if (rival) text += "Object <" + rival->getCreatorPath() + "> created the localized grid which abutted this one.";
  // Users know nothing of the parts into which their grids are cut, nor of what automatic gridding has made.
  const bool isOfUser =
      space.part == GridSpace::whole && !dynamic_cast<const GridSpaceAdaptive::CreatingObject*>(space.creator);
  // A part of a grid, or one made by automatic gridding, is reported just when a rival is to
  // blame; if it is merely flat, it goes silently. The grid is given up either way.
  if (isOfUser || rival) {
    ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::warning, 5, text.c_str());
  }
  space.giveUpGrid();
}

// Of the grids that a new one touches, the first that was kept. Asked only where grids must not touch.
class KeptGrids {
 public:
  const GridSpace* findTouching(const GridSpace& space) const {
    for (const std::size_t number : boxes_.findMeeting(space.getWorkingBox())) {
      if (classifySpaces(space, *spaces_[number]).touches()) return spaces_[number];
    }
    return nullptr;
  }
  // Both members must grow together, because findTouching uses the number of a box as the place of
  // its space.
  void add(const GridSpace& space) {
    spaces_.push_back(&space);
    boxes_.add(space.getWorkingBox());
  }

 private:
  BoxIndex boxes_;
  std::vector<const GridSpace*> spaces_;
};

// A face so near to the end of the grid around it that no halo fits between them takes the line of that end.
SpaceLimits reachToEnds(SpaceLimits limits, const SpaceLimits& holder) {
  for (int i = 0; i < 3; ++i) {
    // The room is judged in single precision, but the face then takes the exact value of the end,
    // so that both ask for the same line.
    const auto reach = [](double& face, double end) {
      if (!GridSpaceAxis::hasRoomForHalo(static_cast<float>(face), static_cast<float>(end))) face = end;
    };
    reach(limits.box.lo[i], holder.box.lo[i]);
    reach(limits.box.hi[i], holder.box.hi[i]);
  }
  return limits;
}

}  // namespace

void snapToLines(GridRun& run, GridSpace& space, bool keepsMinimumCellSize) {
  const SpaceLimits holder = limitsOf(space.grid.space), own = limitsOf(&space);
  // Without a grid space around it, the grid passes null here and its faces go in unmoved;
  // `holder` is then not used.
  const SpaceLimits* const around = space.grid.space ? &holder : nullptr;
  run.rootLines.addGridSpaceKeyPoints(&space, around ? reachToEnds(own, holder) : own, around, keepsMinimumCellSize);
  // The lines may have taken the faces elsewhere, so the box must follow before snapLocalizedGrids
  // tests the grid.
  space.updateBoxFromBounds();
}

void snapLocalizedGrids(GridRun& run) {
  const bool mayTouch = !GridEnvironment::instance().isAbuttingDisallowed();
  KeptGrids kept;
  for (GridSpace* space : listLocalGrids(run)) {
    snapToLines(run, *space, false);
    // A grid that is given up is not added to the kept ones and so cannot push out a later one. If
    // B touches both A and C, which lie apart, and they come in the order A, B, C, then B goes and
    // A and C stay.
    if (space->isFlat()) {
      giveUp(*space, "zero volume.");
    } else if (const GridSpace* const rival = mayTouch ? nullptr : kept.findTouching(*space)) {
      giveUp(*space, "abut another localized grid. ", rival);
    } else if (!mayTouch) {
      kept.add(*space);
    }
  }
}

void reactivateGridSpaceBounds(GridRun& run, bool report) {
  for (const GridSpace* space : listLocalGrids(run)) {
    for (int i = 0; i < 3; ++i) {
      PRJGridList& list = run.rootLines.getGridList(indexToAxis(i));
      for (const double face : {space->box.lo[i], space->box.hi[i]}) {
        list.reactivateKeyPoint(static_cast<float>(face), report);
      }
    }
  }
}
