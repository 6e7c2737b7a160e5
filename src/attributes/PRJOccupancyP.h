// The people in a volume of a room: how many there are and how active, from which their heat follows.
#pragma once

#include <iosfwd>

#include "attributes/RecordAttribute.h"
#include "records/OccupancyAttributeRecord.h"

class PRJOccupancyP : public RecordAttribute<PRJOccupancyP, OccupancyAttributeRecord, AttributeType::occupancy,
                                             &ZYNVisitor::visitPRJOccupancyP> {
 public:
  using RecordAttribute::RecordAttribute;
  static uint32_t startMask(const OccupancyAttributeRecord&) { return thermalAnalysis | hvacMarket; }

  float getOccupancyLevel() const { return data.occupancyLevel; }
  uint32_t getActivityOption() const { return data.activityOption; }
  float getActivityValue() const { return data.activityValue; }
  float getHeatLoad() const;  // W; 0 for an unknown activity

  bool isEqual(const PRJOccupancyP& other) const;  // the unit does not count
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  std::ostream& print(std::ostream& stream) const override;
};
