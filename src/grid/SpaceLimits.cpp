/*
 * Copies a grid space's limits, or gives the defaults for null.
 */
#include "grid/SpaceLimits.h"

#include "gridding/GridSpace.h"

SpaceLimits limitsOf(const GridSpace* space) {
  if (!space) return {};
  return {space->box, space->minimumCellSize, space->cut == GridSpace::wasCut};
}
