// The size of a part in a sheet that is not its own, such as that of a board component.
#pragma once

#include "data/DataChangeRecord.h"
#include "datasets/GenObjSizeDataSet.h"

namespace zyndata {

template <class Size>
void fillSizeSettings(GenObjSizeDataSet& set, const Size& size, unsigned unit) {
  set.sizeLengthUnit.initValue(unit);
  for (int axis = 0; axis < 3; ++axis) set.ownSize[axis].initValue(size[axis]);
}

// Takes a changed unit. The previous one goes to `previous`, and undoes the change.
inline void exchangeSizeUnit(unsigned& unit, GenObjSizeDataSet& next, GenObjSizeDataSet& previous,
                             DataChangeRecord& record) {
  unsigned chosen;
  if (!next.sizeLengthUnit.getModifiedValue(chosen)) return;
  previous.sizeLengthUnit.setStoredValue(unit);
  unit = chosen;
  record.markUnit();
}

}  // namespace zyndata
