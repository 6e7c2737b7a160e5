// A thermo-electric cooler as a plain record: what a data sheet says of it.
#pragma once

#include <array>

#include "base/Vector3D.h"
#include "records/AttributeRecord.h"

// The maximum ratings at one temperature of the hot side.
struct TECRating {
  double power, temperatureDifference, current, voltage;  // W, K, A, V
};

struct TECRecord {
  EntityRecord identity;
  double operationalCurrent = 2.5;                    // A
  Vector3D size{0.04, 0.04, 0.0047};                  // metres; z points from the cold side to the hot one
  std::array<double, 2> hotSideTemperatures{25, 50};  // degrees Celsius, the lower one first
  std::array<TECRating, 2> ratings{{{33.4, 68, 3.9, 15.4}, {36.7, 77, 3.9, 16.36}}};
  EntityRecord ceramicMaterial{{{0x3C, 0x3AE84888, 0x19158B63, 0x841CD566}}, "Alumina (Typical)"};
  double ceramicThickness = 0.00075;  // of each of the two plates
  uint32_t lengthUnit = 0, currentUnit = 0, temperatureUnit = 0, powerUnit = 0, voltageUnit = 0,
           temperatureDifferenceUnit = 0;

  static constexpr UnitField<TECRecord> units[] = {
      {&TECRecord::lengthUnit, 0}, {&TECRecord::currentUnit, 57}, {&TECRecord::temperatureUnit, 4},
      {&TECRecord::powerUnit, 5},  {&TECRecord::voltageUnit, 51}, {&TECRecord::temperatureDifferenceUnit, 37}};
};
static_assert(sizeof(TECRecord) == 256);  // the host exchanges it as it lies in memory

inline TECRecord& initTECRecord(TECRecord& record, const char* name, const UnitSettings* units, const Vector3D& size) {
  initRecord(record, name, units);
  record.size = {std::abs(size.x), std::abs(size.y), std::abs(size.z)};
  return record;
}
