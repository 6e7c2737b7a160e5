/*
 * Holds the settings of the model as a whole and its numbered species, and moves them to and from
 * several pages. Filling and applying share `exchange`, which picks its fields by the type of the
 * data set. After an apply, values that depend on the new ones are renewed and the page's listener
 * is told. The species go another way: they are exchanged row by row with a table, and changed
 * ones are reported as records.
 */
#include "settings/PRJModelData.h"

#include <algorithm>
#include <atomic>

#include "data/References.h"
#include "datasets/ConcentrationsDataSet.h"
#include "datasets/ModelDataSet.h"
#include "datasets/ModelSetupChangeRecord.h"
#include "datasets/SolarDataSet.h"
#include "datasets/TransientListener.h"
#include "datasets/TransientSolutionDataSet.h"
#include "datasets/VisibilityDataSet.h"
#include "model/IProperty.h"
#include "records/DefaultSettings.h"
#include "settings/ModelSetupListener.h"
#include "settings/SettingsDump.h"
#include "settings/SolarLoad.h"

namespace {

constexpr uint32_t speciesCount = 15;

zyndata::ConcentrationEntry entryOf(const PRJConcentration& species) {
  // The table knows only active or not, so any solve word other than 1 shows as inactive. A
  // species without a fluid gives a null property.
  PRJEntity* const fluid = species.getFluid();
  return {species.getNumber(), species.getName(), species.getSolve() == 1, fluid ? fluid->asProperty() : nullptr};
}

}  // namespace

PRJModelData::PRJModelData(const ModelDataRecord& record, std::span<PRJEntity* const> fluids) : PRJModelData(record) {
  // Fluids go to the species in order, and what is left over on either side is ignored. Of 20
  // fluids for 15 species the last 5 are unused; with 4 fluids, species 5 and up stay as the other
  // constructor left them.
  const std::size_t given = std::min(fluids.size(), concentrations_.size());
  for (std::size_t i = 0; i < given; ++i) concentrations_[i].setFluid(fluids[i]);
}

void PRJModelData::setInitialUnits(const UnitSettings* units) {
  static std::atomic<bool> isFirst = true;
  // The flag is shared by all objects of the class, so only the first call in the process sets
  // units. Reading and clearing it is one step, so of two threads calling at once just one gets
  // true.
  if (isFirst.exchange(false)) setVisibilityUnits(data, units);
}

const PRJConcentration* PRJModelData::findConcentration(uint32_t number) const {
  // A species stands at its number minus one: number 1 at index 0. Zero has to be refused before
  // the subtraction, where an unsigned number would wrap round to a huge index.
  return number >= 1 && number <= concentrations_.size() ? &concentrations_[number - 1] : nullptr;
}

void PRJModelData::setConcentration(const ConcentrationRecord& record, PRJEntity* fluid) {
  // Of the record only the number, solve and reverse are used; the fluid comes as an argument of
  // its own.
  setConcentration(record.number, record.solve, fluid, record.reverse);
}

void PRJModelData::setConcentration(uint32_t number, uint32_t solve, PRJEntity* fluid, uint32_t reverse) {
  // A number without a species is ignored, and the caller is not told.
  if (PRJConcentration* const species = findConcentration(number)) {
    *species = PRJConcentration(number, solve, fluid, reverse);
  }
}

ConcentrationRecord PRJModelData::getConcentrationRecord(uint32_t number) const {
  const PRJConcentration* const species = findConcentration(number);
  // An unknown number gives the record of a new species with that number, so the result does not
  // show whether the species exists.
  return species ? species->getRecord() : PRJConcentration(number).getRecord();
}

void PRJModelData::getConcentrationRecords(std::vector<ConcentrationRecord>& records) const {
  records.clear();
  for (const PRJConcentration& species : concentrations_) records.push_back(species.getRecord());
}

PRJEntity* PRJModelData::getConcentrationFluid(uint32_t number) const {
  const PRJConcentration* const species = findConcentration(number);
  return species ? species->getFluid() : nullptr;
}

void PRJModelData::clearConcentrationFluid(uint32_t number) {
  if (PRJConcentration* const species = findConcentration(number)) species->setFluid(nullptr);
}

void PRJModelData::ensureConcentrations() {
  // Only appends, so species that are already there keep their settings. With 3 present the next
  // gets number 4, which keeps numbers and positions in step for findConcentration.
  while (concentrations_.size() < speciesCount) {
    concentrations_.emplace_back(static_cast<uint32_t>(concentrations_.size() + 1));
  }
}

