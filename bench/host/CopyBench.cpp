// Boards have tens of thousands of parts, many of one name, which users copy and move together.
#include <malloc.h>

#include "commands/CommandManager.h"
#include "commands/CopyPasteCommands.h"
#include "commands/CreateUniqueNamesGeometryCommand.h"
#include "commands/DeleteGeometryCommands.h"
#include "commands/MoveGeometryNodeCommand.h"
#include "datasets/LocationDataSet.h"
#include "host/HeadlessHost.h"
#include "support/AtTwoSizes.h"
#include "support/ScriptRun.h"

namespace {

constexpr int64_t small = 1'000, large = 10'000;

struct Blocks {
  // For a count of 1,000 the script makes one block in the first of two assemblies and copies it,
  // and 999 pastes into that same assembly add the rest. The second, "Assembly:1", stays empty as
  // a target for pasting and moving.
  explicit Blocks(int64_t count) {
    ScriptRun(commands,
              "<create_geometry geometry_type='assembly'/><create_geometry geometry_type='assembly'/>"
              "<create_geometry geometry_type='cuboid'><source_geometry name='Assembly'/></create_geometry>"
              "<copy_geometry><geometry_name name='Block'/></copy_geometry>");
    // One entry for each paste, all the same node, so the count has to be at least 1.
    const zyncoreinterface::Nodes targets(static_cast<std::size_t>(count - 1), node("Assembly"));
    zyncoreinterface::Ids made;
    geometry.pasteNodes(targets, made);
    blocks = {node("Block")};
    for (const auto id : made) blocks.push_back(geometry.getGuiNodeInterface(id));
    zyncoreinterface::SelectionDependantState state;
    // The settings of one block, with its name set to "Block", are given to all blocks at once, so
    // that they share one name whatever pasting called them.
    geometry.getSelectionDependantState({blocks.front()}, state);
    dynamic_cast<zyndata::LocationDataSet&>(*state.getDataSet()).name.setStoredValue("Block");
    zyncoreinterface::KeptData ignored;
    geometry.setData(blocks, *state.getDataSet(), ignored);
  }
  // Takes the first match, so the name has to exist; front() of an empty list is undefined.
  zyncoreinterface::GuiInterface* node(const char* name) { return geometry.findByName(name).front(); }

  HeadlessHost host;
  HostGeometryManager& geometry = host.getGuiGeometryNodeInterfaceManager();
  zyncmd::CommandManager commands{host};
  zyncoreinterface::Nodes blocks;
};

// Adds up what malloc handed out from its arenas and what it mapped separately for large requests,
// as either alone would miss some.
double used() { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd); }

const AtTwoSizes copying("copies/copy, paste and undo blocks", small, large, [](benchmark::State& state) {
  Blocks board(state.range());
  double bytes = 0;
  for (auto _ : state) {
    board.geometry.select(board.blocks);
    board.commands.registerCommand(std::make_unique<zyncmd::CopyGeometryCommand>());
    // The copy is made before the first reading, so what it holds is not counted; the paste and
    // its undo lie between the two readings.
    board.commands.dropCommands();
    const double before = used();
    board.geometry.select({board.node("Assembly:1")});
    board.commands.registerCommand(std::make_unique<zyncmd::PasteGeometryCommand>());
    board.commands.undo();
    bytes = used() - before;  // the copies themselves wait in there
  }
  state.counters["undo bytes"] = bytes / static_cast<double>(state.range());
});

const AtTwoSizes moving("copies/move blocks and undo", small, large, [](benchmark::State& state) {
  Blocks board(state.range());
  auto& target = *board.node("Assembly:1")->asGeometry();
  double bytes = 0;
  for (auto _ : state) {
    board.commands.dropCommands();
    const double before = used();
    board.commands.registerCommand(std::make_unique<zyncmd::MoveGeometryNodeCommand>(target, board.blocks, -1));
    // Read before the undo, while the command still keeps what it needs to take the move back.
    bytes = used() - before;
    board.commands.undo();
  }
  state.counters["undo bytes"] = bytes / static_cast<double>(state.range());
});

const AtTwoSizes deleting("copies/delete blocks and undo", small, large, [](benchmark::State& state) {
  Blocks board(state.range());
  zyncoreinterface::Ids ids;
  // Ids outlast the rounds: the nodes are looked up again by id each time, so no pointer taken
  // before a delete is used after its undo.
  for (const auto* block : board.blocks) ids.push_back(block->getId());
  double bytes = 0;
  for (auto _ : state) {
    zyncoreinterface::Nodes blocks;
    for (const auto id : ids) blocks.push_back(board.geometry.getGuiNodeInterface(id));
    board.geometry.select(blocks);
    board.commands.dropCommands();
    const double before = used();
    board.commands.registerCommand(std::make_unique<zyncmd::DeleteGeometryCommand>());
    bytes = used() - before;  // the blocks themselves wait in there
    board.commands.undo();
  }
  state.counters["undo bytes"] = bytes / static_cast<double>(state.range());
});

const AtTwoSizes naming("copies/give blocks unique names and undo", small, large, [](benchmark::State& state) {
  Blocks board(state.range());
  // The command is given no blocks, so it has to find them by this selection, which is made once,
  // ahead of the loop.
  board.geometry.select(board.blocks);
  double bytes = 0;
  for (auto _ : state) {
    board.commands.dropCommands();
    const double before = used();
    board.commands.registerCommand(std::make_unique<zyncmd::CreateUniqueNamesGeometryCommand>());
    bytes = used() - before;
    board.commands.undo();
  }
  state.counters["undo bytes"] = bytes / static_cast<double>(state.range());
});

}  // namespace
