/*
 * Holds the numerical controls of one variable and its list of monitor point stops, and carries
 * both to and from their data sets with undo. `fillDataSet` and `applyDataSet` set the residual
 * unit first and leave the fields to `exchangePart`. The stops travel as rows: `getRows` shows
 * them, `settle` tidies what a user entered, and `takeRows` rebuilds the list. Single stops change
 * through `setTerminator` and `remove`. Code that adds or drops a stop pairs this with one
 * `countUse`, so that a monitor point's uses rise and fall with its stops.
 */
#include "settings/PRJVarControl.h"

#include <algorithm>
#include <cmath>
#include <ostream>

#include "data/AttributeResolver.h"
#include "datasets/MonitorPointStopDataSet.h"
#include "model/PRJTransfObj.h"
#include "records/RecordExchange.h"

using zyndata::Change;
using zyndata::MonitorPointStop;
using zyndata::MonitorPointStopDataSet;

namespace {

constexpr uint32_t temperatureCode = 7;

// Of the variables whose residual has a unit. The others keep the category that they have.
constexpr struct {
  // Both codes are inclusive. Code 9 lies in 8 to 12 and gets the mass flow rate category, while
  // code 50 lies in no range. The ranges do not overlap, so their order does not matter.
  uint32_t firstCode, lastCode, category;
} residualUnits[] = {{1, 1, zyndata::MassFlowrateUnit::category},   {2, 4, zyndata::ForceUnit::category},
                     {5, 5, zyndata::PowerUnit::category},          {6, 6, zyndata::PowerDissipationUnit::category},
                     {7, 7, zyndata::PowerUnit::category},          {8, 12, zyndata::MassFlowrateUnit::category},
                     {84, 93, zyndata::MassFlowrateUnit::category}, {104, 104, zyndata::CurrentUnit::category}};

}  // namespace

PRJVarControl::PRJVarControl(const VarControlRecord& record, zyndata::AttributeResolver* resolver)
    : VariableEntity(record), resolver_(resolver) {
  updateResidualUnitCategory();
}

VarControlRecord& PRJVarControl::getRecord(VarControlRecord& record) const {
  // The base class overwrites the whole record, so these words are kept aside and put back
  // afterwards.
  const auto hostWords = record.hostWords;
  SettingsEntity::getRecord(record);
  record.hostWords = hostWords;
  return record;
}

void PRJVarControl::updateResidualUnitCategory() {
  for (const auto& [firstCode, lastCode, category] : residualUnits) {
    if (firstCode <= data.variableId && data.variableId <= lastCode) residualUnitCategory_ = category;
  }
}

void PRJVarControl::fillDataSet(zyndata::VariableControlDataSet& set) {
  // Comes before the fields are loaded, because the unit decides which pair of `residuals` is on.
  if (auto* const part = set.findVariable(data.variableId)) part->setResidualUnit(residualUnitCategory_);
  VariableEntity::fillDataSet(set);
}

void PRJVarControl::applyDataSet(zyndata::VariableControlDataSet& next, zyndata::VariableControlDataSet& previous,
                                 zyndata::DataChangeRecord* changes) {
  updateResidualUnitCategory();
  for (auto* const set : {&next, &previous}) {
    if (auto* const part = set->findVariable(data.variableId)) part->setResidualUnit(residualUnitCategory_);
  }
  VariableEntity::applyDataSet(next, previous, changes);
}

void PRJVarControl::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<MonitorPointStopDataSet*>(&all)) {
    x(set->transientMonitorPointStop, data.transientMonitoring, Change::parameter);
    x(set->monitorPointTable, zyndata::Access{[this] { return getRows(); },
                                              [=, this](const Rows& rows) {
                                                // A set that holds the previous rows is taken as it
                                                // stands, so that undo brings back just what was
                                                // there. Rows from a user are settled first.
                                                takeRows(set->holdsPrevious ? rows : settle(rows), set->getListener());
                                              }});
  }
  VariableEntity::exchange(x, all);
}

