// What fills the domain or a region: air, water, a refrigerant. Its conductivity and viscosity can follow the
// temperature, its density the law of ideal gases.
#pragma once

#include <array>
#include <cstdint>
#include <iosfwd>

#include "attributes/RecordAttribute.h"
#include "records/FluidAttributeRecord.h"

namespace zyndata {
class FluidDataSet;
}

class PRJFluidP
    : public RecordAttribute<PRJFluidP, FluidAttributeRecord, AttributeType::fluid, &ZYNVisitor::visitPRJFluidP> {
 public:
  using RecordAttribute::RecordAttribute;

  // In SI units, at degrees Celsius and Pa.
  float getConductivityAt(float temperature) const;
  float getViscosityAt(float temperature) const;
  float getDensityAt(float pressure, float temperature) const;

  uint32_t getConductivityType() const { return data.conductivity.type; }
  uint32_t getViscosityType() const { return data.viscosity.type; }
  // At the reference temperature, the change for each degree, and that temperature.
  std::array<float, 3> getConductivityValues() const { return valuesOf(data.conductivity); }
  std::array<float, 3> getViscosityValues() const { return valuesOf(data.viscosity); }
  uint32_t getDensityType() const { return data.densityType; }
  float getDensity() const { return data.density; }
  float getMolecularWeight() const { return data.molecularWeight; }
  float getSpecificHeat() const { return data.specificHeat; }
  float getExpansivity() const { return data.expansivity; }
  float getDiffusivity() const { return data.diffusivity; }

  bool isEqual(const PRJFluidP& other) const;  // units do not count
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  // One quantity of the sheet alone.
  void applyConductivityDataSet(zyndata::FluidDataSet& next, zyndata::FluidDataSet& previous);
  void applyViscosityDataSet(zyndata::FluidDataSet& next, zyndata::FluidDataSet& previous);
  std::ostream& print(std::ostream& stream) const override;

 private:
  using Quantity = FluidAttributeRecord::Quantity;
  static std::array<float, 3> valuesOf(const Quantity& q) { return {q.value, q.slope, q.reference}; }
};
