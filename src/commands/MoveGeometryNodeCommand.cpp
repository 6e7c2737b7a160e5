#include "commands/MoveGeometryNodeCommand.h"

#include "commands/ArgumentNames.h"
#include "commands/NodeUtilities.h"

template class zynscript::MakerOf<zyncmd::MoveGeometryNodeCommand>;

namespace zyncmd {
namespace {

using zynscript::append;
using zynscript::NodeNameCommandArgument;
using zynscript::SimpleCommandArgument;

}  // namespace

bool MovingGeometryCommand::undoAction() {
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  return swapKept(moved, [&](const auto& kept, auto& back) { return manager.moveGeometryNodes(kept, back); });
}

MoveGeometryNodeCommand::MoveGeometryNodeCommand(const zyninterface::GuiGeometryNodeInterface& newParent,
                                                 const Nodes& nodes, int row)
    : MovingGeometryCommand(description_), givenParent_(&newParent), given_(nodes), row_(row) {}

MoveGeometryNodeCommand::MoveGeometryNodeCommand(zynscript::CommandArguments arguments)
    : MovingGeometryCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> MoveGeometryNodeCommand::make(const zynscript::XMLNode& element) {
  zynscript::CommandArguments arguments;
  const bool areNamed = geometryXMLToCommandArguments(element, arguments);
  const zynscript::OptionalLookups optional;
  std::string text;
  int row = -1;
  const bool hasRow = element.getAttribute(argumentNames::row, text);
  if (hasRow && (!element.getAttribute(argumentNames::row, row) || row < -1)) {
    zynscript::note("there is no row \"" + text + '"');
    return nullptr;
  }
  if (row >= 0) append<SimpleCommandArgument>(arguments, argumentNames::row, row);
  return areNamed ? std::make_unique<MoveGeometryNodeCommand>(std::move(arguments)) : nullptr;
}

void MoveGeometryNodeCommand::initialize() {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  if (givenParent_.isEmpty()) {
    readArgument(arguments, argumentNames::row, row_);
    for (const auto& argument : arguments) {
      const bool isParent = argument->getNameString() == argumentNames::newParent;
      if (!isParent && argument->getNameString() != argumentNames::geometryName) continue;
      auto* const node = zynscriptmodel::getGuiInterface(*argument, &access);
      if (node && isParent) newParent_ = node;
      if (node && !isParent) nodes_.push_back(node);
    }
    return;
  }
  auto& manager = access.getGuiGeometryNodeInterfaceManager();
  newParent_ = givenParent_.findFirst(manager);
  given_.find(manager, nodes_);
  for (const auto* node : nodes_) append<NodeNameCommandArgument>(arguments, argumentNames::geometryName, node);
  if (row_ != -1) append<SimpleCommandArgument>(arguments, argumentNames::row, row_);
  append<NodeNameCommandArgument>(arguments, argumentNames::newParent, newParent_);
}

CommandDoResult MoveGeometryNodeCommand::doAction() {
  Nodes nodes;  // what stands below another one of them goes along
  filterTopmostNodes(std::exchange(nodes_, {}), nodes);
  auto* const newParent = std::exchange(newParent_, nullptr);
  if (nodes.empty()) return CommandDoResult::nothingToActOn;
  if (!newParent) {
    zynscript::note("there is no new parent");
    return CommandDoResult::failed;
  }
  auto* const composite = dynamic_cast<zyninterface::GuiCompositeNodeInterface*>(newParent);
  if (!composite) return fail(109, newParent->getNodeName());
  if (!composite->canAcceptNodes(nodes)) return fail(108);
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  if (!manager.moveGeometryNodes(nodes, *composite, row_, moved)) return CommandDoResult::failed;
  flags.canBeUndone = !moved.empty();
  return CommandDoResult::done;
}

}  // namespace zyncmd
