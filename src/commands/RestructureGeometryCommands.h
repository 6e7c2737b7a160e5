// The commands that change the tree around one node, the one named or the first selected: raise or lower it by a level,
// or put the plain geometry that it is built of in its place.
#pragma once

#include "commands/MadeNodes.h"
#include "commands/MoveGeometryNodeCommand.h"

namespace zyncmd {

struct LevelMove {
  using Manager = zyninterface::GuiGeometryNodeInterfaceManager;

  std::string_view name;
  bool (Manager::*move)(zyncoreinterface::GuiInterface&, zyninterface::MoveRecords&);
};
inline constexpr LevelMove promote{"promote_geometry", &LevelMove::Manager::promoteNode},
    demote{"demote_geometry", &LevelMove::Manager::demoteNode};

class LevelMoveCommand : public MovingGeometryCommand {
 public:
  void initialize() override;
  CommandDoResult doAction() override;

 protected:
  LevelMoveCommand(const LevelMove& level, zynscript::CommandArguments arguments)
      : MovingGeometryCommand(level.name, std::move(arguments)), level_(level) {}

 private:
  const LevelMove& level_;
  zyncoreinterface::GuiInterface* node_ = nullptr;  // until the command is done
};

// Empty when the element names no geometry.
zynscript::CommandArguments readOneNode(const zynscript::XMLNode& element);

template <class Self, const LevelMove& level>
class LevelMoveCommandOf : public LevelMoveCommand {
 public:
  static constexpr std::string_view description_ = level.name;

  explicit LevelMoveCommandOf(zynscript::CommandArguments arguments = {})
      : LevelMoveCommand(level, std::move(arguments)) {}
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element) {
    zynscript::CommandArguments node = readOneNode(element);
    return node.empty() ? nullptr : std::make_unique<Self>(std::move(node));
  }
};

class PromoteGeometryCommand final : public LevelMoveCommandOf<PromoteGeometryCommand, promote> {
  using LevelMoveCommandOf::LevelMoveCommandOf;
};
class DemoteGeometryCommand final : public LevelMoveCommandOf<DemoteGeometryCommand, demote> {
  using LevelMoveCommandOf::LevelMoveCommandOf;
};

class DecomposeGeometryCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "decompose_geometry";

  explicit DecomposeGeometryCommand(zynscript::CommandArguments arguments = {});
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;
  bool undoAction() override;
  bool redoAction() override;

 private:
  zyncoreinterface::GuiInterface* node_ = nullptr;  // until the command is done
  // The part may use the same attributes, so it stands whenever they come or go.
  MadeNodes part_, geometry_, attributes_;
};

}  // namespace zyncmd
