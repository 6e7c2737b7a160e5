// An object that serves as the body of a board component: it fills and applies those settings of the component's data
// set that are its own.
#pragma once

#include "data/DataChangeRecord.h"
#include "datasets/GenObjSizeDataSet.h"

namespace zyndata {

class EDAComponentIF {
 public:
  virtual void fillEDAComponentData(GenObjSizeDataSet& set) = 0;
  // As applying a data set: the previous values go to `previous`, and undo the change.
  virtual void applyEDAComponentData(GenObjSizeDataSet& next, GenObjSizeDataSet& previous,
                                     DataChangeRecord& record) = 0;

 protected:
  ~EDAComponentIF() = default;
};

}  // namespace zyndata
