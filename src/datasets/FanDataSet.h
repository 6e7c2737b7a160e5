// The settings of a fan: its shape, how much air it moves against which pressure and in which direction, its power and
// its noise.
#pragma once

#include "data/FindProperties.h"
#include "datasets/FanCurveDataSet.h"
#include "datasets/FanEnums.h"
#include "datasets/LocationDataSet.h"

namespace zyndata {

class FanDataSet : public Cloned<FanDataSet, LocationDataSet> {
 public:
  explicit FanDataSet(AttributeResolver* resolver);
  ~FanDataSet() override;

  LengthUnit constructionLengthUnit{*this, 156, "constructionLengthUnit"};
  AngleUnit angleUnit{*this, 162};
  FanTypeEnum fanType{*this, 152};
  Number hubDiameter{*this, 153, "hubDiameter", constructionLengthUnit, above(0)};  // of an axial fan
  Number outerDiameter{*this, 154, "outerDiameter", constructionLengthUnit, ofWhole()};
  Number fanDepth{*this, 155, "fanDepth", constructionLengthUnit, ofWhole(above(0))};
  Number lengthX0{*this, 157, "lengthX0", constructionLengthUnit, ofWhole(above(0))};  // these two of a rectangular one
  Number lengthY0{*this, 158, "lengthY0", constructionLengthUnit, ofWhole(above(0))};
  FanModelEnum fanModel{*this, 159};
  AxisEnum fanRotatedAbout{*this, 160};
  Number fanAngle{*this, 163, "fanAngle", angleUnit, atLeast(-90), atMost(90)};
  FanFlowTypeEnum flowSpecification{*this, 164};
  Number deratingFactor{*this, 165, "deratingFactor", above(0)};
  VolRateUnit volRateUnit{*this, 166};
  PressureUnit pressureUnit{*this, 167};
  Number flowRate{*this, 168, "flowRate", volRateUnit, ofWhole(above(0))};  // of the kind of flow that is chosen
  Number pressureAtStagnation{*this, 169, "pressureAtStagnation", pressureUnit, above(0)};
  Number fixedFlowRate{*this, 170, "UNSEEN_STRING"}, curveFlowRate{*this, 171, "UNSEEN_STRING"};  // of both
  Number fixedPressure{*this, 172, "UNSEEN_STRING"}, curvePressure{*this, 173, "UNSEEN_STRING"};
  FanFlowDirectionEnum flowType{*this, 174};
  Number xFlowDirection{*this, 175, "xFlowDirection"}, yFlowDirection{*this, 176, "yFlowDirection"};
  Number zFlowDirection{*this, 177, "zFlowDirection", above(0)};
  FanSwirlModelEnum swirlModel{*this, 178};
  FanSwirlDirectionEnum swirlDirection{*this, 179};
  AngularVelocityUnit angularVelocityUnit{*this, 181};
  Number swirlSpeed{*this, 180, "swirlSpeed", angularVelocityUnit, atLeast(0)};
  Number swirlAngle{*this, 182, "swirlAngle", angleUnit, atLeast(0), atMost(90)};
  Number twistAngle{*this, 183, "twistAngle", angleUnit, atLeast(0), atMost(80)};
  Switch powerOn{*this, 184, "powerOn"};
  PowerUnit powerUnit{*this, 187};
  Number power{*this, 185, "power", powerUnit, atLeast(0)}, deratedPower{*this, 186, "deratedPower", powerUnit};
  NoiseUnit noiseUnit;  // nobody chooses it
  Number fanNoise{*this, 188, "fanNoise", noiseUnit}, deratedNoise{*this, 189, "deratedNoise", noiseUnit};
  Switch fanFailed{*this, 190, "fanFailed"};
  PrimitiveSideEnum primitiveLocation{*this, 191};
  Number jetAngle{*this, 192, "jetAngle", angleUnit, atLeast(10), atMost(90)};
  Number freeAreaRatio{*this, 193, "freeAreaRatio", atLeast(0), atMost(1)};
  // Of undo data alone: the axis as the fan has it, which can be z, and the material that the cowl had of its own.
  Number exactAxis{*this, 194, "UNSEEN_STRING"};
  AttachmentProperty baseMaterial{*this, 195, "UNSEEN_STRING", AttributeType::material};
  FanCurveDataSet curve{getAttributeResolver(), volRateUnit, pressureUnit, &deratingFactor};  // its chart stands here

  // Choices and limits by what rules them out, then what is shown.
  void updateVisibility() override;
  void applySquareHubRule();

  void fillPropertySheet(PropertySheet& sheet) override;
  static void appendFindProperties(FindProperties& list, const AttributeResolver* resolver);

 private:
  void showShape(bool mainProduct);
  void showFlow();
  void showDirection(bool mainProduct);

  LogicalGroup constructionData_{"constructionData", "Fan"};
};

}  // namespace zyndata
