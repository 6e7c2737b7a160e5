// The type codes of attributes, the same in settings, model objects, attributes and records.
#pragma once

#include <cstdint>

namespace AttributeType {

enum : std::uint32_t {
  fluid = 1,
  material,
  surface,
  resistance,
  thermal,
  source,
  transient,
  radiation,
  ambient,
  surfaceExchange,
  gridConstraint,
  transientSubFunction,
  occupancy = 15,
  emOutput,
  emSource,
  circuit,
  circuitElement,
  debye,
  fieldComponent,
  supplyRectangle,
  control,
  controlFrequency
};

// What hangs on faces, each of which can have its own.
constexpr bool hangsOnFaces(std::uint32_t type) {
  return type == surface || type == radiation || type == ambient || type == surfaceExchange;
}

}  // namespace AttributeType
