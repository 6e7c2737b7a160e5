#include "commands/ShapeChangingCommand.h"

#include "base/NearlyEqual.h"
#include "commands/NodeUtilities.h"
#include "data/DataChangeRecord.h"
#include "data/NumericValue.h"
#include "files/NumberText.h"
#include "model/PRJTransfObj.h"
#include "project/operations/ObjectPlacement.h"

namespace zyncmd {

CommandDoResult ShapeChangingCommand::doAction() {
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  Nodes nodes = std::exchange(editedNodes, {});
  for (GuiInterface* const node : nodes) {
    if (!canModify(*node->asGeometry())) refused_.insert(node);
  }
  if (!isComplete || nodes.empty() || !manager.modifyNodes(nodes, *this, previousData)) return CommandDoResult::failed;
  if (refused_.size() == nodes.size()) return CommandDoResult::notTaken;
  const bool isTakenByAll = std::erase_if(nodes, [&](const auto* node) { return refused_.contains(node); }) == 0;
  if (!isTakenByAll) keepInLog(nodes, arguments, *modelAccess(*this));
  return endAs(CommandDoResult::done);
}

std::unique_ptr<DataSet> ShapeChangingCommand::modify(Node& node, zyndata::DataChangeRecord& record) {
  std::unique_ptr<DataSet> before = node.getGeometryDataSet(false);
  if (!change(*node.getPrjTransfObj())) {  // the manager takes back what is not marked
    refused_.insert(&node);
    return nullptr;
  }
  record.mark(zyndata::Change::geometry);
  return before;
}

bool ShapeChangingCommand::follows(PRJTransfObj& object, const Vector3D& move) {
  const Vector3D from = object.getGlobalOrigin();
  object.translate(move);
  if (!isInSpace(object)) return false;
  const Vector3D to = object.getGlobalOrigin();
  bool isAsked = false, hasMoved = false;
  for (const auto& [name, axis] : axes) {
    const int i = static_cast<int>(indexInArray(axis));
    if (nearlyEqual(from[i], from[i] + move[i])) continue;
    isAsked = true;
    if (!nearlyEqual(from[i], to[i])) {
      hasMoved = true;
    } else {
      zynscript::note('"' + std::string(object.getName()) + "\" stays in place along " + std::string(name));
    }
  }
  return hasMoved == isAsked;
}

bool ShapeChangingCommand::isInSpace(const PRJTransfObj& object) {
  if (isFinite(object.getRelativeTransform())) return true;
  zynscript::note('"' + std::string(object.getName()) + "\" would reach too far out");
  return false;
}

void ShapeChangingCommand::noteOtherSize(PRJTransfObj& object, const Vector3D& wanted) {
  const Vector3D size = object.getBoxToResize().size();
  const auto isAsWanted = [&](int axis) {
    return zyndata::equalNumbers(static_cast<float>(size[axis]), static_cast<float>(wanted[axis]));
  };
  if (isAsWanted(0) && isAsWanted(1) && isAsWanted(2)) return;
  zynscript::note('"' + std::string(object.getName()) + "\" has become " + toString(size.x) + " x " + toString(size.y) +
                  " x " + toString(size.z) + " m large");
}

void ShapeChangingCommand::noteRefusedSize(const PRJTransfObj& object) {
  zynscript::note('"' + std::string(object.getName()) + "\" cannot have this size");
}

std::array<double, 6> ShapeChangingCommand::boundsOf(PRJTransfObj& object) {
  const ZYNDoubleBox box = object.computeGlobalExtentBox();
  return {box.lo[0], box.lo[1], box.lo[2], box.hi[0], box.hi[1], box.hi[2]};
}

}  // namespace zyncmd
