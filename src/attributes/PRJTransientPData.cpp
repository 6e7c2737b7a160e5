// A transient in the sheet.
#include <algorithm>
#include <ranges>
#include <utility>

#include "attributes/ChartOwner.h"
#include "attributes/PRJTransientP.h"
#include "attributes/TransientFunctionRows.h"
#include "data/AttributeResolver.h"
#include "data/Exchange.h"
#include "datasets/TransientAttributeDataSet.h"

using zyndata::Access;
using zyndata::CurveStep;
using zyndata::EntryChange;
using zyndata::SubFunctionEntry;
using zyndata::TemperatureCurves;
using zyndata::TransientAttributeDataSet;

void PRJTransientP::fillDataSet(zyndata::DataSet& all) {
  // Another kind of data set skips this block, yet the base at the end gets the set in either
  // case.
  if (auto* const set = dynamic_cast<TransientAttributeDataSet*>(&all)) {
    zyndata::AttributeResolver* const resolver = set->getAttributeResolver();
    setChartOwner(set->time.profileChart, *this, resolver,
                  [](const PRJTransientP& transient, zyndata::CurveDataSet& chart) { transient.fillTimeChart(chart); });
    setChartOwner(set->temperature.chart, *this, resolver,
                  [](const PRJTransientP& transient, zyndata::CurveDataSet& chart) {
                    // The cast is not checked. It holds because this owner is set on
                    // temperature.chart, which has to be a TransientTempCurveDataSet.
                    transient.fillTemperatureChart(static_cast<zyndata::TransientTempCurveDataSet&>(chart));
                  });
    constexpr int morePeriods = 4;
    const double period = isProfile() ? getPeriod() : end_ - start_;
    std::vector<TimePoint> profile = profilePoints();
    // An empty profile becomes a single point at 0, so the chart still gets a curve. A periodic
    // profile is drawn five times, once as it is and four times more: with points from 0 to 10 the
    // curve runs to 50.
    if (profile.empty()) profile.emplace_back(0, 0);
    set->time.repeatedProfileChart.setCurve(isPeriodic() ? continuePoints(profile, period, morePeriods) : profile);

    if (const PRJTransientSubFunction* const selected = getSelected()) {
      // The selected function is charted by itself in a transient that lives only for this block.
      // It holds a copy, so functions_ stays as it is. The time range has to be refreshed before
      // the chart is filled, because sampleChart takes its ends from there.
      PRJTransientP alone{TransientAttributeRecord()};
      alone.functions_.add(selected->copy());
      alone.refreshTimeRange();
      alone.fillFunctionChart(set->time.subFunctionChart);
    }
    fillFunctionChart(set->time.functionChart);
  }
  PRJProperty::fillDataSet(all);
}

void PRJTransientP::showEach(const std::function<void()>& look) {
  const auto serialOf = [](const auto& function) { return function->getSerial(); };
  showEachOf(selected_.function, functions_ | std::views::transform(serialOf), look);
}

void PRJTransientP::fillTimeChart(zyndata::CurveDataSet& chart) const {
  if (zyndata::UnitEnum* const unit = chart.getGraphProperty().getXAxisUnit()) unit->initValue(data.timeUnit);
  chart.load(profile_.points());
}

namespace {

std::vector<CurvePoint> listPoints(const OrderedCurve& curve) { return {curve.points().begin(), curve.points().end()}; }

// Clearing first makes this a replacement: no old point stays among the new ones.
void assignNew(OrderedCurve& curve, const std::vector<CurvePoint>& points) {
  curve.clear();
  curve.addNew(points);
}

}  // namespace

void PRJTransientP::fillTemperatureChart(zyndata::TransientTempCurveDataSet& chart) const {
  if (zyndata::UnitEnum* const unit = chart.getChart().getXAxisUnit()) unit->initValue(data.temperatureUnit);
  chart.load({listPoints(rising_), listPoints(falling_), isHysteresis()});
}

// The selection is kept as a serial and not as a row, so it still finds its function after rows
// have moved.
PRJTransientSubFunction* PRJTransientP::getSelected() const { return functions_.find(selected_.function); }

// Each entry gets a function built anew from the record, so edits to the entries do not reach
// functions_ until takeEntries brings them back.
std::vector<SubFunctionEntry> PRJTransientP::listEntries() const {
  std::vector<SubFunctionEntry> entries;
  SubFunctionAttributeRecord record;
  for (const auto& function : functions_) entries.push_back(entryOf(makeSubFunction(function->toRecord(record))));
  return entries;
}

void PRJTransientP::appendSubFunctionCopies(std::span<const SubFunctionEntry> entries) {
  for (const SubFunctionEntry& entry : entries) {
    // A row may come without a function, and such a row adds nothing.
    if (entry.function) functions_.add(entry.function->copy());
  }
}

void PRJTransientP::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                 zyndata::DataChangeRecord& record) {
  PRJProperty::applyDataSet(next, previous, record);
  // The base has to apply the data first: the range follows from the functions, and those may just
  // have been replaced.
  refreshTimeRange();
}

