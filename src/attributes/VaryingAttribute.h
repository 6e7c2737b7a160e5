// An attribute built on its record that can vary in time by a transient. The record names the transient, but the one
// that counts is that which was handed over with it.
#pragma once

#include "attributes/PRJTransientP.h"
#include "attributes/RecordAttribute.h"

template <class Self, class Record, uint32_t Type, auto Visit>
class VaryingAttribute : public RecordAttribute<Self, Record, Type, Visit> {
 public:
  explicit VaryingAttribute(const Record& record, PRJTransientP* transient = nullptr)
      : RecordAttribute<Self, Record, Type, Visit>(record) {
    this->attachments().addKey("transient");
    this->attachTransient(transient);
  }
  void setFromRecord(const Record& record, PRJTransientP* transient = nullptr) {
    RecordAttribute<Self, Record, Type, Visit>::setFromRecord(record);
    this->attachTransient(transient);
  }

 protected:
  void writeReferences(Record& record) const override { record.transient = identityOf(this->getTransient()); }
  // Unless both have one, and these differ.
  bool variesAlike(const VaryingAttribute& other) const {
    const PRJTransientP *const mine = this->getTransient(), *const theirs = other.getTransient();
    return !mine || !theirs || mine->isEqual(*theirs);
  }
};
