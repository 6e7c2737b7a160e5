// A transient in the sheet.
#include <algorithm>
#include <string>
#include <utility>

#include "attributes/ChartOwner.h"
#include "attributes/PRJTransientP.h"
#include "data/AttributeResolver.h"
#include "data/Exchange.h"
#include "datasets/TransientAttributeDataSet.h"

using zyndata::Access;
using zyndata::CurveStep;
using zyndata::EntryChange;
using zyndata::RowOperation;
using zyndata::SubFunctionEntry;
using zyndata::SubFunctionParameter;
using zyndata::TemperatureCurves;
using zyndata::TransientAttributeDataSet;
using zyndata::TransientSubFuncTypeEnum;

namespace {

// A parameter that the selected function may lack. It then shows 0, which is not the same as having it.
struct HeldParameter {
  std::optional<float> value;
  bool operator==(const HeldParameter&) const = default;
};
void load(zyndata::Number& setting, const HeldParameter& field) { setting.initValue(field.value.value_or(0)); }
void keep(zyndata::Number& setting, const HeldParameter& field) { setting.setStoredValue(field.value.value_or(0)); }
bool take(const zyndata::Number& setting, HeldParameter& field) {
  float changed = 0;
  if (!zyndata::take(setting, changed)) return false;
  field.value = changed;
  return true;
}

}  // namespace

void PRJTransientP::fillDataSet(zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<TransientAttributeDataSet*>(&all)) {
    zyndata::AttributeResolver* const resolver = set->getAttributeResolver();
    setChartOwner(set->time.profileChart, *this, resolver,
                  [](const PRJTransientP& transient, zyndata::CurveDataSet& chart) { transient.fillTimeChart(chart); });
    setChartOwner(set->temperature.chart, *this, resolver,
                  [](const PRJTransientP& transient, zyndata::CurveDataSet& chart) {
                    transient.fillTemperatureChart(static_cast<zyndata::TransientTempCurveDataSet&>(chart));
                  });
    constexpr int morePeriods = 4;
    const double period = isProfile() ? getPeriod() : end_ - start_;
    std::vector<TimePoint> profile = profilePoints();
    if (profile.empty()) profile.emplace_back(0, 0);
    set->time.repeatedProfileChart.setCurve(isPeriodic() ? continuePoints(profile, period, morePeriods) : profile);

    set->time.subFunctionTable.loadPieces(listEntries());
    set->time.subFunctionTable.selectRow(selected_.row);
    if (const PRJTransientSubFunction* const selected = getSelected()) {
      PRJTransientP alone{TransientAttributeRecord()};
      alone.functions_.add(selected->copy());
      alone.refreshTimeRange();
      alone.fillFunctionChart(set->time.subFunctionChart);
    }
    fillFunctionChart(set->time.functionChart);
  }
  PRJProperty::fillDataSet(all);
}

void PRJTransientP::fillTimeChart(zyndata::CurveDataSet& chart) const {
  if (zyndata::UnitEnum* const unit = chart.getGraphProperty().getXAxisUnit()) unit->initValue(data.timeUnit);
  chart.load(profile_.points());
}

namespace {

std::vector<CurvePoint> listPoints(const OrderedCurve& curve) { return {curve.points().begin(), curve.points().end()}; }

void assignNew(OrderedCurve& curve, const std::vector<CurvePoint>& points) {
  curve.clear();
  curve.addNew(points);
}

}  // namespace

void PRJTransientP::fillTemperatureChart(zyndata::TransientTempCurveDataSet& chart) const {
  if (zyndata::UnitEnum* const unit = chart.getChart().getXAxisUnit()) unit->initValue(data.temperatureUnit);
  chart.load({listPoints(rising_), listPoints(falling_), isHysteresis()});
}

PRJTransientSubFunction* PRJTransientP::getSelected() const {
  return selected_.row < 0 ? nullptr : functions_.at(static_cast<std::size_t>(selected_.row));
}

std::vector<SubFunctionEntry> PRJTransientP::listEntries() const {
  std::vector<SubFunctionEntry> entries;
  SubFunctionAttributeRecord record;
  for (const auto& function : functions_) {
    entries.push_back({function->getName(), function->getTStart(), function->getTEnd(),
                       makeSubFunction(function->toRecord(record))});  // with its serial
  }
  return entries;
}

void PRJTransientP::appendSubFunctionCopies(std::span<const SubFunctionEntry> entries) {
  for (const SubFunctionEntry& entry : entries) {
    if (entry.function) functions_.add(entry.function->copy());
  }
}

