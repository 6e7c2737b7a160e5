// The settings of one layer of a board: its kind, its materials, and the size of its block.
#pragma once

#include "datasets/BoardDesignEnums.h"
#include "datasets/EDABoardMaterialProperties.h"
#include "datasets/GenObjSizeDataSet.h"

namespace zyndata {

class EDALayerDataSet : public Cloned<EDALayerDataSet, GenObjSizeDataSet> {
 public:
  explicit EDALayerDataSet(AttributeResolver* resolver);
  ~EDALayerDataSet() override;

  EDALayerTypeEnum layerType{*this, 152};
  AttachmentProperty layerMaterial{*this, 153, "layerMaterial", AttributeType::material};
  AttachmentProperty dielectricMaterial{*this, 154, "dielectricMaterial", AttributeType::material};
  Number layerValue{*this, 155, "layerValue"};
  EDABoardMaterialProperties material{*this, 156};  // of the block as a whole

  bool hasHolesWithMaterial = false;

  void fillPropertySheet(PropertySheet& sheet) override;
};

}  // namespace zyndata
