// The settings of an enclosure: a box of up to six walls, which share thickness and modelling level.
#pragma once

#include "datasets/EditHints.h"
#include "datasets/GenObjSizeDataSet.h"
#include "datasets/PartEnums.h"

namespace zyndata {

class EnclosureDataSet : public Cloned<EnclosureDataSet, GenObjSizeDataSet>, public EditHints {
 public:
  explicit EnclosureDataSet(AttributeResolver* resolver);
  ~EnclosureDataSet() override;

  SizeTypeEnum sizeDefinition{*this, 152};
  Number wallThickness{*this, 153, "wallThickness", sizeLengthUnit, above(0)};
  EnclosureWallModelLevelEnum modelingLevel{*this, 154};

  // An external size has to hold the walls. The enclosure calls one of these when it has loaded the settings.
  void setExternalSizeLimits(double minSizeX, double minSizeY, double minSizeZ, double maxWallThickness);
  void clearExternalSizeLimits();

  bool wallsTakeRoom = true;  // as the enclosure has them; thin ones do not
  std::string_view hintFor(const Property& setting) const override;

  void fillPropertySheet(PropertySheet& sheet) override;
  static void appendFindProperties(FindProperties& list);
};

}  // namespace zyndata
