/*
 * Moves one node by a level or replaces it with the geometry it is built of. In both cases
 * initialize() looks the node up and doAction() uses that pointer once. Decomposing then keeps
 * three groups, the part, the resulting geometry and the attributes, and undo and redo take these
 * out of the model or bring them back in a fixed order.
 */
#include "commands/RestructureGeometryCommands.h"

#include "commands/ArgumentNames.h"
#include "commands/SwapKept.h"

template class zynscript::MakerOf<zyncmd::PromoteGeometryCommand>;
template class zynscript::MakerOf<zyncmd::DemoteGeometryCommand>;
template class zynscript::MakerOf<zyncmd::DecomposeGeometryCommand>;

namespace zyncmd {
namespace {

// The node that the argument names; without one, the first selected, which gets an argument.
zyncoreinterface::GuiInterface* findOneNode(zynscript::CommandArguments& arguments, const ZynCmdModelAccess& access) {
  // Arguments go before the selection, and only the first of them is looked at.
  if (!arguments.empty()) return zynscriptmodel::getGuiInterface(*arguments.front(), &access);
  auto* const selected = access.getFirstSelectedGeometryNode();
  if (!selected) return nullptr;
  // From here on the command names its node, as one from a script does.
  zynscript::append<zynscript::NodeNameCommandArgument>(arguments, argumentNames::geometryName, selected);
  return selected;
}

}  // namespace

// The callers make no command from an empty list. One built with it would fall back on the
// selection, which a script did not ask for.
zynscript::CommandArguments readOneNode(const zynscript::XMLNode& element) {
  zynscript::CommandArguments arguments;
  if (const auto* const child = element.getChild(argumentNames::geometryName)) {
    zynscript::append<zynscript::NodeNameCommandArgument>(arguments, *child);
  }
  return arguments;
}

void LevelMoveCommand::initialize() { node_ = findOneNode(arguments, *modelAccess(*this)); }

CommandDoResult LevelMoveCommand::doAction() {
  // Clears the pointer, so a second run without initialize() fails instead of using a node that
  // may be gone.
  auto* const node = std::exchange(node_, nullptr);
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  return node && (manager.*level_.move)(*node, moved) ? CommandDoResult::done : CommandDoResult::failed;
}

DecomposeGeometryCommand::DecomposeGeometryCommand(zynscript::CommandArguments arguments)
    : Command(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> DecomposeGeometryCommand::make(const zynscript::XMLNode& element) {
  zynscript::CommandArguments node = readOneNode(element);
  return node.empty() ? nullptr : std::make_unique<DecomposeGeometryCommand>(std::move(node));
}

void DecomposeGeometryCommand::initialize() { node_ = findOneNode(arguments, *modelAccess(*this)); }

CommandDoResult DecomposeGeometryCommand::doAction() {
  auto* const node = std::exchange(node_, nullptr);
  if (!node) return CommandDoResult::failed;
  // Read before the node is decomposed, as it may not outlast that.
  const zynguinodes::GuiNodeId id = node->getId();
  zynguinodes::GuiNodeId result;
  zyncoreinterface::DataSets removed;
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  // The attributes go directly into their group, while the part and the geometry are recorded only
  // after success.
  if (!manager.decomposeNode(*node, removed, result, attributes_.attributes)) return CommandDoResult::failed;
  part_ = MadeNodes({id}, std::move(removed));
  geometry_.nodes = {result};
  return CommandDoResult::done;
}

bool DecomposeGeometryCommand::undoAction() {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  // The geometry leaves first, then the part returns, and the attributes go last, when the part
  // stands again. Beside each further step, doWhole() gets the one that reverses what was done
  // before it.
  const auto bringPartBack = [&] {
    return part_.bringBack(access) &&
           doWhole([&] { return attributes_.takeOut(access); }, [&] { part_.takeOut(access); });
  };
  return geometry_.takeOut(access) && doWhole(bringPartBack, [&] { geometry_.bringBack(access); });
}

bool DecomposeGeometryCommand::redoAction() {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  // Mirrors undoAction(): the attributes come first, while the part still stands, then the part
  // gives way to the geometry.
  const auto takePartOut = [&] {
    return part_.takeOut(access) &&
           doWhole([&] { return geometry_.bringBack(access); }, [&] { part_.bringBack(access); });
  };
  return attributes_.bringBack(access) && doWhole(takePartOut, [&] { attributes_.takeOut(access); });
}

}  // namespace zyncmd
