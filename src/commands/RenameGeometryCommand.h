/*
 * Binds the shared renaming to geometry nodes, whose name stands in a LocationDataSet, and adds
 * the script name and the two ways of construction.
 */
#pragma once

#include "commands/RenameCommand.h"
#include "datasets/LocationDataSet.h"

namespace zyncmd {

class RenameGeometryCommand final : public RenameCommand<GeometryKind, zyndata::LocationDataSet> {
 public:
  static constexpr std::string_view description_ = "rename_geometry";

  RenameGeometryCommand(std::string newName, zyninterface::GuiGeometryNodeInterface& node);
  explicit RenameGeometryCommand(CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);
};

}  // namespace zyncmd
