/*
 * Shows the file name in a group ahead of the base's settings, and makes it read-only from
 * construction on.
 */
#include "hostdata/PowerMapDataSet.h"

namespace zyndata {

PowerMapDataSet::PowerMapDataSet(AttributeResolver* resolver) : Cloned(resolver) {
  fileName.visibility = Visibility::readOnly;
}
PowerMapDataSet::~PowerMapDataSet() = default;

void PowerMapDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_, fileName);
  LocationDataSet::fillPropertySheet(sheet);
}

}  // namespace zyndata
