/*
 * Gives the single-precision ends of a box along one axis, with the upper end read directly or
 * added up from corner and size.
 */
#include "grid/GridRules.h"

LineInterval intervalOf(const ZYNDoubleBox& box, int index, bool readsSizes) {
  const double high = readsSizes ? box.lo[index] + box.size()[index] : box.hi[index];
  return {static_cast<float>(box.lo[index]), static_cast<float>(high)};
}
