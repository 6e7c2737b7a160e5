/*
 * Decides which settings of a fan are shown, which choices are open and within which limits the
 * diameters may move. The work is done in updateVisibility, which reads the current choices and
 * passes through shape, flow and direction in turn. Shape and direction restrict each other: a
 * rectangular fan narrows the flow types, and some flow types narrow the fan types. The curve is a
 * data set of its own whose chart is registered here, so that it appears among the fan's settings.
 */
#include "datasets/FanDataSet.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace zyndata {

FanDataSet::FanDataSet(AttributeResolver* resolver) : Cloned(resolver) {
  // The curve is a separate data set, so its chart has to be added to the properties of this one
  // by hand.
  addProperty(curve.getGraphProperty());
  getAttachmentDataSet().offer(true, {AttributeType::transient});
  fanRotatedAbout.setValueReasons(
      {"rotatedAboutAngled", "first make powerOn false and flowType another one than angled"});
  noiseUnit.initValue(0);
  // Hidden for good here: no later step in updateVisibility shows them again.
  show(false, fixedFlowRate, curveFlowRate, fixedPressure, curvePressure, exactAxis, baseMaterial);
  for (Property* const shownOnly : std::initializer_list<Property*>{&noiseUnit, &deratedPower, &deratedNoise}) {
    shownOnly->setForceChanged(true);
  }
}

FanDataSet::~FanDataSet() = default;

void FanDataSet::updateVisibility() {
  const bool mainProduct = productFacts(getAttributeResolver()).mainProduct;
  showShape(mainProduct);
  showFlow();
  showDirection(mainProduct);
  show(powerOn.value, power, deratedPower);
  // The counterpart of the rule for a turned fan in showShape: power or an angled flow rules out
  // the axes, and a turned fan in its turn makes powerOn read-only.
  fanRotatedAbout.setAxesAvailable(!powerOn.value && !flowType.isAngled());
}

void FanDataSet::showShape(bool mainProduct) {
  // An axis that is still stored counts only while the fan is rectangular, so a round fan is never
  // treated as turned.
  const bool rectangular = fanType.isRectangular(), turned = rectangular && fanRotatedAbout.getStoredModelValue() != 0;
  const int model = fanModel.getStoredModelValue();
  // The selector is 0 for a fan that is not rectangular, 1 for a rectangular one and 2 for one
  // that is also turned.
  flowType.setListSelector(turned ? 2 : rectangular);
  powerOn.visibility = turned ? Visibility::readOnly : Visibility::shown;
  applySquareHubRule();
  show(!rectangular, outerDiameter, fanModel);
  // Model 0 has no hub diameter to show, and the depth appears from model 2 on.
  show(!rectangular && model != 0, hubDiameter);
  show(!rectangular && model >= 2, fanDepth);
  show(!rectangular && !mainProduct, primitiveLocation);
  show(!mainProduct, freeAreaRatio);
  show(rectangular, lengthX0, lengthY0, fanRotatedAbout);
  show(turned, fanAngle);
}

// A square hub has the area of the round one and has to fit into the outer circle; a round one is smaller than that.
void FanDataSet::applySquareHubRule() {
  const double hub = hubDiameter.value, outer = outerDiameter.value;
  const bool hasHub = hubDiameter.hasValue() && hubDiameter.valid;
  const bool hasOuter = outerDiameter.hasValue() && outerDiameter.valid;
  // A round hub of 50 has an area of about 1963.5, so the square one has sides of 44.3 and a
  // diagonal of 62.7.
  const double diagonal = std::sqrt(std::numbers::pi / 4 * hub * hub) * std::numbers::sqrt2;  // of the square hub
  if (fanModel.isSquareHubModel()) {
    // Both diameters are needed here; if either is missing, the limits stay as they were.
    if (!hasHub || !hasOuter) return;
    const double side = outer / std::numbers::sqrt2;
    // The same rule solved for the hub: an outer diameter of 100 holds a square with sides of 70.7
    // and an area of 5000, which is that of a round hub of 79.8. The hub has to stay below that.
    hubDiameter.limits.setMaximum(std::sqrt(side * side / (std::numbers::pi / 4)), LimitKind::strict,
                                  {"", "first make outerDiameter larger"});
    outerDiameter.limits.setMinimum(diagonal, LimitKind::strict, {"", "first make hubDiameter smaller"});
    return;
  }
  if (hasOuter)
    hubDiameter.limits.setMaximum(outer, LimitKind::strict,
                                  {"hubDiameterOuterDiameter", "first make outerDiameter larger"});
  if (hasHub)
    outerDiameter.limits.setMinimum(hub, LimitKind::strict,
                                    {"outerDiameterHubDiameter", "first make hubDiameter smaller"});
  // A round hub may be fine where a square one is not: hub 50 in outer 60 keeps the limits above,
  // but the diagonal of 62.7 does not fit, so the selector becomes true.
  fanModel.setListSelector(outer <= diagonal);
}

