// The dynamic viscosity among the settings of a fluid.
#pragma once

#include "datasets/TemperatureDependentProperties.h"

namespace zyndata {

struct ViscosityProperties : TemperatureDependentProperties<DynamicViscosityUnit, ViscosityCoefficientUnit> {
  ViscosityProperties(DataSet& owner, unsigned firstId) : TemperatureDependentProperties(owner, firstId, keys) {}

  void appendTo(LogicalGroup& group) { append(group, type, value, coefficient, reference); }
  void updateVisibility() { show(type.value != 0, coefficient, reference); }

  static void appendFindProperties(FindProperties& list, unsigned firstId) {
    TemperatureDependentProperties::appendFindProperties(list, firstId, keys);
  }

 private:
  static constexpr TemperatureDependentKeys keys{"viscosity",        "viscosityType", "viscosity",
                                                 "viscosityCoeff",   "viscosityTref", "findViscosityCoeff",
                                                 "findViscosityTref"};
};

}  // namespace zyndata
