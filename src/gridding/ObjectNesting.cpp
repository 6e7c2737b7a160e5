/*
 * Assigns objects to the grid spaces that they reach into. `findLimitingSpaces` first looks for
 * the smallest space around each object and notes it in `axisSpaces`; `nestObjects` later empties
 * the list of the domain and spreads the objects over the tree, where under the newer rules the
 * walk starts from that note. An object may enter the lists of several spaces, which together
 * cover its box, while `grid.space` names the one whose grid has it. What the local spaces leave
 * uncovered falls to the domain. Heat sinks come last, since their children must have been placed
 * before they can be moved.
 */
#include "gridding/ObjectNesting.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

#include "data/TypeCode.h"
#include "grid/BoxCover.h"
#include "gridding/ClusteringReports.h"
#include "gridding/GridRun.h"
#include "gridding/HeatSinkFins.h"
#include "gridding/SnapshotTree.h"
#include "smartparts/GOGenericObject.h"

namespace {

bool sharesVolume(BoxRelation relation) { return relation != BoxRelation::apart && relation != BoxRelation::touching; }

// Later candidates go first, and each takes from what is still left of the box. If the last one
// covers it all, the earlier ones are not even asked. The callers therefore list outer spaces
// before the inner ones that should win. The result runs from the last candidate to the first.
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
      // A child that is not localized ends the descent, so nothing below it can become a
      // candidate.
      if (child->isLocalized() && sharesVolume(relation)) waiting.push_back(child);
    }
    // The root is left out only as a candidate; its children are already waiting at this point.
    if (space == &root && rootCounts == Root::leftOut) continue;
    // The object may itself be a space of this tree. The walk then ends, and neither it nor the
    // spaces still waiting can cover it.
    if (space == &object) break;
    candidates.push_back(space);
  }
  return coverFromLast(candidates, box);
}

// Takes the spaces in the order of the list, without a tree, so where they overlap the later one
// wins.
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

