// The solver's field variables: the solved fields, properties of fluids, results and auxiliary arrays of the grid.
// Model and solver call a variable by its code, and files by its name. Its id is its place among all of them: who walks
// them does it from 1 to `getMaxId()`. Those that settings offer stand in `datasets/VariableNames.h`.
#pragma once

#include <cstdint>
#include <string_view>

// The codes of those that are asked for by name.
namespace SolverVariable {
enum : uint32_t {
  pressure = 1,
  xVelocity,
  yVelocity,
  zVelocity,
  turbulentEnergy,
  turbulentDissipation,
  temperature,
  density = 13,
  viscosity,
  turbulentViscosity,
  generation,
  fieldError,
  block,
  speed,
  xMassFlux,
  yMassFlux,
  zMassFlux,
  xHeatFlux = 24,
  yHeatFlux,
  zHeatFlux,
  meanRadiantTemperature = 28,
  flowAngle,
  totalPressure,
  comfortTemperature,
  draftTemperature,
  saturation,
  meanVote,  // of people on their comfort
  dissatisfied,
  solarVisibility = 65,
  meanAge,  // of the air
  changeIndex,
  qualityIndex1,  // of the air for the first species; those of the others follow
  concentrationError = 73,
  tracer = 75,
  powerDensity = 82,
  visibilityDistance,
  potential = 104,
  meltFraction = 111,
  xConductivity = 120,
  yConductivity,
  zConductivity,
  fluidConductivity
};
}  // namespace SolverVariable

class SolverVariables {
 public:
  // What a variable's flags tell, by bit.
  enum : unsigned {
    variableControlBit = 2,  // it is solved: it has steps, a residual and a termination
    initialValueBit = 10,    // it starts from an initial value
    solverControlBit = 11,   // it is relaxed
    concentrationBit = 12
  };
  static constexpr uint32_t flagMask(unsigned bit) { return 1u << (bit % 32); }

  static constexpr uint32_t noUnitCategory = 71;  // of a variable that does not exist

  static constexpr int getMaxId() { return 210; }
  static constexpr bool isValidId(int id) { return id >= 1 && id <= getMaxId(); }

  // Of a variable that does not exist the name is null, the flags are off and the numbers are 0. So are those that a
  // variable does not have.
  static const char* getNameById(int id);
  static uint32_t getCodeById(int id);
  static uint32_t getCategoryById(int id);   // the number of its auxiliary grid array
  static uint32_t getComponentById(int id);  // 1 x, 2 y, 3 z; 0 for a scalar and a magnitude
  static uint32_t getUnitCategoryById(int id);
  static bool hasFlagById(int id, unsigned bit);

  static int getId(uint32_t code);
  static int getIdByName(std::string_view name);
  static int getIdByCategory(uint32_t category);

  static const char* getName(uint32_t code) { return getNameById(getId(code)); }
  static uint32_t getComponent(uint32_t code) { return getComponentById(getId(code)); }
  static uint32_t getUnitCategory(uint32_t code) { return getUnitCategoryById(getId(code)); }
  static bool hasFlag(uint32_t code, unsigned bit) { return hasFlagById(getId(code), bit); }
  static uint32_t getCodeByName(std::string_view name) { return getCodeById(getIdByName(name)); }

  // The species count from 0. Another variable than a concentration has the index 0, too.
  static uint32_t getConcentrationCode(uint32_t index);
  static uint32_t getConcentrationIndex(uint32_t code);
};
