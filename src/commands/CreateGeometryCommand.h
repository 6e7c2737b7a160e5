// Makes new geometry of one type beside or inside others: the nodes that a script names, or those selected.
#pragma once

#include <string>

#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

class CreateGeometryCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "create_geometry";
  using Type = zyncoreinterface::GuiGeometryNodeInterfaceType;

  // The file, for types that are made from one, may be empty.
  CreateGeometryCommand(Type type, std::string file);
  explicit CreateGeometryCommand(zynscript::CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;
  bool undoAction() override;
  bool redoAction() override;

 private:
  void readArguments(const ZynCmdModelAccess& access);

  Type type_ = zyncoreinterface::noInterfaceType;
  std::string file_;
  Nodes sources_;                              // until the command is done
  zyninterface::ConstructionRecords created_;  // from which the nodes are made again
};

}  // namespace zyncmd
