/*
 * Lists the resistance and the maximum heat flow in the heat pipe's own group, ahead of the
 * location settings.
 */
#include "hostdata/HeatPipeDataSet.h"

namespace zyndata {

HeatPipeDataSet::HeatPipeDataSet(AttributeResolver* resolver) : Cloned(resolver) {}
HeatPipeDataSet::~HeatPipeDataSet() = default;

void HeatPipeDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_, effectiveResistance, maximumHeatFlow);
  LocationDataSet::fillPropertySheet(sheet);
}

}  // namespace zyndata
