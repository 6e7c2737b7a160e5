// The electrical resistivity among the settings of a solid material, in products with Joule heating: constant, or
// changing with the temperature within a range. The material's data set holds it by value.
#pragma once

#include "data/DataSet.h"
#include "data/FindProperties.h"
#include "data/NumericValue.h"
#include "data/Units.h"
#include "datasets/MaterialEnums.h"

namespace zyndata {

struct ElectricalResistivityProperties {
  explicit ElectricalResistivityProperties(DataSet& owner);  // takes the ids 2223 to 2231

  CVEnum electricalResistivity;  // constant or temperature dependent
  ElectricalResistanceUnit resistanceUnit;
  Number resistivity;
  ElectricalResistanceCoeffUnit coefficientUnit;
  Number resistivityCoeff;
  TemperatureUnit temperatureUnit;
  Number resistivityTref, resistivityTlow, resistivityThigh;

  void appendTo(LogicalGroup& group);
  void updateVisibility();  // and keeps the ends of the range in order

  static void appendFindProperties(FindProperties& list);
};

}  // namespace zyndata
