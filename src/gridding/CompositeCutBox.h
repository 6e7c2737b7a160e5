// A box together with the pieces into which it has been cut. The grid decomposer cuts it along the faces of the regions
// that other grids take, marks the pieces that such a region covers, and joins the others again.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "base/TaskPool.h"
#include "gridding/CutBox.h"

class CompositeCutBox : public ZYNDoubleBox {
 public:
  // Once all is covered, only `clear` changes the state.
  enum State : unsigned { whole = 1, partlyCovered = 2, allCovered = 4 };
  using Pieces = MadeByTasks<CutBox>;

  CompositeCutBox() = default;
  explicit CompositeCutBox(const ZYNDoubleBox& box) : ZYNDoubleBox(box) {}

  // None until the first cut. A new piece stands directly before the one it was cut from.
  const Pieces& getCutBoxes() const { return cutBoxes_; }
  bool isSplit() const { return cutBoxes_.size() > 1; }
  void addCutBox(std::unique_ptr<CutBox> box) { cutBoxes_.push_back(std::move(box)); }
  void clear();

  State getState() const { return state_; }
  bool hasState(unsigned state) const { return state_ == state; }
  void updateState();  // from the marks of the pieces; a composite without pieces counts as covered

  // Whether anything was cut. `faceMark` is for the faces that the cuts make (CutBox::FaceMark).
  bool cutByPlane(const CutPlane& plane, unsigned faceMark);
  bool cutByPlanes(std::span<const CutPlane> planes, unsigned faceMark);

  // Cuts the regions out of the pieces that they overlap, and lists these overlaps. A region inside a piece, or around
  // it, cuts nothing.
  struct RegionCutRecord {
    ZYNDoubleBox box;
    bool wasCut = false;
    bool unmarked = true;  // the piece was not covered
  };
  std::vector<RegionCutRecord> cutByBoxes(std::span<const ZYNDoubleBox> regions, unsigned faceMark);

  // Marks the pieces inside the region.
  struct RegionMarking {
    bool found = false;    // a piece lies inside
    bool changed = false;  // a piece had another mark
  };
  RegionMarking markBoxesInRegion(const ZYNDoubleBox& region, unsigned mark);
  bool allInRegionHaveMark(const ZYNDoubleBox& region, unsigned mark) const;
  bool allHaveMark(unsigned mark) const { return allInRegionHaveMark(*this, mark); }

  // Joins pieces that share a whole face, starting at the first and reaching those linked with it; only open pieces, or
  // with `anyMark` pieces of the same mark. Each absorbed piece is shown to `watch` before it goes.
  bool mergePieces(bool anyMark, const std::function<void(const CutBox&)>& watch = {});
  // Joins open pieces, and lets the faces that are left stay until a later cut makes new ones.
  bool joinPieces();

  bool intersectsProperly(const ZYNDoubleBox& other, ZYNDoubleBox& shared) const;
  void resetPieceFlags();
  void takePiece(CutBox& piece, std::deque<CutBox*>& pieces);  // out of its neighbourhood; it stays in the composite
  static void releaseQueue(std::deque<CutBox*>& pieces);

 private:
  Pieces cutBoxes_;
  State state_ = whole;
};
