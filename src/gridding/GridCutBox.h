// A box of cells that is cut until most of its cells ask for refinement; it becomes a grid of its own then. While it is
// being cut it knows what each slab of its cells holds, so that nobody who looks for a place to cut reads a cell. A box
// in which nothing asks for refinement is marked as covered.
#pragma once

#include <boost/container/small_vector.hpp>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>

#include "gridding/CutBox.h"
#include "gridding/TaggedCells.h"

// A place for a cut: along the upper face of a slab.
struct CutPosition {
  int axis = -1;   // 0 x, 1 y, 2 z
  int index = -1;  // of the slab, counted from the box's lowest cell
  int side = 1;    // where the empty part lies, as the finder says
};

// What a box adds to the sums over all boxes. Without a fill ratio it counts for nothing.
struct BoxShare {
  double volume = 0, fillRatio = 0;
  std::int64_t cells = 0;
};

class GridCutBox : public CutBox {
 public:
  // Counts its cells; may run on any thread. The layer outlives the box.
  GridCutBox(const TaggedCells& layer, const ZYNDoubleBox& box);

  const ZYNIntBox& getCells() const { return cells_; }
  std::uint64_t getTaggedCount() const { return taggedCount_; }
  double getFillRatio() const { return fillRatio_; }  // the share of its cells that ask for refinement
  BoxShare getShare() const { return {volume(), fillRatio_, cells_.volume()}; }
  const TaggedCells& getLayer() const { return *layer_; }

  // None once `updateTagMask` has read them, after a join, or in a part that a cut has left without tags.
  std::span<const SlabCount> getSlabs(int axis) const { return slabs_[axis]; }
  void computeSignatures();

  // Where the place lies, if that is inside the box.
  std::optional<CutPlane> planeAt(const CutPosition& where) const;
  // The upper part, or null and nothing changed where the place is not inside the box.
  std::unique_ptr<GridCutBox> cut(const CutPosition& where, unsigned faceMark = joinable);
  // The same for a plane on a grid line.
  std::unique_ptr<CutBox> cutByPlane(const CutPlane& plane, unsigned faceMark) override;

  // For boxes that are cut side by side, each on any thread: the upper part, while ids and neighbours stay as they are.
  // The place is inside the box.
  std::unique_ptr<GridCutBox> cutUnlinked(const CutPosition& where);
  // Takes such a cut back. Slabs are not counted again.
  void takeBack(const GridCutBox& upper);

  // Only open boxes that refine along the same axes grow together. The fill ratio stays that of the first box.
  std::optional<int> findSharedFace(const CutBox& other, bool anyMark) const override;
  bool joinAtSharedFace(const CutBox& other, bool anyMark) override;

  // The axes along which cells ask for refinement, and other tag bits. All axes while the box is being cut;
  // `updateTagMask` ends that.
  std::uint8_t getTagMask() const { return tagMask_; }
  void updateTagMask();

 private:
  struct Uncounted {};
  using Regions = boost::container::small_vector<TaggedCells::Region, 1>;
  GridCutBox(const TaggedCells& layer, const ZYNDoubleBox& box, Uncounted) : CutBox(box), layer_(&layer) {}

  std::unique_ptr<GridCutBox> cutAtLine(const CutPlane& plane, int line, unsigned faceMark);
  int lineAbove(const CutPosition& where) const { return cells_.lo[where.axis] + where.index + 1; }
  void divideCells(GridCutBox& lower, GridCutBox& upper, int axis, int line);
  GridSignatures countCells() const { return layer_->signatureOf(cells_, {regions_.data(), regions_.size()}); }
  std::int64_t cellsToRead() const;
  void noteTotals(std::uint64_t tagged);

  const TaggedCells* layer_;
  ZYNIntBox cells_;
  Regions regions_;  // where it can hold tags
  GridSignatures slabs_;
  std::uint64_t taggedCount_ = 0;
  double fillRatio_ = 0;
  std::uint8_t tagMask_ = refineAny;
};
