// The junctions and links of a package as rows of its sheet.
#include <algorithm>
#include <cmath>
#include <limits>
#include <set>

#include "datasets/CompactComponentDataSet.h"
#include "datasets/DataSetContext.h"
#include "smartparts/electronics/GONetwork.h"
#include "smartparts/electronics/Package.h"

using zyndata::CompactComponentDataSet;
using zyndata::JunctionChange;

namespace {

// The network holds resistances as float while the rows of the sheet may hold more, so this is the
// limit for what is taken over.
constexpr float largest = std::numeric_limits<float>::max();

// In tables a node is one number, in the network a place or a junction.

uint64_t numberOf(uint32_t node, int32_t junction) {
  // A place keeps its number. With node 0 the junction counts on from firstJunction: junction 1
  // gets firstJunction itself, junction 3 gets firstJunction + 2. Junction 0, the single one of a
  // model that is not general, gets the same number as junction 1.
  constexpr uint64_t beforeFirst = PackageNode::firstJunction - 1;
  return node != 0 ? node : beforeFirst + static_cast<uint64_t>(std::max(junction, 1));
}

NetworkLink rowOf(const NetworkLinkSpec& link) {
  return {numberOf(link.nodeA, link.junctionA), numberOf(link.nodeB, link.junctionB), link.resistance};
}

// The way back from rowOf. A number below firstJunction is a place with junction 0, any other has
// place 0 and a junction counted from 1. Junction 0 does not survive the round trip: it comes back
// as 1.
NetworkLinkSpec linkOf(const NetworkLink& row) {
  const auto place = [](uint64_t number) {
    return number < PackageNode::firstJunction ? static_cast<uint32_t>(number) : 0;
  };
  const auto junction = [](uint64_t number) {
    return number < PackageNode::firstJunction ? 0 : static_cast<int32_t>(number - PackageNode::firstJunction + 1);
  };
  // Clipped while it is still a double, since a value beyond the range of float has no defined
  // result in the cast.
  return {place(row.fromNode), junction(row.fromNode), place(row.toNode), junction(row.toNode),
          static_cast<float>(std::min<double>(row.resistance, largest))};
}

// Those between leads and board follow from the record, and users do not see them.
bool isShown(const NetworkLinkSpec& link) {
  // One end between leadsConnectSide1 and leadsConnectEnd2 is enough to hide a link. A junction
  // has node 0 here, which lies below that range, so it counts as inner.
  const auto isInner = [](uint32_t node) {
    return node < PackageNode::leadsConnectSide1 || node > PackageNode::leadsConnectEnd2;
  };
  return isInner(link.nodeA) && isInner(link.nodeB);
}

}  // namespace

std::string GONetwork::getNodeName(uint64_t node) {
  // The position gives the number, counted from 1, so a name that is moved or inserted renames the
  // nodes after it. The 16 places take 1 to 16 and the junctions 17 to 36: 17 is "Junction 1",
  // while 0 and 37 are unknown.
  static constexpr const char* places[] = {"Top Inner",
                                           "Bottom Inner",
                                           "Top Outer",
                                           "Bottom Outer",
                                           "Internal Node 1",
                                           "Internal Node 2",
                                           "Package Side",
                                           "Package End",
                                           "Leads Side 1",
                                           "Leads End 1",
                                           "Leads Side 2",
                                           "Leads End 2",
                                           "Leads Connect Side 1",
                                           "Leads Connect End 1",
                                           "Leads Connect Side 2",
                                           "Leads Connect End 2"};
  constexpr uint64_t mostJunctions = 20, count = std::size(places);
  if (node >= 1 && node <= count) return places[node - 1];
  return node > count && node <= count + mostJunctions ? "Junction " + std::to_string(node - count) : "unknown Node";
}

// In the table of links, a node is offered that is not linked to the other one yet.
void GONetwork::getNodeNames(std::vector<zyndata::NodeNameEntry>& nodes, uint64_t otherNode, unsigned tableId) const {
  constexpr unsigned linkTable = 190;
  nodes.clear();
  // Other tables list junctions alone, and the value beside the name is the junction's own number,
  // not its number as a node.
  if (tableId != linkTable) {
    for (const auto& [junction, power] : getJunctions()) {
      nodes.push_back({getNodeName(numberOf(0, junction)), static_cast<uint64_t>(junction)});
    }
    return;
  }
  // Entered in both directions, so a link is found from either end. A node without links gets an
  // empty set when it is looked up.
  std::map<uint64_t, std::set<uint64_t>> neighbours;
  for (const NetworkLinkSpec& link : getLinks()) {
    const auto [from, to, resistance] = rowOf(link);
    neighbours[from].insert(to);
    neighbours[to].insert(from);
  }
  const std::vector<uint64_t> ids = getNodeIds();
  // With no nodes this wraps round, but then the loop below does not run.
  const std::size_t others = ids.size() - 1;
  for (const uint64_t node : ids) {
    // A node is taken if it is the other one itself, is linked to it already, or has links to all
    // the rest. Of 4 nodes, one with 3 neighbours is full. Taken nodes stay in the list and are
    // marked.
    const bool isTaken = node == otherNode || neighbours[otherNode].contains(node) || neighbours[node].size() == others;
    nodes.push_back({getNodeName(node), node, isTaken});
  }
}

