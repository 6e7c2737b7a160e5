/*
 * Holds an enclosure's size, wall thickness and modelling level, and bounds size and thickness
 * against each other when told to. The limits come from outside as finished numbers; nothing here
 * derives them from the walls.
 */
#include "datasets/EnclosureDataSet.h"

#include <limits>

namespace zyndata {

EnclosureDataSet::EnclosureDataSet(AttributeResolver* resolver) : Cloned(resolver, "Enclosure") {
  modelingLevel.setOfEnclosure(true);
}

EnclosureDataSet::~EnclosureDataSet() = default;

void EnclosureDataSet::setExternalSizeLimits(double minSizeX, double minSizeY, double minSizeZ,
                                             double maxWallThickness) {
  ownSize[0].limits.setMinimum(minSizeX, LimitKind::strict);
  ownSize[1].limits.setMinimum(minSizeY, LimitKind::strict);
  ownSize[2].limits.setMinimum(minSizeZ, LimitKind::strict);
  wallThickness.limits.setMaximum(maxWallThickness, LimitKind::strict);
}

// Undoes setExternalSizeLimits: sizes need only be above 0 again, and the thickness loses its
// upper limit.
void EnclosureDataSet::clearExternalSizeLimits() {
  ownSize.setMinimum(0, LimitKind::strict);
  wallThickness.limits.setMaximum(std::numeric_limits<float>::max(), LimitKind::none);
}

std::string_view EnclosureDataSet::hintFor(const Property& setting) const {
  // Compares addresses, so the hint belongs to this object's own sizeDefinition and not to an
  // equal setting elsewhere.
  return &setting == &sizeDefinition && !wallsTakeRoom ? "changes nothing while all walls are thin: they take no room"
                                                       : "";
}

void EnclosureDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOutSized(sheet, sizeDefinition, ownSize, modelingLevel, wallThickness);
}

void EnclosureDataSet::appendFindProperties(FindProperties& list) {
  GenObjSizeDataSet::appendFindProperties(list);
  list.push_back(std::make_unique<SizeTypeEnum>(152));
  auto level = std::make_unique<EnclosureWallModelLevelEnum>(154);
  // Matches the constructor, so that a search uses the same kind of level as the settings do.
  level->setOfEnclosure(true);
  list.push_back(std::move(level));
  list.push_back(findIn<LengthUnit>(153, "wallThickness"));
}

}  // namespace zyndata
