/*
 * Drives the sheet, visibility and search entries of an ambient's settings. The base lays out the
 * name first, and the rest is appended to the same group. The ids in the search rows must match
 * those of the members declared in the header.
 */
#include "datasets/AmbientDataSet.h"

#include "data/AttributeResolver.h"

namespace zyndata {

AmbientDataSet::AmbientDataSet(AttributeResolver* resolver) : Cloned("Ambient", resolver) {}
AmbientDataSet::~AmbientDataSet() = default;

void AmbientDataSet::markAllModified() {
  // While this flag is clear, take() returns false and leaves the field it was given unchanged.
  allModified_ = true;
  AttributeDataSet::markAllModified();
}

void AmbientDataSet::updateVisibility() {
  show(modelFacts(getAttributeResolver()).solvesTurbulence, turbulentKineticEnergy, turbulentDissipationRate);
  // Concentrations need both a product that offers them and at least one species code to choose
  // from. The splitter is one object, so both of its places in the sheet appear and vanish
  // together.
  show(productFacts(getAttributeResolver()).offersConcentrations && hasConcentrations(), concentrationName,
       ambientConcentration, splitter_);
}

void AmbientDataSet::fillPropertySheet(PropertySheet& sheet) {
  AttributeDataSet::fillPropertySheet(sheet);
  append(attributeData, gaugePressure, ambientTemperature, radiantTemperature, turbulentKineticEnergy,
         turbulentDissipationRate, heatTransferCoefficient, externalVelocity[0], externalVelocity[1],
         externalVelocity[2], splitter_, concentrationName, ambientConcentration, splitter_, radiantTransient,
         ambientTransient);
}

void AmbientDataSet::appendFindProperties(FindProperties& list, const AttributeResolver* resolver) {
  static constexpr FindRow rows[] = {{"gaugePressure", 2178, findIn<PressureUnit>},
                                     {"ambientTemperature", 2180, findIn<TemperatureUnit>},
                                     {"radiantTemperature", 2181, findIn<TemperatureUnit>},
                                     {"turbulentKinecticEnergy", 2183, findIn<SpecificEnergyUnit>},
                                     {"turbulentDissipationRate", 2185, findIn<SpecificPowerUnit>},
                                     {"heatTransferCoefficient", 2187, findIn<HeatXFerCoeffUnit>},
                                     {"findExternalVelocityX0", 2189, findIn<VelocityUnit>},
                                     {"findExternalVelocityY0", 2190, findIn<VelocityUnit>},
                                     {"findExternalVelocityZ0", 2191, findIn<VelocityUnit>}};
  // The qualified name reaches the free function, which the member of the same name would
  // otherwise hide.
  zyndata::appendFindProperties(list, rows);
  // No data set exists here, so the product alone decides, without the test for species.
  if (!productFacts(resolver).offersConcentrations) return;
  list.push_back(std::make_unique<ConcentrationProperty>(2195, "concentrationName", resolver));
  list.push_back(findIn<ConcentrationUnit>(2196, "ambientConcentration"));
}

}  // namespace zyndata
