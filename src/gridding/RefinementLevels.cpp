/*
 * Turns cell sizes into counts of divisions by a ratio, and the grid constraints of objects and
 * spaces into cell sizes.
 */
#include "gridding/RefinementLevels.h"

#include <algorithm>
#include <cmath>

#include "gridding/GridSpace.h"
#include "model/GridConstIF.h"

namespace {

double exactLevel(double coarse, double fine, int ratio) {
  // For 0.8, 0.1 and the ratio 2 this is 3. A fine size of 0 or a ratio of 1 gives no finite
  // value, which counts as level 0.
  const double level = std::log2(coarse / fine) / std::log2(ratio);
  return std::isfinite(level) ? level : 0;
}

// A maximum size goes before a minimum number, and a minimum size raises either: 6 cells on an
// extent of 1.2 ask for 0.2, which a minimum of 0.25 turns into 0.25.
std::optional<double> constraintCellSize(const PRJTransfObj& object, int index, const ZYNDoubleBox& box) {
  const GridConstIF* const constraint = object.constraintAlong(indexToAxis(index)).constraint;
  if (!constraint) return {};
  double size = 0;
  if (const auto maximum = constraint->getMaximumSize()) {
    size = *maximum;
  } else if (const auto number = constraint->getMinimumNumber()) {
    size = box.size()[index] / std::max(*number, 1u);
  }
  return constraint->hasMinimumSize() ? std::max<double>(size, constraint->getMinimumSize()) : size;
}

}  // namespace

// Rounds to the nearest level, so 2.6 gives 3, and raises negative ones to 0.
int levelForCellSize(double coarse, double fine, int ratio) {
  return std::max(static_cast<int>(std::lround(exactLevel(coarse, fine, ratio))), 0);
}

int levelForCellSizeTruncated(double coarse, double fine, int ratio) {
  return static_cast<int>(exactLevel(coarse, fine, ratio));
}

std::optional<double> objectConstraintCellSize(PRJTransfObj& object, int index) {
  if (object.state.localizedGrid == 1) return {};
  return constraintCellSize(object, index, object.getInflatedBox());
}

std::optional<double> spaceConstraintCellSize(const GridSpace& space, int index) {
  if (!space.creator) return {};
  return constraintCellSize(*space.creator, index, space.box);
}
