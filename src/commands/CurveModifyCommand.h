// The commands that change the curves of a chart in the settings of geometry or of attributes.
#pragma once

#include "commands/CurveModifyCommandArgument.h"
#include "commands/ModifyContentCommand.h"

namespace zyncmd {

inline constexpr std::string_view curvesOfGeometry{"curve_modify_geometry"},
    curvesOfAttribute{"curve_modify_attribute"};

class CurveModifyGeometryCommand final
    : public ModifyContentCommand<GeometryKind, CurveModifyCommandArgument, curvesOfGeometry> {
  using ModifyContentCommand::ModifyContentCommand;
};
class CurveModifyAttributeCommand final
    : public ModifyContentCommand<AttributeKind, CurveModifyCommandArgument, curvesOfAttribute> {
  using ModifyContentCommand::ModifyContentCommand;
};

}  // namespace zyncmd
