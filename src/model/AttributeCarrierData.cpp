// How data sets show and change what hangs on an object.
#include <algorithm>
#include <span>

#include "data/DataChangeRecord.h"
#include "datasets/AttachmentDataSet.h"
#include "model/AttributeCarrier.h"

using zyndata::AttachmentProperty;
using zyndata::AttachmentPropertyGroup;
using zyndata::AttributeResolver;
using zyndata::Change;
using zyndata::DataChangeRecord;
using zyndata::GridConstraintProperty;

namespace {

// Face 0, the whole object, is not counted. Members of a group start at 0, so face n is member n -
// 1.
constexpr int faceCount = 7;

// Face 1 to 7 of the entries that a group offers, with what the object shows there.
struct ShownFace {
  int face;
  Interface::IProperty* attribute;
};
std::vector<ShownFace> shownFaces(const AttributeCarrier& object, uint32_t type, const AttachmentPropertyGroup& group) {
  std::vector<ShownFace> faces;
  faces.reserve(faceCount);
  for (int face = 1; face <= faceCount; ++face) {
    if (group.isMemberValid(face - 1)) faces.push_back({face, object.getOwnAttribute(type, face)});
  }
  return faces;
}

// The choice for all, as it was before a change: what all showed, or mixed.
template <class Shown>
bool keepCommon(const Shown& shown, AttachmentPropertyGroup& previous) {
  // An empty list counts as all the same without shown[0] being read; previous is then left alone
  // and the result is true.
  const bool same = std::ranges::all_of(shown, [&](const auto& one) { return one.attribute == shown[0].attribute; });
  if (!same) {
    previous.selector.setMixed();
  } else if (!std::empty(shown)) {
    previous.setAttachment(shown[0].attribute);
  }
  return same;
}

}  // namespace

bool AttributeCarrier::offersAttribute(uint32_t type, int face) const {
  return type == AttributeType::gridConstraint ? canHaveGridConstraint() : canAttachAttribute(type, face);
}

void AttributeCarrier::offerAttachments(zyndata::AttachmentDataSet& set) const {
  for (const unsigned type : zyndata::AttachmentDataSet::getTypes()) {
    set.offer(offersAttribute(type), {type});
    // The members of the grid constraint group stand for axes and not for faces, so they are left
    // alone here.
    AttachmentPropertyGroup* const faces = type == AttributeType::gridConstraint ? nullptr : set.groupFor(type);
    const AttachRule* const rule = faces ? findAttachRule(type) : nullptr;
    const bool isByFace = rule && rule->isByFace();
    for (int face = 1; faces && face <= faceCount; ++face) {
      // A type carried as a whole switches all seven faces off, even where canAttachAttribute
      // would accept the face number.
      faces->setMemberValid(face - 1, isByFace && offersAttribute(type, face));
    }
  }
}

void AttributeCarrier::fillAttachmentDataSet(zyndata::AttachmentDataSet& set) {
  for (const unsigned type : zyndata::AttachmentDataSet::getTypes()) {
    if (!findAttachRule(type) || !set.settingFor(type)->valid) continue;
    if (AttachmentPropertyGroup* const faces = set.groupFor(type)) {
      getFaceAttributes(type, *faces);
    } else {
      const auto [attribute, inherited] = getAttachmentFor(type);
      set.entryFor(type)->initAttachment(attribute, inherited);
    }
  }
  fillGridConstraintProperty(set.gridConstraint);
}

void AttributeCarrier::applyAttachmentDataSet(zyndata::AttachmentDataSet& next, zyndata::AttachmentDataSet& previous,
                                              DataChangeRecord& record) {
  for (const unsigned type : zyndata::AttachmentDataSet::getTypes()) {
    if (findAttachRule(type)) applyAttachment(type, next, previous, record);
  }
  applyGridConstraintProperty(next.gridConstraint, previous.gridConstraint, record);
}

