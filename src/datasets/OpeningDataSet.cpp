/*
 * Sets up what extracts and supplies share, then adds the flow settings of a supply. A sheet is
 * filled from the general to the special: the opening lays out its size, the base data set
 * follows, and the supply appends to the same construction group. Which flow settings show depends
 * on the chosen direction and on the resolver's model.
 */
#include "datasets/OpeningDataSet.h"

#include "data/AttributeResolver.h"

namespace zyndata {

OpeningDataSet::OpeningDataSet(AttributeResolver* resolver, std::string_view tab, const Reason& lastActiveReason)
    : LocationDataSet(resolver), constructionData("constructionData", tab) {
  // An opening has no grid of its own, so the setting inherited for it does not apply.
  localizeGrid.setValid(false);
  deActivate.readOnlyReason = lastActiveReason;
}

void OpeningDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData, sizeX0, sizeY0);
  LocationDataSet::fillPropertySheet(sheet);
}

void OpeningDataSet::appendFindProperties(FindProperties& list) {
  static constexpr FindRow rows[] = {{"verboseSizeX0", 147, findIn<LengthUnit>},
                                     {"verboseSizeY0", 148, findIn<LengthUnit>}};
  zyndata::appendFindProperties(list, rows);
}

SupplyDataSet::SupplyDataSet(AttributeResolver* resolver)
    : Cloned(resolver, "Supply", Reason{"mustHaveAtLeastOneActiveSupply", "one supply has to stay active"}) {
  // Strictly above 0, because z leaves the opening: a direction with z = 0 would run along its
  // plane.
  direction[2].limits.setMinimum(0, LimitKind::strict);
}

void SupplyDataSet::updateVisibility() {
  // The two tests exclude each other, so a normal flow shows neither the direction nor the shear
  // settings.
  show(supplyDirection.isAngled(), direction);
  show(supplyDirection.isSheared(), shearDirection, maxVelocityLocation, shearModel);
  // Depends on the model, not on a setting of the supply, so a change there takes effect when this
  // runs again.
  show(modelFacts(getAttributeResolver()).solvesTurbulence, turbulentKineticEnergy, turbulentDissipationRate);
}

void SupplyDataSet::fillPropertySheet(PropertySheet& sheet) {
  OpeningDataSet::fillPropertySheet(sheet);
  append(constructionData, freeAreaRatio, supplyDirection, direction, shearDirection, maxVelocityLocation, shearModel,
         turbulentKineticEnergy, turbulentDissipationRate);
}

}  // namespace zyndata
