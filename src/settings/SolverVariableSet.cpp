/*
 * Derives the list of solver variables from the project's settings and fills in what the solver is
 * told of each. A setter replaces its part of the stored inputs and calls `rebuild`, which turns
 * the inputs into a mask of met needs and adds each table row whose needs are all in it. The
 * walking methods then follow the entries in table order. Since a rebuild starts from blank
 * entries, `fillEntry` and `addMonitor` have to come after the last change of settings, and
 * pointers to entries do not outlive it.
 */
#include "settings/SolverVariableSet.h"

#include <algorithm>
#include <utility>

#include "data/SolverVariables.h"
#include "settings/PRJVarControl.h"

namespace {

using namespace SolverVariable;

constexpr int32_t multigrid = 2, ownVariable = 2;  // a type of coupling, and one of block correction

bool isVelocity(uint32_t code) { return code >= xVelocity && code <= zVelocity; }

bool hasFlag(const VariableControlEntry& entry, unsigned bit) { return SolverVariables::hasFlag(entry.code, bit); }

// Turns the end of the list into code 0, so the walks below need no test of their own for it.
uint32_t codeOf(const std::vector<VariableControlEntry>& entries,
                std::vector<VariableControlEntry>::const_iterator entry) {
  return entry != entries.end() ? entry->code : 0;
}

// Shares lie between 0 and 1, and quantities that must stay positive start at 1e-10 instead of 0;
// the rest may go from -1e10 to 1e10. The test from `density` to `generation` relies on the
// numeric order of the codes.
void limitValues(VariableControlEntry& entry) {
  const uint32_t code = entry.code;
  const bool isShare = zyndata::isConcentration(code) || code == tracer;
  const bool isPositive =
      code == turbulentEnergy || code == turbulentDissipation || (code >= density && code <= generation);
  entry.minimum = isShare ? 0 : isPositive ? 1e-10f : -1e10f;
  entry.maximum = isShare ? 1 : 1e10f;
}

// Pressure follows its own type alone, while temperature is also left uncorrected under multigrid
// coupling. Other variables get 0 in both fields, which replaces the default code of 5.
void correctByBlocks(VariableControlEntry& entry, const OverallControlRecord& overall) {
  const bool isCorrected = entry.code == pressure
                               ? overall.pressureBlockCorrectionType == ownVariable
                               : entry.code == temperature && overall.temperatureBlockCorrectionType == ownVariable &&
                                     overall.couplingType != multigrid;
  entry.blockCorrection = isCorrected;
  entry.blockCorrectionCode = isCorrected ? 5 : 0;
}

// 1 gives 4, 2 gives 2, and any other word gives 1.
uint32_t controlSelectorOf(uint32_t word) { return word == 1 ? 4 : word == 2 ? 2 : 1; }

}  // namespace

// Clears the whole entry first, so a used one loses its monitors and limits and is back at the
// defaults.
VariableControlEntry& initVariableControl(VariableControlEntry& entry, uint32_t code) {
  entry = {};
  entry.code = code;
  entry.registryId = static_cast<uint32_t>(SolverVariables::getId(code));
  return entry;
}

void SolverVariableSet::update(const SolverInputs& inputs) {
  inputs_ = inputs;
  rebuild();
}

// Touches the domain's fluid alone: whether a region has its own fluid, or a material melts,
// changes through `update` only.
void SolverVariableSet::setFluid(unsigned densityType, unsigned viscosityType) {
  inputs_.densityType = densityType;
  inputs_.viscosityType = viscosityType;
  rebuild();
}

void SolverVariableSet::setTurbulence(const TurbulenceRecord& turbulence) {
  inputs_.turbulence = turbulence;
  rebuild();
}

// Takes both at once, so that the list is made anew a single time and never from a model with the
// species of another.
void SolverVariableSet::setModelData(const ModelDataRecord& model,
                                     const std::vector<ConcentrationRecord>& concentrations) {
  inputs_.model = model;
  inputs_.concentrations = concentrations;
  rebuild();
}

void SolverVariableSet::setOverallControl(const OverallControlRecord& overall) {
  inputs_.overall = overall;
  rebuild();
}

// --- Which variables there are

