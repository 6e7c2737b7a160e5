// Many things come, go and return, each with what came along with it. Every step is timed by itself.
#include <chrono>
#include <stdexcept>

#include "attributes/PRJThermalP.h"
#include "commands/CommandManager.h"
#include "geometry/PRJSolidCuboid.h"
#include "host/HeadlessHost.h"
#include "support/AtTwoSizes.h"
#include "support/ScriptRun.h"

namespace {

constexpr int64_t small = 10'000, large = 100'000;

struct Session {
  // Any outcome but done ends in an exception, so no time is told for a script that stopped early.
  // The message takes at most the first 500 characters of the script, which may hold 100,000
  // elements.
  void run(const std::string& elements) {
    const ScriptRun result(commands, elements);
    if (result.last != zynscript::Outcome::done) throw std::runtime_error(elements.substr(0, 500) + result.reason);
  }

  // The commands are built on the host, so it is declared first: members are made in this order
  // and destroyed in reverse.
  HeadlessHost host;
  zyncmd::CommandManager commands{host};
};

std::string repeated(int64_t count, const std::string& element) {
  std::string script;
  for (int64_t i = 0; i < count; ++i) script += element;
  return script;
}

// What each costs for one thing, in a column of its own.
void goBackAndForth(benchmark::State& state, Session& session, const std::string& script) {
  // Runs the work once and divides its seconds by the number of things: 0.5 s for 10,000 of them
  // is told as 0.00005. Each round writes the same counters again, so the last round's values
  // stay.
  const auto time = [&](const char* what, const auto& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    state.counters[what] = taken.count() / static_cast<double>(state.range());
  };
  for (auto _ : state) {
    // Clears what earlier rounds or the preparation left to undo, outside the four columns.
    // Without it, the undo loops would also take back the boards that deletedBoards makes by
    // commands before it comes here.
    session.commands.dropCommands();
    time("do", [&] { session.run(script); });
    time("undo", [&] {
      while (session.commands.undo()) continue;
    });
    time("redo", [&] {
      while (session.commands.redo()) continue;
    });
    // Besides being timed, this puts back what the script changed, so the next round can run the
    // same script, such as deletes by name.
    time("undo again", [&] {
      while (session.commands.undo()) continue;
    });
  }
}

const AtTwoSizes attributes("companions/new attributes", small, large, [](benchmark::State& state) {
  Session session;
  goBackAndForth(state, session, repeated(state.range(), "<create_attribute attribute_type='thermal'/>"));
});

// Every second source hangs on a block.
const AtTwoSizes flushing("companions/flushed attributes", small, large, [](benchmark::State& state) {
  Session session;
  PRJAssembly& root = *session.host.project.geometricModel.getRootAssembly();
  for (int64_t i = 0; i < state.range(); ++i) {
    PRJTransfObj& block = *root.addChild(std::make_unique<PRJSolidCuboid>(ObjectRecord()));
    for (int j = 0; j < 2; ++j) {
      auto& heat = *session.host.project.attributeLibrary.add(std::make_unique<PRJThermalP>(ThermalAttributeRecord()));
      // For 10,000 this makes 10,000 blocks and 20,000 sources, of which 10,000 stay loose; the
      // times are divided by 10,000 too.
      if (j == 0) block.attachAttribute(heat);
    }
  }
  goBackAndForth(state, session, "<flush_attribute/>");
});

const AtTwoSizes boards("companions/new boards", small, large, [](benchmark::State& state) {
  Session session;
  goBackAndForth(state, session, repeated(state.range(), "<create_geometry geometry_type='pcb'/>"));
});

// One after another, from the front.
const AtTwoSizes deletedAttributes("companions/deleted attributes", small, large, [](benchmark::State& state) {
  Session session;
  std::string script;
  for (int64_t i = 0; i < state.range(); ++i) {
    const std::string name = 'T' + std::to_string(i);
    // Goes into the library directly and not by a command, so no undo takes it out.
    auto& heat = *session.host.project.attributeLibrary.add(std::make_unique<PRJThermalP>(ThermalAttributeRecord()));
    heat.setName(name.c_str());
    script += "<delete_attribute><attribute_name name='" + name + "'/></delete_attribute>";
  }
  goBackAndForth(state, session, script);
});

const AtTwoSizes deletedBoards("companions/deleted boards", small, large, [](benchmark::State& state) {
  Session session;
  session.run(repeated(state.range(), "<create_geometry geometry_type='pcb'/>"));
  std::string script;
  PRJAssembly& root = *session.host.project.geometricModel.getRootAssembly();
  for (const auto& child : root.userChildren()) {
    script += "<delete_geometry><geometry_name name='" + std::string(child->getName()) + "'/></delete_geometry>";
  }
  goBackAndForth(state, session, script);
});

}  // namespace
