// The names that the arguments of several commands share, and the arguments that are one of a list of texts.
#pragma once

#include <string>
#include <string_view>

#include "zynscript/Command.h"

namespace zyncmd {

namespace argumentNames {
inline constexpr std::string_view propertyName = "property_name", groupName = "group_name", newValue = "new_value",
                                  count = "count", geometryName = "geometry_name", id = "id",
                                  attributeName = "attribute_name", newName = "new_name", row = "row",
                                  column = "column", projectName = "project_name", directory = "directory",
                                  filename = "filename", fileType = "file_type", name = "name", direction = "direction",
                                  attributeType = "attribute_type", importType = "import_type",
                                  exportType = "export_type", libraryName = "library_name", newParent = "new_parent",
                                  sourceGeometry = "source_geometry", projectCategory = "project_category";
}

// One value of an enumerated argument. A command has a constant list of them:
//   static constexpr NamedValue<LaunchType> types[] = {{"eda", LaunchType::eda}, ...};
template <class Value>
struct NamedValue {
  std::string_view text;
  Value value;
};

template <class Value, std::size_t size>
std::string_view textOfValue(const NamedValue<Value> (&list)[size], const Value& value, std::string_view other = {}) {
  for (const auto& known : list) {
    if (known.value == value) return known.text;
  }
  return other;
}

// Texts are compared exactly. An unknown one leaves a note with those that there are.
template <class Value, std::size_t size>
const NamedValue<Value>* findNamedValue(const NamedValue<Value> (&list)[size], std::string_view text) {
  std::string known;
  for (const auto& entry : list) {
    if (entry.text == text) return &entry;
    known.append(known.empty() ? "" : ", ").append(entry.text);
  }
  zynscript::note('"' + std::string(text) + "\" is none of " + known);
  return nullptr;
}

}  // namespace zyncmd
