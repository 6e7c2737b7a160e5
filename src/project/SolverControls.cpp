/*
 * Keeps what the solver needs for each variable: relaxations, variable controls with their stops,
 * ranges and initial values, each found by the variable's code. `refreshSolvedVariables`
 * determines which variables are solved and then adds the entries they lack. `getSolControl`,
 * `getVarControl` and `getInitVar` add a missing entry with defaults, so most other methods need
 * not ask whether it exists. The data sheets and the stored records read and write these same
 * entries, and a choice of units holds for all variables of its category.
 */
#include "project/SolverControls.h"

#include <algorithm>
#include <ranges>

#include "data/AttributeResolver.h"
#include "data/SolverVariables.h"
#include "datasets/MonitorPointStopDataSet.h"
#include "project/ProjectObserver.h"
#include "project/ProjectState.h"
#include "records/RecordExchange.h"

using SolverVariable::meltFraction;
using SolverVariable::temperature;

SolverControls::SolverControls(ProjectState& state, zyndata::AttributeResolver* resolver)
    : state_(state), resolver_(resolver) {
  // The list of initial values refers to `solved_` from now on, so the two have to live equally
  // long.
  initialVariables_.setOwner(&solved_);
}

// Without a resolver the default units apply.
UnitSettings SolverControls::getUnits() const { return resolver_ ? resolver_->getUnitSettings() : UnitSettings{}; }

UnitSettings SolverControls::getUnitsOfNewValues() const {
  UnitSettings units = getUnits();
  // A unit chosen on the sheet goes before that of the project, for its category alone. `at`
  // throws for a category beyond the settings, which is why reading drops such rows.
  for (const auto& [category, unit] : units_) units.at(static_cast<std::size_t>(category)) = unit;
  return units;
}

// The units are one choice for all variables. Until there is one, the initial value on show has that of its record.
struct SolverControls::UnitsOfSheet {
  SolverControls& solver;
  std::vector<uint32_t> codes;  // the variables that need them, first the one on show

  void exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
    auto& set = static_cast<zyndata::VariableControlDataSet&>(all);
    // `emplace` keeps the first entry of a category. If the variable on show has unit 2 and a
    // later one of the same category has unit 0, 2 is shown. Times start with unit 0.
    std::map<int, unsigned> shown{{zyndata::TimeUnit::category, 0}};
    for (const uint32_t code : codes) {
      const PRJInitVar& start = solver.getInitVar(code);
      shown.emplace(start.getUnitCategory(), start.getUnit());
      shown.emplace(solver.getVarControl(code).getResidualUnitCategory(), 0);
    }
    for (const auto& [category, own] : shown) {
      zyndata::UnitEnum* const setting = set.findUnit(category);
      // Not every category has a setting on the sheet.
      if (!setting) continue;
      x(*setting, zyndata::Access{[&] {
                                    const auto chosen = solver.units_.find(category);
                                    return chosen == solver.units_.end() ? own : chosen->second;
                                  },
                                  [&](unsigned unit) { solver.chooseUnit(category, unit); }});
    }
    // Comes after the single settings, so that a whole list that is applied has the last word over
    // them.
    x(set.units, zyndata::Access{[&] { return solver.listUnits(); },
                                 [&](const zyndata::VariableUnits& units) { solver.takeUnits(units); }});
  }
};

void SolverControls::chooseUnit(int category, unsigned unit) {
  units_[category] = unit;
  // Initial values have a unit of their own, so each one of this category has to follow the
  // choice.
  for (PRJInitVar& start : initialVariables_) {
    if (static_cast<int>(start.getUnitCategory()) == category) start.setUnit(unit);
  }
}

zyndata::VariableUnits SolverControls::listUnits() const {
  zyndata::VariableUnits units{.chosen = units_};
  std::vector<uint32_t> codes;
  initialVariables_.collectVariableIds(codes);
  // The records' own units are listed beside the choices, since a category without a choice shows
  // the unit of its record. The lookup finds each code, as the codes come from the same list.
  for (const uint32_t code : codes) units.ofRecords.emplace(code, initialVariables_.findInitVar(code)->getUnit());
  return units;
}

void SolverControls::takeUnits(const zyndata::VariableUnits& units) {
  // Replaces all choices: a category that is not in the list has none afterwards. Units of records
  // that are gone are skipped below.
  units_ = units.chosen;
  for (const auto& [code, unit] : units.ofRecords) {
    if (PRJInitVar* const start = initialVariables_.findInitVar(code)) start->setUnit(unit);
  }
}

