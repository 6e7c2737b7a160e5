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
  // The clone is built anew from type and power alone; a name given to this attribute does not go
  // with it.
  std::unique_ptr<IProperty> clone() const override { return std::make_unique<TestAttribute>(type_, power); }
  PRJEntity& entity() override { return *this; }
  IProperty* asProperty() override { return this; }
  uint32_t getThermalModel() const override { return 2; }
  float getPower() const override { return power; }

  float power;

 private:
  uint32_t type_;
};

// A unit cube with one corner at its origin, with the attributes of a solid.
class TestBlock : public PRJTransfObj {
 public:
  // The constructor adds an attachment key for each rule, and findAttachRule looks rules up by
  // type. The last rule has type 0 and so is there for its key only.
  static constexpr AttachRule attachRules[] = {{AttributeType::surface, "surfacefinish", Scope::finish, notOn(7)},
                                               {AttributeType::radiation, "radiation", Scope::face, notOn(7)},
                                               {AttributeType::thermal, "thermal"},
                                               {AttributeType::material, "material", Scope::inheritable},
                                               {0, "hotaisle"}};

  explicit TestBlock(const std::string& name = "Block", uint32_t type = 1) : type_(type) {
    setName(name.c_str());
    for (const AttachRule& rule : attachRules) attachments().addKey(rule.kind);
  }

  std::unique_ptr<PRJTransfObj> clone() const override {
    auto copy = std::make_unique<TestBlock>(*this);
    // A clone gets a serial of its own unless keepsSerial is set. The flag is copied along, so
    // clones of a clone follow the same choice.
    if (!keepsSerial) copy->makeNewSerial();
    return copy;
  }
  uint32_t getTypeCode() const override { return type_; }
  ZYNDoubleBox getLocalBoundingBox() override { return {0, 1, 0, 1, 0, 1}; }
  // Scales by the ratio of wanted to present extent: from 2 to 3 along x gives a factor of 1.5.
  // The present extent must not be zero along any axis, since it is the divisor.
  void setRelativeSize(const Vector3D& size, int) override {
    const Vector3D now = getRelativeExtentSize(), origin = getRelativeOrigin();
    scaleLocal({size.x / now.x, size.y / now.y, size.z / now.z});
    // The origin was read before scaling and is put back here, so that the block grows from its
    // corner whatever the scaling does to its position.
    moveOriginTo(origin);
  }

  bool keepsSerial = false;  // its clones are no entities of their own

 protected:
  const AttachRule* findAttachRule(uint32_t type) const override {
    for (const AttachRule& rule : attachRules) {
      // Type 0 is excluded, or it would match the rule that has no attribute type.
      if (type != 0 && rule.type == type) return &rule;
    }
    return nullptr;
  }
  bool attachesByFace() const override { return true; }

 private:
  uint32_t type_;
};
