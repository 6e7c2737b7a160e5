// Whether a surface exchanges radiation with others, and how finely it is divided for that. Solids carry it by face.
#pragma once

#include <cstdint>
#include <iosfwd>

#include "attributes/RecordAttribute.h"
#include "records/RadiationAttributeRecord.h"

class PRJRadiationP : public RecordAttribute<PRJRadiationP, RadiationAttributeRecord, AttributeType::radiation,
                                             &ZYNVisitor::visitPRJRadiationP> {
 public:
  using RecordAttribute::RecordAttribute;

  uint32_t getRadiationType() const { return data.radiationType; }
  float getSubSurfTol() const { return data.tolerance; }
  float getMinArea() const { return data.minimumArea; }

  bool isEqual(const PRJRadiationP& other) const;  // units do not count
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  std::ostream& print(std::ostream& stream) const override;
};
