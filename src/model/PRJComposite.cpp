/*
 * Keeps the ordered list of children consistent with their parent pointers, frames, inherited
 * material and the registry. All ways of adding end in takeChild, which asks the registry, inserts
 * the child and lets settle pass frame and material down; all ways of removing end in takeOut,
 * which undoes these ties. Changes of placement or material are pushed down the tree by the
 * propagate methods. Visitors, boxes and the collecting methods go through children(), which a
 * class may override, while ownership, propagation and searches by serial or name use children_.
 */
#include "model/PRJComposite.h"

#include <algorithm>
#include <ostream>

#include "data/AttributeType.h"
#include "data/TypeCode.h"
#include "model/IProperty.h"
#include "model/ObjectRegistry.h"
#include "model/ZYNVisitor.h"

PRJComposite::PRJComposite() { attachments().addKey("material"); }

PRJComposite::PRJComposite(const EntityRecord& record) : PRJTransfObj(record) { attachments().addKey("material"); }

PRJComposite::PRJComposite(const ObjectRecord& record) : PRJTransfObj(record) { attachments().addKey("material"); }

PRJComposite::PRJComposite(const PRJComposite& other) : PRJTransfObj(other) { attachments().addKey("material"); }

PRJComposite& PRJComposite::operator=(const PRJComposite& other) {
  // This replaces the object's own settings but not its children, so the new frame and material
  // have to be passed down to them afterwards.
  PRJTransfObj::operator=(other);
  propagateTransform();
  propagateInheritedMaterial();
  return *this;
}

// Runs while the children still exist, as members are destroyed after this body: the registry can
// still walk the whole subtree to forget it.
PRJComposite::~PRJComposite() { setRegistry(nullptr); }

bool PRJComposite::canContainType(uint32_t type) const {
  constexpr TypeSet refused = typesWith(needsItsContainer);
  return !refused.contains(type);
}

void PRJComposite::accept(ZYNVisitor& visitor) {
  constexpr uint32_t withoutDeactivated = 1;
  visitor.visitPRJComposite(*this);
  // The loop goes by index and reads the size anew each time, since the visitor may make the list
  // grow. Taking out a child during the visit would move the next one into its place, and it would
  // be skipped.
  const Children& shown = children();
  for (std::size_t i = 0; i < shown.size(); ++i) {  // also what the visitor adds
    PRJTransfObj& child = *shown[i];
    if (!child.isOpenTo(visitor) || !visitor.acceptsChild(child)) continue;
    if (visitor.getTraversalMode() == withoutDeactivated && child.state.deactivated == 1) continue;
    child.accept(visitor);
  }
  visitor.leavePRJComposite(*this);
}

std::ostream& PRJComposite::print(std::ostream& stream) const { return printWith(stream, children_); }

std::ostream& PRJComposite::printWith(std::ostream& stream, const Children& list) const {
  PRJTransfObj::print(stream) << "Block Correction path is - \n";
  for (const auto& child : list) stream << *child;
  return stream;
}

// Adding and removing

bool PRJComposite::takeChild(std::unique_ptr<PRJTransfObj>& child, std::optional<std::size_t> place) {
  // A child that still has a parent must be taken out there first. The test of the ancestors
  // compares serials and prevents a cycle, in which objects would own each other.
  if (!child || child.get() == this || child->parent_ || hasAncestor(child->getSerial())) return false;
  // The registry is asked last, after all other reasons to refuse, and before the list changes. So
  // a refusal leaves nothing to undo on either side.
  if (registry_ && !(holds(child->getTypeCode()) && registry_->add(*child))) return false;
  // A given place also means that the name is kept: adoptChild passes the end of the list for this
  // reason.
  if (!place && isUniqueChildNaming()) makeChildNameUnique(*child, children_);
  const std::size_t count = children_.size();
  // A place beyond the end means the end: with 3 children, 7 becomes 3.
  PRJTransfObj& taken = children_.insert(std::min(place.value_or(count), count), std::move(child));
  settle(taken, getMaterialForContent());
  // Watchers expect an object that has its parent, so they are told only after it is settled.
  if (registry_) registry_->entered(taken);
  return true;
}

// Assemblies once took everything, and hold it in stored projects.
bool PRJComposite::holds(uint32_t type) const {
  // Tested against the type of this container, whereas `type` is that of the child.
  constexpr TypeSet open = typesOf(TypeKind::assembly) | typesOf(TypeKind::smartAssembly);
  return open.contains(getTypeCode()) || canContainType(type);
}

