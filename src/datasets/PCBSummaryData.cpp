/*
 * Sets up the results that a board reports, groups them for the sheet and lists them for
 * searching. Nothing is calculated here: the values have to be filled in from outside. Both mean
 * heights share one length unit, and both conductivities share one conductivity unit.
 */
#include "datasets/PCBSummaryData.h"

namespace zyndata {

PCBSummaryData::PCBSummaryData(DataSet& owner)
    : powerUnit(owner, 173),
      totalPower(owner, 165, "totalPower", powerUnit),
      summaryLengthUnit(owner, 172, "summaryLengthUnit"),
      topMeanHeight(owner, 166, "topMeanHeight", summaryLengthUnit),
      topPercentageCoverage(owner, 167, "topPercentageCoverage"),
      bottomMeanHeight(owner, 168, "bottomMeanHeight", summaryLengthUnit),
      bottomPercentageCoverage(owner, 169, "bottomPercentageCoverage"),
      conductivityUnit(owner, 174),
      inPlaneConductivity(owner, 170, "inPlaneConductivity", conductivityUnit),
      normalConductivity(owner, 171, "normalConductivity", conductivityUnit) {
  // Marks all ten members, the three units included. A result added to the struct has to be added
  // to this list too, since nothing else here would mark it.
  for (Property* const member : std::initializer_list<Property*>{
           &powerUnit, &totalPower, &summaryLengthUnit, &topMeanHeight, &topPercentageCoverage, &bottomMeanHeight,
           &bottomPercentageCoverage, &conductivityUnit, &inPlaneConductivity, &normalConductivity}) {
    member->setForceChanged(true);
  }
}

// The units are not passed on their own; the numbers that use them hold the link from the
// constructor.
void PCBSummaryData::appendTo(LogicalGroup& group) {
  append(group, totalPower, topMeanHeight, topPercentageCoverage, bottomMeanHeight, bottomPercentageCoverage,
         inPlaneConductivity, normalConductivity);
}

void PCBSummaryData::appendFindProperties(FindProperties& list) {
  // Ids repeat those of the constructor. The two coverages are plain numbers, so they are found
  // without a unit.
  static constexpr FindRow rows[] = {{"totalPower", 165, findIn<PowerUnit>},
                                     {"topMeanHeight", 166, findIn<LengthUnit>},
                                     {"topPercentageCoverage", 167, find<Number>},
                                     {"bottomMeanHeight", 168, findIn<LengthUnit>},
                                     {"bottomPercentageCoverage", 169, find<Number>},
                                     {"inPlaneConductivity", 170, findIn<ConductivityUnit>},
                                     {"normalConductivity", 171, findIn<ConductivityUnit>}};
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
