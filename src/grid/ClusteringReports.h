// What the grid generator tells its developers about a run.
#pragma once

#include <string>

// To the model's message sink, when the variable "ZYNTEST_GRIDDING_REPORT_CLUSTERING_INFO" is "true" at that moment.
void reportClusteringInfo(const std::string& text);
