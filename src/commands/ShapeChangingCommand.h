// The base of the commands that move or resize the objects themselves, as dragging in the view does. A command finds
// its nodes in `initialize`, says which of them can take its change, and what is done to an object; its values of
// before are kept, and undo brings them back.
#pragma once

#include <functional>

#include "commands/NodeChangingCommand.h"

namespace zyncmd {

class ShapeChangingCommand : public AbstractGeometryChangingCommand, public zyninterface::ModifyItem {
 public:
  CommandDoResult doAction() override;
  std::unique_ptr<DataSet> modify(zyninterface::GuiGeometryNodeInterface& node,
                                  zyndata::DataChangeRecord& record) final;

 protected:
  using Node = zyninterface::GuiGeometryNodeInterface;
  using NodeChangingCommand::NodeChangingCommand;

  // False, with a note: the object does not take it.
  virtual bool change(PRJTransfObj& object) = 0;

  // For `change`: whether the object follows a move. A hole stays in the depth of its block, and a component on its
  // board, which is noted.
  static bool follows(PRJTransfObj& object, const Vector3D& move);
  // The same of a resizing that shall give its box this lower corner and this size. Another size is noted, too.
  bool follows(PRJTransfObj& object, const Vector3D& corner, const Vector3D& size,
               const std::function<void()>& resize) const;

  bool isComplete = true;  // or a value is missing, and the command fails
};

}  // namespace zyncmd
