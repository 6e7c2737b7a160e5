/*
 * Turns the state of the clustering into text, at its start for the root and later for single
 * layers. Nearly all of it passes through reportClusteringInfo, which asks the environment anew on
 * each call and so drops the text unless reporting is switched on. The statistics of the root are
 * lines separated by commas, while a layer is told as one block of labels and values.
 */
#include "gridding/ClusteringReports.h"

#include <algorithm>
#include <array>
#include <limits>
#include <map>

#include "base/DeveloperLines.h"
#include "base/EnvironmentSetup.h"
#include "base/ModelMessageSink.h"
#include "files/NumberText.h"
#include "gridding/ClusteringArgs.h"
#include "gridding/GridLayer.h"
#include "gridding/GridRun.h"
#include "gridding/RefinementStrategy.h"

void reportClusteringInfo(const std::string& text) {
  if (readEnvironment("ZYNTEST_GRIDDING_REPORT_CLUSTERING_INFO") != "true") return;
  ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::information, 5, text.c_str());
}

StepTime::~StepTime() {
  // The number of exceptions in flight is compared with that at construction, not with zero. A
  // step timed while another exception is already unwinding therefore still reports, and one ended
  // by a new exception doesn't.
  if (std::uncaught_exceptions() > exceptions_) return;
  const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start_;
  reportClusteringInfo(before_ + toString(seconds.count()) + after_);
}

namespace {

using Sizes = std::array<double, 3>;  // by axis

constexpr Sizes allAxes(double size) { return {size, size, size}; }

struct LevelStatistics {
  int objects = 0;
  // Both start at the far end, so that the first record replaces them. The float minimum is the
  // smallest positive normal number, not the most negative one, so the largest size starts just
  // above zero.
  Sizes smallest = allAxes(std::numeric_limits<float>::max()), largest = allAxes(std::numeric_limits<float>::min());

  void add(const RefinementRecord& record) {
    ++objects;
    for (int i = 0; i < 3; ++i) {
      smallest[i] = std::min(smallest[i], record.cellSizes[i]);
      largest[i] = std::max(largest[i], record.cellSizes[i]);
    }
  }
};

std::string listOf(const Sizes& sizes) {
  return toString(sizes[0]) + ',' + toString(sizes[1]) + ',' + toString(sizes[2]);
}

}  // namespace

void reportClustering(const GridSpaceAdaptive& root) {
  // Objects and grids are counted together under the highest level of their record. The map keeps
  // the levels sorted, which gives the highest one below and prints the rows in rising order.
  std::map<int, LevelStatistics> levels;
  for (const RefinementRecord* record : root.objectRecords) levels[record->highestLevel()].add(*record);
  for (const RefinementRecord* record : root.gridRecords) {
    // Flat grids are left out of the statistics; objects are counted whether flat or not.
    if (!record->box.isFlat()) levels[record->highestLevel()].add(*record);
  }
  const RefinementStrategy& strategy = root.strategy;
  // Resolved records aren't in the map, so this is the highest level still wanted, or 0 if nothing
  // is unresolved.
  const int highest = levels.empty() ? 0 : levels.rbegin()->first;
  for (const std::string& line :
       {std::string("--------------Clusetring Stats----------------------"),
        "Num of layers:" + toString(root.args.layers), "Refinement ratio:" + toString(strategy.refinementRatio),
        "Num unresolved objects:" + toString(root.objectRecords.size()),
        "Num resolved objects:" + toString(root.resolvedObjectRecords.size()),
        "Max cell sizes:(" + listOf(strategy.maxCellSize) + ')',
        "Min feat sizes:(" + listOf(strategy.minCellSize) + ')', "Num of layers for full res:" + toString(highest),
        std::string("Layer statistics---------------------------------------------------------------------"),
        std::string("Layer, # objects, min_x, min_y, min_z, max_x, max_y, max_z")}) {
    reportClusteringInfo(',' + line + '\n');
  }
  for (const auto& [level, found] : levels) {
    // Each row begins with a comma, which leaves the first column empty, as in the lines above.
    // Level 2 with 5 objects begins ",2,5," and goes on with the three smallest and the three
    // largest sizes.
    reportClusteringInfo(',' + toString(level) + ',' + toString(found.objects) + ',' + listOf(found.smallest) + ',' +
                         listOf(found.largest) + ",\n");
  }
}

void reportLayer(const GridLayer& layer, bool isLast) {
  if (layer.run.snapshots) layer.run.snapshots->addRecords(layer);
  // Unlike the statistics of the root, these counts put objects and grids together.
  const std::size_t unresolved = layer.objectRecords.size() + layer.gridRecords.size();
  const std::size_t resolved = layer.resolvedObjectRecords.size() + layer.resolvedGridRecords.size();
  std::string text;
  const auto add = [&](const char* label, const std::string& value) { text += label + value + '\n'; };
  add("Level:", toString(layer.layerLevel));
  // The flag becomes an int so that it is written as 1 or 0.
  add("Last layer:", toString(int{isLast}));
  add("layer max:", toString(layer.getMaxRecordLevel()));
  add("Num unresolved objects:", toString(unresolved));
  add("Num resolved objects:", toString(resolved));
  add("Act Num boxes:", toString(layer.boxCount));
  add("Split interrupted:", toString(int{layer.splitInterrupted}));
  add("Defined Fill ratio:", toString(layer.strategy.fillRatio));
  add("Global Fill ratio:", toString(layer.globalFillRatio));
  tellDevelopers(text);
  reportClusteringInfo(text);
}
