// Scripts of imported boards have tens of thousands of commands, each naming its objects.
#include <malloc.h>

#include "commands/CommandManager.h"
#include "commands/ModifyGeometryPropertyCommand.h"
#include "datasets/LocationDataSet.h"
#include "host/HeadlessHost.h"
#include "support/AtTwoSizes.h"
#include "support/ScriptRun.h"

namespace {

constexpr int64_t small = 1'000, large = 10'000;

// A project with one assembly of blocks named B0, B1 and so on, built by a single script. The host
// is declared before the command manager, which is constructed with it and has to be destroyed
// first.
struct Board {
  explicit Board(int64_t blocks) {
    std::string script = "<create_geometry geometry_type=\"assembly\"/>";
    for (int64_t i = 0; i < blocks; ++i) {
      const std::string name = 'B' + std::to_string(i);
      // Relies on a new cuboid being called Block. Renaming it at once leaves that name to the
      // next cuboid, so the rename always finds a single object.
      script +=
          "<create_geometry geometry_type=\"cuboid\"><source_geometry name=\"Assembly\"/></create_geometry>"
          "<rename_geometry new_name=\"" +
          name + "\"><geometry_name name=\"Block\"/></rename_geometry>";
      // Collects an element for every block, so that modify can name them all in one command.
      all += "<geometry_name name=\"" + name + "\"/>";
    }
    ScriptRun(commands, script);
  }
  // Every edit has to change something, or there is less to keep for undo.
  void modify(const std::string& names) {
    // The text starts empty, so the first call sets 1.6, the next 0.8, and so on in turn.
    thickness = thickness == "1.6" ? "0.8" : "1.6";
    ScriptRun(commands, "<modify_geometry property_name=\"sizeZ\" new_value=\"" + thickness + "\" unit=\"mm\">" +
                            names + "</modify_geometry>");
  }

