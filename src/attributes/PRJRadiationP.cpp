/*
 * Compares, exchanges and prints a radiation type and two sizes, each with its unit.
 */
#include "attributes/PRJRadiationP.h"

#include <ostream>

#include "attributes/AttributeDump.h"
#include "base/NearlyEqual.h"
#include "data/Exchange.h"
#include "datasets/RadiationDataSet.h"

// The type must match exactly, the sizes nearly. A tolerance of 5 equals one of 5 in another unit,
// since nothing is converted.
bool PRJRadiationP::isEqual(const PRJRadiationP& other) const {
  return data.radiationType == other.data.radiationType &&
         allNearlyEqual({{data.tolerance, other.data.tolerance}, {data.minimumArea, other.data.minimumArea}});
}

void PRJRadiationP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::RadiationDataSet*>(&all)) {
    x(set->surface, data.radiationType);
    x(set->lengthUnit, data.toleranceUnit);
    x(set->subdividedSurfaceTolerance, data.tolerance);
    x(set->areaUnit, data.minimumAreaUnit);
    x(set->minimumAreaConsidered, data.minimumArea);
  }
  // Outside the test, as name and notes go to a data set of any type.
  PRJProperty::exchange(x, all);
}

std::ostream& PRJRadiationP::print(std::ostream& stream) const {
  AttributeDump dump(stream, *this);
  dump.label(1, "RadiationType = ") << data.radiationType << '\n';
  dump.value(1, "SubSurfTol", data.tolerance, data.toleranceUnit);
  dump.value(1, "MinArea", data.minimumArea, data.minimumAreaUnit);
  dump.rule();
  return stream;
}
