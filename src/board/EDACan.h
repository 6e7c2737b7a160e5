// A can that shields a part of a board. An enclosure, its first child, stands for it.
#pragma once

#include "board/EDAObject.h"

class GOEnclosure;

class EDACan : public EDAObject<EDACan, EDARecord, TypeCode::designCan> {
 public:
  using EDAObject::EDAObject;

  GOEnclosure* getEnclosure() const;  // null without one

  void fillDataSet(zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
};
