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

// For each grid the id of the other one that it goes on with, which no second grid has. The roots belong together. The
// grid of an object that has moved away goes along, unless only those `inPlace` count.
std::unordered_map<int, int> matchGrids(const std::vector<GridPlace>& grids, const std::vector<GridPlace>& others,
                                        bool inPlace = false);
