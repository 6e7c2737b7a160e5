#include "commands/StartCommand.h"

#include "commands/ArgumentNames.h"
#include "commands/ZynCmdModelAccess.h"
#include "zynscript/CommandArguments.h"

namespace zyncmd {

using Comms = zyninterface::GuiCommsInterfaceManager;

namespace {

constexpr std::string_view startType = "start_type";

constexpr NamedValue<StartCommand::StartType> types[] = {
    {"exchangeFactor", StartCommand::StartType::exchangeFactor},
    {"solver", StartCommand::StartType::solver},
    {"reinitialiseSolve", StartCommand::StartType::reinitialiseSolve},
    {"revert", StartCommand::StartType::revert},
    {"sanityCheck", StartCommand::StartType::sanityCheck},
    {"interruptSaveQuit", StartCommand::StartType::interruptSaveQuit},
    {"interruptSolve", StartCommand::StartType::interruptSolve},
    {"interruptExchangeFactor", StartCommand::StartType::interruptExchangeFactor},
    {"reinitialise", StartCommand::StartType::reinitialise},
    {"abortSolve", StartCommand::StartType::abortSolve}};

bool request(Comms& comms, StartCommand::StartType type) {
  using enum StartCommand::StartType;
  switch (type) {
    case exchangeFactor:
      return comms.startExchangeFactors();
    case solver:
      return comms.startSolve();
    case reinitialiseSolve:
      return comms.startReInitialiseSolve();
    case revert:
      return comms.startRevert();
    case sanityCheck:
      return comms.startSanityCheck();
    case interruptSaveQuit:
      return comms.interruptSaveQuit(), true;
    case interruptSolve:
      return comms.stopSolve();
    case interruptExchangeFactor:
      return comms.stopExchangeFactors();
    case reinitialise:
      return comms.startReInitialise();
    case abortSolve:
      return comms.abortSolve();
  }
  return false;
}

const zynscript::MakerOf<StartCommand> maker;

}  // namespace

StartCommand::StartCommand(StartType type) : Command(description_, {}, {.canBeUndone = false}), type_(type) {
  zynscript::append<zynscript::SimpleCommandArgument>(arguments, startType, textOfValue(types, type));
}

std::unique_ptr<zynscript::Command> StartCommand::make(const zynscript::XMLNode& element) {
  std::string text;
  if (!element.getAttribute(startType, text)) return nullptr;
  const auto* type = findNamedValue(types, text);
  return type ? std::make_unique<StartCommand>(type->value) : nullptr;
}

CommandDoResult StartCommand::doAction() {
  if (!request(modelAccess(*this)->getGuiCommsInterfaceManager(), type_)) return CommandDoResult::failed;
  zynscriptmodel::SolveIdleEvent::setShouldLogNextEvent(true);
  return CommandDoResult::done;
}

}  // namespace zyncmd
