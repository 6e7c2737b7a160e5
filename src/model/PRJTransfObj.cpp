/*
 * Places, resizes and describes an object of the model tree. Moves end in setRelativeTransform,
 * which stores the transform and hands it down to the content; the movers call the moved hook
 * after that. Global moves are first brought into the parent's frame through the cumulative
 * transform and then run as local ones. Resizing asks the object to take a size and places its box
 * only when it did. Questions about the tree climb the parent pointers up to the root.
 */
#include "model/PRJTransfObj.h"

#include <ostream>

#include "data/AttributeType.h"
#include "data/TypeCode.h"
#include "model/IProperty.h"
#include "model/ObjectRegistry.h"
#include "model/PRJComposite.h"
#include "model/ZYNVisitor.h"
#include "records/ThermalAttributeRecord.h"

namespace {

// The corner belongs to the box of getBoxToResize. For an object that can tilt this is not the
// extent box, which setGlobalPosition would align, so the object is shifted by the difference
// instead.
void placeBox(PRJTransfObj& object, const Vector3D& corner) {
  object.canTilt() ? object.translate(corner - object.getBoxToResize().lowerCorner())
                   : object.setGlobalPosition(corner);
}

}  // namespace

PRJTransfObj::PRJTransfObj(const ObjectRecord& record)
    : AttributeCarrier(record.identity), Placement(record.transform), state(record.state) {
  setAvailabilityMask(maskFromRecord(record.availabilityMask));
}

PRJTransfObj::PRJTransfObj(const PRJTransfObj& other)
    : AttributeCarrier(other),
      Placement(other.getRelativeTransform()),
      KeyPointCreator(),
      Listed(),
      state(other.state),
      orientation_(other.orientation_) {
  // Only the level comes along; thin flags and the rest of the grid state start at their defaults.
  grid.level = other.grid.level;
}

PRJTransfObj& PRJTransfObj::operator=(const PRJTransfObj& other) {
  if (this == &other) return *this;
  AttributeCarrier::operator=(other);
  replaceRelativeTransform(other.getRelativeTransform());
  state = other.state;
  // The grid values are taken one by one, since assigning the whole state would overwrite the
  // links that this object keeps.
  grid.level = other.grid.level;
  grid.givesKeyPoints = other.grid.givesKeyPoints;
  grid.thinFlags = other.grid.thinFlags;
  constructionLengthUnit = other.constructionLengthUnit;
  rotation_ = other.rotation_;
  orientation_ = other.orientation_;
  parent_ = nullptr;
  return *this;
}

void PRJTransfObj::accept(ZYNVisitor& visitor) {
  if (isOpenTo(visitor)) visitor.visitPRJTransfObj(*this);
}

std::ostream& PRJTransfObj::print(std::ostream& stream) const {
  PRJEntity::print(stream);
  printTransform3D(stream << "Relative Transform - ", getRelativeTransform()) << '\n';
  printTransform3D(stream << "Cumulative Transform - ", getCumulativeTransform()) << '\n';
  return stream << "DeActive Status - " << state.deactivated << "\nHidden Status - " << state.hidden
                << "\nLocalized Grid Status - " << state.localizedGrid << '\n';
}

void PRJTransfObj::setName(const char* name) {
  AttributeCarrier::setName(name);
  // A root has no parent and asks its own registry. The name is already stored here, so the
  // registry finds the new one on the object.
  const PRJComposite* const tree = parent_ ? parent_ : asComposite();
  if (tree && tree->registry_) tree->registry_->renamed(*this);
}

// The tree

void PRJTransfObj::countParentAsRead() const {
  // Both are counted, as whoever uses the answer depends on this object and on its parent.
  countAsRead();
  if (parent_) parent_->countAsRead();
}

uint32_t PRJTransfObj::getSiblingPosition() const {
  const std::size_t count = parent_ ? parent_->children_.size() : 0;
  const std::size_t index = count > 0 ? parent_->children_.indexOf(*this) : count;
  // An index that is not below the count means not found and gives 0; index 2 gives position 3.
  return index < count ? static_cast<uint32_t>(index + 1) : 0;
}

