// The attributes of one type in the project's library, which owns them, in the order in which they came. They are found
// by serial and by name without a walk; of several with the same one, the first in the list is found. An attribute may
// get another name or serial while it is here, but not a serial that another one in the project has.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <ranges>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "attributes/PRJProperty.h"
#include "base/OwnedList.h"

class ObjectRegistry;

class AttributeList {
 public:
  AttributeList() = default;
  AttributeList(const AttributeList&) = delete;
  AttributeList& operator=(const AttributeList&) = delete;

  static bool isListed(const PRJProperty& attribute) { return attribute.library_.list; }  // in any list, of whomever
  void setModel(const ObjectRegistry* model);  // of the project to which the list belongs; null: to none

  std::size_t size() const { return items_.size(); }
  PRJProperty* at(std::size_t place) const { return place < size() ? items_[place].get() : nullptr; }
  std::size_t placeOf(const PRJProperty& attribute) const { return items_.indexOf(attribute); }
  // All of them, as pointers to their class.
  template <class Attribute = PRJProperty>
  auto all() const {
    return std::views::iota(std::size_t{0}, size()) |
           std::views::transform([this](std::size_t place) { return static_cast<Attribute*>(items_[place].get()); });
  }

  PRJProperty* find(const ZYNSerial& serial) const;  // null when there is none
  PRJProperty* findByName(std::string_view name) const {
    return findByName(name, [](const PRJProperty&) { return true; });
  }
  // The first of this name that the test accepts.
  template <class Test>
  PRJProperty* findByName(std::string_view name, const Test& test) const {
    if (items_.empty()) return nullptr;
    const auto named = byName_.find(std::string(name));
    if (named == byName_.end()) return nullptr;
    for (const auto& [number, attribute] : named->second) {
      if (test(*attribute)) return attribute;
    }
    return nullptr;
  }
  std::vector<PRJProperty*> findAllByName(std::string_view name) const;  // in the order of the list

  PRJProperty& add(std::unique_ptr<PRJProperty> attribute);      // at the end
  PRJProperty& putBack(std::unique_ptr<PRJProperty> attribute);  // where it stood before it was removed from this list
  std::unique_ptr<PRJProperty> remove(PRJProperty& attribute);   // null when it is not here
  std::size_t removeUnused();                                    // how many there were
  void clear();
  std::vector<std::unique_ptr<PRJProperty>> takeAll();  // in their order

 private:
  friend PRJProperty;

  void enter(PRJProperty& attribute);
  void forget(PRJProperty& attribute);  // before its name or its serial changes
  void leave(PRJProperty& attribute);

  const ObjectRegistry* model_ = nullptr;
  OwnedList<PRJProperty> items_;  // by their numbers
  std::unordered_multimap<ZYNSerial, PRJProperty*> bySerial_;
  std::unordered_map<std::string, std::map<uint64_t, PRJProperty*>> byName_;  // those of one name by their numbers
  uint64_t nextNumber_ = 0;
};
