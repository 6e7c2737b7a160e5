/*
 * Joins a conductivity that is constant or follows temperature with one given by direction, under
 * a single type choice. The choices value sets the selector of that type both in a data set and in
 * the find list, so callers have to pass the same value to both.
 */
#include "datasets/FluidConductivityProperties.h"

namespace zyndata {
namespace {

constexpr TemperatureDependentKeys keys{"conductivity",        "conductivityType", "conductivity",
                                        "conductivityCoeff",   "conductivityTref", "findConductivityCoeff",
                                        "findConductivityTref"};

}  // namespace

FluidConductivityProperties::FluidConductivityProperties(DataSet& owner, unsigned firstId, unsigned choices)
    : TemperatureDependentProperties(owner, firstId, keys), directions(owner, firstId, "orthotropic") {
  type.selector = choices;
}

void FluidConductivityProperties::appendTo(LogicalGroup& group) {
  group.members.push_back(&type);
  directions.appendComponents(group);
  group.members.insert(group.members.end(), {&value, &coefficient, &reference});
}

void FluidConductivityProperties::updateVisibility() {
  unsigned chosen = 0;
  // getValue() fills chosen before directional reads it, so the order of these declarators
  // matters. Type 0 shows the value alone, 1 adds coefficient and reference, higher ones show the
  // components, and an unknown type shows none of these.
  const bool known = type.getValue(chosen), directional = chosen > 1;
  show(known && !directional, value);
  show(known && chosen == 1, coefficient, reference);
  directions.setComponentsVisible(known && directional);
}

void FluidConductivityProperties::appendFindProperties(FindProperties& list, unsigned firstId, unsigned choices) {
  const std::size_t first = list.size();
  TemperatureDependentProperties::appendFindProperties(list, firstId, keys);
  // The cast is unchecked: it relies on the base class appending the type first, at the size the
  // list had before.
  static_cast<CVEnum&>(*list[first]).selector = choices;
  if (choices != 0) OrthotropicConductivityProperties::appendFindProperties(list, firstId);
}

}  // namespace zyndata