void AttributeCarrier::applyAttachment(uint32_t type, zyndata::AttachmentDataSet& next,
                                       zyndata::AttachmentDataSet& previous, DataChangeRecord& record) {
  AttachmentPropertyGroup* const faces = next.groupFor(type);
  // A next set that holds previous values means undo, which exchangeAttachment has to know. Both
  // sets must have the same groups and entries, as those of previous are used unchecked.
  const bool isChanged = faces ? applyFaceAttributes(type, *faces, *previous.groupFor(type))
                               : exchangeAttachment(*next.entryFor(type), *previous.entryFor(type), next.holdsPrevious);
  if (!isChanged) return;
  record.addChangedAttribute(static_cast<int32_t>(type));
  if (type == AttributeType::thermal) record.markAttached(type, Change::power);

  // A deactivated object is still recorded as changed, but sends none of the notices below. Its
  // attaching or detaching was already told by the calls above.
  AttributeResolver* const resolver = isDeactivated() ? nullptr : next.getAttributeResolver();
  if (!resolver) return;
  const bool isOfMaterial = type == AttributeType::material || type == AttributeType::surface;
  if (type == AttributeType::material) resolver->notifyMaterialChange();
  // A material sends two notices, the material change first. A surface sends this one with true,
  // thermal and radiation send it with false.
  if (isOfMaterial || type == AttributeType::thermal || type == AttributeType::radiation) {
    resolver->notifyAttributeChange(isOfMaterial);
  }
}

AttributeCarrier::Attachment AttributeCarrier::getAttachmentFor(uint32_t type) const {
  Interface::IProperty* const attribute = getAttribute(type);
  const bool isMaterial = attribute && type == AttributeType::material;
  return {attribute, isMaterial && getAttributeOrigin(type) == AttributeOrigin::parent};
}

bool AttributeCarrier::exchangeAttachment(AttachmentProperty& next, AttachmentProperty& previous, bool isUndo) {
  const uint32_t type = next.getAttachmentId().getTypeCode();
  Interface::IProperty* chosen;
  if (!next.getModifiedAttachment(chosen)) return false;
  const auto [present, inherited] = getAttachmentFor(type);
  // Undo must go on even when the attribute looks the same. Say the object had its own material M,
  // the parent hands down M too, and the own one was detached: the object still shows M, now
  // inherited. Undo chooses M, which equals what is present, yet it has to be attached again to be
  // the object's own.
  if (chosen == present && !(isUndo && inherited)) return false;
  if (!notifyAttachmentChange(chosen, type, next.getAttributeResolver(), 0)) return false;
  previous.setValid(true);
  previous.setAttachment(present, inherited);
  return true;
}

bool AttributeCarrier::notifyAttachmentChange(Interface::IProperty* attribute, uint32_t type,
                                              AttributeResolver* resolver, int face) {
  // The object is changed before the resolver hears of it, and a refused change is not told. The 0
  // passed below in third place is the axis, which plays no part here.
  if (!(attribute ? attachAttribute(*attribute, face) : detachAttribute(type, face))) return false;
  if (!resolver) return true;
  if (attribute) {
    resolver->notifyAttached(*attribute, *this, 0, static_cast<unsigned>(face));
  } else {
    resolver->notifyDetached(*this, type, 0, static_cast<unsigned>(face));
  }
  return true;
}

Interface::IProperty* AttributeCarrier::getOwnAttribute(uint32_t type, int face) const {
  Interface::IProperty* const attribute = getAttribute(type, face);
  if (!attribute) return nullptr;
  const int origin = getAttributeOrigin(type, face);
  // An attribute for all faces counts as own on each face that shows it. For a type whose row is
  // not by face, getAttributeOrigin answers object, parent or none, so the result is null even if
  // the attribute hangs on the object.
  return origin == AttributeOrigin::face || origin == AttributeOrigin::allFaces ? attribute : nullptr;
}

void AttributeCarrier::getFaceAttributes(uint32_t type, AttachmentPropertyGroup& group) {
  Interface::IProperty* const whole = getAttribute(type);
  // True when the whole object shows something that does not hang on it, such as a finish of its
  // material.
  const bool inherited = whole && !getOwnAttribute(type, 0);
  for (const auto& [face, attribute] : shownFaces(*this, type, group)) {
    group.reloadMemberAttachment(face - 1, attribute ? attribute : whole, !attribute && inherited);
  }
  group.updateFromMembers(inherited);
}

