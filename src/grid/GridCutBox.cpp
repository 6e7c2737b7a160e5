/*
 * Cuts boxes of grid cells in two and joins them again, while keeping count of the tagged cells
 * inside. A box holds its range of cells, the regions of the layer to read for them, and a count
 * for each slab along the three axes. Counting reads the layer, in parallel tasks when there is
 * much to read. A cut then reads just one of the two parts and gets the other by subtraction.
 * Joining drops the slabs, and a later cut at a line counts them anew.
 */
#include "grid/GridCutBox.h"

#include <algorithm>
#include <utility>

#include "base/EnvironmentSetup.h"
#include "base/TaskPool.h"
#include "files/NumberText.h"

namespace {

// The environment is read once, at the first call. A variable that is not set, holds no number or
// is below 1 gives 50,000, and no setting gets past the most cells that the layer takes at once.
std::int64_t largestPortion() {
  static const std::int64_t cells = [] {
    const auto text = readEnvironment("ZYNTEST_GRIDDING_MIN_PARALLEL_SIZE");
    const std::int64_t set = text ? leadingInteger(*text).value_or(0) : 0;
    return std::min(set < 1 ? 50'000 : set, TaggedCells::mostCellsAtOnce);
  }();
  return cells;
}

// Halves the longest axis until a portion is small enough. With at most 50 cells, 10 x 4 x 4
// becomes two halves of 80, and each of these becomes 2 x 4 x 4 and 3 x 4 x 4, with 32 and 48
// cells.
void splitInto(std::vector<ZYNIntBox>& portions, const ZYNIntBox& cells, std::int64_t largest) {
  const auto extents = cells.getExtents();
  const int axis = std::max_element(extents.begin(), extents.end()) - extents.begin();
  // A box whose longest axis has a single cell cannot be halved, so the recursion ends there even
  // if the limit is below 1.
  if (cells.volume() <= largest || extents[axis] < 2) {
    portions.push_back(cells);
    return;
  }
  ZYNIntBox lower = cells, upper = cells;
  // The upper end of a range is exclusive, so the same line closes one half and opens the other.
  lower.hi[axis] = upper.lo[axis] = cells.lo[axis] + extents[axis] / 2;
  splitInto(portions, lower, largest);
  splitInto(portions, upper, largest);
}

std::uint64_t taggedIn(const GridSignatures& slabs) {
  std::uint64_t tagged = 0;
  // The slabs along one axis already hold every cell once; adding the other axes would count cells
  // again.
  for (const SlabCount& slab : slabs[0]) tagged += slab.refined;
  return tagged;
}

}  // namespace

std::vector<ZYNIntBox> splitForTasks(const ZYNIntBox& cells, std::int64_t largest) {
  std::vector<ZYNIntBox> portions;
  splitInto(portions, cells, largest);
  return portions;
}

GridCutBox::GridCutBox(const TaggedCells& layer, const ZYNDoubleBox& box) : GridCutBox(layer, box, Uncounted()) {
  cells_ = layer.cellsOf(box);
  const std::vector<TaggedCells::Region> regions = layer.taggedRegionsIn(cells_);
  regions_.assign(regions.begin(), regions.end());
  computeSignatures();
}

void GridCutBox::computeSignatures() {
  slabs_ = countCells();
  noteTotals(taggedIn(slabs_));
}

void GridCutBox::noteTotals(std::uint64_t tagged) {
  taggedCount_ = tagged;
  fillRatio_ = tagged == 0 ? 0 : static_cast<double>(tagged) / cells_.volume();
  if (tagged == 0) setMark(covered);
}

// Small boxes are counted directly into the result. Larger ones are split into portions that are
// counted separately and added up afterwards in this thread, so the tasks share no sums.
GridSignatures GridCutBox::countCells() const {
  GridSignatures slabs = emptySlabs(cells_);
  if (cellsToRead() <= largestPortion()) {
    for (const TaggedCells::Region& region : regions_) layer_->addSignatureOfSubBox(region, cells_, slabs);
    return slabs;
  }
  std::vector<TaggedCells::Region> portions;
  for (const TaggedCells::Region& region : regions_) {
    for (ZYNIntBox& cells : splitForTasks(region.cells, largestPortion())) portions.push_back({region.member, cells});
  }
  const auto counts =
      inParallel(portions.size(), [&](std::size_t i) { return layer_->signatureOfSubBox(portions[i]); });
  for (std::size_t i = 0; i < portions.size(); ++i) {
    for (int axis = 0; axis < 3; ++axis) {
      // The slabs of a portion start at its own lowest cell, so they are shifted to their place in
      // the box. A portion from cell 14 in a box from cell 10 starts at slab 4.
      auto slab = slabs[axis].begin() + (portions[i].cells.lo[axis] - cells_.lo[axis]);
      for (const SlabCount& count : counts[i][axis]) *slab++ += count;
    }
  }
  return slabs;
}

std::int64_t GridCutBox::cellsToRead() const {
  std::int64_t cells = 0;
  for (const TaggedCells::Region& region : regions_) cells += region.cells.volume();
  return cells;
}

std::optional<CutPlane> GridCutBox::planeAt(const CutPosition& where) const {
  const auto [axis, index, side] = where;
  // The last slab is refused, because a cut above it would leave no cells on the upper side. A box
  // 4 cells long can be cut above slabs 0 to 2.
  if (axis < 0 || axis > 2 || index < 0 || index >= cells_.getExtents()[axis] - 1) return {};
  const CutPlane plane{axis, layer_->getLines(axis)[lineAbove(where)]};
  return planeCrossesBox(*this, plane) ? std::optional(plane) : std::nullopt;
}

std::unique_ptr<GridCutBox> GridCutBox::cut(const CutPosition& where, unsigned faceMark) {
  const std::optional<CutPlane> plane = planeAt(where);
  return plane ? cutAtLine(*plane, lineAbove(where), faceMark) : nullptr;
}

// This box stays the lower part and the upper one is returned. Unlike the other cuts it neither
// checks the position nor counts missing slabs, so the caller needs a position inside the box and
// slabs that are there. Neighbours are not told, which lets takeBack undo the cut.
std::unique_ptr<GridCutBox> GridCutBox::cutUnlinked(const CutPosition& where) {
  std::unique_ptr<GridCutBox> piece(new GridCutBox(*layer_, *this, Uncounted()));
  const int line = lineAbove(where);
  divide({where.axis, layer_->getLines(where.axis)[line]}, joinable, *piece);
  divideCells(*this, *piece, where.axis, line);
  return piece;
}

// Expects the part directly above this one, as just the upper corner moves. The two share no
// cells, so their tag counts simply add up.
void GridCutBox::takeBack(const GridCutBox& upper) {
  hi = upper.hi;
  cells_.hi = upper.cells_.hi;
  regions_.insert(regions_.end(), upper.regions_.begin(), upper.regions_.end());
  slabs_ = {};
  tagMask_ |= upper.tagMask_;
  // This comes before the totals, which may still mark the box as covered when neither part has
  // tags.
  setMark(open);
  noteTotals(taggedCount_ + upper.taggedCount_);
}

std::unique_ptr<CutBox> GridCutBox::cutByPlane(const CutPlane& plane, unsigned faceMark) {
  if (!planeCrossesBox(*this, plane)) return nullptr;
  const int line = layer_->lineAt(plane.axis, plane.position);
  // A line on a face of the box, or outside it, would leave one part without cells.
  if (line <= cells_.lo[plane.axis] || line >= cells_.hi[plane.axis]) return nullptr;
  // The cut takes the position of the grid line, not the one asked for, so that the box and its
  // cells end at the same place.
  return cutAtLine({plane.axis, layer_->getLines(plane.axis)[line], plane.upward}, line, faceMark);
}

std::unique_ptr<GridCutBox> GridCutBox::cutAtLine(const CutPlane& plane, int line, unsigned faceMark) {
  // The slabs may have been dropped by a join, by takeBack or by updateTagMask, and the division
  // starts from them.
  if (slabs_[plane.axis].empty()) computeSignatures();
  std::unique_ptr<GridCutBox> piece(new GridCutBox(*layer_, *this, Uncounted()));
  divide(plane, faceMark, *piece);
  shareNeighbours(*piece, plane);
  // The new piece is the upper part for an upward plane and the lower part otherwise; this box
  // keeps the other side.
  plane.upward ? divideCells(*this, *piece, plane.axis, line) : divideCells(*piece, *this, plane.axis, line);
  return piece;
}

// Both parts take their slabs across `axis` as they are. Across the other axes the part with less to read is counted,
// and the other one is the rest. A part without tags has nothing to read.
void GridCutBox::divideCells(GridCutBox& lower, GridCutBox& upper, int axis, int line) {
  // One of the two parts is this box itself, so its old state is set aside before the parts are
  // written.
  const ZYNIntBox cells = cells_;
  const Regions regions = std::move(regions_);
  GridSignatures whole = std::move(slabs_);

  const auto middle = whole[axis].begin() + (line - cells.lo[axis]);
  const auto take = [&](GridCutBox& part, auto first, auto last) {
    part.cells_ = cells;
    (&part == &lower ? part.cells_.hi : part.cells_.lo)[axis] = line;
    part.regions_.clear();
    if (std::all_of(first, last, [](const SlabCount& slab) { return slab == SlabCount(); })) return;
    for (TaggedCells::Region region : regions) {
      if (part.cells_.clipInto(region.cells)) part.regions_.push_back(std::move(region));
    }
  };
  take(lower, whole[axis].begin(), middle);
  take(upper, middle, whole[axis].end());

  const bool countLower = lower.cellsToRead() < upper.cellsToRead();
  GridCutBox& counted = countLower ? lower : upper;
  GridCutBox& rest = countLower ? upper : lower;
  counted.slabs_ = counted.regions_.empty() ? GridSignatures() : counted.countCells();
  for (int across = 0; across < 3; ++across) {
    if (across == axis || counted.regions_.empty()) continue;
    // What the counted part holds is taken off the whole, slab by slab. If 9 cells of a slab are
    // tagged and 4 of them are in the counted part, 5 remain for the other.
    for (std::size_t i = 0; i < whole[across].size(); ++i) whole[across][i] -= counted.slabs_[across][i];
  }
  countLower ? whole[axis].erase(whole[axis].begin(), middle) : whole[axis].erase(middle, whole[axis].end());
  rest.slabs_ = std::move(whole);
  lower.noteTotals(taggedIn(lower.slabs_));
  upper.noteTotals(taggedIn(upper.slabs_));
}

std::optional<int> GridCutBox::findSharedFace(const CutBox& other, bool) const {
  const auto* box = dynamic_cast<const GridCutBox*>(&other);
  // Boxes with different tags have no shared face to join at; a difference in keepUncut alone does
  // not matter.
  if (!box || ((tagMask_ ^ box->tagMask_) & ~keepUncut) != 0) return {};
  return CutBox::findSharedFace(other, false);
}

bool GridCutBox::joinAtSharedFace(const CutBox& other, bool anyMark) {
  if (!CutBox::joinAtSharedFace(other, anyMark)) return false;
  const auto& box = static_cast<const GridCutBox&>(other);
  cells_.uniteWith(box.cells_);
  regions_.insert(regions_.end(), box.regions_.begin(), box.regions_.end());
  // The old slabs do not fit the larger range of cells.
  slabs_ = {};
  return true;
}

// A covered box has no tags. Otherwise the mask is gathered from the slabs, and where these are
// missing the present mask stays. The slabs go afterwards, so a later cut has to count again.
void GridCutBox::updateTagMask() {
  if (hasMark(covered)) {
    tagMask_ = 0;
  } else if (!slabs_[0].empty()) {
    tagMask_ = 0;
    for (const SlabCount& slab : slabs_[0]) tagMask_ |= slab.mask();
  }
  slabs_ = {};
}
