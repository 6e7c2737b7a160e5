/*
 * Builds the spaces of automatic refinement and sorts which objects and local grids of the user
 * each one still has to serve. `takeMembers` gathers lines and records from the members of a layer
 * and indexes them; a piece looks its records up in these indexes, derives levels and cell widths
 * from them, sets aside what its level satisfies, and then takes its lines. A layer therefore
 * needs its members before a piece is cut from it. The record lists are the shared state: the
 * queries on levels and tags read them as the sorting left them. The last functions take spaces
 * out of the tree that refine no more than the one around them.
 */
#include "gridding/GridSpaceAdaptive.h"

#include <algorithm>
#include <string>
#include <unordered_set>
#include <utility>

#include "gridding/ClusteringArgs.h"
#include "gridding/GridDecomposer.h"
#include "gridding/GridRun.h"
#include "gridding/RefinementStrategy.h"
#include "gridding/SnapshotTree.h"
#include "gridding/SpaceTree.h"
#include "records/GridConstraintAttributeRecord.h"

GridSpaceAdaptive::GridSpaceAdaptive(GridRun& run, const ClusteringArgs& args, const RefinementStrategy& strategy,
                                     const ZYNDoubleBox& box)
    : GridSpace(run, box, nullptr, localized), args(args), strategy(strategy), cellSizes(strategy.maxCellSize) {
  for (int i = 0; i < 3; ++i) {
    // The bounds and extents hold the box rounded to float, so that they compare with line
    // positions, which are floats too.
    const auto low = static_cast<float>(box.lo[i]), high = static_cast<float>(box.hi[i]);
    grid.bounds[i] = {low, high};
    axes[i].setExtent(low, high);
    minimumCellSize[i] = static_cast<float>(strategy.minCellSize[i]);
  }
  addLinesAtOwnFaces(*run.keySpace);
}

GridSpaceAdaptive::GridSpaceAdaptive(GridRun& run, const GridSpaceAdaptive& layer, const ZYNDoubleBox& box,
                                     bool keepGridRecords, std::uint8_t directions)
    : GridSpaceAdaptive(run, layer.args, layer.strategy, box) {
  // The order matters. `layerLevel` caps the levels and decides what is resolved, so it comes
  // first. `setLevelsAndName` has to read the records before `classifyRecords` removes the
  // resolved ones, or an object satisfied by this very level would no longer raise the levels. The
  // region needs the final name and widths.
  layerLevel = layer.layerLevel;
  inheritRecords(layer);
  setLevelsAndName(directions);
  const std::vector<GridSpaceAdaptive*> cutFrom = layer.findMembersMeeting(box);
  for (int i = 0; i < 3; ++i) {
    cellSizes[i] = strategy.getCellSize(i, levels[i]);
    // A piece is never coarser than what it replaces: with 2.0 from the strategy and members of
    // 1.5 and 3.0, it gets 1.5.
    for (const GridSpaceAdaptive* member : cutFrom) cellSizes[i] = std::min(cellSizes[i], member->cellSizes[i]);
  }
  region_ = std::make_unique<CreatingObject>(getName(), box, cellSizes);
  creator = region_.get();
  classifyRecords();
  addLinesAtOwnFaces(layer);  // where the base grid has none
  buildLines(cutFrom, keepGridRecords && strategy.includeLastLayerKeypoints);
}

GridSpace& GridSpaceAdaptive::makeAnother(const ZYNDoubleBox& box) {
  // The new space begins with neither records nor a region. It points to the same creator, while
  // the region stays owned by the space that made it.
  auto& made = run.makeSpace<GridSpaceAdaptive>(args, strategy, box);
  made.creator = creator;
  made.layerLevel = layerLevel;
  made.levels = levels;
  made.cellSizes = cellSizes;
  return made;
}

// The widths are those of the piece, and it inflates nowhere.
GridSpaceAdaptive::CreatingObject::CreatingObject(const char* name, const ZYNDoubleBox& box,
                                                  const std::array<double, 3>& cellSizes)
    : PRJRegionCuboid(EntityRecord(), box.lowerCorner(), box.size()) {
  setName(name);
  state.localizedGrid = 1;
  constexpr AttachFace faces[][2] = {
      {"thermal_dirx", "em_dirx"}, {"thermal_diry", "em_diry"}, {"thermal_dirz", "em_dirz"}};
  for (int i = 0; i < 3; ++i) {
    GridConstraintAttributeRecord record;
    initGridConstraintRecord(record, name);
    record.cellMode = 2;
    record.maximumSize = static_cast<float>(cellSizes[i]);
    record.lowSide.inflationMode = record.highSide.inflationMode = 1;
    // A deque leaves its elements in place when it grows, so the address attached below stays
    // valid while the next axes add theirs.
    PRJGridConstraintP& constraint = constraints_.emplace_back(record);
    for (const AttachFace face : faces[i]) attachments().setInherited(&constraint, "gridconstraint", face);
  }
  resetInflationBox();
}

