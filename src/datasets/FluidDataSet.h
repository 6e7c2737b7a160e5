// The settings of a fluid attribute.
#pragma once

#include "datasets/AttributeDataSet.h"
#include "datasets/FluidConductivityProperties.h"
#include "datasets/ViscosityProperties.h"

namespace zyndata {

class FluidDataSet : public Cloned<FluidDataSet, AttributeDataSet> {
 public:
  explicit FluidDataSet(AttributeResolver* resolver);
  ~FluidDataSet() override;

  // The ids start at 2178 and have to end before 2189, where those of viscosity begin. The 0 must
  // equal the choices that appendFindProperties() passes, or sheet and search would offer
  // different types.
  FluidConductivityProperties conductivity{*this, 2178, 0};
  ViscosityProperties viscosity{*this, 2189};
  DensityEnum densityType{*this, 2196};
  // Units come before the numbers that take them, because members are constructed in the order of
  // declaration.
  DensityUnit densityUnit{*this, 2198};
  Number density{*this, 2197, "density", densityUnit, atLeast(0)};
  Number molecularWeight{*this, 2199, "molecularWeight", atLeast(0)};  // in place of the density of an ideal gas
  SpecificHeatUnit specificHeatUnit{*this, 2201};
  Number specificHeat{*this, 2200, "specificHeat", specificHeatUnit, atLeast(0)};
  ExpansivityUnit expansivityUnit{*this, 2203};
  Number expansivity{*this, 2202, "expansivity", expansivityUnit, atLeast(0)};
  DiffusivityUnit diffusivityUnit{*this, 2205};
  Number diffusivityInPrimaryFluid{*this, 2204, "diffusivityInPrimaryFluid", diffusivityUnit, atLeast(0)};

  void updateVisibility() override;
  void fillPropertySheet(PropertySheet& sheet) override;
  // Works from the resolver alone, without a fluid at hand, so its ids are written out again and
  // must match the members above.
  static void appendFindProperties(FindProperties& list, const AttributeResolver* resolver);
};

}  // namespace zyndata