// As the sheet has them: the one that is begun stands last.
std::vector<NetworkLink> GONetwork::listLinks() const {
  // The table is filled with this order and takeEdits gets its rows in the same one, so both must
  // come from here.
  std::vector<NetworkLink> rows;
  for (const NetworkLinkSpec& link : getLinks()) {
    if (isShown(link)) rows.push_back(rowOf(link));
  }
  if (begunLink_) rows.push_back(*begunLink_);
  return rows;
}

// Of the rows that a user deletes, only the last ones go, and never the only one.
void GONetwork::takeJunctions(const CompactComponentDataSet& next) {
  std::vector<IndexedValue> junctions, rows;
  getJunctionPowers(junctions);
  const zyndata::JunctionPowerTable& edited = next.modelData.junctionPowerTable;
  if (next.isCompactAllModified()) {
    // This table replaces the junctions as a whole. A row without a number would count as a new
    // junction below, so it is left out.
    edited.getJunctionPowers(rows);
    std::erase_if(rows, [](const IndexedValue& row) { return row.index == NetworkLink::noNode; });
  } else {
    rows = junctions;
    if (!edited.takeEdits(rows)) return;
    const auto isKept = [&](const IndexedValue& junction) {
      return std::ranges::find(rows, junction.index, &IndexedValue::index) != rows.end();
    };
    // Goes from the back and stops at the first junction that is kept. Of 1, 2, 3 and 4 with the
    // rows of 2 and 4 deleted, 4 goes, 3 ends the loop and 2 stays with its old power.
    for (; junctions.size() > 1 && !isKept(junctions.back()); junctions.pop_back()) {
      tables_.removeNode({static_cast<int32_t>(junctions.back().index)});
    }
  }
  // Taken after the removal, so that numbers become free again: if 3 of 1 to 3 was deleted, a new
  // row gets 3.
  uint64_t highest = junctions.empty() ? 0 : junctions.back().index;
  for (const IndexedValue& row : rows) {
    const bool isNew = row.index == NetworkLink::noNode;
    // Infinity, NaN and values beyond float are passed over. The number for a new row is drawn
    // after this test, so a refused row leaves no gap.
    if (std::abs(row.value) <= largest)
      setJunctionPower(static_cast<int32_t>(isNew ? ++highest : row.index), row.value);
  }
}

void GONetwork::takeLinks(const CompactComponentDataSet& next) {
  std::vector<NetworkLink> rows = listLinks();
  if (next.isCompactAllModified()) {
    next.networkData.generalResistanceTable.collectLinks(rows);
    std::erase(rows, NetworkLink());  // that of an empty table, which is the sheet's alone
  } else {
    // Added links go to the end, where replaceLinks lets them win over an earlier row between the
    // same nodes.
    next.networkData.generalResistanceTable.takeEdits(rows);
    const auto& more = next.networkData.linksToAdd;
    rows.insert(rows.end(), more.begin(), more.end());
  }
  // Without a difference the tables stay as they are, and applyDataSet sees no change in the
  // links.
  if (rows != listLinks()) replaceLinks(rows);
}

// Of several between the same nodes the last one counts, as of several that lack a node. One that was only added is
// there, too.
void GONetwork::replaceLinks(const std::vector<NetworkLink>& rows) {
  // Works on a copy that keeps the junctions but loses its links. tables_ must stay whole until
  // the end, because getLinks is still read from it for the links that no row contains.
  NetworkTables tables = tables_;
  while (!tables.getLinks().empty()) tables.removeLinkAt(tables.getLinks().size() - 1);
  for (const NetworkLinkSpec& link : getLinks()) {
    if (!isShown(link)) tables.addLink(link);
  }
  begunLink_.reset();
  for (NetworkLink row : rows) {
    // A link from a node to itself is not dropped but loses its second end: 3 to 3 becomes 3 to
    // nothing, and so turns into the link that is begun.
    if (row.fromNode == row.toNode) row.toNode = NetworkLink::noNode;
    if (row.isComplete()) {
      tables.addLink(linkOf(row));
    } else {
      begunLink_ = row;
    }
  }
  tables_ = std::move(tables);
}

