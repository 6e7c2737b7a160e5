#include "geometry/PRJRegionCuboid.h"

#include <ostream>

#include "data/DataChangeRecord.h"
#include "datasets/LocationDataSet.h"

void PRJRegionCuboid::fitToObject(PRJTransfObj& object) {
  const ZYNDoubleBox box = object.computeGlobalExtentBox();
  setGlobalSize(box.size(), 1);
  setGlobalPosition(box.lowerCorner());
}

std::ostream& PRJRegionCuboid::print(std::ostream& stream) const {
  return Primitive::print(stream) << "fMeanFlow - " << static_cast<int32_t>(meanFlow_) << '\n';
}

void PRJRegionCuboid::fillDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<zyndata::LocationDataSet*>(&all);
  if (!set) return;
  set->getAttachmentDataSet().fluid.initAttachment(getAttribute(AttributeType::fluid), false);
  Primitive::fillDataSet(all);
}

void PRJRegionCuboid::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                   zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<zyndata::LocationDataSet*>(&next);
  auto* const old = dynamic_cast<zyndata::LocationDataSet*>(&previous);
  if (!now || !old) return;
  if (exchangeAttachment(now->getAttachmentDataSet().fluid, old->getAttachmentDataSet().fluid)) {
    record.addChangedAttribute(AttributeType::fluid);
  }
  Primitive::applyDataSet(next, previous, record);
}
