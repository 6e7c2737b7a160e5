#include "gridding/ObjectNesting.h"

#include <algorithm>

#include "grid/BoxCover.h"
#include "gridding/GridRun.h"
#include "gridding/SnapshotTree.h"

namespace {

bool sharesVolume(BoxRelation relation) { return relation != BoxRelation::apart && relation != BoxRelation::touching; }

Coverage coverFromLast(const std::vector<GridSpace*>& candidates, const ZYNDoubleBox& box) {
  BoxCover cover(box);
  Coverage coverage;
  for (auto space = candidates.rbegin(); space != candidates.rend() && !cover.left.empty(); ++space) {
    if (cover.take((*space)->getWorkingBox())) coverage.spaces.push_back(*space);
  }
  coverage.complete = cover.left.empty();
  return coverage;
}

}  // namespace

Coverage coverBySpaces(GridSpace& root, const PRJTransfObj& object, const ZYNDoubleBox& box, Root rootCounts) {
  const BoxBounds bounds = boundsOf(box, root.run.rules);
  std::vector<GridSpace*> candidates, waiting{&root};
  while (!waiting.empty()) {
    GridSpace* const space = waiting.back();
    waiting.pop_back();
    for (GridSpace* child : space->findChildrenMeeting(box)) {
      const BoxRelation relation = classifyBoxOverlap(child->grid.bounds, bounds).relation;
      if (child->isLocalized() && sharesVolume(relation)) waiting.push_back(child);
    }
    if (space == &root && rootCounts == Root::leftOut) continue;
    if (space == &object) break;
    candidates.push_back(space);
  }
  return coverFromLast(candidates, box);
}

Coverage coverBySpaces(const std::vector<GridSpace*>& spaces, const ZYNDoubleBox& box) {
  std::vector<GridSpace*> candidates;
  std::ranges::copy_if(spaces, std::back_inserter(candidates), [&](const GridSpace* space) {
    const BoxBounds bounds = boundsOf(box, space->run.rules);
    return space->isLocalized() && sharesVolume(classifyBoxOverlap(space->grid.bounds, bounds).relation);
  });
  return coverFromLast(candidates, box);
}

// --- The smallest space around an object

namespace {

double volumeOf(const GridSpace& space) { return space.getWorkingBox().volume(); }

void placeObject(GridRun& run, const BoxIndex& offered, PRJTransfObj& object) {
  GridSpace& root = *run.root;
  const ZYNDoubleBox inflated = object.getInflatedBox();
  ZYNDoubleBox inside;
  if (!inflated.valid || !root.box.intersectSolid(inside, inflated)) {
    object.grid.axisSpaces.fill(&root);
    return;
  }
  const BoxBounds bounds = boundsOf(inside, run.rules);
  const auto contains = [&](const GridSpace* space) {
    return classifyBoxOverlap(space->grid.bounds, bounds).contains();
  };
  std::vector<GridSpace*> around{&root};
  for (std::size_t i = 0; i < around.size(); ++i) {
    std::ranges::copy_if(around[i]->findChildrenMeeting(inside), std::back_inserter(around), contains);
  }
  for (const std::size_t number : offered.findMeeting(inside)) {
    if (contains(run.inflationSpaces[number])) around.push_back(run.inflationSpaces[number]);
  }

  GridSpace* smallest = object.grid.axisSpaces[0];
  for (GridSpace* space : around) {
    const BoxOverlap overlap = smallest ? classifySpaces(*smallest, *space) : BoxOverlap();
    const bool isSmaller =
        overlap.contains() || (overlap.relation == BoxRelation::partial && volumeOf(*smallest) > volumeOf(*space));
    if (!smallest || isSmaller) smallest = space;
  }
  object.grid.axisSpaces.fill(smallest);
}

}  // namespace

void placeObjects(GridRun& run) { placeObjects(run, run.root->objects, InDomain::placed); }

