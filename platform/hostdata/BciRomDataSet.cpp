/*
 * Lays out the export settings in one group, with the accuracy before the coefficient range.
 */
#include "hostdata/BciRomDataSet.h"

namespace zyndata {

BciRomDataSet::BciRomDataSet() = default;
BciRomDataSet::~BciRomDataSet() = default;

void BciRomDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, export_, bciRomExportFormat, requiredAccuracy, lowerHTC, upperHTC);
}

}  // namespace zyndata
