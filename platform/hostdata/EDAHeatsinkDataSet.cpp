/*
 * Shows the settings that suit the kind of body: those of a built heat sink, those of a block, or
 * neither.
 */
#include "hostdata/EDAHeatsinkDataSet.h"

#include "data/TypeCode.h"

namespace zyndata {

EDAHeatsinkDataSet::EDAHeatsinkDataSet(AttributeResolver* resolver) : Cloned(resolver) {}
EDAHeatsinkDataSet::~EDAHeatsinkDataSet() = default;

void EDAHeatsinkDataSet::updateVisibility() {
  HeatSinkDataSet::updateVisibility();
  std::vector<Property*> settings;
  DataSet::getProperties(settings);
  for (Property* const setting : settings) {
    // Overrules validity for ids 147 to 207 alone; the interface settings, from 216 on, keep
    // theirs.
    if (isOfBody(setting->propertyId)) setting->setValid(bodyType == TypeCode::heatSink);
  }
  const bool isBlock = bodyType == TypeCode::solidCuboid, isByValue = interfaceType.getStoredModelValue() == 1;
  show(isBlock, blockSize);
  show(bodyType != 0, bodyMaterial, interfaceType);
  show(bodyType != 0 && isByValue, interfaceResistance);
  show(bodyType != 0 && !isByValue, interfaceSurface);
}

void EDAHeatsinkDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_, zRotation, blockSize, bodyMaterial, interfaceType, interfaceSurface,
         interfaceResistance);
  // HeatSinkDataSet adds the location settings itself at its end, so either branch adds them once.
  if (bodyType == TypeCode::heatSink) {
    HeatSinkDataSet::fillPropertySheet(sheet);
  } else {
    LocationDataSet::fillPropertySheet(sheet);
  }
}

}  // namespace zyndata
