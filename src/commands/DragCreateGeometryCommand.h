// Makes new geometry where the user has drawn it in the view: at a node, with a lower corner and a size in global
// metres.
#pragma once

#include "commands/MadeNodes.h"
#include "commands/NodeUtilities.h"

namespace zyncmd {

class DragCreateGeometryCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "drag_create_geometry";
  using Type = zyncoreinterface::GuiGeometryNodeInterfaceType;

  // At the first node of the selection.
  DragCreateGeometryCommand(Type type, const Vector3D& position, const Vector3D& size, PrincipalDirections direction);
  explicit DragCreateGeometryCommand(zynscript::CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;
  bool undoAction() override { return made_.takeOut(*modelAccess(*this)); }
  bool redoAction() override { return made_.bringBack(*modelAccess(*this)); }

 private:
  bool readArguments();  // false: a number is missing

  Type type_ = zyncoreinterface::noInterfaceType;
  Vector3D position_, size_;
  PrincipalDirections direction_ = PrincipalDirections::none;
  zyncoreinterface::GuiInterface* source_ = nullptr;  // until the command is done
  MadeNodes made_;
};

}  // namespace zyncmd
