/*
 * Holds the ball and pin settings of a compact component and fits them to the chosen coverage. The
 * settings are constructed with the owning data set and use its units, and the owner's body size
 * bounds the standoff areas. updatePropertyStates() must therefore run again after a change of
 * coverage or body size.
 */
#include "datasets/CompactComponentBallsPinsData.h"

#include "datasets/CompactComponentDataSet.h"

namespace zyndata {

CompactComponentBallsPinsData::CompactComponentBallsPinsData(CompactComponentDataSet& owner)
    : ballPinsCoverage(owner, 172),
      numberOfSideNodes(owner, 173),
      standoffAreaInnerBallsPins(owner, 174, "standoffAreaInnerBallsPins", owner.areaUnit, atLeast(0)),
      standoffAreaOuterBallsPins(owner, 175, "standoffAreaOuterBallsPins", owner.areaUnit, atLeast(0)),
      interconnectInnerBallsPins(owner, 176, "interconnectInnerBallsPins", owner.resistanceUnit, atLeast(0)),
      interconnectOuterBallsPins(owner, 177, "interconnectOuterBallsPins", owner.resistanceUnit, atLeast(0)),
      interconnectTotalBallsPins(owner, 178, "interconnectTotalBallsPins", owner.resistanceUnit, atLeast(0)),
      calculationFactor(owner, 179, "calculationFactor", atLeast(0), atMost(1)),
      owner_(owner) {}

void CompactComponentBallsPinsData::appendTo(LogicalGroup& group) {
  append(group, ballPinsCoverage, numberOfSideNodes, standoffAreaOfBallsPins, standoffAreaInnerBallsPins,
         standoffAreaOuterBallsPins, interconnectResistanceToPcb, interconnectInnerBallsPins,
         interconnectOuterBallsPins, interconnectTotalBallsPins, caseTemperature, calculationFactor);
}

void CompactComponentBallsPinsData::updatePropertyStates() {
  // Full coverage shows only the total interconnect and hides the heading of the standoff areas.
  // Inner or peripheral coverage shows the area and interconnect of its own region, and both shows
  // the two pairs.
  const bool full = ballPinsCoverage.isFullCoverage(), both = ballPinsCoverage.isBothCoverage();
  show(!full, standoffAreaOfBallsPins);
  show(both || ballPinsCoverage.isInnerCoverage(), standoffAreaInnerBallsPins, interconnectInnerBallsPins);
  show(both || ballPinsCoverage.isPeripheralCoverage(), standoffAreaOuterBallsPins, interconnectOuterBallsPins);
  show(full, interconnectTotalBallsPins);

  // Length and width are multiplied as stored: 0.02 by 0.03 gives a maximum of 0.0006. The limit
  // is inclusive, so an area equal to the body is accepted, and it holds for each of the two areas
  // on its own.
  const double bodyArea = owner_.geometryData.bodyLengthX0.value * owner_.geometryData.bodyWidthY0.value;
  for (Number* const area : {&standoffAreaInnerBallsPins, &standoffAreaOuterBallsPins}) {
    area->limits.setMaximum(bodyArea, LimitKind::inclusive);
  }
}

void CompactComponentBallsPinsData::appendFindProperties(FindProperties& list) {
  // The ids are those given in the constructor, but the keys are longer than the settings' own.
  static constexpr FindRow rows[] = {{"verboseStandoffAreaInnerBallsPins", 174, findIn<AreaUnit>},
                                     {"verboseStandoffAreaOuterBallsPins", 175, findIn<AreaUnit>},
                                     {"verboseInterconnectInnerBallsPins", 176, findIn<ResistanceUnit>},
                                     {"verboseInterconnectOuterBallsPins", 177, findIn<ResistanceUnit>}};
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
