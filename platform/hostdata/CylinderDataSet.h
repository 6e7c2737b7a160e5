// The settings of a cylinder.
#pragma once

#include "data/Units.h"
#include "datasets/LocationDataSet.h"

namespace zyndata {

class CylinderDataSet : public Cloned<CylinderDataSet, LocationDataSet> {
 public:
  explicit CylinderDataSet(AttributeResolver* resolver);
  ~CylinderDataSet() override;

  // Declared before radius and height, which are given this unit when they are constructed:
  // members are initialised in the order of their declaration.
  LengthUnit sizeLengthUnit{*this, 151, "sizeLengthUnit"};
  Number radius{*this, 147, "radius", sizeLengthUnit, above(0), atMost(1e15)};
  Number height{*this, 148, "height", sizeLengthUnit, ofWhole(above(0)), atMost(1e15)};
  // Unlike the radius and height, this may be 0.
  Count stepCount{*this, 149, "stepCount", atLeast(0), atMost(1'000'000)};

  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  LogicalGroup constructionData_{"constructionData", "Cylinder"};
};

}  // namespace zyndata
