// What the grid generator notes on a positioned object. Nothing here is owned: whoever ends a grid or a grid space
// clears the links to it. A copied object starts with a fresh state and takes over the level alone.
#pragma once

#include <array>
#include <cstdint>

class GeomGridInterface;
class GridSpace;
class PRJTransfObj;

struct GridState {
  GeomGridInterface* holder = nullptr;            // the finished grid that holds the object
  GridSpace* space = nullptr;                     // the grid space that records it
  std::array<GridSpace*, 3> axisSpaces{};         // the spaces whose lines it follows along x, y, z
  PRJTransfObj* localizedSpace = nullptr;         // the space of its own localized grid
  PRJTransfObj* inflationSpace = nullptr;         // the space of its inflation box
  uint32_t level = 0;                             // depth of the space it stands in
  bool givesKeyPoints = true;                     // its faces become grid lines
  std::array<std::array<float, 2>, 3> bounds{};   // inflation box: [axis][low, high], global metres
  std::array<std::array<bool, 2>, 3> inflates{};  // sides on which its grid constraints widen it
  uint32_t thinFlags = 0;                         // x low 1, x high 2, y low 4, y high 8, z low 16, z high 32

  // The space whose bounds and constraints count in place of the object's own, if any.
  PRJTransfObj* standIn() const { return localizedSpace ? localizedSpace : inflationSpace; }
};
