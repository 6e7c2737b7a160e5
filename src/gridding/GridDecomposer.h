// Takes apart local grids that overlap in part, which no structured grid can have. Where two overlap, the larger one
// keeps its box and gets a grid for both inside it; the other one is replaced by grids for what is left of it. What
// cannot be cut, such as a fan, keeps its box in any case.
#pragma once

#include <cstdint>
#include <exception>
#include <stdexcept>
#include <vector>

class GridRun;
class GridSpace;

namespace GridDecomposer {

// There are more pieces than the project allows.
struct OverlappingGridRejected : std::exception {
  OverlappingGridRejected(std::int64_t partialOverlaps, std::int64_t pieces)
      : partialOverlaps(partialOverlaps), pieces(pieces) {}
  const char* what() const noexcept override { return "too many overlaps of local grids"; }

  std::int64_t partialOverlaps;  // met while the spaces were put into the tree
  std::int64_t pieces;
};

struct LogicError : std::logic_error {
  using std::logic_error::logic_error;
};

}  // namespace GridDecomposer

// Once the local grids stand in the tree, and before `insertInflationSpaces`. Throws what stands above.
void resolveOverlaps(GridRun& run);

// The last resort: of two local grids that still overlap in part one counts as cut, and goes when the tree is rebuilt.
enum class PartialOverlaps { quiet, reported };
void reportPartialOverlaps(GridRun& run, PartialOverlaps told);

// A space for each piece of another one that carries the mark. They stand in no tree yet.
std::vector<GridSpace*> createMarkedAtomicSpaces(GridSpace& space, unsigned mark);
