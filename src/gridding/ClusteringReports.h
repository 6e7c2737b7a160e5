// What the grid generator tells its developers about a run.
#pragma once

#include <chrono>
#include <exception>
#include <string>
#include <utility>

class GridLayer;
class GridSpaceAdaptive;

// To the model's message sink, when the variable "ZYNTEST_GRIDDING_REPORT_CLUSTERING_INFO" is "true" at that moment.
void reportClusteringInfo(const std::string& text);

// What the clustering starts from: how many objects want which level, and what cells they ask for.
void reportClustering(const GridSpaceAdaptive& root);
// What has become of a layer. Also told to developers, whatever the variable says.
void reportLayer(const GridLayer& layer, bool isLast);

// Reports the seconds that it has lived between two texts, unless an exception ends the step.
//
//   const StepTime time("Gridding time: <", "s >\n");
class StepTime {
 public:
  StepTime(std::string before, std::string after) : before_(std::move(before)), after_(std::move(after)) {}
  StepTime(const StepTime&) = delete;
  StepTime& operator=(const StepTime&) = delete;
  ~StepTime();

 private:
  const std::string before_, after_;
  const std::chrono::steady_clock::time_point start_ = std::chrono::steady_clock::now();
  const int exceptions_ = std::uncaught_exceptions();
};
