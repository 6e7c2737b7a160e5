/*
 * Looks up, attaches and detaches what hangs on an object. The calls for attributes first ask
 * findAttachRule for the row of the type and give up when there is none. The row gives the kind;
 * by-face types get their place from faceKey, the others "object", and the attachment table keeps
 * own and handed-down entries there. Reading falls back from a face to all faces and then to the
 * material, and getAttributeOrigin tells which of these answered. Grid constraints need no row:
 * axis and analysis make their place, and the constructors add their kind because the table takes
 * no unknown one.
 */
#include "model/AttributeCarrier.h"

#include "data/AttributeType.h"
#include "model/GridConstIF.h"

namespace {

// The mode must equal emAnalysis to get an em place; a mask with further bits goes to the thermal
// ones. Axis 2 with emAnalysis gives em_diry, an axis outside 1 to 3 the empty face.
AttachFace gridConstraintFace(int axis, uint32_t mode) {
  static constexpr AttachFace faces[2][4] = {{"", "thermal_dirx", "thermal_diry", "thermal_dirz"},
                                             {"", "em_dirx", "em_diry", "em_dirz"}};
  return faces[mode == emAnalysis][axis >= 1 && axis <= 3 ? axis : 0];
}

uint32_t analysisOf(const Interface::IProperty& constraint) {
  return constraint.entity().getAvailabilityMask() & allAnalysesMask;
}

}  // namespace

AttributeCarrier::AttributeCarrier() { attachments().addKey("gridconstraint"); }

AttributeCarrier::AttributeCarrier(const EntityRecord& record) : PRJEntity(record) {
  attachments().addKey("gridconstraint");
}

AttributeCarrier::AttributeCarrier(const AttributeCarrier& other) : PRJEntity(other) {
  // What was handed down is a bare pointer that counts no use, and the copy has no parent that
  // would take it back.
  attachments().forgetInherited();
}

AttributeCarrier& AttributeCarrier::operator=(const AttributeCarrier& other) {
  PRJEntity::operator=(other);
  attachments().forgetInherited();
  return *this;
}

AttachFace AttributeCarrier::faceKey(int face) const {
  constexpr AttachFace keys[] = {"AllFaces", "XHigh", "XLow", "YHigh", "YLow", "ZHigh", "ZLow"};
  return face >= 0 && face <= 6 ? keys[face] : AttachFace("");
}

bool AttributeCarrier::canAttachAttribute(uint32_t type, int face) const {
  const AttachRule* const rule = findAttachRule(type);
  const bool isFace = face >= 0 && face <= 7;
  // Bit n of refusedFaces refuses face n: with 6, binary 110, faces 1 and 2 are refused. Numbers
  // outside 0 to 7 are not checked against it.
  return rule && !(isFace && rule->refusedFaces >> face & 1);
}

bool AttributeCarrier::attachAttribute(Interface::IProperty& attribute, int face) {
  const AttachRule* const rule = findAttachRule(attribute.getTypeCode());
  if (!rule) return false;
  // A type that is not by face ignores the face number. refusedFaces is not consulted here;
  // canAttachAttribute does that.
  attachments().attach(&attribute.entity(), rule->kind, rule->isByFace() ? faceKey(face) : AttachFace("object"));
  return true;
}

bool AttributeCarrier::detachAttribute(uint32_t type, int face) {
  const AttachRule* const rule = findAttachRule(type);
  if (!rule) return false;
  attachments().detach(rule->kind, rule->isByFace() ? faceKey(face) : AttachFace("object"));
  return true;
}

Interface::IProperty* AttributeCarrier::getAttribute(uint32_t type, int face) const {
  const AttachRule* const rule = findAttachRule(type);
  if (!rule) return nullptr;
  PRJEntity* found = attachments().find(rule->kind, rule->isByFace() ? faceKey(face) : AttachFace("object"));
  if (!found && rule->isByFace()) found = attachments().find(rule->kind, "AllFaces");
  // The material may itself be handed down, so a finish can come from the parent's material.
  if (!found && rule->scope == Scope::finish) {
    const PRJEntity* const material = attachments().find("material", "object");
    if (material) found = material->attachments().find(rule->kind, "property");
  }
  return found ? found->asProperty() : nullptr;
}