void SolverControls::refreshSolvedVariables(const SolverInputs& inputs) {
  state_.modified = 1;
  solved_.update(inputs);
  // Where the variable whose error is to be stored is not solved, its page shows the first one, which counts.
  if (OverallControlRecord overall = inputs.overall; !solved_.contains(overall.errorVariable)) {
    overall.errorVariable = solved_.getFirst();
    solved_.setOverallControl(overall);
  }
  // Only now, as the entries to add follow from the solved variables.
  updateVariableControls();
}

void SolverControls::updateVariableControls() {
  syncInitVars();
  std::vector<uint32_t> shown;  // with all settings, also without a control
  collectVariables(shown);
  // Variables with an initial value get both controls, the others below only the one their bit
  // asks for. A code that comes up twice finds the entry made the first time.
  for (const uint32_t code : shown) getSolControl(code), getVarControl(code);
  for (const uint32_t code : solved_.listSteered(SolverVariables::solverControlBit)) getSolControl(code);
  for (const uint32_t code : solved_.listSteered(SolverVariables::variableControlBit)) getVarControl(code);
}

// Walks through the variables of one bit, a step per call, and returns 0 at the end. For the codes
// 1, 4 and 8 a first call without `goOn` gives 1, and further calls with it give 4, 8 and 0.
uint32_t SolverControls::nextSolvedVariable(unsigned bit, bool goOn) {
  const std::vector<uint32_t> codes = solved_.listSteered(bit);
  auto next = codes.begin();
  // Another bit than last time starts from the beginning, even with `goOn`. The list is made anew
  // for each call, so the walk ends when the last code is no longer in it.
  if (goOn && walk_.bit == bit) {
    next = std::ranges::find(codes, walk_.code);
    if (next != codes.end()) ++next;
  }
  walk_ = {bit, next != codes.end() ? *next : 0};
  return walk_.code;
}

VarControlRecord& SolverControls::getVarControlRecord(VarControlRecord& record, uint32_t code) const {
  // The defaults come first, so a variable without a control still gives a full record. Nothing is
  // added for it.
  makeDefaultVarControlRecord(record, code);
  const PRJVarControl* const control = variableControls_.find(code);
  return control ? control->getRecord(record) : record;
}

int SolverControls::setVarControl(const VarControlRecord& record) {
  state_.modified = 1;
  variableControls_.set(record, resolver_);
  // Without an observer the answer is 1, the same as that of an observer that does not override
  // the call.
  return state_.observer ? state_.observer->solverControlsChanged() : 1;
}

SolControlRecord& SolverControls::getSolControlRecord(SolControlRecord& record, uint32_t code) const {
  makeDefaultSolControlRecord(record, 0);
  if (const PRJSolControl* const control = solverControls_.find(code)) control->getRecord(record);
  // Cleared whether or not there is a control, so the record never tells which one it came from.
  record.identity = {};
  return record;
}

void SolverControls::setSolControl(const SolControlRecord& record) {
  state_.modified = 1;
  solverControls_.set(record);
}

RangeRecord& SolverControls::getRangeRecord(RangeRecord& record, uint32_t code) {
  const PRJRange* range = ranges_.find(code);
  if (!range) {
    // Asking for a range that does not exist adds it, which changes the project. For this reason
    // the method is not const.
    state_.modified = 1;
    range = &ranges_.add(code);
  }
  return range->getRecord(record);
}

void SolverControls::setRange(const RangeRecord& record) {
  state_.modified = 1;
  ranges_.set(record);
}

InitVarRecord& SolverControls::getInitialValue(InitVarRecord& record, uint32_t code) const {
  record = {};
  // Set before the lookup, so that a variable without an entry gives an empty record with its
  // code.
  record.variableId = code;
  const PRJInitVar* const entry = initialVariables_.findInitVar(code);
  return entry ? entry->getRecord(record) : record;
}

void SolverControls::setInitialValue(const InitVarRecord& record) {
  state_.modified = 1;
  initialVariables_.setInitVarRecord(record);
}

void SolverControls::resetSolverControls() {
  state_.modified = 1;
  // The controls stay in their lists and only get new values, each the defaults of its own
  // variable.
  for (PRJSolControl& control : solverControls_) {
    SolControlRecord record;
    control.setRecord(makeDefaultSolControlRecord(record, control.getVariableId()));
  }
  for (PRJVarControl& control : variableControls_) {
    VarControlRecord record;
    makeDefaultVarControlRecord(record, control.getVariableId());
    // A reset gives temperature this number in place of the one from
    // `makeDefaultVarControlRecord`, which still holds for new controls.
    if (record.variableId == temperature) record.innerIterations = 25;
    control.setRecord(record);
  }
}

// False means that there is no control for the variable or that the stop was not new. A missing
// control is not added here.
bool SolverControls::addVarControlMonitor(const TerminatorRecord& record) {
  PRJVarControl* const control = variableControls_.find(record.variableId);
  if (!control) return false;
  const bool isNew = control->setTerminator(record);
  if (state_.observer) state_.observer->solverControlsChanged();
  return isNew;
}

