#include "commands/StartCommand.h"

#include <string>
#include <type_traits>

#include "commands/ArgumentNames.h"
#include "commands/ZynCmdModelAccess.h"
#include "zynscript/CommandArguments.h"

template class zynscript::MakerOf<zyncmd::StartCommand>;

namespace zyncmd {

using Comms = zyninterface::GuiCommsInterfaceManager;

namespace {

constexpr std::string_view startType = "start_type";

template <auto request>
bool ask(Comms& comms) {
  if constexpr (std::is_void_v<decltype((comms.*request)())>)
    return (comms.*request)(), true;
  else
    return (comms.*request)();
}

using enum StartCommand::StartType;
constexpr struct {
  std::string_view text;
  StartCommand::StartType value;
  bool (*request)(Comms&);
} startTypes[] = {{"exchangeFactor", exchangeFactor, ask<&Comms::startExchangeFactors>},
                  {"solver", solver, ask<&Comms::startSolve>},
                  {"reinitialiseSolve", reinitialiseSolve, ask<&Comms::startReInitialiseSolve>},
                  {"revert", revert, ask<&Comms::startRevert>},
                  {"sanityCheck", sanityCheck, ask<&Comms::startSanityCheck>},
                  {"interruptSaveQuit", interruptSaveQuit, ask<&Comms::interruptSaveQuit>},
                  {"interruptSolve", interruptSolve, ask<&Comms::stopSolve>},
                  {"interruptExchangeFactor", interruptExchangeFactor, ask<&Comms::stopExchangeFactors>},
                  {"reinitialise", reinitialise, ask<&Comms::startReInitialise>},
                  {"abortSolve", abortSolve, ask<&Comms::abortSolve>}};

}  // namespace

StartCommand::StartCommand(StartType type) : Command(description_, {}, {.canBeUndone = false}), type_(type) {
  const auto* known = findByValue(startTypes, type);
  zynscript::append<zynscript::SimpleCommandArgument>(arguments, startType, known ? known->text : "");
}

std::unique_ptr<zynscript::Command> StartCommand::make(const zynscript::XMLNode& element) {
  std::string text;
  element.expectOneOf(startType, zynscript::textsOf(startTypes));
  if (!element.getAttribute(startType, text)) return nullptr;
  const auto* type = findByText(startTypes, text);
  return type ? std::make_unique<StartCommand>(type->value) : nullptr;
}

CommandDoResult StartCommand::doAction() {
  const auto* known = findByValue(startTypes, type_);
  if (!known || !known->request(modelAccess(*this)->getGuiCommsInterfaceManager())) return CommandDoResult::failed;
  zynscriptmodel::SolveIdleEvent::setShouldLogNextEvent(true);
  return CommandDoResult::done;
}

}  // namespace zyncmd
