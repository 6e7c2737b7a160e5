/*
 * Keeps the entry for a whole object in step with those for its faces or grid directions. After
 * the members have been loaded, updateFromMembers compares the valid ones and either lifts their
 * common attribute into the selector or shows it as mixed; reloadAllAttachments goes the other
 * way, from the whole to the parts. Changes are then read separately, from the selector and from
 * each member. Members that are not valid take no part in comparisons and searches.
 */
#include "data/AttachmentPropertyGroup.h"

#include <algorithm>

#include "data/AttributeType.h"

namespace zyndata {
namespace {

struct FaceKeys {
  unsigned type;
  std::string_view keys[7];
};
// Within a row the keys follow the order of the faces, so member 0 is x high and member 6 the
// slope. The radiation row has to remain the last, because getFaceKeys falls back on it.
constexpr FaceKeys faceKeys[] = {
    {AttributeType::surface,
     {"surfaceX0High", "surfaceX0Low", "surfaceY0High", "surfaceY0Low", "surfaceZ0High", "surfaceZ0Low",
      "surfaceSlope"}},
    {AttributeType::surfaceExchange,
     {"surfaceExX0High", "surfaceExX0Low", "surfaceExY0High", "surfaceExY0Low", "surfaceExZ0High", "surfaceExZ0Low",
      "surfaceExSlope"}},
    {AttributeType::ambient,
     {"ambientX0High", "ambientX0Low", "ambientY0High", "ambientY0Low", "ambientZ0High", "ambientZ0Low",
      "ambientSlope"}},
    {AttributeType::radiation,  // and any other type
     {"radiationX0High", "radiationX0Low", "radiationY0High", "radiationY0Low", "radiationZ0High", "radiationZ0Low",
      "radiationSlope"}},
};
constexpr std::string_view directionKeys[] = {"gridDirX", "gridDirY", "gridDirZ"};

}  // namespace

AttachmentPropertyGroup::AttachmentPropertyGroup(DataSet& owner, unsigned id, std::string_view name, unsigned type,
                                                 std::span<const std::string_view> memberNames)
    : SelectorGroup(owner, id, ValueType::attachmentGroup, name, memberNames, type) {}

bool AttachmentPropertyGroup::getModifiedAttachment(Interface::IProperty*& attribute) const {
  return selector.getModifiedAttachment(attribute);
}

void AttachmentPropertyGroup::reloadMemberAttachment(std::size_t member, const Interface::IProperty* attribute,
                                                     bool inherited) {
  if (member < members.size()) members[member].reloadAttachment(attribute, inherited);
}

void AttachmentPropertyGroup::setMemberAttachment(std::size_t member, const Interface::IProperty* attribute) {
  if (member < members.size()) members[member].setAttachment(attribute, false);
}

bool AttachmentPropertyGroup::getModifiedMemberAttachment(std::size_t member, Interface::IProperty*& attribute) const {
  return member < members.size() && members[member].getModifiedAttachment(attribute);
}

void AttachmentPropertyGroup::markMemberModified(std::size_t member) {
  if (member < members.size()) members[member].markModifiedFromMixed();
}

bool AttachmentPropertyGroup::isMemberValid(std::size_t member) const {
  return member < members.size() && members[member].valid;
}

void AttachmentPropertyGroup::updateFromMembers(bool keepInherited) {
  uniform = membersAgree();
  // Members that differ keep their own attributes and flags; the selector alone changes.
  if (!uniform) return selector.setMixed();
  const AttachmentProperty* const first = firstValid();
  Interface::IProperty* const common = first ? first->getAttachment() : nullptr;
  // Reads the first member's flag before the next step overwrites it. With no valid member, the
  // selector is loaded as empty and not inherited.
  selector.reloadAttachment(common, first && keepInherited && first->inherited);
  // The attribute now counts as that of the whole object, and the parts merely inherit it: if all
  // seven faces had A of their own, the selector shows A and the faces show it as inherited.
  // Without a common attribute their flags stay.
  if (common) setMembersInherited(true);
}

bool AttachmentPropertyGroup::getCommonMemberAttachment(Interface::IProperty*& attribute, bool& inherited) const {
  const AttachmentProperty* const first = firstValid();
  // Filled in even when the members differ, so the attribute is common to them only if the answer
  // is true. The inherited flag is left alone when no member is valid.
  attribute = first ? first->getAttachment() : nullptr;
  if (first) inherited = first->inherited;
  return membersAgree();
}

void AttachmentPropertyGroup::reloadAllAttachments(const Interface::IProperty* attribute, bool inherited) {
  selector.reloadAttachment(attribute, inherited);
  for (AttachmentProperty& member : members) {
    // Inherited for a member even if the whole object has the attribute as its own, since the
    // member has it from there.
    if (member.valid) member.reloadAttachment(attribute, true);
  }
}

bool AttachmentPropertyGroup::hasAttribute(const Interface::IProperty* attribute) const {
  const auto holds = [&](const AttachmentProperty& member) {
    // For null the search is reversed: it looks for anything attached, and the result is negated
    // at the end. If just the slope holds A, the question whether nothing is attached is answered
    // with false.
    return member.valid && (attribute ? member.getAttachment() == attribute : member.getAttachment() != nullptr);
  };
  const Interface::IProperty* const whole = selector.getAttachment();
  const bool found = (attribute ? whole == attribute : whole != nullptr) || std::ranges::any_of(members, holds);
  return attribute ? found : !found;
}

void AttachmentPropertyGroup::setMembersInherited(bool inherited) {
  for (AttachmentProperty& member : members) member.inherited = inherited;
}

const AttachmentProperty* AttachmentPropertyGroup::firstValid() const {
  const auto first = std::ranges::find_if(members, &AttachmentProperty::valid);
  return first == members.end() ? nullptr : &*first;
}

bool AttachmentPropertyGroup::membersAgree() const {
  const AttachmentProperty* const first = firstValid();
  // With no valid member, first is null, but the test for validity stops before it is used, and
  // the members count as agreeing.
  return std::ranges::all_of(members, [&](const AttachmentProperty& member) {
    return !member.valid || (member.inherited == first->inherited && member.valueEquals(*first));
  });
}

FaceAttachmentProperty::FaceAttachmentProperty(DataSet& owner, unsigned id, std::string_view name, unsigned type)
    : AttachmentPropertyGroup(owner, id, name, type, getFaceKeys(type)) {}

std::span<const std::string_view> FaceAttachmentProperty::getFaceKeys(unsigned type) {
  const auto* const last = std::end(faceKeys) - 1;
  // The search leaves out the last row and returns it when no other fits, so the result always
  // points to a row. The keys are static, and the span stays usable after the call.
  return std::find_if(faceKeys, last, [&](const FaceKeys& row) { return row.type == type; })->keys;
}

GridConstraintProperty::GridConstraintProperty(DataSet& owner, unsigned id)
    : AttachmentPropertyGroup(owner, id, "gridConstraintAttachment", AttributeType::gridConstraint, directionKeys) {}

std::span<const std::string_view> GridConstraintProperty::getDirectionKeys() { return directionKeys; }

}  // namespace zyndata
