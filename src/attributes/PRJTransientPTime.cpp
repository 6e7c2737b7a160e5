// The multiplier of a transient at a time, and its charts.
#include <algorithm>
#include <cmath>

#include "attributes/PRJTransientP.h"
#include "base/NearlyEqual.h"
#include "datasets/TransientTimeCurveDataSet.h"

namespace {

// These are factors, so the slack grows with the time: at 100 they reach up to 100.001 and down to
// 99.99, and at 0 there is none.
constexpr double justAbove = 1.00001, justBelow = 0.9999;

bool isWithin(double time, double start, double end) { return atLeastNearly(time, start) && atLeastNearly(end, time); }

// Sorting has to come first, as std::unique drops only equal neighbours. Times that are merely
// close both stay.
void sortUnique(std::vector<double>& times) {
  std::ranges::sort(times);
  times.erase(std::unique(times.begin(), times.end()), times.end());
}

// Both ends are included, which makes steps + 1 times: from 0 to 10 in 500 steps gives 501 times,
// 0.02 apart.
void appendSteps(std::vector<double>& times, double start, double end, int steps) {
  for (int i = 0; i <= steps; ++i) times.push_back(start + i * (end - start) / steps);
}

}  // namespace

// With a profile the ends are its first and last point, so callers need one that is not empty.
float PRJTransientP::getStartTime() const { return isProfile() ? profile_.at(0).x : start_; }
float PRJTransientP::getEndTime() const { return isProfile() ? profile_.at(profile_.size() - 1).x : end_; }
float PRJTransientP::getPeriod() const { return isProfile() ? getEndTime() - getStartTime() : period_; }

bool PRJTransientP::isInsideDefinedRange(float time) const {
  if (isProfile()) {
    // The start is left out and the end is let in: for a profile from 10 to 20, a time of 10 is
    // outside and 20 is inside. foldTime relies on this. The check for an empty profile must stand
    // before the calls for its ends.
    return !profile_.empty() && time > getStartTime() * justAbove && time <= getEndTime() * justAbove;
  }
  return std::ranges::any_of(functions_, [time](const auto& function) { return function->isInRange(time); });
}

float PRJTransientP::evaluate(float time) const {
  const float folded = foldTime(time);
  return isProfile() ? evaluateProfile(folded) : evaluateFunctions(folded, time);
}

// A time at the very start counts as one at the end of the period before.
float PRJTransientP::foldTime(float time) const {
  const float start = getStartTime(), period = getPeriod(), middle = (start + getEndTime()) * 0.5f;
  if (!isPeriodic() || !(period > 0)) return time;
  constexpr int mostShifts = 11;
  // std::fmod keeps the sign, so a time before the start lands below it and is moved up by the
  // loop. With a range and period of 0 to 10, 23 becomes 3, -3 becomes 7, and 20 becomes first 0
  // and then 10, because the start is not inside.
  auto folded = static_cast<float>(start + std::fmod(static_cast<double>(time - start), period));
  // The number of shifts is limited because a time in a gap between functions never gets inside:
  // it would go up and down by one period for ever.
  for (int i = 0; i < mostShifts && !isInsideDefinedRange(folded); ++i) folded += folded > middle ? -period : period;
  return folded;
}

float PRJTransientP::evaluateProfile(float time) const {
  if (profile_.size() < 2) return 0;
  const CurvePoint first = profile_.at(0), last = profile_.at(profile_.size() - 1);
  if (time < first.x || nearlyEqual(time, first.x)) return first.y;
  if (time > last.x || nearlyEqual(time, last.x)) return last.y;
  // The returns above leave only times between the first and the last point, so there is a point
  // on either side. Between (0, 1) and (10, 3), time 4 gives 1 + 2 * 4 / 10 = 1.8.
  const std::size_t next = profile_.positionOf(time);
  const CurvePoint a = profile_.at(next - 1), b = profile_.at(next);
  return a.y + (b.y - a.y) * (time - a.x) / (b.x - a.x);
}

// `asked` is the time before it was folded.
float PRJTransientP::evaluateFunctions(float time, float asked) const {
  const bool adds = data.overlap == 0, multiplies = data.overlap == 1;
  // The neutral value is where a sum or a product begins. It is also the answer without functions
  // or outside the range, so there a product gives 1 and not 0. Any other overlap code combines
  // nothing and stays at 0.
  const float neutral = multiplies ? 1 : 0;
  if (functions_.empty()) return neutral;
  if (!isPeriodic() && (asked < start_ * justBelow || asked > end_ * justAbove)) return neutral;

  bool any = false;
  const auto combine = [&](float sum, auto counts) {
    for (const auto& function : functions_) {
      if (!counts(*function)) continue;
      any = true;
      // Once the limit is reached, further functions are passed over, so a later small factor
      // cannot bring the product down again. They still count for `any`.
      if (!(std::abs(sum) < largestMultiplier)) continue;
      if (adds) sum += function->evaluate(time);
      if (multiplies) sum *= function->evaluate(time);
      sum = clampTransientValue(sum);
    }
    return sum;
  };
  float value = combine(neutral, [time](const auto& function) { return function.isInRange(time); });
  // In a gap between functions a product is 0, although nothing was multiplied; without this line
  // it would stay at 1.
  if (multiplies && !any) value = 0;
  if (!nearlyEqual(time, start_)) return value;
  // No function is in range at its own start, so those that begin with the multiplier count there.
  return combine(multiplies ? neutral : value,
                 [this](const auto& function) { return nearlyEqual(function.getTStart(), start_); });
}

std::vector<double> PRJTransientP::collectKeyTimes() const {
  // The ends of each function go in as they are, because even steps would miss the exact time of a
  // jump.
  std::vector<double> times{getStartTime(), getEndTime()};
  for (const auto& function : functions_) times.insert(times.end(), {function->getTStart(), function->getTEnd()});
  sortUnique(times);
  return times;
}

