/*
 * Turns the blank first row into a recorded addition once it is edited, drops it without the base
 * class's deletion, and works out where an added row ends up.
 */
#include "datasets/TransientSubFunctionTableProperty.h"

#include <algorithm>

namespace zyndata {

void TransientSubFunctionTableProperty::modifyRow(std::size_t index) {
  if (index == 0 && hasBlankRow_) {
    hasBlankRow_ = false;
    recordRowAdded(index);
  } else {
    TableProperty::modifyRow(index);
  }
}

void TransientSubFunctionTableProperty::deleteRow(std::size_t index) {
  if (index == 0 && hasBlankRow_) {
    hasBlankRow_ = false;
    removeRow(index);
  } else {
    TableProperty::deleteRow(index);
  }
}

// Replays the changes recorded after this addition. Added at 2, then a row added at 0 and one
// deleted at 1: 2, 3, 2.
std::size_t TransientSubFunctionTableProperty::getFinalPlace(const RowChange& addition) const {
  const RowChanges& changes = getRowChanges();
  std::size_t place = addition.index;
  auto later = std::ranges::find(changes, addition.row, &RowChange::row);
  while (later != changes.end() && ++later != changes.end()) {
    if (later->operation == RowOperation::added && later->index <= place) ++place;
    if (later->operation == RowOperation::deleted && later->index < place) --place;
  }
  return place;
}

}  // namespace zyndata
