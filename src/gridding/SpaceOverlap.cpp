/*
 * Compares two spaces piece by piece and keeps the record of who has cut whom. `classify` and
 * `collectBoxes` run the same comparison, but the first stops at the first hit while the second
 * lists them all. `shouldCut` chooses between two spaces and consults the lists that
 * `addCutterSpace` fills, so a pair is not cut back the other way.
 */
#include "gridding/SpaceOverlap.h"

#include <algorithm>

namespace {

using Records = std::vector<CompositeCutBox::RegionCutRecord>;

unsigned classifyContainment(const GridSpace& first, const GridSpace& second) {
  const BoxOverlap overlap = classifySpaces(first, second);
  if (overlap.contains()) return SpaceOverlap::contains;
  return overlap.relation == BoxRelation::inside ? SpaceOverlap::inside : 0u;
}

struct Piece {
  const ZYNDoubleBox* box;
  bool unmarked;
};
std::vector<Piece> piecesOf(const GridSpace& space) {
  // An uncut space is its own single piece. The pieces are pointers into the space, so they hold
  // only as long as it is not cut or reset.
  if (!space.pieces.isSplit()) return {{&space.pieces, true}};
  std::vector<Piece> pieces;
  for (const auto& piece : space.pieces.getCutBoxes()) {
    pieces.push_back({piece.get(), !piece->hasMark(CutBox::covered)});
  }
  return pieces;
}

// Without a list of boxes the first one decides.
unsigned compare(const GridSpace& first, const GridSpace& second, Records* boxes) {
  using namespace SpaceOverlap;
  // Containment is judged by the spaces as a whole; the pieces can only add bits to it.
  unsigned code = classifyContainment(first, second);
  const bool firstIsSplit = first.pieces.isSplit(), secondIsSplit = second.pieces.isSplit();
  const unsigned shared =
      firstIsSplit ? (secondIsSplit ? bothSplit : firstSplit) : (secondIsSplit ? secondSplit : bothWhole);
  for (const Piece& a : piecesOf(first)) {
    for (const Piece& b : piecesOf(second)) {
      ZYNDoubleBox box;
      if (!a.box->intersectSolid(box, *b.box) || box.isFlat()) continue;
      // Partial means that the shared box is neither of the two pieces. Along one axis, 0..10 and
      // 6..14 share 6..10, which is partial; 0..10 and 2..6 share 2..6, the whole second piece,
      // which is not.
      const bool isPartial = !box.equals(*a.box) && !box.equals(*b.box);
      // For two uncut spaces the containment bits have said this already. Once one has been cut, a
      // piece within a piece is reported as well.
      if (shared == bothWhole && !isPartial) continue;
      code |= shared | (isPartial ? partial : 0u);
      if (!boxes) return code;
      boxes->push_back({.box = box, .unmarked = a.unmarked});
    }
  }
  return code;
}

bool has(const std::vector<GridSpace*>& list, const GridSpace& space) { return std::ranges::count(list, &space) > 0; }

}  // namespace

unsigned SpaceOverlap::classify(const GridSpace& first, const GridSpace& second) {
  return compare(first, second, nullptr);
}

unsigned SpaceOverlap::collectBoxes(const GridSpace& first, const GridSpace& second, Records& boxes) {
  boxes.clear();
  return compare(first, second, &boxes);
}

bool isCreatorDecomposable(const GridSpace& space) { return !space.creator || space.creator->isDecomposableForGrid(); }

bool isDecomposable(const GridSpace& space) { return space.mayBeCut || isCreatorDecomposable(space); }

bool shouldCut(const GridSpace& cutter, const GridSpace& target) {
  // Between two decomposable spaces of equal volume the answer is false both ways. The last
  // condition keeps a space from cutting one that has already cut it.
  return isDecomposable(target) && (!isDecomposable(cutter) || cutter.pieces.volume() > target.pieces.volume()) &&
         !has(cutter.cutters, target);
}

void addCutterSpace(GridSpace& space, GridSpace& cutter) {
  // Looks from both sides, so a pair is noted once and in one direction only.
  if (has(space.cutters, cutter) || has(space.cutTargets, cutter) || has(cutter.cutters, space)) return;
  space.cutters.push_back(&cutter);
}

void addCutTargetSpace(GridSpace& space, GridSpace& target) {
  if (has(space.cutTargets, target) || has(space.cutters, target) || has(target.cutTargets, space)) return;
  space.cutTargets.push_back(&target);
}

void resetDecomposition(GridSpace& space) {
  space.cut = GridSpace::uncut;
  space.pieces = CompositeCutBox(space.box);
}

bool isCutOrMismatched(const GridSpace& space) { return space.boundaryMismatch || space.cut == GridSpace::wasCut; }

bool isSubtreeUncut(const GridSpace& space) {
  // The space itself is not judged, so one without children always passes.
  return std::ranges::all_of(
      space.children, [](const GridSpace* child) { return !isCutOrMismatched(*child) && isSubtreeUncut(*child); });
}

GridSpace* findCommonAncestor(GridSpace& a, GridSpace& b) {
  // The list begins with `a` itself, so the answer is `a` when `b` lies in it.
  std::vector<const GridSpace*> around;
  for (const GridSpace* space = &a; space; space = space->enclosing) around.push_back(space);
  GridSpace* common = &b;
  while (common && std::ranges::count(around, common) == 0) common = common->enclosing;
  return common;
}
