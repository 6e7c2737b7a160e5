/*
 * Keeps the grid spaces of a run in a tree and keeps the objects' links in step with it. Children
 * stand in ascending rank, and a box index beside them answers which ones meet a box. Entries of
 * that index are not taken out one by one: they go stale and are filtered when read. Bounds may
 * move away from `box` as lines are placed, until updateBoxFromBounds brings box, axes and the
 * parent's index into line.
 */
#include "gridding/GridSpace.h"

#include <algorithm>
#include <cmath>
#include <unordered_set>

#include "base/NearlyEqual.h"
#include "gridding/GridRun.h"

GridSpace::GridSpace(GridRun& run, const ZYNDoubleBox& box, PRJTransfObj* creator, Kind kind)
    : run(run), creator(creator), kind(kind), box(box), pieces(box) {
  grid.bounds = boundsOf(box, run.rules);
  for (int i = 0; i < 3; ++i) axes[i].setExtent(grid.bounds[i][0], grid.bounds[i][1]);
}

namespace {

ZYNDoubleBox boxOf(const std::array<GridSpaceAxis, 3>& axes) {
  const auto& [x, y, z] = axes;
  return {x.getLow(), x.getHigh(), y.getLow(), y.getHigh(), z.getLow(), z.getHigh(), false, 3};
}

std::array<GridSpaceAxis, 3> axesOf(const PRJKeyPointList& lines) {
  return {GridSpaceAxis(lines.getGridList(1)), GridSpaceAxis(lines.getGridList(2)),
          GridSpaceAxis(lines.getGridList(3))};
}

}  // namespace

// The other constructor needs a box first, and it gives the axes only an extent; the body then
// puts in the axes with their lines.
GridSpace::GridSpace(GridRun& run, const PRJKeyPointList& lines)
    : GridSpace(run, boxOf(axesOf(lines)), nullptr, auxiliary) {
  axes = axesOf(lines);
}

GridSpace& GridSpace::makeAnother(const ZYNDoubleBox& box) { return run.makeSpace(box, creator, localized); }

std::string GridSpace::getCreatorPath() const { return creator ? creator->getPathName() : getName(); }

void GridSpace::setName(const char* name) {
  PRJTransfObj::setName(std::string(name).substr(0, EntityRecord::maxNameLength).c_str());
}

// --- The tree

void GridSpace::addChild(GridSpace& child, const std::vector<GridSpace*>& takenIn) {
  if (child.enclosing) child.enclosing->removeChild(child);
  // Has to be set before removeChildren below, which drops every child without an enclosing space
  // and would drop this one too.
  child.enclosing = this;
  if (takenIn.empty()) {
    child.rank_ = children.empty() ? 0 : children.back()->rank_ + 1;
    children.push_back(&child);
  } else {
    // The new child takes the place of the first one taken in, so the list stays sorted without
    // renumbering. From ranks 0, 1, 2, 3, taking in 1 and 3 leaves 0, the child as 1, and 2. The
    // spaces taken in have to be children of this space.
    child.rank_ = takenIn.front()->rank_;
    *std::ranges::lower_bound(children, child.rank_, {}, &GridSpace::rank_) = &child;
    removeChildren(takenIn);
    for (GridSpace* space : takenIn) child.addChild(*space);
  }
  indexChild(child);
}

void GridSpace::removeChild(GridSpace& child) {
  if (child.enclosing != this) return;
  // Ranks are unique and ascending within a parent, so the search lands on the child itself. Its
  // index entry stays behind, and findChildrenMeeting ignores it.
  children.erase(std::ranges::lower_bound(children, child.rank_, {}, &GridSpace::rank_));
  child.enclosing = nullptr;
}

void GridSpace::removeChildren(const std::vector<GridSpace*>& some) {
  for (GridSpace* child : some) child->enclosing = nullptr;
  std::erase_if(children, [](const GridSpace* child) { return !child->enclosing; });
  if (!children.empty()) return;
  // With no child left, no entry can be valid, so the index can start from nothing again.
  childBoxes_ = BoxIndex();
  boxOwners_.clear();
}

void GridSpace::takeChildrenOf(GridSpace& other) {
  // A copy, because removeChildren takes the spaces out of the list that is being read.
  const std::vector<GridSpace*> list = other.children;
  other.removeChildren(list);
  for (GridSpace* child : list) addChild(*child);
}

void GridSpace::indexChild(GridSpace& child) {
  // The number has to equal the place in `boxOwners_` and in `childBoxes_`, so both grow together
  // here. A child that is indexed again gets a new number, which makes its older entry stale.
  child.boxNumber_ = boxOwners_.size();
  child.indexedBounds_ = child.grid.bounds;
  boxOwners_.push_back(&child);
  childBoxes_.add(child.getWorkingBox());
}

std::vector<GridSpace*> GridSpace::findChildrenMeeting(const ZYNDoubleBox& box) const {
  std::vector<GridSpace*> found;
  for (const std::size_t number : childBoxes_.findMeeting(box)) {
    GridSpace* const child = boxOwners_[number];
    // Drops children that have left, and older entries of those that have grown. A child indexed
    // as 3 and later as 7 counts only under 7, so it is not found twice.
    if (child->enclosing == this && child->boxNumber_ == number) found.push_back(child);
  }
  std::ranges::sort(found, {}, &GridSpace::rank_);
  return found;
}

GridSpace* GridSpace::findChildContaining(const ZYNDoubleBox& box) const {
  const BoxBounds bounds = boundsOf(box, run.rules);
  for (GridSpace* child : findChildrenMeeting(box)) {
    if (child->isLocalized() && classifyBoxOverlap(child->grid.bounds, bounds).contains()) return child;
  }
  return nullptr;
}

