// A setting as its user reads it, and a curve as its user sees it.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "data/GraphCurve.h"

inline std::string textOf(const zyndata::Property& setting) {
  std::string text;
  setting.getValueString(text);
  return text;
}

inline std::vector<std::pair<double, double>> pointsOf(const zyndata::GraphCurve& curve) {
  std::vector<std::pair<double, double>> points;
  for (const auto& point : curve.getPoints()) points.emplace_back(point->getX(), point->getY());
  return points;
}
