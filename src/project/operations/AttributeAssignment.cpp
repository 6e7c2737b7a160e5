/*
 * Attaches attributes to objects and takes them off again, for one face or for the whole object. A
 * record enters through assignAttribute, which finds object and attribute and passes them to
 * attachAttributeObject; that one tries the faces and updates the project's state, and only after
 * its success does the observer hear of the change. unassignAttribute takes the same way back with
 * the detaching helpers. These helpers settle which faces are meant, and whether an attribute is
 * the object's own or only shows through from elsewhere. The searches further down resolve
 * references by serial or by name.
 */
#include "project/operations/AttributeAssignment.h"

#include <iterator>
#include <span>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJProperty.h"
#include "attributes/PRJThermalP.h"
#include "data/DataChangeRecord.h"
#include "data/TypeSet.h"
#include "geometry/PRJSourceCuboid.h"
#include "smartparts/GOFan.h"
#include "smartparts/GOGenericObject.h"
#include "smartparts/electronics/GONetwork.h"
#include "smartparts/electronics/GOPCB.h"
#include "smartparts/electronics/SmartAssembly.h"

namespace {

constexpr int lastFace = 7;

// What the whole object means: the faces are tried one after the other. Face 0 holds for those without one of their
// own, and faces that an object lacks refuse. What is taken off goes from every face.
std::span<const int> facesOfWhole(const PRJTransfObj& object, uint32_t type, bool isTakenOff) {
  // Static, because the returned span points into these arrays after the function has ended.
  static constexpr int wholeAndFaces[] = {0, 1, 2, 3, 4, 5, 6, 7}, hotAndColdSide[] = {5, 6};
  if (object.getTypeCode() == TypeCode::thermoElectricCooler) return hotAndColdSide;
  const bool isAttachedOnce = !AttributeAssignment::acceptsFaceAttributes(object) ||
                              (object.getTypeCode() == TypeCode::net && type == AttributeType::surface);
  // Attaching and taking off differ on purpose. A surface for a net is attached at face 0 alone,
  // but taken off from 0 to 7, so that nothing is left on a single face. A type that does not hang
  // on faces gets face 0 both ways.
  const bool isOne = !AttributeType::hangsOnFaces(type) || (isAttachedOnce && !isTakenOff);
  return std::span(wholeAndFaces).first(isOne ? 1 : std::size(wholeAndFaces));
}

// Parts hold more for their primitives than users may give them.
bool isOffered(const PRJTransfObj& object, uint32_t type, int face) {
  if (face < 0 || face > lastFace) return false;
  const bool isPart = dynamic_cast<const GOGenericObject*>(&object) != nullptr;
  // The object is asked only in these two cases. For anything else the answer is true, and
  // attachAttribute itself still has the last word.
  const bool isAsked =
      (isPart && GOGenericObject::isHeldForPrimitives(type)) || (AttributeType::hangsOnFaces(type) && face != 0);
  return !isAsked || object.canAttachAttribute(type, face);
}

bool attach(PRJTransfObj& object, Interface::IProperty& attribute, int face) {
  return isOffered(object, attribute.getTypeCode(), face) && object.attachAttribute(attribute, face);
}

// A fan has a transient for its air, and shows it on its sheet alone.
bool hasAttached(const PRJTransfObj& object, uint32_t type, int face) {
  const auto* const fan = type == AttributeType::transient ? dynamic_cast<const GOFan*>(&object) : nullptr;
  const PRJFanP* const air = fan ? fan->getFanAttribute() : nullptr;
  // Once the fan has its air attribute, that alone decides, whatever the face; a fan without one
  // is looked at like other objects.
  return air ? air->getTransient() != nullptr : object.getAttribute(type, face) != nullptr;
}

// Detaching succeeds where nothing hangs, too.
bool detach(PRJTransfObj& object, uint32_t type, int face) {
  // This check comes first because detachAttribute reports success on an empty place, which would
  // make callers count a removal that never happened.
  if (!hasAttached(object, type, face)) return false;
  const int origin = object.getAttributeOrigin(type, face);
  // A surface counts as the object's own only with the origin `face`; with another origin it is
  // taken to come from the material and stays. Other types stay only when they come from the
  // parent or from the attribute for all faces.
  const bool isOfMaterial = type == AttributeType::surface && origin != AttributeOrigin::face;
  const bool isOwn = !isOfMaterial && origin != AttributeOrigin::parent && origin != AttributeOrigin::allFaces;
  return isOwn && object.detachAttribute(type, face);
}

// An attribute for all faces shows on each that has none of its own. So that it can go from one of them, the others get
// it for themselves.
bool detachFromFace(PRJTransfObj& object, uint32_t type, int face) {
  if (!AttributeType::hangsOnFaces(type)) return detach(object, type, face);
  if (!isOffered(object, type, face)) return false;
  const bool isDetached = detach(object, type, face);
  // Read again after the detaching: with the face's own attribute gone, the one for all faces may
  // show through, and it has to go from this face as well.
  if (object.getAttributeOrigin(type, face) != AttributeOrigin::allFaces) return isDetached;
  Interface::IProperty& forAll = *object.getAttribute(type);
  // With face 3 to be cleared and nothing else attached singly, faces 1, 2 and 4 to 7 each get the
  // attribute here. This has to happen before face 0 is emptied, since afterwards the origin no
  // longer tells which faces were showing it.
  for (int each = 1; each <= lastFace; ++each) {
    if (each != face && object.getAttributeOrigin(type, each) == AttributeOrigin::allFaces)
      attach(object, forAll, each);
  }
  object.detachAttribute(type);
  object.detachAttribute(type, face);  // whose place can be that of another one, as on prisms
  return true;
}

template <class Change>
void forEachAxis(int axis, Change change) {
  // Axis 0 stands for all three, so 0 changes 1, 2 and 3, while 2 changes only 2. A value outside
  // 0 to 3 changes nothing.
  for (int each = 1; each <= 3; ++each) {
    if (axis == 0 || axis == each) change(each);
  }
}

}  // namespace

