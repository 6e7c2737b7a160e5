// A monitor array as a plain record: the box that it fills with monitor points, and how they are spread in it.
#pragma once

#include <array>

#include "base/Vector3D.h"
#include "records/AttributeRecord.h"

struct MonitorArrayRecord {
  EntityRecord identity;
  uint32_t reserved = 0;
  uint32_t lengthUnit = 0;                 // for the host alone
  std::array<float, 3> size{1, 1, 1};      // metres
  uint32_t distribution = 0;               // 0 at the centres of equal cells, else from face to face
  uint32_t useCounts = 0;                  // 0: from face to face there is a fixed pattern, whatever the counts
  std::array<int32_t, 3> counts{1, 1, 1};  // points along x, y and z

  static constexpr UnitField<MonitorArrayRecord> units[] = {{&MonitorArrayRecord::lengthUnit, 0}};
};
static_assert(sizeof(MonitorArrayRecord) == 92);  // the host exchanges it as it lies in memory

// The record of a new array, which has two points in each direction.
MonitorArrayRecord& initMonitorArrayRecord(MonitorArrayRecord& record, const char* name, const UnitSettings* units,
                                           const Vector3D& size);
