// The smallest objects and attributes that a model test needs.
#pragma once

#include <memory>
#include <string>
#include <utility>

#include "data/AttributeType.h"
#include "model/GridConstIF.h"
#include "model/IProperty.h"
#include "model/PRJComposite.h"

// An attribute of any type. As a thermal one it has a fixed power.
class TestAttribute : public Interface::IProperty, public PRJEntity {
 public:
  explicit TestAttribute(uint32_t type, float power = 0) : power(power), type_(type) {}

  uint32_t getTypeCode() const override { return type_; }
  void accept(ZYNVisitor&) override {}
  std::unique_ptr<IProperty> clone() const override { return std::make_unique<TestAttribute>(type_, power); }
  PRJEntity& entity() override { return *this; }
  IProperty* asProperty() override { return this; }
  uint32_t getThermalModel() const override { return 2; }
  float getPower() const override { return power; }

  float power;

 private:
  uint32_t type_;
};

// A unit cube with one corner at its origin. It takes materials and thermal attributes.
class TestBlock : public PRJTransfObj {
 public:
  explicit TestBlock(const std::string& name = "Block", uint32_t type = 1) : type_(type) {
    setName(name.c_str());
    for (const AttachKind kind : {AttachKind("material"), AttachKind("thermal"), AttachKind("hotaisle")}) {
      attachments().addKey(kind);
    }
  }

  std::unique_ptr<PRJTransfObj> clone() const override {
    auto copy = std::make_unique<TestBlock>(*this);
    if (!keepsSerial) copy->makeNewSerial();
    return copy;
  }
  uint32_t getTypeCode() const override { return type_; }
  ZYNDoubleBox getLocalBoundingBox() override { return {0, 1, 0, 1, 0, 1}; }

  void setRelativeSize(const Vector3D& size, int) override {
    const Vector3D now = getRelativeExtentSize(), origin = getRelativeOrigin();
    scaleLocal({size.x / now.x, size.y / now.y, size.z / now.z});
    moveOriginTo(origin);
  }

  bool canAttachAttribute(uint32_t type, int face = 0) const override {
    return face == 0 && (type == AttributeType::material || type == AttributeType::thermal);
  }
  bool attachAttribute(Interface::IProperty& attribute, int face = 0) override {
    if (!canAttachAttribute(attribute.getTypeCode(), face)) return false;
    attachments().attach(&attribute.entity(), kindOf(attribute.getTypeCode()), "object");
    return true;
  }
  bool detachAttribute(uint32_t type, int face = 0) override {
    if (!canAttachAttribute(type, face)) return false;
    attachments().detach(kindOf(type), "object");
    return true;
  }
  Interface::IProperty* getAttribute(uint32_t type, int face = 0) const override {
    PRJEntity* const found = canAttachAttribute(type, face) ? attachments().find(kindOf(type), "object") : nullptr;
    return found ? found->asProperty() : nullptr;
  }
  int getAttributeOrigin(uint32_t type, int face = 0) const override {
    if (!getAttribute(type, face)) return 0;
    return attachments().getOrigin(kindOf(type), "object") == AttachOrigin::local ? 3 : 4;
  }
  void setInheritedMaterial(Interface::IProperty* material) override {
    attachments().setInherited(material ? &material->entity() : nullptr, "material", "object");
  }

  bool keepsSerial = false;  // its clones are no entities of their own

 private:
  static AttachKind kindOf(uint32_t type) {
    return type == AttributeType::thermal ? AttachKind("thermal") : AttachKind("material");
  }

  uint32_t type_;
};
