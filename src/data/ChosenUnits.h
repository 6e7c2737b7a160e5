// In which units the things and the settings of a project show their values: those that it has chosen. A quantity whose
// unit is the base one counts as not chosen.
#pragma once

#include "base/UnitSettings.h"
#include "data/AttributeResolver.h"
#include "data/DataChangeRecord.h"
#include "data/DataSet.h"

namespace zyndata {

// Changes each unit among the settings whose quantity has another one in `chosen` than in `before`, and nothing else:
// what was a change there is none any more.
void chooseUnits(DataSet& settings, const UnitSettings& chosen, const UnitSettings& before = {});

// Loads those that no field holds, so that they always are the project's.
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
