// The named attributes of a project: a list for each type, which owns them. The project has one library, and what uses
// its attributes counts as a use of them. Attributes that belong to a part or to another attribute are not kept here.
//
//   for (PRJMaterialP* material : library.all<PRJMaterialP>()) ...
//   PRJMaterialP* steel = library.findByName<PRJMaterialP>("Steel");
#pragma once

#include <array>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <iterator>
#include <memory>
#include <string_view>

#include "attributes/AttributeList.h"
#include "attributes/PRJProperty.h"
#include "project/AttributeRules.h"
#include "project/Successors.h"

class AttributeLibrary {
 public:
  explicit AttributeLibrary(const ObjectRegistry& model);
  ~AttributeLibrary();

  // By type. One that the library does not keep has an empty list.
  const AttributeList& list(uint32_t type) const;
  auto all(uint32_t type) const { return list(type).all(); }
  PRJProperty* find(const ZYNSerial& serial, uint32_t type) const { return list(type).find(serial); }
  EntityRecord getIdentity(uint32_t type, std::size_t place) const;  // empty past the end

  // By class.
  template <class Attribute>
  auto all() const {
    return list(Attribute::attributeType).template all<Attribute>();
  }
  template <class Attribute>
  Attribute* find(const ZYNSerial& serial) const {
    return static_cast<Attribute*>(find(serial, Attribute::attributeType));
  }
  template <class Attribute>
  Attribute* findByName(std::string_view name) const {
    return static_cast<Attribute*>(list(Attribute::attributeType).findByName(name));
  }

  PRJProperty* find(const ZYNSerial& serial) const;  // of any type

  // Answers the attribute, which gets another serial where its own is taken. Null: the library does not keep its type,
  // and the caller still owns it.
  template <std::derived_from<PRJProperty> Attribute>
  Attribute* add(std::unique_ptr<Attribute>&& attribute) {
    AttributeList* const list = attribute ? findList(attribute->getTypeCode()) : nullptr;
    if (!list) return nullptr;
    return static_cast<Attribute*>(&list->add(std::move(attribute)));
  }
  std::unique_ptr<PRJProperty> remove(PRJProperty& attribute);  // null when it is not here
  PRJProperty& putBack(std::unique_ptr<PRJProperty> removed);   // where it stood before
  std::size_t removeUnused(uint32_t type);                      // how many there were
  // Moves all attributes of the other library here. The objects of its project go on using them: whichever library ends
  // first leaves the other one the attributes that are still in use.
  void takeAll(AttributeLibrary& other);
  void clear();

 private:
  AttributeList* findList(uint32_t type);

  std::array<AttributeList, std::size(attributeRules)> lists_;  // one for each rule
  Successors<AttributeLibrary> successors_{*this};
};
