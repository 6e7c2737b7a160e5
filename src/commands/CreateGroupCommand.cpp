/*
 * Makes a group of a given type and name through the group manager. Both values are settled in the
 * constructors, so there is no initialize: one constructor writes them into the arguments, the
 * other reads them from there. An unknown type leaves type_ at noInterfaceType, and doAction then
 * fails without calling the manager.
 */
#include "commands/CreateGroupCommand.h"

#include "commands/ArgumentNames.h"

template class zynscript::MakerOf<zyncmd::CreateGroupCommand>;

namespace zyncmd {
namespace {

using zynscript::append;
using zynscript::SimpleCommandArgument;

constexpr std::string_view groupType = "group_type";

}  // namespace

CreateGroupCommand::CreateGroupCommand(const std::string& name, zyncoreinterface::GuiGroupInterfaceType type)
    : Command(description_, {}, {.canBeUndone = false}), type_(type), name_(name) {
  append<SimpleCommandArgument>(arguments, groupType, zyncoreinterface::getGuiGroupInterfaceTypeName(type));
  append<SimpleCommandArgument>(arguments, argumentNames::groupName, name);
}

// The parameter is not called arguments, as it would then hide the member that the body reads, and
// it has been moved from by that time.
CreateGroupCommand::CreateGroupCommand(zynscript::CommandArguments given)
    : Command(description_, std::move(given), {.canBeUndone = false}) {
  std::string type;
  readArgument(arguments, groupType, type);
  readArgument(arguments, argumentNames::groupName, name_);
  type_ = zyncoreinterface::getGuiGroupInterfaceType(type);
  if (type_ != zyncoreinterface::noInterfaceType) return;
  fail(102, type);
  zynscript::noteNoneOf(zyncoreinterface::groupInterfaceTypes, type);
}

// The result is never null: a wrong type is dealt with by the constructor and doAction.
std::unique_ptr<zynscript::Command> CreateGroupCommand::make(const zynscript::XMLNode& element) {
  zynscript::CommandArguments arguments;
  appendChoice(arguments, groupType, element, zyncoreinterface::groupInterfaceTypes);
  append<SimpleCommandArgument>(arguments, argumentNames::groupName, element);
  return std::make_unique<CreateGroupCommand>(std::move(arguments));
}

CommandDoResult CreateGroupCommand::doAction() {
  if (type_ == zyncoreinterface::noInterfaceType) return CommandDoResult::failed;
  auto& manager = modelAccess(*this)->getGuiInterfaceManager().getGuiGroupInterfaceManager();
  return manager.createGuiGroupInterface(type_, name_) ? CommandDoResult::done : CommandDoResult::failed;
}

}  // namespace zyncmd
