// Copies of geometry that stand somewhere else than their originals: dragged away, in a mirror, or in rows.
#pragma once

#include "commands/MadeNodes.h"
#include "commands/NodeUtilities.h"
#include "datasets/PatternDataSet.h"

namespace zyncmd {

// A command that copies the topmost of the nodes that are named or selected, and puts each copy through one transform.
class TransformedCopyCommand : public zynscript::Command, public zyninterface::AbstractCopyCreateItem {
 public:
  void initialize() override;
  CommandDoResult doAction() override;
  bool undoAction() override { return made_.takeOut(*modelAccess(*this)); }
  bool redoAction() override { return made_.bringBack(*modelAccess(*this)); }
  void applyTransformation(zyninterface::GuiGeometryNodeInterface& copy) override;

 protected:
  using Command::Command;

  // Reads the values beside the names, or appends them for the log. False: one is missing or makes no sense.
  virtual bool exchangeValues() = 0;
  virtual Transform3D getTransform() const = 0;  // in global metres

 private:
  Nodes sources_;  // until the command is done
  bool isComplete_ = false;
  MadeNodes made_;
};

class GraphicalDragCopyGeometryCommand final : public TransformedCopyCommand {
 public:
  static constexpr std::string_view description_ = "graphical_drag_copy_geometry",
                                    translationAttDescription_ = "translation";

  explicit GraphicalDragCopyGeometryCommand(const Vector3D& translation)
      : TransformedCopyCommand(description_), translation_(translation) {}
  explicit GraphicalDragCopyGeometryCommand(zynscript::CommandArguments arguments)
      : TransformedCopyCommand(description_, std::move(arguments)) {}
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

 private:
  bool exchangeValues() override;
  Transform3D getTransform() const override { return Transform3D::makeTranslation(translation_); }

  Vector3D translation_;
};

class MirrorCreateGeometryCommand final : public TransformedCopyCommand {
 public:
  static constexpr std::string_view description_ = "mirror_create_geometry";

  // In the plane normal to a global axis, at a coordinate in metres.
  MirrorCreateGeometryCommand(DirectionType plane, double position)
      : TransformedCopyCommand(description_), plane_(plane), position_(position) {}
  explicit MirrorCreateGeometryCommand(zynscript::CommandArguments arguments)
      : TransformedCopyCommand(description_, std::move(arguments)) {}
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

 private:
  bool exchangeValues() override;
  Transform3D getTransform() const override;

  DirectionType plane_ = DirectionType::x;
  double position_ = 0;
};

class PatternCreateGeometryCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "pattern_create_geometry";

  explicit PatternCreateGeometryCommand(const zyndata::PatternDataSet& pattern);  // of the one node that is selected
  explicit PatternCreateGeometryCommand(zynscript::CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;
  bool undoAction() override { return made_.takeOut(*modelAccess(*this)); }
  bool redoAction() override { return made_.bringBack(*modelAccess(*this)); }

 private:
  zyndata::PatternDataSet pattern_;
  bool isTaken_ = true;                               // all values of the arguments
  zyncoreinterface::GuiInterface* source_ = nullptr;  // until the command is done
  MadeNodes made_;
};

}  // namespace zyncmd
