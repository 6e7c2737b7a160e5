/*
 * Evaluates the properties of a fluid at a temperature and pressure, compares fluids, and links
 * their record to a data sheet and a text dump. Conductivity and viscosity share one form,
 * Quantity, so valueAt computes both and QuantityRows lists the sheet rows of both. Those rows are
 * used in two ways: as part of the full exchange, or alone through applyAlone when just one
 * quantity is to be taken over. All of them work directly on the attribute's record.
 */
#include "attributes/PRJFluidP.h"

#include <ostream>

#include "attributes/AttributeDump.h"
#include "base/NearlyEqual.h"
#include "data/CodeMap.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/FluidDataSet.h"

using zyndata::CodeMap;
using zyndata::FluidDataSet;
using Quantity = FluidAttributeRecord::Quantity;

namespace {

// Type 0 is a constant and type 1 a line through the reference point; higher types give 0. With
// value 0.02, slope 0.0001 and reference 20, a temperature of 70 gives 50 * 0.0001 + 0.02 = 0.025.
float valueAt(const Quantity& quantity, float temperature) {
  if (quantity.type > 1) return 0;
  return quantity.type == 0 ? quantity.value : (temperature - quantity.reference) * quantity.slope + quantity.value;
}

// Slope and reference count even for a constant, where valueAt does not read them.
bool isEqual(const Quantity& a, const Quantity& b) {
  return a.type == b.type && allNearlyEqual({{a.value, b.value}, {a.slope, b.slope}, {a.reference, b.reference}});
}

// The rows of one quantity, against its group of settings.
template <class Group>
struct QuantityRows {
  // Refers to the attribute's own record, so a copy of the rows still writes there; the attribute
  // must outlive them.
  Quantity& quantity;
  // Picks the group within the sheet, so the same rows serve conductivity and viscosity.
  Group FluidDataSet::*group;

  void exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
    // The cast is unchecked. It holds because PRJFluidP::exchange tests the type first and
    // applyAlone accepts nothing but fluid sheets.
    Group& set = static_cast<FluidDataSet&>(all).*group;
    x(set.type, quantity.type);
    x(set.value, quantity.value);
    x(set.unit, quantity.valueUnit);
    x(set.coefficient, quantity.slope);
    x(set.coefficientUnit, quantity.slopeUnit);
    x(set.reference, quantity.reference);
    x(set.temperatureUnit, quantity.referenceUnit);
  }
};

template <class Group>
void applyAlone(QuantityRows<Group> rows, FluidDataSet& next, FluidDataSet& previous) {
  // apply wants a record to mark changes in. This one is dropped on return, so callers learn
  // nothing from it and must do any marking themselves.
  zyndata::DataChangeRecord nothingToMark;
  zyndata::apply(rows, next, previous, nothingToMark);
}

}  // namespace

float PRJFluidP::getConductivityAt(float temperature) const {
  constexpr uint32_t orthotropic = 2;  // which a fluid cannot be
  // valueAt would give 0 for type 2, so the plain value is returned instead. Viscosity has no such
  // exception.
  return data.conductivity.type == orthotropic ? data.conductivity.value : valueAt(data.conductivity, temperature);
}

float PRJFluidP::getViscosityAt(float temperature) const { return valueAt(data.viscosity, temperature); }

// Type 0 is the stored density, type 1 the ideal gas law with an absolute pressure; any other
// type, or a molecular weight not above 0, gives 0. At 101325 Pa, 20 degrees and 28.96 kg/kmol:
// 28.96 * 101325 / (293.15 * 8314.39), about 1.204 kg/m3.
float PRJFluidP::getDensityAt(float pressure, float temperature) const {
  constexpr float zeroCelsius = 273.15f, gasConstant = 8314.39f;  // K; J/(kmol K)
  if (data.densityType == 0) return data.density;
  const bool isIdealGas = data.densityType == 1 && data.molecularWeight > 0;
  return isIdealGas ? data.molecularWeight * pressure / ((zeroCelsius + temperature) * gasConstant) : 0;
}

