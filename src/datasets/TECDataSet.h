// The settings of a thermo-electric cooler: the current that runs it, its ceramic plates, and its maximum ratings at
// two temperatures of the hot side.
#pragma once

#include "data/AttachmentProperty.h"
#include "data/AttributeType.h"
#include "datasets/GenObjSizeDataSet.h"
#include "datasets/TECMaximumRatingProperties.h"

namespace zyndata {

class TECDataSet : public Cloned<TECDataSet, GenObjSizeDataSet> {
 public:
  explicit TECDataSet(AttributeResolver* resolver);
  ~TECDataSet() override;

  CurrentUnit currentUnit{*this, 152};
  PowerUnit powerUnit{*this, 153};
  TemperatureUnit temperatureUnit{*this, 154};
  TemperatureDifferenceUnit temperatureDifferenceUnit{*this, 155};
  VoltageUnit voltageUnit{*this, 156};
  Number operationalCurrent{*this, 157, "operationalCurrent", currentUnit, above(0)};
  Number ceramicThickness{*this, 158, "ceramicThickness", sizeLengthUnit, above(0)};
  AttachmentProperty ceramicMaterial{*this, 159, "ceramicMaterial", AttributeType::material};
  TECMaximumRatingProperties hotSide1, hotSide2;

  void updateVisibility() override;  // the plates fit into the height, and the second hot side is the warmer one
  void fillPropertySheet(PropertySheet& sheet) override;
  static void appendFindProperties(FindProperties& list, AttributeResolver* resolver);

 protected:
  void addSubGroups(PropertySheet& sheet) override;

 private:
  LogicalGroup hotSide1Group_{"hotSide1", "TEC"}, hotSide2Group_{"hotSide2", "TEC"};
};

}  // namespace zyndata
