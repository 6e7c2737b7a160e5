// How a solid material melts, among its settings. The material's data set holds it by value.
#pragma once

#include "data/DataSet.h"
#include "data/FindProperties.h"
#include "data/NumericValue.h"
#include "data/Units.h"

namespace zyndata {

struct PhaseChangeProperties {
  // Takes the ids 2232 to 2238. The two units are the material's own.
  PhaseChangeProperties(DataSet& owner, const UnitProxy* specificHeatUnit, const UnitProxy* temperatureUnit);

  Switch phaseChangeEnabled;
  Number liquidSpecificHeat;
  SpecificEnergyUnit latentHeatUnit;
  Number latentHeat, meltTemperature;
  TemperatureDifferenceUnit bandUnit;
  Number meltTemperatureBand;  // the width of the range over which it melts

  void appendTo(LogicalGroup& group);
  void updateVisibility();

  static void appendFindProperties(FindProperties& list);
};

}  // namespace zyndata
