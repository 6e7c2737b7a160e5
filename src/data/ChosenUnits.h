// The units that a project has chosen. What is new begins with them, and the pages of the project's settings follow
// each choice. Settings are found by their quantity, so no class lists its units. A quantity whose unit is the base one
// counts as not chosen.
#pragma once

#include "base/UnitSettings.h"
#include "data/AttributeResolver.h"
#include "data/DataChangeRecord.h"
#include "data/DataSet.h"

namespace zyndata {

// Changes each unit among the settings whose quantity has another one in `chosen` than in `before`. No other setting
// counts as changed afterwards.
void chooseUnits(DataSet& settings, const UnitSettings& chosen, const UnitSettings& before = {});

// Loads the units that no field of the object has loaded before, so that these always are the project's.
void loadUnits(DataSet& settings, const UnitSettings& chosen);

// Lets a new object or attribute begin with them; `type` is its row in the tables of types. Where nothing was chosen it
// keeps the units of its record.
template <class New, class Type>
void beginWithChosenUnits(New& made, const Type& type, AttributeResolver& project) {
  const UnitSettings chosen = project.getUnitSettings();
  if (chosen == UnitSettings()) return;
  const auto next = type.makeDataSet(&project), previous = type.makeDataSet(&project);
  made.fillDataSet(*next);
  chooseUnits(*next, chosen);
  DataChangeRecord nobodyAsks;
  if (next->isModified()) made.applyDataSet(*next, *previous, nobodyAsks);
}

}  // namespace zyndata
