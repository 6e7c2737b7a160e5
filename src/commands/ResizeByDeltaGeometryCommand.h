// Makes geometry larger or smaller by given amounts along at most two global axes: where the position changes with the
// size it is the low face that moves, otherwise the high one.
#pragma once

#include "commands/ShapeChangingCommand.h"

namespace zyncmd {

class ResizeByDeltaGeometryCommand final : public ShapeChangingCommand {
 public:
  static constexpr std::string_view description_ = "resize_by_delta_geometry";

  // Changes what is selected. Of the translation it only matters along which axes there is one.
  ResizeByDeltaGeometryCommand(const Vector3D& sizeDelta, const Vector3D& translation)
      : ShapeChangingCommand(description_), sizeDelta_(sizeDelta), translation_(translation) {}
  explicit ResizeByDeltaGeometryCommand(CommandArguments arguments)
      : ShapeChangingCommand(description_, std::move(arguments)) {}
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  bool canModify(Node& node) const override { return node.canResize(); }
  // The distances of the faces; 1; the sides of both faces, 1 low or 3 high; their axes.
  zyninterface::rotateObj getResizeObj() const override { return resized_; }

 private:
  bool change(PRJTransfObj& object) override;

  Vector3D sizeDelta_, translation_;
  zyninterface::rotateObj resized_;
};

}  // namespace zyncmd
