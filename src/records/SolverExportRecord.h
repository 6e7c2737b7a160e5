#pragma once

#include <cstddef>
#include <cstdint>

// Whether and how the solver exports a reduced-order model of the project.
struct SolverExportRecord {
  static constexpr std::size_t fieldCount = 7;

  int32_t mode = 0;        // 0 no export
  int32_t isVhdlFile = 0;  // 1: the file's extension says so
  int32_t format = 0;      // 0 matrices, 1 a unit for co-simulation, 2 a VHDL-AMS model
  char name[256] = {};     // of the file
  float requiredAccuracy = 0.001f;
  float lowerHTC = 1, upperHTC = 10000;  // the range that the model has to hold for, W/(m^2 K)
};
static_assert(sizeof(SolverExportRecord) == 280);  // the host exchanges it as it lies in memory