bool SolverControls::removeVarControlMonitor(const TerminatorRecord& record) {
  PRJVarControl* const control = variableControls_.find(record.variableId);
  if (!control) return false;
  const bool isRemoved = control->removeTerminator(record);
  if (state_.observer) state_.observer->monitorRemoved(record.monitoredSerial);
  return isRemoved;
}

PRJVarControl& SolverControls::getVarControl(uint32_t code) {
  VarControlRecord record;
  return variableControls_.findOrAdd(makeDefaultVarControlRecord(record, code), resolver_);
}

PRJSolControl& SolverControls::getSolControl(uint32_t code) {
  SolControlRecord record;
  return solverControls_.findOrAdd(makeDefaultSolControlRecord(record, code));
}

PRJInitVar& SolverControls::getInitVar(uint32_t code) {
  PRJInitVar* const entry = initialVariables_.findInitVar(code);
  if (entry) return *entry;
  // Worked out only for a new entry, since an existing one keeps its unit.
  const UnitSettings units = getUnitsOfNewValues();
  return initialVariables_.appendInitVar(code, &units);
}

void SolverControls::fillDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<zyndata::VariableControlDataSet*>(&all);
  if (!set) return;
  const std::vector<uint32_t> codes = initialVariables_.listOffered(*set);
  const bool isOffered = std::ranges::find(codes, currentVariable_) != codes.end();
  // Falls back to the first offered variable, or 0 when there is none: with 1 and 4 on offer and 8
  // as the current one, 1 is shown. `currentVariable_` stays 8, so 8 is shown again once it is
  // offered.
  const uint32_t shown = isOffered ? currentVariable_ : codes.empty() ? 0 : codes.front();
  if (shown != 0) fillDataSetForVariable(*set, shown);  // first, so that its units are shown
  for (const uint32_t code : codes) {
    if (code != shown) fillDataSetForVariable(*set, code);
  }
  initialVariables_.fillInitTypeToDataSet(*set);
  set->variable.initValue(zyndata::variableKey(shown));
  set->updateVisibility();
}

void SolverControls::fillDataSetForVariable(zyndata::VariableControlDataSet& set, uint32_t code) {
  getSolControl(code).fillDataSet(set);
  getVarControl(code).fillDataSet(set);
  getInitVar(code).fillDataSet(set);
  UnitsOfSheet units{*this, {code}};
  zyndata::fill(units, set);
}

void SolverControls::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                  zyndata::DataChangeRecord* changes) {
  auto* const now = dynamic_cast<zyndata::VariableControlDataSet*>(&next);
  auto* const old = dynamic_cast<zyndata::VariableControlDataSet*>(&previous);
  if (!now || !old) return;
  if (uint32_t chosen; now->variable.getModifiedModelValue(chosen)) {
    // The previous sheet has to receive the old variable before the next line overwrites it.
    old->variable.setStoredFromModelValue(static_cast<int>(currentVariable_));
    currentVariable_ = chosen;
  }
  initialVariables_.applyInitTypeFromDataSet(*now, *old);
  std::vector<uint32_t> codes;
  initialVariables_.collectVariableIds(codes);
  for (const uint32_t code : codes) {  // also of those that are not solved now: undo may bring their values
    // Variables that the sheet does not hold are left alone.
    if (!now->findInitialVariable(code)) continue;
    getSolControl(code).applyDataSet(*now, *old, changes);
    getVarControl(code).applyDataSet(*now, *old, changes);
    getInitVar(code).applyDataSet(*now, *old, changes);
  }
  const auto shown = std::ranges::find(codes, currentVariable_);
  // Brings the shown variable to the front and leaves the others in order, since the first
  // variable of a category decides its unit: 1, 4, 8 with 8 on show becomes 8, 1, 4.
  if (shown != codes.end()) std::rotate(codes.begin(), shown, shown + 1);
  UnitsOfSheet units{*this, codes};
  // Changes of units are recorded here and dropped, so they do not appear in `changes`.
  zyndata::DataChangeRecord nobodyAsks;
  zyndata::apply(units, *now, *old, nobodyAsks);
}

void SolverControls::collectVariables(std::vector<uint32_t>& codes) const {
  // Replaces what the vector held. The melt fraction is left out, so it gets no initial value
  // through `syncInitVars`.
  codes = solved_.listSteered(SolverVariables::initialValueBit);
  std::erase(codes, meltFraction);
}

void SolverControls::syncInitVars() {
  std::vector<uint32_t> codes;
  collectVariables(codes);
  const UnitSettings units = getUnitsOfNewValues();
  initialVariables_.addMissingInitVars(codes, &units);
}

