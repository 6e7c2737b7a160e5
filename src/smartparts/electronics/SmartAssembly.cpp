#include "smartparts/electronics/SmartAssembly.h"

#include "smartparts/GOFan.h"

namespace {

// Changes all on which attributes hang in an object and its content. Smart assemblies in it answer for theirs. What was
// made with the attributes of before, or was handed down, follows.
template <class Change, class Inner>
void changeHolders(PRJTransfObj& object, const Change& change, const Inner& changeInner) {
  for (PRJEntity* const holder : attachmentHoldersOf(object)) change(holder->attachments());
  PRJComposite* const composite = object.asComposite();
  if (!composite) return;
  if (auto* const inner = dynamic_cast<SmartAssembly*>(composite)) return changeInner(*inner);
  for (const auto& child : composite->userChildren()) changeHolders(*child, change, changeInner);
  if (auto* const part = dynamic_cast<GOGenericObject*>(composite)) {
    part->deletePrimitives();
  } else if (composite->getMaterial()) {
    composite->propagateInheritedMaterial();
  }
}

std::unique_ptr<PRJProperty> asAttribute(std::unique_ptr<Interface::IProperty> copy) {
  return std::unique_ptr<PRJProperty>(dynamic_cast<PRJProperty*>(copy.release()));
}

// Of what takes part. False: nothing in the list has any.
template <class Ask>
bool sumPower(const PRJComposite::Children& list, double& power, Ask ask) {
  bool hasPower = false;
  power = 0;
  for (const auto& child : list) {
    double own = 0;
    if (child->state.deactivated == 1 || !ask(*child, own)) continue;
    power += own;
    hasPower = true;
  }
  return hasPower;
}

}  // namespace

std::vector<PRJEntity*> attachmentHoldersOf(PRJTransfObj& object) {
  auto* const fan = dynamic_cast<GOFan*>(&object);
  if (fan && fan->getFanAttribute()) return {fan, fan->getFanAttribute()};
  return {&object};
}

SmartAssembly::SmartAssembly(const SmartAssembly& other) : SmartPart(other) { collectAllAttributes(); }

SmartAssembly& SmartAssembly::operator=(const SmartAssembly& other) {
  if (this == &other) return *this;
  SmartPart::operator=(other);
  collectAllAttributes();
  return *this;
}

// The content goes first, then what it has set free, and so on: a transient after the source that it varied.
SmartAssembly::~SmartAssembly() {
  setRegistry(nullptr);
  children_.clear();
  while (attributes_.removeUnused() > 0) continue;
}

// Attributes

void SmartAssembly::collectAttributes(PRJTransfObj& object) {
  changeHolders(
      object, [this](AttachmentTable& table) { table.copyAttachedProperties(copies_); },
      [](SmartAssembly& inner) { inner.collectAllAttributes(); });
  for (auto& copy : copies_.take()) attributes_.add(asAttribute(std::move(copy)));
}

void SmartAssembly::collectAllAttributes() {
  for (const auto& child : children_) collectAttributes(*child);
}

PRJProperty& SmartAssembly::addAttribute(std::unique_ptr<PRJProperty> attribute) {
  copies_.keep(*attribute);
  return attributes_.add(std::move(attribute));
}

PRJProperty* SmartAssembly::findAttributeByName(std::string_view name, uint32_t type) const {
  return attributes_.findByName(name, [type](const PRJProperty& one) { return one.getTypeCode() == type; });
}

void SmartAssembly::visitAttributes(ZYNVisitor& visitor) const {
  constexpr uint32_t order[] = {1, 4, 8, 11, 3, 10, 12, 9, 6, 15, 5, 2, 18, 17, 16, 21};
  for (const uint32_t type : order) {
    visitor.reservedVisit185(type);
    for (PRJProperty* const attribute : getAttributes()) {
      if (attribute->getTypeCode() == type) attribute->accept(visitor);
    }
  }
}

// Taking apart

GOGenericObject::Pieces SmartAssembly::decompose() {
  PropertyCopies copies;
  const auto keepThoseOfOthers = [&](const AttachmentTable& table) {
    for (const auto& attached : table.getOwn()) {
      Interface::IProperty* const attribute = attached.entity->asProperty();
      if (attribute && !findAttributeBySerial(attached.entity->getSerial())) copies.keep(*attribute);
    }
  };
  for (const PRJProperty* const attribute : getAttributes()) keepThoseOfOthers(attribute->attachments());
  for (PRJProperty* const attribute : getAttributes()) copies.copyOf(*attribute);

  Pieces pieces;
  pieces.assembly = std::make_unique<PRJAssembly>(static_cast<const PRJComposite&>(*this));
  pieces.assembly->addAll(copiesOf(children_));
  for (const auto& child : pieces.assembly->userChildren()) {
    changeHolders(
        *child,
        [&](AttachmentTable& table) {
          keepThoseOfOthers(table);
          table.copyAttachedProperties(copies);
        },
        [](const SmartAssembly&) {});
  }
  pieces.attributes = copies.take();
  return pieces;
}

// Power

bool SmartAssembly::getTotalPower(double& power, PowerMemo* memo) {
  return sumPower(children_, power,
                  [memo](PRJTransfObj& child, double& own) { return child.getTotalPower(own, memo); });
}

bool SmartAssembly::getFixedPower(double& power) {
  return sumPower(children_, power, [](PRJTransfObj& child, double& own) { return child.getFixedPower(own); });
}
