/*
 * Builds the three conductivities on one shared unit, hands them to a group and lists them for
 * finding. Their ids are offsets from a first id that the caller chooses.
 */
#include "datasets/OrthotropicConductivityProperties.h"

namespace zyndata {

// With firstId 100 the conductivities get the ids 107, 108 and 109, while the unit keeps 10.
OrthotropicConductivityProperties::OrthotropicConductivityProperties(DataSet& owner, unsigned firstId,
                                                                     std::string_view qualifier)
    : unit(owner, 10),
      kX(owner, firstId + 7, "kX", unit, atLeast(0)),
      kY(owner, firstId + 8, "kY", unit, atLeast(0)),
      kZ(owner, firstId + 9, "kZ", unit, atLeast(0)) {
  for (Property* setting : std::initializer_list<Property*>{&unit, &kX, &kY, &kZ}) setting->key.qualifier = qualifier;
}

void OrthotropicConductivityProperties::appendComponents(Group& group) {
  // Adds without clearing, so a caller that fills the same group again has to empty it first. The
  // unit is not added.
  for (Number* component : {&kX, &kY, &kZ}) group.members.push_back(component);
}

void OrthotropicConductivityProperties::appendFindProperties(FindProperties& list, unsigned firstId) {
  constexpr auto find = findIn<ConductivityUnit>;
  // The same offsets as in the constructor; both places have to change together.
  constexpr FindRow rows[] = {{"findkX", 7, find}, {"findkY", 8, find}, {"findkZ", 9, find}};
  zyndata::appendFindProperties(list, rows, firstId);
}

}  // namespace zyndata