void PRJComposite::settle(PRJTransfObj& child, Interface::IProperty* material) {
  // The parent comes first, as the values may depend on it. Then the child gets its own frame and
  // material before it passes them on, or its content would be given the old ones.
  child.parent_ = this;
  child.valuesChanged();  // which can follow from the parent
  child.setCumulativeFromParent(*this);
  child.propagateTransform();
  child.setInheritedMaterial(material);
  child.propagateInheritedMaterial();
}

// No serial may occur twice in a model, whatever the class of a child does.
PRJComposite::Objects PRJComposite::copiesOf(const Children& originals) {
  Objects copies;
  copies.reserve(originals.size());
  for (const auto& original : originals) {
    std::unique_ptr<PRJTransfObj> copy = original->clone();
    // What cannot be cloned is left out, so the result may be shorter than the originals; the
    // order stays.
    if (!copy) continue;
    if (copy->isSameEntity(*original)) copy->makeNewSerial();
    copies.push_back(std::move(copy));
  }
  return copies;
}

void PRJComposite::addAll(Objects list) {
  // Holds for this scope, so that addChild does not rename. A child that is refused stays in
  // `list` and is destroyed with it.
  const KeepNames keepNames;
  for (auto& child : list) addChild(std::move(child));
}

// Searches depth first and enters only the types in removalContainers. The container that owns the
// object takes it out itself, so its own childLeft is called. Null when nothing has the serial.
std::unique_ptr<PRJTransfObj> PRJComposite::removeChild(const zynserial& serial) {
  for (const auto& child : children_) {
    if (child->hasSerial(serial)) return takeOut(children_.indexOf(*child));
    PRJComposite* const container = removalContainers.contains(child->getTypeCode()) ? child->asComposite() : nullptr;
    if (!container) continue;
    if (auto removed = container->removeChild(serial)) return removed;
  }
  return nullptr;
}

std::unique_ptr<PRJTransfObj> PRJComposite::removeChild(PRJTransfObj& child) {
  const std::size_t index = children_.indexOf(child);
  return index < children_.size() ? takeOut(index) : nullptr;
}

std::unique_ptr<PRJTransfObj> PRJComposite::takeOut(std::size_t index) {
  // The registry needs the object while it still has its parent, so this precedes the removal from
  // the list.
  if (registry_) registry_->remove(*children_[index]);
  std::unique_ptr<PRJTransfObj> child = children_.take(index);
  // The cumulative transform is left alone, which is why the object keeps its global place and
  // adoptChild can read it later. The inherited material is cleared for all below it, too.
  child->parent_ = nullptr;
  child->valuesChanged();
  child->setInheritedMaterial(nullptr);
  child->propagateInheritedMaterial();
  childLeft(*child);
  return child;
}

void PRJComposite::releaseChildrenInto(Objects& list) {
  // An index and not an iterator, as push_back may move the elements of the list.
  const auto first = static_cast<std::ptrdiff_t>(list.size());
  while (!children_.empty()) list.push_back(takeOut(children_.size() - 1));
  // The children were taken from the back. With X in the list and the children A, B, C it now has
  // X, C, B, A; turning round all from index 1 gives X, A, B, C.
  std::reverse(list.begin() + first, list.end());
}

void PRJComposite::placeGlobally(PRJTransfObj& child, const Transform3D& global) {
  // The global transform is the relative one times that of the parent, so the parent's is divided
  // out. With shifts only, a child at x = 10 in a composite at x = 4 gets 6.
  child.setRelativeTransform(global * getGlobalTransform().inverse());
  child.moveGlobalOriginTo(global.translation());
}

std::size_t PRJComposite::placeAfter(const PRJTransfObj& sibling) const {
  // With 4 children, a sibling at index 1 gives place 2. The limit keeps the result at the end for
  // an object that is no child.
  return std::min(children_.indexOf(sibling) + 1, children_.size());
}

bool PRJComposite::setRegistry(ObjectRegistry* registry) {
  // Setting the same registry again does nothing, so the object is not listed twice. Otherwise it
  // leaves the old one before the new one is asked, and after a refusal it is not put back.
  if (registry == registry_) return true;
  if (registry_) registry_->remove(*this);
  if (!registry) return true;
  const bool isListed = registry->add(*this);
  if (isListed) registry->entered(*this);
  return isListed;
}

void PRJComposite::countChildrenAsRead() const {
  for (const auto& child : children_) child->countAsRead();
}

void PRJComposite::tellModelOfNewShape() {
  if (registry_) registry_->shapeChanged();
}

// Searching

