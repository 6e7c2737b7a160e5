// The settings of a solid material.
#pragma once

#include "data/AttachmentProperty.h"
#include "data/AttributeType.h"
#include "data/NumericValue.h"
#include "data/Units.h"
#include "datasets/AttributeDataSet.h"
#include "datasets/ElectricalResistivityProperties.h"
#include "datasets/PhaseChangeProperties.h"
#include "datasets/ThermalConductivityProperties.h"

namespace zyndata {

// By what a transparent solid is described.
struct TransparencyModelEnum : CodedEnum<TransparencyModelEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "transparencyModel";
  // The numbers are tested in updateVisibility, where 0 shows the refractive index and the
  // absorption coefficient and 1 the transmittance and the reflectance, so a renumbering has to
  // change both places.
  static constexpr EnumRow rows[] = {{"refractionAndAbsorption", 0}, {"transmittanceAndReflectance", 1}};
};

class MaterialDataSet : public Cloned<MaterialDataSet, AttributeDataSet> {
 public:
  explicit MaterialDataSet(AttributeResolver* resolver);
  ~MaterialDataSet() override;

  Switch transparent{*this, 2178, "transparent"};
  TransparencyModelEnum transparencyModel{*this, 2179};
  Number refractiveIndex{*this, 2180, "refractiveIndex", above(0)};
  // A fraction of one, not a percentage; the same bounds hold for the reflectance.
  Number transmittance{*this, 2181, "transmittance", atLeast(0), atMost(1)};
  Number reflectance{*this, 2182, "reflectance", atLeast(0), atMost(1)};
  InverseLengthUnit absorptionUnit{*this, 2183, "absorptionUnit"};
  Number absorptionCoefficient{*this, 2184, "absorptionCoefficient", absorptionUnit, atLeast(0)};
  AttachmentProperty surfaceFinish{*this, 2185, "surfaceFinish", AttributeType::surface};
  SpecificHeatUnit specificHeatUnit{*this, 2186};
  Number specificHeat{*this, 2187, "specificHeat", specificHeatUnit, atLeast(0)};
  DensityUnit densityUnit{*this, 2188};
  Number density{*this, 2189, "density", densityUnit, atLeast(0)};
  // This unit and the next are numbered above conductivity but declared ahead of it, because
  // conductivity is handed both as it is built.
  ConductivityUnit conductivityUnit{*this, 2219};
  TemperatureUnit curveTemperatureUnit{*this, 2220, "curveTemperatureUnit"};
  ThermalConductivityProperties conductivity{*this, 2190, conductivityUnit, curveTemperatureUnit};
  ElectricalResistivityProperties resistivity{*this};
  // Shares the unit of the specific heat above and the temperature unit of the conductivity, so a
  // change of either unit reaches both places.
  PhaseChangeProperties phaseChange{*this, specificHeatUnit, curveTemperatureUnit};

  void fillPropertySheet(PropertySheet& sheet) override;
  void updateVisibility() override;  // each choice shows its own values
};

}  // namespace zyndata
