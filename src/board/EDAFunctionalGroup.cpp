/*
 * Passes the two texts of a group, its value and the unit of that value between the object and its
 * data set; any other data set goes straight to EDAObject.
 */
#include "board/EDAFunctionalGroup.h"

#include "data/DataChangeRecord.h"
#include "hostdata/EDAFunctionalGroupDataSet.h"

void EDAFunctionalGroup::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::EDAFunctionalGroupDataSet*>(&all)) {
    x(set->primaryText, eda::entered(primaryText, "primaryText"));
    x(set->secondaryText, eda::entered(secondaryText, "secondaryText"));
    x(set->value, value);
    x(set->valueUnit, valueUnit, zyndata::Change::parameter);
  }
  EDAObject::exchange(x, all);
}