// A choice for all faces is taken first, and hangs on the object as a whole, too; then those of single faces. Without
// one for all, each face keeps as its own what it showed. The old group gets what hung on the whole and on each face
// itself. It offers all faces of the object; the next one, which may be that of several objects, those that all have.
bool AttributeCarrier::applyFaceAttributes(uint32_t type, AttachmentPropertyGroup& next,
                                           AttachmentPropertyGroup& previous) {
  AttributeResolver* const resolver = next.selector.getAttributeResolver();
  // Without a resolver nothing is applied, and the result is the same as for no change.
  if (!resolver || !findAttachRule(type)) return false;
  Interface::IProperty* forAll = nullptr;
  const bool isForAll = next.getModifiedAttachment(forAll);
  if (!isForAll && std::ranges::none_of(next.members, &AttachmentProperty::isModified)) return false;
  struct Place {
    int face;
    // What hangs on the place itself, null where it only shows that of the whole or the material,
    // and what shall hang there afterwards.
    Interface::IProperty *before, *after;
  };
  // Without a choice for all, forAll is null and the whole is detached. Example: A hangs on the
  // whole and B is chosen for face 2. The places become 0 from A to null, 2 from null to B, and
  // each other offered face from null to A, so these look as before.
  std::vector<Place> places{{0, getOwnAttribute(type, 0), forAll}};
  bool isChanged = isForAll;
  for (const auto& [face, shown] : shownFaces(*this, type, previous)) {
    const bool isOwn = getAttributeOrigin(type, face) == AttributeOrigin::face;
    Interface::IProperty* chosen = isForAll ? forAll : shown;
    // An unmodified member has to leave chosen as set above, since it is used below either way.
    if (next.getModifiedMemberAttachment(face - 1, chosen)) isChanged = isChanged || chosen != shown;
    places.push_back({face, isOwn ? shown : nullptr, chosen});
  }
  if (!isChanged) return false;

  previous.setValid(true);
  previous.setAttachment(places[0].before);
  for (const Place& place : std::span(places).subspan(1)) previous.setMemberAttachment(place.face - 1, place.before);
  // The whole is told first, and takes all faces along; then those that differ from it.
  const bool differs = std::ranges::any_of(places, [](const Place& place) { return place.before != place.after; });
  // A notice for the whole is needed when there is a choice for all or when something hung on the
  // whole that now goes.
  const bool tellsWhole = differs && (isForAll || places[0].before);
  for (const auto& [face, before, after] : places) {
    // After a notice for the whole, a face with an attribute other than forAll is told even if it
    // keeps its own, because that notice covered it too. The remaining faces are changed without a
    // notice. If the whole is not told, each changed face is.
    const bool isTold = tellsWhole ? face == 0 || (after && after != forAll) : before != after;
    if (isTold || before != after) notifyAttachmentChange(after, type, isTold ? resolver : nullptr, face);
  }
  return true;
}

void AttributeCarrier::fillGridConstraintProperty(GridConstraintProperty& group) {
  for (int axis = 1; axis <= 3; ++axis) {
    group.reloadMemberAttachment(axis - 1, getGridConstraintAttribute(axis, currentProductMode().analysis), false);
  }
  group.updateFromMembers(false);
}

