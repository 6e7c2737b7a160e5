#include "gridding/KeyTimes.h"

#include <algorithm>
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
  if (!(period > 0)) return false;
  if (seconds / period <= mostRepetitions) return true;
  const std::string text = "Object <" + object.getPathName() + "> changes in time more than " +
                           std::to_string(mostRepetitions) + " times over. The time steps meet its first period alone.";
  ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::warning, ModelMessageSink::wholeText, text.c_str());
  return false;
}

}  // namespace

void insertKeyTimes(PRJGridList& steps, PRJTransfObj& object, const KeyTimes& times) {
  const auto insert = [&](double time) { steps.insertKeyPointDefault(&object, static_cast<float>(time)); };
  const double first = steps.getPosition(0), last = steps.getLastInteriorPosition(), period = times.period;
  double earliest = last, latest = first;
  for (const auto& [start, end] : times.functions) {
    insert(start), insert(end);
    earliest = std::min<double>(earliest, start);
    latest = std::max<double>(latest, end);
  }
  if (!times.isPeriodic || !canRepeat(object, period, std::max(last - earliest, latest - first))) return;
  const auto repeat = [&](double shift) {
    for (const auto& function : times.functions) {
      for (const double time : {function.start + shift, function.end + shift}) {
        if (first < time && time < last) insert(time);
      }
    }
  };
  for (int k = 1; earliest + k * period < last; ++k) repeat(k * period);
  for (int k = 1; latest - k * period > first; ++k) repeat(-k * period);
}
