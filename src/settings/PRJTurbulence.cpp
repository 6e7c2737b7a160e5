/*
 * Moves the turbulence record between the project and its page, and dumps it as text. Filling and
 * applying share the one list of fields in `exchange`, so a field left out there is neither shown
 * nor taken. A data set of another class is left as it is.
 */
#include "settings/PRJTurbulence.h"

#include "datasets/ModelSetupChangeRecord.h"
#include "datasets/TurbulenceDataSet.h"
#include "settings/ModelSetupListener.h"
#include "settings/SettingsDump.h"

void PRJTurbulence::fillDataSet(zyndata::DataSet& set) {
  // Runs after the fill, so that the page shows what fits the values just loaded.
  if (auto* const page = fillPage<zyndata::TurbulenceDataSet>(set)) page->updateVisibility();
}

void PRJTurbulence::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                 zyndata::ModelSetupChangeRecord& changes) {
  const auto* const page = applyPage<zyndata::TurbulenceDataSet>(next, previous, changes);
  // `applyPage` answers null when nothing was changed, so the listener hears of real changes only,
  // and gets the record with the new values.
  if (page) tell(page->getListener(), &ModelSetupListener::turbulenceChanged);
}

void PRJTurbulence::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  auto* const set = dynamic_cast<zyndata::TurbulenceDataSet*>(&all);
  if (!set) return;
  using enum zyndata::SetupChange;
  // Type, model and stratification are marked as turbulence changes; the scales, their units and
  // the multiplier carry no such mark.
  x(set->turbulenceType, data.type, turbulence);
  x(set->turbulenceModel, data.model, turbulence);
  x(set->length, data.lengthScale);
  x(set->velocity, data.velocityScale);
  x(set->multiplier, data.multiplier);
  x(set->lengthUnit, data.lengthUnit);
  x(set->velocityUnit, data.velocityUnit);
  x(set->keModelStratification, data.stratification, turbulence);
}

std::ostream& PRJTurbulence::print(std::ostream& stream) const {
  return dumpSettings(stream, {{" Turbulence "},
                               {"   Turbulence type       ", data.type},
                               {"   Velocity scale        ", data.velocityScale},
                               {"   Velocity scale Unit   ", data.velocityUnit},
                               {"   Length scale          ", data.lengthScale},
                               {"   Length scale Unit     ", data.lengthUnit},
                               {"   Algebraic model       ", data.model},
                               {"   Stratification On/Off ", data.stratification},
                               {"   Multiplier            ", data.multiplier}});
}
