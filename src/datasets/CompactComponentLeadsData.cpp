/*
 * Holds the settings for the leads and decides which of them apply. An update first narrows the
 * choices of lead position and number of nodes by each other, then derives the side nodes, the
 * visible fields and the upper limits of the extents. It reads the package type and top style from
 * the model data and the footprint from the geometry data, which in turn takes the extents as
 * lower limits for the body.
 */
#include "datasets/CompactComponentLeadsData.h"

#include "datasets/CompactComponentDataSet.h"

namespace zyndata {

CompactComponentLeadsData::CompactComponentLeadsData(CompactComponentDataSet& owner)
    : leadsInterconnect(owner, 180),
      numberOfLeadsNodes(owner, 181),
      numberOfSideNodes(owner, 182),
      xoExtent(owner, 183, "xoExtent", owner.constructionLengthUnit, atLeast(0)),
      yoExtent(owner, 184, "yoExtent", owner.constructionLengthUnit, atLeast(0)),
      leadsAlongXo(owner, 185, "leadsAlongXo", owner.resistanceUnit, atLeast(0)),
      leadsAlongYo(owner, 186, "leadsAlongYo", owner.resistanceUnit, atLeast(0)),
      leadsResistance(owner, 187, "leadsResistance", owner.resistanceUnit, atLeast(0)),
      calculationFactor(owner, 188, "calculationFactor", atLeast(0), atMost(1)),
      owner_(owner) {}

void CompactComponentLeadsData::appendTo(LogicalGroup& group) {
  append(group, leadsInterconnect, numberOfLeadsNodes, numberOfSideNodes, leadsOffsetBeyondBody, xoExtent, yoExtent,
         interconnectResistanceToPcb, leadsAlongXo, leadsAlongYo, leadsResistance, caseTemperature, calculationFactor);
}

void CompactComponentLeadsData::updatePropertyStates() {
  narrowChoices();

  const CompactComponentModelData& model = owner_.modelData;
  // Leads compete with side nodes on a peripheral package alone; an array package has both
  // choices, mode 2.
  const int sideNodes =
      model.packageType.isPeripheral() ? leadsInterconnect.getSideNodeMode(model.topStyle.isRaisedCore()) : 2;
  numberOfSideNodes.setSideNodeMode(sideNodes);

  const bool quad = leadsInterconnect.isQuad();
  // Resistances along both directions need leads on four sides and more than one node to tell the
  // directions apart. In the other cases a single resistance stands for the leads.
  const bool alongBoth = quad && !numberOfLeadsNodes.isOne();
  show(sideNodes > 0, numberOfSideNodes);
  show(quad, xoExtent);
  show(alongBoth, leadsAlongXo, leadsAlongYo);
  show(!alongBoth, leadsResistance);

  const CompactComponentGeometryData& body = owner_.geometryData;
  if (quad) xoExtent.limits.setMaximum(body.bodyLengthX0.value, LimitKind::strict);
  yoExtent.limits.setMaximum(body.bodyWidthY0.value, LimitKind::strict);
}

// Each lead node needs a side of its own, and beside a raised core leads sit at half height.
void CompactComponentLeadsData::narrowChoices() {
  // Works in both directions from the values as they stand, not from the lists offered. With quad
  // leads and four nodes, dual leads are therefore not on offer until the number of nodes is two
  // or less.
  const CompactComponentModelData& model = owner_.modelData;
  const bool halfHeight = model.packageType.isPeripheral() && model.topStyle.isRaisedCore();
  if (numberOfLeadsNodes.isFour()) {
    halfHeight ? leadsInterconnect.allowQuadHalfHeightOnly() : leadsInterconnect.allowQuadOnly();
  } else if (numberOfLeadsNodes.isTwo()) {
    halfHeight ? leadsInterconnect.allowQuadOrDualHalfHeight() : leadsInterconnect.allowQuadOrDual();
  } else {
    halfHeight ? leadsInterconnect.allowHalfHeightOnly() : leadsInterconnect.allowAll();
  }

  // The other direction: four sides carry up to four nodes, two sides up to two, a single side
  // one.
  if (leadsInterconnect.isQuad()) {
    numberOfLeadsNodes.allowUpToFour();
  } else if (leadsInterconnect.isDual()) {
    numberOfLeadsNodes.allowUpToTwo();
  } else {
    numberOfLeadsNodes.allowOneOnly();
  }
}

}  // namespace zyndata
