/*
 * Keeps the cuts of a box as a binary tree in one array and derives from it which pieces touch.
 * Cutting appends two parts, and each finished part is tied to its piece. Linking then splits the
 * tree into small parts and handles them in parallel: each task looks up candidates from the root
 * and writes the ids and neighbours of its own pieces, reading foreign ids from the tree rather
 * than from the boxes.
 */
#include "gridding/CutTree.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <span>
#include <utility>

#include "base/NearlyEqual.h"
#include "base/TaskPool.h"

int CutTree::cut(int part, const CutPlane& plane) {
  const int lower = static_cast<int>(parts_.size());
  // The entry is written before the array grows, and parts are named by number because growing may
  // move them. The first cut turns part 0 into parts 1 and 2.
  parts_[part] = {plane.position, plane.axis, lower};
  parts_.resize(parts_.size() + 2);
  return lower;
}

void CutTree::setPiece(int part, CutBox& piece, int id) {
  parts_[part].next = static_cast<int>(pieces_.size());
  pieces_.push_back({&piece, id});
}

void CutTree::linkPieces() const {
  const std::vector<int> parts = findSmallParts();
  inParallel(parts.size(), [&](std::size_t i) { linkPiecesOf(parts[i]); });
}

// Parts with few pieces, which together are the whole.
std::vector<int> CutTree::findSmallParts() const {
  constexpr int few = 48;
  std::vector<int> pieces(parts_.size(), 1), small;
  // Halves have higher numbers than the part they came from, so going backwards finds their counts
  // ready.
  for (std::size_t i = parts_.size(); i-- > 0;) {
    const auto [position, axis, lower] = parts_[i];
    if (axis < 0) continue;
    pieces[i] = pieces[lower] + pieces[lower + 1];
    if (pieces[i] <= few) continue;
    // A part of 60 pieces split into 50 and 10 hands over the 10 here; the 50 was divided further
    // at its own entry. So each piece falls into exactly one small part.
    for (const int half : {lower, lower + 1}) {
      if (pieces[half] <= few) small.push_back(half);
    }
  }
  if (pieces[0] <= few) small.push_back(0);
  return small;
}

struct CutTree::Bounds {
  std::array<double, 3> lo, hi;

  // By more than `nearlyEqual` allows.
  Bounds widened() const {
    // The constant term also widens a bound at 0, where the relative one vanishes.
    const auto margin = [](double bound) { return std::abs(bound) * 0x1p-21 + 0x1p-45; };
    Bounds wide = *this;
    for (int axis = 0; axis < 3; ++axis) {
      wide.lo[axis] -= margin(lo[axis]);
      wide.hi[axis] += margin(hi[axis]);
    }
    return wide;
  }
  bool meets(const Bounds& other) const {
    bool meets = true;
#pragma GCC unroll 3
    for (int axis = 0; axis < 3; ++axis) meets &= (lo[axis] <= other.hi[axis]) & (other.lo[axis] <= hi[axis]);
    return meets;
  }
  bool nearlyMeets(const Bounds& other) const {
    for (int axis = 0; axis < 3; ++axis) {
      if (!atLeastNearly(hi[axis], other.lo[axis]) || !atLeastNearly(other.hi[axis], lo[axis])) return false;
    }
    return true;
  }
};

struct CutTree::Piece {
  Bounds bounds;
  CutBox* box;
  int id;
};

std::vector<CutTree::Piece> CutTree::findPieces(int from, const Bounds& meeting) const {
  std::vector<Piece> pieces;
  std::vector<int> open{from};
  while (!open.empty()) {
    const auto [position, axis, next] = parts_[open.back()];
    open.pop_back();
    if (axis < 0) {
      const auto [box, id] = pieces_[next];
      pieces.push_back({{box->lo, box->hi}, box, id});
      continue;
    }
    // Both comparisons include equality, so a range that ends on the plane goes down both halves
    // and finds the pieces on its far side.
    if (meeting.lo[axis] <= position) open.push_back(next);
    if (meeting.hi[axis] >= position) open.push_back(next + 1);
  }
  return pieces;
}

void CutTree::linkPiecesOf(int part) const {
  constexpr double far = std::numeric_limits<double>::infinity();
  const std::vector<Piece> pieces = findPieces(part, {{-far, -far, -far}, {far, far, far}});
  Bounds whole = pieces.front().bounds;
  for (const Piece& piece : pieces) {
    for (int axis = 0; axis < 3; ++axis) {
      whole.lo[axis] = std::min(whole.lo[axis], piece.bounds.lo[axis]);
      whole.hi[axis] = std::max(whole.hi[axis], piece.bounds.hi[axis]);
    }
  }
  std::vector<Piece> around = findPieces(0, whole.widened());
  // `setNeighbours` takes the list as it is, so the candidates are sorted by id before the lists
  // are filled from them.
  std::ranges::sort(around, {}, &Piece::id);
  std::vector<const Piece*> near(around.size());
  for (const Piece& piece : pieces) {
    const Bounds wide = piece.bounds.widened();
    std::size_t count = 0;
    for (const Piece& other : around) {
      // Each candidate is written to the next slot, but the slot is kept only if the bounds meet;
      // otherwise the next candidate overwrites it. The finer test follows on the few that remain.
      near[count] = &other;
      count += wide.meets(other.bounds);
    }
    CutBox::Neighbours touching;
    touching.reserve(count);
    for (const Piece* other : std::span(near).first(count)) {
      if (other->box != piece.box && piece.bounds.nearlyMeets(other->bounds)) touching.push_back(other->box);
    }
    piece.box->setId(piece.id);
    piece.box->setNeighbours(std::move(touching));
  }
}
