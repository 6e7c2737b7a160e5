// A cuboid that can be the body of a board component: its length unit is the one in which the component's size is
// shown.
#pragma once

#include "datasets/EDAComponentIF.h"

template <class Base>
class BoardComponentBody : public Base, public zyndata::EDAComponentIF {
 public:
  using Base::Base;

  void fillEDAComponentData(zyndata::GenObjSizeDataSet& set) override {
    set.sizeLengthUnit.initValue(this->state.lengthUnit);
  }
  void applyEDAComponentData(zyndata::GenObjSizeDataSet& next, zyndata::GenObjSizeDataSet& previous,
                             zyndata::DataChangeRecord& record) override {
    unsigned unit;
    if (!next.sizeLengthUnit.getModifiedValue(unit)) return;
    previous.sizeLengthUnit.setStoredValue(this->state.lengthUnit);
    this->state.lengthUnit = unit;
    record.mark(zyndata::Change::parameter);
  }
};
