/*
 * Works out how fine the cells around each object should be, and tags the cells of an adaptive
 * layer accordingly. The visits are generated from GridObjects.def through the macros below. An
 * `ObjectCollector` first gathers pointers during a walk, and `makeRecords` then turns them into
 * boxes, cell sizes and levels. `ObjectTagging` makes a walk of its own and looks up each object
 * among the records that a layer already holds.
 */
#include "gridding/ObjectCollector.h"

#include <algorithm>
#include <utility>

#include "gridding/GridSpaceAdaptive.h"
#include "gridding/RefinementLevels.h"
#include "gridding/RefinementStrategy.h"
#include "model/PRJAssembly.h"

// A row without a third column is taken as in the first one; a part that has a visit of its own there, by its
// primitives.
#define REFINEMENT_whole GRID_VISIT_whole
#define REFINEMENT_parts GRID_VISIT_parts
#define REFINEMENT_frame GRID_VISIT_frame
#define REFINEMENT_none GRID_VISIT_none
#define REFINEMENT_own GRID_VISIT_parts
#define FIRST_OF(first, ...) first
// The detour through a second macro is needed because `##` joins its operands unexpanded. Without
// it the name would be built from the text `FIRST_OF` and not from its result.
#define VISIT_BY(way, Class) VISIT_BY_EXPANDED(way, Class)
#define VISIT_BY_EXPANDED(way, Class) REFINEMENT_##way(RefinementVisitor, Class)
// `__VA_OPT__` adds the comma only if there is a third column. With `own` there, the list is `own,
// spaces` and gives `own`; without it, the list is just `spaces`.
#define GRID_OBJECT(Class, spaces, constraints, ...) VISIT_BY(FIRST_OF(__VA_ARGS__ __VA_OPT__(, ) spaces), Class)
#include "gridding/GridObjects.def"

bool RefinementVisitor::counts(const PRJTransfObj& object) const {
  return strategy_.tagAssemblies || !dynamic_cast<const PRJAssembly*>(&object);
}

// --- How fine each wants its cells

void ObjectCollector::visitPRJTransfObj(PRJTransfObj& object) {
  if (counts(object)) objects.push_back(&object);
}

std::vector<RefinementRecord> ObjectCollector::makeRecords(FlatObjects flat) const {
  std::vector<RefinementRecord> records;
  records.reserve(objects.size());
  std::unordered_map<const PRJTransfObj*, std::size_t> places;
  for (PRJTransfObj* object : objects) {
    // A repeated object keeps its first record. A parent has to come before its children in the
    // list, since it is looked up among the finished records; if it has none, the child is not
    // clipped.
    if (places.contains(object)) continue;
    const auto around = places.find(object->getParent());
    RefinementRecord record = makeRecord(*object, around == places.end() ? nullptr : &records[around->second], flat);
    if (!record.box.valid) continue;
    places.emplace(object, records.size());
    records.push_back(std::move(record));
  }
  return records;
}

namespace {

void thicken(ZYNDoubleBox& box) {
  // Taken once before the loop, so each flat axis gets the same margin: 6 by 8 by 0 has a diagonal
  // of 10 and becomes 1 thick.
  const double margin = 0.05 * box.size().length();
  for (int i = 0; i < 3; ++i) {
    if (!box.isFlatAlong(i)) continue;
    box.lo[i] -= margin;
    box.hi[i] += margin;
  }
  box = ZYNDoubleBox::fromCorners(box.lowerCorner(), box.upperCorner(), false, 3);
}

// A grid of its own takes the constraints over, except for that along x.
bool isConstrained(const PRJTransfObj& object) {
  std::array<GridConstIF*, 3> constraints{};
  return object.collectGridConstraints(constraints) && (constraints[0] || object.state.localizedGrid != 1);
}

}  // namespace

RefinementRecord ObjectCollector::makeRecord(PRJTransfObj& object, const RefinementRecord* around,
                                             FlatObjects flat) const {
  ZYNDoubleBox box = object.getInflatedBox();
  if (flat == FlatObjects::getThickness && box.isFlat()) thicken(box);
  RefinementRecord record{.key = &object, .box = box};
  ZYNDoubleBox inside;
  // Where the common part is flat or there is none, the whole box of the object stays.
  if (around && box.intersectQuick(inside, around->box) && !inside.isFlat()) record.box = inside;
  for (int i = 0; i < 3; ++i) {
    record.cellSizes[i] = record.box.isFlatAlong(i) ? 0 : record.box.size()[i];
    record.levels[i] = levelForCellSize(strategy_.maxCellSize[i], record.cellSizes[i], strategy_.refinementRatio);
  }

  // A long and thin object would get cells just as long and thin.
  const auto [lowest, highest] = std::ranges::minmax(record.levels);
  const double window = strategy_.params[3], widestSpread = strategy_.params[4];
  if (highest - lowest > widestSpread || box.isFlat() || isConstrained(object)) return record;
  // Lifts the coarse axes to within `window` levels of the finest. Levels 1, 2 and 5 with a window
  // of 2 become 3, 3 and 5. Had `widestSpread` been 3, their spread of 4 would have left them
  // alone.
  const double least = std::clamp<double>(highest - std::trunc(window), 0, highest);
  for (int& level : record.levels) level = std::max(level, static_cast<int>(least));
  return record;
}

// --- Tags

void tagCellsAround(const ZYNDoubleBox& box, int haloCells, std::uint8_t tags, TaggedCells& cells) {
  // The halo is added after the change to cell numbers, so it counts cells of this layer: 2 more
  // around 4 to 6 gives 2 to 8.
  ZYNIntBox around = cells.cellsOf(box);
  for (int i = 0; i < 3; ++i) {
    around.lo[i] -= haloCells;
    around.hi[i] += haloCells;
  }
  cells.addTags(around, tags);
}

ObjectTagging::ObjectTagging(const GridSpaceAdaptive& layer, TaggedCells& cells, std::uint8_t filter)
    : RefinementVisitor(layer.strategy), layer_(layer), cells_(cells), filter_(filter) {
  for (const RefinementRecord* record : layer.objectRecords) records_.emplace(record->key, record);
}

void ObjectTagging::visitPRJTransfObj(PRJTransfObj& object) {
  const auto found = records_.find(&object);
  if (found == records_.end()) return;
  const std::uint8_t tags = layer_.tagsOf(*found->second);
  // Filter 3 lets tags 7 pass but not tags 1; filter 0 lets everything pass.
  if ((tags & filter_) == filter_) tagCellsAround(found->second->box, strategy_.haloCells, tags, cells_);
}