bool AttributeCarrier::applyGridConstraintProperty(GridConstraintProperty& next, GridConstraintProperty& previous,
                                                   DataChangeRecord& record) {
  struct ShownAxis {
    Interface::IProperty* attribute;
  } shown[3];
  for (int i = 0; i < 3; ++i) shown[i] = {getGridConstraintAttribute(i + 1, currentProductMode().analysis)};

  bool changed = false;
  Interface::IProperty* chosen;
  if (next.getModifiedAttachment(chosen)) {
    // The axes change without notices, and a single one with axis 0 follows for all three.
    for (int axis = 1; axis <= 3; ++axis) applyAxisGridConstraint(next, previous, chosen, axis, false);
    // This works from shown, because the object already carries the new constraints. If no axis
    // had one, there is no detaching to tell.
    const bool hadNone = keepCommon(shown, previous) && !shown[0].attribute;
    if (AttributeResolver* const resolver = next.selector.getAttributeResolver()) {
      if (chosen) {
        resolver->notifyAttached(*chosen, *this, 0, 0);
      } else if (!hadNone) {
        resolver->notifyDetached(*this, AttributeType::gridConstraint, 0, 0);
      }
    }
    changed = true;
  } else {
    for (int axis = 1; axis <= 3; ++axis) {
      // The order of the tests matters: chosen has a value to compare only once the member is
      // known to be modified.
      if (!next.getModifiedMemberAttachment(axis - 1, chosen) || chosen == shown[axis - 1].attribute) continue;
      applyAxisGridConstraint(next, previous, chosen, axis, true);
      changed = true;
    }
  }
  if (changed) {
    record.markAttached(AttributeType::gridConstraint, Change::gridConstraint);
    record.addChangedAttribute(AttributeType::gridConstraint);
  }
  return changed;
}

void AttributeCarrier::applyAxisGridConstraint(GridConstraintProperty& next, GridConstraintProperty& previous,
                                               Interface::IProperty* attribute, int axis, bool notify) {
  const uint32_t mode = currentProductMode().analysis;
  // The old constraint has to be read before it is replaced below.
  previous.setMemberAttachment(axis - 1, getGridConstraintAttribute(axis, mode));
  next.setMemberAttachment(axis - 1, attribute);  // also where one for all directions was chosen
  next.markMemberModified(axis - 1);
  AttributeResolver* const resolver = notify ? next.selector.getAttributeResolver() : nullptr;
  if (attribute) {
    // The place filled follows from the analysis of the constraint itself, while detaching below
    // goes by that of the running product.
    attachGridConstraint(*attribute, axis);
    if (resolver) resolver->notifyAttached(*attribute, *this, static_cast<unsigned>(axis), 0);
  } else {
    detachGridConstraint(axis, mode);
    if (resolver) resolver->notifyDetached(*this, AttributeType::gridConstraint, static_cast<unsigned>(axis), 0);
  }
}

void AttributeCarrier::fillAttachmentProperty(uint32_t type, AttachmentPropertyGroup& group) {
  Interface::IProperty* const attribute = getAttribute(type);
  // Marked as inherited when the attribute shown does not hang on the object, as with one that the
  // material brings.
  group.selector.reloadAttachment(attribute, attribute && !getOwnAttribute(type, 0));
}

bool AttributeCarrier::applyAttachmentProperty(uint32_t type, AttachmentPropertyGroup& next,
                                               AttachmentPropertyGroup& previous) {
  Interface::IProperty* chosen;
  if (!next.getModifiedAttachment(chosen)) return false;
  // Null is kept where the material brought the attribute, so the old state does not turn it into
  // the object's own.
  previous.setAttachment(getOwnAttribute(type, 0));
  notifyAttachmentChange(chosen, type, next.selector.getAttributeResolver(), 0);
  return true;
}

Interface::IProperty* AttributeCarrier::promoteFaceSevenAttachment(uint32_t type, AttachmentPropertyGroup& group) {
  if (Interface::IProperty* const chosen = group.selector.getAttachment()) return chosen;
  Interface::IProperty* const ofTheSlope = getOwnAttribute(type, faceCount);
  // One that is for all faces has the origin allFaces and belongs to the whole already, so there
  // is nothing to promote.
  if (!ofTheSlope || getAttributeOrigin(type, faceCount) != AttributeOrigin::face) return nullptr;
  notifyAttachmentChange(ofTheSlope, type, group.selector.getAttributeResolver(), 0);
  group.selector.reloadAttachment(ofTheSlope, false);
  // Single faces are found before AllFaces and would hide the new choice, so they are cleared.
  // This comes after the attaching, so that the attribute stays in use throughout; the notice for
  // the whole has been given, and none follows for the faces.
  for (int face = 1; face <= faceCount; ++face) detachAttribute(type, face);
  return ofTheSlope;
}
