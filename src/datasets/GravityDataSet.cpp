/*
 * Puts the gravity settings on their page and shows those that the chosen type needs. With gravity
 * off, both forms of direction, the magnitude and gravityG are hidden.
 */
#include "datasets/GravityDataSet.h"

namespace zyndata {

GravityDataSet::GravityDataSet(const Host& host) : SettingsPage(host) {}

void GravityDataSet::updateVisibility() {
  const bool acts = gravityType.isNormal() || gravityType.isAngled();
  show(gravityType.isNormal(), gravityDirection);
  show(gravityType.isAngled(), direction);
  show(acts, magnitude);
  // The type is tested as well, because magnitude can stay user specified while gravity is off.
  show(acts && magnitude.isUserSpecified(), gravityG);
}

void GravityDataSet::fillPropertySheet(PropertySheet&) {
  layOutPage(gravityType, gravityDirection, direction, magnitude, gravityG, splitter_);
}

void GravityDataSet::appendFindProperties(FindProperties& list) {
  static constexpr FindRow rows[] = {{"gravityDirectionXN", 8707, find<Number>},
                                     {"gravityDirectionYN", 8708, find<Number>},
                                     {"gravityDirectionZN", 8709, find<Number>}};
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