void PRJModelData::accept(ZYNVisitor& visitor) {
  // The visitor gets the settings first, then the species in order, and last the call that closes
  // the group.
  SettingsEntity::accept(visitor);
  for (PRJConcentration& species : concentrations_) species.accept(visitor);
  visitor.leavePRJModelData(*this);
}

void PRJModelData::fillDataSet(zyndata::DataSet& set) {
  if (auto* const page = fillPage<zyndata::ModelDataSet>(set)) page->updateVisibility();
}

void PRJModelData::fillSolarDataSet(zyndata::DataSet& set) {
  auto* const page = fillPage<zyndata::SolarDataSet>(set);
  if (!page) return;
  SolarLoad load;
  // Works on the values just filled in, so it has to follow fillPage. The load is local and
  // dropped on return.
  page->calculate(load);
  page->updateVisibility();
}

void PRJModelData::fillVisibilityDataSet(zyndata::DataSet& set) {
  auto* const page = fillPage<zyndata::VisibilityDataSet>(set);
  if (!page) return;
  // Another species never takes the place of one that is no longer solved.
  unsigned offered;
  // The page may answer with another species than the one asked for, so success alone is not
  // enough. If 3 is kept and 1 comes back, the choice on the page is reset, while the kept number
  // stays 3.
  const bool isOffered = page->selectedConcentration.getDynamicValue(data.visibilityConcentration, offered) &&
                         offered == data.visibilityConcentration;
  if (!isOffered) page->selectedConcentration.resetState();
  page->updateVisibility();
}

void PRJModelData::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                zyndata::ModelSetupChangeRecord& changes) {
  const auto* const page = applyPage<zyndata::ModelDataSet>(next, previous, changes);
  if (page) tell(page->getListener(), &ModelSetupListener::modelDataChanged);
}

void PRJModelData::applySolarDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                     zyndata::ModelSetupChangeRecord& changes) {
  auto* const page = pageOf<zyndata::SolarDataSet>(next, previous);
  if (!page) return;
  // The listener hears only of real changes, but the visibility is renewed after each apply on
  // this page.
  if (zyndata::apply(*this, next, previous, changes)) {
    tell(page->getListener(), &ModelSetupListener::modelDataChanged);
  }
  page->updateVisibility();
}

void PRJModelData::applyVisibilityDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                          zyndata::ModelSetupChangeRecord& changes) {
  const auto* const page = pageOf<zyndata::VisibilityDataSet>(next, previous);
  if (!page) return;
  const bool changed = zyndata::apply(*this, next, previous, changes);
  // The types and own values may just have changed, and the constants in use follow from them.
  // They have to be right before the listener is told, as it may read them.
  updateVisibilityConstants();
  if (changed) tell(page->getListener(), &ModelSetupListener::modelDataChanged);
}

void PRJModelData::applyTransientDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                         zyndata::ModelSetupChangeRecord& changes) {
  const auto* const page = applyPage<zyndata::TransientOverallDataSet>(next, previous, changes);
  // The listener belongs to the solution data set, which is reached through the overall page.
  // Where either is absent, nobody is told.
  const auto* const solution = page ? page->getTransientSolutionDataSet() : nullptr;
  if (solution) tell(solution->getTransientListener(), &zyndata::TransientListener::modelDataChanged);
}

// Works out the two constants in use from the chosen types and the user's own values. The own
// values are kept apart, so they survive while a predefined constant is chosen.
void PRJModelData::updateVisibilityConstants() {
  const auto update = [](int32_t type, const auto& predefined, float own, float& inUse) {
    // Types 0 and 1 are positions in the predefined table and 2 means the user's own value: type 2
    // with an own value of 0.5 puts 0.5 in use. Any other type leaves the constant as it was and
    // must not reach the table.
    if (type < 0 || type > 2) return;
    inUse = type == 2 ? own : static_cast<float>(predefined[type]);
  };
  update(data.proportionalityType, zyndata::ProportionalityConstantTypeEnum::predefined, data.ownProportionality,
         data.proportionalityInUse);
  update(data.extinctionType, zyndata::SpecificExtinctionCoefficientTypeEnum::predefined, data.ownExtinction,
         data.extinctionInUse);
}

