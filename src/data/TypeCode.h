// The type codes of geometry, the same in settings, model objects and records. A class adds its own when code asks for
// it by name.
#pragma once

#include <cstdint>

namespace TypeCode {
enum : std::uint32_t {
  solidCuboid = 1,
  sourceCuboid = 4,
  assembly = 5,
  overallDomain = 10,
  initialSubDomain = 11,
  cutOut = 12,
  monitorPoint = 13,
  regionRectangle = 16,
  regionCuboid = 17,
  cylinder = 22,
  heatSink = 23,
  wirePoint = 18,
  enclosure = 26,
  blockWithHoles = 27,
  networkPart = 32,
  hole = 50,
  networkCuboid = 51,
  heatPipe = 52,
  fanPrimRectangle = 61,
  fixedFlowPrimRectangle = 62,
  extractRectangle = 64,
  supplyRectangle = 65,
  controller = 114
};
}  // namespace TypeCode