bool PRJFluidP::isEqual(const PRJFluidP& other) const {
  const FluidAttributeRecord &a = data, &b = other.data;
  // The :: is needed: inside this method a plain isEqual finds the member, which hides the
  // function for quantities.
  return a.densityType == b.densityType && ::isEqual(a.conductivity, b.conductivity) &&
         ::isEqual(a.viscosity, b.viscosity) &&
         allNearlyEqual({{a.density, b.density},
                         {a.molecularWeight, b.molecularWeight},
                         {a.specificHeat, b.specificHeat},
                         {a.expansivity, b.expansivity},
                         {a.diffusivity, b.diffusivity}});
}

void PRJFluidP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<FluidDataSet*>(&all)) {
    QuantityRows{data.conductivity, &FluidDataSet::conductivity}.exchange(x, *set);
    QuantityRows{data.viscosity, &FluidDataSet::viscosity}.exchange(x, *set);
    x(set->densityType, CodeMap<1, 1, 0>::field(data.densityType));
    x(set->density, data.density);
    x(set->densityUnit, data.densityUnit);
    x(set->molecularWeight, data.molecularWeight);
    x(set->specificHeat, data.specificHeat);
    x(set->specificHeatUnit, data.specificHeatUnit);
    x(set->expansivity, data.expansivity);
    x(set->expansivityUnit, data.expansivityUnit);
    x(set->diffusivityInPrimaryFluid, data.diffusivity);
    x(set->diffusivityUnit, data.diffusivityUnit);
  }
  // Stands outside the test, so the rows of the base class are exchanged for other kinds of sheet
  // too.
  PRJProperty::exchange(x, all);
}

// Leaves density, specific heat and the rows of the base class alone, even if they differ between
// the two sheets.
void PRJFluidP::applyConductivityDataSet(FluidDataSet& next, FluidDataSet& previous) {
  applyAlone(QuantityRows{data.conductivity, &FluidDataSet::conductivity}, next, previous);
}

void PRJFluidP::applyViscosityDataSet(FluidDataSet& next, FluidDataSet& previous) {
  applyAlone(QuantityRows{data.viscosity, &FluidDataSet::viscosity}, next, previous);
}

std::ostream& PRJFluidP::print(std::ostream& stream) const {
  AttributeDump dump(stream, *this);
  dump.label(1, " DensityType = ") << data.densityType << '\n';
  dump.value(2, "Density", data.density, data.densityUnit);
  dump.label(1, " MolecularWeight = ") << data.molecularWeight << "\n\n";
  dump.value(1, "SpecificHeat", data.specificHeat, data.specificHeatUnit);
  stream << '\n';
  dump.value(1, "Expansivity", data.expansivity, data.expansivityUnit);
  stream << '\n';
  dump.value(1, "Diffusivity", data.diffusivity, data.diffusivityUnit);
  stream << '\n';
  // Both quantities have the same layout in the dump, so they differ just in these labels and
  // share the loop below.
  const struct {
    const Quantity& quantity;
    const char *type, *value, *slope, *reference;
  } quantities[] = {
      {data.conductivity, " ConductivityType = ", "Conductivity.Ref", "Conductivity.Coeff", "Conductivity.TRef"},
      {data.viscosity, " ViscosityType = ", "Viscosity.Ref", "Viscosity.Coeff", "Viscosity.TRef"}};
  for (const auto& [quantity, type, value, slope, reference] : quantities) {
    dump.label(1, type) << quantity.type << '\n';
    dump.value(2, value, quantity.value, quantity.valueUnit);
    dump.value(2, slope, quantity.slope, quantity.slopeUnit);
    dump.value(2, reference, quantity.reference, quantity.referenceUnit);
    stream << '\n';
  }
  dump.rule();
  return stream;
}
