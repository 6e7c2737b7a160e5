#include "gridding/KeyTimes.h"

#include <string>

#include "attributes/PRJTransientP.h"
#include "base/ModelMessageSink.h"
#include "grid/PRJGridList.h"
#include "model/PRJTransfObj.h"

KeyTimes keyTimesOf(const PRJTransientP& transient) {
  KeyTimes times{.isPeriodic = transient.isPeriodic(), .isProfile = transient.isProfile()};
  if (times.isProfile) {
    times.start = transient.getStartTime();
    times.end = transient.getEndTime();
    return times;
  }
  times.period = transient.getPeriod();
  for (const auto& function : transient.getSubFunctions()) {
    times.functions.push_back({function->getTStart(), function->getTEnd()});
  }
  return times;
}

namespace {

constexpr int mostRepetitions = 100'000;

// Whether the period can be repeated up to `last` in a reasonable number of steps.
bool canRepeat(PRJTransfObj& object, float start, float period, float last) {
  if (!(period > 0)) return false;
  if ((static_cast<double>(last) - start) / period <= mostRepetitions) return true;
  const std::string text = "Object <" + object.getPathName() + "> changes in time more than " +
                           std::to_string(mostRepetitions) + " times over. The time steps meet its first period alone.";
  ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::warning, ModelMessageSink::wholeText, text.c_str());
  return false;
}

}  // namespace

void insertKeyTimes(PRJGridList& steps, PRJTransfObj& object, const KeyTimes& times) {
  const float last = steps.getNumPoints() > 0 ? steps.getLastInteriorPosition() : times.start;
  const float period = times.isProfile ? times.end : times.period;
  const auto insert = [&](float time) { steps.insertKeyPointDefault(&object, time); };
  const auto repeat = [&](auto insertAt) {
    if (!times.isPeriodic || !canRepeat(object, times.start, period, last)) return;
    for (int k = 1;; ++k) {
      const float shift = static_cast<float>(k) * period + times.start;
      if (!(shift < last)) return;
      insertAt(shift);
    }
  };

  if (times.isProfile) {
    insert(times.start);
    insert(times.start + times.end);
    repeat(insert);
    return;
  }
  for (const auto& [start, end] : times.functions) insert(start), insert(end);
  repeat([&](float shift) {
    for (const auto& [start, end] : times.functions) {
      for (const float time : {start + shift, end + shift}) {
        if (time < last) insert(time);
      }
    }
  });
}
