#include "settings/SolverVariableSet.h"

#include <algorithm>
#include <initializer_list>
#include <utility>

#include "data/SolverVariables.h"
#include "settings/PRJVarControl.h"

namespace {

constexpr uint32_t pressure = 1, temperature = 7, density = 13, turbulentViscosity = 15, generation = 16, block = 18,
                   tracer = 75;
constexpr int32_t multigrid = 2, ownVariable = 2;  // a type of coupling, and one of block correction

bool isVelocity(uint32_t code) { return code >= 2 && code <= 4; }

bool hasFlag(const VariableControlEntry& entry, unsigned bit) { return SolverVariables::hasFlag(entry.code, bit); }

uint32_t codeOf(const std::vector<VariableControlEntry>& entries,
                std::vector<VariableControlEntry>::const_iterator entry) {
  return entry != entries.end() ? entry->code : 0;
}

void limitValues(VariableControlEntry& entry) {
  const uint32_t code = entry.code;
  const bool isShare = zyndata::isConcentration(code) || code == tracer;
  const bool isPositive = code == 5 || code == 6 || (code >= density && code <= generation);
  entry.minimum = isShare ? 0 : isPositive ? 1e-10f : -1e10f;
  entry.maximum = isShare ? 1 : 1e10f;
}

void correctByBlocks(VariableControlEntry& entry, const OverallControlRecord& overall) {
  const bool isCorrected = entry.code == pressure
                               ? overall.pressureBlockCorrectionType == ownVariable
                               : entry.code == temperature && overall.temperatureBlockCorrectionType == ownVariable &&
                                     overall.couplingType != multigrid;
  entry.blockCorrection = isCorrected;
  entry.blockCorrectionCode = isCorrected ? 5 : 0;
}

uint32_t controlSelectorOf(uint32_t word) { return word == 1 ? 4 : word == 2 ? 2 : 1; }

}  // namespace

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

void SolverVariableSet::setFluid(unsigned densityType, unsigned viscosityType) {
  inputs_.densityType = densityType;
  inputs_.viscosityType = viscosityType;
  rebuild();
}

void SolverVariableSet::setTurbulence(const TurbulenceRecord& turbulence) {
  inputs_.turbulence = turbulence;
  rebuild();
}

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

void SolverVariableSet::rebuild() {
  const auto& [model, species, turbulence, overall, densityType, viscosityType, hasFluidRegion, hasPhaseChange] =
      inputs_;
  const int32_t solution = model.solutionType;
  const bool flow = solution == 0 || solution == 1, heat = solution == 0 || solution == 2;
  const bool twoD = model.dimensionality == 0, threeD = model.dimensionality == 1;
  const bool turbulent = flow && (turbulence.type == 1 || turbulence.type == 2);
  const bool blocks =
      overall.pressureBlockCorrectionType == ownVariable || overall.temperatureBlockCorrectionType == ownVariable;
  const auto isSolved = [&](std::size_t i) { return i < species.size() && species[i].solve != 0; };
  const auto isReversed = [](const ConcentrationRecord& entry) { return entry.solve == 1 && entry.reverse == 1; };

  entries_.clear();
  const auto add = [this](bool condition, std::initializer_list<uint32_t> codes) {
    if (!condition) return;
    for (const uint32_t code : codes) initVariableControl(entries_.emplace_back(), code);
  };
  add(flow && (twoD || threeD), {pressure, 2, 3});
  add(flow && threeD, {4});
  add(flow, {19});
  add(heat, {temperature});
  bool anySpecies = false;
  for (uint32_t i = 0; i < species.size(); ++i) {
    const uint32_t code = SolverVariables::getConcentrationCode(i);
    const bool isAdded = species[i].solve == 1 && code != 0;
    add(isAdded, {code});
    anySpecies |= isAdded;
  }
  add(model.jouleHeating != 0, {104});
  add(model.tracer != 0, {tracer});
  add(heat && model.storePowerDensity != 0, {82});
  add(model.storeVisibilityDistance != 0, {83});
  add(flow && (densityType == 1 || anySpecies || hasFluidRegion), {density});
  add(flow && (viscosityType == 1 || hasFluidRegion), {14});
  add(turbulent && turbulence.model == 3, {5, 6, generation, turbulentViscosity});
  add(turbulent && (turbulence.model == 1 || turbulence.model == 2), {turbulentViscosity});
  add(blocks && overall.couplingType != multigrid, {block});
  add(flow && model.storeMassFluxes != 0 && (twoD || threeD), {20, 21});
  add(flow && model.storeMassFluxes != 0 && threeD, {22});
  add(heat && model.storeHeatFluxes != 0 && (twoD || threeD), {24, 25});
  add(heat && model.storeHeatFluxes != 0 && threeD, {26});
  add(model.storeMeanRadiantTemperature != 0, {28});
  add(overall.storeError == 1 && contains(overall.errorVariable), {17});
  add(model.storeMeanRadiantTemperature != 0 && flow && heat, {31, 34, 35});
  add(flow && threeD, {29});
  add(flow && heat, {32});
  add(heat && isSolved(0), {33});
  add(flow, {30});
  add(flow && model.storeMassFluxes != 0, {66, 67});
  for (uint32_t i = 0; i < 5; ++i) add(flow && model.storeMassFluxes != 0 && isSolved(i), {68 + i});
  add(model.solarRadiation != 0, {65});
  add(std::ranges::count_if(species, isReversed) >= 2, {73});
  add(model.transient == 1 && hasPhaseChange, {111});
  add(solution != 1, {120, 121, 122, 123});
}

