/*
 * Repeats points over time and reads values from a curve that does so. repeatPoints fills a window
 * with shifted copies, while continuePoints appends a given number of periods without a window. A
 * PeriodicCurve folds a time into its first period and interpolates there, and its sample puts
 * such values around the points of repeatPoints. The points must ascend in time.
 */
#include "attributes/PeriodicCurve.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/NearlyEqual.h"

namespace {

constexpr double noLimit = std::numeric_limits<double>::infinity();

void appendShifted(std::span<const TimePoint> points, double shift, double low, double high,
                   std::vector<TimePoint>& shifted) {
  for (const auto& [time, value] : points) {
    if (atLeastNearly(time + shift, low) && atLeastNearly(high, time + shift)) {
      shifted.emplace_back(time + shift, value);
    }
  }
}

}  // namespace

std::vector<TimePoint> repeatPoints(std::span<const TimePoint> points, double period, double low, double high) {
  std::vector<TimePoint> repeated;
  if (points.empty() || !(period > 0) || !std::isfinite(low) || !std::isfinite(high)) return repeated;
  const double first = points.front().first;
  // Starting one period early allows for rounding in the division; appendShifted drops what lies
  // before the window. Points at 0 and 4 with period 10 in a window from 12 to 25 give 14, 20 and
  // 24.
  double k = std::floor((low - first) / period) - 1;
  while (repeated.size() < mostRepeatedPoints && atLeastNearly(high, first + k * period)) {
    appendShifted(points, k * period, low, high, repeated);
    if (k + 1 == k) break;  // so far from 0 that no period can be told from the next
    ++k;
  }
  return repeated;
}

std::vector<TimePoint> continuePoints(std::span<const TimePoint> points, double period, int periods) {
  std::vector<TimePoint> continued;
  continued.reserve(points.size() * static_cast<std::size_t>(periods + 1));
  // Where two periods meet, the last point of one and the first of the next share a time, which
  // draws a step if their values differ.
  for (int k = 0; k <= periods; ++k) appendShifted(points, k * period, -noLimit, noLimit, continued);
  return continued;
}

double PeriodicCurve::wrapTime(double time) const {
  const double period = getPeriod();
  if (!(period > 0)) return 0;
  const double rest = std::fmod(time - firstPoint().first, period);
  return firstPoint().first + (rest < 0 ? rest + period : rest);
}

double PeriodicCurve::valueAt(double time) const {
  const double wrapped = wrapTime(time);
  const auto isPassed = [=](const TimePoint& point) {
    // A point at the very time counts as passed, so of two points at one time the later one gives
    // the value.
    return point.first < wrapped || nearlyEqual(point.first, wrapped);
  };
  const auto next = std::ranges::partition_point(points_, isPassed);
  const auto& [x0, y0] = next == points_.begin() ? firstPoint() : *(next - 1);
  const auto& [x1, y1] = next == points_.end() ? lastPoint() : *next;
  return x1 > x0 && !nearlyEqual(x0, x1) ? y0 + (y1 - y0) * (wrapped - x0) / (x1 - x0) : y0;
}

std::vector<TimePoint> PeriodicCurve::sample(double low, double high) const {
  if (points_.size() < 2) return {};
  std::vector<TimePoint> samples = repeatPoints(points_, getPeriod(), low, high);
  samples.insert(samples.begin(), {low, valueAt(low)});
  samples.emplace_back(high, valueAt(high));
  return samples;
}