namespace {

// What a variable needs to be there, by bit.
enum Need : uint32_t {
  // One bit for each need, so a row joins its needs with `|` and one mask operation tests them
  // all.
  flow = 1 << 0,
  heat = 1 << 1,
  plane = 1 << 2,  // two dimensions at least
  space = 1 << 3,
  jouleHeating = 1 << 4,
  tracing = 1 << 5,
  powerDensities = 1 << 6,
  visibilities = 1 << 7,
  varyingDensity = 1 << 8,
  varyingViscosity = 1 << 9,
  twoEquations = 1 << 10,  // a turbulence with an energy and its dissipation
  oneViscosity = 1 << 11,  // or with a viscosity alone
  blockCorrection = 1 << 12,
  massFluxes = 1 << 13,
  heatFluxes = 1 << 14,
  radiantTemperature = 1 << 15,
  sun = 1 << 16,
  reversedSpecies = 1 << 17,  // two of them
  melting = 1 << 18,
  conductivities = 1 << 19,
  // Shifted by up to 4, it takes bits 20 to 24, so a further need has to start at bit 25.
  species1 = 1 << 20,  // is solved; the next four follow
};

// In the order in which the solver has them.
constexpr uint32_t allSpecies = 0;
// A row needs all its bits; alternatives take two rows, as with `turbulentViscosity`. Its two
// needs exclude each other through the turbulence model, so it is not added twice. `allSpecies`
// and `fieldError` have no needs and are handled apart in `rebuild`. The position of a row also
// matters to `getFirst` and to the walks.
constexpr struct {
  uint32_t code, needs;
} variables[] = {
    {pressure, flow | plane},
    {xVelocity, flow | plane},
    {yVelocity, flow | plane},
    {zVelocity, flow | space},
    {speed, flow},
    {temperature, heat},
    {allSpecies, 0},
    {potential, jouleHeating},
    {tracer, tracing},
    {powerDensity, heat | powerDensities},
    {visibilityDistance, visibilities},
    {density, flow | varyingDensity},
    {viscosity, flow | varyingViscosity},
    {turbulentEnergy, flow | twoEquations},
    {turbulentDissipation, flow | twoEquations},
    {generation, flow | twoEquations},
    {turbulentViscosity, flow | twoEquations},
    {turbulentViscosity, flow | oneViscosity},
    {block, blockCorrection},
    {xMassFlux, flow | plane | massFluxes},
    {yMassFlux, flow | plane | massFluxes},
    {zMassFlux, flow | space | massFluxes},
    {xHeatFlux, heat | plane | heatFluxes},
    {yHeatFlux, heat | plane | heatFluxes},
    {zHeatFlux, heat | space | heatFluxes},
    {meanRadiantTemperature, radiantTemperature},
    {fieldError, 0},  // of a variable that stands before it
    {comfortTemperature, flow | heat | radiantTemperature},
    {meanVote, flow | heat | radiantTemperature},
    {dissatisfied, flow | heat | radiantTemperature},
    {flowAngle, flow | space},
    {draftTemperature, flow | heat},
    {saturation, heat | species1},
    {totalPressure, flow},
    {meanAge, flow | massFluxes},
    {changeIndex, flow | massFluxes},
    {qualityIndex1, flow | massFluxes | species1},
    {qualityIndex1 + 1, flow | massFluxes | species1 << 1},
    {qualityIndex1 + 2, flow | massFluxes | species1 << 2},
    {qualityIndex1 + 3, flow | massFluxes | species1 << 3},
    {qualityIndex1 + 4, flow | massFluxes | species1 << 4},
    {solarVisibility, sun},
    {concentrationError, reversedSpecies},
    {meltFraction, melting},
    {xConductivity, conductivities},
    {yConductivity, conductivities},
    {zConductivity, conductivities},
    {fluidConductivity, conductivities},
};

std::vector<uint32_t> listSpecies(const std::vector<ConcentrationRecord>& species) {
  std::vector<uint32_t> codes;
  for (uint32_t i = 0; i < species.size(); ++i) {
    // The code follows from the position among all species, solved or not, so leaving one out does
    // not shift the codes of those after it.
    const uint32_t code = SolverVariables::getConcentrationCode(i);
    if (species[i].solve == 1 && code != 0) codes.push_back(code);
  }
  return codes;
}

uint32_t needsMetBy(const SolverInputs& inputs) {
  // The names bind by position and must cover every member: a new field in `SolverInputs` needs a
  // name here, in the same place.
  const auto& [model, species, turbulence, overall, densityType, viscosityType, hasFluidRegion, hasPhaseChange] =
      inputs;
  const bool isTurbulent = turbulence.type == 1 || turbulence.type == 2;
  const bool blocks =
      overall.pressureBlockCorrectionType == ownVariable || overall.temperatureBlockCorrectionType == ownVariable;
  const auto isReversed = [](const ConcentrationRecord& entry) { return entry.solve == 1 && entry.reverse == 1; };

  uint32_t met = 0;
  const auto meet = [&met](uint32_t need, bool isMet) { met |= isMet ? need : 0; };
  // Type 0 has flow and heat, type 1 flow alone, and type 2 heat alone.
  meet(flow, model.solutionType == 0 || model.solutionType == 1);
  meet(heat, model.solutionType == 0 || model.solutionType == 2);
  meet(conductivities, model.solutionType != 1);
  // Dimensionality 1 meets `plane` and `space` both, so a row for three dimensions need not ask
  // for `plane` as well.
  meet(plane, model.dimensionality == 0 || model.dimensionality == 1);
  meet(space, model.dimensionality == 1);
  meet(jouleHeating, model.jouleHeating != 0);
  meet(tracing, model.tracer != 0);
  meet(powerDensities, model.storePowerDensity != 0);
  meet(visibilities, model.storeVisibilityDistance != 0);
  meet(massFluxes, model.storeMassFluxes != 0);
  meet(heatFluxes, model.storeHeatFluxes != 0);
  meet(radiantTemperature, model.storeMeanRadiantTemperature != 0);
  meet(sun, model.solarRadiation != 0);
  // The model may have become steady through `setModelData` while `hasPhaseChange` kept its value,
  // so the time dependence is asked again.
  meet(melting, model.transient == 1 && hasPhaseChange);
  // A constant density of the domain's fluid is not enough to drop the variable: a solved species
  // or a region with its own fluid makes it vary too.
  meet(varyingDensity, densityType == 1 || !listSpecies(species).empty() || hasFluidRegion);
  meet(varyingViscosity, viscosityType == 1 || hasFluidRegion);
  meet(twoEquations, isTurbulent && turbulence.model == 3);
  meet(oneViscosity, isTurbulent && (turbulence.model == 1 || turbulence.model == 2));
  meet(blockCorrection, blocks && overall.couplingType != multigrid);
  // A single reversed species does not count; it takes two that are both solved and reversed.
  meet(reversedSpecies, std::ranges::count_if(species, isReversed) >= 2);
  // Stops at five, the number of bits kept for species and of quality index rows in the table.
  for (std::size_t i = 0; i < 5 && i < species.size(); ++i) meet(species1 << i, species[i].solve != 0);
  return met;
}

}  // namespace

