// The settings of attributes that only the electromagnetic solver reads: the sheet shows their name and notes.
#pragma once

#include "datasets/AttributeDataSet.h"

namespace zyndata {

class ElectromagneticDataSet : public Cloned<ElectromagneticDataSet, AttributeDataSet> {
 public:
  ElectromagneticDataSet() : Cloned("Electromagnetic") {}
};

}  // namespace zyndata
