// Racks, cooling units and other recirculation devices as plain records. They share how much air the device moves and
// where its thermostat stands; behind that, each kind has a block of its own.
#pragma once

#include <array>

#include "records/AttributeRecord.h"

struct RecirculationRecord {
  EntityRecord identity;
  uint32_t reserved = 0;
  uint32_t flowType =
      0;  // 0 volume flow, 1 velocity at the supply, 2 linear, 3 by the fan curve; cooling units have more
  float volumeFlowRate = 0.008f;  // the end of the fan curve
  uint32_t volumeFlowRateUnit = 0;
  uint32_t sensorLengthUnit = 0;
  uint32_t secondSensorUnit = 0;  // for the host alone
  std::array<float, 3> thermostatLocation{};
  uint32_t thermostatTransientOnly = 0;  // not 0: the device has a thermostat
  float pressure = 45;                   // the beginning of the fan curve
  uint32_t pressureUnit = 0;
  float operatingPressure = 0;

  static constexpr UnitField<RecirculationRecord> units[] = {{&RecirculationRecord::volumeFlowRateUnit, 11},
                                                             {&RecirculationRecord::sensorLengthUnit, 0},
                                                             {&RecirculationRecord::secondSensorUnit, 0},
                                                             {&RecirculationRecord::pressureUnit, 13}};
};

// How a generic device treats the air that it returns.
struct AirTreatment {
  float flowSpeed = 0;
  uint32_t flowSpeedUnit = 0;
  uint32_t thermalType = 0;  // 0 temperature change, 1 heat, 2 heat exchanger, 3 cooling unit
  float temperatureRise = 0;
  uint32_t temperatureRiseUnit = 0;
  float power = 0;  // given to the air
  uint32_t powerUnit = 0;
  float secondaryTemperature = 0;
  uint32_t temperatureUnit = 0;
  float heatTransferCoefficient = 0;
  uint32_t heatTransferCoefficientUnit = 0;

  uint32_t filtration = 0;
  std::array<float, 15> percentageFiltration{};  // by species

  uint32_t inflowOfPrimaryFluid = 0;
  float inflowVolumeFlowRate = 0;
  uint32_t inflowVolumeFlowRateUnit = 0;
  EntityRecord ambient;  // of that inflow
  EntityRecord fluid;    // on the secondary side of the heat exchanger

  uint32_t secondaryVolumeFlowRateUnit = 0;
  float secondaryVolumeFlowRate = 0;
  uint32_t heatExchangerConfig = 0;  // 0 parallel flow, 1 counter flow
  float thermostatTemperature = 0;
  uint32_t thermostatTemperatureUnit = 0;
  uint32_t temperatureSide = 0;  // 0 control side, else secondary side
  float deadbandTemperature = 1;
  uint32_t deadbandTemperatureUnit = 0;
  uint32_t heatExchangerModel = 1;  // 0 simple, 1 by the logarithmic mean temperature difference
  float maximumPower = 0;
  uint32_t maximumPowerUnit = 0;
  float desiredTemperature = 0;
  uint32_t desiredTemperatureUnit = 0;

  static constexpr UnitField<AirTreatment> units[] = {{&AirTreatment::flowSpeedUnit, 10},
                                                      {&AirTreatment::temperatureRiseUnit, 4},
                                                      {&AirTreatment::powerUnit, 5},
                                                      {&AirTreatment::temperatureUnit, 4},
                                                      {&AirTreatment::heatTransferCoefficientUnit, 19},
                                                      {&AirTreatment::inflowVolumeFlowRateUnit, 11},
                                                      {&AirTreatment::secondaryVolumeFlowRateUnit, 11},
                                                      {&AirTreatment::thermostatTemperatureUnit, 4},
                                                      {&AirTreatment::deadbandTemperatureUnit, 37},
                                                      {&AirTreatment::maximumPowerUnit, 5},
                                                      {&AirTreatment::desiredTemperatureUnit, 4}};
};

struct RecircDevRecord : RecirculationRecord {
  using Base = RecirculationRecord;

  AirTreatment treatment;

  static constexpr std::tuple parts{&RecircDevRecord::treatment};
};
static_assert(sizeof(RecircDevRecord) == 380);  // the host exchanges it as it lies in memory

// What the records of racks and of cooling units both end with. What it is for is the host's business.
struct RecircSharedSettingsBlock {
  uint32_t isOff = 1;
  float temperature = 35;
  uint32_t temperatureUnit = 0;
  float volumeFlowRate = 1.368648f;
  uint32_t volumeFlowRateUnit = 0;
  float temperatureRise = 9.055556f;
  uint32_t temperatureRiseUnit = 0;
  float percentage = 80;

  static constexpr UnitField<RecircSharedSettingsBlock> units[] = {
      {&RecircSharedSettingsBlock::temperatureUnit, 4},
      {&RecircSharedSettingsBlock::volumeFlowRateUnit, 11},
      {&RecircSharedSettingsBlock::temperatureRiseUnit, 37}};
};

