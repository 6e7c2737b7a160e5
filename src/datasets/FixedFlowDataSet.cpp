/*
 * Shows, lays out and lists for searching the settings of a flow opening. updateVisibility() picks
 * the fields by flow type, direction and angle choice, while fillPropertySheet() places them all,
 * visible or not. The find entries repeat the ids of the members, 147 to 159, so both have to
 * change together.
 */
#include "datasets/FixedFlowDataSet.h"

namespace zyndata {

FixedFlowDataSet::FixedFlowDataSet(AttributeResolver* resolver) : Cloned(resolver) {
  createGroupAttachmentDataSet();
  fixedFlowDirectionType.isOfWhole = true;
}

void FixedFlowDataSet::updateVisibility() {
  const bool byVelocity = fixedFlowType.isVelocity(), enters = !fixedFlowDirectionType.isOutflow();
  show(byVelocity, normalVelocity);
  show(!byVelocity, volumeFlowRate);
  show(enters, ambientConditions, fixedFlowAngle);
  // Needs both conditions: an outflow hides the angle choice, yet that choice can still be at
  // angled.
  show(enters && fixedFlowAngle.isAngled(), flowAngleX0N, flowAngleY0N, flowAngleZ0N);
}

void FixedFlowDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_, fixedFlowType, normalVelocity, volumeFlowRate, lengthX0, lengthY0, freeAreaRatio,
         fixedFlowDirectionType, fixedFlowAngle, flowAngleX0N, flowAngleY0N, flowAngleZ0N, ambientConditions,
         transparentToSolar);
  LocationDataSet::fillPropertySheet(sheet);
}

void FixedFlowDataSet::appendFindProperties(FindProperties& list, AttributeResolver* resolver) {
  static constexpr FindRow rows[] = {
      {"fixedFlowType", 147, find<FixedFlowTypeEnum>},
      {"normalVelocity", 148, findIn<VelocityUnit>},
      {"volumeFlowRate", 149, findIn<VolRateUnit>},
      {"lengthX0", 150, findIn<LengthUnit>},
      {"findlengthY0", 151, findIn<LengthUnit>},
      {"freeAreaRatio", 152, find<Number>},
      {"fixedFlowDirectionType", 157, find<FixedFlowDirectionTypeEnum>},
      {"fixedFlowAngle", 153, find<FixedFlowAngleEnum>},
      {"flowAngleX0N", 154, find<Number>},
      {"flowAngleY0N", 155, find<Number>},
      {"flowAngleZ0N", 156, find<Number>},
  };
  zyndata::appendFindProperties(list, rows);
  // The table rows hold only a key, an id and a maker, so an entry that needs an attribute type
  // and the resolver is built by hand.
  list.push_back(std::make_unique<AttachmentProperty>(158, "ambientConditions", AttributeType::ambient, resolver));
  list.push_back(std::make_unique<Switch>(159, "transparentToSolar"));
}

}  // namespace zyndata
