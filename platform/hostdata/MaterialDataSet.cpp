/*
 * Lists a solid's settings in the group that the base has begun, and shows only those that the
 * chosen options call for. The composite blocks append and hide their own settings.
 */
#include "hostdata/MaterialDataSet.h"

namespace zyndata {

MaterialDataSet::MaterialDataSet(AttributeResolver* resolver) : Cloned("Material", resolver) {}
MaterialDataSet::~MaterialDataSet() = default;

void MaterialDataSet::fillPropertySheet(PropertySheet& sheet) {
  AttributeDataSet::fillPropertySheet(sheet);
  conductivity.appendTo(attributeData);
  append(attributeData, density, specificHeat, surfaceFinish);
  resistivity.appendTo(attributeData);
  append(attributeData, transparent, transparencyModel, refractiveIndex, absorptionCoefficient, transmittance,
         reflectance);
  phaseChange.appendTo(attributeData);
}

void MaterialDataSet::updateVisibility() {
  conductivity.updateVisibility();
  resistivity.updateVisibility();
  transparencyModel.setVisible(transparent.value);
  // An opaque solid hides all four values below; a transparent one shows one pair, by its model.
  show(transparent.value && transparencyModel.value == 0, refractiveIndex, absorptionCoefficient);
  show(transparent.value && transparencyModel.value != 0, transmittance, reflectance);
  phaseChange.updateVisibility();
}

}  // namespace zyndata
