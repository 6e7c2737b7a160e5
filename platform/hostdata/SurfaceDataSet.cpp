/*
 * Adds the settings of a finish to the group that the base has laid out, so the call to the base
 * comes first.
 */
#include "hostdata/SurfaceDataSet.h"

namespace zyndata {

SurfaceDataSet::SurfaceDataSet() : Cloned("Surface") {}
SurfaceDataSet::~SurfaceDataSet() = default;

void SurfaceDataSet::fillPropertySheet(PropertySheet& sheet) {
  AttributeDataSet::fillPropertySheet(sheet);
  append(attributeData, roughnessHeight, rSurfFluid, rSurfSolid, emissivity, areaFactor, solarReflectivity,
         electricalResistance, colour, displayReflectivity, displayAbsorptivity);
}

}  // namespace zyndata
