// What the electromagnetic solver writes of a region.
#pragma once

#include <array>

#include "attributes/RecordAttribute.h"
#include "records/ElectromagneticAttributeRecords.h"

class PRJEMOutputP : public RecordAttribute<PRJEMOutputP, EMOutputAttributeRecord, AttributeType::emOutput,
                                            &ZYNVisitor::visitPRJEMOutputP> {
 public:
  using RecordAttribute::RecordAttribute;
  static uint32_t startMask(const EMOutputAttributeRecord&) { return emAnalysis; }

  // Words 1 to 13. The record does not carry the second, fifth, tenth and last.
  std::array<uint32_t, 13> getOutputSettings() const {
    return {data.word1, word2_,     data.word3, data.word4,  word5_,      data.word6, data.word7,
            data.word8, data.word9, word10_,    data.word11, data.word12, word13_};
  }
  bool isEqual(const PRJEMOutputP& other) const {
    auto mine = getOutputSettings(), theirs = other.getOutputSettings();
    for (auto* const words : {&mine, &theirs}) (*words)[1] = (*words)[9] = 0;  // which do not count
    return mine == theirs;
  }

 private:
  uint32_t word2_ = 3, word5_ = 1, word10_ = 0, word13_ = 1;
};
