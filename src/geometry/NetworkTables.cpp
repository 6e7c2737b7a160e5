/*
 * Holds the junction powers and link resistances of a thermal network in two vectors. Junctions
 * are placed by a binary search on their number, so nodes_ has to stay in ascending order; links
 * are matched by a key that ignores which end comes first. Adding, removing and changing a link go
 * through that key, while getLinksOfNode compares the raw numbers.
 */
#include "geometry/NetworkTables.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace {

constexpr uint32_t lastFixedNode = 16;

// Puts package nodes and junctions into one number range: node 5 stays 5, junction 3 of node 0
// becomes 19, and junctions 0 and 1 both become 17.
uint32_t effectiveNode(uint32_t node, int32_t junction) {
  return node != 0 ? node : lastFixedNode + static_cast<uint32_t>(std::max(junction, 1));
}

template <class List>
void eraseAt(List& list, std::size_t index) {
  if (index < list.size()) list.erase(std::next(list.begin(), static_cast<std::ptrdiff_t>(index)));
}

}  // namespace

std::optional<int32_t> keyOf(const NetworkJunctionSpec& junction) { return junction.junctionId; }

std::pair<uint32_t, uint32_t> keyOf(const NetworkLinkSpec& link) {
  return std::minmax({effectiveNode(link.nodeA, link.junctionA), effectiveNode(link.nodeB, link.junctionB)});
}

bool sameLinkEnds(const NetworkLinkSpec& a, const NetworkLinkSpec& b) { return keyOf(a) == keyOf(b); }

// Junctions

NetworkJunctionSpec NetworkTables::getNodeAt(std::size_t index) const {
  return index < nodes_.size() ? nodes_[index] : NetworkJunctionSpec();
}

void NetworkTables::setNode(const NetworkJunctionSpec& node) {
  // This gives either the junction itself or the place where it belongs, so inserting there keeps
  // the order that the search needs.
  const auto place = std::ranges::lower_bound(nodes_, node.junctionId, {}, &NetworkJunctionSpec::junctionId);
  if (place != nodes_.end() && place->junctionId == node.junctionId) {
    *place = node;
  } else {
    nodes_.insert(place, node);
  }
}

void NetworkTables::removeNode(const NetworkJunctionSpec& node) {
  std::erase_if(nodes_, [&](const NetworkJunctionSpec& one) { return one.junctionId == node.junctionId; });
}

void NetworkTables::removeNodeAt(std::size_t index) { eraseAt(nodes_, index); }

float NetworkTables::sumNodePowers() const {
  float sum = 0;
  for (const NetworkJunctionSpec& node : nodes_) sum += node.power;
  return sum;
}

void NetworkTables::scaleNodePowers(double factor) {
  for (NetworkJunctionSpec& node : nodes_) node.power = static_cast<float>(node.power * factor);
}

void NetworkTables::copyNodePowers(const NetworkTables& other) {
  for (std::size_t i = 0; i < nodes_.size(); ++i) nodes_[i].power = other.getNodeAt(i).power;
}

// Links

void NetworkTables::addLink(const NetworkLinkSpec& link) {
  const NetworkLinkSpec added = link;  // it may stand in the table
  // An existing link between the same nodes goes first, so the new one ends up last in the list;
  // setLinkValue keeps the place instead.
  removeLink(added);
  links_.push_back(added);
}

void NetworkTables::removeLink(const NetworkLinkSpec& link) {
  // The key is copied before the erasing starts, so link may refer to an element of links_.
  std::erase_if(links_, [key = keyOf(link)](const NetworkLinkSpec& one) { return keyOf(one) == key; });
}

void NetworkTables::removeLinkAt(std::size_t index) { eraseAt(links_, index); }

void NetworkTables::setLinkValue(const NetworkLinkSpec& link) {
  const auto found = std::ranges::find_if(links_, [&](const auto& one) { return sameLinkEnds(one, link); });
  if (found != links_.end()) found->resistance = link.resistance;
}

void NetworkTables::getLinksOfNode(std::vector<NetworkLinkSpec>& found, uint32_t node, int32_t junction) const {
  std::ranges::copy_if(links_, std::back_inserter(found), [&](const NetworkLinkSpec& link) {
    return (link.nodeA == node && link.junctionA == junction) || (link.nodeB == node && link.junctionB == junction);
  });
}
