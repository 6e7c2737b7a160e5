/*
 * Lists a via's parameters, materials and block properties, then its location settings.
 */
#include "hostdata/EDAThermalViaDataSet.h"

namespace zyndata {

EDAThermalViaDataSet::EDAThermalViaDataSet(AttributeResolver* resolver) : Cloned(resolver) {}
EDAThermalViaDataSet::~EDAThermalViaDataSet() = default;

void EDAThermalViaDataSet::fillPropertySheet(PropertySheet& sheet) {
  // Binds references by position, so the names must be as many as realParameters has elements, or
  // this does not compile.
  auto& [first, second, third, fourth] = realParameters;
  layOut(sheet, constructionData_, first, second, third, fourth, codeParameters[0], codeParameters[1], flagParameter,
         platingMaterial, fillMaterial, material.inPlaneConductivity, material.normalConductivity, material.density,
         material.specificHeat);
  LocationDataSet::fillPropertySheet(sheet);
}

}  // namespace zyndata
