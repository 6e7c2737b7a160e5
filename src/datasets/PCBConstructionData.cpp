/*
 * Builds the settings of a board's construction, puts them on the property sheet and lists those
 * that can be searched for. After a change, updateVisibility reads the modelling level first and
 * the material composition second, and from these two derives which of the other settings apply.
 * It also passes the board's mass range on to boardMass, so that range has to be set before the
 * call.
 */
#include "datasets/PCBConstructionData.h"

#include "base/NearlyEqual.h"
#include "data/AttributeType.h"

namespace zyndata {
namespace {

constexpr int mostLayers = 32;

}  // namespace

// The units are declared ahead of the numbers that refer to them, and members are initialised in
// order of declaration, so each unit exists by the time a number takes it.
PCBConstructionData::PCBConstructionData(DataSet& owner)
    : constructionLengthUnit(owner, 149, "constructionLengthUnit"),
      lengthX0(owner, 147, "lengthX0", constructionLengthUnit, ofWhole(above(0))),
      widthY0(owner, 148, "widthY0", constructionLengthUnit, ofWhole(above(0))),
      thicknessUnit(owner, 151, "thicknessUnit"),
      thicknessZ0(owner, 150, "thicknessZ0", thicknessUnit, ofWhole(above(0))),
      modelingLevel(owner, 152),
      percentageHeatDissipatedDirectlyToAir(owner, 153, "percentageHeatDissipatedDirectlyToAir", atLeast(0),
                                            atMost(100)),
      topRoughnessHeight(owner, 154, "topRoughnessHeight", constructionLengthUnit, atLeast(0)),
      bottomRoughnessHeight(owner, 155, "bottomRoughnessHeight", constructionLengthUnit, atLeast(0)),
      keypointComponentHeight(owner, 156, "keypointComponentHeight"),
      materialComposition(owner, 157),
      conductorByVolume(owner, 158, "conductorByVolume", atLeast(0), atMost(100)),
      massUnit(owner, 159),
      boardMass(owner, 160, "boardMass", massUnit, above(0)),
      numberOfConductingLayers(owner, 161, "numberOfConductingLayers", atLeast(1), atMost(mostLayers)),
      defineConductingLayer(owner, 162, "defineConductingLayer", atLeast(1), atMost(mostLayers)),
      dielectricMaterial(owner, 163, "dielectricMaterial", AttributeType::material),
      conductorMaterial(owner, 164, "conductorMaterial", AttributeType::material) {
  dielectricMaterial.attachmentRequired = conductorMaterial.attachmentRequired = true;
  // Layers count from 1, as defineConductingLayer does. A deque builds each one in place and moves
  // none as it grows, so references to earlier layers stay good.
  for (unsigned layer = 1; layer <= mostLayers; ++layer) layers.emplace_back(owner, layer, thicknessUnit);
}

void PCBConstructionData::appendTo(LogicalGroup& group) {
  append(group, lengthX0, widthY0, thicknessZ0, modelingLevel, percentageHeatDissipatedDirectlyToAir,
         topRoughnessHeight, bottomRoughnessHeight, keypointComponentHeight, materialComposition, conductorByVolume,
         boardMass, numberOfConductingLayers, defineConductingLayer);
  // All 32 go into the group, whatever the count on the board; updateVisibility then picks the one
  // to show.
  for (ConductingLayerValues& layer : layers) layer.addToGroup(group);
  append(group, dielectricMaterial, conductorMaterial);
}

// Composition counts for a conducting board alone: each flag below includes conducting, so a
// composition left over from earlier shows nothing once the board stops conducting.
void PCBConstructionData::updateVisibility() {
  const bool conducting = modelingLevel.isConducting();
  const bool byPercentage = conducting && materialComposition.isPercentageConductor();
  const bool byMass = conducting && materialComposition.isBoardMass();
  const bool byLayers = conducting && materialComposition.isLayerDefinition();
  const bool hasLayers = byLayers && numberOfConductingLayers.value > 0;
  // At 100 percent conductor no volume is left for a dielectric, so its material is hidden. The
  // comparison allows for rounding in the stored percentage.
  const bool allConductor = byPercentage && nearlyEqual(conductorByVolume.value, 100);

  show(!conducting, percentageHeatDissipatedDirectlyToAir, topRoughnessHeight, bottomRoughnessHeight,
       keypointComponentHeight);
  show(conducting, thicknessZ0, materialComposition, conductorMaterial);
  show(conducting && !allConductor, dielectricMaterial);
  show(byPercentage, conductorByVolume);
  show(byMass, boardMass);
  show(byLayers, numberOfConductingLayers);
  show(hasLayers, defineConductingLayer);
  // The counter is raised before it is compared, so the first layer is 1. With
  // defineConductingLayer at 2, the second pass matches and shows its thickness and coverage,
  // while the other 31 layers are hidden.
  for (int layer = 0; ConductingLayerValues & values : layers) {
    const bool isDefined = ++layer == defineConductingLayer.value;
    show(hasLayers && isDefined, values.thickness, values.coverage);
  }

  // These replace the limit given in the constructor, on each update and also while the mass is
  // hidden.
  boardMass.limits.setMinimum(minimumBoardMass, LimitKind::inclusive);
  boardMass.limits.setMaximum(maximumBoardMass, LimitKind::inclusive);
}

void PCBConstructionData::appendFindProperties(FindProperties& list, AttributeResolver* resolver) {
  // The numbers are the ids from the constructor and have to change together with them.
  static constexpr FindRow rows[] = {
      {"lengthX0", 147, findIn<LengthUnit>},
      {"widthY0", 148, findIn<LengthUnit>},
      {"thicknessZ0", 150, findIn<LengthUnit>},
      {"modelingLevel", 152, find<PCBModelingLevelEnum>},
      {"percentageHeatDissipatedDirectlyToAir", 153, find<Number>},
      {"topRoughnessHeight", 154, findIn<LengthUnit>},
      {"bottomRoughnessHeight", 155, findIn<LengthUnit>},
      {"keypointComponentHeight", 156, find<Switch>},
      {"materialComposition", 157, find<PCBMaterialCompositionEnum>},
      {"conductorByVolume", 158, find<Number>},
      {"boardMass", 160, findIn<MassUnit>},
      {"numberOfConductingLayers", 161, find<Count>},
  };
  zyndata::appendFindProperties(list, rows);
  // Materials are attachments and need the resolver, which a constant table cannot hold, so they
  // are added one by one.
  list.push_back(std::make_unique<AttachmentProperty>(163, "dielectricMaterial", AttributeType::material, resolver));
  list.push_back(std::make_unique<AttachmentProperty>(164, "conductorMaterial", AttributeType::material, resolver));
}

}  // namespace zyndata
