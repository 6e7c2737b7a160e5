// The names of new attributes. Scripts find attributes of all types by their names alone, so what is new gets a free
// one: "Thermal:2". What was stored keeps its name, and so does what is looked for by it, such as a typical material.
#pragma once

#include <memory>
#include <string>
#include <utility>

#include "project/AttributeLibrary.h"

bool isNameTaken(const AttributeLibrary& library, const std::string& name);
std::string numberedName(const std::string& name, int number);  // in place of the number that it has, if any
std::string makeFreeName(const AttributeLibrary& library, const std::string& wanted);

template <class Attribute>
Attribute* addNew(AttributeLibrary& library, std::unique_ptr<Attribute> attribute) {
  attribute->setName(makeFreeName(library, attribute->getName()).c_str());
  return library.add(std::move(attribute));
}