void findLimitingSpace(GridRun& run, const BoxIndex& offered, PRJTransfObj& object) {
  GridSpace& root = *run.root;
  const ZYNDoubleBox inflated = object.getInflatedBox();
  ZYNDoubleBox inside;
  // What has no box, or no solid part in the domain, is limited by the domain itself.
  if (!inflated.valid || !root.box.intersectSolid(inside, inflated)) {
    object.grid.axisSpaces.fill(&root);
    return;
  }
  const BoxBounds bounds = boundsOf(inside, run.rules);
  const auto contains = [&](const GridSpace* space) {
    return classifyBoxOverlap(space->grid.bounds, bounds).contains();
  };
  std::vector<GridSpace*> around{&root};
  // The list grows while it is read, which is why the loop goes by index: an iterator would not
  // survive the growth. Only spaces that contain the whole clipped box are followed further down.
  for (std::size_t i = 0; i < around.size(); ++i) {
    std::ranges::copy_if(around[i]->findChildrenMeeting(inside), std::back_inserter(around), contains);
  }
  for (const std::size_t number : offered.findMeeting(inside)) {
    if (contains(run.inflationSpaces[number])) around.push_back(run.inflationSpaces[number]);
  }

  // A space noted earlier stays unless a smaller one turns up. Spaces that overlap only in part
  // are compared by volume: 6 replaces 8, while an equal volume changes nothing.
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

void findLimitingSpaces(GridRun& run) { findLimitingSpaces(run, run.root->objects, InDomain::placed); }

void findLimitingSpaces(GridRun& run, const std::vector<PRJTransfObj*>& objects, InDomain inDomain) {
  if (!run.rules.mayOverlap || !run.rules.row().sinceVersion6) return;
  std::vector<ZYNDoubleBox> boxes;
  // The index answers with positions in `inflationSpaces`, so the boxes must go in one for each
  // space, in the same order, and the list must not change while the index is in use.
  for (const GridSpace* space : run.inflationSpaces) boxes.push_back(space->getWorkingBox());
  const BoxIndex offered(boxes);
  for (PRJTransfObj* object : objects) {
    findLimitingSpace(run, offered, *object);
    // For unplaced objects, the domain as the answer means that nothing smaller was found, and is
    // turned into no space at all.
    if (inDomain == InDomain::unplaced && object->grid.axisSpaces[0] == run.root) object->grid.axisSpaces.fill(nullptr);
  }
}

// A part can be cut again, so the chain of origins is followed to its end. A space that is no part
// is returned itself.
const GridSpace& findUndivided(const GridSpace& part) {
  const GridSpace* space = &part;
  while (space->origin) space = space->origin;
  return *space;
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
    // Only the constraint starts from the space found beforehand; the location begins at the
    // domain and moves down during the walk.
    if (rules_.sinceVersion6 && object.grid.axisSpaces[0]) constraint = object.grid.axisSpaces[0];
    std::vector<GridSpace*> walk{run.root};
    for (std::size_t i = 0; i < walk.size(); ++i) {
      GridSpace& space = *walk[i];
      for (GridSpace* child : space.findChildrenMeeting(box)) {
        if (descendsInto(*child)) walk.push_back(child);
      }
      // The domain is no candidate here. It takes an object only through `giveRestToDomain`, when
      // the others leave some of the box uncovered.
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
  bool descendsInVersion5(GridSpace& child, BoxRelation relation);
  bool mayTake(const GridSpace& space) const;

  const PRJTransfObj& object_;
  const BoxBounds bounds_;
  const GridRuleRow& rules_;
};

// The relation is that of the child's box to the object's.
bool NestingWalk::descendsInto(GridSpace& child) {
  using enum BoxRelation;
  const BoxRelation relation = relationTo(child), before = relationTo(*constraint);
  if (!sharesVolume(relation)) return false;
  if (!rules_.sinceVersion6) return descendsInVersion5(child, relation);
  // A child with the same box as the object is taken at once. One that merely contains it counts
  // only if the constraint so far encloses the object too. The order of the walk matters, because
  // each step is measured against the constraint that the last one left.
  const bool isInner = relation == same || (relation == contains && (before == contains || before == same));
  if (isInner && child.isLocalized() && constraint->isLocalized()) constraint = location = &child;
  // The walk also goes on below children that are not localized, unlike that of version 5.
  return true;
}

bool NestingWalk::descendsInVersion5(GridSpace& child, BoxRelation relation) {
  const bool isSame = relation == BoxRelation::same;
  // Here a child that contains the object must also lie within the constraint so far. A child that
  // is not localized can limit the lines, but becomes the location only if its box is the same as
  // the object's.
  if (isSame || (relation == BoxRelation::contains && classifySpaces(*constraint, child).contains())) {
    constraint = &child;
    if (isSame || child.isLocalized()) location = &child;
  }
  return child.isLocalized();
}

bool NestingWalk::mayTake(const GridSpace& space) const {
  if (!space.isLocalized() || space.cut == GridSpace::wasCut) return false;
  const bool isInside = relationTo(space) == BoxRelation::inside;
  // Under the older rules, a space that lies inside the object takes it only if the object made
  // that space, or if the space's creator must not be cut itself.
  return rules_.sinceVersion6 || !isInside || space.creator == &object_ || !space.creator->isDecomposableForGrid();
}

void giveRestToDomain(GridRun& run, const PRJTransfObj& object, const ZYNDoubleBox& box, Coverage& coverage) {
  if (coverage.complete) return;
  // Added at the end, so the domain follows the other spaces, whatever order they have.
  coverage.spaces.push_back(run.root);
  if (run.snapshots) run.snapshots->addBoxCuboidByName(box, "nest_objects_failed", object.getName());
}

void nestObject(GridRun& run, PRJTransfObj& object, const ZYNDoubleBox& box) {
  const NestingWalk walk(run, object, box);
  Coverage coverage = coverFromLast(walk.candidates, box);
  const bool presentRules = run.rules.row().sinceVersion6;
  // The cover was chosen from the innermost outwards; sorting comes after that, so it changes only
  // the order of the entries and not the choice.
  if (presentRules) std::ranges::sort(coverage.spaces, {}, &GridSpace::number);
  giveRestToDomain(run, object, box, coverage);

  GridState& grid = object.grid;
  // The former space has to drop the object before the new one is noted, since afterwards nothing
  // here would lead back to it.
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
    // Under the present rules the first part wins. If the constraint is S, cut into parts numbered
    // 7 and 9, part 7 takes its place; at part 9 the axes name part 7 and no longer S, so they
    // stay. The older rules compare boxes instead, and narrow the constraint as they go.
    if (presentRules ? grid.axisSpaces[0] == &undivided : holds) {
      constraint = &undivided;
      grid.axisSpaces.fill(space);
    }
  }
}

// Where local grids share no objects.
void nestInInnermost(GridSpace& root, PRJTransfObj& object, const ZYNDoubleBox& box) {
  // Goes down through the first child at each level that contains the whole box, and does not try
  // its siblings. A child that covers only some of the box is passed over, so the object ends up
  // in one space and is not split among several.
  const BoxBounds bounds = boundsOf(box, root.run.rules);
  GridSpace* innermost = nullptr;
  for (GridSpace* next = &root; next;) {
    innermost = std::exchange(next, nullptr);
    for (GridSpace* child : innermost->findChildrenMeeting(box)) {
      if (!classifyBoxOverlap(child->grid.bounds, bounds).contains()) continue;
      next = child;
      break;
    }
  }
  innermost->attachObject(object, innermost->getNearestGrid());
}

}  // namespace

