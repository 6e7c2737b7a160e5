#include "grid/ClusteringReports.h"

#include "base/EnvironmentSetup.h"
#include "base/ModelMessageSink.h"

void reportClusteringInfo(const std::string& text) {
  if (readEnvironment("ZYNTEST_GRIDDING_REPORT_CLUSTERING_INFO") != "true") return;
  ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::information, 5, text.c_str());
}
