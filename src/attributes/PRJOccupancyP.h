// The people in a volume of a room: how many there are and how active, from which their heat follows.
#pragma once

#include "attributes/RecordAttribute.h"
#include "model/records/OccupancyAttributeRecord.h"

class PRJOccupancyP : public RecordAttribute<PRJOccupancyP, OccupancyAttributeRecord, AttributeType::occupancy,
                                             &ZYNVisitor::visitPRJOccupancyP> {
 public:
  using RecordAttribute::RecordAttribute;
  static uint32_t startMask(const OccupancyAttributeRecord&) { return thermalAnalysis | hvacMarket; }

  float getHeatLoad() const;  // W; 0 for an unknown activity
};
