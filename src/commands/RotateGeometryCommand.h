// Turns geometry by a quarter about the centre of all of it together, so that its arrangement stays.
#pragma once

#include "commands/NodeUtilities.h"
#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

class RotateGeometryCommand final : public zynscript::Command, public zyninterface::ModifyItem {
 public:
  static constexpr std::string_view description_ = "rotate_geometry";
  enum class RotationDirection : unsigned { clockwise, counterclockwise };  // seen from the positive end of the axis

  RotateGeometryCommand(RotationDirection direction, DirectionType axis)  // what is selected
      : Command(description_), direction_(direction), axis_(axis) {}
  explicit RotateGeometryCommand(zynscript::CommandArguments arguments) : Command(description_, std::move(arguments)) {}
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;
  bool undoAction() override { return swapOrTurn(true); }
  bool redoAction() override { return swapOrTurn(false); }

  bool canModify(zyninterface::GuiGeometryNodeInterface& node) const override { return node.canRotate(axis_); }
  // Hands no values back: where the manager keeps none of its own, the command turns the object back.
  std::unique_ptr<zyndata::DataSet> modify(zyninterface::GuiGeometryNodeInterface& node,
                                           zyndata::DataChangeRecord& record) override;
  zyninterface::rotateObj getRotateObj() const override { return turned_; }  // the centre, the axis and the angle

  static std::string_view directionArgumentToString(RotationDirection direction);
  static RotationDirection directionArgumentFromString(std::string_view text);  // any text but "clockwise": the other

 private:
  bool turn(bool back);
  bool swapOrTurn(bool back);

  RotationDirection direction_ = RotationDirection::clockwise;
  DirectionType axis_ = DirectionType::x;
  Nodes nodes_;                      // until the command is done
  zyncoreinterface::Ids ids_;        // of all that could be turned
  zyncoreinterface::KeptData kept_;  // what undo or redo restores
  Vector3D centre_;
  bool isUndoing_ = false;
  bool hasTurned_ = false;  // or all is as it was
  zyninterface::rotateObj turned_;
};

}  // namespace zyncmd