void nestObjects(GridRun& run) {
  const StepTime time("Object insertion time: <", "s >");
  GridSpace& root = *run.root;
  const bool shares = run.rules.mayOverlap && run.rules.row().sharesObjects;
  // The list is taken out first because nesting writes to the lists of the spaces, that of the
  // domain included. Otherwise objects would be entered twice, and the loop would run over a list
  // that changes.
  const std::vector<PRJTransfObj*> objects = std::exchange(root.objects, {});
  // Made before the loop, as `giveRestToDomain` files the boxes of uncovered objects under this
  // name.
  if (run.snapshots && shares) run.snapshots->addAssembly("nest_objects_failed");
  for (PRJTransfObj* object : objects) {
    const ZYNDoubleBox inflated = object->getInflatedBox();
    ZYNDoubleBox inside;
    if (!inflated.valid || !root.box.intersectSolid(inside, inflated)) {
      root.attachObject(*object, root);
    } else if (shares && inflated.isFlat() == inside.isFlat()) {
      // Only an object that is as flat, or as solid, after clipping as before is shared. One that
      // the domain cuts down to a flat box goes to a single space.
      nestObject(run, *object, inside);
    } else {
      nestInInnermost(root, *object, inside);
    }
  }
  // A second pass, because the sink and its children may stand anywhere in the list and all need
  // their spaces first.
  for (PRJTransfObj* object : objects) {
    if (object->getTypeCode() != TypeCode::heatSink) continue;
    PRJComposite* const sink = object->asComposite();
    if (sink) shares ? nestFins(*sink) : sink->moveChildrenToOwnGridSpace();
  }
  if (run.snapshots) run.snapshots->addConstrainedObjects(objects);
}

// What is recorded in another space than the composite joins that of the composite.
void PRJComposite::moveChildrenToOwnGridSpace() {
  if (!grid.space) return;
  std::vector<PRJTransfObj*> moving;
  std::unordered_set<GridSpace*> left;
  for (const auto& child : children()) {
    // A child without a space for its axes stays where it is, as there would be no list to put it
    // in.
    if (child->grid.space == grid.space || !child->grid.axisSpaces[0]) continue;
    moving.push_back(child.get());
    if (child->grid.space) left.insert(child->grid.space);
  }
  // The children are gathered first and then struck from each space in one sweep, so a list is not
  // searched again for every child.
  const std::unordered_set<const PRJTransfObj*> gone(moving.begin(), moving.end());
  for (GridSpace* space : left) {
    std::erase_if(space->objects, [&](const PRJTransfObj* object) { return gone.contains(object); });
  }
  for (PRJTransfObj* child : moving) {
    child->grid.space = nullptr;  // has let go of it
    // The child enters the list of the space that limits its lines, while the composite's space is
    // passed as the owner.
    child->grid.axisSpaces[0]->attachObject(*child, *grid.space);
  }
}