  HeadlessHost host;
  zyncmd::CommandManager commands{host};
  std::string all, thickness;
};

// One thing of each kind, beside many blocks. Every edit finds other values than its own.
struct Edited {
  // The script in before runs once to create the thing, and is empty where the board already has
  // it. edit returns the script for one of two values, chosen by isOther.
  const char *what, *before;
  std::string (*edit)(bool isOther);
};
std::string set(const std::string& object, const char* setting, const char* value) {
  return std::string("<modify_geometry property_name='") + setting + "' new_value='" + value +
         "'><geometry_name name='" + object + "'/></modify_geometry>";
}
const Edited editedThings[] = {
    {"block", "", [](bool isOther) { return set("B7", "sizeZ", isOther ? "2" : "1"); }},
    {"region", "<create_geometry geometry_type='region'/>",
     [](bool isOther) { return set("Region", "sizeZ", isOther ? "2" : "1"); }},
    {"enclosure", "<create_geometry geometry_type='enclosure'/>",
     [](bool isOther) { return set("Enclosure", "sizeX0", isOther ? "2" : "1"); }},
    {"board",
     "<create_geometry geometry_type='pcb'/>"
     "<create_geometry geometry_type='component'><source_geometry name='PCB'/></create_geometry>",
     [](bool isOther) { return set("PCB", "lengthX0", isOther ? "2" : "1"); }},
    {"attribute", "<create_attribute attribute_type='thermal'/>",
     [](bool isOther) {
       return std::string("<modify_attribute property_name='totalPower' new_value='") + (isOther ? '2' : '1') +
              "'><attribute_name name='Thermal'/></modify_attribute>";
     }},
    {"setting", "", [](bool isOther) {
       return std::string("<modify_model_config property_name='gravityDirection' new_value='") +
              (isOther ? "negX" : "negZ") + "'/>";
     }}};

// Each pass makes 100 edits and undoes them all, so the project is back at its start before the
// next pass. Only one half is timed: the edits, or the undos if timesUndo is set.
void modifyOne(benchmark::State& state, const Edited& edited, bool timesUndo) {
  constexpr int steps = 100;
  Board board(state.range());
  // Sets the first value before timing. The edits then begin with the other one at i = 0 and
  // alternate, so each of them changes something.
  ScriptRun(board.commands, edited.before + edited.edit(false));
  std::string edits, undos;
  for (int i = 0; i < steps; ++i) edits += edited.edit(i % 2 == 0), undos += "<undo/>";
  for (auto _ : state) {
    if (timesUndo) state.PauseTiming();
    ScriptRun(board.commands, edits);
    // When undos are timed, the clock stood still during the edits and starts here; otherwise it
    // stops here. In both cases it runs again at the end of the pass, as the next PauseTiming
    // needs a running clock.
    timesUndo ? state.ResumeTiming() : state.PauseTiming();
    ScriptRun(board.commands, undos);
    if (!timesUndo) state.ResumeTiming();
  }
  using benchmark::Counter;
  // A pass holds 100 steps, so the inverted rate gives the time of a single edit or undo.
  state.counters["each"] = Counter(steps, Counter::kIsIterationInvariantRate | Counter::kInvert);
}
// Runs while the file's variables are initialised, so the benchmarks are registered before main
// starts. It has to stand below editedThings, which it reads. Six things, each with edits and
// undos, give twelve names at two sizes.
const bool areEditsKnown = [] {
  for (const Edited& edited : editedThings) {
    for (const bool timesUndo : {false, true}) {
      const std::string name = std::string("commands/modify one ") + edited.what + " among many blocks";
      benchmark::RegisterBenchmark((name + (timesUndo ? ", undo" : "")).c_str(), modifyOne, edited, timesUndo)
          ->Arg(small)
          ->Arg(large);
    }
  }
  return true;
}();

void moveOne(benchmark::State& state) {
  Board board(state.range());
  for (auto _ : state) {
    // The new parent is the assembly that B7 is already in, so the command asks only for another
    // row.
    ScriptRun(board.commands,
              "<move_geometry_node row=\"0\"><geometry_name name=\"B7\"/><new_parent name=\"Assembly\"/>"
              "</move_geometry_node>");
  }
}
BENCHMARK(moveOne)->Name("commands/move one block among many")->Arg(small)->Arg(large);

// Each component has a part of the same name.
void modifyPart(benchmark::State& state) {
  HeadlessHost host;
  zyncmd::CommandManager commands(host);
  for (int64_t i = 0; i < state.range(); ++i) {
    const std::string name = "C" + std::to_string(i);
    // The assembly gives up its default name at once, so that the next round finds just one object
    // called Assembly. The cuboid keeps the name Block in every component.
    ScriptRun(commands, "<create_geometry geometry_type=\"assembly\"/><rename_geometry new_name=\"" + name +
                            "\"><geometry_name name=\"Assembly\"/></rename_geometry>"
                            "<create_geometry geometry_type=\"cuboid\"><source_geometry name=\"" +
                            name + "\"/></create_geometry>");
  }
  for (auto _ : state) {
    // The name Block alone would fit every component, so the path from the root over C7 is what
    // picks out one part.
    ScriptRun(commands,
              "<hide_geometry><geometry_name><node name=\"Root Assembly\"><node name=\"C7\"><node name=\"Block\"/>"
              "</node></node></geometry_name></hide_geometry>");
  }
}
BENCHMARK(modifyPart)->Name("commands/modify one part among many of its name")->Arg(small)->Arg(large);

const AtTwoSizes modifyingAll("commands/modify all blocks", small, large, [](benchmark::State& state) {
  Board board(state.range());
  const auto used = [] { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd); };
  double bytes = 0;
  for (auto _ : state) {
    const double before = used();
    board.modify(board.all);
    // Growth of the heap over one pass, mapped blocks included. Each pass overwrites it, so the
    // counter shows the last one, divided by the number of blocks.
    bytes = used() - before;
  }
  state.counters["undo bytes"] = bytes / static_cast<double>(state.range());
});

// A window edits what is selected, and its sheet then shows the project again.
const AtTwoSizes editingSelection("commands/edit all blocks in a window", small, large, [](benchmark::State& state) {
  Board board(state.range());
  auto& manager = board.host.getGuiGeometryNodeInterfaceManager();
  zyncoreinterface::Nodes blocks;
  // Takes the first match, so every name must exist; Board has created them from B0 up, once each.
  for (int64_t i = 0; i < state.range(); ++i) blocks.push_back(manager.findByName('B' + std::to_string(i)).front());
  manager.select(blocks);
  double size = 1;
  for (auto _ : state) {
    // Fetched anew in each pass, as the edit before may have changed what the selection shows. The
    // cast throws if the selection offers another kind of data set.
    auto& set = dynamic_cast<zyndata::LocationDataSet&>(*manager.getSelectionDependantStatePtr()->getDataSet());
    // Alternates between 2 and 1, so every command changes the size. The value has to be set
    // first, because the command is then built from this same property.
    set.size[2].setValue(size = 3 - size);
    board.commands.registerCommand(std::make_unique<zyncmd::ModifyGeometryPropertyCommand>(set.size[2]));
  }
});

}  // namespace