PRJTransfObj* PRJTransfObj::findAncestorOfType(uint32_t type) const {
  PRJTransfObj* ancestor = parent_;
  while (ancestor && ancestor->getTypeCode() != type) ancestor = ancestor->parent_;
  return ancestor;
}

bool PRJTransfObj::hasAncestor(const zynserial& serial) const {
  const PRJTransfObj* ancestor = parent_;
  while (ancestor && !ancestor->hasSerial(serial)) ancestor = ancestor->parent_;
  return ancestor != nullptr;
}

// Compares addresses and begins with the object itself, whereas hasAncestor compares serials and
// begins with the parent.
bool PRJTransfObj::isSelfOrDescendantOf(const PRJTransfObj& ancestor) const {
  const PRJTransfObj* object = this;
  while (object && object != &ancestor) object = object->parent_;
  return object != nullptr;
}

bool PRJTransfObj::isEffectivelyActive() const {
  for (const PRJTransfObj* object = this; object; object = object->parent_) {
    // Only the value 1 deactivates; other values of the state leave the object active.
    if (object->state.deactivated == 1 || object->isIgnoredAssembly()) return false;
  }
  return true;
}

bool PRJTransfObj::isIgnoredAssembly() const {
  // The whole mask has to be equal, so an assembly with a further bit set is not ignored.
  return getTypeCode() == TypeCode::assembly && getAvailabilityMask() == ignoredGeometry;
}

std::string PRJTransfObj::getPathName() const {
  const auto trimmed = [](const PRJTransfObj& object) {
    const std::string_view name = trimString(object.getName(), 2, ' ');
    return name.find_first_not_of(' ') == name.npos ? std::string() : std::string(name);
  };
  std::string path = trimmed(*this);
  // An assembly stops the walk at once and gives its own name alone. A block "b" in a part "p" in
  // an assembly "a" gives "a->p->b", whatever lies around "a".
  for (const PRJTransfObj* object = this; object->getTypeCode() != TypeCode::assembly && object->parent_;) {
    object = object->parent_;
    path = trimmed(*object) + "->" + path;
  }
  return path;
}

// Placement

void PRJTransfObj::setRelativeTransform(const Transform3D& transform) {
  // The transform is stored before the content is told of it. The call of moved is left to the
  // callers, so that a move in two steps makes it once.
  replaceRelativeTransform(transform);
  propagateTransform();
}

void PRJTransfObj::applyTransform(const Transform3D& step) {
  composeRelativeTransform(step);
  moved();
}

void PRJTransfObj::resetTransform() {
  setRelativeTransform({});
  moved();
}

void PRJTransfObj::rotateAboutAxis(char letter, double degrees) {
  applyTransform(Transform3D::makeRotation(axisOfLetter(letter), degrees));
}

void PRJTransfObj::moveOriginTo(const Vector3D& point) {
  const Vector3D beside = getRelativeTransform().translation() - getRelativeOrigin();  // 0 for most classes
  // With a translation of 5 and an origin of 3, beside is 2. Moving to 10 sets the translation to
  // 12, which puts the origin on 10.
  setRelativeTransform(getRelativeTransform().withTranslation(point + beside));
  moved();
}

// The way from a place far off is rounded to what counts there. So the object first goes near the corner, here and
// below, and from there to it.
void PRJTransfObj::setPosition(const Vector3D& corner) {
  replaceRelativeTransform(getRelativeTransform().withTranslation(corner));
  // If the box begins at 9 after the first step and the corner is 10, this adds the missing 1. It
  // also hands the transform down, which the replacement above does not.
  composeRelativeTransform(Transform3D::makeTranslation(corner - getRelativeExtentBox().lowerCorner()));
  moved();
}

void PRJTransfObj::applyGlobalTransform(const Transform3D& step) {
  const Transform3D& toGlobal = getCumulativeTransform();
  // Factors apply from left to right: out to global coordinates, the step, and back into the
  // parent's frame.
  applyTransform(toGlobal * step * toGlobal.inverse());
}

void PRJTransfObj::translate(const Vector3D& by) {
  // A displacement is transformed as a direction, without the translation of the parents;
  // moveGlobalOriginTo needs a point instead.
  translateLocal(getCumulativeTransform().inverse().transformDirection(by));
}

