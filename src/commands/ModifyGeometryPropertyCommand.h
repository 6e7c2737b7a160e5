/*
 * Binds the property command template to geometry nodes; the name is a variable because the
 * template takes it by reference.
 */
#pragma once

#include "commands/ModifyPropertyCommand.h"

namespace zyncmd {

inline constexpr std::string_view modifyGeometry{"modify_geometry"};

class ModifyGeometryPropertyCommand final
    : public ModifyPropertyCommand<GeometryKind, zynscript::NewValueCommandArgument, modifyGeometry> {
  using ModifyPropertyCommand::ModifyPropertyCommand;
};

}  // namespace zyncmd
