// The maximum ratings of a thermo-electric cooler at one temperature of its hot side. Its data set has two such blocks,
// which the qualifier tells apart.
#pragma once

#include <string_view>

#include "data/FindProperties.h"
#include "data/NumericValue.h"
#include "data/PropertySheet.h"

namespace zyndata {

struct TECMaximumRatingProperties {
  TECMaximumRatingProperties(DataSet& owner, unsigned firstId, std::string_view group, const UnitProxy* current,
                             const UnitProxy* power, const UnitProxy* temperature,
                             const UnitProxy* temperatureDifference, const UnitProxy* voltage);
  TECMaximumRatingProperties(const TECMaximumRatingProperties&) = delete;
  TECMaximumRatingProperties& operator=(const TECMaximumRatingProperties&) = delete;

  Number hotSideTemperature, powerMax, deltaTempMax, currentMax, voltageMax;

  void addToGroup(LogicalGroup& group);
  static void appendFindProperties(FindProperties& list, unsigned firstId, std::string_view group);
};

}  // namespace zyndata
