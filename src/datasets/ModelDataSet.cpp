/*
 * Decides which settings of the page apply, from the kind of solution, the product and the
 * switches already set, and lays the page out in two parts. Visibility is worked out from current
 * values, so updateVisibility has to run again after one of them changes.
 */
#include "datasets/ModelDataSet.h"

#include "data/AttributeResolver.h"

namespace zyndata {

ModelDataSet::ModelDataSet(const Host& host) : SettingsPage(host) {
  jouleHeating.isOfView = storeMeanRadiantTemperature.isOfView = storeVisibilityDistance.isOfView = true;  // they count
  concentrations.setEditorOption(false);
  visibilityDistanceParameters.setEditorOption(false);
  fluidAttribute.attachmentRequired = true;
  storeBnAndSc.readOnlyReason = {"bnAndSC", "first make storeGradT and storeHeatFluxes true"};
}
ModelDataSet::~ModelDataSet() = default;

void ModelDataSet::updateVisibility() {
  // An index past the rows is no known kind of solution, so the visibilities stay as they are.
  if (typeOfSolution.value >= std::size(ModelSolutionTypeEnum::rows)) return;
  const ProductFacts product = productFacts(getAttributeResolver());
  const bool electronics = product.electronicsMarket, species = product.offersConcentrations;
  // Flow with heat transfer gives true for both, flow alone only flows, and conduction alone only
  // heats.
  const bool flows = !typeOfSolution.isConductionOnly(), heats = !typeOfSolution.isFlowOnly();

  show(heats, typeOfRadiation, solarRadiation, storeHeatFluxes, storeSurfaceTemperatures, storePowerDensity,
       storeGradT);
  show(heats && electronics, jouleHeating, storeBnAndSc);
  show(heats && !electronics, storeMeanRadiantTemperature);
  show(flows, storeMassFluxes);
  show(flows && species, concentrations);
  show(!electronics, storeLMA);
  show(!electronics && storeLMA.value, recirculationRatio);
  show(calculate.value, subGroups);
  // Has to follow the show calls, whose result it overrides. With storeGradT true and
  // storeHeatFluxes false, storeBnAndSc stays in view but cannot be edited.
  if (heats && electronics && !(storeGradT.value && storeHeatFluxes.value)) {
    storeBnAndSc.visibility = Visibility::readOnly;
  }

  const bool seesSmoke = flows && species && !electronics;
  show(seesSmoke, storeVisibilityDistance);
  show(seesSmoke && storeVisibilityDistance.value, visibilityDistanceParameters);
  if (seesSmoke) {
    storeVisibilityDistance.readOnlyReason = {"visibilityDistance", "the project has no concentrations"};
    // Without concentrations the switch is read-only, with the reason given above. The parameters
    // still follow its value.
    if (modelFacts(getAttributeResolver()).concentrations.empty()) {
      storeVisibilityDistance.visibility = Visibility::readOnly;
    }
  }
}

void ModelDataSet::fillPropertySheet(PropertySheet&) {
  layOutPage(typeOfSolution, typeOfDimensionality, typeOfRadiation, jouleHeating, solarRadiation, concentrations,
             splitter_, transientSolution, splitter_, fluidAttribute, splitter_);
}

void ModelDataSet::fillStoredVariablesGroup() {
  layOutPage(captureIndex_, calculate, subGroups, storedVariables_, storeMassFluxes, storeSurfaceTemperatures,
             storePowerDensity, storeMeanRadiantTemperature, storeLMA, recirculationRatio, storeHeatFluxes, storeGradT,
             storeBnAndSc, storeVisibilityDistance, visibilityDistanceParameters);
}

}  // namespace zyndata
