/*
 * Keeps each group of a project in three indexes at once: a list per kind in the order of the
 * numbers, a map per kind by name, and one map by serial for all kinds. Groups enter through
 * `keep`, which `inherit` calls once it has found a free name and a new number, and while the
 * project lives they go out through `forget`. The lists own the groups and the maps hold plain
 * pointers, so the three must change together. Kind codes that come from the host are checked
 * before they are used as an index.
 */
#include "project/ProjectGroups.h"

#include "data/DataChangeRecord.h"
#include "model/ObjectRegistry.h"
#include "model/PRJTransfObj.h"
#include "project/ProjectObserver.h"
#include "project/ProjectState.h"

namespace {

template <class Group>
std::unique_ptr<PRJGroup> make(const EntityRecord& record, uint32_t number) {
  return std::make_unique<Group>(record, number);
}

// What an object that joins a group of this kind has to leave, unless the question allows both.
struct GroupRow {
  std::unique_ptr<PRJGroup> (*make)(const EntityRecord& record, uint32_t number);
  GroupKind partner;  // the same kind: none
  bool (AttributeCarrier::*allowsBoth)() const = nullptr;
};
// A row is found by the numeric value of its kind, so a row out of place would make groups of
// another class.
constexpr GroupRow rows[] = {  // by GroupKind
    {make<PRJHotAisle>, GroupKind::coldAisle, &AttributeCarrier::allowsColdAndHotAisle},
    {make<PRJColdAisle>, GroupKind::hotAisle, &AttributeCarrier::allowsColdAndHotAisle},
    {make<PRJHotAisleSub>, GroupKind::coldAisleSub, &AttributeCarrier::allowsColdAndHotAisleSub},
    {make<PRJColdAisleSub>, GroupKind::hotAisleSub, &AttributeCarrier::allowsColdAndHotAisleSub},
    {make<PRJCRACGroup>, GroupKind::cooler},
    {make<PRJBlockCorrection>, GroupKind::blockCorrection}};

uint32_t numberOf(const PRJGroup& group) { return group.groupNumber; }

// Turns away block corrections and every code above them, so that what passes can be cast to a
// kind and used as an index.
bool isShownKind(uint32_t code) { return code < static_cast<uint32_t>(GroupKind::blockCorrection); }

const GroupRow& rowOf(GroupKind kind) { return rows[static_cast<std::size_t>(kind)]; }

// The name is cut for the number.
std::string addNumber(const std::string& name, std::string_view separator, uint32_t number) {
  // The number is never cut: for the separator " " and the number 12 the suffix takes 3
  // characters, and the name keeps at most `maxNameLength` - 3.
  const std::string suffix = std::string(separator) + std::to_string(number);
  return name.substr(0, EntityRecord::maxNameLength - suffix.size()) + suffix;
}

}  // namespace

ProjectGroups::~ProjectGroups() {
  ProjectGroups* const next = successors_.next();
  for (Kind& kind : kinds_) {
    for (auto& group : kind.groups.takeAll()) {
      // Through `inherit`, not `keep`: the other project counts its own numbers and may have the
      // name already. Groups without members end here.
      if (next && group->getUseCount() > 0) next->inherit(std::move(group));
    }
  }
}

PRJGroup* ProjectGroups::find(GroupKind kind, std::string_view name) const {
  const auto& byName = of(kind).byName;
  const auto found = byName.find(name);
  return found == byName.end() ? nullptr : found->second;
}

PRJGroup* ProjectGroups::find(const ZYNSerial& serial) const {
  const auto found = bySerial_.find(serial);
  return found == bySerial_.end() ? nullptr : found->second;
}

PRJGroup* ProjectGroups::find(GroupKind kind, const ZYNSerial& serial) const {
  PRJGroup* const group = find(serial);
  // The map of serials covers all kinds, so a group of another kind has to be turned into null.
  return group && group->getKind() == kind ? group : nullptr;
}

