/*
 * Handles an object's membership in groups, one property for each kind, and gathers those
 * properties under one heading. A membership comes in through load, is altered by keep or by a
 * choice from the list, and goes back through take if it was modified. Id 0 stands for no group
 * throughout. Validity decides which kinds reach the property sheet, while visibility follows from
 * the groups the resolver knows.
 */
#include "datasets/GroupAttachmentDataSet.h"

#include <iterator>

namespace zyndata {

CIGroupAttachmentProperty::CIGroupAttachmentProperty(DataSet& owner, unsigned id, std::string_view name, unsigned kind)
    : Cloned(owner, id, name, ValueType::componentGroup), group_(owner.getAttributeResolver(), kind) {}

void CIGroupAttachmentProperty::initGroup(const PRJGroup* group) {
  if (isLoaded()) return;
  group_.setGroup(group);
  markLoaded();
}

void CIGroupAttachmentProperty::setGroup(const PRJGroup* group) {
  group_.setGroup(group);
  markChanged();
}

// The caller's pointer is written only when the result is true, so an unmodified membership leaves
// the object's field as it was.
bool CIGroupAttachmentProperty::getModifiedGroup(PRJGroup*& group) const {
  if (!isModified()) return false;
  group = group_.getGroup();
  return true;
}

std::string CIGroupAttachmentProperty::getDisplayName(bool& hasGroup) const {
  hasGroup = !group_.getName().empty();
  return hasGroup ? group_.getName() : std::string(noAttachment);
}

// A property of another type, one without a value or one with another group makes the state mixed.
// If mergePresence already fails, the groups are not compared.
bool CIGroupAttachmentProperty::merge(const Property& other) {
  if (!mergePresence(other)) return false;
  const auto* same = dynamic_cast<const CIGroupAttachmentProperty*>(&other);
  const bool agree = same && same->hasValue() && same->group_ == group_;
  if (!agree) state = ValueState::mixed;
  return agree;
}

bool CIGroupAttachmentProperty::copyValue(const Property& from) {
  const auto* other = dynamic_cast<const CIGroupAttachmentProperty*>(&from);
  if (!other || !Cloned::copyValue(from)) return false;
  // Only id and name are taken over. choose combines them with this property's own resolver and
  // kind.
  choose({other->group_.getId(), other->group_.getName()});
  return true;
}

std::vector<NamedId> CIGroupAttachmentProperty::list(unsigned& chosen) const {
  std::vector<NamedId> entries{{0, std::string(noAttachment)}};
  if (const AttributeResolver* resolver = group_.getResolver()) {
    std::vector<NamedId> groups = resolver->listGroups(group_.getGroupType());
    std::move(groups.begin(), groups.end(), std::back_inserter(entries));
  }
  // The result is a position in the list, not an id: with groups 7 and 9 listed and 9 current,
  // chosen is 2. A current group that is not listed leaves 0, the entry for none.
  chosen = 0;
  for (unsigned i = 1; i < entries.size(); ++i) {
    if (entries[i].id == group_.getId()) chosen = i;
  }
  return entries;
}

// Without a resolver there is no answer at all, which differs from an empty list, where the groups
// were searched and none matched. The entry for none goes before a group of the same name.
std::optional<std::vector<NamedId>> CIGroupAttachmentProperty::find(std::string_view name) const {
  if (!group_.getResolver()) return {};
  std::vector<NamedId> entries = group_.getResolver()->findGroups(group_.getGroupType(), name);
  if (name == noAttachment) entries.insert(entries.begin(), {0, std::string(name)});
  return entries;
}

// Id 0 becomes an empty NamedId, so the label of the none entry is not kept as a group name.
// getDisplayName relies on this, as it tells the two cases apart by the name.
void CIGroupAttachmentProperty::choose(const NamedId& entry) {
  group_ = GroupId(group_.getResolver(), group_.getGroupType(), entry.id == 0 ? NamedId() : entry);
}

// The cooler group is off until enableCoolerGroup is called.
GroupAttachmentDataSet::GroupAttachmentDataSet(AttributeResolver* resolver) : Cloned(resolver) {
  cooler.setValid(false);
}

void GroupAttachmentDataSet::disableHotAisleGroups() {
  hotAisle.setValid(false);
  hotAisleSub.setValid(false);
}

void GroupAttachmentDataSet::updateGroupVisibility() {
  const AttributeResolver* const resolver = getAttributeResolver();
  // One kind of a pair is enough to show both: a project with cold aisle groups only still shows
  // hotAisle, with none to choose. Without a resolver neither pair is shown.
  const auto hasAny = [&](const CIGroupAttachmentProperty& hot, const CIGroupAttachmentProperty& cold) {
    return resolver && (resolver->hasGroups(hot.getGroupId().getGroupType()) ||
                        resolver->hasGroups(cold.getGroupId().getGroupType()));
  };
  const bool aisles = hasAny(hotAisle, coldAisle);
  groups_.setVisible(aisles || cooler.valid);
  show(aisles, hotAisle, coldAisle);
  show(cooler.valid, cooler);
  show(hasAny(hotAisleSub, coldAisleSub), hotAisleSub, coldAisleSub);
}

void GroupAttachmentDataSet::fillPropertySheet(PropertySheet& sheet) {
  // The members are collected anew each time, or a second call would list them twice.
  groups_.clearMembers();
  for (Property* group : {&hotAisle, &coldAisle, &hotAisleSub, &coldAisleSub, &cooler}) {
    if (group->valid) groups_.members.push_back(group);
  }
  if (!groups_.members.empty()) sheet.addGroup(groups_);
}

void load(CIGroupAttachmentProperty& setting, PRJGroup* field) { setting.initGroup(field); }
void keep(CIGroupAttachmentProperty& setting, PRJGroup* field) { setting.setGroup(field); }
bool take(const CIGroupAttachmentProperty& setting, PRJGroup*& field) { return setting.getModifiedGroup(field); }

}  // namespace zyndata
