// Runs a script in a command manager and keeps what its user would be told.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "zynscript/CommandManagerBase.h"

struct ScriptRun : zynscript::CommandObserver {
  ScriptRun(zynscript::CommandManagerBase& manager, std::string_view elements) {
    manager.runScript(zynscript::readXML("<script>" + std::string(elements) + "</script>"), {}, *this);
  }
  void commandEnded(const zynscript::XMLNode*, zynscript::Outcome outcome,
                    const std::vector<std::string>& notes) override {
    last = outcome;
    if (!notes.empty()) reason = notes.front();
  }

  zynscript::Outcome last = zynscript::Outcome::done;
  std::string reason;
};
