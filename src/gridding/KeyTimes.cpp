/*
 * Collects the start and end of what changes in time and inserts them into the time steps as key
 * points. The first pass goes in unshifted; a periodic transient then adds copies shifted by whole
 * periods, as far as the steps reach.
 */
#include "gridding/KeyTimes.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "attributes/PRJTransientP.h"
#include "base/ModelMessageSink.h"
#include "grid/PRJGridList.h"
#include "model/PRJTransfObj.h"

KeyTimes keyTimesOf(const PRJTransientP& transient) {
  KeyTimes times{.isPeriodic = transient.isPeriodic(), .period = transient.getPeriod()};
  if (transient.isProfile()) {
    times.functions.push_back({transient.getStartTime(), transient.getEndTime()});
    return times;
  }
  for (const auto& function : transient.getSubFunctions()) {
    times.functions.push_back({function->getTStart(), function->getTEnd()});
  }
  return times;
}

namespace {

constexpr int mostRepetitions = 100'000;

// Whether the period fits into that many seconds in a reasonable number of steps.
bool canRepeat(PRJTransfObj& object, double period, double seconds) {
  // Written this way, the test also refuses a period that is not a number. As for the limit, 20 s
  // with a period of 0.0001 s would make 200,000 repetitions, so the user is warned.
  if (!(period > 0)) return false;
  if (seconds / period <= mostRepetitions) return true;
  const std::string text = "Object <" + object.getPathName() + "> changes in time more than " +
                           std::to_string(mostRepetitions) + " times over. The time steps meet its first period alone.";
  ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::warning, ModelMessageSink::wholeText, text.c_str());
  return false;
}

}  // namespace

void insertKeyTimes(PRJGridList& steps, PRJTransfObj& object, const KeyTimes& times) {
  const auto insertAt = [&](double shift) {  // the list refuses what lies outside
    for (const auto& [start, end] : times.functions) {
      for (const double time : {start + shift, end + shift}) {
        steps.insertKeyPointDefault(&object, static_cast<float>(time));
      }
    }
  };
  insertAt(0);

  const double first = steps.getPosition(0), last = steps.getLastInteriorPosition(), period = times.period;
  if (!times.isPeriodic || times.functions.empty() || !(first < last)) return;
  if (!canRepeat(object, period, last - first)) return;
  const double earliest = std::ranges::min(times.functions, {}, &KeyTimes::Span::start).start;
  const double latest = std::ranges::max(times.functions, {}, &KeyTimes::Span::end).end;
  // The count begins where the latest end can first reach the steps, which may be below zero. For
  // steps from 0 to 35, a function from 8 to 12 and a period of 10, it runs from -1 to 2: the ends
  // fall on 2, 12, 22 and 32, and a start at 38 would be too late. Zero is left out because it is
  // already in.
  for (double k = std::ceil((first - latest) / period); earliest + k * period < last; ++k) {
    if (k != 0) insertAt(k * period);
  }
}