std::vector<PRJGroup*> ProjectGroups::list(GroupKind kind) const {
  std::vector<PRJGroup*> all;
  for (const auto& group : of(kind).groups) all.push_back(group.get());
  return all;
}

PRJGroup* ProjectGroups::find(GroupKind kind, uint32_t number) const {
  const auto& groups = of(kind).groups;
  // The place may be the end of the list or that of another number, hence both tests below.
  const std::size_t place = groups.findPlace(number, numberOf);
  return place < groups.size() && numberOf(*groups[place]) == number ? groups[place].get() : nullptr;
}

PRJGroup* ProjectGroups::add(GroupKind kind, const EntityRecord& record) {
  if (record.getName().empty()) return find(kind, ZYNSerial(record.serial));
  // The name is looked up in the form in which a record holds it. Otherwise a name that `setName`
  // alters would miss the group it made before.
  EntityRecord wanted = record;
  wanted.setName(record.getName());  // on one line
  if (PRJGroup* const known = find(kind, wanted.getName())) return known;
  return &make(kind, wanted, ++lastNumber_);
}

PRJGroup& ProjectGroups::make(GroupKind kind, const EntityRecord& record, uint32_t number) {
  return keep(rowOf(kind).make(record, number));
}

PRJGroup& ProjectGroups::addAnother(GroupKind kind, const EntityRecord& record) {
  // The 0 does not last: `inherit` gives the number.
  return inherit(rowOf(kind).make(record, 0));
}

// Another one may have its name here.
PRJGroup& ProjectGroups::inherit(std::unique_ptr<PRJGroup> group) {
  std::string name = group->getName();
  group->groupNumber = ++lastNumber_;
  // Each try starts from the group's own name. If "Aisle" is taken and the last number was 6, the
  // group gets 7, then 8 with the name "Aisle 8", and if that is taken, too, "Aisle 9", not "Aisle
  // 8 9".
  while (find(group->getKind(), std::string_view(name))) {
    name = addNumber(group->getName(), " ", group->groupNumber = ++lastNumber_);
  }
  group->setName(name.c_str());
  return keep(std::move(group));
}

PRJGroup& ProjectGroups::keep(std::unique_ptr<PRJGroup> group) {
  // Comes before the entry in `bySerial_`, which needs the serial the group will keep.
  objects_.takeSerial(*group, group->takenSerial);
  Kind& kind = of(group->getKind());
  // By number, not at the end: a group that comes back with the number 4 stands between 2 and 5
  // again.
  const std::size_t place = kind.groups.findPlace(group->groupNumber, numberOf);
  PRJGroup& kept = kind.groups.insert(place, std::move(group));
  // `emplace` leaves an entry that is there already, so callers make sure beforehand that the name
  // is free.
  kind.byName.emplace(kept.getName(), &kept);
  bySerial_.emplace(kept.getSerial(), &kept);
  return kept;
}

bool ProjectGroups::set(PRJTransfObj& object, GroupKind kind, PRJGroup* group) {
  if (!object.canJoin(kind)) return state_.fail(ProjectStatus::groupRefused);
  if (group != object.getGroup(kind)) {
    // This deletes the old group when the object was its last member, so pointers to that group
    // end here.
    leave(object, kind);
    if (group) object.join(*group);
  }
  const auto& [make, partner, allowsBoth] = rowOf(kind);
  // For coolers and block corrections the partner is the kind itself, and the test stops before it
  // would call their null member pointer.
  if (partner != kind && !(object.*allowsBoth)()) leave(object, partner);
  state_.modified = 1;
  return true;
}

void ProjectGroups::leave(PRJTransfObj& object, GroupKind kind) {
  PRJGroup* const group = object.getGroup(kind);
  if (!group) return;
  object.leave(kind);
  if (group->getUseCount() == 0) forget(*group);
}

// As the host asks for it

