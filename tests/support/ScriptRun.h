// Runs a user's script in a command manager and keeps what the user would be told.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "zynscript/CommandManagerBase.h"

struct ScriptRun : zynscript::CommandObserver {
  ScriptRun(zynscript::CommandManagerBase& manager, std::string_view elements) {
    manager.runScript(zynscript::readXML("<script>" + std::string(elements) + "</script>"), {}, *this);
  }
  bool refusesUnknownWords() const override { return true; }
  void commandEnded(const zynscript::XMLNode*, zynscript::Outcome outcome,
                    const std::vector<std::string>& notes) override {
    last = outcome;
    if (notes.empty()) return;
    reason.clear();
    for (const std::string& note : notes) reason.append(reason.empty() ? "" : "; ").append(note);
  }

  zynscript::Outcome last = zynscript::Outcome::done;
  std::string reason;
};