void PRJVarControl::exchangePart(zyndata::Exchange& x, zyndata::VariableData& part) {
  x(part.innerIterations, data.innerIterations, Change::parameter);
  x(part.falseTimeStepType, data.falseTimeStepType, Change::parameter);
  x(part.falseTimeStepDamping, data.falseTimeStepDamping, Change::parameter);
  // Has no setter, so the sheet shows this value and applying it changes nothing here.
  x(part.falseTimeStepAutoValue, zyndata::Access{[this] { return data.falseTimeStepAutoValue; }});
  x(part.falseTimeStepValue, data.falseTimeStepValue, Change::parameter);
  x(part.terminationResidualsType, data.terminationResidualsType, Change::parameter);
  x(part.terminationResidualsDamping, data.terminationResidualsDamping, Change::parameter);
  for (auto& [autoValue, value] : part.residuals) {  // of which the pair in the variable's own unit is on
    x(autoValue, data.terminationResidualsAutoValue, Change::parameter);
    x(value, data.terminationResidualsValue, Change::parameter);
  }
}

void PRJVarControl::fillMonitorPointStops(MonitorPointStopDataSet& set) { zyndata::fill(*this, set); }

void PRJVarControl::applyMonitorPointStops(MonitorPointStopDataSet& next, MonitorPointStopDataSet& previous,
                                           zyndata::DataChangeRecord* changes) {
  applyPage(next, previous, changes);
}

PRJVarControl::Rows PRJVarControl::getRows() const {
  Rows rows;
  for (const PRJVarTerminator& stop : terminators_) rows.push_back({stop.getMonitoredSerial(), stop.getStopValue()});
  if (blankRow_) rows.push_back({{}, *blankRow_});
  return rows;
}

// What a user has entered. A monitor point that was given a second stop has one, with the temperature of the latter.
// The row that still waits for its point stands last, and goes when another one has been entered.
PRJVarControl::Rows PRJVarControl::settle(const Rows& entered) const {
  const Rows before = getRows();
  const auto isKnown = [&](const MonitorPointStop& row) { return std::ranges::find(before, row) != before.end(); };
  Rows rows;
  std::map<ZYNSerial, std::size_t> rowOf;
  std::optional<MonitorPointStop> blank;
  bool isAnyNew = false;
  for (MonitorPointStop row : entered) {
    // Decided before a missing temperature is filled in. A row is new also when only its
    // temperature differs, such as 305 for a point that had 300.
    const bool isNew = !isKnown(row);
    if (std::isnan(row.temperature)) row.temperature = getDefaultStopValue();
    if (row.monitorPoint.isInvalid()) {
      // The first blank row holds until a later one that is new replaces it, so an edited row wins
      // over an unchanged one.
      if (!blank || isNew) blank = row;
      continue;
    }
    isAnyNew = isAnyNew || isNew;
    // The map keeps the index of a point's first row. Entering A 300, B 310, A 320 gives A 320, B
    // 310: the later row overwrites the earlier one in its place.
    const auto [first, isFirst] = rowOf.emplace(row.monitorPoint, rows.size());
    isFirst ? rows.push_back(row) : static_cast<void>(rows[first->second] = row);
  }
  // Say there were A 300 and a blank row at 310. Entering A 300, B 310 and blank 310 drops the
  // blank, because B is new and the blank is unchanged. A blank at 325 would stay, and so would
  // the unchanged one if no other row were new.
  if (blank && (!isAnyNew || !isKnown(*blank))) rows.push_back(*blank);
  return rows;
}

