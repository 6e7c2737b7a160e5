// One conducting layer of a printed-circuit board: its thickness and how much of it is covered. The board's data set
// holds 32 of them, in a container that never moves them.
#pragma once

#include "data/DataSet.h"
#include "data/NumericValue.h"

namespace zyndata {

struct ConductingLayerValues {
  ConductingLayerValues(DataSet& owner, unsigned layer, const UnitProxy* thicknessUnit);  // layers 1 to 32
  ConductingLayerValues(const ConductingLayerValues&) = delete;
  ConductingLayerValues& operator=(const ConductingLayerValues&) = delete;

  void hide() { show(false, thickness, coverage); }
  void addToGroup(Group& group);  // those that are valid

  Number thickness;
  Number coverage;  // in percent
};

}  // namespace zyndata
