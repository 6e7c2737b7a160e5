// The plain records of thermal networks, heat pipes and controllers.
#pragma once

#include <cstdint>

#include "base/EntityRecord.h"

struct NetworkAssemblyRecord {
  EntityRecord identity;
  uint32_t capacitanceUnit = 0, resistanceUnit = 0;
};

struct HeatPipeRecord {
  EntityRecord identity;
  double firstValue = 1, secondValue = 1;
  uint32_t firstUnit = 0, secondUnit = 0;
};

struct ControllerRecord {
  EntityRecord identity;
  uint32_t startingFrequencyIndex = 0;  // among the frequencies of its control
  uint32_t unused = 0;
  uint32_t switchingCriterion = 0;  // another frequency when 0 any, 1 all of its monitor points call for it
};
