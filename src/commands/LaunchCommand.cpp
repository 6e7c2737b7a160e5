#include "commands/LaunchCommand.h"

#include "commands/ArgumentNames.h"

template class zynscript::MakerOf<zyncmd::LaunchCommand>;

namespace zyncmd {
namespace {

using Comms = zyninterface::GuiCommsInterfaceManager;

constexpr struct {
  std::string_view text;
  LaunchCommand::LaunchApplicationType value;
  bool (Comms::*start)();
} launchTypes[] = {{"commandCenter", LaunchCommand::commandCenter, &Comms::startCommandCenter},
                   {"eda", LaunchCommand::eda, &Comms::startEDA},
                   {"mcad", LaunchCommand::mcad, &Comms::startMCAD}};

}  // namespace

LaunchCommand::LaunchCommand(LaunchApplicationType type, bool wait)
    : PendingCommand(description_, zynscript::CommandArguments(),
                     zynscript::CommandFlags{.canBeUndone = false, .isForProject = false}),
      type_(type),
      waits_(wait) {
  const auto* const known = findByValue(launchTypes, type);
  zynscript::append<zynscript::SimpleCommandArgument>(arguments, typeAttDescription_, known ? known->text : "");
}

std::unique_ptr<zynscript::Command> LaunchCommand::make(const zynscript::XMLNode& element) {
  std::string text;
  element.expectOneOf(typeAttDescription_, zynscript::textsOf(launchTypes));
  if (!element.getAttribute(typeAttDescription_, text)) return nullptr;
  const auto* const type = findByText(launchTypes, text);
  return type ? std::make_unique<LaunchCommand>(type->value, true) : nullptr;
}

CommandDoResult LaunchCommand::doAction() {
  const auto* const known = findByValue(launchTypes, type_);
  if (!known) return CommandDoResult::failed;
  if ((modelAccess(*this)->getGuiCommsInterfaceManager().*known->start)() || !waits_) return CommandDoResult::done;
  if (!listenToProcesses() || (type_ == commandCenter && !listenToProjectControl())) {
    zynscript::note("there are no other programs here");
    return CommandDoResult::failed;
  }
  flagAsPendingCommand();
  return CommandDoResult::done;
}

void LaunchCommand::processRunning(AppType) {
  if (type_ != commandCenter) end(CommandDoResult::done);
}

void LaunchCommand::projectControlMessage(PCMessType message) {
  if (message == PCMessType::commandCenterReady) end(CommandDoResult::done);
}

}  // namespace zyncmd
