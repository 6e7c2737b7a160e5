#include "commands/ExternalCommand.h"

#include "commands/ProcessWatch.h"

template class zynscript::MakerOf<zyncmd::ExternalCommand>;

namespace zyncmd {

using zynscript::AppType;
using zynscript::CommandDoResult;
using zynscript::XMLNode;

namespace {

constexpr std::string_view processName = "process";
constexpr unsigned commandMessages = 1000, commandMessage = 1001;

constexpr zynscript::CommandFlags exchanging{.canBeUndone = false, .isForProject = false};

}  // namespace

ExternalCommand::ExternalCommand(AppType source, const XMLNode& received)
    : PendingCommand(description_, zynscript::CommandArguments(), exchanging),
      isToSend_(false),
      process_(source),
      element_(description_) {
  std::string name;
  zynscript::stringFromAppType(source, name);
  element_.addAttribute(processName, name);
  element_.addChild(received);
}

ExternalCommand::ExternalCommand(const XMLNode& element, AppType receiver)
    : PendingCommand(description_, zynscript::CommandArguments(), exchanging),
      isToSend_(true),
      process_(receiver),
      element_(element) {
  flags.shouldBeLogged = false;
}

std::unique_ptr<zynscript::Command> ExternalCommand::make(const XMLNode& element) {
  for (const XMLNode& command : element.getChildren()) command.takeWhole();
  std::string name;
  AppType process;
  element.expectOneOf(processName, zynscript::getAppTypeNames());
  const bool isKnown = element.getAttribute(processName, name) && zynscript::appTypeFromString(name, process);
  return isKnown ? std::make_unique<ExternalCommand>(element, process) : nullptr;
}

CommandDoResult ExternalCommand::doAction() {
  if (!isToSend_) return CommandDoResult::done;
  const auto* processes = modelAccess(*this)->getActiveProcessHandler();
  if (!processes || !processes->isProcessActive(process_)) return fail(103);
  if (element_.getChildren().size() != 1) return CommandDoResult::failed;
  flagAsPendingCommand();
  if (ProcessWatch* const watch = processWatch(*this)) watch->expectReport(process_);
  listenToProcesses();
  zynscript::XMLMessageTransmitter(AppType::gui, process_, commandMessages, commandMessage)
      .transmitNode(element_.getChildren().front());
  return CommandDoResult::done;
}

void ExternalCommand::processDeactive(AppType process) {
  if (process != process_) return;
  zynscript::note("the other process has stopped");
  end(CommandDoResult::failed);
}

}  // namespace zyncmd
