/*
 * Moves geometry so that one point of its box, the low corner, high corner or centre, meets the
 * same point of a reference box along the chosen axes. Whether the command starts from the
 * selection or from arguments, initialize() brings it to the same state: directions, destination,
 * reference and edited nodes in members, and arguments that describe them. doAction() then fixes
 * the target point once, and change() works out the move of a single object from it.
 */
#include "commands/AlignGeometryCommand.h"

#include "commands/ArgumentNames.h"
#include "project/operations/ObjectPlacement.h"

template class zynscript::MakerOf<zyncmd::AlignGeometryCommand>;

namespace zyncmd {
namespace {

using zynscript::append;
using zynscript::NodeNameCommandArgument;
using zynscript::SimpleCommandArgument;
using Destination = AlignGeometryCommand::AlignDestination;

constexpr std::string_view directionNames[] = {"direction1", "direction2"}, destinationName = "destination";
constexpr NamedValue<Destination> destinations[] = {
    {"minimum", Destination::minimum}, {"maximum", Destination::maximum}, {"centre", Destination::centre}};

}  // namespace

std::unique_ptr<zynscript::Command> AlignGeometryCommand::make(const zynscript::XMLNode& element) {
  CommandArguments arguments;
  appendChoice(arguments, directionNames[0], element, axes);
  appendChoice(arguments, destinationName, element, destinations);
  const bool areNamed = geometryXMLToCommandArguments(element, arguments);
  // Holds for the lookup after it: only the second direction may be left out, while the first one,
  // the destination and the geometry are looked up before.
  const zynscript::OptionalLookups optional;
  appendChoice(arguments, directionNames[1], element, axes);
  return areNamed ? std::make_unique<AlignGeometryCommand>(std::move(arguments)) : nullptr;
}

void AlignGeometryCommand::initialize() {
  if (madeFromArguments) return readArguments();
  const ZynCmdModelAccess& access = *modelAccess(*this);
  reference_ = access.getFirstSelectedGeometryNode();
  // Without a selected reference nothing is written and editedNodes stays empty; doAction() then
  // reports the missing reference.
  if (reference_) writeArguments(access.getSelectedGeometryNodes());
}

void AlignGeometryCommand::readArguments() {
  for (const std::string_view name : directionNames) {
    const SimpleCommandArgument* const text = findArgument(arguments, name);
    const auto* const axis = text ? findByText(axes, text->getArgumentValue()) : nullptr;
    if (axis) directions_.push_back(axis->value);
    // A direction that names no axis is dropped from the arguments too, so that they list just the
    // axes that are used.
    if (!axis) std::erase_if(arguments, [&](const auto& argument) { return argument->getNameString() == name; });
  }
  const SimpleCommandArgument* const text = findArgument(arguments, destinationName);
  const auto* const destination = text ? findByText(destinations, text->getArgumentValue()) : nullptr;
  // A missing or unknown destination counts as centre, not as the minimum that the member starts
  // with.
  destination_ = destination ? destination->value : AlignDestination::centre;
  Nodes named;
  for (const auto& argument : arguments) {
    auto* const node = zynscriptmodel::getGuiInterface(*argument, modelAccess(*this));
    // The argument name tells the reference from the geometry to be moved; arguments that lead to
    // no node are passed over.
    if (node && argument->getNameString() == argumentNames::sourceGeometry) {
      reference_ = node;
    } else if (node) {
      named.push_back(node);
    }
  }
  filterTopmostNodes(named, editedNodes);
}

void AlignGeometryCommand::writeArguments(const Nodes& selected) {
  for (std::size_t i = 0; i < std::min(directions_.size(), std::size(directionNames)); ++i) {
    append<SimpleCommandArgument>(arguments, directionNames[i], axisToString(directions_[i]));
  }
  append<SimpleCommandArgument>(arguments, destinationName, findByValue(destinations, destination_)->text);
  append<NodeNameCommandArgument>(arguments, argumentNames::sourceGeometry, reference_);
  // Leaves out the first selected node, which is the reference and stays. The selection must not
  // be empty here, hence the check of reference_ in initialize().
  filterTopmostNodes({selected.begin() + 1, selected.end()}, editedNodes);
  for (const auto* node : editedNodes) append<NodeNameCommandArgument>(arguments, argumentNames::geometryName, node);
}

CommandDoResult AlignGeometryCommand::doAction() {
  // The pointer is given up whatever the outcome, so the command keeps no node that may be deleted
  // later.
  auto* const named = std::exchange(reference_, nullptr);
  auto* const reference = named ? named->asGeometry() : nullptr;
  if (!reference) zynscript::note("there is no geometry to line up with");
  if (directions_.empty()) return fail(7, getDescription());
  if (!reference) return CommandDoResult::failed;
  const ZYNDoubleBox box = reference->getAbsoluteBoundingBox();
  if (!box.valid) {
    zynscript::note("nothing can be lined up with \"" + reference->getNodeName() + "\", which takes no room");
    return CommandDoResult::failed;
  }
  // Taken before anything moves, so all objects are measured against the same point.
  target_ = calculateTargetPosition(box);
  return ShapeChangingCommand::doAction();
}

Vector3D AlignGeometryCommand::calculateTargetPosition(const ZYNDoubleBox& box) const {
  switch (destination_) {
    case AlignDestination::minimum:
      return box.lowerCorner();
    case AlignDestination::maximum:
      return box.upperCorner();
    case AlignDestination::centre:
      return box.centre();
  }
  return {};
}

// With the reference from 10 to 20 along an axis, an object from 4 to 8 and the destination
// centre, the target is 15 and the point 6, so the move is 9 and the object ends up from 13 to 17.
// Components are assigned, not added up, so an axis that is given twice counts once.
bool AlignGeometryCommand::change(PRJTransfObj& object) {
  const Vector3D point = calculateTargetPosition(placedBoxOf(object));
  Vector3D move;
  for (const DirectionType axis : directions_) {
    const int i = static_cast<int>(indexInArray(axis));
    move[i] = target_[i] - point[i];
  }
  return follows(object, move);
}

}  // namespace zyncmd