// The two special rows are tested before the mask, because their empty needs would always pass it.
void SolverVariableSet::rebuild() {
  const uint32_t met = needsMetBy(inputs_);
  entries_.clear();
  const auto add = [this](uint32_t code) { initVariableControl(entries_.emplace_back(), code); };
  for (const auto& [code, needs] : variables) {
    if (code == allSpecies) {
      // Puts the solved species in the place of their one row, between temperature and potential.
      std::ranges::for_each(listSpecies(inputs_.concentrations), add);
    } else if (code == fieldError) {
      // `contains` looks at the entries made so far in this very loop, so the chosen variable must
      // stand earlier in the table.
      if (inputs_.overall.storeError == 1 && contains(inputs_.overall.errorVariable)) add(code);
    } else if ((needs & ~met) == 0) {
      // Nothing the row needs is missing. With flow in one dimension, pressure needs 1 | 4 = 5 and
      // 1 is met, which leaves 4, so it is not added.
      add(code);
    }
  }
}

std::size_t SolverVariableSet::countWithFlag(unsigned bit) const {
  return static_cast<std::size_t>(
      std::ranges::count_if(entries_, [bit](const VariableControlEntry& entry) { return hasFlag(entry, bit); }));
}

uint32_t SolverVariableSet::getFirst() const { return codeOf(entries_, entries_.begin()); }

uint32_t SolverVariableSet::getFirstWithFlag(unsigned bit) const {
  return codeOf(entries_, std::ranges::find_if(entries_, [bit](const auto& entry) { return hasFlag(entry, bit); }));
}

// An unknown code and the last variable both lead to the end, which the callers report as 0.
std::vector<VariableControlEntry>::const_iterator SolverVariableSet::findNext(uint32_t code) const {
  const auto entry = std::ranges::find(entries_, code, &VariableControlEntry::code);
  return entry != entries_.end() ? entry + 1 : entry;
}

