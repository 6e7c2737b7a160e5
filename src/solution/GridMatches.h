// Grids get their ids anew in every run. What tells one again is the object whose grid it is and, where an object has
// several, its box; those of automatic gridding, whose regions are new each time, are known by their boxes alone.
#pragma once

#include <unordered_map>
#include <vector>

#include "base/ZYNBox.h"
#include "zynssv/ZYNSerial.h"

class PDSolution;
class PRJGrid;

struct GridPlace {
  int id = 0;
  ZYNSerial owner;
  ZYNDoubleBox box;
  bool automatic = false;
};
std::vector<GridPlace> listGridPlaces(const PRJGrid& root);
std::vector<GridPlace> listGridPlaces(PDSolution& solution);  // as they are stored; without those that have no lines

// For each grid the id of the other one of its owner. The roots belong together. A new tree goes on with the grids of
// the old one: no two have the same, and that of an object which has moved goes along. Results are mapped to where they
// were: only boxes that overlap count.
enum class MatchFor { newTree, mapping };
std::unordered_map<int, int> matchGrids(const std::vector<GridPlace>& grids, const std::vector<GridPlace>& others,
                                        MatchFor purpose);
