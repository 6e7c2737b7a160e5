/*
 * Keeps a box as a list of pieces that is rebuilt with every cut. Cutting makes pieces, marking
 * covers some of them, and joining merges those that needn't stay apart; the state sums up the
 * marks and is brought up to date after marking and joining, not after cutting. The composite owns
 * its pieces, while neighbours and queues hold plain pointers to them, so a piece may be erased
 * only when no walk needs it any more.
 */
#include "gridding/CompositeCutBox.h"

#include <algorithm>
#include <utility>

void CompositeCutBox::clear() {
  cutBoxes_.clear();
  state_ = whole;
}

void CompositeCutBox::updateState() {
  // Full coverage is final here, even if marks change afterwards. If no piece is covered, the
  // state stays as it was.
  if (state_ == allCovered) return;
  const auto isCovered = [](const auto& box) { return box->hasMark(CutBox::covered); };
  const std::size_t covered = std::count_if(cutBoxes_.begin(), cutBoxes_.end(), isCovered);
  if (covered == cutBoxes_.size()) {
    state_ = allCovered;
  } else if (covered > 0) {
    state_ = partlyCovered;
  }
}

bool CompositeCutBox::cutByPlane(const CutPlane& plane, unsigned faceMark) {
  if (cutBoxes_.empty()) {
    if (state_ == allCovered || !planeCrossesBox(*this, plane)) return false;
    // The first cut needs a piece to work on, so one as large as the composite is made. This waits
    // until the plane is known to cross, so that a miss leaves the composite without pieces.
    addCutBox(std::make_unique<CutBox>(*this));
  }
  Pieces pieces;
  pieces.reserve(cutBoxes_.size());
  for (std::unique_ptr<CutBox>& box : cutBoxes_) {
    if (std::unique_ptr<CutBox> piece = box->cutByPlane(plane, faceMark)) pieces.push_back(std::move(piece));
    pieces.push_back(std::move(box));
  }
  const bool cut = pieces.size() > cutBoxes_.size();
  cutBoxes_ = std::move(pieces);
  resetPieceFlags();
  return cut;
}

bool CompositeCutBox::cutByPlanes(std::span<const CutPlane> planes, unsigned faceMark) {
  bool cut = false;
  for (const CutPlane& plane : planes) {
    // The result so far isn't part of the condition, so the remaining planes still cut after one
    // has succeeded.
    if (planeCrossesBox(*this, plane) && cutByPlane(plane, faceMark)) cut = true;
  }
  return cut;
}

namespace {

bool overlapProperly(const ZYNDoubleBox& a, const ZYNDoubleBox& b, ZYNDoubleBox& shared) {
  // Boxes that merely touch share a planar region, which doesn't count as an overlap.
  return a.intersectPartially(shared, b) && !shared.planar;
}

}  // namespace

std::vector<CompositeCutBox::RegionCutRecord> CompositeCutBox::cutByBoxes(std::span<const ZYNDoubleBox> regions,
                                                                          unsigned faceMark) {
  std::vector<RegionCutRecord> records;
  for (const ZYNDoubleBox& region : regions) {
    RegionCutRecord record;
    if (cutBoxes_.empty()) {
      if (!overlapProperly(region, *this, record.box)) continue;
      // This cut may create the first pieces, and the next region then takes the path below. A
      // region around the whole composite is recorded with wasCut false and leaves it without
      // pieces.
      record.wasCut = cutByPlanes(getBoxFacePlanes(record.box), faceMark);
      records.push_back(record);
      continue;
    }
    Pieces pieces;
    for (std::unique_ptr<CutBox>& box : cutBoxes_) {
      if (overlapProperly(region, *box, record.box)) {
        const std::size_t before = pieces.size();
        // The planes are those of the overlap, not of the region, and each cuts what the ones
        // before have left of the piece. Pieces split off go into the new list and meet the next
        // region, but not this one again.
        for (const CutPlane& plane : getBoxFacePlanes(record.box)) {
          if (std::unique_ptr<CutBox> piece = box->cutByPlane(plane, faceMark)) pieces.push_back(std::move(piece));
        }
        record.wasCut = pieces.size() > before;
        record.unmarked = !box->hasMark(CutBox::covered);
        records.push_back(record);
      }
      pieces.push_back(std::move(box));
    }
    cutBoxes_ = std::move(pieces);
  }
  return records;
}

CompositeCutBox::RegionMarking CompositeCutBox::markBoxesInRegion(const ZYNDoubleBox& region, unsigned mark) {
  RegionMarking marking;
  for (const std::unique_ptr<CutBox>& box : cutBoxes_) {
    if (!coversBox(region, *box)) continue;
    marking.found = true;
    if (box->setMark(mark)) marking.changed = true;
  }
  updateState();
  return marking;
}

bool CompositeCutBox::allInRegionHaveMark(const ZYNDoubleBox& region, unsigned mark) const {
  // Pieces that aren't wholly inside the region don't matter, so the answer is also true if none
  // is.
  return std::all_of(cutBoxes_.begin(), cutBoxes_.end(),
                     [&](const auto& box) { return box->hasMark(mark) || !coversBox(region, *box); });
}

bool CompositeCutBox::mergePieces(bool anyMark, const std::function<void(const CutBox&)>& watch) {
  if (cutBoxes_.empty()) return false;
  resetPieceFlags();
  std::vector<CutBox*> absorbed, reached{cutBoxes_.front().get()};
  reached.front()->addVisitFlags(CutBox::queued);
  // Goes from neighbour to neighbour, and the list grows on the way, hence the index instead of an
  // iterator. The queued flag keeps a piece from entering twice. A piece absorbed after it was
  // queued has the done flag and is skipped.
  for (std::size_t next = 0; next < reached.size(); ++next) {
    CutBox& piece = *reached[next];
    if (piece.hasVisitFlag(CutBox::done)) continue;
    piece.absorbNeighbours(absorbed, anyMark);
    for (CutBox* neighbour : piece.getNeighbours()) {
      if (neighbour->hasVisitFlag(CutBox::queued | CutBox::done)) continue;
      neighbour->addVisitFlags(CutBox::queued);
      reached.push_back(neighbour);
    }
  }
  if (watch) {
    for (const CutBox* piece : absorbed) watch(*piece);
  }
  // Erased only now, since the walk and watch still use pointers to the absorbed pieces.
  std::erase_if(cutBoxes_, [](const auto& box) { return box->hasVisitFlag(CutBox::done); });
  resetPieceFlags();
  return !absorbed.empty();
}

bool CompositeCutBox::joinPieces() {
  // Leaving early also keeps updateState from declaring a composite without pieces covered.
  if (cutBoxes_.empty()) return false;
  const bool joined = mergePieces(false);
  for (const std::unique_ptr<CutBox>& box : cutBoxes_) box->freezeFaces();
  updateState();
  return joined;
}

bool CompositeCutBox::intersectsProperly(const ZYNDoubleBox& other, ZYNDoubleBox& shared) const {
  return overlapProperly(*this, other, shared);
}

void CompositeCutBox::resetPieceFlags() {
  for (const std::unique_ptr<CutBox>& box : cutBoxes_) box->resetVisitFlags();
}

void CompositeCutBox::takePiece(CutBox& piece, std::deque<CutBox*>& pieces) {
  piece.detachFromNeighbours();
  pieces.push_back(&piece);
}

// Empties the queue and resets the flags of its pieces, which live on in their composite.
void CompositeCutBox::releaseQueue(std::deque<CutBox*>& pieces) {
  for (; !pieces.empty(); pieces.pop_front()) pieces.front()->resetVisitFlags();
}
