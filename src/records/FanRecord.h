// A fan as a plain record: its shape, which is the part's own, and what its attribute keeps of the air, the power and
// the noise.
#pragma once

#include <array>

#include "base/Vector3D.h"
#include "records/AttributeRecord.h"

struct FanRecord {
  EntityRecord identity;
  uint32_t reserved = 0;
  uint32_t constructionLengthUnit = 0;
  uint32_t fanType = 0;                       // 0 axial, 1 rectangular
  double hubDiameter = 1, outerDiameter = 2;  // metres; of a rectangular fan its lengths along x and y
  double depth = 1;
  uint32_t fanModel = 4;

  uint32_t flowType = 0;  // 0 fixed volume, 1 linear, 2 by the fan curve
  float flowRate = 0.008f;
  uint32_t flowRateUnit = 0;
  float pressure = 45;  // at stagnation
  uint32_t pressureUnit = 0;

  uint32_t swirlType = 1;       // 1 constant speed, 2 dependent on the flow, 3 on the velocity
  uint32_t swirlDirection = 0;  // 0 clockwise, 1 counter-clockwise
  float swirlSpeed = 0;
  uint32_t swirlSpeedUnit = 0;

  float inputPower = 0;  // at nominal speed
  uint32_t inputPowerUnit = 0;
  uint32_t failed = 0;

  uint32_t flowDirection = 0;  // 0 normal, 1 angled, 2 circular, 3 swirl
  std::array<float, 3> direction{0, 0, 1};
  float freeAreaRatio = 1;
  float spreadAngle = 90;  // of a circular jet; angles are in degrees
  uint32_t spreadAngleUnit = 0;
  float operatingPressure = 0;  // set by the project
  float twistAngle = 0;
  uint32_t twistAngleUnit = 0;
  uint32_t primitiveLocation = 0;  // of a deep fan: 0 back, 1 front
  float swirlAngle = 90;
  uint32_t swirlAngleUnit = 0;

  float axisFlowRate = 0.008f;  // the ends of the fan curve
  uint32_t axisFlowRateUnit = 0;
  float axisPressure = 45;
  uint32_t axisPressureUnit = 0;

  uint32_t powerOn = 0;
  EntityRecord baseMaterial, hubMaterial;
  float deratingFactor = 1;  // the speed as a share of the nominal one
  float noise = 0;           // at nominal speed
  EntityRecord transient;

  static constexpr UnitField<FanRecord> units[] = {
      {&FanRecord::constructionLengthUnit, 0}, {&FanRecord::flowRateUnit, 11},  {&FanRecord::pressureUnit, 13},
      {&FanRecord::swirlSpeedUnit, 25},        {&FanRecord::inputPowerUnit, 5}, {&FanRecord::spreadAngleUnit, 3},
      {&FanRecord::twistAngleUnit, 3},         {&FanRecord::swirlAngleUnit, 3}, {&FanRecord::axisFlowRateUnit, 11},
      {&FanRecord::axisPressureUnit, 13}};
};
static_assert(sizeof(FanRecord) == 376);  // the host exchanges it as it lies in memory

// The record of a new fan, as wide as the size along x and as deep as it along z.
FanRecord& initFanRecord(FanRecord& record, const char* name, const UnitSettings* units, const Vector3D& size);
