/*
 * Lays out the radiation settings after those of the base class and lists them for searching,
 * under the ids that the header gives them.
 */
#include "datasets/RadiationDataSet.h"

namespace zyndata {

RadiationDataSet::RadiationDataSet() : Cloned("Radiation") {}
RadiationDataSet::~RadiationDataSet() = default;

void RadiationDataSet::fillPropertySheet(PropertySheet& sheet) {
  // Runs first, so that what the base class puts into the sheet comes before the three settings
  // below.
  AttributeDataSet::fillPropertySheet(sheet);
  append(attributeData, surface, subdividedSurfaceTolerance, minimumAreaConsidered);
}

void RadiationDataSet::appendFindProperties(FindProperties& list) {
  static constexpr FindRow rows[] = {{"surface", 2178, find<RadiationTypeEnum>},
                                     {"subdivedSurfaceTolerance", 2179, findIn<LengthUnit>},
                                     {"minimumAreaConsidered", 2181, findIn<AreaUnit>}};
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
