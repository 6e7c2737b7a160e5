// What users and scripts do with each object of a model, one command an object, and what undo and redo of it cost.
#include <malloc.h>

#include <cstdlib>
#include <functional>
#include <sstream>
#include <string>

#include "commands/CommandManager.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkNode.h"
#include "host/HeadlessHost.h"
#include "host/print/TreeText.h"
#include "support/AtTwoSizes.h"
#include "support/ScriptRun.h"

namespace {

constexpr int64_t small = 1'000, large = 100'000;

// Follows the names that a pattern gives its copies: 0 is "Block", 3 is "Block:3".
std::string nameOf(int64_t i) { return i == 0 ? "Block" : "Block:" + std::to_string(i); }
std::string object(int64_t i) { return "<geometry_name name='" + nameOf(i) + "'/>"; }
std::string repeated(int64_t count, const std::function<std::string(int64_t)>& elementOf) {
  std::string script;
  for (int64_t i = 0; i < count; ++i) script += elementOf(i);
  return script;
}

struct Kind {
  std::string type = "cuboid", name = "Block";  // a new one has that name
};

// A project with its user.
struct Model {
  void run(const std::string& elements) {
    const ScriptRun done(commands, elements);
    if (done.last == zynscript::Outcome::done) return;
    std::fputs((done.reason + '\n').c_str(), stderr);
    std::abort();
  }

