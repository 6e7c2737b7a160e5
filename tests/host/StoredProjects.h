// A user's data directory of the test's own, and programs that work in it one after the other or at the same time.
#pragma once

#include <sstream>
#include <string>

#include "commands/CommandManager.h"
#include "host/HostApplication.h"
#include "host/print/ScriptRunner.h"
#include "host/print/SettingsText.h"
#include "host/print/TreeText.h"
#include "support/EnvironmentVariable.h"
#include "support/ScriptRun.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

struct UserDirectory {
  TemporaryDirectory directory;
  EnvironmentVariable variable{"ZYNUSERDIR", directory.path.string()};
};

// What is printed below the tree of a new project.
inline const std::string newDomain = "System  1 x 1 x 1 m at (0, 0, 0), filled with Air\nTotal power  0 W\n";

struct Program {
  HostApplication host;
  zyncmd::CommandManager commands{host};
  std::string reason;  // and what else was noted, by the last script

  // "": done; else the reason.
  std::string run(std::string_view elements) {
    const ScriptRun result(commands, elements);
    reason = result.reason;
    if (result.last == zynscript::Outcome::done) return "";
    return result.reason.empty() ? "refused" : result.reason;
  }
  std::string tree() {
    std::ostringstream text, domain;
    printTree(text, host.open().project);
    printDomain(domain, host.open().project);
    if (domain.str() != newDomain) text << domain.str();
    printGroups(text, host.open().project);
    return text.str();
  }
  Project& project() { return host.open().project; }
  PRJTransfObj* find(const char* name) {
    const auto nodes = host.open().getGuiGeometryNodeInterfaceManager().findByName(name);
    return nodes.size() == 1 ? nodes.front()->asGeometry()->getPrjTransfObj() : nullptr;
  }
};

// Keeps the log, and shows all that a script can change.
struct LoggedProgram : Program {
  LoggedProgram() {
    commands.setLog([this](const zynscript::XMLNode& element) { log += zynscript::writeXML(element); });
  }
  std::string state() {
    std::ostringstream text;
    text << tree();
    printAttributes(text, project(), HeadlessHost().project);
    printSettings(text, host.open());
    return text.str();
  }

  std::string log;
};
