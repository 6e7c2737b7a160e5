// Runs a script in a command manager and keeps what its user would be told.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "zynscript/CommandManagerBase.h"

// Runs the whole script within the constructor, with itself as observer, so last and reason can be
// read as soon as it exists. The writer decides whether unknown words are refused.
struct ScriptRun : zynscript::CommandObserver {
  enum class Writer { user, application };

  ScriptRun(zynscript::CommandManagerBase& manager, std::string_view elements, Writer writer = Writer::user)
      : writer(writer) {
    manager.runScript(zynscript::readXML("<script>" + std::string(elements) + "</script>"), {}, *this);
  }
  bool refusesUnknownWords() const override { return writer == Writer::user; }
  void commandEnded(const zynscript::XMLNode*, zynscript::Outcome outcome,
                    const std::vector<std::string>& notes) override {
    last = outcome;
    // A command without notes updates last but keeps an earlier reason. Notes "a" and "b" give "a;
    // b".
    if (notes.empty()) return;
    reason.clear();
    for (const std::string& note : notes) reason.append(reason.empty() ? "" : "; ").append(note);
  }

  const Writer writer;
  zynscript::Outcome last = zynscript::Outcome::done;
  std::string reason;
};
