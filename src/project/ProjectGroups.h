// The groups of a project: aisles and their sub-groups, cooling units, and block corrections. The project owns them,
// numbers them, and lets objects join and leave. A group goes when its last member leaves through these operations, or
// with the next clean-up when nobody has joined it. Only this class changes its name, and nobody its serial.
#pragma once

#include <array>
#include <cstddef>
#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "model/PRJGroup.h"
#include "project/Successors.h"

class ObjectRegistry;
class PRJTransfObj;
struct ProjectState;

// An object that joins or leaves a group, which is named as in `ProjectGroups::add`. The kind is one of those that
// users see; block corrections are not reached by it.
struct GroupMembershipRecord {
  EntityRecord object, group;
  uint32_t kind = 0;
};

class ProjectGroups {
 public:
  ProjectGroups(ProjectState& state, const ObjectRegistry& objects) : state_(state), objects_(objects) {}
  ProjectGroups(const ProjectGroups&) = delete;
  ProjectGroups& operator=(const ProjectGroups&) = delete;
  ~ProjectGroups();

  // The group of the record's name, made when there is none. A record without a name names a group by its serial: null
  // when there is none.
  PRJGroup* add(GroupKind kind, const EntityRecord& record);
  // A new one, with a number behind its name where another has that.
  PRJGroup& addAnother(GroupKind kind, const EntityRecord& record);
  PRJGroup* find(GroupKind kind, std::string_view name) const;
  PRJGroup* find(GroupKind kind, const ZYNSerial& serial) const;
  PRJGroup* find(GroupKind kind, uint32_t number) const;
  PRJGroup* find(const ZYNSerial& serial) const;      // of any kind
  std::vector<PRJGroup*> list(GroupKind kind) const;  // in the order in which they were made
  std::size_t count(GroupKind kind) const { return of(kind).groups.size(); }

  // Puts the object into the group, or for null takes it out of its group of that kind. An object in a cold aisle
  // leaves that for a hot one, and the other way round, unless it may be in both. False, and nothing has changed: the
  // object cannot join groups of that kind.
  bool set(PRJTransfObj& object, GroupKind kind, PRJGroup* group);

  // Puts a text and the group's number behind its name, which is cut for them. False, and it keeps its name: there is
  // such a group already.
  bool addNumberToName(PRJGroup& group, std::string_view separator);

  // As the host asks for it. By `leaveGroupFromRecord` an object leaves its group of that kind, whichever the record
  // names. The observer hears of each request for an object.
  PRJGroup* findOrCreateGroupByName(std::string_view name, uint32_t kind);  // null: no name, or no kind that users see
  void joinGroupFromRecord(const GroupMembershipRecord& record);
  void leaveGroupFromRecord(const GroupMembershipRecord& record);

  bool remove(PRJGroup& group) { return take(group) != nullptr; }  // false while it has members
  std::unique_ptr<PRJGroup> take(PRJGroup& group);                 // null while it has members
  // Brings back a group that `take` has handed out, to where it stood. It keeps its name and number, unless another
  // group has that name by now.
  void putBack(std::unique_ptr<PRJGroup> group);
  void removeUnused(std::initializer_list<GroupKind> kinds);
  void removeUnusedBlockCorrections() { removeUnused({GroupKind::blockCorrection}); }
  void removeUnusedAisles() { removeUnused({GroupKind::coldAisle, GroupKind::hotAisle, GroupKind::cooler}); }
  void removeUnusedAisleSubs() { removeUnused({GroupKind::coldAisleSub, GroupKind::hotAisleSub}); }

  // For two projects whose objects move from one to the other: the project that ends first leaves the other one the
  // groups that still have members.
  void shareWith(ProjectGroups& other) { successors_.join(other.successors_); }

  void accept(ZYNVisitor& visitor);

 private:
  struct Kind {
    OwnedList<PRJGroup> groups;  // by their numbers
    std::map<std::string, PRJGroup*, std::less<>> byName;
  };

  Kind& of(GroupKind kind) { return kinds_[static_cast<std::size_t>(kind)]; }
  const Kind& of(GroupKind kind) const { return kinds_[static_cast<std::size_t>(kind)]; }
  PRJGroup& make(GroupKind kind, const EntityRecord& record, uint32_t number);
  void leave(PRJTransfObj& object, GroupKind kind);
  void tellChange(PRJTransfObj& object) const;
  PRJGroup& keep(std::unique_ptr<PRJGroup> group);
  PRJGroup& inherit(std::unique_ptr<PRJGroup> group);
  std::unique_ptr<PRJGroup> forget(const PRJGroup& group);

  ProjectState& state_;
  const ObjectRegistry& objects_;
  uint32_t lastNumber_ = 0;  // no number is given twice
  std::array<Kind, std::size(groupKeys)> kinds_;
  std::unordered_map<ZYNSerial, PRJGroup*> bySerial_;
  Successors<ProjectGroups> successors_{*this};
};
