// The attributes of one type in the project's library, which owns them, in the order in which they came. They are found
// by serial and by name without a walk; of several with the same one, the first in the list is found. An attribute may
// be renamed while it is here, but keeps its serial. One that comes with a serial which is taken in the project gets
// another before.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <ranges>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "zynssv/ZYNSerial.h"

class ObjectRegistry;
class PRJProperty;

class AttributeList {
 public:
  AttributeList();
  AttributeList(const AttributeList&) = delete;
  AttributeList& operator=(const AttributeList&) = delete;
  ~AttributeList();

  static bool isListed(const PRJProperty& attribute);  // in any list, of whomever
  void setModel(const ObjectRegistry* model);          // of the project to which the list belongs; null: to none

  std::size_t size() const { return items_.size(); }
  PRJProperty* at(std::size_t place) const;  // null past the end
  // All of them, as pointers to their class.
  template <class Attribute = PRJProperty>
  auto all() const {
    return std::views::transform(items_,
                                 [](const Item& item) { return static_cast<Attribute*>(item.attribute.get()); });
  }

  PRJProperty* find(const ZYNSerial& serial) const;  // null when there is none
  PRJProperty* findByName(std::string_view name) const {
    return findByName(name, [](const PRJProperty&) { return true; });
  }
  // The first of this name that the test accepts.
  template <class Test>
  PRJProperty* findByName(std::string_view name, const Test& test) const {
    if (items_.empty()) return nullptr;
    for (auto i = byName_.lower_bound({std::string(name), 0}); i != byName_.end() && i->first.first == name; ++i) {
      if (test(*i->second)) return i->second;
    }
    return nullptr;
  }

  std::vector<PRJProperty*> findAllByName(std::string_view name) const;  // in the order of the list

  PRJProperty& add(std::unique_ptr<PRJProperty> attribute);      // at the end
  PRJProperty& putBack(std::unique_ptr<PRJProperty> attribute);  // where it stood before it was removed from this list
  std::unique_ptr<PRJProperty> remove(PRJProperty& attribute);   // null when it is not here
  // The same for many that are here, and for many that were. The others move once, not for each.
  std::vector<std::unique_ptr<PRJProperty>> removeAll(const std::vector<PRJProperty*>& attributes);
  void putBackAll(std::vector<std::unique_ptr<PRJProperty>> attributes);
  std::size_t removeUnused();  // how many there were
  void clear();
  std::vector<std::unique_ptr<PRJProperty>> takeAll();  // in their order

 private:
  friend PRJProperty;

  // The second part of a key is the number of the item, which grows along the list.
  using SerialIndex = std::map<std::pair<ZYNSerial, uint64_t>, PRJProperty*>;
  using NameIndex = std::map<std::pair<std::string, uint64_t>, PRJProperty*>;
  struct Item {
    uint64_t number;
    std::unique_ptr<PRJProperty> attribute;  // never null
    SerialIndex::iterator serial;
    NameIndex::iterator name;
  };

  std::vector<Item>::iterator placeOf(const PRJProperty& attribute);
  std::vector<Item>::iterator placeOf(uint64_t number);
  void enter(Item& item);
  void forget(const Item& item);
  void leave(const Item& item);  // and tells so
  void identityChanged(PRJProperty& attribute);

  const ObjectRegistry* model_ = nullptr;
  std::vector<Item> items_;
  SerialIndex bySerial_;
  NameIndex byName_;
  uint64_t nextNumber_ = 0;
};