void PRJTransientP::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                 zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<TransientAttributeDataSet*>(&next);
  auto* const old = dynamic_cast<TransientAttributeDataSet*>(&previous);
  if (!now || !old) return PRJProperty::applyDataSet(next, previous, record);

  const int before = selected_.row;
  std::vector<ZYNSerial> serials;
  for (const auto& function : functions_) serials.push_back(function->getSerial());
  applyRows(*now, *old);
  PRJProperty::applyDataSet(next, previous, record);
  refreshTimeRange();

  // Values that undo gives back are those of the function that has them now, wherever it stood.
  zyndata::TransientTimeProperties& time = old->time;
  bool keepsValues = time.subFunctionType.isModified() || time.reciprocalOfTimeUnit.isModified();
  for (unsigned i = 0; i <= static_cast<unsigned>(SubFunctionParameter::rise); ++i) {
    keepsValues = keepsValues || time[static_cast<SubFunctionParameter>(i)].isModified();
  }
  int row = before;
  if (const PRJTransientSubFunction* const selected = getSelected(); selected && keepsValues) {
    const auto place = std::ranges::find(serials, selected->getSerial());
    row = place == serials.end() ? -1 : static_cast<int>(place - serials.begin());
  }
  time.subFunctionTable.selectRow(row);
}

namespace {

void tell(const TransientAttributeDataSet& set, PRJTransientP& transient, EntryChange what, std::size_t row) {
  if (auto* const resolver = set.getAttributeResolver()) {
    resolver->notifyEntry(transient, what, static_cast<unsigned>(row));
  }
}

}  // namespace

// A table that is changed as a whole, without a change of a row, comes from the sheet of another transient and hands
// over all its functions. Answers where the one that is selected there stands now.
int PRJTransientP::takeAllFunctions(TransientAttributeDataSet& now, TransientAttributeDataSet& old) {
  const auto& table = now.time.subFunctionTable;
  const std::vector<SubFunctionEntry>& entries = table.getPieces();
  const std::size_t before = functions_.size();
  int selected = -1;
  for (std::size_t i = 0; i < entries.size(); ++i) {
    if (!entries[i].function) continue;
    const std::size_t place = functions_.placeOf(entries[i].function->getSerial());
    if (table.isRowSelected(static_cast<int>(i))) selected = static_cast<int>(place);
    if (place < functions_.size()) continue;  // its own
    appendSubFunctionCopies({&entries[i], 1});
    tell(now, *this, EntryChange::added, place);
  }
  if (functions_.size() == before) return selected;
  old.time.subFunctionTable.keepPieces(listEntries());
  for (std::size_t row = functions_.size(); row-- > before;) old.time.subFunctionTable.recordRowDeleted(row);
  return selected;
}

void PRJTransientP::applyRows(TransientAttributeDataSet& now, TransientAttributeDataSet& old) {
  auto &table = now.time.subFunctionTable, &oldTable = old.time.subFunctionTable;
  const bool isWhole = table.isModified() && table.getRowChanges().empty() && !now.holdsPrevious;
  int row = isWhole ? takeAllFunctions(now, old) : table.getFirstSelectedRow();
  applyRowChanges(
      table, oldTable, [&] { oldTable.keepPieces(listEntries()); },
      [&](const zyndata::RowChange& change) {
        applyRow(now, change);
        if (change.operation == RowOperation::added && !now.holdsPrevious) row = static_cast<int>(change.index);
      });
  selected_.row = row < static_cast<int>(functions_.size()) ? row : -1;
  table.selectRow(selected_.row);
}

void PRJTransientP::applyRow(TransientAttributeDataSet& now, const zyndata::RowChange& change) {
  if (change.operation == RowOperation::deleted) {
    tell(now, *this, EntryChange::removing, change.index);
    functions_.removeAt(change.index);
    return;
  }
  SubFunctionEntry entry{"Sub-Function", 0, 0, nullptr};
  SubFunctionAttributeRecord record;
  const bool isNew = change.operation == RowOperation::added;
  if (isNew) {
    const SubFunctionEntry* const kept = now.time.subFunctionTable.getKeptPiece(change);
    if (kept && kept->function) entry = *kept, kept->function->toRecord(record);
  } else {
    const PRJTransientSubFunction& present = *functions_.at(change.index);
    present.toRecord(record);
    entry = {present.getName(), present.getTStart(), present.getTEnd(), nullptr};
  }
  readRow(*change.row, entry);
  record.identity.setName(entry.name);
  record.start = static_cast<float>(entry.start);
  record.end = static_cast<float>(entry.end);
  if (isNew) {
    functions_.insert(change.index, makeSubFunction(record));
  } else {
    functions_.at(change.index)->setFromRecord(record);
  }
  tell(now, *this, isNew ? EntryChange::added : EntryChange::modified, change.index);
}

