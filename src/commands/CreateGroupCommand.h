// Makes a group that objects can join, such as an aisle. It cannot be taken back.
#pragma once

#include <string>

#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

class CreateGroupCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "create_group";

  CreateGroupCommand(const std::string& name, zyncoreinterface::GuiGroupInterfaceType type);
  explicit CreateGroupCommand(zynscript::CommandArguments arguments);  // reports a type that is none at once
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  CommandDoResult doAction() override;

 private:
  zyncoreinterface::GuiGroupInterfaceType type_;
  std::string name_;
};

}  // namespace zyncmd