void PRJTransfObj::moveGlobalOriginTo(const Vector3D& point) {
  moveOriginTo(getCumulativeTransform().inverse().transformPoint(point));
}

void PRJTransfObj::setGlobalPosition(const Vector3D& corner) {
  const Vector3D inParent = getCumulativeTransform().inverse().transformPoint(corner);
  // Hands the transform down already here, so the content has its new place when the global box is
  // worked out below.
  setRelativeTransform(getRelativeTransform().withTranslation(inParent));
  translate(corner - computeGlobalExtentBox().lowerCorner());
}

bool PRJTransfObj::canTilt() const {
  const int axis = static_cast<int>(getRotation().axis), normal = getCollapseDirection();
  // A turn about the normal would leave the plate in its own plane, so the two axes must differ.
  return getCollapsedTo() != 0 && axisToIndex(axis) >= 0 && axisToIndex(normal) >= 0 && axis != normal;
}

ZYNDoubleBox PRJTransfObj::getBoxToResize() {
  return canTilt() ? computeGlobalBoundingBox() : computeGlobalExtentBox();
}

void PRJTransfObj::stretchFaces(const Vector3D& distances, Face first, Face second) {
  const ZYNDoubleBox box = getBoxToResize();
  const Vector3D before = box.size();
  Vector3D corner = box.lowerCorner(), size = before;
  for (const Face& face : {first, second}) {
    const int i = axisToIndex(face.axis);
    // A face whose axis has no index is skipped, so a single face can be moved, too.
    if (i < 0) continue;
    const bool low = face.side == Side::low;
    // For a box from 0 to 10, a low face moved by 2 gives corner 2 and size 8; a high face moved
    // by 2 keeps the corner and gives 12. Both together give corner 2 and size 10, a plain shift.
    if (low) corner[i] += distances[i];
    size[i] += low ? -distances[i] : distances[i];
  }
  for (int i = 0; i < 3; ++i) {  // no face passes the one across from it
    // A size that stayed is not tested, since a plate may have 0 there. The negated comparison
    // also turns away a size that is not a number.
    if (size[i] != before[i] && (!(size[i] > 0) || nearlyZero(size[i]))) return;
  }
  if (!takeGlobalSize(size, 0)) return;
  const Vector3D taken = getBoxToResize().size();
  for (int i = 0; i < 3; ++i) {  // nor does one move whose size stayed, as one too small beside the others
    // If 8 was asked of a size of 10 and it is still 10, a moved low corner would shift the object
    // instead of resizing it.
    if (nearlyEqual(taken[i], before[i]) && !nearlyEqual(taken[i], size[i])) corner[i] = box.lo[i];
  }
  placeBox(*this, corner);
}

void PRJTransfObj::resizeAndMoveGlobal(const Vector3D& factors, const Vector3D& displacements) {
  const ZYNDoubleBox box = getBoxToResize();
  Vector3D size = box.size();
  for (int i = 0; i < 3; ++i) {
    // A negative factor ends the whole call, displacement included, before anything has changed.
    if (factors[i] < 0) return;
    if (factors[i] != 0) size[i] *= factors[i];
  }
  // The displacement counts from the corner before the resize, wherever the new size has left the
  // box.
  if (takeGlobalSize(size, 0)) placeBox(*this, box.lowerCorner() + displacements);
}

Transform3D PRJTransfObj::getOrientation() const {
  return Transform3D::makeRotation(static_cast<int>(orientation_.axis), orientation_.degrees);
}

Transform3D PRJTransfObj::getEffectiveGlobalRotation() const {
  const bool turned = getCollapsedTo() != 0 && rotation_.axis != 0;
  // The left factor applies first, so the plate turns in its own frame before the global rotation.
  return turned ? getOrientation() * getGlobalRotation() : getGlobalRotation();
}

