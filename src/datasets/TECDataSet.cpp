/*
 * Sets up a cooler's values, keeps those that depend on one another within each other's bounds,
 * lays them out with one group for each hot side, and lists them for a search. The hot sides are
 * blocks of five ids each, from 160 and from 165, so the search list has to use the same first ids
 * as the constructor.
 */
#include "datasets/TECDataSet.h"

namespace zyndata {

TECDataSet::TECDataSet(AttributeResolver* resolver)
    : Cloned(resolver, "TEC"),
      hotSide1(*this, 160, "hotSide1", currentUnit, powerUnit, temperatureUnit, temperatureDifferenceUnit, voltageUnit),
      hotSide2(*this, 165, "hotSide2", currentUnit, powerUnit, temperatureUnit, temperatureDifferenceUnit,
               voltageUnit) {
  ceramicMaterial.attachmentRequired = true;
}

TECDataSet::~TECDataSet() = default;

// Each value of a pair is the strict bound of the other, so both limits are renewed together. A
// height of 4 keeps the ceramic thickness below 2, and a thickness of 1 keeps the height above 2.
void TECDataSet::updateVisibility() {
  Number& height = ownSize[2];
  ceramicThickness.limits.setMaximum(0.5 * height.value, LimitKind::strict);
  height.limits.setMinimum(2 * ceramicThickness.value, LimitKind::strict);
  hotSide1.hotSideTemperature.limits.setMaximum(hotSide2.hotSideTemperature.value, LimitKind::strict);
  hotSide2.hotSideTemperature.limits.setMinimum(hotSide1.hotSideTemperature.value, LimitKind::strict);
}

void TECDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOutSized(sheet, ownSize, operationalCurrent, ceramicThickness, ceramicMaterial);
}

void TECDataSet::addSubGroups(PropertySheet& sheet) {
  layOut(sheet, hotSide1Group_);
  hotSide1.addToGroup(hotSide1Group_);
  layOut(sheet, hotSide2Group_);
  hotSide2.addToGroup(hotSide2Group_);
}

void TECDataSet::appendFindProperties(FindProperties& list, AttributeResolver* resolver) {
  static constexpr FindRow rows[] = {{"operationalCurrent", 157, findIn<CurrentUnit>},
                                     {"ceramicThickness", 158, findIn<LengthUnit>}};
  GenObjSizeDataSet::appendFindProperties(list);
  zyndata::appendFindProperties(list, rows);
  list.push_back(std::make_unique<AttachmentProperty>(159, "ceramicMaterial", AttributeType::material, resolver));
  TECMaximumRatingProperties::appendFindProperties(list, 160, "hotSide1");
  TECMaximumRatingProperties::appendFindProperties(list, 165, "hotSide2");
}

}  // namespace zyndata
