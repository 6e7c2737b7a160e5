// Moves and stretches geometry as the user has dragged it in the view.
#pragma once

#include "commands/ShapeChangingCommand.h"

namespace zyncmd {

class GraphicalModifyGeometryCommand final : public ShapeChangingCommand {
 public:
  static constexpr std::string_view description_ = "graphical_modify_geometry", scaleAttDescription_ = "scale",
                                    translationAttDescription_ = "translation";

  // Changes what is selected: the size of its box by a factor along each global axis, where 0 keeps it as 1 does, and
  // the lower corner of the box by a distance in metres.
  GraphicalModifyGeometryCommand(const Vector3D& scale, const Vector3D& translation)
      : ShapeChangingCommand(description_), scale_(scale), translation_(translation) {}
  explicit GraphicalModifyGeometryCommand(CommandArguments arguments)
      : ShapeChangingCommand(description_, std::move(arguments)) {}
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  bool canModify(Node& node) const override;
  bool isChangeAResize() const { return scale_.x != 1 || scale_.y != 1 || scale_.z != 1; }

 private:
  bool change(PRJTransfObj& object) override;

  Vector3D scale_, translation_;
};

}  // namespace zyncmd
