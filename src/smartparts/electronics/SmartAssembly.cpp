#include "smartparts/electronics/SmartAssembly.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <mutex>
#include <ranges>

#include "attributes/AttributeTypes.h"
#include "attributes/PRJTransientP.h"
#include "geometry/PRJController.h"
#include "model/GeometrySearch.h"
#include "model/Uses.h"
#include "smartparts/GOFan.h"

namespace {

// Smart assemblies below the object answer for their content. What was made with the attributes of before, or was
// handed down, follows.
template <class Inside>
void replaceIn(PRJTransfObj& object, const ReplaceAttribute& replace, const Inside& inside) {
  const auto nextOf = [&replace](PRJEntity* present) {
    Interface::IProperty* const attribute = present ? present->asProperty() : nullptr;
    Interface::IProperty* const next = attribute ? replace(*attribute) : nullptr;
    return next ? &next->entity() : nullptr;
  };
  for (PRJEntity* const holder : attachmentHoldersOf(object)) {
    for (const auto& [kind, face, entity] : holder->attachments().getOwn()) {
      if (PRJEntity* const next = nextOf(entity)) holder->attachments().attach(next, kind, face);
    }
    holder->replaceUses([&nextOf](PRJEntity* used) {
      PRJEntity* const next = nextOf(used);
      return next ? next : used;
    });
  }
  PRJComposite* const composite = object.asComposite();
  if (!composite) return;
  if (auto* const assembly = dynamic_cast<SmartAssembly*>(composite)) return inside(*assembly);
  auto* const controller = dynamic_cast<PRJController*>(composite);  // it stays at its frequency of the control
  if (controller) controller->controlChanges();
  for (const auto& child : composite->userChildren()) replaceIn(*child, replace, inside);
  if (controller) controller->controlChanged();
  if (auto* const part = dynamic_cast<GOGenericObject*>(composite)) {
    part->deletePrimitives();
  } else if (composite->getMaterial()) {
    composite->propagateInheritedMaterial();
  }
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

void removeAllUnused(AttributeList& list) {
  while (list.removeUnused() > 0) continue;
}

void moveAll(AttributeList& list, AttributeList& from) {
  for (std::unique_ptr<PRJProperty>& attribute : from.takeAll()) list.add(std::move(attribute));
}

std::vector<PRJTransfObj*> withContentOf(const PRJComposite& composite) {
  std::vector<PRJTransfObj*> all;
  for (const auto& child : composite.userChildren()) std::ranges::copy(withContent(*child), std::back_inserter(all));
  return all;
}

// Copies of transients read the temperature at the copy of a monitor point that was copied along: those of the list,
// and those of smart assemblies in the copied content, which stands at the end of the other one's.
template <class Attributes>
void followCopies(const PRJComposite& original, const PRJComposite& copy, const Attributes& attributes) {
  const auto isPoint = [](const PRJTransfObj* object) { return object->getTypeCode() == TypeCode::monitorPoint; };
  const std::vector<PRJTransfObj*> content = withContentOf(copy);
  auto points = content | std::views::reverse | std::views::filter(isPoint);
  std::map<ZYNSerial, const PRJTransfObj*> copies;
  auto point = points.begin();
  for (const PRJTransfObj* const one : withContentOf(original) | std::views::reverse | std::views::filter(isPoint)) {
    copies.emplace(one->getSerial(), *point++);
  }
  const auto follow = [&copies](const auto& list) {
    for (const auto& attribute : list) {
      auto* const transient = dynamic_cast<PRJTransientP*>(&*attribute);
      TransientAttributeRecord record;
      const auto found = transient ? copies.find(ZYNSerial(transient->toRecord(record).monitorPoint)) : copies.end();
      if (found != copies.end()) transient->setMonitorPoint(found->second);
    }
  };
  if (copies.empty()) return;
  follow(attributes);
  for (const PRJTransfObj* const one : content) {
    if (const auto* const inner = dynamic_cast<const SmartAssembly*>(one)) follow(inner->getAttributes());
  }
}

// What objects still use that were taken out of an assembly which is gone by now. Each thread looks after what its own
// projects have left. At its end the rest stays for good, since a project may go on in another one.
class LeftBehind {
 public:
  LeftBehind() { forGood(); }  // which ends after this
  ~LeftBehind() {
    removeAllUnused(attributes);
    if (attributes.size() == 0) return;
    static std::mutex adding;
    const std::lock_guard lock(adding);
    moveAll(forGood(), attributes);
  }

  AttributeList attributes;

 private:
  static AttributeList& forGood() {
    static AttributeList list;
    return list;
  }
};

}  // namespace

std::vector<PRJEntity*> attachmentHoldersOf(PRJTransfObj& object) {
  auto* const fan = object.getTypeCode() == TypeCode::fan ? dynamic_cast<GOFan*>(&object) : nullptr;
  if (fan && fan->getFanAttribute()) return {fan, fan->getFanAttribute()};
  return {&object};
}

void replaceAttributes(PRJTransfObj& object, const ReplaceAttribute& replace) {
  replaceIn(object, replace, [&](const SmartAssembly& assembly) {
    for (const auto& child : assembly.userChildren()) replaceAttributes(*child, replace);
  });
}

SmartAssembly::SmartAssembly(const SmartAssembly& other) : SmartPart(other) {
  collectAllAttributes();
  followCopies(other, *this, getAttributes());
}

SmartAssembly& SmartAssembly::operator=(const SmartAssembly& other) {
  if (this == &other) return *this;
  SmartPart::operator=(other);
  collectAllAttributes();
  followCopies(other, *this, getAttributes());
  return *this;
}

// The content goes first. Attributes set others free, as a source does with the transient that varied it.
SmartAssembly::~SmartAssembly() {
  setRegistry(nullptr);
  children_.clear();
  removeAllUnused(attributes_);
  if (attributes_.size() == 0) return;
  thread_local LeftBehind left;
  removeAllUnused(left.attributes);
  moveAll(left.attributes, attributes_);
}

// Attributes

void SmartAssembly::collectAttributes(PRJTransfObj& object) {
  const auto copyOf = [this](Interface::IProperty& present) -> Interface::IProperty* {
    const auto* const attribute = dynamic_cast<const PRJProperty*>(&present);
    return attribute && attribute->isBuiltIn() ? nullptr : &copies_.copyOf(present);
  };
  replaceIn(object, copyOf, [](SmartAssembly& inner) { inner.collectAllAttributes(); });
  for (auto& copy : copies_.take()) attributes_.add(asAttribute(std::move(copy)));
}

void SmartAssembly::collectAllAttributes() {
  for (const auto& child : children_) collectAttributes(*child);
}

PRJProperty& SmartAssembly::addAttribute(std::unique_ptr<PRJProperty> attribute) {
  PRJProperty& added = attributes_.add(std::move(attribute));
  copies_.keep(added);
  return added;
}

void SmartAssembly::modelChanged(ObjectRegistry* model) {
  attributes_.setModel(model);
  for (PRJProperty* const attribute : getAttributes()) copies_.keep(*attribute);  // some may have another serial now
}

PRJProperty* SmartAssembly::findAttributeByName(std::string_view name, uint32_t type) const {
  return attributes_.findByName(name, [type](const PRJProperty& one) { return one.getTypeCode() == type; });
}

void SmartAssembly::visitAttributes(ZYNVisitor& visitor) const {
  for (const AttributeClass& one : getAttributeClasses()) {
    if (one.type == AttributeType::control) continue;
    // Transients are for the project alone: here their functions have their place, which stand in no list.
    const uint32_t type = one.type == AttributeType::transient ? AttributeType::transientSubFunction : one.type;
    visitor.reservedVisit185(type);
    for (std::size_t i = 0; i < attributes_.size(); ++i) {  // also what the visitor adds
      PRJProperty& attribute = *attributes_.at(i);
      if (attribute.getTypeCode() == type) attribute.accept(visitor);
    }
  }
}

// Taking apart

GOGenericObject::Pieces SmartAssembly::decompose() {
  const auto isOwn = [this](const PRJEntity& attribute) { return findAttributeBySerial(attribute.getSerial()); };
  PropertyCopies copies;
  for (PRJProperty* const attribute : getAttributes()) {
    for (PRJEntity* const used : usesOf(*attribute)) {
      if (!isOwn(*used)) copies.keep(*used->asProperty());
    }
  }
  for (PRJProperty* const attribute : getAttributes()) copies.copyOf(*attribute);

  Pieces pieces;
  pieces.assembly = std::make_unique<PRJAssembly>(static_cast<const PRJComposite&>(*this));
  pieces.assembly->addAll(copiesOf(children_));
  replaceAttributes(*pieces.assembly, [&](Interface::IProperty& present) {
    return isOwn(present.entity()) ? &copies.copyOf(present) : nullptr;
  });
  pieces.attributes = copies.take();
  followCopies(*this, *pieces.assembly, pieces.attributes);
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
