// The settings that a new project starts with, one record for each block. They are those of a new record, but for what
// is changed here.
#pragma once

#include "base/UnitSettings.h"
#include "records/GlobalSettingsRecord.h"
#include "records/GravityRecord.h"
#include "records/GridSmoothRecord.h"
#include "records/ModelDataRecord.h"
#include "records/OverallControlRecord.h"
#include "records/SolverExportRecord.h"
#include "records/TransientControlRecord.h"
#include "records/TurbulenceRecord.h"

// The units that the visibility through smoke is shown in: those that the user prefers, or the base units.
inline void setVisibilityUnits(ModelDataRecord& record, const UnitSettings* units) {
  record.lengthUnit = units ? units->at(0) : 0;
  record.extinctionUnit = record.extinctionInUseUnit = units ? units->at(64) : 0;
}

inline ModelDataRecord& initModelDataRecord(ModelDataRecord& record, const UnitSettings* units) {
  record = {};
  record.solarDay = 1;
  record.solarTime = 0;
  setVisibilityUnits(record, units);
  return record;
}

inline TurbulenceRecord& initTurbulenceRecord(TurbulenceRecord& record) {
  record = {};
  record.type = 0;
  record.multiplier = 0;
  return record;
}

inline GlobalSettingsRecord& initGlobalSettingsRecord(GlobalSettingsRecord& record) {
  record = {};
  record.pressure = 101325;
  return record;
}

inline GravityRecord& initGravityRecord(GravityRecord& record) { return record = {}; }
inline OverallControlRecord& initOverallControlRecord(OverallControlRecord& record) { return record = {}; }
inline SolverExportRecord& initSolverExportRecord(SolverExportRecord& record) { return record = {}; }
inline GridSmoothRecord& initGridSmoothRecord(GridSmoothRecord& record) { return record = {}; }
inline TransientControlRecord& initTransientControlRecord(TransientControlRecord& record) { return record = {}; }
