// A compact network has up to tens of thousands of links, a row each, and every cell lists the nodes that still fit.
#include <vector>

#include "data/AttributeResolver.h"
#include "data/NodeNameProperty.h"
#include "datasets/NetworkAssemblyDataSet.h"
#include "support/AtTwoSizes.h"

namespace {

using namespace zyndata;

// Linked in a ring, so that nearly all nodes still fit.
struct Ring : AttributeResolver {
  explicit Ring(std::size_t size) : links(size) {
    for (std::size_t i = 0; i < size; ++i) {
      links[i].first.serial = serial(i), links[i].second.serial = serial((i + 1) % size), links[i].value = 1;
      network.nodes.push_back({serial(i), "Node", false});
      network.links.emplace_back(serial(i), serial((i + 1) % size));
    }
  }
  static ZYNSerial serial(std::size_t i) { return ZYNSerial(0, 0, 0, static_cast<std::uint32_t>(i + 1)); }
  NetworkNodes getNetwork(const ZYNSerial&) const override { return network; }

  std::vector<NodeIdLink> links;
  NetworkNodes network;
};

const AtTwoSizes filling("network assembly/fill the links", 1'000, 10'000, [](benchmark::State& state) {
  Ring ring(state.range());
  NetworkAssemblyDataSet set(&ring);
  set.setNetwork(Ring::serial(0), ring.links.size());
  for (auto _ : state) set.resistanceTable.fill(ring.links);
});

const AtTwoSizes listing("network assembly/list what a new link may join", 1'000, 10'000, [](benchmark::State& state) {
  Ring ring(state.range());
  NetworkAssemblyDataSet set(&ring);
  set.setNetwork(Ring::serial(0), ring.links.size());
  set.resistanceTable.fill(ring.links);
  const auto& cell = dynamic_cast<const NodeNameProperty&>(*set.resistanceTable.appendRow().front());
  for (auto _ : state) cell.refreshChoices();
});

}  // namespace
