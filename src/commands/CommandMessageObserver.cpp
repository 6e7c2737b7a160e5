#include "commands/CommandMessageObserver.h"

#include <memory>

#include "commands/ExternalCommand.h"
#include "zynmessenger/Messenger.h"

namespace zyncmd {
namespace {

void trace(std::string_view text) { messenger::aout().setSeverity(0).appendMsg(text).commitMessage(); }

}  // namespace

CommandMessageObserver::CommandMessageObserver(zynscript::CommandManagerBase& manager, const ZynCmdModelAccess& access,
                                               ProcessWatch& processes)
    : manager_(manager), access_(access), processes_(processes) {
  access_.getGuiCommsInterfaceManager().setZynScriptReceiverObserver(this);
}

CommandMessageObserver::~CommandMessageObserver() {
  auto& comms = access_.getGuiCommsInterfaceManager();
  if (comms.getZynScriptReceiverObserver() == this) comms.setZynScriptReceiverObserver(nullptr);
}

void CommandMessageObserver::commandFinished(bool success) {
  if (!processes_.takeReport()) return;
  if (!success) fail(5);
  // A launch or an export that is pending is ended by other notices.
  const zynscript::Command* pending = manager_.getPendingCommand();
  if (!pending || pending->getDescription() != ExternalCommand::description_) return;
  manager_.pendingCommandFinished(success ? CommandDoResult::done : CommandDoResult::failed);
}

void CommandMessageObserver::commandReceived(zynscript::AppType source, const zynscript::XMLNode& command) {
  // The log will send the command back to where it came from, so that has to be a process of ours.
  const auto* processes = access_.getActiveProcessHandler();
  if (processes && !processes->isProcessActive(source)) return trace("CommandMessageObserver: unknown sender");
  manager_.registerCommand(std::make_unique<ExternalCommand>(source, command));
}

void CommandMessageObserver::doCommand(const zynscript::XMLNode&) { trace("CommandMessageObserver::doCommand"); }

void CommandMessageObserver::changeRunningPath(const std::filesystem::path&) {
  trace("CommandMessageObserver::changeRunningPath");
}

}  // namespace zyncmd
