#include "commands/ShapeChangingCommand.h"

#include "commands/NodeUtilities.h"
#include "data/DataChangeRecord.h"
#include "data/NumericValue.h"
#include "files/NumberText.h"
#include "model/PRJTransfObj.h"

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
  if (!change(*node.getPrjTransfObj())) {
    zynscript::note('"' + node.getNodeName() + "\" cannot have this size");
    refused_.insert(&node);
    return nullptr;
  }
  record.mark(zyndata::Change::geometry);
  return before;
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

std::array<double, 6> ShapeChangingCommand::boundsOf(PRJTransfObj& object) {
  const ZYNDoubleBox box = object.computeGlobalExtentBox();
  return {box.lo[0], box.lo[1], box.lo[2], box.hi[0], box.hi[1], box.hi[2]};
}

}  // namespace zyncmd