struct RackHeat {
  float power = 3000;
  uint32_t powerUnit = 0;
  float temperatureRise = 11.11111f;  // of the air
  uint32_t temperatureRiseUnit = 0;
  float flowPerWatt = 7.551159e-5f;
  uint32_t flowPerWattUnit = 0;

  static constexpr UnitField<RackHeat> units[] = {
      {&RackHeat::powerUnit, 5}, {&RackHeat::temperatureRiseUnit, 37}, {&RackHeat::flowPerWattUnit, 63}};
};

struct RackRecord : RecirculationRecord {
  using Base = RecirculationRecord;

  RackHeat heat;
  RecircSharedSettingsBlock sharedSettings;

  RackRecord() { volumeFlowRate = 0.2265348f, pressure = 124.541f; }
  static constexpr std::tuple parts{&RackRecord::heat, &RackRecord::sharedSettings};
};
static_assert(sizeof(RackRecord) == 160);  // as above

struct CoolingCapacity {
  uint32_t limitType = 0;  // 0 none, 1 fixed, 2 by the capacity curve
  float capacity = 50000;
  uint32_t capacityUnit = 0;
  float requestedPower = 0;  // set by the project
  uint32_t requestedPowerUnit = 0;
  float volumeFlowRate = 1.368648f;
  uint32_t volumeFlowRateUnit = 0;
  float extraValue = 0;  // for the host alone

  static constexpr UnitField<CoolingCapacity> units[] = {{&CoolingCapacity::capacityUnit, 5},
                                                         {&CoolingCapacity::requestedPowerUnit, 5},
                                                         {&CoolingCapacity::volumeFlowRateUnit, 11}};
};

// How the units of a group hold the temperature of the racks. They have to agree in it.
struct CRACTemperatureControlBlock {
  uint32_t inletTemperaturePoint = 0;  // of a rack: 0 the average, 1 at two thirds of its height
  float maximumFlowRate = 1.368648f;
  uint32_t maximumFlowRateUnit = 0;
  float minimumFlowRate = 0.5427396f;
  uint32_t minimumFlowRateUnit = 0;
  float temperature = 25;
  uint32_t temperatureUnit = 0;  // also of the capacity curve

  static constexpr UnitField<CRACTemperatureControlBlock> units[] = {
      {&CRACTemperatureControlBlock::maximumFlowRateUnit, 11},
      {&CRACTemperatureControlBlock::minimumFlowRateUnit, 11},
      {&CRACTemperatureControlBlock::temperatureUnit, 4}};
};

// How a unit holds its own temperature.
struct CRACUnitSettingsBlock {
  float temperatureDrop = 11.11111f;
  uint32_t temperatureDropUnit = 0;
  float maximumFlowRate = 1.368648f;
  uint32_t maximumFlowRateUnit = 0;
  float minimumFlowRate = 0.6843238f;
  uint32_t minimumFlowRateUnit = 0;
  uint32_t setPointLocation = 0;  // 0 supply, 1 return
  float setPoint = 20;
  uint32_t setPointUnit = 0;

  static constexpr UnitField<CRACUnitSettingsBlock> units[] = {{&CRACUnitSettingsBlock::temperatureDropUnit, 37},
                                                               {&CRACUnitSettingsBlock::maximumFlowRateUnit, 11},
                                                               {&CRACUnitSettingsBlock::minimumFlowRateUnit, 11},
                                                               {&CRACUnitSettingsBlock::setPointUnit, 4}};
};

struct CRACUnitRecord : RecirculationRecord {
  using Base = RecirculationRecord;

  CoolingCapacity cooling;
  CRACTemperatureControlBlock temperatureControl;
  CRACUnitSettingsBlock unitSettings;
  RecircSharedSettingsBlock sharedSettings{.temperature = 20};

  CRACUnitRecord() { volumeFlowRate = 1.368648f, pressure = 498.164f; }
  static constexpr std::tuple parts{&CRACUnitRecord::cooling, &CRACUnitRecord::temperatureControl,
                                    &CRACUnitRecord::unitSettings, &CRACUnitRecord::sharedSettings};
};
static_assert(sizeof(CRACUnitRecord) == 232);  // as above

// The records of new devices.
inline RecircDevRecord& initRecirculationDeviceRecord(RecircDevRecord& record, const char* name,
                                                      const UnitSettings* units = nullptr) {
  return initRecord(record, name, units);
}
inline RackRecord& initRackRecord(RackRecord& record, const char* name, const UnitSettings* units = nullptr) {
  return initRecord(record, name, units);
}
inline CRACUnitRecord& initCoolingUnitRecord(CRACUnitRecord& record, const char* name,
                                             const UnitSettings* units = nullptr) {
  return initRecord(record, name, units);
}
