/*
 * Lets one data set serve a block with holes, a wall of an enclosure or a plain solid by switching
 * the validity of its settings. It starts out as a wall; setBlockWithHoles or disableAll turns it
 * into one of the others. fillPropertySheet then picks the layout, asking isBlockWithHoles_ first
 * and the validity of constructionData second.
 */
#include "datasets/HoledCuboidDataSet.h"

namespace zyndata {
namespace {

template <std::derived_from<Property>... P>
void setValid(bool on, P&... settings) {
  (settings.setValid(on), ...);
}

}  // namespace

HoledCuboidDataSet::HoledCuboidDataSet(AttributeResolver* resolver) : Cloned(resolver, "EnclosureWall") {
  sideExists.readOnlyReason = {"atLeastOneWallIsRequired", "one wall has to stay"};
}

HoledCuboidDataSet::~HoledCuboidDataSet() = default;

void HoledCuboidDataSet::setBlockWithHoles() {
  isBlockWithHoles_ = true;
  constructionData.setTabName("HoledCuboid");
  // The order matters: disableWallProperties also turns ownSize off, and enableBlockProperties
  // turns it on again. The other way round, the block would lose its size.
  disableWallProperties();
  enableBlockProperties();
}

void HoledCuboidDataSet::enableBlockProperties() { setValid(true, sizeLengthUnit, ownSize, holeDirection, collapseTo); }

void HoledCuboidDataSet::disableWallProperties() { setValid(false, ownSize, sideExists, wallThickness, modelingLevel); }

void HoledCuboidDataSet::disableAll() {
  disableWallProperties();
  setValid(false, constructionData, sizeLengthUnit, holeDirection, collapseTo);
}

void HoledCuboidDataSet::updateWallVisibility(bool hasSeveralWalls) {
  if (isBlockWithHoles_) return;
  const bool exists = sideExists.value;
  // A wall that exists alone is read-only, so that it can't be switched off. A missing wall keeps
  // its switch, so that it can be brought back, but its modelling level and thickness are hidden.
  sideExists.visibility = exists && !hasSeveralWalls ? Visibility::readOnly : Visibility::shown;
  modelingLevel.setVisible(exists);
  wallThickness.setVisible(exists && !modelingLevel.isEnclosureSet());
}

void HoledCuboidDataSet::fillPropertySheet(PropertySheet& sheet) {
  if (isBlockWithHoles_) {
    layOutSized(sheet, ownSize, holeDirection, collapseTo);
  } else if (constructionData.valid) {
    layOutSized(sheet, sideExists, modelingLevel, wallThickness);
  } else {
    // With constructionData invalid, as after disableAll, only the location settings are laid out.
    LocationDataSet::fillPropertySheet(sheet);
  }
}

void HoledCuboidDataSet::appendFindProperties(FindProperties& list) {
  static constexpr FindRow rows[] = {{"holeDirection", 153, find<DirectionFromOriginEnum>},
                                     {"collapseTo", 152, find<SimpleCollapseEnum>},
                                     {"sideExists", 154, find<Switch>},
                                     {"wallThickness", 155, findIn<LengthUnit>},
                                     {"modelingLevel", 156, find<EnclosureWallModelLevelEnum>}};
  GenObjSizeDataSet::appendFindProperties(list);
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
