/*
 * Draws the steps between successive times as bars and repeats those inside a selected patch on a
 * second curve. A redraw reads the selection afresh and then tests the steps against the prepared
 * intervals, so refreshIntervals must run before isStepHighlighted.
 */
#include "datasets/TransientSolutionPlot.h"

#include <algorithm>
#include <array>

#include "datasets/TransientTimePatchesDataSet.h"

namespace zyndata {
namespace {

constexpr std::string_view plotName = "TransientSolutionPlotPoints";
constexpr std::string_view highlightedName = "TransientSolutionHighlightedPlotPoints";
constexpr std::size_t largestDrawing = 10'000;  // times; with more, the chart stays empty

}  // namespace

TransientSolutionPlot::TransientSolutionPlot(const TransientTimePatchesDataSet& timePatches, const UnitProxy* timeUnit)
    : timePatches_(timePatches) {
  graph_.setXAxis({"UNSEEN_STRING", timeUnit});
  graph_.setYAxis({"UNSEEN_STRING", timeUnit});
}

void TransientSolutionPlot::setTimes(std::vector<double> times) {
  times_ = std::move(times);
  redraw();
}

void TransientSolutionPlot::redraw() {
  refreshIntervals();
  GraphCurve& plot = graph_.addCurve(plotName, {13, 1});
  GraphCurve& highlighted = graph_.addCurve(highlightedName, {4, 1});
  plot.clearPoints();
  highlighted.clearPoints();
  // Both curves are emptied before this exit, so no earlier drawing stays behind.
  if (times_.empty() || times_.size() > largestDrawing) return;

  for (std::size_t i = 0; i + 1 < times_.size(); ++i) {
    // Times 0, 2 and 5 give a bar 2 high from 0 to 2 and one 3 high from 2 to 5.
    const double start = times_[i], end = times_[i + 1], length = end - start;
    const std::array<std::pair<double, double>, 4> bar{{{start, 0}, {start, length}, {end, length}, {end, 0}}};
    plot.appendPoints(bar);
    if (isStepHighlighted(start, end)) highlighted.appendPoints(bar);
  }
  plot.appendPoint(times_.back(), 0);
  plot.sortPoints();
  highlighted.sortPoints();
}

GraphCurve* TransientSolutionPlot::getPlotCurve() const { return graph_.findCurve(plotName); }
GraphCurve* TransientSolutionPlot::getHighlightedCurve() const { return graph_.findCurve(highlightedName); }

void TransientSolutionPlot::refreshIntervals() {
  intervals_ = timePatches_.getSelectedIntervals();
  std::ranges::sort(intervals_);
  // Carrying the furthest end forward turns (0, 10), (2, 4), (6, 8) into ends 10, 10, 10, so a
  // single lookup is enough even when patches overlap or nest.
  for (std::size_t i = 1; i < intervals_.size(); ++i) {
    intervals_[i].second = std::max(intervals_[i].second, intervals_[i - 1].second);
  }
}

// The last interval that starts no later than the step carries the furthest end of all that do.
// With starts 0, 2, 6 and ends 10, a step from 5 to 7 finds the one at 2 and is highlighted. A
// step across the border of two adjoining patches lies in neither, so it is not.
bool TransientSolutionPlot::isStepHighlighted(double start, double end) const {
  const auto later = std::ranges::partition_point(intervals_, [start](const auto& interval) {
    return start > interval.first || equalNumbers(start, interval.first);
  });
  if (later == intervals_.begin()) return false;
  const double furthest = std::prev(later)->second;
  return end < furthest || equalNumbers(end, furthest);
}

}  // namespace zyndata
