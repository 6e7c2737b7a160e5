/*
 * Holds the choice of thermal model and the settings that go with it. `modelType` steers the
 * sheet: the two-resistor model shows one power for the package, the general model a table of
 * junction powers along with the package type, top style and underfill. The other groups of the
 * data set read these choices when they update their own fields.
 */
#include "datasets/CompactComponentModelData.h"

#include "data/AttributeType.h"
#include "datasets/CompactComponentDataSet.h"

namespace zyndata {

CompactComponentModelData::CompactComponentModelData(CompactComponentDataSet& owner)
    : modelType(owner, 154),
      packageType(owner, 153),
      topStyle(owner, 156),
      underfillMaterial(owner, 159, "underfillMaterial", AttributeType::material),
      standoffThickness(owner, 158, "standoffThickness", owner.constructionLengthUnit, atLeast(0)),
      radiationOn(owner, 155, "radiationOn"),
      junctionPower(owner, 157, "junctionPower", owner.powerUnit, atLeast(0)),
      junctionPowerTable(owner, 160, owner.powerUnit),
      displayedJunction(owner, 161, "displayedJunction"),
      previousPackage(owner, 191, "previousPackage"),
      owner_(owner) {
  displayedJunction.setListAllNodes(true);
}

void CompactComponentModelData::setJunctionPowers(std::span<const IndexedValue> powers,
                                                  const StringNodeProviderInterface& provider) {
  // Passed to the table as the largest number of junctions.
  constexpr std::size_t mostJunctions = 20;
  junctionPowerTable.setJunctionPowers(powers, provider, mostJunctions);
}

void CompactComponentModelData::appendTo(LogicalGroup& group) {
  // `powerUnit` belongs to the owner but is placed here, just ahead of the table of powers.
  append(group, modelType, packageType, topStyle, underfillMaterial, standoffThickness, radiationOn, junctionPower,
         owner_.powerUnit, junctionPowerTable, displayedJunction);
}

void CompactComponentModelData::updatePropertyStates() {
  // A standoff has a meaning just where the general model has an underfill material attached;
  // otherwise it is hidden and its limit left alone.
  const bool general = modelType.isGeneral(), underfilled = general && underfillMaterial.getAttachment();
  show(!general, junctionPower);
  show(general, packageType, topStyle, underfillMaterial, owner_.powerUnit, junctionPowerTable, displayedJunction);
  show(underfilled, standoffThickness);
  if (!underfilled) return;
  const CompactComponentGeometryData& body = owner_.geometryData;
  // The underfill may be as high as the two lower layers together: 0.2 and 0.3 allow 0.5. The
  // geometry data limits the layers the other way round.
  standoffThickness.limits.setMaximum(body.middleLayerThicknessZ0.value + body.bottomLayerThicknessZ0.value,
                                      LimitKind::inclusive);
}

void CompactComponentModelData::appendFindProperties(FindProperties& list, AttributeResolver* resolver) {
  static constexpr FindRow rows[] = {
      {"packageType", 153, find<CCPackageTypeEnum>}, {"topStyle", 156, find<CCTopStyleEnum>},
      {"modelType", 154, find<CCNetworkTypeEnum>},   {"radiationOn", 155, find<Switch>},
      {"junctionPower", 157, findIn<PowerUnit>},     {"standoffThickness", 158, findIn<LengthUnit>},
  };
  zyndata::appendFindProperties(list, rows);
  // Added by hand, since an attachment also needs its type and the resolver, which the rows above
  // do not carry.
  list.push_back(std::make_unique<AttachmentProperty>(159, "underfillMaterial", AttributeType::material, resolver));
}

}  // namespace zyndata
