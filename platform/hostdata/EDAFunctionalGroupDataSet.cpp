/*
 * Lists the two texts and the value of a functional group in its own group, followed by the
 * location settings.
 */
#include "hostdata/EDAFunctionalGroupDataSet.h"

namespace zyndata {

EDAFunctionalGroupDataSet::EDAFunctionalGroupDataSet(AttributeResolver* resolver) : Cloned(resolver) {}
EDAFunctionalGroupDataSet::~EDAFunctionalGroupDataSet() = default;

void EDAFunctionalGroupDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_, primaryText, secondaryText, value);
  LocationDataSet::fillPropertySheet(sheet);
}

}  // namespace zyndata