// What an edit or another kind of package or network takes away: junctions, the one on show, leads that are too high,
// and the links of nodes that are no longer there.
void GONetwork::dropWhatIsGone(const Content& before, const std::vector<uint64_t>& nodesBefore, bool isWhole) {
  // Made from the record as it stands before leadsInterconnect is lowered below, so it describes
  // the combination that was asked for.
  const Package package(record_);
  const bool isOtherStyle =
      record_.topStyle != before.record.topStyle || record_.packageType != before.record.packageType;
  const bool isTooHigh = package.hasRaisedCore && package.hasFullHeightLeads;
  if (isTooHigh && isOtherStyle && !isWhole) --record_.leadsInterconnect;

  const bool wasGeneral = before.record.modelType != 0;
  // A model that is not general has one junction, so the later ones go, from the back.
  if (wasGeneral && !package.isGeneral) {
    while (getJunctions().size() > 1) tables_.removeNodeAt(getJunctions().size() - 1);
  }
  // The single junction of the other model has number 0, while a general one counts from 1. It is
  // taken out and entered again as 1 with the same power.
  if (!wasGeneral && package.isGeneral && !getJunctions().empty() && getJunctionAt(0).junctionId == 0) {
    const float power = getJunctionAt(0).power;
    tables_.removeNodeAt(0);
    tables_.setNode({1, power});
  }
  // Only now, as the junction on show may be one of those just removed.
  record_.displayedJunction = findDisplayed(record_.displayedJunction);

  const std::vector<uint64_t> nodes = getNodeIds();
  // Gone means there before and not there now. A number that was not there before either is no
  // reason to drop a row.
  const auto isGone = [&](uint64_t node) {
    const auto isIn = [node](const std::vector<uint64_t>& list) { return std::ranges::find(list, node) != list.end(); };
    return isIn(nodesBefore) && !isIn(nodes);
  };
  std::vector<NetworkLink> rows = listLinks();
  if (std::erase_if(rows, [&](const NetworkLink& row) { return isGone(row.fromNode) || isGone(row.toNode); }) > 0) {
    replaceLinks(rows);
  }
}

// The host hears of every junction and link that is another one by now.
void GONetwork::tellChanges(const Content& before, CompactComponentDataSet& set) {
  // The link that is begun is not part of the tables, so a change of that alone is not told.
  if (before.tables == tables_) return;
  if (zyndata::AttributeResolver* const resolver = set.getAttributeResolver()) {
    const auto tell = [&](JunctionChange change, auto number, float power) {
      resolver->notifyJunction(*this, change, static_cast<unsigned>(number), power);
    };
    const auto &was = before.tables.getNodes(), &is = getJunctions();
    // Removed junctions are told by position, the others by number. From the back, the positions
    // still to come stay right: if the last two of four go, 3 is told before 2.
    for (std::size_t i = was.size(); i-- > 0;) {
      const bool isThere = std::ranges::find(is, was[i].junctionId, &NetworkJunctionSpec::junctionId) != is.end();
      if (!isThere) tell(JunctionChange::removed, i, 0);
    }
    for (const NetworkJunctionSpec& one : is) {
      const auto old = std::ranges::find(was, one.junctionId, &NetworkJunctionSpec::junctionId);
      if (old == was.end()) {
        tell(JunctionChange::added, one.junctionId, one.power);
      } else if (old->power != one.power) {
        tell(JunctionChange::power, one.junctionId, one.power);
      }
    }
  }
  if (DataSetContext* const context = set.getContext()) {
    const auto &was = before.tables.getLinks(), &is = getLinks();
    const auto find = [](const auto& list, const NetworkLinkSpec& link) {
      // Compared by their ends and not by position, since replaceLinks builds the list anew and
      // may change its order.
      return std::ranges::find_if(list, [&](const NetworkLinkSpec& one) { return sameLinkEnds(one, link); });
    };
    const auto tell = [&](NetworkLinkChange change, const NetworkLinkSpec& link) {
      context->networkLinkChanged(getIdentity(), change, link);
    };
    for (const NetworkLinkSpec& link : was) {
      if (find(is, link) == is.end()) tell(NetworkLinkChange::removed, link);
    }
    for (const NetworkLinkSpec& link : is) {
      const auto old = find(was, link);
      if (old == was.end()) {
        tell(NetworkLinkChange::added, link);
      } else if (old->resistance != link.resistance) {
        tell(NetworkLinkChange::changed, link);
      }
    }
  }
}
