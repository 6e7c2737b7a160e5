// An attribute that is built on its plain record: the record is its state, and the class adds a few questions. Records
// of attributes that belong to another attribute have no mask.
//
//   class PRJRadiationP : public RecordAttribute<PRJRadiationP, RadiationAttributeRecord, AttributeType::radiation,
//                                                &ZYNVisitor::visitPRJRadiationP> { ... };
#pragma once

#include <cstdint>

#include "attributes/VisitedAttribute.h"
#include "data/AttributeType.h"
#include "records/AttributeRecord.h"

template <class Self, class Record, uint32_t Type, auto Visit>
class RecordAttribute : public VisitedAttribute<Self, Visit> {
 public:
  static constexpr uint32_t attributeType = Type;

  explicit RecordAttribute(const Record& record) : VisitedAttribute<Self, Visit>(record.identity), data(record) {
    this->setAvailabilityMask(Self::startMask(record));
  }

  uint32_t getTypeCode() const override { return Type; }

  // Takes the values alone: serial, name and availability stay.
  void setFromRecord(const Record& record) {
    data = record;
    this->valuesChanged();
  }
  Record& toRecord(Record& record) const {
    record = data;
    record.identity = this->getIdentity();
    record.reserved = 0;
    if constexpr (requires { record.availabilityMask; }) record.availabilityMask = this->getAvailabilityMask();
    writeReferences(record);
    return record;
  }
  void fillRecord(TypedAttributeRecord& typed) const override {
    Record record;
    typed.type = getTypeCode();
    typed.availabilityMask = this->getAvailabilityMask();
    typed.set(toRecord(record));
  }

  // A class in other products than these, or in those that its record says, hides this with its own.
  static uint32_t startMask(const Record&) { return thermalAnalysis; }

 protected:
  // The mask of a stored record. A new one has no serial: the attribute is for the running product's analysis.
  static uint32_t recordedMask(const Record& record) {
    const bool isStored = record.identity.serial.words[0] != 0;
    return isStored ? maskFromRecord(record.availabilityMask) : currentProductMode().analysis;
  }
  // Puts into the record what follows from something else than `data`: the identities of attached attributes.
  virtual void writeReferences(Record& /*record*/) const {}

  Record data;  // its identity and mask are those that it came with, not the attribute's own
};
