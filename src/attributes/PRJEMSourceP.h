// What excites the fields in a source cuboid. It can refer to a model of the host by its name, and vary in time.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "attributes/VaryingAttribute.h"
#include "records/ElectromagneticAttributeRecords.h"

class PRJEMSourceP : public VaryingAttribute<PRJEMSourceP, EMSourceAttributeRecord, AttributeType::emSource,
                                             &ZYNVisitor::visitPRJEMSourceP> {
 public:
  explicit PRJEMSourceP(const EMSourceAttributeRecord& record, PRJTransientP* transient = nullptr);
  void setFromRecord(const EMSourceAttributeRecord& record, PRJTransientP* transient = nullptr);
  static uint32_t startMask(const EMSourceAttributeRecord&) { return emAnalysis; }

  // The same source. Transients count where both have one.
  bool isEqual(const PRJEMSourceP& other) const;

  std::string getReferenceName() const { return data.referenceName; }

  // What the name resolver says of the reference name: 0 and false without one. The last two ask only a source that
  // refers to a model.
  uint64_t queryName() const;
  uint64_t queryNameAlt() const;
  int64_t queryNameValues(uint64_t& a, uint64_t& b, uint64_t& c) const;
  bool updateName();

 private:
  void setReferenceName(std::string_view name);  // at most 255 characters of it
};
