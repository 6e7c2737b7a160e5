// A part that is made of one material, which its record names and a setting of its own shows in place of the common
// one:
//
//   class GODie : public PartOfOneMaterial<GODie, DieRecord, &DieRecord::material, TypeCode::die,
//                                          &ZYNVisitor::visitGODie> { ... };
//
// The record may name a material that the project does not have; the part then stands without it.
#pragma once

#include "data/AttachmentProperty.h"
#include "data/DataChangeRecord.h"
#include "smartparts/SmartPart.h"

template <class Self, class RecordType, auto material, uint32_t Type, auto Visit>
class PartOfOneMaterial : public SmartPart<Self, RecordType, Type, Visit> {
  using Part = SmartPart<Self, RecordType, Type, Visit>;

 public:
  using Part::Part;

  Interface::IProperty* getAttachedMaterial() const { return this->getAttribute(AttributeType::material); }
  bool attachAttribute(Interface::IProperty& attribute, int face = 0) override {
    if (!Part::attachAttribute(attribute, face)) return false;
    if (attribute.getTypeCode() != AttributeType::material) return true;
    const bool lackedMaterial = !this->isValid();
    this->record_.*material = attribute.entity().getIdentity();
    if (lackedMaterial && this->isValid()) this->tellModelOfNewShape();
    return true;
  }
  bool offersAttribute(uint32_t type, int face = 0) const override {
    return type != AttributeType::material && Part::offersAttribute(type, face);
  }

 protected:
  bool namesMaterial() const {
    const auto& words = (this->record_.*material).serial.words;
    return words[0] != 0 || words[1] != 0;
  }
  // For the part's `applyDataSet`.
  void exchangeMaterial(zyndata::AttachmentProperty& next, zyndata::AttachmentProperty& previous,
                        zyndata::DataChangeRecord& record) {
    if (!this->exchangeAttachment(next, previous)) return;
    record.addChangedAttribute(AttributeType::material);
    record.markAttached(AttributeType::material, zyndata::Change::parameter);
  }
  void writeReferences(RecordType& record) const override {
    const Interface::IProperty* const attached = getAttachedMaterial();
    if (attached) record.*material = const_cast<Interface::IProperty*>(attached)->entity().getIdentity();
  }
};
