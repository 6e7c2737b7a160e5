// The groups that a part is in, as its attribute knows them. The part brings them up to date before it hands out the
// attribute.
#pragma once

#include <array>

#include "base/EntityRecord.h"
#include "model/AttributeCarrier.h"

class GroupIdentities {
 public:
  // Without a serial: none.
  const EntityRecord& getGroup(GroupKind kind) const { return groups_[static_cast<std::size_t>(kind)]; }
  void takeGroupsOf(const AttributeCarrier& part) {
    for (std::size_t kind = 0; kind < groups_.size(); ++kind) {
      const PRJGroup* const group = part.getGroup(static_cast<GroupKind>(kind));
      groups_[kind] = group ? group->getIdentity() : EntityRecord();
    }
  }

 private:
  std::array<EntityRecord, std::size(groupKeys)> groups_{};
};