// Each call pairs a setting of the page with its field, and the names behind them say which kinds
// of change a new value counts as. A field added here takes part in filling and applying at once.
void PRJModelData::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  using enum zyndata::SetupChange;
  using zyndata::Access;
  const auto on = [](int32_t& word) { return SwitchWord::field(word); };

  if (auto* const set = dynamic_cast<zyndata::ModelDataSet*>(&all)) {
    // Bn and Sc are worked out from these.
    const auto needed = [this](int32_t& word) {
      return Access{[&word] { return word == 1; },
                    [this, &word](bool isOn) {
                      word = isOn;
                      // With all three switched on, switching off the gradient also clears this
                      // one, while the heat fluxes stay on. Switching the gradient on again does
                      // not bring it back.
                      if (!isOn) data.storeBnAndSc = 0;
                    }};
    };
    const bool isUndo = all.holdsPrevious;
    x(set->typeOfSolution, data.solutionType, solutionType);
    x(set->typeOfDimensionality, data.dimensionality, dimensionality);
    x(set->typeOfRadiation, data.radiation, radiation);
    x(set->jouleHeating, data.jouleHeating, jouleHeating, flag11);
    x(set->transientSolution, on(data.transient), transient);
    x(set->solarRadiation, on(data.solarRadiation), solar);
    x(set->storeMassFluxes, on(data.storeMassFluxes), storedVariables);
    x(set->storeHeatFluxes, needed(data.storeHeatFluxes), storedVariables);
    x(set->storeSurfaceTemperatures, on(data.storeSurfaceTemperatures), storedVariables);
    x(set->storePowerDensity, on(data.storePowerDensity), storedVariables);
    x(set->storeMeanRadiantTemperature, on(data.storeMeanRadiantTemperature), storedVariables);
    x(set->storeLMA, on(data.storeLMA), storedVariables);
    x(set->recirculationRatio, data.recirculationRatio);
    x(set->storeGradT, needed(data.storeGradT), storedVariables);
    // Has to stand after the heat fluxes and the gradient, because it checks their new values: all
    // three can then be switched on in one go. With either of them off, switching this on is
    // refused and the word stays. Undo skips the check, so that an earlier state can be restored
    // even if it breaks the rule.
    x(set->storeBnAndSc,
      Access{[this] { return data.storeBnAndSc == 1; },
             [this, isUndo](bool isOn) {
               if (isOn && !isUndo && (data.storeHeatFluxes != 1 || data.storeGradT != 1)) return false;
               data.storeBnAndSc = isOn;
               return true;
             }},
      storedVariables);
    x(set->calculate, on(data.calculate), captureIndex);
    x(set->subGroups, on(data.subGroups), captureIndex);
    x(set->storeVisibilityDistance, on(data.storeVisibilityDistance), storedVariables, visibilityDistance);
  }
  // This is the same word that the model page edits, so either page shows what was set on the
  // other. The solar switch below is shared in the same way.
  if (auto* const set = dynamic_cast<zyndata::TransientOverallDataSet*>(&all)) {
    x(set->transientSolution, on(data.transient), transient);
  }
  if (auto* const set = dynamic_cast<zyndata::SolarDataSet*>(&all)) {
    x(set->solarRadiation, on(data.solarRadiation), solar);
    x(set->angleMeasuredFrom, data.northAxis, solar);
    x(set->angle, data.northAngle, solar);
    x(set->angleUnit, data.angleUnit, solar);
    x(set->latitude, data.latitude, solar);
    x(set->solarDay, data.solarDay, solar);
    x(set->solarTime, data.solarTime, solar);
    // Has a reader but no function to write, so the page shows the kept unit and nothing here
    // stores another one.
    x(set->timeUnit, Access{[this] { return data.timeUnit; }});
    x(set->solarCalculationType, data.byCloudiness, solar);
    x(set->solarIntensity, data.solarIntensity, solar);
    x(set->powerAreaUnit, data.powerAreaUnit, solar);
    x(set->cloudiness, data.cloudiness, solar);
  }
  if (auto* const set = dynamic_cast<zyndata::VisibilityDataSet*>(&all)) {
    x(set->selectedConcentration, data.visibilityConcentration, visibilityDistance);
    x(set->proportionalityConstantType, data.proportionalityType, visibilityDistance);
    x(set->proportionalityConstantValue, data.ownProportionality, visibilityDistance);
    // For display only: this constant is derived by updateVisibilityConstants, and what the user
    // enters goes to the own value above. The extinction coefficient below is handled alike.
    x(set->predefinedProportionalityConstantValue, Access{[this] { return data.proportionalityInUse; }});
    x(set->specificExtinctionCoefficientType, data.extinctionType, visibilityDistance);
    x(set->specificExtinctionCoefficientValue, data.ownExtinction, visibilityDistance);
    x(set->predefinedSpecificExtinctionCoefficientValue, Access{[this] { return data.extinctionInUse; }});
    x(set->extinctionUnit, data.extinctionUnit, visibilityDistance);
    x(set->maximumVisibilityDistance, data.maximumVisibilityDistance, visibilityDistance);
    x(set->lengthUnit, data.lengthUnit, visibilityDistance);
  }
}