void PRJVarControl::takeRows(const Rows& rows, SolverControlListener* listener) {
  // The old stops go into a map by serial, and each row takes its own out again. What is left at
  // the end belongs to points that have no row any more. The rows must name a point once at most,
  // since a second row would find nothing here and count another use.
  std::map<ZYNSerial, PRJVarTerminator> former;
  for (const PRJVarTerminator& stop : terminators_) former.emplace(stop.getMonitoredSerial(), stop);
  terminators_.clear();
  blankRow_.reset();
  std::vector<std::size_t> changed;
  for (const MonitorPointStop& row : rows) {
    if (row.monitorPoint.isInvalid()) {
      blankRow_ = row.temperature;
      continue;
    }
    const auto known = former.extract(row.monitorPoint);
    // A known stop is carried over whole, so its identity survives, and its use is not counted
    // again.
    terminators_.push_back(known ? known.mapped() : makeTerminator(row));
    if (!known) countUse(row.monitorPoint, true);
    // Narrowed before comparing, since the stop stores a float: 300.1 as a double differs from the
    // stored value and would be reported as a change each time.
    const auto value = static_cast<float>(row.temperature);
    if (known && terminators_.back().getStopValue() == value) continue;
    terminators_.back().setStopValue(value);
    // Collected as an index instead of told at once, so that the listener hears of changes when
    // the list is complete and the removals have been told.
    changed.push_back(terminators_.size() - 1);
  }
  if (terminators_.empty() && blankRow_ == getDefaultStopValue()) blankRow_.reset();  // it is on offer anyway
  for (const auto& [monitorPoint, stop] : former) {
    countUse(monitorPoint, false);
    if (listener) listener->terminatorsRemoved(data.variableId, monitorPoint);
  }
  if (!listener) return;
  for (const std::size_t index : changed) listener->terminatorChanged(terminators_[index]);
}

PRJVarTerminator PRJVarControl::makeTerminator(const MonitorPointStop& row) const {
  TerminatorRecord record;
  const PRJTransfObj* const monitorPoint = resolver_ ? resolver_->getObject(row.monitorPoint) : nullptr;
  if (monitorPoint) record.identity = monitorPoint->getIdentity();
  // Set after the identity, whose assignment would overwrite the serial. A point that cannot be
  // found thus still yields a stop that names it.
  record.identity.serial = record.monitoredSerial = row.monitorPoint;
  record.stopValue = static_cast<float>(row.temperature);
  record.variableId = temperatureCode;
  return PRJVarTerminator(record);
}

void PRJVarControl::countUse(const ZYNSerial& monitorPoint, bool isNew) const {
  PRJTransfObj* const object = resolver_ ? resolver_->getObject(monitorPoint) : nullptr;
  if (!object) return;
  if (isNew) {
    object->incrementUseCount();
  } else {
    object->decrementUseCount();
  }
}

PRJVarControl::Terminators::iterator PRJVarControl::findTerminator(const ZYNSerial& monitorPoint) {
  return std::ranges::find(terminators_, monitorPoint, &PRJVarTerminator::getMonitoredSerial);
}
PRJVarControl::Terminators::const_iterator PRJVarControl::findTerminator(const ZYNSerial& monitorPoint) const {
  return std::ranges::find(terminators_, monitorPoint, &PRJVarTerminator::getMonitoredSerial);
}

bool PRJVarControl::setTerminator(const TerminatorRecord& record, SolverControlListener* listener) {
  auto stop = findTerminator(record.monitoredSerial);
  const bool isNew = stop == terminators_.end();
  if (isNew) {
    stop = terminators_.insert(stop, PRJVarTerminator(record));
    countUse(record.monitoredSerial, true);
  } else {
    // Only the temperature is taken; the identity and variable of the existing stop remain.
    stop->setStopValue(record.stopValue);
  }
  if (listener) listener->terminatorChanged(*stop);
  return isNew;
}

bool PRJVarControl::setTerminatorFor(const PRJEntity& monitorPoint, double value, SolverControlListener* listener) {
  blankRow_.reset();
  TerminatorRecord record;
  record.identity = monitorPoint.getIdentity();
  record.stopValue = static_cast<float>(value);
  record.monitoredSerial = monitorPoint.getSerial();
  record.variableId = temperatureCode;
  return setTerminator(record, listener);
}

bool PRJVarControl::remove(const ZYNSerial& monitorPoint, SolverControlListener* listener) {
  const auto stop = findTerminator(monitorPoint);
  if (stop == terminators_.end()) return false;
  // The serial is used again after this, so it must not refer to memory inside the erased stop.
  // `getMonitoredSerial` returns a copy, which outlives it.
  terminators_.erase(stop);
  countUse(monitorPoint, false);
  if (listener) listener->terminatorsRemoved(data.variableId, monitorPoint);
  return true;
}

