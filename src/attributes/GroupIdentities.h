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
  void setGroup(GroupKind kind, const EntityRecord& group) { groups_[static_cast<std::size_t>(kind)] = group; }
  void takeGroupsOf(const AttributeCarrier& part) {
    for (std::size_t i = 0; i < groups_.size(); ++i) {
      const auto kind = static_cast<GroupKind>(i);
      setGroup(kind, identityOf(part.getGroup(kind)));
    }
  }

 private:
  std::array<EntityRecord, std::size(groupKeys)> groups_{};
};
