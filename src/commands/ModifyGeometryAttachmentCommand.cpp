/*
 * Attaches a list of attributes to a single geometry node, one after the other. initialize() finds
 * the node and gathers the attributes, from the constructor's choice or from the name arguments.
 * doAction() empties both lists, attaches until one is refused, and then drops the names that were
 * not attached from the arguments.
 */
#include "commands/ModifyGeometryAttachmentCommand.h"

#include <algorithm>

#include "commands/ArgumentNames.h"
#include "commands/SwapKept.h"

template class zynscript::MakerOf<zyncmd::ModifyGeometryAttachmentCommand>;

namespace zyncmd {
namespace {

using zynscript::append;
using zynscriptmodel::AttributeNameCommandArgument;

}  // namespace

ModifyGeometryAttachmentCommand::ModifyGeometryAttachmentCommand(zyninterface::GuiGeometryNodeInterface& node,
                                                                 const Attributes& attributes)
    : NodeChangingCommand(description_, Nodes{&node}), givenAttributes_(Nodes(attributes.begin(), attributes.end())) {}

ModifyGeometryAttachmentCommand::ModifyGeometryAttachmentCommand(CommandArguments arguments)
    : NodeChangingCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> ModifyGeometryAttachmentCommand::make(const zynscript::XMLNode& element) {
  CommandArguments arguments;
  const bool namesGeometry = GeometryKind::readNames(element, arguments);
  // Taken between the two reads, so it counts the geometry names alone.
  const std::size_t nodes = arguments.size();
  const bool namesAttributes = AttributeKind::readNames(element, arguments);
  if (nodes > 1) zynscript::note("attributes are attached to one geometry at a time");
  if (!namesGeometry || !namesAttributes || nodes > 1) return nullptr;
  return std::make_unique<ModifyGeometryAttachmentCommand>(std::move(arguments));
}

void ModifyGeometryAttachmentCommand::initialize() {
  findNodes();
  auto& manager = modelAccess(*this)->getGuiAttributeInterfaceManager();
  Nodes given;
  givenAttributes_.find(manager, given);
  for (auto* const node : given) {
    auto& attribute = dynamic_cast<zyninterface::GuiAttributeInterface&>(*node);
    attributes_.push_back(&attribute);
    append<AttributeNameCommandArgument>(arguments, attribute, manager);
  }
  // Otherwise the loop would read the names that were just appended, and each attribute would be
  // listed twice.
  if (!madeFromArguments) return;
  for (const auto& argument : arguments) {
    const auto* const named = dynamic_cast<const AttributeNameCommandArgument*>(argument.get());
    if (named) attributes_.push_back(named->getGuiAttributeInterface(manager));
  }
}

CommandDoResult ModifyGeometryAttachmentCommand::doAction() {
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  const Nodes nodes = std::exchange(editedNodes, {});
  const Attributes attributes = std::exchange(attributes_, {});
  if (nodes.empty() || attributes.empty()) return CommandDoResult::failed;
  // The search does the attaching and stops at the first refusal, so the attributes after it are
  // not tried.
  const auto refused = std::ranges::find_if_not(attributes, [&](zyninterface::GuiAttributeInterface* attribute) {
    return doAndList(previousData, [&] { return manager.attachAttribute(*nodes.front(), attribute, previousData); });
  });
  if (refused == attributes.end()) return endAs(CommandDoResult::done);
  // With four attributes and the third refused this starts at 2: the first two names count it down
  // to 0 and stay, the third and fourth are erased. Geometry names fail the cast and are not
  // counted.
  auto attached = refused - attributes.begin();
  std::erase_if(arguments, [&](const auto& argument) {
    return dynamic_cast<const AttributeNameCommandArgument*>(argument.get()) && attached-- <= 0;
  });
  return CommandDoResult::failed;
}

}  // namespace zyncmd
