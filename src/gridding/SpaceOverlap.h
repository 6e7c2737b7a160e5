// How two grid spaces overlap, by the pieces into which they have been cut, and who has cut whom.
#pragma once

#include <vector>

#include "gridding/CompositeCutBox.h"
#include "gridding/GridSpace.h"

namespace SpaceOverlap {

// Bits. Below `partial` no volume is shared, or one space has all of the other.
enum : unsigned {
  inside = 1,  // the first lies in the second
  contains = 2,
  partial = 4,    // a piece of each overlap, and neither contains the other
  bothWhole = 8,  // neither space had been cut into pieces before
  secondSplit = 16,
  firstSplit = 32,
  bothSplit = 64
};

// Looks no further than the first pieces that share volume.
unsigned classify(const GridSpace& first, const GridSpace& second);
// Lists where pieces overlap; `unmarked` says that the piece of the first space is not covered.
unsigned collectBoxes(const GridSpace& first, const GridSpace& second,
                      std::vector<CompositeCutBox::RegionCutRecord>& boxes);

}  // namespace SpaceOverlap

bool isCreatorDecomposable(const GridSpace& space);  // other grids may cut the object whose space it is
bool isDecomposable(const GridSpace& space);         // or the space has `mayBeCut`
// Of two spaces that overlap, the larger one cuts, and always the one that cannot be cut itself.
bool shouldCut(const GridSpace& cutter, const GridSpace& target);
// Notes who has cut the space, and whom it has cut. Nothing is noted of two spaces when one already has the other in
// its lists.
void addCutterSpace(GridSpace& space, GridSpace& cutter);
void addCutTargetSpace(GridSpace& space, GridSpace& target);
void resetDecomposition(GridSpace& space);  // the space counts as uncut; its lists stay

bool isCutOrMismatched(const GridSpace& space);
bool isSubtreeUncut(const GridSpace& space);  // all that is in it
// The innermost space around both, or one of the two. Null in different trees.
GridSpace* findCommonAncestor(GridSpace& a, GridSpace& b);