GridSpace& GridSpace::getNearestGrid() {
  // Without a localized space on the way up, the outermost one is the answer, whatever its kind.
  GridSpace* space = this;
  while (!space->isLocalized() && space->enclosing) space = space->enclosing;
  return *space;
}

void GridSpace::giveUpGrid() {
  kind = auxiliary;
  handOverLinks();
  reattachObjects();
}

void GridSpace::handOverLinks() {
  GridSpace& next = enclosing ? enclosing->getNearestGrid() : *this;
  // The list grows while it is walked, hence the index. The walk goes down through auxiliary
  // spaces and stops at localized ones, since what lies below those has a nearer grid.
  std::vector<GridSpace*> below = children;
  for (std::size_t i = 0; i < below.size(); ++i) {
    GridSpace& space = *below[i];
    if (space.grid.space == this) space.grid.space = &next;
    if (!space.isLocalized()) below.insert(below.end(), space.children.begin(), space.children.end());
  }
}

// --- Its box

ZYNDoubleBox GridSpace::getWorkingBox() const {
  const auto& [x, y, z] = grid.bounds;
  return {x[0], x[1], y[0], y[1], z[0], z[1], false, 3};
}

void GridSpace::updateBoxFromBounds() {
  box = getWorkingBox();
  bool grown = false;
  for (int i = 0; i < 3; ++i) {
    const auto& [low, high] = grid.bounds[i];
    axes[i].setExtent(low, high);
    // Only growth needs a new index entry. A child indexed from 0 to 4 is still found when it
    // shrinks to 0 to 3, but at 0 to 5 a box near its new face would miss it.
    grown |= low < indexedBounds_[i][0] || high > indexedBounds_[i][1];
  }
  if (enclosing && grown) enclosing->indexChild(*this);
}

bool GridSpace::isFlat() const {
  return std::ranges::any_of(grid.bounds, [](const auto& along) { return nearlyEqual(along[0], along[1]); });
}

bool GridSpace::abutsOnSide(int index, Side side, const GridSpace& other) const {
  return classifySpaces(*this, other).touches(index, side);
}

// --- Its objects

void GridSpace::attachObject(PRJTransfObj& object, GridSpace& owner) {
  // `owner` lists the object, while the axes and the level come from this space. The former
  // owner's parts forget the object too, so it does not stay listed there.
  if (object.grid.space) object.grid.space->eraseObject(object);
  owner.objects.push_back(&object);
  owner.propagateObjectToParts(object);
  object.grid.space = &owner;
  object.grid.axisSpaces.fill(this);
  object.grid.level = grid.level;
}

void GridSpace::propagateObjectToParts(PRJTransfObj& object) {
  for (GridSpace* part : parts) {
    if (std::ranges::count(part->objects, &object) == 0) part->objects.push_back(&object);
    part->propagateObjectToParts(object);
  }
}

void GridSpace::eraseObject(const PRJTransfObj& object) {
  const auto found = std::ranges::find(objects, &object);
  if (found != objects.end()) objects.erase(found);
  for (GridSpace* part : parts) part->eraseObject(object);
}

void GridSpace::adoptObjectsOf(const std::vector<const GridSpace*>& others) {
  if (others.empty()) return;
  std::unordered_set<const PRJTransfObj*> own(objects.begin(), objects.end());
  for (const GridSpace* other : others) {
    for (PRJTransfObj* object : other->objects) {
      if (own.insert(object).second) objects.push_back(object);
      // Also done for objects that were listed here already, or their link would still lead to the
      // other space. A link to a third space is left as it is.
      if (object->grid.space == other) object->grid.space = this;
    }
  }
}

void GridSpace::reattachObjects() {
  // The search goes outwards past grids that were cut, as long as something encloses them.
  GridSpace* next = enclosing ? &enclosing->getNearestGrid() : this;
  while (next->cut == wasCut && next->enclosing) next = &next->enclosing->getNearestGrid();
  next->adoptObjectsOf({this});  // where else they reach, they stay
  objects.clear();
}

// The present versions know a face by its side alone, however thin the space is.
void GridSpace::addKeyPoints(float position, int axis, std::optional<Side> side) {
  const int i = axisToIndex(axis);
  if (i < 0 || !run.rules.row().knowsFaceSides) return PRJTransfObj::addKeyPoints(position, axis, side);
  auto& [low, high] = grid.bounds[i];
  if (box.planar && box.axis == axis) {
    low = high = position;
  } else {
    // Without a side, the nearer face of `box` moves: with faces at 0 and 10, position 4 sets the
    // low bound to 4. At equal distance it is the high one. `box` itself does not change here, so
    // later calls measure from the same faces.
    const auto distanceTo = [=](double face) { return std::abs(position - static_cast<float>(face)); };
    const bool isLow = side ? *side == Side::low : distanceTo(box.lo[i]) < distanceTo(box.hi[i]);
    (isLow ? low : high) = position;
  }
}

// --- What it asks of the lines inside it

SpaceLimits limitsOf(const GridSpace* space) {
  // Without a space the limits are those of a default SpaceLimits, so callers may pass null.
  if (!space) return {};
  return {space->box, space->minimumCellSize, space->cut == GridSpace::wasCut};
}

void PRJKeyPointList::applyBoxConstraints(const ZYNDoubleBox& box, const AxisConstraints& constraints,
                                          GridSpace* space) {
  applyBoxConstraints(box, constraints, limitsOf(space));
}