void placeObjects(GridRun& run, const std::vector<PRJTransfObj*>& objects, InDomain inDomain) {
  if (!run.rules.mayOverlap || !run.rules.row().sinceVersion6) return;
  std::vector<ZYNDoubleBox> boxes;
  for (const GridSpace* space : run.inflationSpaces) boxes.push_back(space->getWorkingBox());
  const BoxIndex offered(boxes);
  for (PRJTransfObj* object : objects) {
    placeObject(run, offered, *object);
    if (inDomain == InDomain::unplaced && object->grid.axisSpaces[0] == run.root) object->grid.axisSpaces.fill(nullptr);
  }
}

// --- All spaces that an object reaches into

namespace {

// The walk down to the spaces that may take something. On its way it learns where the object belongs as a whole.
class NestingWalk {
 public:
  NestingWalk(GridRun& run, const PRJTransfObj& object, const ZYNDoubleBox& box)
      : location(run.root),
        constraint(run.root),
        object_(object),
        bounds_(boundsOf(box, run.rules)),
        rules_(run.rules.row()) {
    if (rules_.sinceVersion6 && object.grid.axisSpaces[0]) constraint = object.grid.axisSpaces[0];
    std::vector<GridSpace*> walk{run.root};
    for (std::size_t i = 0; i < walk.size(); ++i) {
      GridSpace& space = *walk[i];
      for (GridSpace* child : space.findChildrenMeeting(box)) {
        if (descendsInto(*child)) walk.push_back(child);
      }
      if (&space != run.root && mayTake(space)) candidates.push_back(&space);
    }
  }

  GridSpace* location;    // whose grid has the object
  GridSpace* constraint;  // whose cells limit its lines
  std::vector<GridSpace*> candidates;

 private:
  BoxRelation relationTo(const GridSpace& space) const {
    return classifyBoxOverlap(space.grid.bounds, bounds_).relation;
  }
  bool descendsInto(GridSpace& child);
  bool mayTake(const GridSpace& space) const;

  const PRJTransfObj& object_;
  const BoxBounds bounds_;
  const GridRuleRow& rules_;
};

// The relation is that of the child's box to the object's.
bool NestingWalk::descendsInto(GridSpace& child) {
  const BoxRelation relation = relationTo(child);
  if (!sharesVolume(relation)) return false;
  const bool isSame = relation == BoxRelation::same, isAround = isSame || relation == BoxRelation::contains;
  if (rules_.sinceVersion6) {
    const bool bothGrids = child.isLocalized() && constraint->isLocalized();
    const BoxRelation before = relationTo(*constraint);
    if (isAround && bothGrids && (isSame || before == BoxRelation::contains || before == BoxRelation::same)) {
      constraint = location = &child;
    }
    return true;
  }
  if (isSame || (isAround && classifySpaces(*constraint, child).contains())) {
    constraint = &child;
    if (isSame || child.isLocalized()) location = &child;
  }
  return child.isLocalized();
}

bool NestingWalk::mayTake(const GridSpace& space) const {
  if (!space.isLocalized() || space.cut == GridSpace::wasCut) return false;
  const bool isInside = relationTo(space) == BoxRelation::inside;
  return rules_.sinceVersion6 || !isInside || space.creator == &object_ || !space.creator->isDecomposableForGrid();
}

void giveRestToDomain(GridRun& run, const PRJTransfObj& object, const ZYNDoubleBox& box, Coverage& coverage) {
  if (coverage.complete) return;
  coverage.spaces.push_back(run.root);
  if (run.snapshots) run.snapshots->addBoxCuboidByName(box, "nest_objects_failed", object.getName());
}

}  // namespace

const GridSpace& findUndivided(const GridSpace& part) {
  const GridSpace* space = &part;
  while (space->origin) space = space->origin;
  return *space;
}

