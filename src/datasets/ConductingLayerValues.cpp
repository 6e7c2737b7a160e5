#include "datasets/ConductingLayerValues.h"

#include <array>

namespace zyndata {
namespace {

// Both settings have the same keys in every layer; the layer's number tells them apart.
constexpr std::array<std::string_view, 32> layerNumbers = {
    "1",  "2",  "3",  "4",  "5",  "6",  "7",  "8",  "9",  "10", "11", "12", "13", "14", "15", "16",
    "17", "18", "19", "20", "21", "22", "23", "24", "25", "26", "27", "28", "29", "30", "31", "32"};

}  // namespace

ConductingLayerValues::ConductingLayerValues(DataSet& owner, unsigned layer, const UnitProxy* thicknessUnit)
    : thickness(owner, 177 * layer - 2, "layerThickness", thicknessUnit, atLeast(0)),
      coverage(owner, 177 * layer - 1, "layerCoverage", atLeast(0), atMost(100)) {
  thickness.key.qualifier = coverage.key.qualifier = layerNumbers.at(layer - 1);
}

void ConductingLayerValues::addToGroup(Group& group) {
  for (Number* value : {&thickness, &coverage}) {
    if (value->valid) group.members.push_back(value);
  }
}

}  // namespace zyndata
