/*
 * Puts the cell count, the one setting here, into the group for the grid.
 */
#include "hostdata/GridSummaryDataSet.h"

namespace zyndata {

GridSummaryDataSet::GridSummaryDataSet() = default;
GridSummaryDataSet::~GridSummaryDataSet() = default;

void GridSummaryDataSet::fillPropertySheet(PropertySheet& sheet) { layOut(sheet, grid_, totalNoOfCells); }

}  // namespace zyndata
