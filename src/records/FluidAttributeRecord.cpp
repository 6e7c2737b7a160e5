/*
 * Prepares a new fluid in layers: first the record's own defaults, then the user's units if there
 * are any, then the values that the product configuration overrides.
 */
#include "records/FluidAttributeRecord.h"

#include "files/ProductConfig.h"

FluidAttributeRecord& initFluidRecord(FluidAttributeRecord& record, const char* name, const UnitSettings* units) {
  // Positions in the unit settings, not unit codes; at() turns each into the chosen unit.
  constexpr std::size_t temperature = 4, viscosity = 16, conductivity = 18, byConductivity = 26, byViscosity = 27;
  initRecord(record, name, units);
  if (units) {
    record.conductivity.valueUnit = units->at(conductivity);
    record.conductivity.slopeUnit = units->at(byConductivity);
    record.viscosity.valueUnit = units->at(viscosity);
    record.viscosity.slopeUnit = units->at(byViscosity);
    record.conductivity.referenceUnit = record.viscosity.referenceUnit = units->at(temperature);
  }
  const ProductConfig& product = productConfig();
  if (const auto value = product.getDefaultDouble("fluidViscosity")) {
    record.viscosity.value = static_cast<float>(*value);
  }
  if (const auto value = product.getDefaultDouble("fluidDensity")) record.density = static_cast<float>(*value);
  // Derived last, so that it follows whichever viscosity and density were overridden above.
  record.diffusivity = record.viscosity.value / record.density;
  return record;
}
