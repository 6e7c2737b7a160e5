#pragma once

#include <cstdint>

#include "base/EntityRecord.h"

// What a project solves, and which results it stores. A switch is on when its word is 1.
struct ModelDataRecord {
  int32_t solutionType = 0;    // 0 flow and heat, 1 flow alone, 2 conduction alone
  int32_t dimensionality = 1;  // 0: two-dimensional
  int32_t radiation = 0;       // 2: with high accuracy
  int32_t transient = 0;

  int32_t storeMassFluxes = 0;
  int32_t storeHeatFluxes = 0;
  int32_t storeGradT = 0;
  int32_t storeBnAndSc = 0;  // from the two before
  int32_t storePowerDensity = 0;
  int32_t storeVisibilityDistance = 0;

  // How far one sees through smoke. The constants in use follow from their types.
  float maximumVisibilityDistance = 50;  // metres
  uint32_t lengthUnit = 0;
  int32_t extinctionType = 1;        // 0 smouldering, 1 flaming, 2 the user's own
  float extinctionInUse = 7600;      // m^2/kg
  uint32_t extinctionInUseUnit = 0;  // for the host alone
  float ownExtinction = 1;
  uint32_t extinctionUnit = 0;
  int32_t proportionalityType = 0;  // 0 illuminated signs, 1 reflecting ones, 2 the user's own
  float proportionalityInUse = 8;
  float ownProportionality = 1;
  uint32_t visibilityConcentration = 0;  // the species that stands for the smoke

  int32_t tracer = 0;
  int32_t storeMeanRadiantTemperature = 0;

  // The load of the sun.
  int32_t northAxis = 1;  // 1 x, 2 y, 3 z
  float northAngle = 0;   // degrees from that axis
  uint32_t angleUnit = 0;
  float latitude = 0;        // degrees
  int32_t latitudeWord = 0;  // for the host alone
  int32_t solarDay = 0;      // of the year
  float solarTime = 43200;   // seconds after midnight
  uint32_t timeUnit = 0;
  float solarIntensity = 0;  // W/m^2
  uint32_t powerAreaUnit = 0;
  int32_t solarRadiation = 0;

  int32_t storeSurfaceTemperatures = 0;
  int32_t surfaceWord = 1;   // for the host alone
  float cloudiness = 0;      // 0 to 1
  int32_t byCloudiness = 0;  // the intensity follows the clouds
  int32_t jouleHeating = 0;
  int32_t storeLMA = 0;
  float recirculationRatio = 0;
  int32_t calculate = 0;  // the capture index
  int32_t subGroups = 0;
};
static_assert(sizeof(ModelDataRecord) == 43 * 4);  // the host exchanges it as it lies in memory

// One of the fifteen species that the solver can carry.
struct ConcentrationRecord {
  uint32_t number = 0;  // counted from 1
  uint32_t solve = 0;
  EntityRecord fluid{};
  uint32_t reverse = 0;
};
static_assert(sizeof(ConcentrationRecord) == 64);  // the host exchanges it as it lies in memory
