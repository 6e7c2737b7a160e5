/*
 * Shows the turbulence inputs that fit the chosen flow, model and product. Laminar flow hides them
 * all but the type itself.
 */
#include "datasets/TurbulenceDataSet.h"

#include "data/AttributeResolver.h"

namespace zyndata {

TurbulenceDataSet::TurbulenceDataSet(const Host& host) : SettingsPage(host) {}

void TurbulenceDataSet::updateVisibility() {
  // Model 0 needs scales: velocity and length in electronics, the multiplier elsewhere. Model 2
  // shows the stratification switch instead.
  const bool turbulent = !turbulenceType.isLaminar(), scaled = turbulent && turbulenceModel.value == 0;
  const bool electronics = productFacts(getAttributeResolver()).electronicsMarket;
  show(turbulent, turbulenceModel);
  show(scaled && electronics, velocity, length);
  show(scaled && !electronics, multiplier);
  show(turbulent && turbulenceModel.value == 2, keModelStratification);
}

void TurbulenceDataSet::fillPropertySheet(PropertySheet&) {
  layOutPage(turbulenceType, turbulenceModel, velocity, length, multiplier, keModelStratification, splitter_);
}

}  // namespace zyndata
