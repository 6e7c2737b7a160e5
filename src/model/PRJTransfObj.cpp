#include "model/PRJTransfObj.h"

#include <algorithm>
#include <charconv>
#include <ostream>

#include "data/AttributeType.h"
#include "data/TypeCode.h"
#include "model/GridConstIF.h"
#include "model/IProperty.h"
#include "model/PRJComposite.h"
#include "model/ZYNVisitor.h"
#include "model/records/ThermalAttributeRecord.h"

namespace {

AttachFace gridConstraintFace(int axis, uint32_t mode) {
  static constexpr AttachFace faces[2][4] = {{"", "thermal_dirx", "thermal_diry", "thermal_dirz"},
                                             {"", "em_dirx", "em_diry", "em_dirz"}};
  return faces[mode == emAnalysis][axis >= 1 && axis <= 3 ? axis : 0];
}

uint32_t analysisOf(const Interface::IProperty& constraint) {
  return constraint.entity().getAvailabilityMask() & allAnalysesMask;
}

// A turn that leads one global axis back: the rotation's column for it, as the row of that axis.
Transform3D backAlong(const Transform3D& rotation, int axis) {
  Transform3D::Rows rows{};
  if (const int i = axisToIndex(axis); i >= 0) rows[i] = {rotation.row(0)[i], rotation.row(1)[i], rotation.row(2)[i]};
  return {rows, {}, 1};
}

}  // namespace

PRJTransfObj::PRJTransfObj() { attachments().addKey("gridconstraint"); }

PRJTransfObj::PRJTransfObj(const EntityRecord& record) : PRJEntity(record) { attachments().addKey("gridconstraint"); }

PRJTransfObj::PRJTransfObj(const ObjectRecord& record)
    : PRJEntity(record.identity), state(record.state), relative_(record.transform) {
  attachments().addKey("gridconstraint");
  setAvailabilityMask(maskFromRecord(record.availabilityMask));
}

PRJTransfObj::PRJTransfObj(const PRJTransfObj& other)
    : PRJEntity(other),
      KeyPointCreator(),
      state(other.state),
      relative_(other.relative_),
      orientation_(other.orientation_) {
  grid.level = other.grid.level;
  attachments().setInherited(nullptr, "material", "object");  // nobody hands it anything down
}

PRJTransfObj& PRJTransfObj::operator=(const PRJTransfObj& other) {
  if (this == &other) return *this;
  PRJEntity::operator=(other);
  attachments().setInherited(nullptr, "material", "object");
  state = other.state;
  grid.level = other.grid.level;
  grid.givesKeyPoints = other.grid.givesKeyPoints;
  grid.thinFlags = other.grid.thinFlags;
  constructionLengthUnit = other.constructionLengthUnit;
  relative_ = other.relative_;
  rotation_ = other.rotation_;
  orientation_ = other.orientation_;
  parent_ = nullptr;
  siblingPosition_ = 0;
  return *this;
}

void PRJTransfObj::accept(ZYNVisitor& visitor) {
  if (isOpenTo(visitor)) visitor.visitPRJTransfObj(*this);
}

std::ostream& PRJTransfObj::print(std::ostream& stream) const {
  PRJEntity::print(stream);
  printTransform3D(stream << "Relative Transform - ", relative_) << '\n';
  printTransform3D(stream << "Cumulative Transform - ", cumulative_) << '\n';
  return stream << "DeActive Status - " << state.deactivated << "\nHidden Status - " << state.hidden
                << "\nLocalized Grid Status - " << state.localizedGrid << '\n';
}

// The tree

