// One Debye term of a material's electromagnetic description. It belongs to its material.
#pragma once

#include <tuple>

#include "attributes/RecordAttribute.h"
#include "records/DebyeAttributeRecord.h"

class PRJDebyeP
    : public RecordAttribute<PRJDebyeP, DebyeAttributeRecord, AttributeType::debye, &ZYNVisitor::visitPRJDebyeP> {
 public:
  using RecordAttribute::RecordAttribute;
  static uint32_t startMask(const DebyeAttributeRecord&) { return emAnalysis; }

  void setFromRecord(const DebyeAttributeRecord& record) {  // its name, too
    data = record;
    setName(std::string(record.identity.getName()).c_str());
  }

  // The very same values; units do not count.
  bool isEqual(const PRJDebyeP& other) const {
    const auto values = [](const DebyeAttributeRecord& r) {
      return std::tie(r.value1, r.value2, r.debyeWord, r.value3, r.value4, r.value5);
    };
    return this == &other || values(data) == values(other.data);
  }
};
