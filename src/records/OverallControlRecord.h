#pragma once

#include <cstdint>

// How the solver works as a whole. A switch is on when its word is 1.
struct OverallControlRecord {
  int32_t outerIterations = 500;
  int32_t pressureBlockCorrectionType = 0;
  int32_t temperatureBlockCorrectionType = 0;  // 2: with a variable of its own; 1 is out of use
  int32_t freezeFlow = 0;
  uint32_t errorVariable = 1;  // the code of the variable whose error is stored
  int32_t storeError = 0;
  float freeConvectionVelocity = 0.2f;  // estimated, m/s
  uint32_t freeConvectionVelocityUnit = 0;
  uint32_t spareWord = 0;  // is in use: it chooses the `controlSelector` of all variables
  float fanRelaxation = 1;
  int32_t couplingType = 2;  // 1 segregated conjugate residual, 2 multigrid
  float terminationPrecision = 0;

  // When the temperatures at the monitor points count as settled.
  int32_t monitorPointConvergenceForTemp = 0;
  float requiredAccuracy = 0.5f;  // a temperature difference
  int32_t numberOfIterations = 30;
  float residualThreshold = 10;

  int32_t plateConduction = 0;
  int32_t multiGridDamping = 0;
  int32_t doublePrecisionSolver = 0;
  int32_t networkAssemblyBlockCorrection = 0;
};
static_assert(sizeof(OverallControlRecord) == 80);  // the host exchanges it as it lies in memory
