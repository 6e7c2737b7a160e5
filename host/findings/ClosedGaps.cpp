#include "ClosedGaps.h"

#include <algorithm>
#include <optional>
#include <set>

#include "ModelCells.h"
#include "base/Axis.h"
#include "base/NearlyEqual.h"
#include "smartparts/electronics/GOPCB.h"

namespace {

struct Gap {
  ZYNDoubleBox box;
  int across;  // the index of the axis along which two solids are apart

  double sliver() const { return negligibleShare * (box.hi[across] - box.lo[across]); }
  bool isReachedBy(const ZYNDoubleBox& other, bool countsAtFaces) const {
    const double margin = countsAtFaces ? -sliver() : sliver();
    return box.lo[across] + margin <= other.hi[across] && other.lo[across] <= box.hi[across] - margin;
  }
  double shareBeside(const ZYNDoubleBox& other) const {  // of the area of the two faces
    return shareAlong((across + 1) % 3, other, box) * shareAlong((across + 2) % 3, other, box);
  }
  int countPassed(const ZYNDoubleBox& other) const {  // of the two those into which it goes on
    return (other.lo[across] < box.lo[across] - sliver()) + (box.hi[across] + sliver() < other.hi[across]);
  }
};

// Between two that face each other; nothing where they touch, or lie past each other.
std::optional<Gap> findGap(const ZYNDoubleBox& a, const ZYNDoubleBox& b) {
  Gap gap{{}, -1};
  for (int i = 0; i < 3; ++i) {
    gap.box.lo[i] = std::max(a.lo[i], b.lo[i]);
    gap.box.hi[i] = std::min(a.hi[i], b.hi[i]);
    if (meetAlong(i, a, b)) {
      const bool isAtEnd = nearlyEqual(a.lo[i], b.hi[i]) || nearlyEqual(b.lo[i], a.hi[i]);
      if (isAtEnd && a.isFlatAlong(i) != b.isFlatAlong(i)) return {};  // a plate beside the end of a block
    } else if (gap.across >= 0 || atLeastNearly(gap.box.hi[i], gap.box.lo[i]) ||
               nearlyZero(gap.box.lo[i] - gap.box.hi[i])) {  // at the origin
      return {};
    } else {
      std::swap(gap.box.lo[i], gap.box.hi[i]);
      gap.across = i;
    }
  }
  return gap.across < 0 ? std::nullopt : std::optional(gap);
}

// Of a thin wall, which takes no room, the box that it would have with its thickness.
ZYNDoubleBox thickBoxOf(const ModelPiece& piece) {
  if (!piece.object) return piece.box;
  const auto* const board = dynamic_cast<const GOPCB*>(piece.object->getParent());
  if (!board || piece.object->getTypeCode() != TypeCode::boardPrimitive) return piece.object->computeGlobalExtentBox();
  const PCBRecord& record = board->getRecord();
  return board->toGlobalBox(ZYNDoubleBox::fromCorners({}, {record.length, record.width, record.thickness}));
}

// As on a wall with its thickness, though it is a thin one.
bool standsOn(const ModelPiece& a, const ModelPiece& b, int i) {
  const ZYNDoubleBox one = thickBoxOf(a), other = thickBoxOf(b);
  return nearlyEqual(one.hi[i], other.lo[i]) || nearlyEqual(other.hi[i], one.lo[i]);
}

// Of two thin walls in one plane, only one that is thicker towards the gap stands between that and the other one.
bool isBehind(const ModelPiece& piece, const ModelPiece& wall, const Gap& gap) {
  const int i = gap.across;
  return wall.object && piece.box.isFlatAlong(i) && wall.box.isFlatAlong(i) &&
         nearlyEqual(piece.box.lo[i], wall.box.lo[i]) &&
         shareAlong(i, thickBoxOf(piece), gap.box) <= shareAlong(i, thickBoxOf(wall), gap.box);
}

// As the side of a cylinder from where it ends.
bool slopesAway(const ModelPiece& piece, const Gap& gap) {
  if (!piece.object || piece.box.isFlat() || piece.fillsBox()) return false;
  const int i = gap.across;
  return piece.box.lo[i] < gap.box.lo[i] ? !nearlyEqual(piece.box.hi[i], piece.boxOfPart.hi[i])
                                         : !nearlyEqual(piece.box.lo[i], piece.boxOfPart.lo[i]);
}

class ClosedGaps {
 public:
  explicit ClosedGaps(const ModelCells& model) : model_(model) {
    for (const ModelPiece& piece : model.pieces) {
      if (!piece.isSolid || !piece.isAsDrawn) continue;
      lookBesideOthers(piece);
      lookBesideWalls(piece);
    }
  }

