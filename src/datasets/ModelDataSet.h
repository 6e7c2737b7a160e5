// What a project solves: flow, heat or both, in two or three dimensions, with radiation, sun and species, and which
// results it stores beside the usual ones.
#pragma once

#include "data/AttachmentProperty.h"
#include "data/AttributeType.h"
#include "data/ClickToEditProperty.h"
#include "data/NumericValue.h"
#include "data/SplitterProperty.h"
#include "datasets/ModelSetupEnums.h"
#include "datasets/SettingsPage.h"

namespace zyndata {

class ModelDataSet : public ModelSetupBase<ModelDataSet> {
 public:
  explicit ModelDataSet(const Host& host);
  ~ModelDataSet() override;

  ModelSolutionTypeEnum typeOfSolution{*this, 8576};
  ModelDimensionalityTypeEnum typeOfDimensionality{*this, 8577};
  ModelRadiationTypeEnum typeOfRadiation{*this, 8578};
  JouleHeatingEnum jouleHeating{*this, 8579};
  ClickToEditProperty transientSolution{*this, 8580, "transientSolution"};
  ClickToEditProperty solarRadiation{*this, 8581, "solarRadiation"};
  ClickToEditProperty concentrations{*this, 8582, "concentrations"};
  Switch storeMassFluxes{*this, 8583, "storeMassFluxes"};
  Switch storeHeatFluxes{*this, 8584, "storeHeatFluxes"};
  Switch storeSurfaceTemperatures{*this, 8585, "storeSurfaceTemperatures"};
  Switch storePowerDensity{*this, 8586, "storePowerDensity"};
  Switch storeMeanRadiantTemperature{*this, 8587, "storeMeanRadiantTemperature"};
  Switch storeLMA{*this, 8588, "storeLMA"};
  Number recirculationRatio{*this, 8589, "recirculationRatio", atLeast(0), below(1)};
  Switch storeGradT{*this, 8590, "storeGradT"};
  Switch storeBnAndSc{*this, 8591, "storeBnAndSc"};  // from the two before, which have to be stored
  AttachmentProperty fluidAttribute{*this, 8592, "fluidAttribute", AttributeType::fluid};
  Switch calculate{*this, 8593, "calculate"}, subGroups{*this, 8594, "subGroups"};  // the capture index
  Switch storeVisibilityDistance{*this, 8595, "storeVisibilityDistance"};
  ClickToEditProperty visibilityDistanceParameters{*this, 8596, "visibilityDistanceParameters"};

  // Shows what fits product and kind of solution. Called when everything is loaded.
  void updateVisibility() override;

  void fillPropertySheet(PropertySheet&) override;
  void fillStoredVariablesGroup();  // behind it

 private:
  SplitterProperty splitter_, storedVariables_{"storedVariables"}, captureIndex_{"captureIndex"};
};

}  // namespace zyndata
