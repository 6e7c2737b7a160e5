/*
 * Makes the primitives of a part when they are asked for and keeps them in step with the part. A
 * change only marks the stage; the next build compares stage and inputs, then leaves the
 * primitives, makes them anew or sets them aside. While making, makePrimitives passes each one
 * through takePrimitive, which may revive the object that stood at the same place before.
 * Searching, transforms and serials then treat these primitives and the users' children as two
 * separate lists.
 */
#include "smartparts/GOGenericObject.h"

#include <array>
#include <ostream>

#include "model/IProperty.h"
#include "model/ZYNVisitor.h"

namespace {

using Outline = std::vector<std::pair<std::array<double, 3>, std::array<double, 3>>>;
// Boxes are listed in the order of the primitives, so two that swap places also count as a new
// shape.
Outline shapeOf(const PRJComposite::Children& primitives) {
  const Reading nobody;
  Outline shape;
  for (const auto& primitive : primitives) {
    const ZYNDoubleBox box = primitive->getBoxInParent();
    shape.emplace_back(box.lo, box.hi);
  }
  return shape;
}

}  // namespace

GOGenericObject::GOGenericObject() : GOGenericObject(EntityRecord()) {}

GOGenericObject::GOGenericObject(const EntityRecord& record) : PRJComposite(record) { addKinds(); }

GOGenericObject::GOGenericObject(const ObjectRecord& record) : PRJComposite(record) { addKinds(); }

GOGenericObject::GOGenericObject(const GOGenericObject& other) : PRJComposite(other) {
  addAll(copiesOf(other.children_));
}

GOGenericObject& GOGenericObject::operator=(const GOGenericObject& other) {
  if (this == &other) return *this;
  // Copied before anything here changes, so that a copy that throws leaves the part as it was.
  Objects copies = copiesOf(other.children_);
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
  // In these modes the part stands for itself and nothing is built. Enter and leave are called
  // either way, even when the build fails.
  if (mode == 2 || mode == 3) {
    visitor.visitGOGenericObject(*this);
  } else if (build()) {
    PRJComposite::accept(visitor);
  }
  visitor.leaveGOGenericObject(*this);
}

void GOGenericObject::walkUserChildren(ZYNVisitor& visitor) {
  constexpr uint32_t withoutDeactivated = 1;
  for (std::size_t i = 0; i < userChildren().size(); ++i) {  // also what the visitor adds
    PRJTransfObj& child = *userChildren()[i];
    // A deactivated child is passed over in mode 1 alone; in mode 0 the visitor still gets it.
    if (child.state.deactivated != 1 || visitor.getTraversalMode() != withoutDeactivated) child.accept(visitor);
  }
}

std::ostream& GOGenericObject::print(std::ostream& stream) const {
  if (!const_cast<GOGenericObject*>(this)->build()) return stream << "GOGenericObject Inconsistent\n";
  return printWith(stream, primitives());
}

// The primitives

bool GOGenericObject::build() {
  // Code that asks for the children during makePrimitives ends here instead of starting a second
  // build.
  if (stage_ == Stage::building) return true;
  if (isBuilt()) {
    inputs_.readAgain();
    // A new serial or new heat goes to the primitives that stand, without making them anew.
    if (handedSerial_ != getOwnerSerial()) handDownSerial();
    if (heat_.haveChanged()) passOnHeat();
    return true;
  }
  const Stage before = stage_;
  // Taken before makeAnew replaces the primitives. After Stage::impossible it stays empty, so a
  // part that recovers with one primitive has a new shape.
  const Outline shape = before == Stage::built ? shapeOf(primitives()) : Outline();
  {
    const Reading reading(inputs_);
    if (canBuild()) {
      makeAnew();
    } else if (std::exchange(stage_, Stage::impossible) != Stage::impossible) {
      setAside();
    }
  }
  const bool isThere = stage_ == Stage::built;
  // Silent after Stage::impossible, so that repeated reads do not repeat the message.
  if (!isThere && (before == Stage::built || before == Stage::checked)) tellProblems();
  const bool isOwnDoing = before == Stage::changed || before == Stage::checked;  // then the project knows
  if (!isOwnDoing && shape != (isThere ? shapeOf(primitives()) : Outline())) tellModelOfNewShape();
  return isThere;
}

