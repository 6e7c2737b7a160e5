// "start": sets the solver to work, interrupts or restarts it. It is done when the request is accepted; the run goes on
// in the solver's process.
#pragma once

#include <memory>
#include <string_view>

#include "zynscript/Command.h"

namespace zyncmd {

class StartCommand : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "start";
  enum class StartType {
    exchangeFactor = 1,
    solver,
    reinitialiseSolve,
    revert,
    sanityCheck,
    interruptSaveQuit,
    interruptSolve,
    interruptExchangeFactor,
    reinitialise,
    abortSolve
  };

  explicit StartCommand(StartType type);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  zynscript::CommandDoResult doAction() override;

 private:
  StartType type_;
};

}  // namespace zyncmd
