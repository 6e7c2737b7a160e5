/*
 * Posts developer texts to the message sink if an environment variable asks for them, among them
 * the duration of a step, measured when its object is destroyed.
 */
#include "grid/ClusteringReports.h"

#include "base/EnvironmentSetup.h"
#include "base/ModelMessageSink.h"
#include "files/NumberText.h"

void reportClusteringInfo(const std::string& text) {
  if (readEnvironment("ZYNTEST_GRIDDING_REPORT_CLUSTERING_INFO") != "true") return;
  ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::information, 5, text.c_str());
}

StepTime::~StepTime() {
  // Stays silent while more exceptions are in flight than `exceptions_` holds.
  if (std::uncaught_exceptions() > exceptions_) return;
  const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start_;
  reportClusteringInfo(before_ + toString(seconds.count()) + after_);
}
