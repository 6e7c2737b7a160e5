#include "commands/DragCreateGeometryCommand.h"

#include <algorithm>

#include "commands/ArgumentNames.h"

template class zynscript::MakerOf<zyncmd::DragCreateGeometryCommand>;

namespace zyncmd {
namespace {

using zynscript::append;
using zynscript::NodeNameCommandArgument;
using zynscript::SimpleCommandArgument;
using zynscript::TripletCommandArgument;

constexpr std::string_view sizeName = "size";

}  // namespace

DragCreateGeometryCommand::DragCreateGeometryCommand(Type type, const Vector3D& position, const Vector3D& size,
                                                     PrincipalDirections direction)
    : Command(description_), type_(type), position_(position), size_(size), direction_(direction) {}

DragCreateGeometryCommand::DragCreateGeometryCommand(zynscript::CommandArguments arguments)
    : Command(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> DragCreateGeometryCommand::make(const zynscript::XMLNode& element) {
  zynscript::CommandArguments arguments, names;
  appendChoice(arguments, argumentNames::geometryType, element, zyncoreinterface::geometryInterfaceTypes);
  appendChoice(arguments, argumentNames::direction, element, directions, noDirection);
  const bool hasSource = geometryXMLToCommandArguments(element, names);
  const bool hasPosition = tripletXMLToCommandArguments(element, argumentNames::position, arguments);
  const bool hasSize = tripletXMLToCommandArguments(element, sizeName, arguments);
  if (!hasSource || !hasPosition || !hasSize) return nullptr;
  arguments.push_back(std::move(names.back()));  // the last counts
  return std::make_unique<DragCreateGeometryCommand>(std::move(arguments));
}

void DragCreateGeometryCommand::initialize() {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  if (madeFromArguments) {
    if (!readArguments()) return;
    const auto isNode = [](const auto& argument) {
      return dynamic_cast<const NodeNameCommandArgument*>(argument.get());
    };
    const auto node = std::ranges::find_if(arguments, isNode);
    if (node != arguments.end()) source_ = zynscriptmodel::getGuiInterface(**node, &access);
    return;
  }
  source_ = access.getFirstSelectedGeometryNode();
  append<SimpleCommandArgument>(arguments, argumentNames::geometryType,
                                zyncoreinterface::getGuiGeometryNodeInterfaceTypeName(type_));
  append<NodeNameCommandArgument>(arguments, argumentNames::sourceGeometry, source_);
  append<TripletCommandArgument>(arguments, argumentNames::position, position_.x, position_.y, position_.z);
  append<TripletCommandArgument>(arguments, sizeName, size_.x, size_.y, size_.z);
  append<SimpleCommandArgument>(arguments, argumentNames::direction, directionToString(direction_));
}

bool DragCreateGeometryCommand::readArguments() {
  std::string direction;
  type_ = readGeometryType(arguments);
  if (readArgument(arguments, argumentNames::direction, direction)) direction_ = directionFromString(direction);
  return readVector(arguments, argumentNames::position, position_) && readVector(arguments, sizeName, size_);
}

CommandDoResult DragCreateGeometryCommand::doAction() {
  auto* const source = std::exchange(source_, nullptr);
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  const bool done = source && manager.dragCreateNode(*source, type_, position_, size_, direction_, made_.nodes);
  return done ? CommandDoResult::done : fail(7, getDescription());
}

}  // namespace zyncmd
