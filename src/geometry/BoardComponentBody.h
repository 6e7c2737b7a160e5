// What can be the body of a board component: its length unit is the one in which the component's size is shown.
#pragma once

#include "datasets/EDAComponentIF.h"
#include "datasets/SizeSettings.h"

template <class Base>
class BoardComponentBody : public Base, public zyndata::EDAComponentIF {
 public:
  using Base::Base;

  void fillEDAComponentData(zyndata::GenObjSizeDataSet& set) override { set.sizeLengthUnit.initValue(sizeUnit()); }
  void applyEDAComponentData(zyndata::GenObjSizeDataSet& next, zyndata::GenObjSizeDataSet& previous,
                             zyndata::DataChangeRecord& record) override {
    zyndata::exchangeSizeUnit(sizeUnit(), next, previous, record);
  }

 protected:
  virtual uint32_t& sizeUnit() { return this->state.lengthUnit; }
};