bool PRJVarControl::removeTerminator(const TerminatorRecord& record, SolverControlListener* listener) {
  return remove(record.monitoredSerial, listener);
}

bool PRJVarControl::removeTerminatorsOf(const PRJEntity& monitorPoint, SolverControlListener* listener) {
  return remove(monitorPoint.getSerial(), listener);
}

bool PRJVarControl::removeTerminatorsOf(const PRJEntity& monitorPoint, double& value, SolverControlListener* listener) {
  // The value has to be read while the stop still exists. Without a stop, `&&` ends here and the
  // caller's value stays.
  return getStopValue(monitorPoint, value) && remove(monitorPoint.getSerial(), listener);
}

bool PRJVarControl::removeTerminatorsBySerial(const ZYNSerial& monitorPoint) { return remove(monitorPoint, nullptr); }

std::optional<PRJVarControl::TakenStop> PRJVarControl::takeStop(const PRJEntity& monitorPoint) {
  const auto stop = findTerminator(monitorPoint.getSerial());
  if (stop == terminators_.end()) return std::nullopt;
  // Row and copy are taken before `remove` erases the stop and invalidates the iterator.
  TakenStop taken{static_cast<std::size_t>(stop - terminators_.begin()), *stop};
  remove(monitorPoint.getSerial(), nullptr);
  return taken;
}

void PRJVarControl::returnStop(const TakenStop& taken) {
  // The list may have become shorter meanwhile: row 3 with two stops left becomes 2, which is the
  // end.
  const std::size_t row = std::min(taken.row, terminators_.size());
  terminators_.insert(terminators_.begin() + static_cast<std::ptrdiff_t>(row), taken.stop);
  countUse(taken.stop.getMonitoredSerial(), true);
}

// Goes through `remove` so that the use of each point is released, and tells no listener.
void PRJVarControl::clearStops() {
  while (!terminators_.empty()) remove(terminators_.back().getMonitoredSerial(), nullptr);
  blankRow_.reset();
}

void PRJVarControl::exchangeRecords(RecordExchange& x) {
  // Written as a list of no number or one, so that an absent row differs from a row at 0.
  x.ofSheet(
      "begunStop", [this] { return std::vector<double>(blankRow_ ? 1 : 0, blankRow_.value_or(0)); },
      [this](const std::vector<double>& rows) {
        blankRow_ = rows.empty() ? std::nullopt : std::optional(rows.front());
      });
}

bool PRJVarControl::getStopValue(const PRJEntity& monitorPoint, double& value) const {
  const auto stop = findTerminator(monitorPoint.getSerial());
  if (stop == terminators_.end()) return false;
  value = stop->getStopValue();
  return true;
}

double PRJVarControl::getDefaultStopValue() const {
  return terminators_.empty() ? MonitorPointStop().temperature : terminators_.back().getStopValue();
}

void PRJVarControl::acceptTerminators(ZYNVisitor& visitor) {
  // An index stays valid when a stop is appended during the visit, where a deque iterator would
  // not.
  for (std::size_t i = 0; i < terminators_.size(); ++i) terminators_[i].accept(visitor);  // also what the visitor adds
}

void PRJVarControl::collectReferencedSerials(std::map<ZYNSerial, int>& serials) const {
  for (const PRJVarTerminator& stop : terminators_) serials.emplace(stop.getMonitoredSerial(), 1);
}

std::ostream& PRJVarControl::print(std::ostream& stream) const {
  return stream << "Variable: " << static_cast<int32_t>(data.variableId) << "\nFTSType : " << data.falseTimeStepType
                << "\nFTSValue: " << data.falseTimeStepValue << "\nTermR   : " << data.terminationResidualsType
                << "\nTRuserVal:" << data.terminationResidualsValue
                << "\nTermPrecision: " << data.terminationResidualsDamping
                << "\nFalseDTPrecision: " << data.falseTimeStepDamping << "\nTransient Monitoring"
                << (data.transientMonitoring != 0) << '\n';
}

bool entityRefersTo(const PRJEntity& entity, const PRJEntity& other) {
  std::map<ZYNSerial, int> serials;
  entity.collectReferencedSerials(serials);
  return serials.contains(other.getSerial());
}
