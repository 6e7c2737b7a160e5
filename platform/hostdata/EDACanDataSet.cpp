/*
 * Forces the changed mark on the can's size and its position along axes 0 and 1, and hides the
 * position along axis 2.
 */
#include "hostdata/EDACanDataSet.h"

namespace zyndata {

EDACanDataSet::EDACanDataSet(AttributeResolver* resolver) : Cloned(resolver, "EDACan") {
  ownSize.setForceChanged(true);
  for (const int axis : {0, 1}) position[axis].setForceChanged(true);
  setPositionVisible(2, false);
}
EDACanDataSet::~EDACanDataSet() = default;

void EDACanDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOutSized(sheet, boardSide, zRotation, ownSize, wallThickness, canMaterial);
}

}  // namespace zyndata
