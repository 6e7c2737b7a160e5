// A thermal resistance between two nodes of a network assembly. The assembly keeps its links as these, and its data set
// is filled from them. A node is known by its serial; its name goes along for whoever reads the link alone.
#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <utility>

#include "base/EntityRecord.h"

struct NodeIdLink {
  EntityRecord first, second;  // a null serial: no node yet
  double value = 0;            // K/W
  // Where the two nodes stood among the assembly's children, for links that are bound anew.
  std::optional<std::pair<uint32_t, uint32_t>> positions;

  // No link joins a node to itself. Refused: false, and nothing changes.
  bool setFirstNode(const EntityRecord& node) { return setNode(first, second, node); }
  bool setSecondNode(const EntityRecord& node) { return setNode(second, first, node); }

  bool connects(const ZYNSerial& a, const ZYNSerial& b) const {  // whichever way round
    const ZYNSerial from(first.serial), to(second.serial);
    return (from == a && to == b) || (from == b && to == a);
  }
  friend bool operator==(const NodeIdLink&, const NodeIdLink&) = default;
  void updateNodeName(const EntityRecord& node) {  // as it is now
    for (EntityRecord* const end : {&first, &second}) {
      if (end->serial == node.serial) *end = node;
    }
  }

 private:
  static bool setNode(EntityRecord& end, const EntityRecord& other, const EntityRecord& node) {
    if (node.serial != zynserial{} && node.serial == other.serial) return false;
    end = node;
    return true;
  }
};

// The two nodes, whichever way round. A link that lacks one has no key.
inline std::pair<ZYNSerial, ZYNSerial> keyOf(const NodeIdLink& link) {
  const std::pair<ZYNSerial, ZYNSerial> nodes =
      std::minmax(ZYNSerial(link.first.serial), ZYNSerial(link.second.serial));
  return nodes.first.isInvalid() ? std::pair<ZYNSerial, ZYNSerial>() : nodes;
}
