// A command that takes its time, as an export in another process does: what comes meanwhile waits.
#pragma once

#include <memory>

#include "zynscript/CommandManagerBase.h"

class LongCommand final : public zynscript::Command {
 public:
  static void begin(zynscript::CommandManagerBase& manager) {
    manager.registerCommand(std::make_unique<LongCommand>());
  }
  static void end(zynscript::CommandManagerBase& manager) {
    manager.pendingCommandFinished(zynscript::CommandDoResult::done);
  }

  LongCommand() : Command("long", {}, {.canBeUndone = false, .shouldBeLogged = false, .isForProject = false}) {}
  zynscript::CommandDoResult doAction() override {
    flagAsPendingCommand();
    return zynscript::CommandDoResult::done;
  }
};
