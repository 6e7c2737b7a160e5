/*
 * Sets up an electronic component's settings, fills its junction power table and decides what the
 * property sheet shows. The chosen model and the body's shape together control visibility. The
 * junction table also supplies the component's node names, so its row count matters beyond the
 * table itself.
 */
#include "datasets/EDAComponentDataSet.h"

#include "data/TypeCode.h"

namespace zyndata {

EDAComponentDataSet::EDAComponentDataSet(AttributeResolver* resolver) : Cloned(resolver, "EDAComponent") {
  for (Property* const setting : std::initializer_list<Property*>{&edaComponentType, &packageName, &partNumber,
                                                                  &referenceDesignator, &radius, &lengthZo}) {
    setting->setForceChanged(true);
  }
  solveFixedT.setVisible(false);
  componentMaterial.attachmentRequired = true;
}

EDAComponentDataSet::~EDAComponentDataSet() = default;

void EDAComponentDataSet::initJunctionPowerTable(std::span<const IndexedValue> powers) {
  junctionPowerTable.setJunctionPowers(powers, *this, powers.size());
}

// Fills the table as a normal load does, then marks it modified and records which row was added or
// removed.
void EDAComponentDataSet::setStoredJunctionPowerTable(std::span<const IndexedValue> powers, std::size_t row,
                                                      bool added) {
  initJunctionPowerTable(powers);
  junctionPowerTable.markModified();
  junctionPowerTable.recordRowChange(row, added);
}

// One name for each row of the power table; the other two arguments have no influence.
void EDAComponentDataSet::getNodeNames(std::vector<NodeNameEntry>& nodes, std::uint64_t, unsigned) const {
  nodes = createNumberedStringNodes("Junction", junctionPowerTable.getNumberOfRows());
}

std::string_view EDAComponentDataSet::hintFor(const Property& setting) const {
  // Compares addresses, so the hint belongs to these two members and not to settings with equal
  // values. An empty text means there is no hint.
  const bool isResistance = &setting == &junctionToCaseResistance || &setting == &junctionToBoardResistance;
  return isResistance && isBodyGeneral ? "has no effect while modelType of the network in it is generalModel" : "";
}

void EDAComponentDataSet::updateVisibility() {
  collapse.setValid(false);
  size.setValid(false);

  const int model = edaComponentType.getStoredModelValue();
  const bool isBody = model == 0 || model == 5;  // simple or cylindrical: without a network
  // The shape counts only for a model without a network. With model 0 and a cylinder, radius,
  // lengthZo and the material show and ownSize is hidden. With model 1 the same cylinder shows
  // ownSize, both limits and both resistances.
  const bool isRound = isBody && bodyType == TypeCode::cylinder;
  show(!isBody, tcMax, tjMax);
  show(!isRound, ownSize);
  show(isRound, radius, lengthZo);
  // A body that is neither a cylinder nor a solid cuboid shows no material.
  show(isRound || (isBody && bodyType == TypeCode::solidCuboid), componentMaterial);
  show(model == 1, junctionToCaseResistance, junctionToBoardResistance);
  show(true, zRotation);
}

void EDAComponentDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOutSized(sheet, referenceDesignator, packageName, partNumber, powerUnit, junctionPowerTable, edaComponentType,
              zRotation, ownSize, radius, lengthZo, junctionToCaseResistance, junctionToBoardResistance, boardSide,
              componentMaterial, tcMax, tjMax);
}

// Adds the rows of the base class first, then its own. The ids must match those of the members.
void EDAComponentDataSet::appendFindProperties(FindProperties& list, AttributeResolver* resolver) {
  static constexpr FindRow rows[] = {
      {"tcMax", 152, findIn<TemperatureUnit>},
      {"tjMax", 153, findIn<TemperatureUnit>},
      {"packageName", 156, find<StringProperty>},
      {"partNumber", 157, find<StringProperty>},
      {"referenceDesignator", 158, find<StringProperty>},
      {EDAComponentTypeEnum::defaultKey, 160, find<EDAComponentTypeEnum>},
      {EDARotationEnum::defaultKey, 161, find<EDARotationEnum>},
      {EDASideEnum::defaultKey, 162, find<EDASideEnum>},
      {"radius", 165, findIn<LengthUnit>},
      {"lengthZo", 166, findIn<LengthUnit>},
      {"junctionToCaseResistance", 167, findIn<ResistanceUnit>},
      {"junctionToBoardResistance", 168, findIn<ResistanceUnit>},
  };
  GenObjSizeDataSet::appendFindProperties(list);
  zyndata::appendFindProperties(list, rows);
  // Stands apart from the table because it needs the resolver, which a constant row cannot hold.
  list.push_back(std::make_unique<AttachmentProperty>(163, "componentMaterial", AttributeType::material, resolver));
}

}  // namespace zyndata
