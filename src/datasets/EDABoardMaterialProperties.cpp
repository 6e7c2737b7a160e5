/*
 * Creates a board's overall material values with their units inside the owner's data set and lists
 * the values for searching. Both parts count ids from one base.
 */
#include "datasets/EDABoardMaterialProperties.h"

namespace zyndata {

// The base id itself is not used: with 163, the settings take 164 to 170. Each unit is declared
// before the numbers that refer to it, and members are created in that order.
EDABoardMaterialProperties::EDABoardMaterialProperties(DataSet& owner, unsigned baseId)
    : conductivityUnit(owner, baseId + 3),
      inPlaneConductivity(owner, baseId + 1, "inPlaneConductivity", conductivityUnit, atLeast(0)),
      normalConductivity(owner, baseId + 2, "normalConductivity", conductivityUnit, atLeast(0)),
      specificHeatUnit(owner, baseId + 4),
      specificHeat(owner, baseId + 5, "specificHeat", specificHeatUnit),
      densityUnit(owner, baseId + 6),
      density(owner, baseId + 7, "density", densityUnit) {
  for (Number* const value : {&inPlaneConductivity, &normalConductivity, &density, &specificHeat}) {
    value->setForceChanged(true);
  }
}

void EDABoardMaterialProperties::appendFindProperties(FindProperties& list, unsigned baseId) {
  // The offsets are those of the constructor, so they must change together. The units have no row.
  static constexpr FindRow rows[] = {{"inPlaneConductivity", 1, findIn<ConductivityUnit>},
                                     {"normalConductivity", 2, findIn<ConductivityUnit>},
                                     {"specificHeat", 5, findIn<SpecificHeatUnit>},
                                     {"density", 7, findIn<DensityUnit>}};
  zyndata::appendFindProperties(list, rows, baseId);
}

}  // namespace zyndata
