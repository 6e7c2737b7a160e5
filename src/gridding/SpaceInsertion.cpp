#include "gridding/SpaceInsertion.h"

#include <algorithm>
#include <string>
#include <utility>

#include "base/ModelMessageSink.h"
#include "gridding/GridEnvironment.h"
#include "gridding/GridRun.h"
#include "gridding/SpaceWalks.h"
#include "model/GridConstIF.h"

// --- A place in the tree

namespace {

// What becomes of a space among the children of another: it goes into one of them, or stands beside them and takes in
// those that lie inside it.
struct Place {
  GridSpace* into = nullptr;
  std::vector<GridSpace*> inside = {};
  const GridSpace* rival = nullptr;  // both cannot be: refused
  int overlaps = 0;                  // children that it overlaps in part
};

Place findPlace(const GridSpace& parent, const GridSpace& space, const PlaceRules& rules) {
  const bool adopts = (space.isLocalized() || rules.anyKindAdopts) && !space.isFlat();
  const auto isRival = [&](const GridSpace& other) {
    return rules.refuseSameBox || (rules.refuseSameCreator && other.creator == space.creator) ||
           (rules.requireDecomposable && other.creator && !other.creator->isDecomposableForGrid());
  };
  Place place;
  for (GridSpace* child : parent.findChildrenMeeting(space.getWorkingBox())) {
    if (child == &space) continue;
    const BoxOverlap overlap = classifySpaces(*child, space);
    if (overlap.relation == BoxRelation::same && isRival(*child)) return {.rival = child};
    if (overlap.contains() && !child->isFlat()) return {.into = child};
    place.overlaps += overlap.relation == BoxRelation::partial;
    if (overlap.relation == BoxRelation::inside && adopts) place.inside.push_back(child);
    const bool clashes = (rules.refuseOverlap && overlap.relation == BoxRelation::partial) ||
                         (rules.refuseTouching && overlap.touches());
    if (clashes && child->isLocalized() && space.isLocalized() && !place.rival) place.rival = child;
  }
  return place;
}

}  // namespace

bool insertSpace(GridSpace& root, GridSpace& space, const PlaceRules& rules) {
  if (&space == &root) return false;
  for (GridSpace* parent = &root;;) {
    const Place place = findPlace(*parent, space, rules);
    if (place.rival) return false;
    root.run.partialOverlaps += place.overlaps;
    if (!place.into) {
      parent->addChild(space, place.inside);
      return true;
    }
    parent = place.into;
  }
}

// --- Giving up inflation

namespace {

void warn(const std::string& text) {
  ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::warning, 5, text.c_str());
}

PlaceRules rulesOfLocalGrids() {
  return {.refuseOverlap = true, .refuseTouching = GridEnvironment::instance().isAbuttingDisallowed()};
}

// What a new space does to others in order to find its place, and to itself. Unless it is accepted all get everything
// back, and their objects the inflation.
class RoomMaker {
 public:
  RoomMaker() = default;
  RoomMaker(const RoomMaker&) = delete;
  RoomMaker& operator=(const RoomMaker&) = delete;
  ~RoomMaker() {
    for (; !before_.empty(); before_.pop_back()) {
      const auto& [space, bounds, inflates] = before_.back();
      space->grid.bounds = bounds;
      space->updateBoxFromBounds();
      space->creator->grid.inflates = inflates;
    }
  }
  void accept() { before_.clear(); }

  // The space and the children of the other take back their inflation until none overlaps it. The answer is the child
  // with which that cannot be done.
  const GridSpace* makeRoom(const GridSpace& parent, GridSpace& space);

 private:
  using Sides = std::array<std::array<bool, 2>, 3>;  // [axis][low, high]

  bool clashes(const GridSpace& a, const GridSpace& b) const {
    const BoxOverlap overlap = classifySpaces(a, b);
    return overlap.relation == BoxRelation::partial || (rules_.refuseTouching && overlap.touches());
  }
  static Sides findSpareSides(GridSpace& space, const GridSpace& other);
  void retract(GridSpace& space, GridSpace& other);

  struct Before {
    GridSpace* space;
    BoxBounds bounds;
    Sides inflates;  // of its object
  };

  const PlaceRules rules_ = rulesOfLocalGrids();
  std::vector<Before> before_;
};

const GridSpace* RoomMaker::makeRoom(const GridSpace& parent, GridSpace& space) {
  // A space that has shrunk may overlap in part what it contained before.
  for (bool changed = true; changed;) {
    changed = false;
    for (GridSpace* child : parent.findChildrenMeeting(space.getWorkingBox())) {
      if (!child->isLocalized() || !clashes(space, *child)) continue;
      changed = true;
      retract(space, *child);
      if (!clashes(space, *child)) continue;
      retract(*child, space);
      if (clashes(space, *child)) return child;
    }
  }
  return nullptr;
}