void FanDataSet::showFlow() {
  const bool byCurve = flowSpecification.isNonLinear();  // its ends are shown as the two values
  // With a curve, the flow rate gets the same mark as the values that the constructor treats as
  // only shown; any other kind of flow takes it off again.
  flowRate.setForceChanged(byCurve);
  show(!flowSpecification.isFixedVolume(), pressureAtStagnation);
  if (!flowSpecification.isFixedVolume()) pressureAtStagnation.setForceChanged(byCurve);
  curve.show(byCurve);
}

void FanDataSet::showDirection(bool mainProduct) {
  const bool swirls = flowType.isSwirl(), constant = swirlModel.isConstantSpeed();
  // The other half of the restriction in showShape, where a rectangular fan narrows the flow
  // types.
  fanType.setListSelector(swirls || flowType.isCircular());
  show(flowType.isAngled(), xFlowDirection, yFlowDirection, zFlowDirection);
  show(flowType.isCircular(), jetAngle);
  show(swirls, swirlModel, swirlDirection);
  // In the main product a swirl is given by its speed. Elsewhere the model decides: constant speed
  // shows the speed, any other shows the swirl angle, and the twist angle is shown with both.
  show(swirls && (mainProduct || constant), swirlSpeed);
  show(swirls && !mainProduct, twistAngle);
  show(swirls && !mainProduct && !constant, swirlAngle);
}

void FanDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_, fanType, fanModel, primitiveLocation, hubDiameter, outerDiameter, fanDepth, lengthX0,
         lengthY0, fanRotatedAbout, fanAngle, freeAreaRatio, deratingFactor, flowSpecification, flowRate,
         pressureAtStagnation);
  // The order of these calls is the order on the sheet: the chart follows the flow and pressure
  // values and precedes the direction of flow.
  curve.addToGroup(constructionData_);
  append(constructionData_, flowType, xFlowDirection, yFlowDirection, zFlowDirection, swirlModel, swirlDirection,
         swirlSpeed, swirlAngle, twistAngle, jetAngle, powerOn, power, deratedPower, fanNoise, deratedNoise, fanFailed);
  LocationDataSet::fillPropertySheet(sheet);
}

void FanDataSet::appendFindProperties(FindProperties& list, const AttributeResolver* resolver) {
  static constexpr FindRow rows[] = {
      {"fanType", 152, find<FanTypeEnum>},
      {"hubDiameter", 153, findIn<LengthUnit>},
      {"outerDiameter", 154, findIn<LengthUnit>},
      {"fanDepth", 155, findIn<LengthUnit>},
      {"fanModel", 159, find<FanModelEnum>},
      {"primitiveLocation", 191, find<PrimitiveSideEnum>},
      {"findFanlengthX0", 157, findIn<LengthUnit>},
      {"findFanlengthY0", 158, findIn<LengthUnit>},
      {"fanRotatedAbout", 160, find<AxisEnum>},
      {"fanAngle", 163, findIn<AngleUnit>},
      {"freeAreaRatio", 193, find<Number>},
      {"deratingFactor", 165, find<Number>},
      {"flowSpecification", 164, find<FanFlowTypeEnum>},
      {"openVolumeFlowRate", 168, findIn<VolRateUnit>},
      {"pressureAtStagnation", 169, findIn<PressureUnit>},
      {"flowType", 174, find<FanFlowDirectionEnum>},
      {"findxFlowDirection", 175, find<Number>},
      {"findyFlowDirection", 176, find<Number>},
      {"findzFlowDirection", 177, find<Number>},
      {"swirlModel", 178, find<FanSwirlModelEnum>},
      {"swirlDirection", 179, find<FanSwirlDirectionEnum>},
      {"swirlAngle", 182, findIn<AngleUnit>},
      {"twistAngle", 183, findIn<AngleUnit>},
      {"jetAngle", 192, findIn<AngleUnit>},
      {"swirlSpeed", 180, findIn<AngularVelocityUnit>},
      {"powerOn", 184, find<Switch>},
      {"power", 185, findIn<PowerUnit>},
      {"deratedPower", 186, findIn<PowerUnit>},
      {"fanNoise", 188, findIn<NoiseUnit>},
      {"deratedNoise", 189, findIn<NoiseUnit>},
      {"fanFailed", 190, find<Switch>},
  };
  // These ids are left out of the search in the main product; the rows keep their order otherwise.
  static constexpr unsigned ofRooms[] = {182, 183, 191, 192, 193};
  const bool mainProduct = productFacts(resolver).mainProduct;
  for (const FindRow& row : rows) {
    if (mainProduct && std::ranges::count(ofRooms, row.id) != 0) continue;
    list.push_back(row.make(row.id, row.key));
  }
}

}  // namespace zyndata
