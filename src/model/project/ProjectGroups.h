// The groups of a project: aisles and their sub-groups, cooling units, and block corrections. The project owns them,
// numbers them, and lets objects join and leave. A group goes when its last member leaves through these operations, or
// with the next clean-up when nobody has joined it. It keeps the name and the serial that it was made with.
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

class PRJTransfObj;
struct ProjectState;

class ProjectGroups {
 public:
  explicit ProjectGroups(ProjectState& state) : state_(state) {}
  ProjectGroups(const ProjectGroups&) = delete;
  ProjectGroups& operator=(const ProjectGroups&) = delete;

  // The group of the record's name, made when there is none. A record without a name names a group by its serial: null
  // when there is none.
  PRJGroup* add(GroupKind kind, const EntityRecord& record);
  PRJGroup* find(GroupKind kind, std::string_view name) const;
  PRJGroup* find(GroupKind kind, const ZYNSerial& serial) const;
  PRJGroup* find(GroupKind kind, uint32_t number) const;
  PRJGroup* find(const ZYNSerial& serial) const;      // of any kind
  std::vector<PRJGroup*> list(GroupKind kind) const;  // in the order in which they were made

  // Puts the object into the group, or for null out of the one of that kind. It has to leave the other aisle, hot or
  // cold, unless it may be in both. False, and nothing has changed: it takes no such group.
  bool set(PRJTransfObj& object, GroupKind kind, PRJGroup* group);

  bool remove(PRJGroup& group);  // false while it has members
  void removeUnused(std::initializer_list<GroupKind> kinds);
  void removeUnusedBlockCorrections() { removeUnused({GroupKind::blockCorrection}); }
  void removeUnusedAisles() { removeUnused({GroupKind::coldAisle, GroupKind::hotAisle, GroupKind::cooler}); }
  void removeUnusedAisleSubs() { removeUnused({GroupKind::coldAisleSub, GroupKind::hotAisleSub}); }

  void accept(ZYNVisitor& visitor);

 private:
  using Groups = std::vector<std::unique_ptr<PRJGroup>>;
  struct Kind {
    Groups groups;
    std::map<std::string, PRJGroup*, std::less<>> byName;
  };

  Kind& of(GroupKind kind) { return kinds_[static_cast<std::size_t>(kind)]; }
  const Kind& of(GroupKind kind) const { return kinds_[static_cast<std::size_t>(kind)]; }
  void leave(PRJTransfObj& object, GroupKind kind);
  void forget(const PRJGroup& group);

  ProjectState& state_;
  uint32_t lastNumber_ = 0;  // no number is given twice
  std::array<Kind, std::size(groupKeys)> kinds_;
  std::unordered_map<ZYNSerial, PRJGroup*> bySerial_;
};