bool SolverControls::getTemperatureMonitorValue(const PRJEntity& monitorPoint, double& value) {
  // Adds the control for temperature when there is none, so even this question may extend the
  // list.
  return getVarControl(temperature).getStopValue(monitorPoint, value);
}

bool SolverControls::setTemperatureMonitorValue(const PRJEntity& monitorPoint, double value) {
  return getVarControl(temperature).setTerminatorFor(monitorPoint, value);
}

void SolverControls::takeStops(const PRJEntity& monitorPoint, std::vector<Stop>& taken) {
  for (PRJVarControl& control : variableControls_) {
    const auto stop = control.takeStop(monitorPoint);
    if (!stop) continue;
    // Keeps the variable with the stop, by which `returnStops` finds the control again. Stops are
    // appended, so one vector can collect those of several monitor points.
    taken.push_back({control.getVariableId(), *stop});
    if (state_.observer) state_.observer->monitorRemoved(monitorPoint.getSerial());
  }
}

void SolverControls::returnStops(const std::vector<Stop>& taken) {
  // Last taken, first returned: each control is then as it was right after that stop was taken.
  for (const Stop& stop : taken | std::views::reverse) getVarControl(stop.variable).returnStop(stop.taken);
}

void SolverControls::fillTemperatureMonitoring(zyndata::MonitorPointStopDataSet& set) {
  getVarControl(temperature).fillMonitorPointStops(set);
  // The unit of the project, not the one chosen on the sheet of the variables.
  set.temperatureUnit.initValue(getUnits()[zyndata::TemperatureUnit::category]);
  set.updateVisibility(initialVariables_.isVariableAvailable(temperature));
}

void SolverControls::applyTemperatureMonitoring(zyndata::MonitorPointStopDataSet& next,
                                                zyndata::MonitorPointStopDataSet& previous,
                                                zyndata::DataChangeRecord* changes) {
  getVarControl(temperature).applyMonitorPointStops(next, previous, changes);
}

void SolverControls::accept(ZYNVisitor& visitor) {
  const auto visitAll = [](auto& list, const auto& visit) {  // also what the visitor adds
    // Both ends are asked for at every step, because an added entry may move the list in memory.
    for (std::ptrdiff_t i = 0; i < list.end() - list.begin(); ++i) visit(list.begin()[i]);
  };
  const auto accept = [&visitor](auto& entity) { entity.accept(visitor); };
  visitAll(ranges_, accept);
  visitAll(initialVariables_, accept);
  visitAll(solverControls_, accept);
  visitAll(variableControls_, accept);
  // A round of its own, so that a visitor has seen every control before the first stop.
  visitAll(variableControls_, [&visitor](PRJVarControl& control) { control.acceptTerminators(visitor); });
}

void SolverControls::exchangeRecords(RecordExchange& x) {
  if (x.isReading()) {
    // The stops are read as a list of their own further down. Old ones would otherwise remain
    // beside them.
    for (PRJVarControl& control : variableControls_) control.clearStops();
  }
  ranges_.exchangeChanged<RangeRecord>(x, "ranges",
                                       [](RangeRecord& record, uint32_t code) { record.variableId = code; });
  solverControls_.exchangeChanged<SolControlRecord>(x, "relaxations", makeDefaultSolControlRecord);
  variableControls_.exchangeChanged<VarControlRecord>(x, "variables", makeDefaultVarControlRecord, resolver_);
  x("shownVariable", currentVariable_);
  // Has to stand before the initial values, whose exchange is given the units that result from
  // these choices.
  x(
      "variableUnits",
      [this] {
        std::vector<VariableUnitRecord> rows;
        for (const auto& [category, unit] : units_) rows.push_back({category, unit});
        return rows;
      },
      [this](const std::vector<VariableUnitRecord>& rows) {
        units_.clear();
        for (const auto& [category, unit] : rows) {
          // A category beyond the settings is dropped, as `getUnitsOfNewValues` could not place
          // it.
          if (static_cast<std::size_t>(category) < UnitSettings().size()) units_[category] = unit;
        }
      });
  initialVariables_.exchangeChanged(x, "initialValues", getUnitsOfNewValues());
  x(
      "stops",
      [this] {
        std::vector<TerminatorRecord> rows;
        for (const PRJVarControl& control : variableControls_) {
          for (const PRJVarTerminator& stop : control.getTerminators()) stop.getRecord(rows.emplace_back());
        }
        return rows;
      },
      [this](const std::vector<TerminatorRecord>& rows) {
        for (TerminatorRecord row : rows) {
          // A stop goes by the serial of the object it watches, whatever identity the row has. The
          // row is a copy for this reason.
          row.identity.serial = row.monitoredSerial;
          getVarControl(row.variableId).setTerminator(row);
        }
      });
  // Comes last, when the controls and their stops have been read.
  getVarControl(temperature).exchangeRecords(x);
}