// The new function has the place, the identity, the range, the base line, the zero time and the units of the old one.
bool PRJTransientP::changeKind(uint32_t kind) {
  const PRJTransientSubFunction* const present = getSelected();
  if (!present) return false;
  if (present->getKind() == kind) return true;
  SubFunctionAttributeRecord record;
  present->toRecord(record);
  record.kind = kind;
  record.coefficient = record.parameter = record.fallTime = 0;
  auto function = makeSubFunction(record);
  return function && functions_.replace(static_cast<std::size_t>(selected_.row), std::move(function));
}

void PRJTransientP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<TransientAttributeDataSet*>(&all)) {
    exchangeTemperature(x, *set);
    exchangeTime(x, *set);
    exchangeSelected(x, set->time);
  }
  PRJProperty::exchange(x, all);
}

namespace {

// The activation is two switches in one code.
struct Activation {
  bool byTime, byTemperature;

  explicit Activation(uint32_t code) : byTime(code == 0 || code == 2), byTemperature(code == 1 || code == 2) {}
  uint32_t code() const { return byTime ? (byTemperature ? 2 : 0) : (byTemperature ? 1 : 3); }
};

auto activationRow(uint32_t& code, bool Activation::*half) {
  return Access{[&code, half] { return Activation(code).*half; },
                [&code, half](bool on) {
                  if (code > 3) return false;
                  Activation next(code);
                  next.*half = on;
                  return code = next.code(), true;
                }};
}

}  // namespace

void PRJTransientP::exchangeTemperature(zyndata::Exchange& x, TransientAttributeDataSet& set) {
  zyndata::AttributeResolver* const resolver = set.getAttributeResolver();
  const auto tell = [=, this](CurveStep step) {
    if (resolver) resolver->notifyCurve(*this, false, step);
  };
  x(set.temperature.temperatureUnit, data.temperatureUnit);
  x(set.temperature.activateTemperature, activationRow(data.activation, &Activation::byTemperature));
  x(set.temperature.associateMonitorPoint,
    Access{[this] { return ZYNSerial(data.monitorPoint); },
           [this](const ZYNSerial& next) { return data.monitorPoint = next, true; }});
  x(set.temperature.chart, Access{[this] {
                                    return TemperatureCurves{listPoints(rising_), listPoints(falling_), isHysteresis()};
                                  },
                                  [=, this](const TemperatureCurves& next) {
                                    tell(CurveStep::replacing);
                                    assignNew(rising_, next.rising);
                                    assignNew(falling_, next.falling);
                                    data.hysteresis = next.hysteresis;
                                    tell(CurveStep::replaced);
                                    return true;
                                  }});
}

void PRJTransientP::exchangeTime(zyndata::Exchange& x, TransientAttributeDataSet& set) {
  zyndata::AttributeResolver* const resolver = set.getAttributeResolver();
  const auto tell = [=, this](CurveStep step) {
    if (resolver) resolver->notifyCurve(*this, true, step);
  };
  x(set.time.timeUnit, data.timeUnit);
  x(set.time.activateTime, activationRow(data.activation, &Activation::byTime));
  x(set.time.type, data.profile);
  x(set.time.overlap, data.overlap);
  x(set.time.periodic, data.periodic);
  x(set.time.tStart, Access{[this] { return getStartTime(); }});
  x(set.time.tEnd, Access{[this] { return getEndTime(); }});
  x(set.time.profileChart, Access{[this] { return profile_; },
                                  [=, this](const OrderedCurve& next) {
                                    tell(CurveStep::replacing);
                                    replaceProfile(next);
                                    tell(CurveStep::replaced);
                                    return true;
                                  }});
}

void PRJTransientP::exchangeSelected(zyndata::Exchange& x, zyndata::TransientTimeProperties& set) {
  x(set.subFunctionType, Access{[this] {
                                  const PRJTransientSubFunction* const selected = getSelected();
                                  return selected ? selected->getKind() : TransientSubFuncTypeEnum::none;
                                },
                                [this](uint32_t kind) { return changeKind(kind); }});
  x(set.reciprocalOfTimeUnit, Access{[this] {
                                       const PRJTransientSubFunction* const selected = getSelected();
                                       return selected ? selected->getRateUnit() : 0;
                                     },
                                     [this](uint32_t unit) {
                                       PRJTransientSubFunction* const selected = getSelected();
                                       if (!selected || !selected->hasRate()) return false;
                                       return selected->setRateUnit(unit), true;
                                     }});
  for (unsigned i = 0; i <= static_cast<unsigned>(SubFunctionParameter::rise); ++i) {
    const auto parameter = static_cast<SubFunctionParameter>(i);
    x(set[parameter], Access{[=, this] {
                               const PRJTransientSubFunction* const selected = getSelected();
                               return HeldParameter{selected ? selected->getParameter(parameter) : std::nullopt};
                             },
                             [=, this](const HeldParameter& next) {
                               PRJTransientSubFunction* const selected = getSelected();
                               return selected && next.value && selected->setParameter(parameter, *next.value);
                             }});
  }
}
