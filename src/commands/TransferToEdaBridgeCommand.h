// "transfer_to_eda_bridge": sends one board of the geometry tree to the board-design bridge. Where that has to be
// started first, the command waits for it.
#pragma once

#include "commands/PendingCommand.h"

namespace zyncmd {

class TransferToEdaBridgeCommand final : public PendingCommand<> {
 public:
  static constexpr std::string_view description_ = "transfer_to_eda_bridge";

  TransferToEdaBridgeCommand();  // of what is selected
  explicit TransferToEdaBridgeCommand(zynscript::CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;

  void processRunning(AppType) override { end(sendTheBoard()); }
  void processFailedToStart(AppType) override { end(CommandDoResult::failed); }

 private:
  CommandDoResult sendTheBoard();

  zyncoreinterface::Ids nodes_;  // which may be deleted while the bridge starts
};

}  // namespace zyncmd
