// A part that carries the ambient of the air that flows in through it, and no other attribute. Its `attachRules` list
// {AttributeType::ambient, "ambient", Scope::object, ownSettingOnly}: users choose it among the part's own settings.
#pragma once

#include "data/DataChangeRecord.h"
#include "model/AttributeField.h"
#include "smartparts/GOGenericObject.h"

class PRJAmbientP;

inline constexpr uint8_t ownSettingOnly = 0xFF;  // of an AttachRule: not offered among the common attachments

template <class Base>
class PartWithAmbient : public Base {
 public:
  using Base::Base;

  bool attachAttribute(Interface::IProperty& attribute, int face = 0) override {
    if (attribute.getTypeCode() != AttributeType::ambient || !Base::attachAttribute(attribute, face)) return false;
    ambientChanged();
    return true;
  }
  bool detachAttribute(uint32_t type, int face = 0) override {
    if (type != AttributeType::ambient || !Base::detachAttribute(type, face)) return false;
    ambientChanged();
    return true;
  }
  Interface::IProperty* getAttribute(uint32_t type, int face = 0) const override {
    return type == AttributeType::ambient && face == 0 ? Base::getAttribute(type) : nullptr;
  }
  template <class A = PRJAmbientP>
  A* getAmbient() const {
    return this->template getAttributeAs<A>(AttributeType::ambient);
  }

 protected:
  virtual void ambientChanged() {}
  EntityRecord getAmbientIdentity() const { return identityOf(getAttribute(AttributeType::ambient)); }
  void exchangeAmbient(zyndata::Exchange& x, zyndata::AttachmentProperty& setting) {
    x(setting, attributeField(*this, setting), zyndata::Change::geometry);
  }
};
