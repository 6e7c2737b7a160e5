// What a printed circuit board works out from itself and from its components, for its user to read.
#pragma once

#include "data/DataSet.h"
#include "data/FindProperties.h"

namespace zyndata {

struct PCBSummaryData {
  explicit PCBSummaryData(DataSet& owner);

  PowerUnit powerUnit;
  Number totalPower;
  LengthUnit summaryLengthUnit;
  Number topMeanHeight, topPercentageCoverage, bottomMeanHeight, bottomPercentageCoverage;
  ConductivityUnit conductivityUnit;
  Number inPlaneConductivity, normalConductivity;

  void appendTo(LogicalGroup& group);

  static void appendFindProperties(FindProperties& list);
};

}  // namespace zyndata
