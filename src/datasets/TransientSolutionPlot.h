// A chart of the steps of a transient solution: a bar for each, as wide and as high as the step is long. Those in a
// selected patch of time are drawn again on a curve of their own. Part of the solution's data set.
#pragma once

#include <utility>
#include <vector>

#include "data/GraphProperty.h"

namespace zyndata {

class TransientTimePatchesDataSet;

class TransientSolutionPlot {
 public:
  TransientSolutionPlot(const TransientTimePatchesDataSet& timePatches, const UnitProxy* timeUnit);
  TransientSolutionPlot(const TransientSolutionPlot&) = delete;
  TransientSolutionPlot& operator=(const TransientSolutionPlot&) = delete;

  void setTimes(std::vector<double> times);  // in seconds; the steps lie between them
  void redraw();                             // the host calls it after a change of the selection

  // Null before the first drawing.
  GraphCurve* getPlotCurve() const;
  GraphCurve* getHighlightedCurve() const;

  void refreshIntervals();
  bool isStepHighlighted(double start, double end) const;  // by the selection as it was last read

 private:
  const TransientTimePatchesDataSet& timePatches_;
  std::vector<double> times_;
  GraphProperty graph_{0, "UNSEEN_STRING"};
  // Of the selected patches, by their start; each with the furthest end up to there.
  std::vector<std::pair<double, double>> intervals_;
};

}  // namespace zyndata
