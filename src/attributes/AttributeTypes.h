// What each class of attributes in the library is made with: one row a type. Whoever knows the type alone can make an
// attribute, read and set its record, compare it and show it in a sheet. A new class adds its row in the .cpp.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string_view>

#include "base/EntityRecord.h"
#include "base/UnitSettings.h"
#include "data/AttributeType.h"
#include "records/AttributeRecord.h"
#include "records/RecordFields.h"

class PRJProperty;
namespace zyndata {
class AttributeDataSet;
class AttributeResolver;
}  // namespace zyndata

// The attribute of this type that a record refers to, or null. Only asked where the record refers to one.
using FindAttribute = std::function<PRJProperty*(const EntityRecord& identity, uint32_t type)>;

// The attributes and records given are of the row's type.
struct AttributeClass {
  uint32_t type;                 // an AttributeType
  std::string_view defaultName;  // of an attribute made without a name

  TypedAttributeRecord (*makeRecord)(const char* name, const UnitSettings* units);
  std::unique_ptr<PRJProperty> (*make)(const TypedAttributeRecord& record, const FindAttribute& find);
  void (*set)(PRJProperty& attribute, const TypedAttributeRecord& record, const FindAttribute& find);  // not the name
  bool (*isEqual)(const PRJProperty& a, const PRJProperty& b);
  std::unique_ptr<zyndata::AttributeDataSet> (*makeDataSet)(zyndata::AttributeResolver* resolver);
  const RecordLayout& (*getLayout)();  // of the record
};

std::span<const AttributeClass> getAttributeClasses();
const AttributeClass* findAttributeClass(uint32_t type);  // null when the type has no row
