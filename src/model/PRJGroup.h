// Groups that model objects join: aisles and cooling-unit groups of a room, block corrections of solids. A group
// belongs to the project; an object joins it through its attachment table, under the kind of `groupKeys`, so the
// group's use count is the number of its members.
#pragma once

#include <cstdint>
#include <memory>

#include "base/OwnedList.h"
#include "model/PRJEntity.h"
#include "model/TakenSerial.h"
#include "model/ZYNVisitor.h"

// The numbers of the group data set and of the change record; the last one is known to the model alone.
enum class GroupKind : uint8_t { hotAisle, coldAisle, hotAisleSub, coldAisleSub, cooler, blockCorrection };

// The attachment kind of each group kind. All attach to the face "object".
inline constexpr AttachKind groupKeys[] = {"hotaisle",     "coldaisle", "hotaislesub",
                                           "coldaislesub", "cracgroup", "blockcorrection"};

class PRJGroup : public PRJEntity, public Listed {
 public:
  PRJGroup() = default;
  PRJGroup(const EntityRecord& record, uint32_t number) : PRJEntity(record), groupNumber(number) {}

  virtual GroupKind getKind() const = 0;
  // The same group under a fresh serial, without members.
  virtual std::unique_ptr<PRJGroup> clone() const = 0;

  uint32_t groupNumber = 0;  // given by the project when it makes the group
  TakenSerial takenSerial;   // there
};

template <class Self, GroupKind kind, auto visit>
class GroupOf : public PRJGroup {
 public:
  using PRJGroup::PRJGroup;

  GroupKind getKind() const final { return kind; }
  std::unique_ptr<PRJGroup> clone() const final {
    auto copy = std::make_unique<Self>(static_cast<const Self&>(*this));
    copy->makeNewSerial();
    return copy;
  }
  void accept(ZYNVisitor& visitor) final { (visitor.*visit)(static_cast<Self&>(*this)); }
};

class PRJHotAisle final : public GroupOf<PRJHotAisle, GroupKind::hotAisle, &ZYNVisitor::visitPRJHotAisle> {
 public:
  using GroupOf::GroupOf;
};

class PRJColdAisle final : public GroupOf<PRJColdAisle, GroupKind::coldAisle, &ZYNVisitor::visitPRJColdAisle> {
 public:
  using GroupOf::GroupOf;
};

class PRJHotAisleSub final : public GroupOf<PRJHotAisleSub, GroupKind::hotAisleSub, &ZYNVisitor::visitPRJHotAisleSub> {
 public:
  using GroupOf::GroupOf;
};

class PRJColdAisleSub final
    : public GroupOf<PRJColdAisleSub, GroupKind::coldAisleSub, &ZYNVisitor::visitPRJColdAisleSub> {
 public:
  using GroupOf::GroupOf;
};

class PRJCRACGroup final : public GroupOf<PRJCRACGroup, GroupKind::cooler, &ZYNVisitor::visitPRJCRACGroup> {
 public:
  using GroupOf::GroupOf;
};

class PRJBlockCorrection final
    : public GroupOf<PRJBlockCorrection, GroupKind::blockCorrection, &ZYNVisitor::visitPRJBlockCorrection> {
 public:
  using GroupOf::GroupOf;
};
