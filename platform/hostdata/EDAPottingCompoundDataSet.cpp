/*
 * Forces the changed mark on the compound's size and its position along axes 0 and 1, hides the
 * position along axis 2, and lays out the settings.
 */
#include "hostdata/EDAPottingCompoundDataSet.h"

namespace zyndata {

EDAPottingCompoundDataSet::EDAPottingCompoundDataSet(AttributeResolver* resolver)
    : Cloned(resolver, "EDAPottingCompound") {
  ownSize.setForceChanged(true);
  for (const int axis : {0, 1}) position[axis].setForceChanged(true);
  setPositionVisible(2, false);
}
EDAPottingCompoundDataSet::~EDAPottingCompoundDataSet() = default;

void EDAPottingCompoundDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOutSized(sheet, boardSide, zRotation, ownSize, pottingMaterial);
}

}  // namespace zyndata
