/*
 * Folds the settings of further selected objects into one, and prints a setting for debugging.
 */
#include "data/Property.h"

#include <cstdio>

namespace zyndata {

bool Property::merge(const Property& other) {
  if (!mergePresence(other) || visibility == Visibility::hidden) return false;
  if (other.visibility == Visibility::shown) visibility = Visibility::shown;  // that object takes a change
  // Once mixed, it stays so: with 5, 5 and 7 the third makes it mixed, and a fourth object ends
  // here.
  if (!hasValue()) return false;
  const bool equal = other.hasValue() && valueEquals(other);
  if (!equal) state = ValueState::mixed;
  if (!forceChanged && other.forceChanged) setForceChanged(true);
  return equal;
}

bool Property::mergePresence(const Property& other) {
  if (!valid) return false;
  if (!other.valid) {
    // Through the virtual setter, so that groups which override it pass this on to their parts.
    setValid(false);
    return false;
  }
  if (other.visibility == Visibility::hidden) {
    setVisible(false);
    return false;
  }
  return true;
}

void Property::dump() const {
  std::printf("Name <%.*s> valid <%d> ", static_cast<int>(key.name.size()), key.name.data(), valid);
}

}  // namespace zyndata
