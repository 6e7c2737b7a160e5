#include "attributes/PRJOccupancyP.h"

float PRJOccupancyP::getHeatLoad() const {
  const float wattsEach[] = {data.activityValue, 80, 100, 120};
  return data.activityOption < std::size(wattsEach) ? wattsEach[data.activityOption] * data.occupancyLevel : 0;
}
