#include "commands/ModifyGeometryAttachmentCommand.h"

#include <algorithm>

#include "commands/ArgumentNames.h"

namespace zyncmd {
namespace {

using zynscript::append;
using zynscriptmodel::AttributeNameCommandArgument;

const zynscript::MakerOf<ModifyGeometryAttachmentCommand> maker;

}  // namespace

ModifyGeometryAttachmentCommand::ModifyGeometryAttachmentCommand(zyninterface::GuiGeometryNodeInterface& node,
                                                                 const Attributes& attributes)
    : NodeChangingCommand(description_, Nodes{&node}) {
  for (const auto* attribute : attributes) givenAttributes_.push_back(attribute->getId());
}

ModifyGeometryAttachmentCommand::ModifyGeometryAttachmentCommand(CommandArguments arguments)
    : NodeChangingCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> ModifyGeometryAttachmentCommand::make(const zynscript::XMLNode& element) {
  CommandArguments arguments;
  GeometryKind::readNames(element, arguments);
  const std::size_t nodes = arguments.size();
  AttributeKind::readNames(element, arguments);
  if (nodes == 0) zynscript::note("no element \"geometry_name\"");
  if (arguments.size() == nodes) zynscript::note("no element \"attribute_name\"");
  if (arguments.empty()) return nullptr;
  return std::make_unique<ModifyGeometryAttachmentCommand>(std::move(arguments));
}

void ModifyGeometryAttachmentCommand::initialize() {
  findNodes();
  auto& manager = modelAccess(*this)->getGuiAttributeInterfaceManager();
  for (const auto id : givenAttributes_) {
    auto* const attribute = dynamic_cast<zyninterface::GuiAttributeInterface*>(manager.getGuiNodeInterface(id));
    attributes_.push_back(attribute);
    if (attribute) append<AttributeNameCommandArgument>(arguments, *attribute, manager);
  }
  if (!madeFromArguments) return;
  for (const auto& argument : arguments) {
    const auto* const named = dynamic_cast<const AttributeNameCommandArgument*>(argument.get());
    if (named) attributes_.push_back(named->getGuiAttributeInterface(manager));
  }
}

CommandDoResult ModifyGeometryAttachmentCommand::doAction() {
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  const bool done = !attributes_.empty() && !editedNodes.empty() &&
                    std::ranges::all_of(attributes_, [&](zyninterface::GuiAttributeInterface* attribute) {
                      return manager.attachAttribute(*editedNodes.front(), attribute, previousData);
                    });
  editedNodes.clear();
  attributes_.clear();
  return done ? CommandDoResult::done : CommandDoResult::failed;
}

}  // namespace zyncmd
