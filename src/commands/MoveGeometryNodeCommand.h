// Moves nodes below another parent.
#pragma once

#include "commands/SwapKept.h"
#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

// The base of all commands that move nodes in the tree: undo and redo are the same swap.
class MovingGeometryCommand : public zynscript::Command {
 public:
  bool undoAction() override;
  bool redoAction() override { return undoAction(); }

 protected:
  using Command::Command;

  zyninterface::MoveRecords moved;  // the way back
};

class MoveGeometryNodeCommand final : public MovingGeometryCommand {
 public:
  static constexpr std::string_view description_ = "move_geometry_node";

  // The row counts from 0 among the children that are not moved; -1: behind them.
  MoveGeometryNodeCommand(const zyninterface::GuiGeometryNodeInterface& newParent, const Nodes& nodes, int row);
  explicit MoveGeometryNodeCommand(zynscript::CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;

 private:
  zynscriptmodel::ChosenNodes givenParent_, given_;
  zyncoreinterface::GuiInterface* newParent_ = nullptr;
  Nodes nodes_;  // both until the command is done
  int row_ = -1;
};

}  // namespace zyncmd