std::size_t SolverVariableSet::countWithFlag(unsigned bit) const {
  return static_cast<std::size_t>(
      std::ranges::count_if(entries_, [bit](const VariableControlEntry& entry) { return hasFlag(entry, bit); }));
}

uint32_t SolverVariableSet::getFirst() const { return codeOf(entries_, entries_.begin()); }

uint32_t SolverVariableSet::getFirstWithFlag(unsigned bit) const {
  return codeOf(entries_, std::ranges::find_if(entries_, [bit](const auto& entry) { return hasFlag(entry, bit); }));
}

std::vector<VariableControlEntry>::const_iterator SolverVariableSet::findNext(uint32_t code) const {
  const auto entry = std::ranges::find(entries_, code, &VariableControlEntry::code);
  return entry != entries_.end() ? entry + 1 : entry;
}

uint32_t SolverVariableSet::getNext(uint32_t code) const { return codeOf(entries_, findNext(code)); }

uint32_t SolverVariableSet::getNextWithFlag(uint32_t code, unsigned bit) const {
  if (!SolverVariables::hasFlag(code, bit)) return 0;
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
  return const_cast<VariableControlEntry*>(std::as_const(*this).findEntry(code));
}

std::vector<uint32_t> SolverVariableSet::listSteered(unsigned bit) const {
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
  entry->addMonitor(terminator.getStopValue(), terminator.getMonitoredSerial().makeString(), name ? name : "");
  return true;
}

bool SolverVariableSet::fillEntry(uint32_t code, const SolControlRecord& solver, const VarControlRecord& control,
                                  const ModelDataRecord& model, const OverallControlRecord& overall,
                                  uint32_t selectorWord) {
  VariableControlEntry* const entry = findEntry(code);
  if (!entry) return false;
  const bool isFrozen = (code == pressure || isVelocity(code)) && overall.freezeFlow != 0;
  entry->enabled = !isFrozen;
  entry->transient = model.transient == 1;
  entry->transientMonitoring = entry->transient ? control.transientMonitoring : 0;
  entry->selectorFlag = selectorWord == 2;
  entry->linearRelaxation = solver.linearRelaxation;
  limitValues(*entry);
  entry->storeError = overall.storeError == 1 && overall.errorVariable == code;
  correctByBlocks(*entry, overall);
  entry->errorFrequency = static_cast<uint32_t>(solver.errorFrequency);
  entry->controlSelector = controlSelectorOf(overall.spareWord);
  entry->falseTimeStep = control.falseTimeStepType != 0 ? control.falseTimeStepValue : control.falseTimeStepAutoValue;
  entry->terminationResidual = isFrozen                                ? 1
                               : control.terminationResidualsType != 0 ? control.terminationResidualsValue
                                                                       : control.terminationResidualsAutoValue;
  entry->relaxation = solver.relaxation;
  entry->innerIterations = control.innerIterations;
  return true;
}
