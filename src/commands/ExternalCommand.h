// A command that this process exchanges with another one:
//   <external_command process="eda"><the_command .../></external_command>
//
// A received one is only logged, for the other process has done it. Made from that element, it sends the command back
// to the same process and waits until that reports its end or stops, so a log replays across processes.
#pragma once

#include <memory>
#include <string_view>

#include "commands/PendingCommand.h"

namespace zyncmd {

class ExternalCommand final : public PendingCommand<> {
 public:
  static constexpr std::string_view description_ = "external_command";

  ExternalCommand(zynscript::AppType source, const zynscript::XMLNode& received);
  // To send: the whole element.
  ExternalCommand(const zynscript::XMLNode& element, zynscript::AppType receiver);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  zynscript::CommandDoResult doAction() override;
  zynscript::XMLNode provideNodeForLog() const override { return element_; }

  void processDeactive(AppType process) override;

 private:
  const bool isToSend_;
  const zynscript::AppType process_;  // at the other end
  zynscript::XMLNode element_;
};

}  // namespace zyncmd
