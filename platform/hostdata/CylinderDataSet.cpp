/*
 * Puts radius, height and step count into the cylinder's own group, then has the base class add
 * the location settings.
 */
#include "hostdata/CylinderDataSet.h"

namespace zyndata {

CylinderDataSet::CylinderDataSet(AttributeResolver* resolver) : Cloned(resolver) {}
CylinderDataSet::~CylinderDataSet() = default;

void CylinderDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_, radius, height, stepCount);
  LocationDataSet::fillPropertySheet(sheet);
}

}  // namespace zyndata
