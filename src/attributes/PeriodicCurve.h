// A curve over time that repeats after the span from its first point to its last. It only looks at the points, which
// stand in ascending time and outlive it.
#pragma once

#include <cstddef>
#include <span>
#include <utility>
#include <vector>

using TimePoint = std::pair<double, double>;  // seconds, value

class PeriodicCurve {
 public:
  explicit PeriodicCurve(std::span<const TimePoint> points) : points_(points) {}

  const TimePoint& firstPoint() const { return points_.front(); }
  const TimePoint& lastPoint() const { return points_.back(); }
  double getPeriod() const { return lastPoint().first - firstPoint().first; }

  double wrapTime(double time) const;  // into the first period
  double valueAt(double time) const;
  // The points of all repetitions in the window, between the values at its ends; nothing of fewer than two points.
  std::vector<TimePoint> sample(double low, double high) const;

 private:
  std::span<const TimePoint> points_;
};

// What repeated points end at, for a window may hold billions of periods.
inline constexpr std::size_t mostRepeatedPoints = 1'000'000;

// All repetitions of the points that lie in the window, its ends included. Nothing without a period.
std::vector<TimePoint> repeatPoints(std::span<const TimePoint> points, double period, double low, double high);
// The points and as many periods behind them.
std::vector<TimePoint> continuePoints(std::span<const TimePoint> points, double period, int periods);