void GOGenericObject::reassignChildrenToGridSpace() { moveChildrenToOwnGridSpace(); }

// --- For programs: no gridding version calls these

void nestObjectLegacy(GridRun& run, PRJTransfObj& object, const ZYNDoubleBox& box, GridSpace*& localized) {
  const BoxBounds bounds = boundsOf(box, run.rules);
  const auto relationTo = [&](const GridSpace& space) { return classifyBoxOverlap(space.grid.bounds, bounds); };
  std::vector<GridSpace*> walk{run.root}, candidates;
  for (std::size_t i = 0; i < walk.size(); ++i) {
    for (GridSpace* child : walk[i]->findChildrenMeeting(box)) {
      const BoxOverlap overlap = relationTo(*child);
      if (!sharesVolume(overlap.relation)) continue;
      walk.push_back(child);
      // `localized` goes in and out: what the caller passes is the starting point. A child that
      // contains the object replaces it if there was none, if the box is the same, or if the one
      // so far contains the object as well.
      const bool fits = overlap.relation == BoxRelation::same || !localized || relationTo(*localized).contains();
      if (child->isLocalized() && overlap.contains() && fits) localized = child;
    }
    if (i > 0 && walk[i]->isLocalized() && walk[i]->cut != GridSpace::wasCut) candidates.push_back(walk[i]);
  }
  Coverage coverage = coverFromLast(candidates, box);
  giveRestToDomain(run, object, box, coverage);
  // The domain has been added by now, so it is sorted in with the others, unlike in `nestObject`.
  std::ranges::sort(coverage.spaces, {}, &GridSpace::number);

  GridState& grid = object.grid;
  if (!grid.axisSpaces[0]) grid.axisSpaces.fill(run.root);
  // If no localized space was found, the object keeps the space it had.
  if (localized) {
    if (grid.space) grid.space->eraseObject(object);
    grid.space = localized;
  }
  uint32_t deepest = 0;
  for (GridSpace* space : coverage.spaces) {
    if (std::ranges::count(space->objects, &object) == 0) space->objects.push_back(&object);
    // Ends with the deepest level among the spaces: 1, 3 and 2 give 3. If none lies deeper than 0,
    // the level of the object is not touched.
    if (space->grid.level > deepest) grid.level = deepest = space->grid.level;
    if (space->origin && grid.axisSpaces[0] == &findUndivided(*space)) grid.axisSpaces.fill(space);
  }
}

// Follows the cutters from the space that limits the object, as long as one of them contains the
// whole box. With A cut by B and B by C, both around the box, the object goes to C. If C is not
// localized but B is, B remains the owner.
void nestObjectInPart(PRJTransfObj& object, const ZYNDoubleBox& box) {
  GridSpace *space = object.grid.axisSpaces[0], *owner = object.grid.space;
  if (!space || !owner || !space->run.rules.row().fillsParts) return;
  const BoxBounds bounds = boundsOf(box, space->run.rules);
  std::vector<const GridSpace*> seen;
  for (GridSpace* next = space; next;) {
    space = next;
    seen.push_back(space);
    const auto found = std::ranges::find_if(space->cutters, [&](const GridSpace* cutter) {
      // Two spaces may name each other as cutters; without the list of those seen the walk would
      // not end.
      return classifyBoxOverlap(cutter->grid.bounds, bounds).contains() && std::ranges::count(seen, cutter) == 0;
    });
    next = found == space->cutters.end() ? nullptr : *found;
    if (next && next->isLocalized()) owner = next;
  }
  space->attachObject(object, *owner);
}
