// A quantity of a fluid that is constant or changes with the temperature: by a coefficient, from its value at a
// reference temperature. A data set holds it by value.
#pragma once

#include <string_view>

#include "data/DataSet.h"
#include "data/FindProperties.h"
#include "data/NumericValue.h"
#include "data/Units.h"
#include "datasets/MaterialEnums.h"

namespace zyndata {

// The literals that one quantity has of its own.
struct TemperatureDependentKeys {
  std::string_view quantity;  // tells its temperature unit from those of others
  std::string_view type, value, coefficient, reference;
  std::string_view findCoefficient, findReference;
};

template <class ValueUnit, class CoefficientUnit>
struct TemperatureDependentProperties {
  // Takes the ids from the first one to the sixth after it.
  TemperatureDependentProperties(DataSet& owner, unsigned firstId, const TemperatureDependentKeys& keys)
      : type(owner, firstId, keys.type, 0),
        unit(owner, firstId + 2),
        value(owner, firstId + 1, keys.value, unit, atLeast(0)),
        coefficientUnit(owner, firstId + 4),
        coefficient(owner, firstId + 3, keys.coefficient, coefficientUnit),
        temperatureUnit(owner, firstId + 6),
        reference(owner, firstId + 5, keys.reference, temperatureUnit, atLeast(-273.15)) {
    temperatureUnit.key.qualifier = keys.quantity;
  }

  CVEnum type;  // constant or temperature dependent
  ValueUnit unit;
  Number value;
  CoefficientUnit coefficientUnit;
  Number coefficient;  // the change for each degree
  TemperatureUnit temperatureUnit;
  Number reference;

  static void appendFindProperties(FindProperties& list, unsigned firstId, const TemperatureDependentKeys& keys) {
    list.push_back(std::make_unique<CVEnum>(firstId, keys.type, 0));
    const FindRow rows[] = {{keys.value, 1, findIn<ValueUnit>},
                            {keys.findCoefficient, 3, findIn<CoefficientUnit>},
                            {keys.findReference, 5, findIn<TemperatureUnit>}};
    zyndata::appendFindProperties(list, rows, firstId);
  }
};

}  // namespace zyndata