bool AttributeAssignment::acceptsFaceAttributes(const PRJTransfObj& object) {
  constexpr TypeSet asWhole = typesWith(wholeIsOnePlace);
  const PRJTransfObj* const parent = object.getParent();
  // A source cuboid directly under a controller takes attributes only as a whole, though its type
  // alone would not tell.
  const bool isControlled =
      object.getTypeCode() == TypeCode::sourceCuboid && parent && parent->getTypeCode() == TypeCode::controller;
  return !isControlled && !asWhole.contains(object.getTypeCode());
}

void AttributeAssignment::tellChange(PRJTransfObj& object, uint32_t type) const {
  zyndata::DataChangeRecord changes;
  changes.addChangedAttribute(static_cast<int32_t>(type));
  if (type == AttributeType::gridConstraint) changes.mark(zyndata::Change::gridConstraint);
  tell(&ProjectObserver::objectAttributesChanged, object, changes);
}

int AttributeAssignment::attachAttributeObject(PRJTransfObj& object, Interface::IProperty& attribute, int face,
                                               int axis) {
  const uint32_t type = attribute.getTypeCode();
  state.modified = 1;
  // Grid constraints belong to axes, not faces, so `face` is ignored and the objects are not asked
  // whether they accept one.
  if (type == AttributeType::gridConstraint) {
    state.attributeAttached(object, type);
    forEachAxis(axis, [&](int each) { object.replaceGridConstraint(attribute, each); });
    return 1;
  }
  // The package is set anew from its own record together with the material, and no face is tried.
  if (auto* const package = dynamic_cast<GONetwork*>(&object); package && type == AttributeType::material) {
    package->setFromRecord(package->getRecord(), dynamic_cast<PRJMaterialP*>(&attribute));
    return state.fail(ProjectStatus::notAttached);  // as its host knows it
  }
  bool isAttached = false;
  // A given face becomes a list of one, so both cases share the loop. One face that accepts is
  // enough for success; refusals by the others are not reported.
  for (const int each : face == 0 ? facesOfWhole(object, type, false) : std::span<const int>(&face, 1)) {
    if (attach(object, attribute, each)) isAttached = true;
  }
  if (!isAttached) return state.fail(ProjectStatus::notAttached);
  state.attributeAttached(object, type);

  auto* const source = dynamic_cast<PRJSourceCuboid*>(&object);
  const bool actsOnSide = type == AttributeType::source || type == AttributeType::control;
  // A collapsed source has only two sides to act on: face 1 sets the side to true, face 2 to
  // false. Other faces, and 0 for the whole, leave the side as it was.
  if (source && actsOnSide && source->getCollapsedTo() != 0 && (face == 1 || face == 2)) source->setSide(face == 1);
  return 1;
}