uint32_t PRJTransfObj::getSiblingPosition() const {
  return parent_ ? static_cast<uint32_t>(parent_->indexOf(*this) + 1) : 0;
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

bool PRJTransfObj::isSelfOrDescendantOf(const PRJTransfObj& ancestor) const {
  const PRJTransfObj* object = this;
  while (object && object != &ancestor) object = object->parent_;
  return object != nullptr;
}

bool PRJTransfObj::isEffectivelyActive() const {
  for (const PRJTransfObj* object = this; object; object = object->parent_) {
    if (object->state.deactivated == 1 || object->isIgnoredAssembly()) return false;
  }
  return true;
}

bool PRJTransfObj::isIgnoredAssembly() const {
  return getTypeCode() == TypeCode::assembly && getAvailabilityMask() == ignoredGeometry;
}

std::string PRJTransfObj::getPathName() const {
  const auto trimmed = [](const PRJTransfObj& object) {
    const std::string_view name = trimString(object.getName(), 2, ' ');
    return name.find_first_not_of(' ') == name.npos ? std::string() : std::string(name);
  };
  std::string path = trimmed(*this);
  for (const PRJTransfObj* object = this; object->getTypeCode() != TypeCode::assembly && object->parent_;) {
    object = object->parent_;
    path = trimmed(*object) + "->" + path;
  }
  return path;
}

// Placement

void PRJTransfObj::setRelativeTransform(const Transform3D& transform) {
  relative_ = transform;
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

void PRJTransfObj::setPosition(const Vector3D& corner) {
  composeRelativeTransform(Transform3D::makeTranslation(corner - getRelativeExtentBox().lowerCorner()));
}

void PRJTransfObj::applyGlobalTransform(const Transform3D& step) {
  applyTransform(cumulative_ * step * cumulative_.inverse());
}

void PRJTransfObj::setGlobalPosition(const Vector3D& corner) {
  translate(corner - computeGlobalExtentBox().lowerCorner());
}

void PRJTransfObj::stretchFaces(const Vector3D& distances, Face first, Face second) {
  const ZYNDoubleBox box = computeGlobalExtentBox();
  Vector3D corner = box.lowerCorner(), size = box.size();
  for (const Face& face : {first, second}) {
    const int i = axisToIndex(face.axis);
    if (i < 0) continue;
    const bool low = face.side == 1;
    if (low) corner[i] += distances[i];
    size[i] += low ? -distances[i] : distances[i];
  }
  setGlobalPosition(corner);
  setGlobalSize(size, 0);
}

void PRJTransfObj::resizeAndMoveGlobal(const Vector3D& factors, const Vector3D& displacements) {
  const ZYNDoubleBox box = computeGlobalExtentBox();
  Vector3D size = box.size();
  for (int i = 0; i < 3; ++i) size[i] *= factors[i] == 0 ? 1 : factors[i];
  setGlobalPosition(box.lowerCorner() + displacements);
  setGlobalSize(size, 0);
}

Transform3D PRJTransfObj::getOrientation() const {
  return Transform3D::makeRotation(static_cast<int>(orientation_.axis), orientation_.degrees);
}

Transform3D PRJTransfObj::getEffectiveGlobalRotation() const {
  const bool turned = getCollapsedTo() != 0 && rotation_.axis != 0;
  return turned ? getOrientation() * getGlobalRotation() : getGlobalRotation();
}

bool PRJTransfObj::isMirrored() const {
  const Transform3D rotation = getRelativeRotation();
  return rotation.row(0).dot(rotation.row(1).cross(rotation.row(2))) < 0;
}

PRJTransfObj::Frame PRJTransfObj::getRelativeOrientationMatrix() {
  const Transform3D rotation = relative_.rotationOnly();
  Frame frame;
  for (int i = 0; i < 3; ++i) frame.matrix[i] = backAlong(rotation, i + 1).row(i);
  frame.origin = relative_.translation();
  if (isMirrored()) {
    for (Vector3D& row : frame.matrix) row.z = -row.z;
    frame.origin += rotation.transformDirection({0, 0, std::abs(getUnscaledExtentSize().z)});
  }
  return frame;
}

void PRJTransfObj::correctAngleForMirror(AxisTurn& turn) const {
  if (isMirrored()) turn.degrees = -turn.degrees;
}

uint32_t PRJTransfObj::swapSenseForMirror(uint32_t sense) const {
  return (sense == 3 || sense == 4) && isMirrored() ? 7 - sense : sense;
}

int PRJTransfObj::toLocalFace(int face) const {
  return face < 1 || face > 6 ? face : backAlong(getGlobalRotation(), (face + 1) / 2).transformFace(face);
}

Transform3D::AxisImage PRJTransfObj::toLocalAxis(int axis) const {
  return backAlong(getGlobalRotation(), axis).transformAxis(axis);
}

// Boxes

ZYNDoubleBox PRJTransfObj::getCachedGlobalBox(BoxCache& cache) {
  if (const auto known = cache.find(this); known != cache.end()) return known->second;
  return cache.emplace(this, computeGlobalBoundingBox()).first->second;
}

Vector3D PRJTransfObj::getUnscaledExtentSize() {
  const Vector3D size = getRelativeExtentSize(), factors = relative_.getNonZeroScaleFactors();
  return {size.x / factors.x, size.y / factors.y, size.z / factors.z};
}

std::unique_ptr<SSSBoxCellIterator> PRJTransfObj::createCellIterator(const ZYNIntBox& range, GeomGridInterface&) {
  return std::make_unique<SSSBoxCellIterator>(range);
}

// Attributes

AttachFace PRJTransfObj::faceKey(int face) const {
  constexpr AttachFace keys[] = {"AllFaces", "XHigh", "XLow", "YHigh", "YLow", "ZHigh", "ZLow"};
  return face >= 0 && face <= 6 ? keys[face] : AttachFace("");
}

bool PRJTransfObj::canAttachAttribute(uint32_t type, int face) const {
  const AttachRule* const rule = findAttachRule(type);
  const bool isFace = face >= 0 && face <= 7;
  return rule && !(isFace && rule->refusedFaces >> face & 1);
}

bool PRJTransfObj::attachAttribute(Interface::IProperty& attribute, int face) {
  const AttachRule* const rule = findAttachRule(attribute.getTypeCode());
  if (!rule) return false;
  attachments().attach(&attribute.entity(), rule->kind, rule->isByFace() ? faceKey(face) : AttachFace("object"));
  return true;
}

bool PRJTransfObj::detachAttribute(uint32_t type, int face) {
  const AttachRule* const rule = findAttachRule(type);
  if (!rule) return false;
  attachments().detach(rule->kind, rule->isByFace() ? faceKey(face) : AttachFace("object"));
  return true;
}

Interface::IProperty* PRJTransfObj::getAttribute(uint32_t type, int face) const {
  const AttachRule* const rule = findAttachRule(type);
  if (!rule) return nullptr;
  PRJEntity* found = attachments().find(rule->kind, rule->isByFace() ? faceKey(face) : AttachFace("object"));
  if (!found && rule->isByFace()) found = attachments().find(rule->kind, "AllFaces");
  if (!found && rule->scope == Scope::finish) {
    const PRJEntity* const material = attachments().find("material", "object");
    if (material) found = material->attachments().find(rule->kind, "property");
  }
  return found ? found->asProperty() : nullptr;
}

int PRJTransfObj::getAttributeOrigin(uint32_t type, int face) const {
  const AttachRule* const rule = findAttachRule(type);
  if (!rule) return AttributeOrigin::none;
  if (rule->isByFace()) {
    if (attachments().find(rule->kind, faceKey(face))) return AttributeOrigin::face;
    if (attachments().find(rule->kind, "AllFaces")) return AttributeOrigin::allFaces;
    if (rule->scope == Scope::finish) return getAttributeOrigin(AttributeType::material);
    return AttributeOrigin::none;
  }
  const AttachOrigin origin = attachments().getOrigin(rule->kind, "object");
  if (origin == AttachOrigin::local) return AttributeOrigin::object;
  const bool isHandedDown = origin == AttachOrigin::inherited && rule->scope == Scope::inheritable;
  return isHandedDown ? AttributeOrigin::parent : AttributeOrigin::none;
}

Interface::IProperty* PRJTransfObj::getAttributeOnGlobalFace(uint32_t type, int face) const {
  return attachesByFace() ? getAttribute(type, toLocalFace(face)) : nullptr;
}

void PRJTransfObj::setInheritedMaterial(Interface::IProperty* material) {
  const AttachRule* const rule = findAttachRule(AttributeType::material);
  if (!rule || rule->scope != Scope::inheritable) return;
  attachments().setInherited(material ? &material->entity() : nullptr, rule->kind, "object");
}

bool PRJTransfObj::collectFaceAttributes(uint32_t type, std::map<int, Interface::IProperty*>& byFace) const {
  bool found = false;
  for (int face = 0; face <= 7; ++face) {
    Interface::IProperty* const attribute = getAttribute(type, face);
    if (!attribute) continue;
    byFace.emplace(face, attribute);
    found = true;
  }
  return found;
}

bool PRJTransfObj::hasAttributeOfType(uint32_t type) const {
  for (int face = 0; face <= 7; ++face) {
    if (canAttachAttribute(type, face) && getAttribute(type, face)) return true;
  }
  return false;
}

PRJGroup* PRJTransfObj::getGroup(GroupKind kind) const {
  return static_cast<PRJGroup*>(attachments().find(keyOf(kind), "object"));
}

bool PRJTransfObj::canHaveGridConstraint() const {
  const uint32_t type = getTypeCode();
  const bool insideEnclosure =
      parent_ && static_cast<const PRJTransfObj*>(parent_)->getTypeCode() == TypeCode::enclosure;
  return type != TypeCode::monitorPoint && !(type == TypeCode::blockWithHoles && insideEnclosure);
}

void PRJTransfObj::attachGridConstraint(Interface::IProperty& constraint, int axis) {
  attachments().attach(&constraint.entity(), "gridconstraint", gridConstraintFace(axis, analysisOf(constraint)));
}

void PRJTransfObj::detachGridConstraint(int axis, uint32_t mode) {
  attachments().detach("gridconstraint", gridConstraintFace(axis, mode));
}

void PRJTransfObj::replaceGridConstraint(Interface::IProperty& constraint, int axis) {
  const uint32_t mode = analysisOf(constraint);
  if (getGridConstraintAttribute(axis, mode)) detachGridConstraint(axis, mode);
  attachGridConstraint(constraint, axis);
}

Interface::IProperty* PRJTransfObj::getGridConstraintAttribute(int axis, uint32_t mode) const {
  if (Interface::IProperty* const owners = getOwnerGridConstraint(axis, mode)) return owners;
  PRJEntity* const attached = attachments().find("gridconstraint", gridConstraintFace(axis, mode));
  return attached ? attached->asProperty() : nullptr;
}

GridConstIF* PRJTransfObj::getGridConstraint(int axis, uint32_t mode) const {
  return dynamic_cast<GridConstIF*>(getGridConstraintAttribute(axis, mode));
}

bool PRJTransfObj::collectGridConstraints(std::array<GridConstIF*, 3>& constraints) const {
  bool found = false;
  for (int i = 0; i < 3; ++i) {
    GridConstIF* const constraint = getGridConstraint(i + 1, currentProductMode().analysis);
    if (!constraint) continue;
    if (!constraints[i]) constraints[i] = constraint;
    found = true;
  }
  return found;
}

// Heat

bool PRJTransfObj::getTotalPower(double& power, PowerMemo*) {
  const Interface::IProperty* const thermal = getAttribute(AttributeType::thermal);
  if (!thermal) return false;
  const uint32_t model = thermal->getThermalModel();
  if (model == ThermalModel::temperature || model == ThermalModel::jouleHeating) return false;
  power = thermal->getPower();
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
  record.state.deactivated = state.deactivated == 1;
  record.origin = global ? getGlobalOrigin() : getRelativeOrigin();
  record.size = global ? getGlobalExtentSize() : getRelativeExtentSize();
  for (std::size_t kind = 0; kind < record.groups.size(); ++kind) {
    const PRJGroup* const group = getGroup(static_cast<GroupKind>(kind));
    record.groups[kind] = group ? group->getIdentity() : EntityRecord{};
  }
  record.transform = global ? getGlobalTransform() : relative_;
  record.availabilityMask = getAvailabilityMask();
  record.rotation = rotation_;
  record.constructionLengthUnit = constructionLengthUnit;
  record.lightweight = isLightweight();
  record.isGlobal = global;
}

ObjectRecord PRJTransfObj::getObjectRecord(bool global) {
  ObjectRecord record;
  fillObjectRecord(record, global);
  return record;
}

// Names

NumberedName splitNameIndex(std::string_view name) {
  constexpr std::size_t mostDigits = 9;
  const std::size_t colon = name.rfind(':');
  if (colon == name.npos) return {name};
  const std::string_view digits = name.substr(colon + 1);
  const bool isNumber = digits.find_first_not_of("0123456789") == digits.npos;
  if (!isNumber || digits.size() > mostDigits) return {name};
  NumberedName split{name.substr(0, colon), 0};
  std::from_chars(digits.data(), digits.data() + digits.size(), split.number);
  return split;
}

std::string_view trimString(std::string_view text, int mode, char character) {
  const std::size_t first = text.find_first_not_of(character);
  if (first == text.npos) return text;
  if (mode != 0) text = text.substr(0, text.find_last_not_of(character) + 1);
  return mode == 1 ? text : text.substr(first);
}