  // By the two parts: each by its axis and the face where it begins, on which several pieces can end.
  std::map<std::pair<std::size_t, std::size_t>, std::set<std::pair<int, float>>> all;

 private:
  void lookBesideOthers(const ModelPiece& piece) {
    std::set<const ModelPiece*> beside;  // each pair once
    for (const CellBlock& cells : piece.cells) {
      for (const ModelPiece* const other : model_.findSolidsIn(cells)) {
        if (other > &piece && other->isAsDrawn) beside.insert(other);
      }
    }
    for (const ModelPiece* const other : beside) lookBetween(piece, *other);
  }

  void lookBesideWalls(const ModelPiece& piece) {
    for (int i = 0; i < 3; ++i) {
      for (const double face : {model_.domain.lo[i], model_.domain.hi[i]}) {
        ModelPiece wall{wallsOfDomain, nullptr, model_.domain, model_.domain, true, false, {}};
        wall.box.flattenAt(indexToAxis(i), face);
        const auto touches = [&](const CellBlock& cells) { return shareAlong(i, cells.box, wall.box) > 0; };
        if (std::ranges::any_of(piece.cells, touches)) lookBetween(piece, wall);
      }
    }
  }

  void lookBetween(const ModelPiece& piece, const ModelPiece& other) {
    const std::optional<Gap> gap = findGap(piece.box, other.box);
    if (!gap || !isClosed(*gap, piece.box, other.box) || standsOn(piece, other, gap->across)) return;
    if (slopesAway(piece, *gap) || slopesAway(other, *gap) || isFilled(*gap, piece, other)) return;
    all[std::minmax(piece.part, other.part)].emplace(gap->across, static_cast<float>(gap->box.lo[gap->across]));
  }

  // Two that nearly pass each other, and do so in the grid, have no gap to lose.
  bool isClosed(const Gap& gap, const ZYNDoubleBox& low, const ZYNDoubleBox& high) const {
    return std::ranges::any_of(model_.tree.cellsOf(gap.box), [&](const CellBlock& cells) {
      const CellsOfGrid& grid = model_.tree.all[cells.grid];
      for (int i = 0; i < 3; ++i) {
        ZYNDoubleBox one = low, other = high;
        if (i != gap.across && !(grid.fit(i, one) && grid.fit(i, other) && meetAlong(i, one, other))) return false;
      }
      return cells.joinsFacesOf(gap.box, gap.across) || model_.isOfOthers(cells, gap.box);
    });
  }

  // By what stands between the two, or is a thin wall on one of them, and is told itself where the grid has lost it.
  // What goes on into them, such as a potting, leaves the gap, but not where it belongs to one of them, as the base of
  // a heat sink between a chip and the fins.
  bool isFilled(const Gap& gap, const ModelPiece& one, const ModelPiece& other) const {
    return std::ranges::any_of(model_.findMeeting(gap.box), [&](std::size_t number) {
      const ModelPiece& piece = model_.pieces[number];
      const double share = gap.shareBeside(piece.box);
      const bool isThinWall = piece.isSolid && piece.box.isFlatAlong(gap.across);
      if (&piece == &one || &piece == &other || share <= negligibleShare) return false;
      if (isBehind(piece, one, gap) || isBehind(piece, other, gap)) return false;
      if (!gap.isReachedBy(piece.box, isThinWall)) return false;
      const bool isOfOne = piece.part == one.part || piece.part == other.part;
      return !piece.isAsDrawn || !goesOn(piece, gap) || (isOfOne && share > 1 - negligibleShare);
    });
  }

  // A prism may go on into one of them with its box alone.
  static bool goesOn(const ModelPiece& piece, const Gap& gap) {
    const int passed = gap.countPassed(piece.box);
    return passed == 2 || (passed == 1 && piece.fillsBox());
  }

  const ModelCells& model_;
};

}  // namespace

std::map<std::pair<std::size_t, std::size_t>, std::size_t> countClosedGaps(const ModelCells& model) {
  std::map<std::pair<std::size_t, std::size_t>, std::size_t> counts;
  for (const auto& [parts, gaps] : ClosedGaps(model).all) counts[parts] = gaps.size();
  return counts;
}
