// The settings of a surface finish: how a face feels to a flow, resists heat and current, radiates and looks.
#pragma once

#include "data/BoundedDoubleValue.h"
#include "data/ColourValue.h"
#include "data/NumericValue.h"
#include "data/Units.h"
#include "datasets/AttributeDataSet.h"

namespace zyndata {

class SurfaceDataSet : public Cloned<SurfaceDataSet, AttributeDataSet> {
 public:
  // Takes no resolver, unlike a material, which has a surface finish attached to it and hands its
  // resolver on.
  SurfaceDataSet();
  ~SurfaceDataSet() override;

  LengthUnit roughnessHeightUnit{*this, 2178, "roughnessHeightUnit"};
  Number roughnessHeight{*this, 2179, "roughnessHeight", roughnessHeightUnit, atLeast(0)};
  // One unit serves both resistances below, so a change of it applies to the two together.
  SurfaceResistanceUnit surfaceResistanceUnit{*this, 2180};
  Number rSurfFluid{*this, 2181, "rSurfFluid", surfaceResistanceUnit, atLeast(0)};
  Number rSurfSolid{*this, 2182, "rSurfSolid", surfaceResistanceUnit, atLeast(0)};
  // A fraction from 0 to 1, as is the solar reflectivity, while the two display values run from 0
  // to 100.
  Number emissivity{*this, 2183, "emissivity", atLeast(0), atMost(1)};
  Number areaFactor{*this, 2184, "areaFactor", atLeast(0)};
  Number solarReflectivity{*this, 2185, "solarReflectivity", atLeast(0), atMost(1)};
  ElectricalSurfaceResistanceUnit electricalResistanceUnit{*this, 2186, "electricalResistanceUnit"};
  Number electricalResistance{*this, 2187, "electricalResistance", electricalResistanceUnit, atLeast(0)};
  ColourValue colour{*this, 2188, "colour"};
  // The null stands where other numbers name their unit, as a percentage has none to choose.
  BoundedDoubleValue displayReflectivity{*this, 2189, "displayReflectivity", nullptr, atLeast(0), atMost(100)};  // %
  BoundedDoubleValue displayAbsorptivity{*this, 2190, "displayAbsorptivity", nullptr, atLeast(0), atMost(100)};  // %

  void fillPropertySheet(PropertySheet& sheet) override;
};

}  // namespace zyndata
