// The settings of the two openings of a recirculation device: through an extract it draws air out of the room, through
// a supply it blows the air back. An opening has no grid of its own, and a device keeps one of each kind active.
#pragma once

#include <string_view>

#include "data/FindProperties.h"
#include "datasets/LocationDataSet.h"
#include "datasets/OpeningEnums.h"

namespace zyndata {

class OpeningDataSet : public LocationDataSet {
 public:
  LengthUnit openingUnit{*this, 149, "lengthUnit"};
  Number sizeX0{*this, 147, "sizeX0", openingUnit, ofWhole(above(0))};
  Number sizeY0{*this, 148, "sizeY0", openingUnit, ofWhole(above(0))};
  Number depth{*this, 163, "depth", openingUnit, ofWhole()};  // on no sheet: an opening is flat until it is stretched

  std::unique_ptr<DataSet> clone() const override = 0;
  void fillPropertySheet(PropertySheet& sheet) override;
  static void appendFindProperties(FindProperties& list);

 protected:
  // Both texts are literals; the reason is that of the last active opening of its kind.
  OpeningDataSet(AttributeResolver* resolver, std::string_view tab, const Reason& lastActiveReason);

  LogicalGroup constructionData;
};

class ExtractDataSet : public Cloned<ExtractDataSet, OpeningDataSet> {
 public:
  explicit ExtractDataSet(AttributeResolver* resolver)
      : Cloned(resolver, "Extract", Reason{"mustHaveAtLeastOneActiveExtract", "one extract has to stay active"}) {}
};

class SupplyDataSet : public Cloned<SupplyDataSet, OpeningDataSet> {
 public:
  explicit SupplyDataSet(AttributeResolver* resolver);

  Number freeAreaRatio{*this, 150, "freeAreaRatio", atLeast(0), atMost(1)};
  SupplyFlowDirectionEnum supplyDirection{*this, 151};
  DoubleTriplet direction{*this, 152, {"directionXoN", "yoN", "zoN"}};  // of an angled flow; z leaves the opening
  ShearDirectionEnum shearDirection{*this, 156};
  MaxVelocityLocationEnum maxVelocityLocation{*this, 157};
  ShearModelTypeEnum shearModel{*this, 158};
  SpecificEnergyUnit specificEnergyUnit{*this, 160};
  Number turbulentKineticEnergy{*this, 159, "turbulentKinecticEnergy", specificEnergyUnit};
  SpecificPowerUnit specificPowerUnit{*this, 162};
  Number turbulentDissipationRate{*this, 161, "turbulentDissipationRate", specificPowerUnit};

  void updateVisibility() override;
  void fillPropertySheet(PropertySheet& sheet) override;
};

}  // namespace zyndata
