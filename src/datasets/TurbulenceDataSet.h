// Whether the flow is turbulent, and the inputs of the turbulence model.
#pragma once

#include "data/NumericValue.h"
#include "data/SplitterProperty.h"
#include "data/Units.h"
#include "datasets/ModelSetupEnums.h"
#include "datasets/SettingsPage.h"

namespace zyndata {

class TurbulenceDataSet : public ModelSetupBase<TurbulenceDataSet> {
 public:
  explicit TurbulenceDataSet(const Host& host);

  TurbulenceTypeEnum turbulenceType{*this, 8832};
  TurbulenceModelEnum turbulenceModel{*this, 8833};
  VelocityUnit velocityUnit{*this, 8835};
  LengthUnit lengthUnit{*this, 8837};
  Number velocity{*this, 8834, "velocity", velocityUnit, atLeast(0)};  // the scales of the first model
  Number length{*this, 8836, "length", lengthUnit, atLeast(0)};
  Number multiplier{*this, 8838, "multiplier", atLeast(0)};  // in their place, outside electronics
  Switch keModelStratification{*this, 8839, "keModelStratification"};

  void updateVisibility() override;
  void fillPropertySheet(PropertySheet&) override;

 private:
  SplitterProperty splitter_;
};

}  // namespace zyndata