uint32_t SolverVariableSet::getNext(uint32_t code) const { return codeOf(entries_, findNext(code)); }

uint32_t SolverVariableSet::getNextWithFlag(uint32_t code, unsigned bit) const {
  if (!SolverVariables::hasFlag(code, bit)) return 0;
  // The search starts behind the given variable, so a loop from `getFirstWithFlag` until 0 meets
  // each flagged one once.
  return codeOf(entries_, std::find_if(findNext(code), entries_.end(),
                                       [bit](const VariableControlEntry& entry) { return hasFlag(entry, bit); }));
}

bool SolverVariableSet::variableHasFlag(uint32_t code, unsigned bit) const {
  return contains(code) && SolverVariables::hasFlag(code, bit);
}

const VariableControlEntry* SolverVariableSet::findEntry(uint32_t code) const {
  const auto entry = std::ranges::find(entries_, code, &VariableControlEntry::code);
  return entry != entries_.end() ? &*entry : nullptr;
}
VariableControlEntry* SolverVariableSet::findEntry(uint32_t code) {
  // Dropping the const is allowed, as the entries belong to this object, which is not const here.
  // The pointer holds until the next rebuild.
  return const_cast<VariableControlEntry*>(std::as_const(*this).findEntry(code));
}

std::vector<uint32_t> SolverVariableSet::listSteered(unsigned bit) const {
  // "Block" may be in the set because of temperature alone: with type 2 there and another type for
  // pressure, it is left out for the initial value bit but listed for other flags it has.
  const bool withBlock =
      bit != SolverVariables::initialValueBit || inputs_.overall.pressureBlockCorrectionType == ownVariable;
  std::vector<uint32_t> codes;
  for (const VariableControlEntry& entry : entries_) {
    if (hasFlag(entry, bit) && (entry.code != block || withBlock)) codes.push_back(entry.code);
  }
  return codes;
}

bool SolverVariableSet::addMonitor(const PRJVarTerminator& terminator, const char* name) {
  VariableControlEntry* const entry = findEntry(terminator.getVariableId());
  if (!entry) return false;
  // Adds to the monitors already there, so calling it twice for one terminator gives two. A null
  // name becomes an empty one.
  entry->addMonitor(terminator.getStopValue(), terminator.getMonitoredSerial().makeString(), name ? name : "");
  return true;
}

// Model and overall control come from the caller, not from `inputs_`, while the set itself was
// derived from the latter. Monitors are left as they are.
bool SolverVariableSet::fillEntry(uint32_t code, const SolControlRecord& solver, const VarControlRecord& control,
                                  const ModelDataRecord& model, const OverallControlRecord& overall,
                                  uint32_t selectorWord) {
  VariableControlEntry* const entry = findEntry(code);
  if (!entry) return false;
  // Freezing the flow switches off pressure and the three velocities; temperature and the others
  // stay enabled.
  const bool isFrozen = (code == pressure || isVelocity(code)) && overall.freezeFlow != 0;
  entry->enabled = !isFrozen;
  entry->transient = model.transient == 1;
  // A steady model gets 0 here, whatever its control says.
  entry->transientMonitoring = entry->transient ? control.transientMonitoring : 0;
  entry->selectorFlag = selectorWord == 2;
  entry->linearRelaxation = solver.linearRelaxation;
  limitValues(*entry);
  // When the chosen variable is not in the set, the first one takes its place, so storing errors
  // still has a variable to refer to.
  const uint32_t errorVariable = contains(overall.errorVariable) ? overall.errorVariable : getFirst();
  entry->storeError = overall.storeError == 1 && errorVariable == code;
  correctByBlocks(*entry, overall);
  entry->errorFrequency = static_cast<uint32_t>(solver.errorFrequency);
  entry->controlSelector = controlSelectorOf(overall.spareWord);
  // A type other than 0 picks the user's value, and 0 the automatic one; the residual below
  // follows the same rule.
  entry->falseTimeStep = control.falseTimeStepType != 0 ? control.falseTimeStepValue : control.falseTimeStepAutoValue;
  // Frozen comes first: such a variable gets a residual of 1, whatever the user or the automatic
  // choice gives.
  entry->terminationResidual = isFrozen                                ? 1
                               : control.terminationResidualsType != 0 ? control.terminationResidualsValue
                                                                       : control.terminationResidualsAutoValue;
  entry->relaxation = solver.relaxation;
  entry->innerIterations = control.innerIterations;
  return true;
}