// What hangs on the part may be gone before the next build.
void GOGenericObject::setAside() {
  takeBackAll();
  if (!primitives_.empty()) former_ = primitives_.takeAll();
}

void GOGenericObject::makeAnew() {
  // After setAside there is nothing to take, and former_ still holds the last primitives for
  // reuse.
  if (!primitives_.empty()) former_ = primitives_.takeAll();
  takeBackAll();
  // These locals hold the old attributes until the function ends, after former_ has let go of the
  // primitives that may refer to them.
  const auto generated = std::exchange(generated_, {}), shares = std::exchange(shares_, {});
  stage_ = Stage::building;
  makePrimitives();
  former_.clear();
  handDownAll();
  stage_ = Stage::built;
}

void GOGenericObject::rebuildLater() {
  if (stage_ == Stage::building) return;
  contentChanged();
  valuesChanged();
}

void GOGenericObject::contentChanged() {
  if (stage_ != Stage::building) stage_ = Stage::changed;
}

bool GOGenericObject::checkProblems() {
  const bool isSound = canBuild();
  // Stage::checked lets build tell the user if something else spoils the part later. Problems
  // found here are told here, and build then keeps quiet.
  stage_ = isSound ? Stage::checked : Stage::impossible;
  if (!isSound) setAside(), tellProblems();
  return isSound;
}

void GOGenericObject::deletePrimitives() {
  // The primitives go before the shared and generated attributes, which they may refer to.
  primitives_.clear();
  former_.clear();
  takeBackAll();
  shares_.clear();
  generated_.clear();
  stage_ = Stage::changed;
}

const PRJComposite::Children& GOGenericObject::children() {
  static const Children none;
  return build() ? primitives() : none;
}

PRJTransfObj& GOGenericObject::takePrimitive(std::unique_ptr<PRJTransfObj> primitive) {
  const Reading nobody;  // they get another material without a new build
  const std::size_t place = primitives_.size();
  // Matched by order of adding: with three former primitives and two new ones, places 0 and 1 may
  // be reused and the third ends with former_. If becomeLike refuses, the new object stays.
  if (place < former_.size()) {
    const ZYNSerial serial = former_[place]->getSerial();
    if (former_[place]->becomeLike(*primitive)) {
      primitive = std::move(former_[place]);
      primitive->setSerial(serial);
    }
  }
  settle(*primitive, getMaterialForPrimitives());
  return primitives_.add(std::move(primitive));
}

bool GOGenericObject::takeChild(std::unique_ptr<PRJTransfObj>& child, std::optional<std::size_t> place) {
  if (!PRJComposite::takeChild(child, place)) return false;
  // A refused child leaves the stage alone, so no build follows from it.
  contentChanged();
  return true;
}

// Searching. Primitives carry the serial of their part, so only parts among them can have the one that is sought.

PRJTransfObj* GOGenericObject::findBySerial(const zynserial& serial) {
  // Goes first through the base, then only into parts among the primitives as they stand; this
  // loop builds nothing.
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
  // The addresses are equal when primitives() answers with children_ itself; going on would list
  // the same objects twice.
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
  // Kept even if no primitives exist yet, since add reads it when they are made.
  ownerSerial_ = serial;
  handDownSerial();
}

void GOGenericObject::handDownSerial() {
  handedSerial_ = getOwnerSerial();
  madeParts_ = false;
  for (const auto& child : primitives()) {
    if (auto* const part = dynamic_cast<GOGenericObject*>(child.get())) {
      // Nested parts keep their own serial and pass the owner's on: if part A makes part B, the
      // plain primitives of B carry the serial of A.
      part->setOwnerSerial(getOwnerSerial());
      madeParts_ = true;
    } else {
      child->setSerial(getOwnerSerial());
    }
  }
}
