// The settings with which the solver exports a reduced-order model that holds for any boundary conditions.
#pragma once

#include "data/NumericValue.h"
#include "data/Units.h"
#include "datasets/ModelSetupEnums.h"
#include "datasets/SolverExportDataSet.h"

namespace zyndata {

class BciRomDataSet : public Cloned<BciRomDataSet, SolverExportDataSet> {
 public:
  BciRomDataSet();
  ~BciRomDataSet() override;

  BciRomExportFormatEnum bciRomExportFormat{*this, 1};
  Number requiredAccuracy{*this, 2, "requiredAccuracy", above(0)};
  HeatXFerCoeffUnit coefficientUnit{*this, 5};
  Number lowerHTC{*this, 3, "lowerHTC", coefficientUnit, atLeast(0)};  // the range that the model has to hold for
  Number upperHTC{*this, 4, "upperHTC", coefficientUnit, above(0)};

  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  LogicalGroup export_{"bciRomExport", "BciRom"};
};

}  // namespace zyndata
