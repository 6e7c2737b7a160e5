#include "commands/ShapeChangingCommand.h"

#include <algorithm>

#include "base/NearlyEqual.h"
#include "commands/NodeUtilities.h"
#include "data/DataChangeRecord.h"
#include "data/NumericValue.h"
#include "files/NumberText.h"
#include "model/PRJTransfObj.h"
#include "project/operations/ObjectPlacement.h"

namespace zyncmd {
namespace {

std::string quoted(const PRJTransfObj& object) { return '"' + std::string(object.getName()) + '"'; }

bool isExactly(const ZYNDoubleBox& a, const ZYNDoubleBox& b) {
  return std::ranges::equal(a.lo, b.lo) && std::ranges::equal(a.hi, b.hi);
}

// Or a note says that it is not.
bool isInSpace(const PRJTransfObj& object) {
  if (isFinite(object.getRelativeTransform())) return true;
  zynscript::note(quoted(object) + " would reach too far out");
  return false;
}

// Whether it has moved along some axis, if that was wanted. Each along which it has not is noted.
bool goesAsAsked(const PRJTransfObj& object, const Vector3D& from, const Vector3D& wanted, const Vector3D& to) {
  bool isAsked = false, hasMoved = false;
  for (const auto& [name, axis] : axes) {
    const int i = static_cast<int>(indexInArray(axis));
    if (nearlyEqual(from[i], wanted[i])) continue;
    isAsked = true;
    if (!nearlyEqual(from[i], to[i])) {
      hasMoved = true;
    } else {
      zynscript::note(quoted(object) + " stays in place along " + std::string(name));
    }
  }
  return hasMoved == isAsked;
}

void noteOtherSize(const PRJTransfObj& object, const Vector3D& wanted, const Vector3D& taken) {
  const auto isAsWanted = [&](int axis) {
    return zyndata::equalNumbers(static_cast<float>(taken[axis]), static_cast<float>(wanted[axis]));
  };
  if (isAsWanted(0) && isAsWanted(1) && isAsWanted(2)) return;
  zynscript::note(quoted(object) + " has become " + toString(taken.x) + " x " + toString(taken.y) + " x " +
                  toString(taken.z) + " m large");
}

}  // namespace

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
  return isInSpace(object) && goesAsAsked(object, from, from + move, object.getGlobalOrigin());
}

bool ShapeChangingCommand::follows(PRJTransfObj& object, const Vector3D& corner, const Vector3D& size,
                                   const std::function<void()>& resize) {
  const ZYNDoubleBox extent = object.computeGlobalExtentBox();
  const Vector3D from = object.getBoxToResize().lowerCorner();
  resize();
  if (!isInSpace(object)) return false;
  if (isExactly(object.computeGlobalExtentBox(), extent)) {
    zynscript::note(quoted(object) + " cannot have this size");
    return false;
  }
  const ZYNDoubleBox taken = object.getBoxToResize();
  noteOtherSize(object, size, taken.size());
  goesAsAsked(object, from, corner, taken.lowerCorner());
  return true;
}

}  // namespace zyncmd
