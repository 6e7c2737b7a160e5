/*
 * Puts the concentrations table on the property sheet, resetting the group's members so that a
 * second fill adds no duplicate.
 */
#include "datasets/ConcentrationsDataSet.h"

namespace zyndata {

void ConcentrationsDataSet::fillPropertySheet(PropertySheet& sheet) {
  group_.members = {&table_};
  sheet.addGroup(group_);
}

}  // namespace zyndata
