// The network of a compact component as its part hands it out and its data set shows it: the links between nodes, and
// the values that go with single ones. Nodes are known by their numbers there.
#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>

struct NetworkLink {
  static constexpr std::uint64_t noNode = ~std::uint64_t{0};

  std::uint64_t fromNode = noNode, toNode = noNode;
  double resistance = 1e10;  // K/W

  bool isComplete() const { return fromNode != noNode && toNode != noNode; }
  friend bool operator==(const NetworkLink&, const NetworkLink&) = default;
};
inline std::pair<std::uint64_t, std::uint64_t> keyOf(const NetworkLink& link) {  // the two nodes, whichever way round
  if (!link.isComplete()) return {};
  return std::minmax({link.fromNode, link.toNode});
}

struct IndexedValue {
  std::uint64_t index = NetworkLink::noNode;  // a junction
  double value = 0;                           // its power, in W

  friend bool operator==(const IndexedValue&, const IndexedValue&) = default;
};
inline std::uint64_t keyOf(const IndexedValue& value) { return value.index == NetworkLink::noNode ? 0 : value.index; }
