// "process_stopped_event": a script waits here until the named process has stopped. It goes on at once when that has
// happened since the script began.
#pragma once

#include "commands/PendingCommand.h"

namespace zyncmd {

class ProcessStoppedEvent final : public PendingCommand<zynscript::Event> {
 public:
  static constexpr std::string_view description_ = "process_stopped_event", typeAttDescription_ = "process_type";

  explicit ProcessStoppedEvent(AppType process);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;

  void processDeactive(AppType process) override;

 private:
  AppType process_;
  bool isStopped_ = false, isListening_ = false;
};

}  // namespace zyncmd