// --- Records

bool sharesVolume(const ZYNDoubleBox& a, const ZYNDoubleBox& b) {
  ZYNDoubleBox shared;
  // A flat intersection does not count: [0, 1] and [1, 2] along one axis share a face at most.
  return a.intersectQuick(shared, b) && !shared.isFlat();
}

namespace {

// Also across a face.
bool meets(const GridSpace& space, const ZYNDoubleBox& box) {
  ZYNDoubleBox shared;
  return space.box.intersectQuick(shared, box) ||
         classifyBoxOverlap(space.grid.bounds, boundsOf(box, space.run.rules)).touches();
}

void addThose(const RefinementRecords& records, RefinementRecords& own, auto accepts) {
  std::ranges::copy_if(records, std::back_inserter(own), accepts);
  settleRecords(own);
}

// The index returns positions in `records`, so it has to be built from the same list in the same
// order.
RefinementRecords findMeeting(const BoxIndex& boxes, const RefinementRecords& records, const ZYNDoubleBox& box) {
  RefinementRecords found;
  for (const std::size_t number : boxes.findMeeting(box)) found.push_back(records[number]);
  return found;
}

BoxIndex indexOf(const auto& boxed) {
  std::vector<ZYNDoubleBox> boxes;
  boxes.reserve(boxed.size());
  for (const auto* one : boxed) boxes.push_back(one->box);
  return BoxIndex(boxes);
}

}  // namespace

// Objects count even when they only touch the space across a face, whereas `addGridRecords` asks
// for shared volume.
void GridSpaceAdaptive::addObjectRecords(const RefinementRecords& records) {
  addThose(records, objectRecords, [this](const RefinementRecord* record) { return meets(*this, record->box); });
}

void GridSpaceAdaptive::addResolvedObjectRecords(const RefinementRecords& records) {
  addThose(records, resolvedObjectRecords,
           [this](const RefinementRecord* record) { return meets(*this, record->box); });
}

void GridSpaceAdaptive::addGridRecords(const RefinementRecords& records) {
  addThose(records, gridRecords, [this](const RefinementRecord* record) { return sharesVolume(box, record->box); });
}

// The indexes narrow the search, and the add methods then apply their own tests. Records that the
// layer has already resolved are not passed on.
void GridSpaceAdaptive::inheritRecords(const GridSpaceAdaptive& layer) {
  addObjectRecords(findMeeting(layer.objectBoxes_, layer.objectRecords, box));
  addGridRecords(findMeeting(layer.gridBoxes_, layer.gridRecords, box));
}

// Objects in a local grid that is fine enough ask for nothing themselves.
void GridSpaceAdaptive::classifyRecords() {
  // With `layerLevel` 2, a record whose highest level is 2 is resolved and one with 3 is not.
  const auto isResolved = [this](const RefinementRecord* record) { return record->highestLevel() <= layerLevel; };
  std::unordered_set<const PRJTransfObj*> served;
  for (const RefinementRecord* record : gridRecords) {
    if (!isResolved(record)) continue;
    resolvedGridRecords.push_back(record);
    served.insert(spaceOf(*record).objects.begin(), spaceOf(*record).objects.end());
  }
  // A resolved grid that stays whole is kept here as well as in the resolved list.
  std::erase_if(gridRecords, [&](const auto* record) { return isResolved(record) && !record->staysWhole; });
  // Served objects leave before the resolved ones are copied, so they end up in neither list and
  // do not make the space effective.
  std::erase_if(objectRecords, [&](const auto* record) { return served.contains(record->key); });
  std::ranges::copy_if(objectRecords, std::back_inserter(resolvedObjectRecords), isResolved);
  std::erase_if(objectRecords, isResolved);
  settleRecords(resolvedGridRecords);
  settleRecords(resolvedObjectRecords);
}

bool GridSpaceAdaptive::isEmpty() const {
  // A remaining grid record is enough to make the space count as not empty, whatever its tags.
  return gridRecords.empty() &&
         std::ranges::none_of(objectRecords, [this](const auto* record) { return (tagsOf(*record) & refineAny) != 0; });
}

