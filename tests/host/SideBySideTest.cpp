// Threads, each with applications of its own, do not notice each other.
#include <gmock/gmock.h>

#include <atomic>
#include <cstdlib>
#include <map>
#include <regex>
#include <thread>

#include "StoredProjects.h"
#include "base/TaskPool.h"
#include "grid/PRJGrid.h"
#include "host/HostSolution.h"
#include "host/print/GridText.h"
#include "host/stored/ProjectText.h"

namespace {

// Runs the same scripts in eight threads, then through inParallel, then one after another, and
// asks for the same text each time. resultOf turns a script into that text by running it, undoing
// and redoing it, storing the project and loading it into a second program. withoutChance then
// takes the random parts out, without which no two runs could be compared. The threads have to
// come first, since later runs would find ready whatever is made on first use. The other test
// works on a second program from inside an observer.
struct Script {
  std::string name, text;
  std::filesystem::path file{};
};

// Serials are random, and so is the end of a file's name in the project: each becomes a number, in their order.
std::string withoutChance(const std::string& text) {
  // Built once, under the lock that C++ puts around local statics, and only read afterwards, so
  // the threads can share it.
  static const std::regex random("[0-9a-f]{32}|csv[0-9]+");
  std::map<std::string, std::size_t> numbers;
  std::string plain;
  auto rest = text.begin();
  for (std::sregex_iterator found(text.begin(), text.end(), random), end; found != end; ++found) {
    plain.append(rest, (*found)[0].first);
    // The size is taken before the insertion, so a new match gets the next number and a known one
    // keeps its own: "csv17 csv4 csv17" becomes "#0 #1 #0". Whether two places name the same
    // serial can thus still be seen.
    plain += '#' + std::to_string(numbers.try_emplace(found->str(), numbers.size()).first->second);
    rest = (*found)[0].second;
  }
  // Without a match, rest still stands at the beginning and the whole text is returned.
  return plain.append(rest, text.end());
}

// All that can be seen of the project, and its grid.
void show(std::ostream& text, LoggedProgram& program) {
  text << program.state();
  printGrids(text, *makeAndKeepGrid(program.project()).grid, program.project());
}

// What the script makes, without it, with it again, and as the next program finds it stored.
std::string resultOf(const Script& script) {
  // Shared by the threads, so that no two runs store under the same name. The number differs
  // between the runs that are compared, so their texts agree only if the name does not show in
  // them.
  static std::atomic<int> last = 0;
  const std::string name = "project_name='Stored " + std::to_string(++last) + "'";
  std::ostringstream text;
  {
    LoggedProgram program;
    ScriptRun run(program.commands, "");
    program.commands.runScript(zynscript::readXML(script.text, true), script.file, run);
    text << script.name << ": " << run.reason << '\n';
    show(text, program);
    while (program.commands.undo()) continue;
    text << "Undone\n" << program.state() << "Redone\n";
    while (program.commands.redo()) continue;
    show(text, program);
    text << program.run("<project_save_as " + name + " project_title='All of it'/>");
  }
  // The first program is gone by now, so what this one shows can come only from what was stored.
  LoggedProgram next;
  text << "Stored\n" << next.run("<project_load " + name + "/>");
  text << writeXML(writeProject({}, next.project()));
  show(text, next);
  return withoutChance(text.str());
}

// Parts in a domain of the size, whose grid follows from that.
Script inDomainOf(int metres) {
  std::string size = std::to_string(metres), script;
  for (const char* axis : {"X", "Y", "Z"}) {
    script += std::string("<modify_geometry property_name='size") + axis + "' new_value='" + size +
              "' unit='m'><geometry_name name='System'/></modify_geometry>";
  }
  for (const char* type : {"heat_sink", "fan", "enclosure", "pcb"}) {
    script += std::string("<create_geometry geometry_type='") + type + "'/>";
  }
  return {size + " m", "<script>" + script +
                           "<create_attribute attribute_type='material' id='own'/>"
                           "<rename_attribute new_name='Steel'><attribute_name name='own'/></rename_attribute>"
                           "<modify_solver_control property_name='presetGridConstraints' new_value='fine'/>"
                           "<modify_solver_control property_name='automaticGridding' new_value='true'/></script>"};
}

}  // namespace

TEST(SideBySide, EachProjectIsAsItIsAlone) {
  const UserDirectory user;
  std::vector<Script> scripts{inDomainOf(500), inDomainOf(1), inDomainOf(5)};
  for (const auto& example :
       std::filesystem::directory_iterator(std::getenv("ZYNTESTFILES") + std::string("/../../examples"))) {
    const std::filesystem::path& file = example.path();
    const bool needsAnother = file.stem() == "device_reopened";
    if (file.extension() == ".xml" && !needsAnother) scripts.push_back({file.filename(), readTextFile(file), file});
  }

  // Has its full size before the threads start. Each of them writes to elements of its own, so no
  // lock is needed.
  std::vector<std::string> beside(scripts.size());
  std::atomic<std::size_t> next = 0;
  const auto work = [&] {
    // Taking and raising the number is one atomic step, so each script goes to one thread. A
    // thread ends when its number is past the last: with 10 scripts and 8 threads the counter ends
    // at 18.
    for (std::size_t i; (i = next++) < scripts.size();) beside[i] = resultOf(scripts[i]);
  };
  {
    std::vector<std::jthread> threads;  // the first of all, so that nothing is made before
    // A jthread joins when it is destroyed, so the end of this block waits until the results are
    // complete.
    for (int i = 0; i < 8; ++i) threads.emplace_back(work);
  }
  const auto inTasks = inParallel(scripts.size(), [&](std::size_t i) { return resultOf(scripts[i]); });
  for (std::size_t i = 0; i < scripts.size(); ++i) {
    const std::string alone = resultOf(scripts[i]);
    EXPECT_EQ(beside[i], alone);
    EXPECT_EQ(inTasks[i], alone);
  }
}

TEST(SideBySide, AnObserverCanWorkOnAnotherProject) {
  struct Busy : zynscript::CommandObserver {
    void commandStarts(const zynscript::XMLNode*) override { work(); }
    void commandEnded(const zynscript::XMLNode* element, zynscript::Outcome outcome,
                      const std::vector<std::string>& notes) override {
      EXPECT_EQ(outcome, zynscript::Outcome::done) << element->getName() << testing::PrintToString(notes);
      work();
    }
    // Makes and drops a whole program while a command of the outer one is starting or has just
    // ended.
    static void work() {
      Program other;
      EXPECT_EQ(other.run("<create_attribute attribute_type='material' id='net'/>"), "");
    }
  } busy;
  const std::filesystem::path example = std::getenv("ZYNTESTFILES") + std::string("/../../examples/net.xml");
  Program program;
  program.commands.runScript(zynscript::readXML(readTextFile(example), true), example, busy);
}
