// The thermal conductivity among the settings of a fluid: constant, by temperature, or by direction.
#pragma once

#include "datasets/OrthotropicConductivityProperties.h"
#include "datasets/TemperatureDependentProperties.h"

namespace zyndata {

struct FluidConductivityProperties : TemperatureDependentProperties<ConductivityUnit, ConductivityCoefficientUnit> {
  // `choices` says how many types are on offer, as the selector of `CVEnum`.
  FluidConductivityProperties(DataSet& owner, unsigned firstId, unsigned choices);

  OrthotropicConductivityProperties directions;

  void appendTo(LogicalGroup& group);
  void updateVisibility();  // fluids of different types, selected together, show the type alone

  static void appendFindProperties(FindProperties& list, unsigned firstId, unsigned choices);
};

}  // namespace zyndata
