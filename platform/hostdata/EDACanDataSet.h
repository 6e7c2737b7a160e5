// The settings of a can on a board: how it lies there, and what the enclosure is like that stands for it.
#pragma once

#include "datasets/BoardDesignEnums.h"
#include "datasets/GenObjSizeDataSet.h"

namespace zyndata {

class EDACanDataSet : public Cloned<EDACanDataSet, GenObjSizeDataSet> {
 public:
  explicit EDACanDataSet(AttributeResolver* resolver);
  ~EDACanDataSet() override;

  EDARotationEnum zRotation{*this, 152};
  EDASideEnum boardSide{*this, 153};
  Number wallThickness{*this, 154, "wallThickness", sizeLengthUnit};
  AttachmentProperty canMaterial{*this, 155, "canMaterial", AttributeType::material};

  void fillPropertySheet(PropertySheet& sheet) override;
};

}  // namespace zyndata
