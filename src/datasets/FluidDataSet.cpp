/*
 * Presents a fluid's settings and hands conductivity and viscosity to property groups of their
 * own. The density type decides between density with expansivity and molecular weight, and the
 * product decides whether diffusivity appears, both on the sheet and among the find entries.
 */
#include "datasets/FluidDataSet.h"

#include "data/AttributeResolver.h"

namespace zyndata {

FluidDataSet::FluidDataSet(AttributeResolver* resolver) : Cloned("Fluid", resolver) {}
FluidDataSet::~FluidDataSet() = default;

void FluidDataSet::updateVisibility() {
  show(densityType.isConstant(), density, expansivity);
  show(!densityType.isConstant(), molecularWeight);
  conductivity.updateVisibility();
  viscosity.updateVisibility();
  show(productFacts(getAttributeResolver()).offersConcentrations, diffusivityInPrimaryFluid);
}

void FluidDataSet::fillPropertySheet(PropertySheet& sheet) {
  AttributeDataSet::fillPropertySheet(sheet);
  conductivity.appendTo(attributeData);
  viscosity.appendTo(attributeData);
  // Diffusivity joins the group for every product; updateVisibility() hides it where
  // concentrations are not offered.
  append(attributeData, diffusivityInPrimaryFluid, densityType, density, molecularWeight, specificHeat, expansivity);
}

void FluidDataSet::appendFindProperties(FindProperties& list, const AttributeResolver* resolver) {
  // First id and choices equal those of the conductivity member. With 0, no directional entries
  // are added.
  FluidConductivityProperties::appendFindProperties(list, 2178, 0);
  ViscosityProperties::appendFindProperties(list, 2189);
  if (productFacts(resolver).offersConcentrations) {
    list.push_back(findIn<DiffusivityUnit>(2204, "diffusivityInPrimaryFluid"));
  }
  static constexpr FindRow rows[] = {{"densityType", 2196, find<DensityEnum>},
                                     {"density", 2197, findIn<DensityUnit>},
                                     {"molecularWeight", 2199, find<Number>},
                                     {"specificHeat", 2200, findIn<SpecificHeatUnit>},
                                     {"expansivity", 2202, findIn<ExpansivityUnit>}};
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
