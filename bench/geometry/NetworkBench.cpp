// The network of a whole module has a hundred and more nodes, most of them joined to each other. Loading, undo and the
// sheet go through all their resistances.
#include <malloc.h>

#include <iostream>
#include <memory>

#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkNode.h"
#include "support/AtTwoSizes.h"
#include "support/ObjectEdits.h"

namespace {

// Finds the smallest number of nodes with enough pairs between them. For 1,000 pairs that is 46,
// since 45 nodes make just 990 and 46 make 1,035.
std::unique_ptr<PRJNetworkAssembly> makeNodes(int64_t pairs) {
  auto network = std::make_unique<PRJNetworkAssembly>();
  int64_t nodes = 2;
  while (nodes * (nodes - 1) / 2 < pairs) ++nodes;
  for (int64_t i = 0; i < nodes; ++i) network->addChild(std::make_unique<PRJNetworkNode>());
  return network;
}

void joinAll(PRJNetworkAssembly& network, int64_t pairs) {
  const auto& nodes = network.userChildren();
  for (std::size_t i = 0; i < nodes.size(); ++i) {
    // Taking j below i meets each pair once and never joins a node to itself. The count stops it
    // at the exact number: with 46 nodes and 1,000 pairs, the last node gets only 10 links.
    for (std::size_t j = 0; j < i && pairs > 0; ++j, --pairs) network.setNodePair(nodes[i].get(), nodes[j].get(), 1);
  }
}

void set(benchmark::State& state) {
  const auto network = makeNodes(state.range());
  for (auto _ : state) {
    // Clearing first makes every pass set the pairs anew; its time is included.
    network->clearNodePairs();
    joinAll(*network, state.range());
  }
}

void copy(benchmark::State& state) {
  const auto network = makeNodes(state.range());
  joinAll(*network, state.range());
  // A failed stream drops what is written to it, so printing stays out of the timing. The state
  // must be cleared after the loop, or later output to std::cout would be lost too.
  std::cout.setstate(std::ios::failbit);  // each copy says how many it has
  for (auto _ : state) benchmark::DoNotOptimize(PRJNetworkAssembly(*network));
  std::cout.clear();
}

void fill(benchmark::State& state) {
  const auto network = makeNodes(state.range());
  joinAll(*network, state.range());
  zyndata::NetworkAssemblyDataSet sheet(nullptr);
  for (auto _ : state) network->fillDataSet(sheet);
}

// One row of the sheet, with what undo keeps of it.
void change(benchmark::State& state) {
  const auto network = makeNodes(state.range());
  joinAll(*network, state.range());
  const auto used = [] { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd); };
  double bytes = 0;
  for (auto _ : state) {
    const double before = used();
    const auto undo =
        edit<zyndata::NetworkAssemblyDataSet>(*network, [](auto& sheet) { sheet.resistanceTable.modifyRow(0); });
    // Read while undo is still alive, so its memory is in the difference. The counter keeps the
    // last pass.
    bytes = used() - before;
  }
  state.counters["undo bytes"] = bytes;
}

// The size counts nodes here, not pairs. Destroying the network with its nodes is timed as well.
void takeNodes(benchmark::State& state) {
  for (auto _ : state) {
    PRJNetworkAssembly network;
    for (int64_t i = 0; i < state.range(); ++i) network.addChild(std::make_unique<PRJNetworkNode>());
  }
}

constexpr int64_t small = 1'000, large = 10'000;  // pairs

const AtTwoSizes setting("networks/set", small, large, set);
const AtTwoSizes copying("networks/copy", small, large, copy);
const AtTwoSizes filling("networks/fill", small, large, fill);
const AtTwoSizes changing("networks/change a row", small, large, change);
const AtTwoSizes takingNodes("networks/take nodes", 1'000, 10'000, takeNodes);

}  // namespace