int GridSpaceAdaptive::getMaxRecordLevel() const {
  int highest = 0;
  for (const RefinementRecords* records : {&objectRecords, &gridRecords}) {
    for (const RefinementRecord* record : *records) highest = std::max(highest, record->highestLevel());
  }
  return highest;
}

std::uint8_t GridSpaceAdaptive::getTaggedDirections() const {
  std::uint8_t tags = 0;
  for (const RefinementRecords* records : {&objectRecords, &gridRecords}) {
    for (const RefinementRecord* record : *records) tags |= tagsOf(*record);
  }
  return tags & refineAny;
}

void GridSpaceAdaptive::setLevelsAndName(std::uint8_t directions) {
  for (int i = 0; i < 3; ++i) {
    // Given directions override the records: their axes take the level of the layer and the others
    // stay at 0.
    if (directions & tagBitOfAxis(i)) levels[i] = layerLevel;
  }
  for (const RefinementRecords* records : {&objectRecords, &gridRecords}) {
    for (const RefinementRecord* record : *records) {
      for (int i = 0; i < 3 && directions == 0; ++i) {
        // Each axis takes the highest level that a record asks for, capped by the layer. With
        // `layerLevel` 2, records of {3, 1, 0} and {1, 2, 0} give {2, 2, 0}.
        levels[i] = std::max(levels[i], std::min(record->levels[i], layerLevel));
      }
    }
  }
  std::string name;
  for (const int level : levels) name += std::to_string(level) + '_';
  // The running number keeps names apart within a run when levels agree, as in "2_2_0_7".
  setName((name + std::to_string(run.namedSpaces++)).c_str());
}

// --- A layer

void GridSpaceAdaptive::takeMembers(std::vector<GridSpaceAdaptive*> spaces, int level) {
  members = std::move(spaces);
  layerLevel = level;
  for (const GridSpaceAdaptive* member : members) mergeAxesFrom(*member);
  for (GridSpaceAxis& axis : axes) {
    for (const float end : {axis.getLow(), axis.getHigh()}) {
      // The lines of the members need not reach the ends of the layer. Where a line already stands
      // at an end, `addKeyPoint` refuses the second one.
      axis.addKeyPoint(run.makeLine(PRJBasePoint::create(end)), 0);
    }
  }
  strategy.collectRecords(*this);
  // Indexed last, since the indexes hold positions in these lists. Reordering or shortening a list
  // afterwards would make lookups return the wrong entries.
  memberBoxes_ = indexOf(members);
  objectBoxes_ = indexOf(objectRecords);
  gridBoxes_ = indexOf(gridRecords);
}

std::vector<GridSpaceAdaptive*> GridSpaceAdaptive::findMembersMeeting(const ZYNDoubleBox& box) const {
  std::vector<GridSpaceAdaptive*> found;
  for (const std::size_t number : memberBoxes_.findMeeting(box)) {
    if (sharesVolume(members[number]->box, box)) found.push_back(members[number]);
  }
  return found;
}

TaggedCells GridSpaceAdaptive::makeCells() const {
  std::vector<ZYNDoubleBox> boxes;
  for (const GridSpaceAdaptive* member : members) boxes.push_back(member->box);
  return {getLinePositions(), boxes};
}

// --- Overlaps

void removeCoarseSpaces(GridSpaceAdaptive& around) {
  for (std::size_t i = 0; i < around.children.size();) {
    auto* const child = dynamic_cast<GridSpaceAdaptive*>(around.children[i]);
    // Depth first, so that a grandchild is compared with its own parent before it can move up and
    // be compared with `around`.
    if (child) removeCoarseSpaces(*child);
    // Each axis has to be no finer: inside {1, 1, 0} a child of {1, 0, 0} goes, but {1, 0, 1}
    // stays for its z direction.
    if (child && std::ranges::equal(child->levels, around.levels, std::less_equal<>())) {
      // `i` stays where it is after a removal, because another child may now stand at that index.
      // For the same reason the size is read anew on each pass.
      removeDescendant(*child);
      if (around.run.snapshots) around.run.snapshots->collectCopy("removable_grids", *child);
    } else {
      ++i;
    }
  }
}

void resolveAdaptiveOverlaps(GridSpaceAdaptive& root) {
  removeCoarseSpaces(root);
  resolveOverlaps(root.run);
  removeCoarseSpaces(root);
}
