// A setting as its user reads it, and a curve as its user sees it.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "data/GraphCurve.h"
#include "data/NodeNameProperty.h"
#include "data/TableProperty.h"

inline std::string textOf(const zyndata::Property& setting) {
  std::string text;
  setting.getValueString(text);
  return text;
}

// What a cell that names a node offers.
inline std::vector<std::string> choicesIn(const zyndata::TableRow& row, std::size_t column) {
  std::uint64_t index;
  std::vector<std::string> names;
  dynamic_cast<zyndata::NodeNamePropertyInterface&>(*row.at(column)).getChoices(index, names);
  return names;
}

inline std::vector<std::pair<double, double>> pointsOf(const zyndata::GraphCurve& curve) {
  std::vector<std::pair<double, double>> points;
  for (const auto& point : curve.getPoints()) points.emplace_back(point->getX(), point->getY());
  return points;
}
