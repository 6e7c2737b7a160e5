/*
 * Puts the occupancy's settings on the sheet and lists those by which occupancies can be found,
 * each under the id its field has in the data set.
 */
#include "datasets/OccupancyDataSet.h"

namespace zyndata {

OccupancyDataSet::OccupancyDataSet() : Cloned("Occupancy") {}
OccupancyDataSet::~OccupancyDataSet() = default;

void OccupancyDataSet::fillPropertySheet(PropertySheet& sheet) {
  // The base fills the sheet first; the occupancy's own settings are then appended to
  // attributeData.
  AttributeDataSet::fillPropertySheet(sheet);
  append(attributeData, occupancyLevel, activityLevel, activityLevelValue);
}

void OccupancyDataSet::appendFindProperties(FindProperties& list) {
  static constexpr FindRow rows[] = {{"occupancyLevel", 2178, find<Count>},
                                     {"activityLevelValue", 2180, findIn<PowerUnit>},
                                     {"activityLevel", 2179, find<ActivityLevelEnum>}};
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
