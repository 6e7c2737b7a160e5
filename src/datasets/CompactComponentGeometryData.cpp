/*
 * Sets up the sizes of the package body and keeps their limits in step with the rest of the data
 * set. An update first shows or hides what the chosen network model needs. For the general model
 * it then derives new limits from the cores, from the leads or the balls and pins, and from the
 * underfill. The leads and model data set the opposite limits from the sizes here, so a change to
 * one side of such a pair needs a look at the other.
 */
#include "datasets/CompactComponentGeometryData.h"

#include <algorithm>

#include "datasets/CompactComponentDataSet.h"

namespace zyndata {

// The units passed here are members of the owner. It declares them ahead of this group, so they
// are already built when this constructor runs.
CompactComponentGeometryData::CompactComponentGeometryData(CompactComponentDataSet& owner)
    : bodyLengthX0(owner, 162, "bodyLengthX0", owner.constructionLengthUnit, ofWhole(above(0))),
      bodyWidthY0(owner, 163, "bodyWidthY0", owner.constructionLengthUnit, ofWhole(above(0))),
      topLayerThicknessZ0(owner, 164, "topLayerThicknessZ0", owner.constructionLengthUnit, above(0)),
      middleLayerThicknessZ0(owner, 165, "middleLayerThicknessZ0", owner.constructionLengthUnit, atLeast(0)),
      bottomLayerThicknessZ0(owner, 166, "bottomLayerThicknessZ0", owner.constructionLengthUnit, above(0)),
      totalBodyThicknessZ0(owner, 167, "totalBodyThicknessZ0", owner.constructionLengthUnit, atLeast(0)),
      topCoreLengthX0(owner, 168, "topCoreLengthX0", owner.constructionLengthUnit, atLeast(0)),
      topCoreWidthY0(owner, 169, "topCoreWidthY0", owner.constructionLengthUnit, atLeast(0)),
      bottomCoreLengthX0(owner, 170, "bottomCoreLengthX0", owner.constructionLengthUnit, atLeast(0)),
      bottomCoreWidthY0(owner, 171, "bottomCoreWidthY0", owner.constructionLengthUnit, atLeast(0)),
      owner_(owner) {}

void CompactComponentGeometryData::appendTo(LogicalGroup& group) {
  append(group, bodyLengthX0, bodyWidthY0, layers, topLayerThicknessZ0, middleLayerThicknessZ0, bottomLayerThicknessZ0,
         totalBodyThicknessZ0, cores, topCoreLengthX0, topCoreWidthY0, bottomCoreLengthX0, bottomCoreWidthY0);
}

void CompactComponentGeometryData::updatePropertyStates() {
  totalBodyThicknessZ0.setForceChanged(true);
  const bool general = owner_.modelData.modelType.isGeneral();
  show(general, middleLayerThicknessZ0, cores, topCoreLengthX0, topCoreWidthY0, bottomCoreLengthX0, bottomCoreWidthY0);
  if (general) return updateGeneralModelLimits();
  // The general model may have raised these minimums. For two resistors there are no cores, leads
  // or underfill to respect, so they return to "more than zero".
  for (Number* const size : {&bodyLengthX0, &bodyWidthY0, &bottomLayerThicknessZ0, &topLayerThicknessZ0}) {
    size->limits.setMinimum(0, LimitKind::strict);
  }
}

void CompactComponentGeometryData::updateGeneralModelLimits() {
  const CompactComponentModelData& model = owner_.modelData;
  const double length = bodyLengthX0.value, width = bodyWidthY0.value;

  // The body encloses its cores. Balls and pins have to fit below it, and leads cannot reach out further than it does.
  double leastLength = std::max(topCoreLengthX0.value, bottomCoreLengthX0.value);
  // With no core, lead or ball demanding more, the least size stays 0, which as a strict limit
  // still rules out a size of zero.
  double leastWidth = std::max(topCoreWidthY0.value, bottomCoreWidthY0.value);
  if (model.packageType.isPeripheral()) {
    const CompactComponentLeadsData& leads = owner_.leadsData;
    // The reach along the length counts for quad leads alone, since the leads data hides
    // `xoExtent` for the others.
    if (leads.leadsInterconnect.isQuad()) leastLength = std::max(leastLength, leads.xoExtent.value);
    leastWidth = std::max(leastWidth, leads.yoExtent.value);
  } else {
    const CompactComponentBallsPinsData& ballsPins = owner_.ballsPinsData;
    // The larger of the two areas decides; they are not added up.
    const double area =
        std::max(ballsPins.standoffAreaInnerBallsPins.value, ballsPins.standoffAreaOuterBallsPins.value);
    // The footprint has to exceed the area, so each side is bounded by the area over the other
    // side. An area of 40 and a width of 5 demand a length above 8. A side that is still zero is
    // skipped, as it would be a division by zero.
    if (width > 0) leastLength = std::max(leastLength, area / width);
    if (length > 0) leastWidth = std::max(leastWidth, area / length);
  }
  bodyLengthX0.limits.setMinimum(leastLength, LimitKind::strict);
  bodyWidthY0.limits.setMinimum(leastWidth, LimitKind::strict);
  // The reverse of the minimums above: a core has to stay smaller than the body as it is now.
  for (Number* const core : {&topCoreLengthX0, &bottomCoreLengthX0}) core->limits.setMaximum(length, LimitKind::strict);
  for (Number* const core : {&topCoreWidthY0, &bottomCoreWidthY0}) core->limits.setMaximum(width, LimitKind::strict);

  // An underfill lies beside the two lower layers.
  const double standoff = model.underfillMaterial.getAttachment() ? model.standoffThickness.value : 0;
  // Each of the two layers has to make up what the other lacks of the standoff. With a standoff of
  // 0.5 and a bottom layer of 0.3 the middle layer needs at least 0.2; a bottom layer thicker than
  // the standoff would give a negative number, hence the 0.
  middleLayerThicknessZ0.limits.setMinimum(std::max(0.0, standoff - bottomLayerThicknessZ0.value),
                                           LimitKind::inclusive);
  bottomLayerThicknessZ0.limits.setMinimum(std::max(0.0, standoff - middleLayerThicknessZ0.value),
                                           LimitKind::inclusive);
}

void CompactComponentGeometryData::appendFindProperties(FindProperties& list) {
  static constexpr FindRow rows[] = {
      {"bodyLengthX0", 162, findIn<LengthUnit>},         {"bodyWidthY0", 163, findIn<LengthUnit>},
      {"totalBodyThicknessZ0", 167, findIn<LengthUnit>}, {"topCoreLengthX0", 168, findIn<LengthUnit>},
      {"findTopCoreWidthY0", 169, findIn<LengthUnit>},   {"bottomCoreLengthX0", 170, findIn<LengthUnit>},
      {"findBottomCoreWidthY0", 171, findIn<LengthUnit>}};
  // The namespace has to be written out, because the member of the same name hides the free
  // function.
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
