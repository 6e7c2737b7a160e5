// The settings of a surface exchange: how heat passes between a solid and the fluid, through the solid's surface or
// through the volume that it stands in, and against which temperature.
#pragma once

#include "data/CurveDataSet.h"
#include "data/FindProperties.h"
#include "data/NumericValue.h"
#include "data/SplitterProperty.h"
#include "data/Units.h"
#include "datasets/AttributeDataSet.h"
#include "datasets/SurfaceExchangeEnums.h"

namespace zyndata {

class SurfaceExchangeDataSet : public Cloned<SurfaceExchangeDataSet, AttributeDataSet> {
 public:
  explicit SurfaceExchangeDataSet(AttributeResolver* resolver = nullptr);
  ~SurfaceExchangeDataSet() override;

  HeatTransferMethodTypeEnum heatTransferMethod{*this, 152};
  SurfaceExchangeTypeEnum surfaceCoefficientType{*this, 153, "surfaceCoefficientType"};
  SurfaceVolumeExchangeTypeEnum volumeCoefficientType{*this, 154, "volumeCoefficientType"};
  HeatXFerCoeffUnit htcUnit{*this, 162};
  Number specifiedCoeffValue{*this, 155, "specifiedCoeffValue", htcUnit, atLeast(0)};  // of a surface
  Number constantCoeffValue{*this, 156, "constantCoeffValue", htcUnit, atLeast(0)};    // of a volume
  SurfaceExchangeTypeEnum referenceTemperatureType{*this, 158, "referenceTemperatureType"};
  TemperatureUnit temperatureUnit{*this, 163};
  Number specifiedTempValue{*this, 159, "specifiedTempValue", temperatureUnit, atLeast(-273.15)};
  LengthUnit lengthUnit{*this, 164};
  Number extentOfHeatTransferDelta{*this, 160, "extentOfHeatTransferDelta", lengthUnit, atLeast(0)};
  InverseLengthUnit inverseLengthUnit{*this, 165};
  Number wettedAreaVolumeTransferRatio{*this, 161, "wettedAreaVolumeTransferRatio", inverseLengthUnit, above(0)};

  // The coefficient of a volume over the speed of the fluid, and its units, which have no ids of their own.
  VelocityUnit velocityUnit;
  ResistanceUnit resistanceUnit;
  CurveDataSet curve;

  void updateVisibility() override;
  void fillPropertySheet(PropertySheet& sheet) override;
  void getProperties(std::vector<Property*>& properties) const override;
  static void appendFindProperties(FindProperties& list);

 private:
  SplitterProperty splitter_;
};

}  // namespace zyndata
