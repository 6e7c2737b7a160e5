// One choice for all parts of an object beside the choice for each: its faces, its grid directions. The selector stands
// for them all while they agree. The group holds both by value and enters them into the data set.
#pragma once

#include <algorithm>
#include <bitset>
#include <boost/container/static_vector.hpp>
#include <cstddef>
#include <span>
#include <string_view>
#include <vector>

#include "data/DataSet.h"
#include "data/Property.h"

namespace zyndata {

class PropertyGroup : public Property {
 public:
  PropertyGroup(DataSet& owner, unsigned id, ValueType type) : Property(id, "UNSEENSTRING", type) {
    owner.addProperty(*this);
  }
  PropertyGroup(const PropertyGroup&) = delete;
  PropertyGroup& operator=(const PropertyGroup&) = delete;

  virtual Property& getSelector() = 0;
  virtual void getMemberProperties(std::vector<Property*>&) = 0;  // appends those that are valid

  bool uniform = true;  // all valid members hold one value
};

// What the kinds of such groups share; each adds how its selector follows from the members.
template <class Selector, class Member>
class SelectorGroup : public PropertyGroup {
 public:
  // The group stands under `id`, the selector under the next, then the members. Selector and members are made with the
  // shared arguments after their names.
  template <class... A>
  SelectorGroup(DataSet& owner, unsigned id, ValueType type, std::string_view name,
                std::span<const std::string_view> memberNames, const A&... sharedArguments)
      : PropertyGroup(owner, id, type), selector(owner, id + 1, name, sharedArguments...) {
    unsigned memberId = id + 2;
    for (std::string_view memberName : memberNames) {
      members.emplace_back(owner, memberId++, memberName, sharedArguments...);
    }
  }

  Selector selector;
  boost::container::static_vector<Member, 7> members;  // in place: seven faces at most, and what is entered never moves

  // What an object does not offer as a group, it does not offer in parts either. Switched on again, they are as they
  // were.
  void setValid(bool on) override {
    if (on == this->valid) return;
    PropertyGroup::setValid(on);
    const auto follow = [&](Property& part, std::size_t place) {
      if (!on) offered_[place] = part.valid;
      part.setValid(on && offered_[place]);
    };
    follow(selector, members.size());
    for (std::size_t i = 0; i < members.size(); ++i) follow(members[i], i);
  }
  // Not valid: the object lacks that face. What names no member changes nothing.
  void setMemberValid(std::size_t member, bool on) {
    if (member >= members.size()) return;
    if (this->valid) members[member].setValid(on);
    offered_[member] = on;
  }

  Property& getSelector() override { return selector; }
  void getMemberProperties(std::vector<Property*>& shown) override {
    for (Member& member : members) {
      if (member.valid) shown.push_back(&member);
    }
  }
  void collectRelatedProperties(std::vector<Property*>& related) const override {
    auto& self = const_cast<SelectorGroup&>(*this);  // as everywhere, what is collected may be changed
    related.push_back(&self.selector);
    self.getMemberProperties(related);
  }

  bool hasValue() const override {
    bool any = selector.hasValue();
    for (const Member& member : members) any = any || member.hasValue();
    return any;
  }
  // With a group of the same class; another one throws std::bad_cast.
  bool merge(const Property& other) override {
    if (!mergePresence(other)) return false;
    const auto& group = dynamic_cast<const SelectorGroup&>(other);
    bool agree = selector.merge(group.selector);
    for (std::size_t i = 0; i < members.size() && i < group.members.size(); ++i) {
      agree = members[i].merge(group.members[i]) || agree;
    }
    uniform = uniform && group.uniform;
    return agree;
  }

 private:
  std::bitset<8> offered_;  // the members, then the selector, while the group is off
};

// An enumeration for all parts beside the same one for each, such as the kind of boundary on every face.
template <class Enum>
class EnumPropertyGroup : public SelectorGroup<Enum, Enum> {
 public:
  EnumPropertyGroup(DataSet& owner, unsigned id, std::string_view name, std::span<const std::string_view> memberNames)
      : SelectorGroup<Enum, Enum>(owner, id, ValueType::enumGroup, name, memberNames) {}

  // After the model has loaded the members: the selector shows their common value, or is mixed. One that is loaded
  // already keeps its value.
  void updateFromMembers() {
    Enum* common = nullptr;
    this->uniform = getCommonMember(common);
    const bool follow = this->uniform && common;
    if (follow) {
      this->selector.initValue(common->value);
    } else {
      this->selector.state = ValueState::mixed;
    }
    setMembersFollowSelector(follow);
  }

  // The first valid member, null when there is none; whether all valid ones hold its value.
  bool getCommonMember(Enum*& common) {
    common = nullptr;
    bool agree = true;
    for (Enum& member : this->members) {
      if (!member.valid) continue;
      if (!common) common = &member;
      agree = agree && member.value == common->value;
    }
    return agree;
  }

  void setMembersFollowSelector(bool follow) {
    for (Enum& member : this->members) member.followsSelector = follow;
  }
};

// In an object's list of fields the group stands against an array of codes, one for each member. A choice for all is
// taken first, then those of single members. Undo data holds all of them; what a member shows already it leaves alone,
// so that a code without an entry of its own survives a change of its neighbours.
template <class Enum, class Codes>
void load(EnumPropertyGroup<Enum>& group, const Codes& codes) {
  for (std::size_t i = 0; i < codes.size(); ++i) group.members[i].initFromModelValue(static_cast<int>(codes[i]));
  group.updateFromMembers();
}
template <class Enum, class Codes>
void keep(EnumPropertyGroup<Enum>& group, const Codes& codes) {
  for (std::size_t i = 0; i < codes.size(); ++i) group.members[i].setStoredFromModelValue(static_cast<int>(codes[i]));
}
template <class Enum, class Codes>
bool take(const EnumPropertyGroup<Enum>& group, Codes& codes) {
  typename Codes::value_type chosen;
  bool changed = group.selector.getModifiedModelValue(chosen);
  if (changed) std::ranges::fill(codes, chosen);
  for (std::size_t i = 0; i < codes.size(); ++i) {
    if (!group.members[i].getModifiedModelValue(chosen)) continue;
    changed = true;
    if (Enum::indexFromModelValue(static_cast<int>(codes[i])) != group.members[i].value) codes[i] = chosen;
  }
  return changed;
}

}  // namespace zyndata
