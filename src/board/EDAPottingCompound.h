// The compound with which a part of a board is potted. Its body is its first child.
#pragma once

#include "board/EDAObject.h"

class EDAPottingCompound : public EDAObject<EDAPottingCompound, EDARecord, TypeCode::pottingCompound> {
 public:
  using EDAObject::EDAObject;

  void fillDataSet(zyndata::DataSet& set) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
};
