#include "commands/ShapeChangingCommand.h"

#include <algorithm>

#include "base/NearlyEqual.h"
#include "commands/NodeUtilities.h"
#include "data/DataChangeRecord.h"
#include "data/Lengths.h"
#include "data/NumericValue.h"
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

void noteOtherSize(const PRJTransfObj& object, const Vector3D& wanted, const Vector3D& taken, ChosenLengthUnit unit) {
  const auto isAsWanted = [&](int axis) {
    return zyndata::equalNumbers(static_cast<float>(taken[axis]), static_cast<float>(wanted[axis]));
  };
  if (isAsWanted(0) && isAsWanted(1) && isAsWanted(2)) return;
  zynscript::note(quoted(object) + " has become " + shownSize(taken, unit) + " large");
}

}  // namespace

CommandDoResult ShapeChangingCommand::doAction() {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  return endAs(changeNodes(std::exchange(editedNodes, {}), arguments, access, [&](Nodes& nodes) {
    return isComplete && access.getGuiGeometryNodeInterfaceManager().modifyNodes(nodes, *this, previousData);
  }));
}

std::unique_ptr<DataSet> ShapeChangingCommand::modify(Node& node, zyndata::DataChangeRecord& record) {
  std::unique_ptr<DataSet> before = node.getGeometryDataSet(false);
  if (!change(*node.getPrjTransfObj())) return nullptr;  // the manager takes back what is not marked
  record.mark(zyndata::Change::geometry);
  return before;
}

bool ShapeChangingCommand::follows(PRJTransfObj& object, const Vector3D& move) {
  const Vector3D from = object.getGlobalOrigin();
  object.translate(move);
  return isInSpace(object) && goesAsAsked(object, from, from + move, object.getGlobalOrigin());
}

bool ShapeChangingCommand::follows(PRJTransfObj& object, const Vector3D& corner, const Vector3D& size,
                                   const std::function<void()>& resize) const {
  const ZYNDoubleBox extent = object.computeGlobalExtentBox();
  const Vector3D from = object.getBoxToResize().lowerCorner();
  resize();
  if (!isInSpace(object)) return false;
  if (isExactly(object.computeGlobalExtentBox(), extent)) {
    zynscript::note(quoted(object) + " cannot have this size");
    return false;
  }
  const ZYNDoubleBox taken = object.getBoxToResize();
  noteOtherSize(object, size, taken.size(), *modelAccess(*this));
  goesAsAsked(object, from, corner, taken.lowerCorner());
  return true;
}

}  // namespace zyncmd
