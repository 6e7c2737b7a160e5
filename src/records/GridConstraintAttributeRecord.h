#pragma once

#include "records/AttributeRecord.h"

// The region beside one face of an object. A cell mode 2 limits the size of the cells, any other their least number.
struct GridInflationRecord {
  uint32_t inflationMode = 0;  // 0 a percentage of the object's extent, 1 a size
  float size = 0;
  uint32_t sizeUnit = 0;
  float percentage = 0;
  uint32_t cellMode = 1;
  float maximumSize = 0;
  uint32_t maximumSizeUnit = 0;
  uint32_t minimumNumber = 0;

  static constexpr UnitField<GridInflationRecord> units[] = {{&GridInflationRecord::sizeUnit, 0},
                                                             {&GridInflationRecord::maximumSizeUnit, 0}};
};

struct GridConstraintAttributeRecord {
  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  uint32_t constraintWord = 0;  // for the host alone
  float minimumSize = 1e-5f;
  uint32_t minimumSizeUnit = 0;
  uint32_t cellMode = 1;  // as above
  float maximumSize = 1;
  uint32_t lengthUnit = 0;  // in which all lengths are shown
  uint32_t minimumNumber = 1;
  GridInflationRecord highSide, lowSide;
  uint32_t hasMinimumSize = 0;

  static constexpr UnitField<GridConstraintAttributeRecord> units[] = {
      {&GridConstraintAttributeRecord::minimumSizeUnit, 0}, {&GridConstraintAttributeRecord::lengthUnit, 0}};
  static constexpr std::tuple parts{&GridConstraintAttributeRecord::highSide, &GridConstraintAttributeRecord::lowSide};
};
static_assert(sizeof(GridConstraintAttributeRecord) == 156);  // the host exchanges it as it lies in memory

inline GridConstraintAttributeRecord& initGridConstraintRecord(GridConstraintAttributeRecord& record, const char* name,
                                                               const UnitSettings* units = nullptr) {
  return initRecord(record, name, units);
}