void PRJModelData::fillConcentrationsDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<zyndata::ConcentrationsDataSet*>(&all);
  if (!set) return;
  for (const PRJConcentration& species : concentrations_)
    set->getConcentrationsTableProperty().fillRow(entryOf(species));
  // The table counts as loaded once all rows are in, and the states of the rows are worked out
  // after that.
  set->getConcentrationsTableProperty().setLoaded();
  set->updateRowStates();
}

void PRJModelData::applyConcentrationsDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                              std::vector<ConcentrationRecord>& changed) {
  auto* const set = pageOf<zyndata::ConcentrationsDataSet>(next, previous);
  if (!set) return;
  auto& old = dynamic_cast<zyndata::ConcentrationsDataSet&>(previous).getConcentrationsTableProperty();
  for (PRJConcentration& species : concentrations_) {
    // The entry starts as the species is now, and applyRow puts the new values of the row into it.
    zyndata::ConcentrationEntry entry = entryOf(species);
    // Rows without a change are passed over, so neither the species nor the list of changes is
    // touched for them.
    if (!set->getConcentrationsTableProperty().applyRow(entry, old)) continue;
    species.setSolve(entry.active);
    species.setFluid(entry.fluid ? &entry.fluid->entity() : nullptr);
    // Taken after both setters, so the record carries the new state. Records are added to the
    // list, which is not cleared first.
    changed.push_back(species.getRecord());
  }
}

std::ostream& PRJModelData::print(std::ostream& stream) const {
  std::vector<DumpLine> lines{{" ModelData "},
                              {"   Solution type ", data.solutionType},
                              {"   Dimensionality ", data.dimensionality},
                              {"   Radiation On/Off ", data.radiation},
                              {"   Steady/transient ", data.transient},
                              {"   Store Mass Flux? ", data.storeMassFluxes},
                              {"   Store Heat Flux? ", data.storeHeatFluxes},
                              {"   Store GradT? ", data.storeGradT},
                              {"   Store Bn? ", data.storeBnAndSc},
                              {"   Store Power Density? ", data.storePowerDensity},
                              {"   Store Visibility Distance? ", data.storeVisibilityDistance},
                              {"   Maximum Visibility Distance ", data.maximumVisibilityDistance},
                              {"   Specific Extinction Coefficient ", data.extinctionInUse},
                              {"   Visibility species Conc  ", data.visibilityConcentration}};
  for (std::size_t i = 0; i < concentrations_.size(); ++i) {
    // The labels count from 0 while the species count from 1, so species 1 appears as "Solve
    // Conc0".
    const std::string position = std::to_string(i);
    lines.push_back({"   Solve Conc" + position, concentrations_[i].getSolve()});
    lines.push_back({"   Conc Fluid ", concentrations_[i].getFluidName()});
    lines.push_back({"   Reverse Conc" + position, concentrations_[i].getReverse()});
  }
  // The species come in the middle of the dump and their number is known only at run time, so the
  // remaining lines are added after the loop to keep the order.
  lines.insert(lines.end(), {{"   Store MRT? ", data.storeMeanRadiantTemperature},
                             {"   North Axis ", data.northAxis},
                             {"   North Angle ", data.northAngle},
                             {"   Latitude ", data.latitude},
                             {"   DayOfYear ", data.solarDay},
                             {"   SolarTime ", data.solarTime},
                             {"   SolarIntensity ", data.solarIntensity},
                             {"   solveSolar ", data.solarRadiation},
                             {"   FaceTemperature ", data.storeSurfaceTemperatures}});
  return dumpSettings(stream, lines);
}
