/*
 * Numbers the nodes of a package's thermal network and supplies the links between them. The
 * record's lead settings choose a grouping through leadsOf; rebuildLeadLinks uses it to pick the
 * standard links, and mapLeadNode to give leads that share a node one number. With the
 * two-resistor model the link tables are passed over.
 */
#include "geometry/PRJNetwork.h"

#include <algorithm>

namespace {

constexpr uint32_t topInner = 1, topOuter = 3, bottomOuter = 4, packageSide = 7, packageEnd = 8;

// How the leads are grouped into nodes. Each has a bit, so that a row can name several.
enum Leads : uint8_t { none = 0, one = 1, twoAtAllSides = 2, twoAtTwoSides = 4, twoAtOneSide = 8, four = 16 };

// The interconnect counts with two nodes only: 0 and 1 give all sides, 2 and 3 two sides. The
// result none matches no row of the tables.
Leads leadsOf(const CompactComponentRecord& record) {
  if (record.numberOfLeadsNodes == 1) return one;
  if (record.numberOfLeadsNodes == 4) return four;
  if (record.numberOfLeadsNodes != 2) return none;
  return record.leadsInterconnect <= 1 ? twoAtAllSides : record.leadsInterconnect <= 3 ? twoAtTwoSides : twoAtOneSide;
}

// The links from the leads to the board.
constexpr struct {
  int leads;
  uint32_t lead, board;
  float CompactComponentRecord::*resistance;
  // With two nodes at all sides, 11 shares node 9, so two equal links in parallel become one of
  // half the resistance: 10 each makes 5.
  float share;
} leadLinks[] = {
    {one | twoAtAllSides | twoAtOneSide, 9, 13, &CompactComponentRecord::firstInterconnectResistance, 0.5f},
    {twoAtAllSides | twoAtOneSide, 10, 14, &CompactComponentRecord::secondInterconnectResistance, 0.5f},
    {twoAtTwoSides | four, 9, 13, &CompactComponentRecord::firstInterconnectResistance, 1},
    {twoAtTwoSides | four, 11, 15, &CompactComponentRecord::firstInterconnectResistance, 1},
    {four, 10, 14, &CompactComponentRecord::secondInterconnectResistance, 1},
    {four, 12, 16, &CompactComponentRecord::secondInterconnectResistance, 1}};

constexpr struct {
  int leads;
  uint32_t node, shared;
} sharedLeadNodes[] = {{one, 10, 9},
                       {one, 11, 9},
                       {one, 12, 9},
                       {one, 14, 13},
                       {one, 15, 13},
                       {one, 16, 13},
                       {twoAtAllSides, 11, 9},
                       {twoAtAllSides, 12, 10},
                       {twoAtAllSides, 15, 13},
                       {twoAtAllSides, 16, 14}};

constexpr uint32_t codeOf(uint32_t fixedNode) { return fixedNode + 1; }

}  // namespace

PRJNetwork::PRJNetwork(const ObjectRecord& object, const CompactComponentRecord& record, const NetworkTables& tables)
    : Primitive(object), NetworkTables(tables), record_(record) {
  rebuildLeadLinks();
}

std::size_t PRJNetwork::getLinkCount() const { return isTwoResistorModel() ? 1 : getLinks().size(); }

NetworkLinkSpec PRJNetwork::getLinkAt(std::size_t index) const {
  if (isTwoResistorModel()) return {0, 0, topInner, 0, record_.junctionToCaseResistance};
  if (index >= getLinks().size()) return {};
  NetworkLinkSpec link = getLinks()[index];
  if (link.nodeA == 0) link.junctionA = std::max(link.junctionA, 1);
  if (link.nodeB == 0) link.junctionB = std::max(link.junctionB, 1);
  return link;
}

void PRJNetwork::rebuildLeadLinks() {
  // Rows of every grouping are named, and before the check, so that links of a former grouping do
  // not remain.
  for (const auto& row : leadLinks) removeLink({row.lead, 0, row.board, 0, 0});
  if (record_.modelType != 1 || record_.packageType != 1) return;
  for (const auto& row : leadLinks) {
    if (row.leads & leadsOf(record_)) addLink({row.lead, 0, row.board, 0, row.share * record_.*row.resistance});
  }
}

uint32_t PRJNetwork::mapLeadNode(uint32_t node) const {
  for (const auto& row : sharedLeadNodes) {
    if (row.node == node && (row.leads & leadsOf(record_))) return row.shared;
  }
  return node;
}

uint32_t PRJNetwork::getNodeCode(uint32_t node, int32_t junctionId) const {
  if (node != 0) return codeOf(mapLeadNode(node));
  const auto found = std::ranges::find(getNodes(), junctionId, &NetworkJunctionSpec::junctionId);
  const bool isFirst = found == getNodes().begin() || found == getNodes().end();
  // An unknown junction counts as the first. The second has index 1 and code 18, since 2 to 17
  // belong to the package.
  return isFirst ? 1 : static_cast<uint32_t>(found - getNodes().begin()) + 17;
}

uint32_t PRJNetwork::getNodeCodeTriple(uint32_t node) const {
  constexpr uint32_t largest = 1023;
  const uint32_t code = getNodeCode(node, record_.displayedJunction);
  // Ten bits hold no more, so 0 stands for a node that cannot be given. Node 1 has code 2 and puts
  // 2 in all three places; node 3 gives 4, then 8 and, with two side nodes, 9.
  if (code > largest) return 0;
  if (node != topOuter && node != bottomOuter) return code | code << 10 | code << 20;
  return code | codeOf(packageSide) << 10 | codeOf(record_.numberOfSideNodes == 2 ? packageEnd : packageSide) << 20;
}

std::size_t PRJNetwork::getNodeCodeCount() const {
  if (isTwoResistorModel()) return 2;
  // Equals the highest code: three junctions give 19, the code of the third.
  if (getNodeCount() > 1) return getNodeCount() + 16;
  return record_.packageType != 0 ? 17 : 9;
}

bool PRJNetwork::testLeads(uint32_t interconnect) const {
  if (record_.packageType != 1) return true;
  // The masked call turns 2 into 0 and 3 into 1.
  return interconnect != 1 && (record_.topStyle != 1 || interconnect != 0);
}
