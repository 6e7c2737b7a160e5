/*
 * Sets up a board's settings, decides which of them show and lists those that can be searched for.
 * Visibility depends on whether the board is mounted on another one and on how, so the mounted
 * flag must be set before it is updated.
 */
#include "datasets/EDABoardDataSet.h"

namespace zyndata {

EDABoardDataSet::EDABoardDataSet(AttributeResolver* resolver) : Cloned(resolver, "edaBoard") {
  for (Property* const setting : std::initializer_list<Property*>{
           &modellingLevel, &mountType, &conductorMaterial, &dielectricMaterial, &connectorMaterial, &zRotation,
           &standoff, &boardOffset, &connectorHeight, &connectorWidth}) {
    setting->setForceChanged(true);
  }
}

EDABoardDataSet::~EDABoardDataSet() = default;

void EDABoardDataSet::updateVisibility() {
  // Index 0 is the parallel mount. A mounted board then shows standoff; with another index it
  // shows the offset and the connector's settings instead. An unmounted board shows neither group.
  const bool parallel = mountType.getStoredIndex() == 0;
  show(mounted, mountType, boardSide, zRotation);
  show(!mounted, modellingLevel);
  show(mounted && parallel, standoff);
  show(mounted && !parallel, boardOffset, connectorHeight, connectorWidth, connectorMaterial);
  setPositionVisible(2, !mounted);
}

void EDABoardDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOutSized(sheet, mountType, modellingLevel, standoff, boardOffset, connectorHeight, connectorWidth, boardSide,
              zRotation, ownSize, connectorMaterial, conductorMaterial, dielectricMaterial,
              material.inPlaneConductivity, material.normalConductivity, material.density, material.specificHeat);
}

// The ids repeat those given to the members in the header, and the two must be changed together.
void EDABoardDataSet::appendFindProperties(FindProperties& list, AttributeResolver* resolver) {
  static constexpr FindRow rows[] = {
      {EDAModellingLevelEnum::defaultKey, 152, find<EDAModellingLevelEnum>},
      {EDAMountTypeEnum::defaultKey, 153, find<EDAMountTypeEnum>},
      {"standoff", 159, findIn<LengthUnit>},
      {"boardOffset", 160, findIn<LengthUnit>},
      {"connectorHeight", 161, findIn<LengthUnit>},
      {"connectorWidth", 162, findIn<LengthUnit>},
      {EDARotationEnum::defaultKey, 157, find<EDARotationEnum>},
      {EDASideEnum::defaultKey, 158, find<EDASideEnum>},
  };
  zyndata::appendFindProperties(list, rows);
  // These need the resolver, which is known only at run time, so they cannot be rows of the
  // constant table.
  for (const auto& [id, key] :
       {std::pair{154u, "conductorMaterial"}, {155u, "dielectricMaterial"}, {156u, "connectorMaterial"}}) {
    list.push_back(std::make_unique<AttachmentProperty>(id, key, AttributeType::material, resolver));
  }
  // The same base id as that of the material member.
  EDABoardMaterialProperties::appendFindProperties(list, 163);
}

}  // namespace zyndata
