// The settings of a board of a board design: its materials, how closely it is modelled, and where it stands on another
// board, how it is mounted there.
#pragma once

#include "datasets/BoardDesignEnums.h"
#include "datasets/EDABoardMaterialProperties.h"
#include "datasets/ExactPlace.h"
#include "datasets/GenObjSizeDataSet.h"

namespace zyndata {

class EDABoardDataSet : public Cloned<EDABoardDataSet, GenObjSizeDataSet> {
 public:
  explicit EDABoardDataSet(AttributeResolver* resolver);
  ~EDABoardDataSet() override;

  EDAModellingLevelEnum modellingLevel{*this, 152};
  EDAMountTypeEnum mountType{*this, 153};
  AttachmentProperty conductorMaterial{*this, 154, "conductorMaterial", AttributeType::material};
  AttachmentProperty dielectricMaterial{*this, 155, "dielectricMaterial", AttributeType::material};
  AttachmentProperty connectorMaterial{*this, 156, "connectorMaterial", AttributeType::material};
  EDARotationEnum zRotation{*this, 157};
  EDASideEnum boardSide{*this, 158};  // of the other board
  Number standoff{*this, 159, "standoff", sizeLengthUnit};
  Number boardOffset{*this, 160, "boardOffset", sizeLengthUnit};
  Number connectorHeight{*this, 161, "connectorHeight", sizeLengthUnit};
  Number connectorWidth{*this, 162, "connectorWidth", sizeLengthUnit};
  EDABoardMaterialProperties material{*this, 163};      // shown or hidden by the board itself
  ExactPlace connectorPlace{*this, 171, "exactPlace"};  // of undo data alone

  bool mounted = false;  // on another board; set before the visibility is updated

  void updateVisibility() override;
  void fillPropertySheet(PropertySheet& sheet) override;

  static void appendFindProperties(FindProperties& list, AttributeResolver* resolver);
};

}  // namespace zyndata