void nestObject(GridRun& run, PRJTransfObj& object, const ZYNDoubleBox& box) {
  const NestingWalk walk(run, object, box);
  Coverage coverage = coverFromLast(walk.candidates, box);
  const bool presentRules = run.rules.row().sinceVersion6;
  if (presentRules) std::ranges::sort(coverage.spaces, {}, &GridSpace::number);
  giveRestToDomain(run, object, box, coverage);

  GridState& grid = object.grid;
  if (grid.space) grid.space->eraseObject(object);
  grid.space = walk.location;
  grid.axisSpaces.fill(walk.constraint);
  grid.level = walk.location->grid.level;
  const GridSpace* constraint = walk.constraint;
  for (GridSpace* space : coverage.spaces) {
    space->objects.push_back(&object);
    if (!space->origin) continue;
    // What belongs to a space that was cut belongs to its part.
    const GridSpace& undivided = findUndivided(*space);
    const bool holds = classifyBoxOverlap(undivided.grid.bounds, boundsOf(box, run.rules)).contains() &&
                       classifySpaces(*constraint, undivided).contains();
    if (presentRules ? grid.axisSpaces[0] == &undivided : holds) {
      constraint = &undivided;
      grid.axisSpaces.fill(space);
    }
  }
}

void nestObjectLegacy(GridRun& run, PRJTransfObj& object, const ZYNDoubleBox& box, GridSpace*& localized) {
  const BoxBounds bounds = boundsOf(box, run.rules);
  const auto relationTo = [&](const GridSpace& space) { return classifyBoxOverlap(space.grid.bounds, bounds); };
  std::vector<GridSpace*> walk{run.root}, candidates;
  for (std::size_t i = 0; i < walk.size(); ++i) {
    for (GridSpace* child : walk[i]->findChildrenMeeting(box)) {
      const BoxOverlap overlap = relationTo(*child);
      if (!sharesVolume(overlap.relation)) continue;
      walk.push_back(child);
      const bool fits = overlap.relation == BoxRelation::same || !localized || relationTo(*localized).contains();
      if (child->isLocalized() && overlap.contains() && fits) localized = child;
    }
    if (i > 0 && walk[i]->isLocalized() && walk[i]->cut != GridSpace::wasCut) candidates.push_back(walk[i]);
  }
  Coverage coverage = coverFromLast(candidates, box);
  giveRestToDomain(run, object, box, coverage);
  std::ranges::sort(coverage.spaces, {}, &GridSpace::number);

  GridState& grid = object.grid;
  if (!grid.axisSpaces[0]) grid.axisSpaces.fill(run.root);
  if (localized) {
    if (grid.space) grid.space->eraseObject(object);
    grid.space = localized;
  }
  uint32_t deepest = 0;
  for (GridSpace* space : coverage.spaces) {
    if (std::ranges::count(space->objects, &object) == 0) space->objects.push_back(&object);
    if (space->grid.level > deepest) grid.level = deepest = space->grid.level;
    if (space->origin && grid.axisSpaces[0] == &findUndivided(*space)) grid.axisSpaces.fill(space);
  }
}

void placeObjectInPart(PRJTransfObj& object, const ZYNDoubleBox& box) {
  GridSpace *space = object.grid.axisSpaces[0], *owner = object.grid.space;
  if (!space || !owner || !space->run.rules.row().fillsParts) return;
  const BoxBounds bounds = boundsOf(box, space->run.rules);
  std::vector<const GridSpace*> seen;
  for (GridSpace* next = space; next;) {
    space = next;
    seen.push_back(space);
    const auto found = std::ranges::find_if(space->cutters, [&](const GridSpace* cutter) {
      return classifyBoxOverlap(cutter->grid.bounds, bounds).contains() && std::ranges::count(seen, cutter) == 0;
    });
    next = found == space->cutters.end() ? nullptr : *found;
    if (next && next->isLocalized()) owner = next;
  }
  space->attachObject(object, *owner);
}
