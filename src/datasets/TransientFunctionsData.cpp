/*
 * Keeps one chart for each marked function that could be found, sampled over the solution's whole
 * span. Rebuilding or clearing destroys the charts, so pointers from getCurveDataSets must not be
 * used after that.
 */
#include "datasets/TransientFunctionsData.h"

namespace zyndata {

void TransientFunctionsData::clear() {
  functions_.deleteItems();
  clearCurves();
}

void TransientFunctionsData::buildCurves() {
  clearCurves();
  for (const auto& item : functions_.getItems()) {
    const ZYNSerial serial = static_cast<const EntityListPropertyItem&>(*item).getSerial();
    if (!item->isMarked() || curves_.contains(serial) || !findFunction(serial)) continue;
    auto chart = std::make_unique<TransientTimeCurveDataSet>("UNSEEN_STRING", *overall_.timeUnit, 7);
    // The callback holds this object's address and reads the start and end times when it runs, so
    // a redraw follows a changed span.
    chart->setOwner([this, serial](CurveDataSet& updated) { draw(serial, updated); });
    draw(serial, *chart);
    curves_.emplace(serial, std::move(chart));
  }
}

void TransientFunctionsData::draw(const ZYNSerial& serial, CurveDataSet& chart) const {
  // A function that is gone would sample as no points, and loading those would replace the last
  // curve.
  if (!findFunction(serial)) return;
  chart.load(attributes_.sample(serial, overall_.totalStartTime.value, overall_.totalEndTime.value));
}

std::vector<TransientTimeCurveDataSet*> TransientFunctionsData::getCurveDataSets() const {
  std::vector<TransientTimeCurveDataSet*> charts;
  for (const auto& [serial, chart] : curves_) charts.push_back(chart.get());
  return charts;
}

}  // namespace zyndata