// The host hears of each function that comes, goes or gets another row.
void PRJTransientP::takeEntries(const std::vector<SubFunctionEntry>& entries, zyndata::AttributeResolver* resolver) {
  const auto tell = [&](EntryChange what, std::size_t row) {
    if (resolver) resolver->notifyEntry(*this, what, static_cast<unsigned>(row));
  };
  // Removal runs from the last row to the first, so the rows still to be visited keep their
  // numbers.
  for (std::size_t row = functions_.size(); row-- > 0;) {
    const ZYNSerial serial = functions_.at(row)->getSerial();
    if (std::ranges::find(entries, serial, &SubFunctionEntry::serial) != entries.end()) continue;
    // The host is told while the function is still in its row; after removeAt the number would
    // mean another one.
    tell(EntryChange::removing, row);
    functions_.removeAt(row);
  }
  // Rows are settled from the top, so all rows above the present one are final. With A, B in place
  // and B, A wanted, row 0 finds B at place 1 and moves it up; A then stands at place 1 already
  // and is left alone.
  for (std::size_t row = 0; row < entries.size(); ++row) {
    SubFunctionAttributeRecord was, is;
    // Each entry must have a function here, for it is used without a check.
    auto function = makeSubFunction(entries[row].function->toRecord(is));
    const std::size_t place = functions_.placeOf(function->getSerial());
    const PRJTransientSubFunction* const present = functions_.at(place);
    const bool isNew = !present, isSame = present && present->toRecord(was) == is;
    if (isSame && place == row) continue;
    functions_.removeAt(place);
    functions_.insert(row, std::move(function));
    // Only name, range and identity count as a change of the row. A function that merely moved, or
    // that has another coefficient, is replaced without word to the host. `was` stays at its
    // defaults for a new function, so isNew is asked first.
    const bool hasOtherRow = was.start != is.start || was.end != is.end || was.identity != is.identity;
    if (isNew || hasOtherRow) tell(isNew ? EntryChange::added : EntryChange::modified, row);
  }
}

void PRJTransientP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<TransientAttributeDataSet*>(&all)) {
    exchangeTemperature(x, *set);
    exchangeTime(x, *set);
    x(*set, Access{[this] {
                     return TransientFunctionRows{listEntries(), selected_.function};
                   },
                   [=, this](const TransientFunctionRows& next) {
                     // The entries are taken before the selection, which may name a function that
                     // has only just come in.
                     takeEntries(next.entries, set->getAttributeResolver());
                     selected_.function = next.selected;
                   }});
  }
  PRJProperty::exchange(x, all);
}

namespace {

// The activation is two switches in one code.
struct Activation {
  // The codes are 0 for time alone, 1 for temperature alone, 2 for both and 3 for neither.
  bool byTime, byTemperature;

  explicit Activation(uint32_t code) : byTime(code == 0 || code == 2), byTemperature(code == 1 || code == 2) {}
  uint32_t code() const { return byTime ? (byTemperature ? 2 : 0) : (byTemperature ? 1 : 3); }
};

// Gives one switch of the code a row of its own. Both rows refer to the same code and decode it
// afresh on each call, so setting one keeps the other: with code 0, switching temperature on gives
// 2, and switching time off after that gives 1. The code has to outlive the row.
auto activationRow(uint32_t& code, bool Activation::*half) {
  return Access{[&code, half] { return Activation(code).*half; },
                [&code, half](bool on) {
                  // A code above 3 reads as neither switch, but is refused here and not
                  // overwritten, since its meaning would be lost.
                  if (code > 3) return false;
                  Activation next(code);
                  next.*half = on;
                  return code = next.code(), true;
                }};
}

}  // namespace

void PRJTransientP::exchangeTemperature(zyndata::Exchange& x, TransientAttributeDataSet& set) {
  zyndata::AttributeResolver* const resolver = set.getAttributeResolver();
  // The flag tells the host which curve is meant: false for temperature, true in exchangeTime.
  const auto tell = [=, this](CurveStep step) {
    if (resolver) resolver->notifyCurve(*this, false, step);
  };
  x(set.temperature.temperatureUnit, data.temperatureUnit);
  x(set.temperature.activateTemperature, activationRow(data.activation, &Activation::byTemperature));
  x(set.temperature.associateMonitorPoint, Access{[this] { return ZYNSerial(data.monitorPoint); },
                                                  [this](const ZYNSerial& next) { data.monitorPoint = next; }});
  x(set.temperature.chart, Access{[this] {
                                    return TemperatureCurves{listPoints(rising_), listPoints(falling_), isHysteresis()};
                                  },
                                  [=, this](const TemperatureCurves& next) {
                                    // The two calls enclose the whole change, so between them the
                                    // host must expect one branch to be new and the other still
                                    // old or empty.
                                    tell(CurveStep::replacing);
                                    assignNew(rising_, next.rising);
                                    assignNew(falling_, next.falling);
                                    data.hysteresis = next.hysteresis;
                                    tell(CurveStep::replaced);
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
  // Start and end have no setter, since they follow from the profile or from the functions.
  x(set.time.tStart, Access{[this] { return getStartTime(); }});
  x(set.time.tEnd, Access{[this] { return getEndTime(); }});
  x(set.time.profileChart, Access{[this] { return profile_; },
                                  [=, this](const OrderedCurve& next) {
                                    tell(CurveStep::replacing);
                                    replaceProfile(next);
                                    tell(CurveStep::replaced);
                                  }});
}
