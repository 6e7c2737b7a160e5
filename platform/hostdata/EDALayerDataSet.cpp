/*
 * Lays out a board layer's kind, thickness, materials and block properties. The first two sizes
 * are hidden in the constructor, so of ownSize the sheet shows the third.
 */
#include "hostdata/EDALayerDataSet.h"

namespace zyndata {

EDALayerDataSet::EDALayerDataSet(AttributeResolver* resolver) : Cloned(resolver, "EDALayer") {
  ownSize[2].setForceChanged(true);
  show(false, ownSize[0], ownSize[1]);  // those of the board
}
EDALayerDataSet::~EDALayerDataSet() = default;

void EDALayerDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOutSized(sheet, layerType, ownSize, layerValue, layerMaterial, dielectricMaterial, material.inPlaneConductivity,
              material.normalConductivity, material.density, material.specificHeat);
}

}  // namespace zyndata