  HeadlessHost host;
  zyncmd::CommandManager commands{host};
};

// Objects of one kind, all called "Block".
struct Blocks : Model {
  explicit Blocks(int64_t count, const Kind& kind = {}) {
    // The objects go into an assembly, so promote has a level to lift them from, and an assembly
    // made later is called "Assembly:1", the target of move.
    run("<create_geometry geometry_type='assembly'/><create_geometry geometry_type='" + kind.type +
        "'><source_geometry name='Assembly'/></create_geometry>");
    // Scripts find their objects by nameOf, so another kind is renamed before the pattern copies
    // it: a "Rack" becomes "Block", and its copies "Block:1" and so on.
    if (kind.name != "Block") {
      run("<rename_geometry new_name='Block'><geometry_name name='" + kind.name + "'/></rename_geometry>");
    }
    run("<pattern_create_geometry><geometry_name name='Block'/>"
        "<new_value property_name='pitch' group_name='first' new_value='1' unit='mm'/>"
        "<new_value property_name='copies' group_name='first' new_value='" +
        std::to_string(count) + "'/></pattern_create_geometry>");
  }
};

// A thermal network whose nodes "N0", "N1" and so on are joined in a ring.
struct Ring : Model {
  explicit Ring(int64_t count) {
    run("<create_geometry geometry_type='network_assembly'/>");
    auto& network =
        dynamic_cast<PRJNetworkAssembly&>(*host.project.geometricModel.getRootAssembly()->findChildByPosition(1));
    // Nodes are added to the model directly and not by commands, so undo cannot take them away.
    for (int64_t i = 0; i < count; ++i) {
      network.addChild(std::make_unique<PRJNetworkNode>())->setName(("N" + std::to_string(i)).c_str());
    }
    const auto& nodes = network.userChildren();
    // Each node is joined to the one before it and the first to the last: four nodes give 0-3,
    // 1-0, 2-1 and 3-2, which is one pair a node.
    for (std::size_t i = 0; i < nodes.size(); ++i)
      network.setNodePair(nodes[i].get(), nodes[i > 0 ? i - 1 : nodes.size() - 1].get(), 1);
  }
};

enum class Way { forward, undo, redo };

// Times one of the ways; the others run untimed, so that each round finds the same model.
void runEach(benchmark::State& state, Model& model, const std::string& script, int64_t steps, Way timed) {
  // The steps are the single commands in the script, and one undo is written for each; too few
  // would leave changes behind for the next round.
  const std::string back = repeated(steps, [](int64_t) { return "<undo/>"; });
  const std::string again = repeated(steps, [](int64_t) { return "<redo/>"; });
  const auto run = [&](Way way, const std::string& elements) {
    if (way != timed) state.PauseTiming();
    model.run(elements);
    if (way != timed) state.ResumeTiming();
  };
  for (auto _ : state) {
    run(Way::forward, script);
    run(Way::undo, back);
    // A redo needs something undone first, so that round is forward, undo, redo, undo, with only
    // the third timed. The other two ways end with the model back already.
    if (timed != Way::redo) continue;
    run(Way::redo, again);
    run(Way::undo, back);
  }
}

// The element writes the command for object i; being a plain function pointer, it can capture
// nothing. What stands in before is run as often as times says, ahead of all rounds.
struct Workflow {
  const char* name;
  std::string (*element)(int64_t i);
  const char* before = "";  // commands, so many times
  int64_t times = 1;
  Kind kind = {};
};

const Workflow workflows[] = {
    {"create", [](int64_t) { return std::string("<create_geometry geometry_type='cuboid'/>"); }},
    {"edit",
     [](int64_t i) {
       return "<modify_geometry property_name='sizeZ' new_value='1.6' unit='mm'>" + object(i) + "</modify_geometry>";
     }},
    {"attach",
     [](int64_t i) {
       return "<modify_geometry_attachment>" + object(i) +
              "<attribute_name type='thermal' name='Thermal'/></modify_geometry_attachment>";
     },
     "<create_attribute attribute_type='thermal'/>"},
    {"attach by a setting",
     [](int64_t i) {
       return "<modify_geometry property_name='thermalAttachment' new_value='Thermal'>" + object(i) +
              "</modify_geometry>";
     },
     "<create_attribute attribute_type='thermal'/>"},
    {"attach one of 10,000 by a setting",
     [](int64_t i) {
       // The names run from "Thermal" and "Thermal:1" on, so "Thermal:9999" is the last of the
       // 10,000.
       return "<modify_geometry property_name='thermalAttachment' new_value='Thermal:9999'>" + object(i) +
              "</modify_geometry>";
     },
     "<create_attribute attribute_type='thermal'/>", 10'000},
    {"join a group",
     [](int64_t i) {
       return "<modify_geometry property_name='hotAisleGroup' new_value='Row'>" + object(i) + "</modify_geometry>";
     },
     "<create_group group_type='hot_aisle' group_name='Row'/>",
     1,
     {"rack", "Rack"}},
    {"move",
     [](int64_t i) {
       return "<move_geometry_node row='0'>" + object(i) + "<new_parent name='Assembly:1'/></move_geometry_node>";
     },
     "<create_geometry geometry_type='assembly'/>"},
    {"promote", [](int64_t i) { return "<promote_geometry>" + object(i) + "</promote_geometry>"; }},
    {"delete", [](int64_t i) { return "<delete_geometry>" + object(i) + "</delete_geometry>"; }},
};

void tellEach(benchmark::State& state, int64_t count) {
  using benchmark::Counter;
  // Tells the time for one object: rounds times count over the time would be a rate, and kInvert
  // turns it round. With 1,000 objects and 2 ms a round that is 2 microseconds.
  state.counters["each"] = Counter(static_cast<double>(count), Counter::kIsIterationInvariantRate | Counter::kInvert);
}

std::string setCell(int64_t row, int column, const std::string& value) {
  return "<table_modify_row_geometry property_name='resistanceTable' row='" + std::to_string(row) + "' column='" +
         std::to_string(column) + "' new_value='" + value +
         "'><geometry_name name='Network Assembly'/></table_modify_row_geometry>";
}

// A new row of the network's sheet, filled cell by cell.
std::string join(int64_t from, int64_t to, int64_t row) {
  // Four commands, one for the row and three for its cells, which is the number of steps that the
  // caller counts for undo. The row number has to be that of the row just made.
  return "<table_create_row_geometry property_name='resistanceTable'><geometry_name name='Network Assembly'/>"
         "</table_create_row_geometry>" +
         setCell(row, 0, 'N' + std::to_string(from)) + setCell(row, 1, 'N' + std::to_string(to)) + setCell(row, 2, "5");
}

// Setting this constant runs the lambda, which registers the benchmarks before main asks for them.
// It has to stand below workflows, as the variables of one file are set in order.
const bool workflowsAreKnown = [] {
  static constexpr std::pair<Way, const char*> ways[] = {
      {Way::forward, ""}, {Way::undo, ", undo"}, {Way::redo, ", redo"}};
  const auto know = [](const std::string& name, int64_t most, const std::function<void(benchmark::State&, Way)>& run) {
    for (const auto& [way, ending] : ways) {
      // The function is captured by value, as it runs long after know() has returned, whereas the
      // workflows captured by reference below live as long as the program.
      benchmark::RegisterBenchmark(("workflows/" + name + ending).c_str(),
                                   [run, way](benchmark::State& state) { run(state, way); })
          ->Arg(small)
          ->Arg(most)
          ->Unit(benchmark::kMillisecond);
    }
  };
  for (const Workflow& workflow : workflows) {
    know(workflow.name, large, [&workflow](benchmark::State& state, Way way) {
      Blocks blocks(state.range(), workflow.kind);
      // Run ahead of runEach, which undoes only as many commands as its script has, so this
      // preparation stays in place.
      if (*workflow.before) blocks.run(repeated(workflow.times, [&](int64_t) { return workflow.before; }));
      runEach(state, blocks, repeated(state.range(), workflow.element), state.range(), way);
      tellEach(state, state.range());
    });
  }
  know("link nodes of a network", 10'000, [](benchmark::State& state, Way way) {
    constexpr int64_t links = 10, steps = 4;
    Ring ring(state.range());
    // The ring fills one row a node, so with 1,000 nodes the first new row is 1000 and joins N0 to
    // N2, which are not neighbours in the ring.
    runEach(state, ring, repeated(links, [&](int64_t i) { return join(i, i + 2, state.range() + i); }), links * steps,
            way);
    tellEach(state, links);
  });
  return true;
}();

// With what undo keeps of it.
void changeResistance(benchmark::State& state) {
  Ring ring(state.range());
  const auto used = [] { return static_cast<double>(mallinfo2().uordblks); };
  double bytes = 0;
  for (bool isHigh = false; auto _ : state) {
    const double before = used();
    // The value changes between 5 and 6, so each round sets another one than the round before.
    ring.run(setCell(7, 2, (isHigh = !isHigh) ? "5" : "6"));
    bytes = used() - before;
  }
  state.counters["undo bytes"] = bytes;
}
BENCHMARK(changeResistance)->Name("workflows/change a resistance among others")->Arg(1'000)->Arg(10'000);

// What stands at the end of each run: a line a block, which names the attribute that it has of its own.
const AtTwoSizes printing("workflows/print", 1'000, 10'000, [](benchmark::State& state) {
  Blocks blocks(state.range());
  blocks.run(repeated(state.range(), [](int64_t i) {
    const std::string thermal = i == 0 ? "Thermal" : "Thermal:" + std::to_string(i);
    return "<create_attribute attribute_type='thermal'/><modify_geometry_attachment>" + object(i) +
           "<attribute_name type='thermal' name='" + thermal + "'/></modify_geometry_attachment>";
  }));
  for (auto _ : state) {
    std::ostringstream text;
    printTree(text, blocks.host.project);
    benchmark::DoNotOptimize(text.str());
  }
});

const AtTwoSizes deletingAll("workflows/delete at once and undo", small, large, [](benchmark::State& state) {
  Blocks blocks(state.range());
  // All names stand in one command, so a single undo brings them all back.
  const std::string script = "<delete_geometry>" + repeated(state.range(), object) + "</delete_geometry><undo/>";
  for (auto _ : state) blocks.run(script);
});

}  // namespace
