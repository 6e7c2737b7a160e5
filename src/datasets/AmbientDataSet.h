// The settings of an ambient: what stands outside an open boundary. Of its species it shows the concentration of one,
// the one that is chosen, and carries those of all beside it.
#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "data/AttachmentProperty.h"
#include "data/AttributeType.h"
#include "data/FindProperties.h"
#include "data/NumericValue.h"
#include "data/SplitterProperty.h"
#include "data/Units.h"
#include "datasets/AttributeDataSet.h"
#include "datasets/ConcentrationProperty.h"

namespace zyndata {

class AmbientDataSet : public Cloned<AmbientDataSet, AttributeDataSet> {
 public:
  explicit AmbientDataSet(AttributeResolver* resolver);
  ~AmbientDataSet() override;

  PressureUnit pressureUnit{*this, 2179};
  Number gaugePressure{*this, 2178, "gaugePressure", pressureUnit};
  TemperatureUnit temperatureUnit{*this, 2182};
  Number ambientTemperature{*this, 2180, "ambientTemperature", temperatureUnit, atLeast(-273.15)};
  Number radiantTemperature{*this, 2181, "radiantTemperature", temperatureUnit, atLeast(-273.15)};
  SpecificEnergyUnit specificEnergyUnit{*this, 2184};
  Number turbulentKineticEnergy{*this, 2183, "turbulentKinecticEnergy", specificEnergyUnit};
  SpecificPowerUnit specificPowerUnit{*this, 2186};
  Number turbulentDissipationRate{*this, 2185, "turbulentDissipationRate", specificPowerUnit};
  HeatXFerCoeffUnit htcUnit{*this, 2188};
  Number heatTransferCoefficient{*this, 2187, "heatTransferCoefficient", htcUnit};
  VelocityUnit velocityUnit{*this, 2192};
  Number externalVelocity[3] = {{*this, 2189, "externalVelocityX0", velocityUnit},
                                {*this, 2190, "externalVelocityY0", velocityUnit},
                                {*this, 2191, "externalVelocityZ0", velocityUnit}};
  AttachmentProperty radiantTransient{*this, 2193, "radiantTransient", AttributeType::transient};
  AttachmentProperty ambientTransient{*this, 2194, "ambientTransient", AttributeType::transient};
  ConcentrationProperty concentrationName{*this, 2195, "concentrationName"};
  ConcentrationUnit concentrationUnit{*this, 2197};
  Number ambientConcentration{*this, 2196, "ambientConcentration", concentrationUnit, atLeast(0), atMost(1)};

  // The concentrations of all species, by the codes of `concentrationName`. The ambient takes them from a data set that
  // was changed as a whole, else that of the chosen species alone. Undo data always has them all. As the last of the
  // rows for concentrations in the ambient's list of fields: x(*set, concentrations_);
  void setConcentrationValues(std::vector<float> values) { concentrations_ = std::move(values); }
  const std::vector<float>& getConcentrationValues() const { return concentrations_; }
  bool isAllModified() const { return allModified_; }
  void markAllConcentrationsModified() { allModified_ = true; }
  void markAllModified() override;

  bool hasConcentrations() const { return concentrationName.getCodeCount() > 0; }
  void updateVisibility() override;
  void fillPropertySheet(PropertySheet& sheet) override;
  static void appendFindProperties(FindProperties& list, const AttributeResolver* resolver);

 private:
  SplitterProperty splitter_;
  std::vector<float> concentrations_;
  bool allModified_ = false;
};

template <class Values>
void load(AmbientDataSet& set, const Values& field) {
  set.setConcentrationValues({field.begin(), field.end()});
}
template <class Values>
void keep(AmbientDataSet& set, const Values& field) {
  load(set, field);
  set.markAllConcentrationsModified();
}
template <class Values>
bool take(const AmbientDataSet& set, Values& field) {
  const std::vector<float>& values = set.getConcentrationValues();
  if (!set.isAllModified() || values.size() != field.size()) return false;
  std::copy(values.begin(), values.end(), field.begin());
  return true;
}

}  // namespace zyndata
