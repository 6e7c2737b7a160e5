/*
 * Decides which settings of a surface exchange are shown, lays them out, and lists its properties
 * for general use and for searching. Visibility follows from the method first, then from the
 * coefficient type of that method: a surface has a calculated or a specified coefficient, a volume
 * a constant or a curve over speed. The curve and its units are handled by separate calls beside
 * those for the plain settings.
 */
#include "datasets/SurfaceExchangeDataSet.h"

namespace zyndata {
namespace {

constexpr CurveSpec exchangeCurveSpec{.key = "surfaceExchangeChart",
                                      .id = 147,
                                      .x = "speed",
                                      .y = "resistance",
                                      .graphType = 4,
                                      .tag = 1,
                                      .limitsFollowPoints = false,
                                      .originWhenEmpty = true};

}  // namespace

// The curve is given both units, so they have to stay declared before it in the class.
SurfaceExchangeDataSet::SurfaceExchangeDataSet(AttributeResolver* resolver)
    : Cloned("SurfaceExchange", resolver), curve(exchangeCurveSpec, velocityUnit, resistanceUnit, resolver) {}
SurfaceExchangeDataSet::~SurfaceExchangeDataSet() = default;

void SurfaceExchangeDataSet::updateVisibility() {
  // Method 1 with volume type 0 shows the constant, the area ratio and the reference temperature
  // type; with volume type 1 the curve takes their place.
  const bool volume = heatTransferMethod.value != 0, constant = volume && volumeCoefficientType.value == 0;
  // A calculated surface coefficient, code 0, leaves both flags false, so neither a coefficient
  // nor a reference temperature is shown.
  const bool specified = !volume && surfaceCoefficientType.value == 1, hasReference = constant || specified;
  show(!volume, surfaceCoefficientType);
  show(volume, volumeCoefficientType, extentOfHeatTransferDelta);
  show(constant, constantCoeffValue, wettedAreaVolumeTransferRatio);
  curve.show(volume && !constant);
  show(hasReference, referenceTemperatureType);
  show(hasReference && referenceTemperatureType.value == 1, specifiedTempValue);
  show(specified, specifiedCoeffValue);
}

void SurfaceExchangeDataSet::fillPropertySheet(PropertySheet& sheet) {
  AttributeDataSet::fillPropertySheet(sheet);
  append(attributeData, heatTransferMethod, splitter_, surfaceCoefficientType, extentOfHeatTransferDelta,
         volumeCoefficientType, specifiedCoeffValue, constantCoeffValue);
  curve.addToGroup(attributeData);
  append(attributeData, wettedAreaVolumeTransferRatio, referenceTemperatureType, specifiedTempValue);
}

void SurfaceExchangeDataSet::getProperties(std::vector<Property*>& properties) const {
  curve.getProperties(properties);
  // The axis units are constructed without this data set as owner, so they are added here by hand.
  properties.push_back(curve.getGraphProperty().getXAxisUnit());
  properties.push_back(curve.getGraphProperty().getYAxisUnit());
  AttributeDataSet::getProperties(properties);
}

void SurfaceExchangeDataSet::appendFindProperties(FindProperties& list) {
  // Search keys can differ from the members' keys: id 155 is specifiedSurfaceCoefficient here and
  // specifiedCoeffValue in the class.
  static constexpr FindRow rows[] = {{"heatTransferMethod", 152, find<HeatTransferMethodTypeEnum>},
                                     {"surfaceCoefficientType", 153, find<SurfaceExchangeTypeEnum>},
                                     {"volumeCoefficientType", 154, find<SurfaceVolumeExchangeTypeEnum>},
                                     {"specifiedSurfaceCoefficient", 155, findIn<HeatXFerCoeffUnit>},
                                     {"constantVolumeCoefficient", 156, findIn<HeatXFerCoeffUnit>},
                                     {"referenceTemperatureType", 158, find<SurfaceExchangeTypeEnum>},
                                     {"specifiedReferenceTemperature", 159, findIn<TemperatureUnit>},
                                     {"extentOfHeatTransferDelta", 160, findIn<LengthUnit>},
                                     {"wettedAreaVolumeTransferRatio", 161, findIn<InverseLengthUnit>}};
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
