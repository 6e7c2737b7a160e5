// Attaches attributes to one geometry node, in their order. When one is refused, those before it stay, and undo takes
// them back.
#pragma once

#include <vector>

#include "commands/NodeChangingCommand.h"

namespace zyncmd {

class ModifyGeometryAttachmentCommand final : public AbstractGeometryChangingCommand {
 public:
  static constexpr std::string_view description_ = "modify_geometry_attachment";
  using Attributes = std::vector<zyninterface::GuiAttributeInterface*>;

  ModifyGeometryAttachmentCommand(zyninterface::GuiGeometryNodeInterface& node, const Attributes& attributes);
  explicit ModifyGeometryAttachmentCommand(CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;

 private:
  zynscriptmodel::ChosenNodes givenAttributes_;
  Attributes attributes_;  // until the command is done; null for a name that fits nothing
};

}  // namespace zyncmd
