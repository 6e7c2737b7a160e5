/*
 * Holds a block of layer cells with tag counts for each slab across the three axes, and keeps
 * these up to date while the block is cut. A cut shares out cells, tagged regions and slabs
 * between this box and the new piece; only one part is counted again, and the other follows by
 * subtraction. Taking a piece back or joining drops the slabs, and cutAtLine counts them anew when
 * it needs them.
 */
#include "gridding/GridCutBox.h"

#include <algorithm>
#include <utility>

namespace {

// Each cell lies in one slab across the first axis, so this axis alone gives the total; adding all
// three would count a cell three times.
std::uint64_t taggedIn(const GridSignatures& slabs) {
  std::uint64_t tagged = 0;
  for (const SlabCount& slab : slabs[0]) tagged += slab.refined;
  return tagged;
}

}  // namespace

GridCutBox::GridCutBox(const TaggedCells& layer, const ZYNDoubleBox& box) : GridCutBox(layer, box, Uncounted()) {
  cells_ = layer.cellsOf(box);
  const std::vector<TaggedCells::Region> regions = layer.taggedRegionsIn(cells_);
  regions_.assign(regions.begin(), regions.end());
  computeSignatures();
}

void GridCutBox::computeSignatures() {
  slabs_ = countCells();
  // Provisional, until updateTagMask reads the actual bits from the slabs.
  tagMask_ = refineAny;
  noteTotals(taggedIn(slabs_));
}

void GridCutBox::noteTotals(std::uint64_t tagged) {
  taggedCount_ = tagged;
  // 30 tagged cells of 40 give 0.75; without the cast, integer division would give 0.
  fillRatio_ = tagged == 0 ? 0 : static_cast<double>(tagged) / cells_.volume();
  if (tagged == 0) setMark(covered);
}

std::int64_t GridCutBox::cellsToRead() const {
  std::int64_t cells = 0;
  for (const TaggedCells::Region& region : regions_) cells += region.cells.volume();
  return cells;
}

std::optional<CutPlane> GridCutBox::planeAt(const CutPosition& where) const {
  const auto [axis, index, side] = where;
  // Only lines between two cells can cut: 5 cells along the axis allow the indices 0 to 3.
  if (axis < 0 || axis > 2 || index < 0 || index >= cells_.getExtents()[axis] - 1) return {};
  const CutPlane plane{axis, layer_->getLines(axis)[lineAbove(where)]};
  return planeCrossesBox(*this, plane) ? std::optional(plane) : std::nullopt;
}

std::unique_ptr<GridCutBox> GridCutBox::cut(const CutPosition& where, unsigned faceMark) {
  const std::optional<CutPlane> plane = planeAt(where);
  return plane ? cutAtLine(*plane, lineAbove(where), faceMark) : nullptr;
}

// For cuts on trial, which takeBack can undo: no neighbours are linked. The position is not
// checked, and the slabs must be present, as they are not counted here.
std::unique_ptr<GridCutBox> GridCutBox::cutUnlinked(const CutPosition& where) {
  std::unique_ptr<GridCutBox> piece(new GridCutBox(*layer_, *this, Uncounted()));
  const int line = lineAbove(where);
  divide({where.axis, layer_->getLines(where.axis)[line]}, joinable, *piece);
  divideCells(*this, *piece, where.axis, line);
  return piece;
}

void GridCutBox::takeBack(const GridCutBox& upper) {
  hi = upper.hi;
  cells_.hi = upper.cells_.hi;
  regions_.insert(regions_.end(), upper.regions_.begin(), upper.regions_.end());
  slabs_ = {};
  tagMask_ |= upper.tagMask_;
  // Comes before the totals, which mark the box as covered again if neither part has tags.
  setMark(open);
  noteTotals(taggedCount_ + upper.taggedCount_);
}