PRJTransfObj* PRJComposite::findChildByType(uint32_t type) {
  const auto& list = children();
  const auto found = std::ranges::find_if(list, [type](const auto& child) { return child->getTypeCode() == type; });
  return found == list.end() ? nullptr : found->get();
}

PRJTransfObj* PRJComposite::findChildByPosition(uint32_t position) {
  // Positions count from 1: position 1 is children_[0], and 0 or one past the end gives null.
  return position >= 1 && position <= children_.size() ? children_[position - 1].get() : nullptr;
}

PRJTransfObj* PRJComposite::findBySerial(const zynserial& serial) {
  if (hasSerial(serial)) return this;
  for (const auto& child : children_) {
    // Tested here because a child whose type is not in searchContainers is not entered, but can be
    // found itself.
    if (child->hasSerial(serial)) return child.get();
    PRJComposite* const container = searchContainers.contains(child->getTypeCode()) ? child->asComposite() : nullptr;
    if (PRJTransfObj* const found = container ? container->findBySerial(serial) : nullptr) return found;
  }
  return nullptr;
}

PRJTransfObj* PRJComposite::findByFullName(std::string_view path) {
  if (getPathName() == path) return this;
  for (const auto& child : children_) {
    if (child->getPathName() == path) return child.get();
    // Unlike the search by serial, this one enters every child that is a composite.
    PRJComposite* const container = child->asComposite();
    if (PRJTransfObj* const found = container ? container->findByFullName(path) : nullptr) return found;
  }
  return nullptr;
}

uint32_t PRJComposite::collectChildrenOfType(std::deque<PRJTransfObj*>& found, uint32_t type) {
  // The caller's list is added to and not cleared; only what is new counts in the result.
  const std::size_t before = found.size();
  for (const auto& child : children()) {
    if (child->getTypeCode() == type) found.push_back(child.get());
  }
  return static_cast<uint32_t>(found.size() - before);
}

void PRJComposite::appendDescendants(std::vector<PRJTransfObj*>& list) {
  for (const auto& child : children()) {
    // An object precedes its content, and deactivated ones are listed as well.
    list.push_back(child.get());
    child->appendDescendants(list);
  }
}

void PRJComposite::collectActiveDescendants(const TypeSet& stop, std::vector<PRJTransfObj*>& list) {
  for (const auto& child : children()) {
    // Skips the whole subtree, even if objects below are active themselves.
    if (child->state.deactivated == 1 || child->getAvailabilityMask() == ignoredGeometry) continue;
    list.push_back(child.get());
    const uint32_t type = child->getTypeCode();
    PRJComposite* const container = child->asComposite();
    // A container of a type in `stop` is listed, but its content is not.
    if (container && walkContainers.contains(type) && !stop.contains(type)) {
      container->collectActiveDescendants(stop, list);
    }
  }
}

bool PRJComposite::hasNonMonitorContent() {
  return std::ranges::any_of(children(), [](const auto& child) {
    if (child->getTypeCode() == TypeCode::monitorPoint) return false;
    // Only plain assemblies are looked into; any other type counts as content, even an empty
    // container. An assembly that holds just an assembly of monitor points answers false.
    return child->getTypeCode() != TypeCode::assembly || child->asComposite()->hasNonMonitorContent();
  });
}

std::optional<PRJComposite::LevelRange> PRJComposite::getChildMarkRange() {
  std::optional<LevelRange> range;
  for (const auto& child : children()) {
    if (child->state.deactivated == 1) continue;
    const uint32_t level = child->grid.level;
    // Levels 2, 5 and 3 give 2 to 5. Without an active child the range stays empty.
    range =
        range ? LevelRange{std::min(range->lowest, level), std::max(range->highest, level)} : LevelRange{level, level};
  }
  return range;
}

// Material

const AttachRule* PRJComposite::findAttachRule(uint32_t type) const {
  // Static, since a pointer to it is returned.
  static constexpr AttachRule material{AttributeType::material, "material", Scope::inheritable};
  return type == material.type ? &material : nullptr;
}

bool PRJComposite::attachAttribute(Interface::IProperty& attribute, int face) {
  const bool attached = PRJTransfObj::attachAttribute(attribute, face);
  if (attached) propagateInheritedMaterial();
  return attached;
}

bool PRJComposite::detachAttribute(uint32_t type, int face) {
  const bool detached = PRJTransfObj::detachAttribute(type, face);
  if (detached) propagateInheritedMaterial();
  return detached;
}

void PRJComposite::propagateInheritedMaterial() {
  Interface::IProperty* const material = getMaterialForContent();
  for (const auto& child : children_) {
    child->setInheritedMaterial(material);
    child->propagateInheritedMaterial();
  }
}

