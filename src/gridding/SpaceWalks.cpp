/*
 * Lists the spaces of a tree, the root included, in three orders and without recursion, so depth
 * costs no call stack. The first two take from the back of a waiting list; the third uses its own
 * result as the queue.
 */
#include "gridding/SpaceWalks.h"

#include <algorithm>

std::vector<GridSpace*> listPreorder(GridSpace& root) {
  std::vector<GridSpace*> list, waiting{&root};
  while (!waiting.empty()) {
    GridSpace* const space = waiting.back();
    waiting.pop_back();
    list.push_back(space);
    // Pushed in reverse, so that the first child is on top and comes next.
    waiting.insert(waiting.end(), space->children.rbegin(), space->children.rend());
  }
  return list;
}

// The reverse of a walk that goes from the last child to the first.
std::vector<GridSpace*> listPostorder(GridSpace& root) {
  std::vector<GridSpace*> list, waiting{&root};
  while (!waiting.empty()) {
    GridSpace* const space = waiting.back();
    waiting.pop_back();
    list.push_back(space);
    waiting.insert(waiting.end(), space->children.begin(), space->children.end());
  }
  // With children A and B, and C in A, the walk gives root, B, A, C, which turns into C, A, B,
  // root.
  std::ranges::reverse(list);
  return list;
}

std::vector<GridSpace*> listBreadthFirst(GridSpace& root) {
  std::vector<GridSpace*> list{&root};
  for (std::size_t i = 0; i < list.size(); ++i) {
    const std::vector<GridSpace*>& children = list[i]->children;
    list.insert(list.end(), children.begin(), children.end());
  }
  return list;
}
