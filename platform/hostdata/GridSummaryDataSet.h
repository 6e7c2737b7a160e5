// What the application shows of the present grid beside the model.
#pragma once

#include "data/DataSet.h"
#include "data/NumericValue.h"

namespace zyndata {

class GridSummaryDataSet : public Cloned<GridSummaryDataSet, DataSet> {
 public:
  GridSummaryDataSet();
  ~GridSummaryDataSet() override;

  Number totalNoOfCells{*this, 1, "totalNoOfCells"};

  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  LogicalGroup grid_{"gridSummary", "Grid"};
};

}  // namespace zyndata
