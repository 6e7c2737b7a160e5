// Lines geometry up with a reference node, which stays: along the given axes their low faces, high faces or centres
// meet.
#pragma once

#include "commands/NodeUtilities.h"
#include "commands/ShapeChangingCommand.h"

namespace zyncmd {

class AlignGeometryCommand final : public ShapeChangingCommand {
 public:
  static constexpr std::string_view description_ = "align_geometry";
  enum class AlignDestination : unsigned { minimum, maximum, centre };

  // Lines what is selected up with the first node of the selection.
  AlignGeometryCommand(AlignDestination destination, std::vector<DirectionType> directions)
      : ShapeChangingCommand(description_), destination_(destination), directions_(std::move(directions)) {}
  explicit AlignGeometryCommand(CommandArguments arguments)
      : ShapeChangingCommand(description_, std::move(arguments)) {}
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;
  bool canModify(Node& node) const override {
    return node.canGraphicallyModify() && node.getAbsoluteBoundingBox().valid;
  }

  Vector3D calculateTargetPosition(const ZYNDoubleBox& box) const;  // the point of a box that is lined up

 private:
  void readArguments();
  void writeArguments(const Nodes& selected);
  bool change(PRJTransfObj& object) override;

  AlignDestination destination_ = AlignDestination::minimum;
  std::vector<DirectionType> directions_;
  zyncoreinterface::GuiInterface* reference_ = nullptr;  // until the command is done
  Vector3D target_;
};

}  // namespace zyncmd
