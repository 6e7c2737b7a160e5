// Ways through a tree of grid spaces.
//
//   for (GridSpace& space : preorder(*run.root)) space.minimumCellSize = smallest;
//
// A walk lists its spaces before the first step, so the tree may change under way.
#pragma once

#include <cstddef>
#include <ranges>
#include <utility>
#include <vector>

#include "grid/BoxIndex.h"
#include "gridding/GridSpace.h"

std::vector<GridSpace*> listPreorder(GridSpace& root);
std::vector<GridSpace*> listPostorder(GridSpace& root);
std::vector<GridSpace*> listBreadthFirst(GridSpace& root);

inline auto walkOver(std::vector<GridSpace*> spaces) {
  return std::move(spaces) | std::views::transform([](GridSpace* space) -> GridSpace& { return *space; });
}

// The root comes first: each space before its children, and after a child all that is in it.
inline auto preorder(GridSpace& root) { return walkOver(listPreorder(root)); }
// The root comes last: each space after all that is in it.
inline auto postorder(GridSpace& root) { return walkOver(listPostorder(root)); }
// Level by level.
inline auto breadthFirst(GridSpace& root) { return walkOver(listBreadthFirst(root)); }

// Calls `f(first, second)` for the pairs whose working boxes meet, touching included, in the order of the list.
template <class F>
void forEachMeetingPair(const std::vector<GridSpace*>& spaces, F f) {
  std::vector<ZYNDoubleBox> boxes;
  boxes.reserve(spaces.size());
  for (const GridSpace* space : spaces) boxes.push_back(space->getWorkingBox());
  const BoxIndex index(boxes);
  for (std::size_t i = 0; i < spaces.size(); ++i) {
    for (const std::size_t j : index.findMeeting(boxes[i])) {
      if (j > i) f(*spaces[i], *spaces[j]);
    }
  }
}