// The sides of a space on which its inflation may be what overlaps the other one.
RoomMaker::Sides RoomMaker::findSpareSides(GridSpace& space, const GridSpace& other) {
  using enum IntervalRelation;
  Sides sides{};
  const BoxOverlap overlap = classifySpaces(space, other);
  const ZYNDoubleBox core = space.creator->getCachedGlobalBox(space.run.boxes);
  const BoxOverlap coreOverlap = classifyBoxOverlap(boundsOf(core, space.run.rules), other.grid.bounds);
  if (overlap.relation != BoxRelation::partial || coreOverlap.contains()) return sides;
  for (int i = 0; i < 3; ++i) {
    const IntervalRelation along = overlap.along[i], coreAlong = coreOverlap.along[i];
    if (along != contains && along != overLow && along != overHigh) continue;
    auto& [low, high] = sides[i];
    if (coreOverlap.relation == BoxRelation::inside) {  // shrunk, the space fits into the other one
      low = along != overLow;
      high = along != overHigh;
    } else if (coreAlong == apartLow || coreAlong == touchesLow) {
      low = true;
    } else if (coreAlong == apartHigh || coreAlong == touchesHigh) {
      high = true;
    } else {
      low = along == overLow;
      high = along == overHigh;
    }
  }
  return sides;
}

// Back to the faces of the creating object: on all spare sides when that object lies in the other space, otherwise on
// the side towards the other object where least is lost.
void RoomMaker::retract(GridSpace& space, GridSpace& other) {
  const GridRules& rules = space.run.rules;
  const ZYNDoubleBox core = space.creator->getCachedGlobalBox(space.run.boxes);
  const BoxBounds coreBounds = boundsOf(core, rules);
  const BoxOverlap around = classifyBoxOverlap(other.grid.bounds, coreBounds);
  if (around.relation == BoxRelation::inside) return;

  Sides sides = findSpareSides(space, other);
  if (!around.contains()) {
    const ZYNDoubleBox otherCore = other.creator->getCachedGlobalBox(space.run.boxes);
    const BoxOverlap cores = classifyBoxOverlap(coreBounds, boundsOf(otherCore, rules));
    Sides cheapest{};
    double least = 1e30;
    for (int i = 0; i < 3; ++i) {
      const BoxRelation along = toAxisOverlapCode(cores.along[i]);
      if (along != BoxRelation::apart && along != BoxRelation::touching) continue;
      for (const Side side : {Side::low, Side::high}) {
        const bool high = side == Side::high;
        const double inflation = space.creator->getGridConstraintValue(side, indexToAxis(i), core);
        if (!sides[i][high] || inflation >= least) continue;
        least = inflation;
        cheapest = {};
        cheapest[i][high] = true;
      }
    }
    sides = cheapest;
  }

  before_.push_back({&space, space.grid.bounds, space.creator->grid.inflates});
  for (int i = 0; i < 3; ++i) {
    auto& [low, high] = space.grid.bounds[i];
    const auto& [coreLow, coreHigh] = space.creator->grid.bounds[i];
    if (sides[i][0]) low = std::max(low, coreLow);  // the object may reach out of the domain
    if (sides[i][1]) high = std::min(high, coreHigh);
    for (const bool side : {false, true}) {
      if (sides[i][side]) space.creator->grid.inflates[i][side] = false;
    }
  }
  space.updateBoxFromBounds();
}

bool insertWithoutOverlap(GridSpace& space) {
  const PlaceRules rules = rulesOfLocalGrids();
  RoomMaker room;
  for (GridSpace* parent = space.run.root;;) {
    if (const GridSpace* const rival = space.isLocalized() ? room.makeRoom(*parent, space) : nullptr) {
      if (!space.run.input.quiet) {
        warn("Localized grids overlap  - this is not allowed. Object <" + space.getCreatorPath() +
             "> has not created its localized grid: but note that its localizing setting has not been altered. "
             "Warning - this may be due to loss of inflation.The overlapped grid came from object: <" +
             rival->getCreatorPath() + "> ");
      }
      return false;
    }
    const Place place = findPlace(*parent, space, rules);
    if (place.rival) {
      warn(
          "Localised grids overlap - this is not allowed. To prevent this, an object has not created its localised "
          "grid: but note that its localizing setting has not been altered. The objects which created the grids "
          "are: <" +
          place.rival->getCreatorPath() + "> (still localized) <" + space.getCreatorPath() + "> (delocalized)");
      return false;
    }
    if (!place.into) {
      parent->addChild(space, place.inside);
      room.accept();
      return true;
    }
    parent = place.into;
  }
}

}  // namespace

bool insertSpace(GridSpace& space) {
  GridRun& run = space.run;
  return run.rules.mayOverlap ? insertSpace(*run.root, space, {.refuseSameBox = true}) : insertWithoutOverlap(space);
}

void insertInflationSpaces(GridRun& run) {
  run.gridSpaces = listBreadthFirst(*run.root);
  const bool mayOverlap = run.rules.mayOverlap && run.rules.row().sinceVersion6;
  for (GridSpace* space : std::exchange(run.inflationSpaces, {})) {
    mayOverlap ? insertSpace(*run.root, *space, {.refuseSameBox = true, .anyKindAdopts = true})
               : insertWithoutOverlap(*space);
  }
}

void propagateMinimumCellSizes(GridRun& run) {
  for (GridSpace& space : preorder(*run.root)) {
    for (GridSpace* child : space.children) {
      child->minimumCellSize = space.minimumCellSize;
      for (int i = 0; i < 3 && child->creator; ++i) {
        const GridConstIF* const constraint = child->creator->constraintAlong(indexToAxis(i)).constraint;
        if (constraint && constraint->hasMinimumSize()) {
          child->minimumCellSize[i] = std::min(child->minimumCellSize[i], constraint->getMinimumSize());
        }
      }
      child->grid.level = space.grid.level + 1;
      child->grid.space = &space.getNearestGrid();
      child->grid.axisSpaces.fill(&space);
    }
  }
}
