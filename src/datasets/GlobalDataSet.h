// What surrounds the whole project: pressure, radiant and ambient temperatures with their course in time, and how much
// of each species the ambient carries. Shown is the share of one species, the one that is chosen.
#pragma once

#include <deque>

#include "data/AttachmentProperty.h"
#include "data/AttributeType.h"
#include "data/NumericValue.h"
#include "data/Units.h"
#include "datasets/ConcentrationProperty.h"
#include "datasets/SettingsPage.h"

namespace zyndata {

class GlobalDataSet : public ModelSetupBase<GlobalDataSet> {
 public:
  explicit GlobalDataSet(const Host& host);
  ~GlobalDataSet() override;

  PressureUnit pressureUnit{*this, 8965};
  Number pressure{*this, 8960, "pressure", pressureUnit};
  TemperatureUnit temperatureUnit{*this, 8966};
  Number defaultRadiantTemperature{*this, 8961, "defaultRadiantTemperature", temperatureUnit};
  AttachmentProperty radiantTransient{*this, 8962, "radiantTransient", AttributeType::transient};
  Number defaultAmbientTemperature{*this, 8963, "defaultAmbientTemperature", temperatureUnit};
  AttachmentProperty ambientTransient{*this, 8964, "ambientTransient", AttributeType::transient};
  ConcentrationProperty concentrationName{*this, 8967, "concentrationName"};
  ConcentrationUnit concentrationUnit{*this, 8983};
  std::deque<Number> ambientConcentrations;  // of all species, by the codes of `concentrationName`

  void fillPropertySheet(PropertySheet& sheet) override;
  bool hasConcentrations() const { return concentrationName.getCodeCount() > 0; }
  void updateConcentrationVisibility();  // after the page was filled
};

}  // namespace zyndata
