#include "commands/ShapeChangingCommand.h"

#include "data/DataChangeRecord.h"
#include "model/PRJTransfObj.h"

namespace zyncmd {

CommandDoResult ShapeChangingCommand::doAction() {
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  const Nodes nodes = std::exchange(editedNodes, {});
  const bool done = isComplete && !nodes.empty() && manager.modifyNodes(nodes, *this, previousData);
  return done && holdsUndoData() ? CommandDoResult::done : CommandDoResult::failed;
}

std::unique_ptr<DataSet> ShapeChangingCommand::modify(Node& node, zyndata::DataChangeRecord& record) {
  std::unique_ptr<DataSet> before = node.getGeometryDataSet(false);
  if (!change(*node.getPrjTransfObj())) {
    zynscript::note('"' + node.getNodeName() + "\" cannot have this size");
    return nullptr;
  }
  record.mark(zyndata::Change::geometry);
  return before;
}

std::array<double, 6> ShapeChangingCommand::boundsOf(PRJTransfObj& object) {
  const ZYNDoubleBox box = object.computeGlobalExtentBox();
  return {box.lo[0], box.lo[1], box.lo[2], box.hi[0], box.hi[1], box.hi[2]};
}

}  // namespace zyncmd
