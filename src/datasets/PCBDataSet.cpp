/*
 * Joins the board's construction and its summary to the settings inherited from LocationDataSet:
 * the two groups are laid out and filled first, then the base adds its own.
 */
#include "datasets/PCBDataSet.h"

namespace zyndata {

PCBDataSet::PCBDataSet(AttributeResolver* resolver) : Cloned(resolver) {}
PCBDataSet::~PCBDataSet() = default;

void PCBDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_);
  construction.appendTo(constructionData_);
  layOut(sheet, summaryData_);
  summary.appendTo(summaryData_);
  LocationDataSet::fillPropertySheet(sheet);
}

void PCBDataSet::appendFindProperties(FindProperties& list, AttributeResolver* resolver) {
  PCBConstructionData::appendFindProperties(list, resolver);
  PCBSummaryData::appendFindProperties(list);
}

}  // namespace zyndata
