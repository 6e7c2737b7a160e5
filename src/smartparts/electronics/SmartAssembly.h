// Geometry together with attributes of its own. Users put objects into it as into any assembly. When it is copied, the
// copy gets copies of all attributes that its content uses, so each can be changed without touching the other or the
// attributes of the project. Taken apart, it hands such copies over with the geometry.
//
//   SmartAssembly* lamp = root.addChild(std::make_unique<SmartAssembly>());
//   lamp->addChild(std::move(bulb));
//   lamp->collectAllAttributes();  // from now on the bulb has its heat for itself
//
// The attributes belong to the assembly and go with it, but for those that an object which has left it still uses.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "attributes/AttributeList.h"
#include "attributes/PRJProperty.h"
#include "records/SmartAssemblyRecord.h"
#include "smartparts/SmartPart.h"

class SmartAssembly
    : public SmartPart<SmartAssembly, SmartAssemblyRecord, TypeCode::smartAssembly, &ZYNVisitor::visitSmartAssembly> {
 public:
  static constexpr std::array<AttachRule, 0> attachRules{};

  using SmartPart::SmartPart;
  SmartAssembly() = default;
  SmartAssembly(const SmartAssembly& other);             // with copies of the content and of its attributes
  SmartAssembly& operator=(const SmartAssembly& other);  // they are added to what is here
  ~SmartAssembly() override;

  uint32_t getRepresentedType() const override { return record_.representedType; }
  bool canContainType(uint32_t /*type*/) const override { return record_.representedType != TypeCode::board; }

  // --- The attributes that it keeps for its content

  // Puts copies in place of the attributes that hang on an object in it, and on all below that; each attribute is
  // copied once for the whole assembly. A smart assembly inside this one does the same for its own content.
  void collectAttributes(PRJTransfObj& object);
  void collectAllAttributes();                                        // of all its content
  PRJProperty& addAttribute(std::unique_ptr<PRJProperty> attribute);  // which nothing uses yet

  auto getAttributes() const { return attributes_.all(); }  // in the order in which they came
  PRJProperty* findAttributeBySerial(const ZYNSerial& serial) const { return attributes_.find(serial); }
  PRJProperty* findAttributeByName(std::string_view name, uint32_t type) const;
  void visitAttributes(ZYNVisitor& visitor) const;  // by type

  // Copies of the attributes and an assembly that uses them. What is here stays as it is.
  Pieces decompose() override;

  // --- Its content is what users have put in

  const Children& children() override { return children_; }
  bool hasNoChildren() override { return children_.empty(); }
  uint32_t getNumberOfChildren() override { return static_cast<uint32_t>(children_.size()); }
  uint32_t countPrimitives() override { return 0; }
  bool canResizeInDirection(int /*direction*/) const override { return false; }
  std::ostream& print(std::ostream& stream) const override { return PRJComposite::print(stream); }
  bool getTotalPower(double& power, PowerMemo* memo = nullptr) override;  // the sum of its content
  bool getFixedPower(double& power) override;

 protected:
  const AttachRule* findAttachRule(uint32_t /*type*/) const override { return nullptr; }  // it carries none itself
  void makePrimitives() override {}
  void modelChanged(ObjectRegistry* model) override;

 private:
  AttributeList attributes_;
  PropertyCopies copies_;  // which of them stand for which others
};

// All on which the attributes of an object hang: itself, and the attribute that a fan keeps for its air.
std::vector<PRJEntity*> attachmentHoldersOf(PRJTransfObj& object);

// Puts another one in place of each attribute that hangs on the object or on anything below it and for which the
// function has one. Null: it stays.
using ReplaceAttribute = std::function<Interface::IProperty*(Interface::IProperty& present)>;
void replaceAttributes(PRJTransfObj& object, const ReplaceAttribute& replace);
