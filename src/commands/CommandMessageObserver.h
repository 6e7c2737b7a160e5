// Receives the commands of other processes, and their word that a command sent to them has ended.
#pragma once

#include "commands/ProcessWatch.h"
#include "zynscript/CommandManagerBase.h"
#include "zynscript/ProcessMessages.h"

namespace zyncmd {

class CommandMessageObserver : public zynscript::ZynScriptReceiverObserver {
 public:
  // All outlive the observer. While it lives, it is the one receiver of the comms manager.
  CommandMessageObserver(zynscript::CommandManagerBase& manager, const ZynCmdModelAccess& access,
                         ProcessWatch& processes);
  CommandMessageObserver(const CommandMessageObserver&) = delete;
  CommandMessageObserver& operator=(const CommandMessageObserver&) = delete;
  ~CommandMessageObserver();

  void commandFinished(bool success) override;
  void commandReceived(zynscript::AppType source, const zynscript::XMLNode& command) override;
  // Not acted on.
  void doCommand(const zynscript::XMLNode& command) override;
  void changeRunningPath(const std::filesystem::path& script) override;

 private:
  zynscript::CommandManagerBase& manager_;
  const ZynCmdModelAccess& access_;
  ProcessWatch& processes_;
};

}  // namespace zyncmd
