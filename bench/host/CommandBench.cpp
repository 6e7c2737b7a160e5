// Scripts of imported boards have tens of thousands of commands, each naming its objects.
#include <malloc.h>

#include "HeadlessHost.h"
#include "commands/CommandManager.h"
#include "commands/ModifyGeometryPropertyCommand.h"
#include "datasets/LocationDataSet.h"
#include "support/AtTwoSizes.h"
#include "support/ScriptRun.h"

namespace {

constexpr int64_t small = 1'000, large = 10'000;

struct Board {
  explicit Board(int64_t blocks) {
    std::string script = "<create_geometry geometry_type=\"assembly\"/>";
    for (int64_t i = 0; i < blocks; ++i) {
      const std::string name = 'B' + std::to_string(i);
      script +=
          "<create_geometry geometry_type=\"cuboid\"><source_geometry name=\"Assembly\"/></create_geometry>"
          "<rename_geometry new_name=\"" +
          name + "\"><geometry_name name=\"Block\"/></rename_geometry>";
      all += "<geometry_name name=\"" + name + "\"/>";
    }
    ScriptRun(commands, script);
  }
  // Every edit has to change something, or there is less to keep for undo.
  void modify(const std::string& names) {
    thickness = thickness == "1.6" ? "0.8" : "1.6";
    ScriptRun(commands, "<modify_geometry property_name=\"sizeZ\" new_value=\"" + thickness + "\" unit=\"mm\">" +
                            names + "</modify_geometry>");
  }

  HeadlessHost host;
  zyncmd::CommandManager commands{host};
  std::string all, thickness;
};

void modifyOne(benchmark::State& state) {
  Board board(state.range());
  for (auto _ : state) board.modify("<geometry_name name=\"B7\"/>");
}
BENCHMARK(modifyOne)->Name("commands/modify one block among many")->Arg(small)->Arg(large);

void moveOne(benchmark::State& state) {
  Board board(state.range());
  for (auto _ : state) {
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
    ScriptRun(commands, "<create_geometry geometry_type=\"assembly\"/><rename_geometry new_name=\"" + name +
                            "\"><geometry_name name=\"Assembly\"/></rename_geometry>"
                            "<create_geometry geometry_type=\"cuboid\"><source_geometry name=\"" +
                            name + "\"/></create_geometry>");
  }
  for (auto _ : state) {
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
    bytes = used() - before;
  }
  state.counters["undo bytes"] = bytes / static_cast<double>(state.range());
});

// A window edits what is selected, and its sheet then shows the project again.
const AtTwoSizes editingSelection("commands/edit all blocks in a window", small, large, [](benchmark::State& state) {
  Board board(state.range());
  auto& manager = board.host.getGuiGeometryNodeInterfaceManager();
  zyncoreinterface::Nodes blocks;
  for (int64_t i = 0; i < state.range(); ++i) blocks.push_back(manager.findByName('B' + std::to_string(i)).front());
  manager.select(blocks);
  double size = 1;
  for (auto _ : state) {
    auto& set = dynamic_cast<zyndata::LocationDataSet&>(*manager.getSelectionDependantStatePtr()->getDataSet());
    set.size[2].setValue(size = 3 - size);
    board.commands.registerCommand(std::make_unique<zyncmd::ModifyGeometryPropertyCommand>(set.size[2]));
  }
});

}  // namespace
