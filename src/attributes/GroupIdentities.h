// The groups that a part is in, as its attribute knows them. The part says when it joins or leaves one.
#pragma once

#include <array>

#include "base/EntityRecord.h"
#include "model/PRJGroup.h"

class GroupIdentities {
 public:
  // Without a serial: none.
  const EntityRecord& getGroup(GroupKind kind) const { return groups_[static_cast<std::size_t>(kind)]; }
  void setGroup(GroupKind kind, const EntityRecord& group) { groups_[static_cast<std::size_t>(kind)] = group; }

 private:
  std::array<EntityRecord, std::size(groupKeys)> groups_{};
};