std::vector<TimePoint> PRJTransientP::sampleChart() const {
  if (functions_.empty()) return {};
  constexpr int morePeriods = 4;
  // A periodic chart begins at 0 and not at the start time, and evaluate folds each time into the
  // range. With a range of 5 to 15 and a period of 10, the part from 0 to 5 shows what happens
  // from 10 to 15.
  const double start = isPeriodic() ? 0 : getStartTime();
  const double end = isPeriodic() ? getEndTime() - getStartTime() : getEndTime();
  std::vector<double> times = isPeriodic() ? collectWindowKeyTimes(start, end) : collectKeyTimes();
  appendSteps(times, start, end, isPeriodic() ? 100 : 500);
  sortUnique(times);
  std::vector<TimePoint> samples;
  for (const double time : times) samples.emplace_back(time, evaluate(static_cast<float>(time)));
  return isPeriodic() ? continuePoints(samples, end - start, morePeriods) : samples;
}

std::vector<TimePoint> PRJTransientP::profilePoints() const {
  std::vector<TimePoint> points;
  points.reserve(profile_.size());
  for (const auto& [time, multiplier] : profile_.points()) points.emplace_back(time, multiplier);
  return points;
}

// Only the times of these points are used; the 0 beside them is there because the repeating
// helpers work on pairs. A profile that is not periodic gives its two ends whatever the window is.
std::vector<double> PRJTransientP::collectWindowKeyTimes(double start, double end) const {
  std::vector<TimePoint> points;
  if (isProfile() && profile_.empty()) return {};
  if (isProfile()) {
    const TimePoint ends[] = {{getStartTime(), 0}, {getEndTime(), 0}};
    if (!isPeriodic()) return {ends[0].first, ends[1].first};
    if (getPeriod() > 0) points = PeriodicCurve(ends).sample(start, end);
  } else {
    for (const double time : collectKeyTimes()) points.emplace_back(time, 0);
    if (isPeriodic()) {
      points = repeatPoints(points, static_cast<double>(getEndTime()) - getStartTime(), start, end);
    } else {
      std::erase_if(points, [=](const TimePoint& point) { return !isWithin(point.first, start, end); });
    }
  }
  std::vector<double> times;
  for (const TimePoint& point : points) times.push_back(point.first);
  sortUnique(times);
  return times;
}

std::vector<TimePoint> PRJTransientP::sampleWindow(double start, double end) const {
  return isProfile() ? sampleProfileWindow(start, end) : sampleFunctionWindow(start, end);
}

// Outside the profile's own times the multiplier is 0, with a step at either end.
std::vector<TimePoint> PRJTransientP::sampleProfileWindow(double start, double end) const {
  if (!(end > start)) return {};
  // PeriodicCurve only looks at its points. The vector from profilePoints() lives until this
  // statement ends, so the curve must not be kept in a variable beyond it.
  if (isPeriodic()) return PeriodicCurve(profilePoints()).sample(start, end);
  const double first = profile_.at(0).x, last = profile_.at(profile_.size() - 1).x;
  if (profile_.size() < 2 || end < first || start > last) return {{start, 0}, {end, 0}};

  const auto isBefore = [=](const CurvePoint& point) { return !atLeastNearly(point.x, start); };
  const auto isInside = [=](const CurvePoint& point) { return atLeastNearly(end, point.x); };
  const std::span<const CurvePoint> points = profile_.points();
  // Both searches need points in ascending time. From `from` up to `to` lie the points inside the
  // window, its ends included.
  const auto from = std::ranges::partition_point(points, isBefore);
  const auto to = std::ranges::partition_point(from, points.end(), isInside);

  std::vector<TimePoint> samples;
  samples.reserve(static_cast<std::size_t>(to - from) + 4);
  const auto sampleEnd = [&](double time) { samples.emplace_back(time, evaluateProfile(static_cast<float>(time))); };
  // For the points (10, 1) and (20, 3), a window from 5 to 15 gives (5, 0), (10, 0), (10, 1), (15,
  // 2): two points at time 10 make the step. A window from 12 to 14 holds no point and gives the
  // values at its ends, 1.4 and 1.8.
  if (!atLeastNearly(start, first)) {
    samples.insert(samples.end(), {{start, 0}, {first, 0}});
  } else if (from == to || !nearlyEqual(from->x, start)) {
    sampleEnd(start);
  }
  for (const auto& [time, multiplier] : std::span(from, to)) samples.emplace_back(time, multiplier);
  if (!atLeastNearly(last, end)) {
    samples.insert(samples.end(), {{last, 0}, {end, 0}});
  } else if (from == to || !nearlyEqual((to - 1)->x, end)) {
    sampleEnd(end);
  }
  return samples;
}

std::vector<TimePoint> PRJTransientP::sampleFunctionWindow(double start, double end) const {
  if (functions_.empty() || !(end > start)) return {};
  std::vector<double> times = collectWindowKeyTimes(start, end);
  // 1001 even times are added to the key times, so slopes between jumps are followed too.
  appendSteps(times, start, end, 1000);
  sortUnique(times);
  std::vector<TimePoint> samples;
  samples.reserve(times.size());
  for (const double time : times) samples.emplace_back(time, evaluate(static_cast<float>(time)));
  return samples;
}

void PRJTransientP::fillFunctionChart(zyndata::TransientTimeCurveDataSet& chart) const {
  chart.setCurve(sampleChart());
}

void PRJTransientP::fillWindowChart(zyndata::TransientTimeCurveDataSet& chart, double start, double end) const {
  chart.setCurve(sampleWindow(start, end));
}
