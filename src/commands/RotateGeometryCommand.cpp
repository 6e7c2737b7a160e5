/*
 * Turns nodes by 90 degrees about the centre of their common box. initialize() brings the fields
 * and the arguments into line, and doAction() fixes the centre and passes the command itself to
 * the manager as the item that modifies each node. What it leaves in ids_, centre_ and kept_
 * serves undo and redo: kept values are swapped with those in the model, and where there are none
 * the objects are turned again, the other way for undo.
 */
#include "commands/RotateGeometryCommand.h"

#include <algorithm>

#include "commands/ArgumentNames.h"
#include "commands/NodeNotes.h"
#include "commands/SwapKept.h"
#include "data/DataChangeRecord.h"
#include "data/TypeCode.h"
#include "model/PRJComposite.h"
#include "project/operations/ObjectPlacement.h"

template class zynscript::MakerOf<zyncmd::RotateGeometryCommand>;

namespace zyncmd {
namespace {

using zynscript::append;
using zynscript::SimpleCommandArgument;

constexpr std::string_view axisName = "axis";
using Turn = RotateGeometryCommand::RotationDirection;
constexpr NamedValue<Turn> turns[] = {{"clockwise", Turn::clockwise}, {"counterclockwise", Turn::counterclockwise}};

// Of what lies in a block or on a board, where it cannot turn as it is asked to.
void noteOtherAxis(const PRJTransfObj& object, DirectionType asked) {
  const auto isPossible = [&](DirectionType axis) { return canTurnAbout(object, static_cast<int>(axis)); };
  if (isPossible(asked)) return;
  // Names the first possible axis in the order of the table. This only informs; the axis asked for
  // is not replaced. Where no axis is possible, nothing is noted.
  const auto* const possible = std::ranges::find_if(axes, isPossible, &NamedValue<DirectionType>::value);
  if (possible != std::end(axes)) zynscript::note("turns about " + std::string(possible->text) + " alone");
}

}  // namespace

std::string_view RotateGeometryCommand::directionArgumentToString(RotationDirection direction) {
  const auto* const known = findByValue(turns, direction);
  return known ? known->text : "counterclockwise";
}

RotateGeometryCommand::RotationDirection RotateGeometryCommand::directionArgumentFromString(std::string_view text) {
  const auto* const known = findByText(turns, text);
  return known ? known->value : RotationDirection::counterclockwise;
}

std::unique_ptr<zynscript::Command> RotateGeometryCommand::make(const zynscript::XMLNode& element) {
  zynscript::CommandArguments arguments;
  appendChoice(arguments, axisName, element, axes);
  appendChoice(arguments, argumentNames::direction, element, turns);
  noteMissing({&element}, {{axisName}}, axisToString(DirectionType::z));
  // Has to agree with directionArgumentFromString(), which takes unknown text as counterclockwise.
  noteMissing({&element}, {{argumentNames::direction}}, directionArgumentToString(RotationDirection::counterclockwise));
  if (!geometryXMLToCommandArguments(element, arguments)) return nullptr;
  return std::make_unique<RotateGeometryCommand>(std::move(arguments));
}

void RotateGeometryCommand::initialize() {
  nodes_ = findTopmostNodes(arguments, *modelAccess(*this));
  // A command from a script reads its fields from the arguments, overwriting the defaults; one
  // made for the selection writes its fields there instead.
  if (madeFromArguments) {
    std::string axis, direction;
    readArgument(arguments, axisName, axis);
    readArgument(arguments, argumentNames::direction, direction);
    axis_ = axisFromString(axis);
    direction_ = directionArgumentFromString(direction);
  } else {
    append<SimpleCommandArgument>(arguments, argumentNames::direction, directionArgumentToString(direction_));
    append<SimpleCommandArgument>(arguments, axisName, axisToString(axis_));
  }
}

CommandDoResult RotateGeometryCommand::doAction() {
  // The pointers are given up here; undo and redo find the nodes by id.
  Nodes nodes = std::exchange(nodes_, {});
  if (nodes.empty()) return CommandDoResult::failed;
  ZYNDoubleBox all;  // one that takes no room turns along with the others
  NodeNotes notes;
  for (auto* const node : nodes) {
    auto* const geometry = node->asGeometry();
    // It adds neither an id nor a box, but stays in the list that the manager gets.
    if (!geometry) continue;  // a folder, which is the manager's
    const bool isTurned = notes.of(node->getNodeName(), [&] {
      if (const PRJTransfObj* const object = geometry->getPrjTransfObj()) noteOtherAxis(*object, axis_);
      return canModify(*geometry);
    });
    if (isTurned) ids_.push_back(node->getId());
    // Also for a node that cannot turn, so it still shifts the centre. Boxes from 0 to 10 and from
    // 30 to 40 turn about 20, not about 5 and 35.
    uniteBoxes(all, geometry->getAbsoluteBoundingBox());
  }
  notes.passOn();
  if (!all.valid) {
    zynscript::note("what takes no room has no centre to turn about");
    return CommandDoResult::failed;
  }
  centre_ = all.centre();
  const bool isDone = modelAccess(*this)->getGuiGeometryNodeInterfaceManager().modifyNodes(nodes, *this, kept_);
  // Only known now, since modify() sets hasTurned_ while the manager works through the nodes.
  flags.canBeUndone = hasTurned_;
  return isDone ? CommandDoResult::done : CommandDoResult::failed;
}

bool RotateGeometryCommand::turn(bool back) {
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  Nodes nodes;
  for (const auto id : ids_) {
    // Nodes that no longer exist are left out, and the others still turn.
    if (auto* const node = manager.getGuiNodeInterface(id)) nodes.push_back(node);
  }
  if (nodes.empty()) return true;  // they are gone
  // Must be set before the manager is called, because modify() takes the sign of the angle from
  // it.
  isUndoing_ = back;
  return doAndList(kept_, [&] { return manager.modifyNodes(nodes, *this, kept_); });
}

bool RotateGeometryCommand::swapOrTurn(bool back) {
  if (kept_.empty()) return turn(back);
  // The swap leaves the replaced values for the next call, so it serves both directions and needs
  // no sign.
  return swapKept(kept_, [this](const auto& kept, auto& replaced) {
    return modelAccess(*this)->getGuiGeometryNodeInterfaceManager().setData(kept, replaced);
  });
}

std::unique_ptr<zyndata::DataSet> RotateGeometryCommand::modify(zyninterface::GuiGeometryNodeInterface& node,
                                                                zyndata::DataChangeRecord& record) {
  PRJTransfObj& object = *node.getPrjTransfObj();
  // Undoing flips the sign: counterclockwise gives 90 and -90 when undone, clockwise -90 and then
  // 90.
  const bool isPositive = (direction_ == RotationDirection::counterclockwise) != isUndoing_;
  turned_ = {.vector = centre_, .axis = static_cast<int>(axis_), .angle = isPositive ? 90.0 : -90.0};
  Vector3D axis;
  axis[static_cast<int>(indexInArray(axis_))] = 1;
  // Taken before both calls below, since it is what tells whether the object has moved at all.
  const auto before = object.getRelativeTransform().toPlainRecord();
  object.addRotation(turned_.angle);
  object.rotate(axis, centre_, turned_.angle);
  // A square hole is as it was. So may be the place of a component, which keeps its angle besides.
  const bool isElsewhere = object.getRelativeTransform().toPlainRecord() != before;
  // Null is returned either way; what differs is that an unchanged object is not marked and does
  // not make the command undoable.
  if (!isElsewhere && object.getTypeCode() != TypeCode::component) return nullptr;
  record.mark(zyndata::Change::geometry);
  hasTurned_ = true;
  return nullptr;
}

}  // namespace zyncmd
