/*
 * Works out the heat given off by the people in a volume, and compares, exchanges and prints the
 * settings behind it. The heat is not stored: it follows from the activity option, the own value
 * per person and the number of people, so those three are exchanged as changes of power.
 */
#include "attributes/PRJOccupancyP.h"

#include <ostream>

#include "attributes/AttributeDump.h"
#include "base/NearlyEqual.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/OccupancyDataSet.h"

float PRJOccupancyP::getHeatLoad() const {
  // Option 0 takes the user's own value per person, options 1 to 3 a fixed one. Option 2 with 3
  // people gives 300 W.
  const float wattsEach[] = {data.activityValue, 80, 100, 120};
  return data.activityOption < std::size(wattsEach) ? wattsEach[data.activityOption] * data.occupancyLevel : 0;
}

bool PRJOccupancyP::isEqual(const PRJOccupancyP& other) const {
  return data.activityOption == other.data.activityOption &&
         allNearlyEqual(
             {{data.occupancyLevel, other.data.occupancyLevel}, {data.activityValue, other.data.activityValue}});
}

void PRJOccupancyP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::OccupancyDataSet*>(&all)) {
    x(set->occupancyLevel, data.occupancyLevel, zyndata::Change::power);  // in whole people
    x(set->powerUnit, data.activityValueUnit);
    x(set->activityLevelValue, data.activityValue, zyndata::Change::power);
    x(set->activityLevel, data.activityOption, zyndata::Change::power);
  }
  PRJProperty::exchange(x, all);
}

std::ostream& PRJOccupancyP::print(std::ostream& stream) const {
  AttributeDump dump(stream, *this);
  dump.label(1, "fOccupancyLevel= ") << data.occupancyLevel << '\n';
  stream << "    fActivityOption=" << data.activityOption << '\n';
  dump.value(1, "fActivityValue", data.activityValue, data.activityValueUnit);
  dump.rule();
  return stream;
}
