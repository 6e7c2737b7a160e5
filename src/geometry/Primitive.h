// What every primitive class gets from a line that says what it is: its type code, its visit, its clones with a serial
// of their own, the constructors of its base, and the attributes of its table.
//
//   class PRJRegionCuboid
//       : public Primitive<PRJRegionCuboid, PRJCuboid, TypeCode::regionCuboid, &ZYNVisitor::visitPRJRegionCuboid> {
//    public:
//     static constexpr AttachRule attachRules[] = {{AttributeType::fluid, "fluid"}};
//     static uint32_t startMask() { return currentProductMode().analysis; }  // where no serial was given; or
//     static constexpr uint32_t fixedMask = thermalAnalysis;                 // of every object, whatever it is made of
//     using Primitive::Primitive;
//   };
#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <memory>
#include <type_traits>
#include <typeinfo>

#include "base/Vector3D.h"
#include "data/TypeCode.h"
#include "model/AttachRule.h"
#include "model/PRJTransfObj.h"
#include "model/ZYNVisitor.h"

template <class Self, class Base, uint32_t Type, auto Visit>
class Primitive : public Base {
 public:
  Primitive() { start(true); }
  explicit Primitive(const EntityRecord& record) : Base(record) { start(isNew(record)); }
  explicit Primitive(const ObjectRecord& record) : Base(record) { start(isNew(record.identity)); }
  Primitive(const EntityRecord& record, const Vector3D& position, const Vector3D& size) : Base(record, position, size) {
    start(isNew(record));
  }
  Primitive(const Primitive& other) : Base(other) { fixMask(); }
  Primitive& operator=(const Primitive&) = default;

  uint32_t getTypeCode() const override { return Type; }
  void accept(ZYNVisitor& visitor) override { (visitor.*Visit)(static_cast<Self&>(*this)); }
  std::unique_ptr<PRJTransfObj> clone() const override {
    auto copy = std::make_unique<Self>(static_cast<const Self&>(*this));
    copy->makeNewSerial();
    return copy;
  }
  bool becomeLike(const PRJTransfObj& other) override {
    if constexpr (std::is_copy_assignable_v<Self>) {
      const PRJTransfObj& self = *this;
      if (typeid(self) != typeid(Self) || typeid(other) != typeid(Self)) return false;
      const GridState known = this->grid;
      static_cast<Self&>(*this) = static_cast<const Self&>(other);
      this->grid = known;
      return true;
    }
    return false;
  }

 protected:
  explicit Primitive(const Base& other) : Base(other) { start(false); }  // a copy of what its base holds

  const AttachRule* findAttachRule(uint32_t type) const override {
    const AttachRule* const rule = findOwnRule(type);
    return rule ? rule : Base::findAttachRule(type);
  }
  static const AttachRule* findOwnRule(uint32_t type) {  // in the table of the class alone
    const auto* const end = std::end(Self::attachRules);
    const auto* const rule = std::find_if(std::begin(Self::attachRules), end,
                                          [type](const AttachRule& rule) { return type != 0 && rule.type == type; });
    return rule != end ? rule : nullptr;
  }
  bool attachesByFace() const override {
    return std::any_of(std::begin(Self::attachRules), std::end(Self::attachRules),
                       [](const AttachRule& rule) { return rule.isByFace(); }) ||
           Base::attachesByFace();
  }

 private:
  static bool isNew(const EntityRecord& record) { return record.serial.words[0] == 0; }
  void start(bool isNew) {
    for (const AttachRule& rule : Self::attachRules) this->attachments().addKey(rule.kind);
    if constexpr (requires { Self::startMask(); }) {
      if (isNew) this->setAvailabilityMask(Self::startMask());
    }
    fixMask();
  }
  void fixMask() {
    if constexpr (requires { Self::fixedMask; }) this->setAvailabilityMask(Self::fixedMask);
  }
};
