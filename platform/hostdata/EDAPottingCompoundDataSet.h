// The settings of a potting compound on a board: how it lies there, and how large and of what its body is.
#pragma once

#include "datasets/BoardDesignEnums.h"
#include "datasets/GenObjSizeDataSet.h"

namespace zyndata {

class EDAPottingCompoundDataSet : public Cloned<EDAPottingCompoundDataSet, GenObjSizeDataSet> {
 public:
  explicit EDAPottingCompoundDataSet(AttributeResolver* resolver);
  ~EDAPottingCompoundDataSet() override;

  EDARotationEnum zRotation{*this, 152};
  EDASideEnum boardSide{*this, 153};
  AttachmentProperty pottingMaterial{*this, 154, "pottingMaterial", AttributeType::material};

  void fillPropertySheet(PropertySheet& sheet) override;
};

}  // namespace zyndata