// Boxes and placement

ZYNDoubleBox PRJComposite::getLocalBoundingBox() { return boxOf(children()); }

ZYNDoubleBox PRJComposite::computeGlobalBoundingBox() { return globalBoxOf(children()); }

ZYNDoubleBox PRJComposite::getCachedGlobalBox(BoxCache& cache) {
  // The first result stays in the cache, so one cache serves only as long as the content and its
  // placement do not change.
  if (const auto known = cache.find(this); known != cache.end()) return known->second;
  return cache.insert_or_assign(this, globalBoxOf(children(), cache)).first->second;
}

ZYNDoubleBox PRJComposite::boxOf(const Children& list) {
  ZYNDoubleBox sum;
  for (const auto& child : list) {
    // Availability in the product is not asked here, unlike in the global boxes.
    if (child->getTypeCode() != TypeCode::monitorPoint) uniteBoxes(sum, child->getBoxInParent());
  }
  return sum;
}

// An assembly with nothing but these has no box.
bool PRJComposite::countsInBox(const PRJTransfObj& child) {
  return child.getTypeCode() != TypeCode::monitorPoint && isAvailableInProduct(child.getAvailabilityMask());
}

ZYNDoubleBox PRJComposite::globalBoxOf(const Children& list) {
  ZYNDoubleBox sum;
  for (const auto& child : list) {
    if (countsInBox(*child)) uniteBoxes(sum, child->computeGlobalBoundingBox());
  }
  return sum;
}

ZYNDoubleBox PRJComposite::globalBoxOf(const Children& list, BoxCache& cache) {
  ZYNDoubleBox sum;
  for (const auto& child : list) {
    if (!countsInBox(*child)) continue;
    const bool isEmpty = child->getTypeCode() == TypeCode::assembly && !child->asComposite()->hasNonMonitorContent();
    if (!isEmpty) uniteBoxes(sum, child->getCachedGlobalBox(cache));  // else the cache does not list it
  }
  return sum;
}

void PRJComposite::propagateTransform() {
  const Transform3D global = getGlobalTransform();
  for (const auto& child : children_) {
    child->setCumulativeTransform(global);
    child->propagateTransform();
  }
}

void PRJComposite::removeMirror() {
  constexpr int z = 3;
  if (!isMirrored()) return;
  // The content is flipped in z and then the own z row, so that both cancel out. Under a plain z
  // mirror a child at z = 2 is at -2 globally; it gets z = -2, the mirror goes, and it is still at
  // -2.
  for (const auto& child : children_) {
    child->flipRelativeColumn(z);
    child->flipRelativeTranslation(z);
  }
  Transform3D unmirrored = getRelativeTransform();
  unmirrored.flipRow(z);
  setRelativeTransform(unmirrored);
}

void PRJComposite::resetInflationBox(BoxCache& cache) {
  PRJTransfObj::resetInflationBox(cache);
  for (const auto& child : children()) child->resetInflationBox(cache);
}

bool PRJComposite::hasLocalizedGrid() {
  return PRJTransfObj::hasLocalizedGrid() ||
         std::ranges::any_of(children(), [](const auto& child) { return child->hasLocalizedGrid(); });
}

void uniteBoxes(ZYNDoubleBox& sum, const ZYNDoubleBox& box) {
  if (!box.valid) return;
  if (!sum.valid) {
    // The first valid box is taken over whole, with its plane and tolerance. Uniting it with the
    // invalid start box would draw that one's corners in.
    sum = box;
    return;
  }
  const int flat = axisToIndex(box.axis);
  // The sum stays flat only if both boxes are flat along the same axis at nearly the same
  // coordinate. Two boxes flat in z at z = 1 stay flat; at z = 1 and z = 2 they give a solid box
  // between. The test of `flat` precedes its use as an index.
  const bool inOnePlane =
      sum.planar && box.planar && sum.axis == box.axis && flat >= 0 && nearlyEqual(sum.lo[flat], box.lo[flat]);
  Vector3D low, high;
  for (int i = 0; i < 3; ++i) {
    low[i] = std::min(sum.lo[i], box.lo[i]);
    high[i] = std::max(sum.hi[i], box.hi[i]);
  }
  // Read before `sum` is replaced by a new box, so that the larger tolerance is not lost.
  const double tolerance = std::max(sum.tolerance, box.tolerance);
  sum = ZYNDoubleBox::fromCorners(low, high, inOnePlane, inOnePlane ? box.axis : 3);
  sum.tolerance = tolerance;
}
