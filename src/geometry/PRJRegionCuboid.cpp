/*
 * Carries the fluid of a region between the cuboid and its data set: one method fills the setting,
 * the other exchanges it and records a change if there was one. Both then hand on to Region, but
 * return before that if a data set is of another kind.
 */
#include "geometry/PRJRegionCuboid.h"

#include "data/DataChangeRecord.h"
#include "datasets/LocationDataSet.h"

void PRJRegionCuboid::fillDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<zyndata::LocationDataSet*>(&all);
  if (!set) return;
  set->getAttachmentDataSet().fluid.initAttachment(getAttribute(AttributeType::fluid), false);
  Region::fillDataSet(all);
}

void PRJRegionCuboid::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                   zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<zyndata::LocationDataSet*>(&next);
  auto* const old = dynamic_cast<zyndata::LocationDataSet*>(&previous);
  if (!now || !old) return;
  if (exchangeAttachment(now->getAttachmentDataSet().fluid, old->getAttachmentDataSet().fluid)) {
    record.addChangedAttribute(AttributeType::fluid);
  }
  Region::applyDataSet(next, previous, record);
}
