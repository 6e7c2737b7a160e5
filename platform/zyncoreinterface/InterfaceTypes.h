// The kinds of geometry, attributes and groups as the application numbers them and as scripts write them, and the codes
// of axes and directions.
#pragma once

#include <cstddef>
#include <span>
#include <string_view>

namespace zyncoreinterface {

enum class DirectionType : unsigned { x = 1, y, z };
constexpr std::size_t indexInArray(DirectionType axis) { return static_cast<std::size_t>(axis) - 1; }
enum class PrincipalDirections : unsigned { none, positiveX, positiveY, positiveZ, negativeX, negativeY, negativeZ };

using GuiGeometryNodeInterfaceType = unsigned;
using GuiAttributeInterfaceType = unsigned;  // an AttributeType
using GuiGroupInterfaceType = unsigned;      // a GroupKind
inline constexpr unsigned noInterfaceType = 9999;

struct InterfaceType {
  unsigned number;
  std::string_view text;
};
extern const std::span<const InterfaceType> geometryInterfaceTypes, attributeInterfaceTypes, groupInterfaceTypes;

// The type of a text, or `noInterfaceType`; the text of a type, or an empty one.
GuiGeometryNodeInterfaceType getGuiGeometryNodeInterfaceType(std::string_view text);
std::string_view getGuiGeometryNodeInterfaceTypeName(GuiGeometryNodeInterfaceType type);
GuiAttributeInterfaceType getGuiAttributeInterfaceType(std::string_view text);
std::string_view getGuiAttributeInterfaceTypeName(GuiAttributeInterfaceType type);
GuiGroupInterfaceType getGuiGroupInterfaceType(std::string_view text);
std::string_view getGuiGroupInterfaceTypeName(GuiGroupInterfaceType type);

}  // namespace zyncoreinterface
