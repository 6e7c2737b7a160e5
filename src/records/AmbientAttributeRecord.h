/*
 * Defines the plain record of an ambient attribute, in which values stand beside the units they
 * are shown in. `initAmbientRecord` resets it and fills the units through the table at its end.
 */
#pragma once

#include <array>

#include "records/AttributeRecord.h"

// Order and width of the members are part of the exchange format. The size check below notices a
// member that is added or widened, but not two of equal size that change places.
struct AmbientAttributeRecord {
  static constexpr std::size_t speciesCount = 15;
  struct WindComponent {
    float value = 0;
    uint32_t unit = 0;
  };

  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  float pressure = 0;  // beyond that of the model
  uint32_t pressureUnit = 0;
  float temperature = 35;
  uint32_t temperatureUnit = 0;
  float turbulentKineticEnergy = 1e-10f;
  uint32_t turbulentKineticEnergyUnit = 0;
  float turbulentDissipation = 1e-10f;
  uint32_t turbulentDissipationUnit = 0;
  float heatTransferCoefficient = 0;
  uint32_t heatTransferCoefficientUnit = 0;
  std::array<WindComponent, 3> wind;
  // One unit field serves all fifteen values.
  std::array<float, speciesCount> concentrations{};
  uint32_t concentrationUnit = 0;
  float radiantTemperature = 35;
  uint32_t radiantTemperatureUnit = 0;
  uint32_t solarActive = 0;
  EntityRecord ambientTransient, radiantTransient;

  // Both temperatures share slot 4. The wind is absent, since a pointer to a member cannot name an
  // element of an array; `initAmbientRecord` sets its units.
  static constexpr UnitField<AmbientAttributeRecord> units[] = {
      {&AmbientAttributeRecord::pressureUnit, 13},
      {&AmbientAttributeRecord::temperatureUnit, 4},
      {&AmbientAttributeRecord::turbulentKineticEnergyUnit, 30},
      {&AmbientAttributeRecord::turbulentDissipationUnit, 31},
      {&AmbientAttributeRecord::heatTransferCoefficientUnit, 19},
      {&AmbientAttributeRecord::concentrationUnit, 44},
      {&AmbientAttributeRecord::radiantTemperatureUnit, 4}};
};
static_assert(sizeof(AmbientAttributeRecord) == 304);  // the host exchanges it as it lies in memory

// With the temperature and the heat transfer coefficient that the product configuration sets.
AmbientAttributeRecord& initAmbientRecord(AmbientAttributeRecord& record, const char* name,
                                          const UnitSettings* units = nullptr);