void AttributeAssignment::attachDefaultThermal(PRJTransfObj& object) {
  const auto* const board = dynamic_cast<const GOPCB*>(&object);
  const ProjectAttributes& attributes = project.attributes;
  // Only a board that says it is not conducting gets the other default; every other object gets
  // the conducting one. Either may be null, and then nothing is attached.
  PRJThermalP* const thermal =
      board && !board->isConducting() ? attributes.getNonConductingThermal() : attributes.getConductingThermal();
  if (thermal) object.attachAttribute(*thermal);
}

int AttributeAssignment::assignAttribute(const AssignmentRecord& record) {
  PRJTransfObj* const object = findObject(record.object);
  PRJProperty* attribute = project.attributeLibrary.find(record.attribute.serial, record.type);
  // The search goes from exact to loose: serial and type in the library, then the smart assemblies
  // around the object, then the name. The status is set before the fallbacks, so it is also set
  // when one of them succeeds.
  if (!attribute) {
    state.status = ProjectStatus::unsupportedAttribute;
    if (object) attribute = findSmartAssemblyAttribute(record.attribute, *object, record.type);
    if (!attribute) attribute = findAttributeByNameAndType(record.attribute.getName(), record.type);
  }
  if (!attribute || !object) return state.fail(ProjectStatus::missing);
  const uint32_t objectType = object->getTypeCode();
  // The domain's fluid is a setting of the project, so it is handed over by serial and skips the
  // attaching below.
  if (record.type == AttributeType::fluid && objectType == TypeCode::overallDomain) {
    return project.setDomainFluid(attribute->getSerial());
  }
  // For a hole's material the observer hears of the object before the change and again after it,
  // around the usual message about attributes.
  const bool isHoleFill = record.type == AttributeType::material && objectType == TypeCode::hole;
  if (isHoleFill) tell(&ProjectObserver::objectChanging, *object);
  if (!attachAttributeObject(*object, *attribute, record.face, record.axis)) return 0;
  tellChange(*object, record.type);
  if (isHoleFill) tell(&ProjectObserver::objectUpdated, *object);
  return 1;
}

int AttributeAssignment::unassignAttribute(const AssignmentRecord& record) {
  PRJTransfObj* const object = findObject(record.object);
  if (!object) return 0;
  const uint32_t type = record.type;
  state.modified = 1;
  if (type == AttributeType::gridConstraint) {
    state.attributeAttached(*object, type);
    // Only the constraint for the current analysis is detached.
    forEachAxis(record.axis, [&](int axis) { object->detachGridConstraint(axis, currentProductMode().analysis); });
    tellChange(*object, type);
    return 1;
  }
  // Taking a material off an active object outdates the solution; a deactivated object leaves it
  // as it is.
  if (type == AttributeType::material && object->state.deactivated == 0) state.solutionOutOfDate = 1;
  bool isDetached = record.face != 0 && detachFromFace(*object, type, record.face);
  // Exactly one of the two ways runs, as the list is empty for a given face. The whole needs no
  // detachFromFace, because no face remains that would have to keep a copy.
  for (const int face : record.face == 0 ? facesOfWhole(*object, type, true) : std::span<const int>()) {
    if (detach(*object, type, face)) isDetached = true;
  }
  if (!isDetached) return state.fail(ProjectStatus::notDetached);
  state.attributeAttached(*object, type);
  tellChange(*object, type);
  return 1;
}

