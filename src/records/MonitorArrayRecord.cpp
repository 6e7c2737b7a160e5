/*
 * Sets up a new monitor array: common initialisation first, then the box from absolute extents
 * narrowed to float, then the counts.
 */
#include "records/MonitorArrayRecord.h"

#include <cmath>

MonitorArrayRecord& initMonitorArrayRecord(MonitorArrayRecord& record, const char* name, const UnitSettings* units,
                                           const Vector3D& size) {
  initRecord(record, name, units);
  for (int i = 0; i < 3; ++i) record.size[i] = static_cast<float>(std::abs(size[i]));
  record.counts = {2, 2, 2};
  return record;
}
