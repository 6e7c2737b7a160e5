// The names that the arguments of several commands share, and the arguments that are one of a list of texts.
#pragma once

#include <string_view>

#include "zynscript/CommandArguments.h"

namespace zyncmd {

namespace argumentNames {
inline constexpr std::string_view propertyName = "property_name", groupName = "group_name", newValue = "new_value",
                                  count = "count", geometryName = "geometry_name", id = "id",
                                  attributeName = "attribute_name", newName = "new_name", row = "row",
                                  column = "column", projectName = "project_name", directory = "directory",
                                  filename = "filename", fileType = "file_type", name = "name", direction = "direction",
                                  attributeType = "attribute_type", geometryType = "geometry_type",
                                  importType = "import_type", position = "position", exportType = "export_type",
                                  libraryName = "library_name", newParent = "new_parent",
                                  sourceGeometry = "source_geometry", projectCategory = "project_category";
}

// One value of an enumerated argument. A command has a constant list of them:
//   constexpr NamedValue<Turn> turns[] = {{"clockwise", Turn::clockwise}, ...};
// A row that says more about a value works alike, as long as it has these two members.
template <class Value>
struct NamedValue {
  std::string_view text;
  Value value;
};

template <class Row, std::size_t size>
const Row* findByValue(const Row (&list)[size], const decltype(Row::value)& value) {
  for (const Row& row : list) {
    if (row.value == value) return &row;
  }
  return nullptr;
}

// Texts are compared exactly.
template <class Row, std::size_t size>
const Row* findByText(const Row (&list)[size], std::string_view text) {
  for (const Row& row : list) {
    if (row.text == text) return &row;
  }
  return nullptr;
}

// The element's attribute of that name, which has to be one of the texts of a table, or `none`. For any other text the
// script of a user is refused, with a list of the right ones; a log goes on, and the command takes its default.
template <class Rows>
void appendChoice(zynscript::CommandArguments& arguments, std::string_view name, const zynscript::XMLNode& element,
                  const Rows& rows, std::string_view none = {}) {
  const auto& given = zynscript::append<zynscript::SimpleCommandArgument>(arguments, name, element);
  if (given.getArgumentValue() != none) element.expectOneOf(name, zynscript::textsOf(rows));
}

}  // namespace zyncmd