// Searches

PRJProperty* AttributeAssignment::findSmartAssemblyAttribute(const EntityRecord& attribute, const PRJTransfObj& object,
                                                             uint32_t type) {
  // Starts with the object itself and goes outwards, so the nearest assembly wins. A match in
  // serial but not in type does not end the search.
  for (const PRJTransfObj* around = &object; around; around = around->getParent()) {
    const auto* const assembly = dynamic_cast<const SmartAssembly*>(around);
    PRJProperty* const found = assembly ? assembly->findAttributeBySerial(attribute.serial) : nullptr;
    if (found && found->getTypeCode() == type) return found;
  }
  return nullptr;
}

FindAttribute AttributeAssignment::references(const PRJTransfObj* place,
                                              const SerialTranslationMap* translation) const {
  // The library's lookup is made once and kept in the answer, but `place` is kept as a bare
  // pointer and has to outlive it. Assemblies come before the library here, the reverse of
  // assignAttribute, and the translation reaches only the library's lookup.
  return [place, inLibrary = project.attributes.references(translation)](const EntityRecord& identity, uint32_t type) {
    PRJProperty* const own = place ? findSmartAssemblyAttribute(identity, *place, type) : nullptr;
    return own ? own : inLibrary(identity, type);
  };
}

PRJProperty* AttributeAssignment::findAttributeByNameAndType(std::string_view name, uint32_t type) const {
  PRJProperty* last = nullptr;
  for (PRJProperty* const attribute : project.attributeLibrary.all(type)) {
    // No early exit: of several attributes with the same name, the last in the library's order is
    // the answer.
    if (attribute->getName() == name) last = attribute;
  }
  return last;
}

PRJProperty* AttributeAssignment::findAttributeByName(std::string_view name) const {
  PRJProperty* last = nullptr;
  for (const AttributeRule& rule : attributeRules) {
    // Across types the last one wins too, so the order of attributeRules decides between, say, a
    // material and a surface of the same name.
    if (PRJProperty* const found = findAttributeByNameAndType(name, rule.type)) last = found;
  }
  return last;
}

void AttributeAssignment::collectGridConstraintUsers(const zynserial& constraint, std::vector<ZYNSerial>& users) const {
  // Each type in this set has to be a composite, because the walk below dereferences asComposite()
  // without a check.
  constexpr TypeSet entered = typesOf(TypeKind::assembly) | smartParts;
  const auto walk = [&](const auto& self, const PRJComposite& composite) -> void {
    for (const auto& child : composite.userChildren()) {
      for (int axis = 1; axis <= 3; ++axis) {
        const auto* const used = child->getGridConstraintAttribute(axis, currentProductMode().analysis);
        if (!used || !used->entity().hasSerial(constraint)) continue;
        users.push_back(child->getSerial());
        // One axis is enough: an object that uses the constraint on all three is listed once. Its
        // children are still visited afterwards.
        break;
      }
      if (entered.contains(child->getTypeCode())) self(self, *child->asComposite());
    }
  };
  // Serials are appended to what `users` already holds, parents before their children; without a
  // root assembly it stays as it was.
  if (const PRJAssembly* const root = project.geometricModel.getRootAssembly()) walk(walk, *root);
}

std::size_t AttributeAssignment::getTransientSaveTimes(std::vector<float>& times) const {
  times = project.transientSaveTimes.getSaveTimes();
  return times.size();
}

void AttributeAssignment::takeOverAttributes(Project& other) {
  project.attributes.takeAll(other.attributes);
  project.groups.shareWith(other.groups);
}
