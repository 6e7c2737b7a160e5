/*
 * Sends a single board to the bridge, at once if that is running, else after it has started.
 * initialize must come first: it stores the ids of the nodes, taken from the arguments or the
 * selection. doAction then either sends or leaves the command pending, and processRunning or
 * processFailedToStart ends it. Ids are kept, not pointers, so that sendTheBoard looks the node up
 * anew and fails if it is gone.
 */
#include "commands/TransferToEdaBridgeCommand.h"

template class zynscript::MakerOf<zyncmd::TransferToEdaBridgeCommand>;

namespace zyncmd {
namespace {

constexpr zynscript::CommandFlags sending{.canBeUndone = false};

}  // namespace

TransferToEdaBridgeCommand::TransferToEdaBridgeCommand()
    : PendingCommand(description_, zynscript::CommandArguments(), sending) {}

TransferToEdaBridgeCommand::TransferToEdaBridgeCommand(zynscript::CommandArguments arguments)
    : PendingCommand(description_, std::move(arguments), sending) {}

std::unique_ptr<zynscript::Command> TransferToEdaBridgeCommand::make(const zynscript::XMLNode& element) {
  return makeForNodes<TransferToEdaBridgeCommand>(element);
}

void TransferToEdaBridgeCommand::initialize() {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  if (!madeFromArguments && access.countSelectedGeometryNodes() != 1) return;
  Nodes nodes;
  zynscriptmodel::initializeFindableNodeCommand(madeFromArguments, arguments, nodes, &access);
  for (const auto* node : nodes) nodes_.push_back(node->getId());
}

CommandDoResult TransferToEdaBridgeCommand::doAction() {
  // The list is also empty when initialize stopped at a selection of none or several nodes.
  // sendTheBoard relies on this test, as it takes the front element unchecked.
  if (nodes_.size() != 1) {
    zynscript::note("one board can be sent at a time");
    return CommandDoResult::failed;
  }
  if (modelAccess(*this)->getGuiCommsInterfaceManager().startEDA()) return sendTheBoard();
  if (!listenToProcesses()) {
    zynscript::note("there are no other programs here");
    return CommandDoResult::failed;
  }
  // "done" means here that the command now waits; the result of the sending itself comes later,
  // from processRunning.
  flagAsPendingCommand();
  return CommandDoResult::done;
}

CommandDoResult TransferToEdaBridgeCommand::sendTheBoard() {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  auto* const bridge = access.getGuiProjectInterfaceManager().getProjectControlMessageHandler();
  auto* const node = access.getGuiGeometryNodeInterfaceManager().getGuiNodeInterface(nodes_.front());
  auto* const board = node ? node->asGeometry() : nullptr;
  if (!bridge || !board || !board->canTransferToEdaBridge()) return CommandDoResult::failed;
  bridge->sendEDABoardToZynEDA(board->getPrjTransfObj());
  return CommandDoResult::done;
}

}  // namespace zyncmd