PRJGroup* ProjectGroups::findOrCreateGroupByName(std::string_view name, uint32_t code) {
  EntityRecord record;
  record.setName(name);
  return isShownKind(code) ? add(static_cast<GroupKind>(code), record) : nullptr;
}

void ProjectGroups::joinGroupFromRecord(const GroupMembershipRecord& record) {
  PRJTransfObj* const object = objects_.find(record.object.serial);
  if (!object) return;
  // The group is found or made before the object is asked, so one that was just made may stay
  // without members until a clean-up.
  PRJGroup* const group = isShownKind(record.kind) ? add(static_cast<GroupKind>(record.kind), record.group) : nullptr;
  if (group && object->canJoin(group->getKind())) object->join(*group);
  tellChange(*object);
}

void ProjectGroups::leaveGroupFromRecord(const GroupMembershipRecord& record) {
  PRJTransfObj* const object = objects_.find(record.object.serial);
  if (!object) return;
  if (isShownKind(record.kind)) {
    const auto kind = static_cast<GroupKind>(record.kind);
    PRJGroup* const group = add(kind, record.group);
    object->leave(kind);
    // Takes effect only when no other object uses the group that the record names.
    if (group) remove(*group);
  }
  tellChange(*object);
}

void ProjectGroups::tellChange(PRJTransfObj& object) const {
  if (state_.observer) state_.observer->objectModified(object, zyndata::DataChangeRecord());
}

bool ProjectGroups::addNumberToName(PRJGroup& group, std::string_view separator) {
  const std::string name = addNumber(group.getName(), separator, group.groupNumber);
  if (find(group.getKind(), std::string_view(name))) return false;
  auto& byName = of(group.getKind()).byName;
  // The entry goes while the group still has its old name, which is the key. A group "Aisle" with
  // the number 7 and the separator "_" moves to "Aisle_7".
  byName.erase(group.getName());
  group.setName(name.c_str());
  byName.emplace(name, &group);
  return true;
}

std::unique_ptr<PRJGroup> ProjectGroups::take(PRJGroup& group) {
  state_.modified = 1;
  return group.getUseCount() > 0 ? nullptr : forget(group);
}

void ProjectGroups::putBack(std::unique_ptr<PRJGroup> group) {
  state_.modified = 1;
  // Asked before the group is moved away. With `keep` it has its old number and place, with
  // `inherit` a new number.
  const bool isNameFree = !find(group->getKind(), std::string_view(group->getName()));
  isNameFree ? keep(std::move(group)) : inherit(std::move(group));
}

// Null: it is none of the project's.
std::unique_ptr<PRJGroup> ProjectGroups::forget(const PRJGroup& group) {
  Kind& kind = of(group.getKind());
  const std::size_t place = kind.groups.indexOf(group);
  // Must come before the maps are touched: a group from elsewhere may share its name with one of
  // this project, whose entry has to stay.
  if (place == kind.groups.size()) return nullptr;
  bySerial_.erase(group.getSerial());
  kind.byName.erase(group.getName());
  return kind.groups.take(place);
}

void ProjectGroups::removeUnused(std::initializer_list<GroupKind> kinds) {
  for (const GroupKind one : kinds) {
    Kind& kind = of(one);
    if (!kind.groups.empty()) state_.modified = 1;
    // Backwards, because `forget` takes entries out of the list, and only those behind `i` move
    // up.
    for (std::size_t i = kind.groups.size(); i-- > 0;) {
      if (kind.groups[i]->getUseCount() == 0) forget(*kind.groups[i]);
    }
  }
}

void ProjectGroups::accept(ZYNVisitor& visitor) {
  for (const GroupKind kind : {GroupKind::blockCorrection, GroupKind::coldAisle, GroupKind::coldAisleSub,
                               GroupKind::hotAisle, GroupKind::hotAisleSub, GroupKind::cooler}) {
    const auto& groups = of(kind).groups;
    for (std::size_t i = 0; i < groups.size(); ++i) groups[i]->accept(visitor);  // also what the visitor adds
  }
}
