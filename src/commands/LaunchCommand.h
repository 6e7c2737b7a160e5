// "launch": starts a companion program, and waits until it can be used, or has failed to start. The command center says
// so itself; of the others it is enough that a program runs.
#pragma once

#include "commands/PendingCommand.h"

namespace zyncmd {

class LaunchCommand final : public PendingCommand<> {
 public:
  static constexpr std::string_view description_ = "launch", typeAttDescription_ = "launch_type";
  enum LaunchApplicationType { commandCenter = 1, eda, mcad };

  LaunchCommand(LaunchApplicationType type, bool wait);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);  // which waits

  CommandDoResult doAction() override;

  void processRunning(AppType) override;
  void processFailedToStart(AppType) override { end(CommandDoResult::failed); }
  void projectControlMessage(PCMessType message) override;

 private:
  LaunchApplicationType type_;
  bool waits_;
};

}  // namespace zyncmd
