#include "smartparts/GOGenericObject.h"

#include <ostream>

#include "data/AttributeType.h"
#include "model/IProperty.h"
#include "model/ZYNVisitor.h"

GOGenericObject::GOGenericObject() : GOGenericObject(EntityRecord()) {}

GOGenericObject::GOGenericObject(const EntityRecord& record) : PRJComposite(record) { addKinds(); }

GOGenericObject::GOGenericObject(const ObjectRecord& record) : PRJComposite(record) { addKinds(); }

GOGenericObject::GOGenericObject(const GOGenericObject& other) : PRJComposite(other) {
  addAll(copiesOf(other.children_));
}

GOGenericObject& GOGenericObject::operator=(const GOGenericObject& other) {
  if (this == &other) return *this;
  Children copies = copiesOf(other.children_);
  PRJComposite::operator=(other);
  ownerSerial_.reset();
  rebuildLater();
  addAll(std::move(copies));
  return *this;
}

void GOGenericObject::setName(const char* name) {
  PRJComposite::setName(name);
  rebuildLater();
}

void GOGenericObject::walkPrimitives(ZYNVisitor& visitor) {
  visitor.enterGOGenericObject(*this);
  const uint32_t mode = visitor.getTraversalMode();
  if (mode == 2 || mode == 3) {
    visitor.visitGOGenericObject(*this);
  } else if (build()) {
    PRJComposite::accept(visitor);
  }
  visitor.leaveGOGenericObject(*this);
}

std::ostream& GOGenericObject::print(std::ostream& stream) const {
  if (!const_cast<GOGenericObject*>(this)->build()) return stream << "GOGenericObject Inconsistent\n";
  return printWith(stream, primitives());
}

// The primitives

bool GOGenericObject::build() {
  if (stage_ == Stage::building) return true;
  if (stage_ == Stage::built) {
    if (handedSerial_ != getOwnerSerial()) handDownSerial();
    if (sharedHeat_ && *sharedHeat_ != getHeat()) handDownHeat();
    return true;
  }
  if (!canBuild()) return false;
  deletePrimitives();
  stage_ = Stage::building;
  makePrimitives();
  handDownAll();
  stage_ = Stage::built;
  return true;
}

void GOGenericObject::rebuildLater() {
  if (stage_ == Stage::built) stage_ = Stage::stale;
}

void GOGenericObject::deletePrimitives() {
  primitives_.clear();
  takeBackAll();
  shares_.clear();
  generated_.clear();
  sharedHeat_.reset();
  stage_ = Stage::stale;
}

const PRJComposite::Children& GOGenericObject::children() {
  static const Children none;
  return build() ? primitives() : none;
}

void GOGenericObject::takePrimitive(std::unique_ptr<PRJTransfObj> primitive) {
  settle(*primitive, getMaterialForPrimitives());
  primitives_.push_back(std::move(primitive));
}

bool GOGenericObject::takeChild(std::unique_ptr<PRJTransfObj>& child, std::optional<std::size_t> place) {
  if (!PRJComposite::takeChild(child, place)) return false;
  rebuildLater();
  return true;
}

// Searching. Primitives carry the serial of their part, so only parts among them can have the one that is sought.

PRJTransfObj* GOGenericObject::findBySerial(const zynserial& serial) {
  if (PRJTransfObj* const found = PRJComposite::findBySerial(serial)) return found;
  if (!madeParts_) return nullptr;
  for (const auto& child : primitives()) {
    auto* const part = dynamic_cast<GOGenericObject*>(child.get());
    if (PRJTransfObj* const found = part ? part->findBySerial(serial) : nullptr) return found;
  }
  return nullptr;
}

uint32_t GOGenericObject::collectChildrenOfType(std::deque<PRJTransfObj*>& found, uint32_t type) {
  uint32_t count = PRJComposite::collectChildrenOfType(found, type);
  for (const auto& child : children_) {
    if (PRJComposite* const container = child->asComposite()) count += container->collectChildrenOfType(found, type);
  }
  return count;
}

void GOGenericObject::appendDescendants(std::vector<PRJTransfObj*>& list) {
  PRJComposite::appendDescendants(list);
  if (&children() == &children_) return;  // the pieces are what was put in
  for (const auto& child : children_) {
    list.push_back(child.get());
    child->appendDescendants(list);
  }
}

void GOGenericObject::propagateTransform() {
  PRJComposite::propagateTransform();
  const Transform3D global = getGlobalTransform();
  for (const auto& child : primitives()) {
    child->setCumulativeTransform(global);
    child->propagateTransform();
  }
}

void GOGenericObject::setOwnerSerial(const ZYNSerial& serial) {
  ownerSerial_ = serial;
  handDownSerial();
}

void GOGenericObject::handDownSerial() {
  handedSerial_ = getOwnerSerial();
  madeParts_ = false;
  for (const auto& child : primitives()) {
    if (auto* const part = dynamic_cast<GOGenericObject*>(child.get())) {
      part->setOwnerSerial(getOwnerSerial());
      madeParts_ = true;
    } else {
      child->setSerial(getOwnerSerial());
    }
  }
}
