// The base of the commands that move or resize the objects themselves, as dragging in the view does. A command finds
// its nodes in `initialize`, says which of them can take its change, and what is done to an object; its values of
// before are kept, and undo brings them back.
#pragma once

#include <array>
#include <unordered_set>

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

  // False: the object cannot have the size, and is as it was.
  virtual bool change(PRJTransfObj& object) = 0;

  // For `change`: whether the object follows a resizing, which it may refuse in silence. One that gives it another size
  // than is wanted is noted.
  template <class Resizing>
  static bool follows(PRJTransfObj& object, const Vector3D& wanted, const Resizing& resizing) {
    const auto before = boundsOf(object);
    resizing();
    const bool hasFollowed = boundsOf(object) != before;
    if (hasFollowed) noteOtherSize(object, wanted);
    return hasFollowed;
  }

  bool isComplete = true;  // or a value is missing, and the command fails

 private:
  static void noteOtherSize(PRJTransfObj& object, const Vector3D& wanted);
  static std::array<double, 6> boundsOf(PRJTransfObj& object);

  std::unordered_set<const zynguinodes::GuiNode*> refused_;  // those that do not take the change
};

}  // namespace zyncmd
