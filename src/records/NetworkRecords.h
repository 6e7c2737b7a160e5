// The plain records of thermal networks, heat pipes and controllers.
#pragma once

#include <array>
#include <cstdint>

#include "base/EntityRecord.h"

struct NetworkAssemblyRecord {
  EntityRecord identity;
  uint32_t capacitanceUnit = 0, resistanceUnit = 0;
};

// A resistance between two of its nodes, in K/W. Without a serial: one is not chosen yet.
struct NodePairRecord {
  EntityRecord first, second;
  double resistance = 0;
  uint32_t hasPositions = 0;  // it was stored by the places of its nodes
  std::array<uint32_t, 2> positions{};
};

// A row of the capacitances, in J/K.
struct NodeCapacitanceRecord {
  zynserial node{};
  double capacitance = 0;
  uint64_t isOn = 1;  // so long that no gap follows: undo compares the bytes of thousands of rows
};

struct NetworkNodeRecord {
  uint32_t hasCapacitance = 0;
  double capacitance = 0;  // J/K, kept while it is switched off
  int32_t index = -1;      // in the part that made it
};

struct HeatPipeRecord {
  EntityRecord identity;
  double firstValue = 1, secondValue = 1;
  uint32_t firstUnit = 0, secondUnit = 0;
};

struct ChosenFrequencyRecord {
  zynserial control{}, frequency{};
};

struct ControllerRecord {
  EntityRecord identity;
  uint32_t startingFrequencyIndex = 0;  // among the frequencies of its control
  uint32_t unused = 0;
  uint32_t switchingCriterion = 0;  // another frequency when 0 any, 1 all of its monitor points call for it
};