std::unique_ptr<CutBox> GridCutBox::cutByPlane(const CutPlane& plane, unsigned faceMark) {
  if (!planeCrossesBox(*this, plane)) return nullptr;
  const int line = layer_->lineAt(plane.axis, plane.position);
  // The line must lie strictly inside: cells from 4 to 9 can be cut at 5 to 8.
  if (line <= cells_.lo[plane.axis] || line >= cells_.hi[plane.axis]) return nullptr;
  return cutAtLine({plane.axis, layer_->getLines(plane.axis)[line], plane.upward}, line, faceMark);
}

std::unique_ptr<GridCutBox> GridCutBox::cutAtLine(const CutPlane& plane, int line, unsigned faceMark) {
  if (slabs_[plane.axis].empty()) computeSignatures();
  std::unique_ptr<GridCutBox> piece(new GridCutBox(*layer_, *this, Uncounted()));
  divide(plane, faceMark, *piece);
  shareNeighbours(*piece, plane);
  // The new piece is the upper part for an upward plane, otherwise the lower one.
  plane.upward ? divideCells(*this, *piece, plane.axis, line) : divideCells(*piece, *this, plane.axis, line);
  return piece;
}

// Both parts take their slabs across `axis` as they are. Across the other axes the part with less to read is counted,
// and the other one is the rest. A part without tags has nothing to read.
void GridCutBox::divideCells(GridCutBox& lower, GridCutBox& upper, int axis, int line) {
  // Taken out first, because one of the two parts is this box, and its members are overwritten
  // below.
  const ZYNIntBox cells = cells_;
  const Regions regions = std::move(regions_);
  GridSignatures whole = std::move(slabs_);

  const auto middle = whole[axis].begin() + (line - cells.lo[axis]);
  const auto take = [&](GridCutBox& part, auto first, auto last) {
    part.cells_ = cells;
    (&part == &lower ? part.cells_.hi : part.cells_.lo)[axis] = line;
    part.regions_.clear();
    if (std::all_of(first, last, [](const SlabCount& slab) { return slab == SlabCount(); })) return;
    // Works on a copy, as a region that crosses the cut goes clipped into both parts.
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
    // Both parts have the same slabs across this axis: 9 tagged cells in the whole and 2 in the
    // counted part leave 7.
    for (std::size_t i = 0; i < whole[across].size(); ++i) whole[across][i] -= counted.slabs_[across][i];
  }
  countLower ? whole[axis].erase(whole[axis].begin(), middle) : whole[axis].erase(middle, whole[axis].end());
  rest.slabs_ = std::move(whole);
  lower.noteTotals(taggedIn(lower.slabs_));
  upper.noteTotals(taggedIn(upper.slabs_));
}

std::optional<int> GridCutBox::findSharedFace(const CutBox& other, bool) const {
  const auto* box = dynamic_cast<const GridCutBox*>(&other);
  // Boxes that ask for different refinement stay apart; a difference in keepUncut alone does not
  // matter.
  if (!box || ((tagMask_ ^ box->tagMask_) & ~keepUncut) != 0) return {};
  return CutBox::findSharedFace(other, false);
}

bool GridCutBox::joinAtSharedFace(const CutBox& other, bool anyMark) {
  if (!CutBox::joinAtSharedFace(other, anyMark)) return false;
  const auto& box = static_cast<const GridCutBox&>(other);
  cells_.uniteWith(box.cells_);
  regions_.insert(regions_.end(), box.regions_.begin(), box.regions_.end());
  slabs_ = {};
  return true;
}

// Without slabs the mask stays as it was. The slabs are released afterwards, and a later cut that
// counts them again also makes the mask provisional again.
void GridCutBox::updateTagMask() {
  if (hasMark(covered)) {
    tagMask_ = 0;
  } else if (!slabs_[0].empty()) {
    tagMask_ = 0;
    for (const SlabCount& slab : slabs_[0]) tagMask_ |= slab.mask();
  }
  slabs_ = {};
}
