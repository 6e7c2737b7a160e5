// The conductivities of a fluid along x, y and z, in one unit. The fluid's data set holds them.
#pragma once

#include <string_view>

#include "data/DataSet.h"
#include "data/FindProperties.h"
#include "data/NumericValue.h"
#include "data/Units.h"

namespace zyndata {

struct OrthotropicConductivityProperties {
  // The unit has id 10, the conductivities firstId + 7 to 9. The qualifier is a literal.
  OrthotropicConductivityProperties(DataSet& owner, unsigned firstId, std::string_view qualifier = {});
  OrthotropicConductivityProperties(const OrthotropicConductivityProperties&) = delete;
  OrthotropicConductivityProperties& operator=(const OrthotropicConductivityProperties&) = delete;

  void appendComponents(Group& group);
  void setComponentsVisible(bool visible) { show(visible, kX, kY, kZ); }

  // For finding fluids by their conductivities.
  static void appendFindProperties(FindProperties& list, unsigned firstId);

  ConductivityUnit unit;
  Number kX, kY, kZ;
};

}  // namespace zyndata
