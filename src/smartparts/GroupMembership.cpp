/*
 * Lets a part join and leave groups through the location settings, with one table tying each kind
 * of group to its setting. Offering marks the kinds a part can join; exchanging moves the part and
 * tells the resolver, if there is one. Joining an aisle can also end memberships in aisles of the
 * opposite temperature. GroupChanges brackets such edits and records which kinds ended up
 * different.
 */
#include "smartparts/GroupMembership.h"

#include <algorithm>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/LocationDataSet.h"
#include "model/PRJTransfObj.h"

using zyndata::GroupAttachmentDataSet;

namespace {

struct Choice {
  GroupKind kind;
  zyndata::CIGroupAttachmentProperty GroupAttachmentDataSet::*setting;
};
constexpr Choice choices[] = {{GroupKind::hotAisle, &GroupAttachmentDataSet::hotAisle},
                              {GroupKind::coldAisle, &GroupAttachmentDataSet::coldAisle},
                              {GroupKind::hotAisleSub, &GroupAttachmentDataSet::hotAisleSub},
                              {GroupKind::coldAisleSub, &GroupAttachmentDataSet::coldAisleSub},
                              {GroupKind::cooler, &GroupAttachmentDataSet::cooler}};

bool isHot(GroupKind kind) { return kind == GroupKind::hotAisle || kind == GroupKind::hotAisleSub; }
bool isSub(GroupKind kind) { return kind == GroupKind::hotAisleSub || kind == GroupKind::coldAisleSub; }

void leave(PRJTransfObj& part, GroupKind kind, zyndata::AttributeResolver* resolver) {
  // The group is fetched before the part leaves, because the resolver still needs it afterwards.
  PRJGroup* const group = part.getGroup(kind);
  if (!group) return;
  part.leave(kind);
  if (resolver) resolver->removeGroupMember(*group, part);
}

void leaveOtherAisles(PRJTransfObj& part, GroupKind joined, zyndata::AttributeResolver* resolver) {
  // The permission depends on the kind joined: a sub aisle asks for the one for sub aisles, even
  // though main aisles of the other temperature are left too.
  const bool mayBeInBoth = isSub(joined) ? part.allowsColdAndHotAisleSub() : part.allowsColdAndHotAisle();
  if (joined == GroupKind::cooler || mayBeInBoth) return;
  for (const Choice& other : choices) {
    // The cooler counts as not hot, so without its exclusion, joining a hot aisle would also take
    // the part out of its cooler.
    if (other.kind != GroupKind::cooler && isHot(other.kind) != isHot(joined)) leave(part, other.kind, resolver);
  }
}

}  // namespace

bool canJoinGroups(const PRJTransfObj& part) {
  return std::ranges::any_of(choices, [&](const Choice& choice) { return part.canJoin(choice.kind); });
}

void offerGroups(zyndata::LocationDataSet& set, const PRJTransfObj& part) {
  GroupAttachmentDataSet& groups = set.createGroupAttachmentDataSet();
  for (const auto& [kind, setting] : choices) (groups.*setting).setValid(part.canJoin(kind));
  groups.updateGroupVisibility();
}

void exchangeGroups(zyndata::Exchange& x, zyndata::LocationDataSet& set, PRJTransfObj& part) {
  GroupAttachmentDataSet* const groups = set.getGroupAttachmentDataSet();
  if (!groups) return;
  zyndata::AttributeResolver* const resolver = groups->getAttributeResolver();
  const bool isUndo = set.holdsPrevious;
  constexpr uint32_t ofGroup = 0;
  for (const Choice& choice : choices) {
    const GroupKind kind = choice.kind;
    if (!part.canJoin(kind)) continue;
    x(groups->*choice.setting, zyndata::Access{[&] { return part.getGroup(kind); },
                                               [&](PRJGroup* wanted) {
                                                 // An unchanged group reports no change and leaves
                                                 // the resolver alone. Otherwise the old group is
                                                 // left first, and a null group means leaving only.
                                                 if (wanted == part.getGroup(kind)) return false;
                                                 leave(part, kind, resolver);
                                                 if (!wanted) return true;
                                                 part.join(*wanted);
                                                 if (resolver) resolver->addGroupMember(*wanted, part);
                                                 // An undo puts back each kind from its own setting,
                                                 // so it must not remove others as a side effect.
                                                 if (!isUndo) leaveOtherAisles(part, kind, resolver);
                                                 return true;
                                               },
                                               ofGroup});
  }
}

GroupChanges::GroupChanges(const PRJTransfObj& part, zyndata::DataChangeRecord& record)
    : part_(part), record_(record), before_(present()) {}

// Compares groups by address at the end of the scope, so leaving a group and joining it again
// counts as no change. The part and the change record must outlive this object.
GroupChanges::~GroupChanges() {
  const Groups after = present();
  for (std::size_t kind = 0; kind < after.size(); ++kind) {
    if (after[kind] != before_[kind]) record_.addChangedGroup(static_cast<int32_t>(kind));
  }
}

GroupChanges::Groups GroupChanges::present() const {
  Groups groups{};
  // The index is the numeric value of the kind, which the destructor relies on when it records a
  // change.
  for (std::size_t kind = 0; kind < groups.size(); ++kind) groups[kind] = part_.getGroup(static_cast<GroupKind>(kind));
  return groups;
}
