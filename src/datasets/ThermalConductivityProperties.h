// The thermal conductivity among the settings of a solid material: the same in all directions, by x, y and z, or in a
// plane and across it; each as a number or as a table over the temperature. The material's data set holds it by value.
#pragma once

#include <deque>
#include <string_view>

#include "data/CurveDataSet.h"
#include "data/DataSet.h"
#include "data/FindProperties.h"
#include "data/NumericValue.h"
#include "datasets/MaterialEnums.h"

namespace zyndata {

// One direction. Its units are those of the material.
struct ConductivityInputProperties {
  struct Keys {  // literals
    std::string_view method, value, chart;
    unsigned type;  // the conductivity type that shows this direction
  };
  // Takes three ids.
  ConductivityInputProperties(DataSet& owner, unsigned firstId, const Keys& keys, const UnitProxy* conductivityUnit,
                              const UnitProxy* temperatureUnit);

  ConductivityInputTypeEnum inputMethod;
  Number conductivity;
  CurveDataSet chart;  // its graph stands in the owner

  void appendTo(LogicalGroup& group);
  void setVisible(bool shown);  // without an input method, number and chart
  void updateVisibility();      // of number and chart alone
};

struct ThermalConductivityProperties {
  // Takes the ids from the first one to the 28th after it.
  ThermalConductivityProperties(DataSet& owner, unsigned firstId, const UnitProxy* conductivityUnit,
                                const UnitProxy* temperatureUnit);

  ConductivityTypeEnum type;
  std::deque<ConductivityInputProperties> directions;  // isotropic, x, y, z, in-plane, normal: as the model's curves

  void appendTo(LogicalGroup& group);
  void updateVisibility();

  static void appendFindProperties(FindProperties& list, unsigned firstId);
};

}  // namespace zyndata
