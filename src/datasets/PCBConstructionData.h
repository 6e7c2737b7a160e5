// How a printed circuit board is built: a plate that does not conduct, with the roughness of its sides, or a conducting
// board, whose copper is given as a share of its volume, by its mass or layer by layer.
#pragma once

#include <deque>
#include <limits>

#include "data/AttachmentProperty.h"
#include "data/FindProperties.h"
#include "datasets/ConductingLayerValues.h"
#include "datasets/PCBEnums.h"

namespace zyndata {

struct PCBConstructionData {
  explicit PCBConstructionData(DataSet& owner);

  LengthUnit constructionLengthUnit;
  Number lengthX0, widthY0;
  LengthUnit thicknessUnit;  // of the board and of its layers
  Number thicknessZ0;
  PCBModelingLevelEnum modelingLevel;
  Number percentageHeatDissipatedDirectlyToAir, topRoughnessHeight, bottomRoughnessHeight;
  Switch keypointComponentHeight;
  PCBMaterialCompositionEnum materialComposition;
  Number conductorByVolume;  // in percent
  MassUnit massUnit;
  Number boardMass;
  Count numberOfConductingLayers, defineConductingLayer;  // the second is the layer on show
  AttachmentProperty dielectricMaterial, conductorMaterial;
  std::deque<ConductingLayerValues> layers;  // 32, whatever their number on the board

  // In kg, as far as the two materials allow. The board sets them before it updates the visibility.
  double minimumBoardMass = 0, maximumBoardMass = std::numeric_limits<double>::max();

  void appendTo(LogicalGroup& group);
  void updateVisibility();

  static void appendFindProperties(FindProperties& list, AttributeResolver* resolver);
};

}  // namespace zyndata