int AttributeCarrier::getAttributeOrigin(uint32_t type, int face) const {
  const AttachRule* const rule = findAttachRule(type);
  if (!rule) return AttributeOrigin::none;
  if (rule->isByFace()) {
    // With the faceKey above, face 0 is already AllFaces, so its origin is face and not allFaces.
    // What a part handed down counts like the object's own here, as find does not tell them apart.
    if (attachments().find(rule->kind, faceKey(face))) return AttributeOrigin::face;
    if (attachments().find(rule->kind, "AllFaces")) return AttributeOrigin::allFaces;
    // This is the origin of the material itself, whether or not it brings an attribute of this
    // type.
    if (rule->scope == Scope::finish) return getAttributeOrigin(AttributeType::material);
    return AttributeOrigin::none;
  }
  const AttachOrigin origin = attachments().getOrigin(rule->kind, "object");
  if (origin == AttachOrigin::local) return AttributeOrigin::object;
  const bool isHandedDown = origin == AttachOrigin::inherited && rule->scope == Scope::inheritable;
  return isHandedDown ? AttributeOrigin::parent : AttributeOrigin::none;
}

void AttributeCarrier::setInheritedMaterial(Interface::IProperty* material) {
  const AttachRule* const rule = findAttachRule(AttributeType::material);
  if (!rule || rule->scope != Scope::inheritable) return;
  attachments().setInherited(material ? &material->entity() : nullptr, rule->kind, "object");
}

void AttributeCarrier::setInherited(uint32_t type, Interface::IProperty* attribute, int face) {
  const AttachRule* const rule = findAttachRule(type);
  if (!rule) return;
  const bool isFace = rule->isByFace() && face != 0;
  // A single face is looked up before AllFaces, so something handed down to face 3, YHigh, would
  // hide the object's own choice for all. Passing null also removes what was handed down there
  // earlier.
  if (isFace && attachments().getOrigin(rule->kind, "AllFaces") == AttachOrigin::local) attribute = nullptr;
  attachments().setInherited(attribute ? &attribute->entity() : nullptr, rule->kind,
                             rule->isByFace() ? faceKey(face) : AttachFace("object"));
}

void AttributeCarrier::setInheritedGroup(GroupKind kind, PRJGroup* group) {
  attachments().setInherited(group, keyOf(kind), "object");
}

bool AttributeCarrier::collectFaceAttributes(uint32_t type, std::map<int, Interface::IProperty*>& byFace) const {
  bool found = false;
  for (int face = 0; face <= 7; ++face) {
    Interface::IProperty* const attribute = getAttribute(type, face);
    if (!attribute) continue;
    // A type that is not by face gives the same attribute for all eight numbers. An entry that is
    // there already stays, and the result is true all the same.
    byFace.emplace(face, attribute);
    found = true;
  }
  return found;
}

bool AttributeCarrier::hasAttributeOfType(uint32_t type) const {
  for (int face = 0; face <= 7; ++face) {
    if (canAttachAttribute(type, face) && getAttribute(type, face)) return true;
  }
  return false;
}

PRJGroup* AttributeCarrier::getGroup(GroupKind kind) const {
  // The unchecked cast relies on join and setInheritedGroup, which put a PRJGroup under these
  // keys.
  return static_cast<PRJGroup*>(attachments().find(keyOf(kind), "object"));
}

void AttributeCarrier::attachGridConstraint(Interface::IProperty& constraint, int axis) {
  attachments().attach(&constraint.entity(), "gridconstraint", gridConstraintFace(axis, analysisOf(constraint)));
}

void AttributeCarrier::detachGridConstraint(int axis, uint32_t mode) {
  attachments().detach("gridconstraint", gridConstraintFace(axis, mode));
}

void AttributeCarrier::replaceGridConstraint(Interface::IProperty& constraint, int axis) {
  const uint32_t mode = analysisOf(constraint);
  // The mode comes from the constraint and not from the running product, so the place emptied is
  // the one that attachGridConstraint fills next.
  if (getGridConstraintAttribute(axis, mode)) detachGridConstraint(axis, mode);
  attachGridConstraint(constraint, axis);
}

Interface::IProperty* AttributeCarrier::getGridConstraintAttribute(int axis, uint32_t mode) const {
  if (Interface::IProperty* const owners = getOwnerGridConstraint(axis, mode)) return owners;
  PRJEntity* const attached = attachments().find("gridconstraint", gridConstraintFace(axis, mode));
  return attached ? attached->asProperty() : nullptr;
}

GridConstIF* AttributeCarrier::getGridConstraint(int axis, uint32_t mode) const {
  return dynamic_cast<GridConstIF*>(getGridConstraintAttribute(axis, mode));
}

bool AttributeCarrier::collectGridConstraints(std::array<GridConstIF*, 3>& constraints) const {
  bool found = false;
  for (int i = 0; i < 3; ++i) {
    GridConstIF* const constraint = getGridConstraint(i + 1, currentProductMode().analysis);
    if (!constraint) continue;
    if (!constraints[i]) constraints[i] = constraint;
    found = true;
  }
  return found;
}
