// What a board of a board design is made of as a whole, among the settings of the board.
#pragma once

#include "data/DataSet.h"
#include "data/FindProperties.h"

namespace zyndata {

struct EDABoardMaterialProperties {
  EDABoardMaterialProperties(DataSet& owner, unsigned baseId);  // the first setting has the next id

  ConductivityUnit conductivityUnit;
  Number inPlaneConductivity, normalConductivity;
  SpecificHeatUnit specificHeatUnit;
  Number specificHeat;
  DensityUnit densityUnit;
  Number density;

  void setVisible(bool shown) { show(shown, inPlaneConductivity, normalConductivity, density, specificHeat); }

  void showOnly() {
    for (Number* const number : {&inPlaneConductivity, &normalConductivity, &density, &specificHeat})
      number->showOnly();
  }

  static void appendFindProperties(FindProperties& list, unsigned baseId);
};

}  // namespace zyndata
