// Where an object stands, to the last bit, for undo: position and size do not tell its turn, and setting them again
// would round.
#pragma once

#include <cstring>

#include "base/Transform3D.h"
#include "data/UndoValue.h"

namespace zyndata {

struct Place {
  Transform3D transform;  // to the parent's frame
  int collapsedTo = 0, collapseDirection = 1;

  // Equal to the last bit, while transforms alone are equal when they are nearly so.
  friend bool operator==(const Place& a, const Place& b) { return std::memcmp(&a, &b, sizeof(Place)) == 0; }
};
static_assert(sizeof(Place) == sizeof(Transform3D::PlainRecord) + 2 * sizeof(int));  // no padding, which may differ

using ExactPlace = UndoValue<Place>;

}  // namespace zyndata
