// Copying geometry to the manager's clipboard, which changes nothing in the model, and pasting it at the nodes named or
// selected. Cutting stands beside deleting.
#pragma once

#include "commands/MadeNodes.h"

namespace zyncmd {

class CopyGeometryCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "copy_geometry";

  explicit CopyGeometryCommand(zynscript::CommandArguments arguments = {});  // none: what is selected
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;

 private:
  Nodes nodes_;  // until the command is done
};

class PasteGeometryCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "paste_geometry";

  explicit PasteGeometryCommand(zynscript::CommandArguments arguments = {});  // none: at what is selected
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;
  bool undoAction() override { return pasted_.takeOut(*modelAccess(*this)); }
  bool redoAction() override { return pasted_.bringBack(*modelAccess(*this)); }

 private:
  Nodes targets_;  // until the command is done
  MadeNodes pasted_;
};

}  // namespace zyncmd