PRJTransfObj::Frame PRJTransfObj::getRelativeOrientationMatrix() {
  const Transform3D rotation = getRelativeTransform().rotationOnly();
  Frame frame;
  // Swaps rows and columns: row i takes component i of each row of the rotation.
  for (int i = 0; i < 3; ++i) frame.matrix[i] = {rotation.row(0)[i], rotation.row(1)[i], rotation.row(2)[i]};
  frame.origin = getRelativeTransform().translation();
  if (isMirrored()) {
    // Turning the third axis round makes the frame right-handed. The origin then moves to the far
    // end, by 4 along the old axis for a depth of 4, so that the box runs back over the same
    // space.
    for (Vector3D& row : frame.matrix) row.z = -row.z;
    frame.origin += getRelativeTransform().transformDirection({0, 0, getLocalExtentBox().size().z});
  }
  return frame;
}

// Boxes

ZYNDoubleBox PRJTransfObj::getCachedGlobalBox(BoxCache& cache) {
  // Boxes are kept by address and not checked again, so the cache must not be used after the
  // object has moved or gone.
  if (const auto known = cache.find(this); known != cache.end()) return known->second;
  return cache.emplace(this, computeGlobalBoundingBox()).first->second;
}

std::unique_ptr<SSSBoxCellIterator> PRJTransfObj::createCellIterator(const ZYNIntBox& range, GeomGridInterface&) {
  return std::make_unique<SSSBoxCellIterator>(range);
}

// Attributes

Interface::IProperty* PRJTransfObj::getAttributeOnGlobalFace(uint32_t type, int face) const {
  return attachesByFace() ? getAttribute(type, toLocalFace(face)) : nullptr;
}

bool PRJTransfObj::canHaveGridConstraint() const {
  const uint32_t type = getTypeCode();
  // Only the direct parent counts; an enclosure further up makes no difference.
  const bool insideEnclosure = parent_ && parent_->getTypeCode() == TypeCode::enclosure;
  return type != TypeCode::monitorPoint && !(type == TypeCode::blockWithHoles && insideEnclosure);
}

// Heat

bool PRJTransfObj::getTotalPower(double& power, PowerMemo*) {
  const Interface::IProperty* const thermal = getAttribute(AttributeType::thermal);
  if (!thermal) return false;
  const uint32_t model = thermal->getThermalModel();
  // These models give no power, and the caller's variable is left as it was.
  if (model == ThermalModel::temperature || model == ThermalModel::jouleHeating) return false;
  power = thermal->getPower();
  // For a power per area, the variable first holds that value, and applyAreaFactor turns it into
  // watts. The base has no area, so it sets 0 and answers false.
  return model != ThermalModel::powerPerArea || applyAreaFactor(power);
}

bool PRJTransfObj::getFixedPower(double& power) {
  const Interface::IProperty* const thermal = getAttribute(AttributeType::thermal);
  return thermal && thermal->getFixedPower(power);
}

// Records

void PRJTransfObj::fillObjectRecord(ObjectRecord& record, bool global) {
  record.identity = getIdentity();
  record.typeCode = getTypeCode();
  record.collapseDirection = getCollapseDirection();
  record.collapsedTo = getCollapsedTo();
  record.state = state;
  // Reduced to 0 or 1 by the rule of isEffectivelyActive: a state of 2 is recorded as 0.
  record.state.deactivated = state.deactivated == 1;
  record.origin = global ? getGlobalOrigin() : getRelativeOrigin();
  record.size = global ? getGlobalExtentSize() : getRelativeExtentSize();
  // The index serves as the GroupKind, so the groups of the record must keep the order of that
  // enumeration. Where the object is in no group, the identity is an empty record.
  for (std::size_t kind = 0; kind < record.groups.size(); ++kind) {
    record.groups[kind] = identityOf(getGroup(static_cast<GroupKind>(kind)));
  }
  record.transform = global ? getGlobalTransform() : getRelativeTransform();
  record.availabilityMask = getAvailabilityMask();
  record.rotation = rotation_;
  record.constructionLengthUnit = constructionLengthUnit;
  record.lightweight = isLightweight();
  record.isGlobal = global;
}

ObjectRecord PRJTransfObj::getObjectRecord(bool global) {
  ObjectRecord record;
  // This call is virtual, so a class that overrides it can add its own values.
  fillObjectRecord(record, global);
  return record;
}
