// How a package shows its values, its junctions and its links in a data set and takes them back.
#include <algorithm>
#include <cmath>
#include <limits>
#include <set>

#include "attributes/PRJMaterialP.h"
#include "data/DataChangeRecord.h"
#include "datasets/CompactComponentDataSet.h"
#include "datasets/DataSetContext.h"
#include "datasets/EDAComponentDataSet.h"
#include "smartparts/electronics/GONetwork.h"
#include "smartparts/electronics/Package.h"

using zyndata::Access;
using zyndata::Change;
using zyndata::CompactComponentDataSet;
using zyndata::EDAComponentDataSet;
using zyndata::JunctionChange;
using zyndata::RowDifference;

namespace {

constexpr float largest = std::numeric_limits<float>::max();

// In tables a node is one number, in the network a place or a junction.

uint64_t numberOf(uint32_t node, int32_t junction) {
  constexpr uint64_t beforeFirst = PackageNode::firstJunction - 1;
  return node != 0 ? node : beforeFirst + static_cast<uint64_t>(std::max(junction, 1));
}

NetworkLink rowOf(const NetworkLinkSpec& link) {
  return {numberOf(link.nodeA, link.junctionA), numberOf(link.nodeB, link.junctionB), link.resistance};
}

NetworkLinkSpec linkOf(const NetworkLink& row) {
  const auto place = [](uint64_t number) {
    return number < PackageNode::firstJunction ? static_cast<uint32_t>(number) : 0;
  };
  const auto junction = [](uint64_t number) {
    return number < PackageNode::firstJunction ? 0 : static_cast<int32_t>(number - PackageNode::firstJunction + 1);
  };
  return {place(row.fromNode), junction(row.fromNode), place(row.toNode), junction(row.toNode),
          static_cast<float>(std::min<double>(row.resistance, largest))};
}

// Those between leads and board follow from the record, and users do not see them.
bool isShown(const NetworkLinkSpec& link) {
  const auto isInner = [](uint32_t node) {
    return node < PackageNode::leadsConnectSide1 || node > PackageNode::leadsConnectEnd2;
  };
  return isInner(link.nodeA) && isInner(link.nodeB);
}

// All that undo needs of what settings have changed beside themselves.
struct PackageChange {
  CompactComponentRecord record;
  RowDifference<NetworkJunctionSpec> junctions;
  RowDifference<NetworkLinkSpec> links;
  std::optional<NetworkLink> begun;
};

}  // namespace

std::string GONetwork::getNodeName(uint64_t node) {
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
  if (tableId != linkTable) {
    for (const auto& [junction, power] : getJunctions()) {
      nodes.push_back({getNodeName(numberOf(0, junction)), static_cast<uint64_t>(junction)});
    }
    return;
  }
  std::map<uint64_t, std::set<uint64_t>> neighbours;
  for (const NetworkLinkSpec& link : getLinks()) {
    const auto [from, to, resistance] = rowOf(link);
    neighbours[from].insert(to);
    neighbours[to].insert(from);
  }
  const std::vector<int> ids = getNodeIds();
  const std::size_t others = ids.size() - 1;
  for (const int id : ids) {
    const auto node = static_cast<uint64_t>(id);
    const bool isTaken = node == otherNode || neighbours[otherNode].contains(node) || neighbours[node].size() == others;
    nodes.push_back({getNodeName(node), node, isTaken});
  }
}

// Filling

// As the sheet has them: the one that is begun stands last.
std::vector<NetworkLink> GONetwork::listLinks() const {
  std::vector<NetworkLink> rows;
  for (const NetworkLinkSpec& link : getLinks()) {
    if (isShown(link)) rows.push_back(rowOf(link));
  }
  if (begunLink_) rows.push_back(*begunLink_);
  return rows;
}

void GONetwork::fillDataSet(zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<CompactComponentDataSet*>(&all)) {
    const std::size_t nodes = getNodeIds().size();
    std::vector<IndexedValue> powers;
    getJunctionPowers(powers);
    set->modelData.setJunctionPowers(powers, *this);
    set->networkData.generalResistanceTable.setNetwork(*this, nodes * (nodes - 1) / 2);
    set->networkData.generalResistanceTable.fill(listLinks());
    auto& displayed = set->modelData.displayedJunction;
    displayed.setNode(this, static_cast<uint64_t>(findDisplayed(record_.displayedJunction)), NetworkLink::noNode,
                      displayed.propertyId);
  }
  BoardComponentBody::fillDataSet(all);
}

void GONetwork::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<CompactComponentDataSet*>(&all)) {
    CompactComponentRecord& r = record_;
    x(set->constructionLengthUnit, r.constructionLengthUnit, Change::parameter);
    x(set->resistanceUnit, r.resistanceUnit, Change::parameter);
    x(set->powerUnit, r.powerUnit, Change::parameter);
    x(set->areaUnit, r.areaUnit, Change::parameter);

    zyndata::CompactComponentModelData& model = set->modelData;
    x(model.packageType, r.packageType, Change::geometry);
    x(model.topStyle, r.topStyle, Change::geometry);
    x(model.modelType, r.modelType, Change::geometry);
    x(model.radiationOn, r.radiationOn, Change::parameter);
    x(model.junctionPower,
      Access{[this] { return getJunctionAt(0).power; }, [this](float power) { setSingleJunctionPower(power); }},
      Change::power, Change::parameter);
    x(model.standoffThickness, r.standoffThickness, Change::parameter);
    x(model.underfillMaterial,
      Access{[this]() -> Interface::IProperty* { return getUnderfill(); },
             [&](Interface::IProperty* chosen) { attachToPiece(model.underfillMaterial, chosen, "material", "fill"); }},
      Change::parameter);
    x(model.displayedJunction,
      Access{[this] { return static_cast<uint64_t>(findDisplayed(record_.displayedJunction)); },
             [&r](uint64_t junction) {
               const bool isKnown = junction <= std::numeric_limits<int32_t>::max();
               if (isKnown) r.displayedJunction = static_cast<int32_t>(junction);
               return isKnown;
             }},
      Change::parameter);

    // The layers of the model that is in force by now. Those of the other one come back with `previousPackage`.
    zyndata::CompactComponentGeometryData& body = set->geometryData;
    const bool isGeneral = r.modelType != 0;
    x(body.bodyLengthX0, r.bodyLengthX0, Change::geometry);
    x(body.bodyWidthY0, r.bodyWidthY0, Change::geometry);
    x(body.topLayerThicknessZ0, isGeneral ? r.topLayerThicknessZ0 : r.twoResistorTopThicknessZ0, Change::geometry);
    x(body.middleLayerThicknessZ0, r.middleLayerThicknessZ0, Change::geometry);
    x(body.bottomLayerThicknessZ0, isGeneral ? r.bottomLayerThicknessZ0 : r.twoResistorBottomThicknessZ0,
      Change::geometry);
    x(body.totalBodyThicknessZ0, Access{[&r] { return Package(r).body.z; }});
    x(body.topCoreLengthX0, r.topCoreLengthX0, Change::geometry);
    x(body.topCoreWidthY0, r.topCoreWidthY0, Change::geometry);
    x(body.bottomCoreLengthX0, r.bottomCoreLengthX0, Change::geometry);
    x(body.bottomCoreWidthY0, r.bottomCoreWidthY0, Change::geometry);

    // Balls and leads share fields: the last one that was changed wins.
    zyndata::CompactComponentBallsPinsData& balls = set->ballsPinsData;
    x(balls.ballPinsCoverage, r.ballPinsCoverage, Change::geometry);
    x(balls.numberOfSideNodes, r.numberOfSideNodes, Change::geometry);
    x(balls.standoffAreaInnerBallsPins, r.standoffAreaInnerBallsPins, Change::geometry);
    x(balls.standoffAreaOuterBallsPins, r.standoffAreaOuterBallsPins, Change::geometry);
    x(balls.interconnectInnerBallsPins, r.firstInterconnectResistance, Change::parameter);
    x(balls.interconnectOuterBallsPins, r.secondInterconnectResistance, Change::parameter);
    x(balls.interconnectTotalBallsPins, r.firstInterconnectResistance, Change::parameter);
    x(balls.calculationFactor, r.calculationFactor, Change::parameter);

    zyndata::CompactComponentLeadsData& leads = set->leadsData;
    x(leads.leadsInterconnect, r.leadsInterconnect, Change::geometry);
    x(leads.numberOfLeadsNodes, r.numberOfLeadsNodes, Change::geometry);
    x(leads.numberOfSideNodes, r.numberOfSideNodes, Change::geometry);
    x(leads.xoExtent, r.xoExtent, Change::geometry);
    x(leads.yoExtent, r.yoExtent, Change::geometry);
    x(leads.leadsAlongXo, r.firstInterconnectResistance, Change::parameter);
    x(leads.leadsAlongYo, r.secondInterconnectResistance, Change::parameter);
    x(leads.leadsResistance, r.firstInterconnectResistance, Change::geometry);
    x(leads.calculationFactor, r.calculationFactor, Change::parameter);

    x(set->networkData.twoRResistanceTable.top(), r.junctionToCaseResistance, Change::parameter);
    x(set->networkData.twoRResistanceTable.bottom(), r.junctionToBoardResistance, Change::parameter);
  }
  BoardComponentBody::exchange(x, all);
}

// Applying

void GONetwork::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<CompactComponentDataSet*>(&next);
  auto* const old = dynamic_cast<CompactComponentDataSet*>(&previous);
  if (!now || !old) return BoardComponentBody::applyDataSet(next, previous, record);

  const Content before{record_, tables_, begunLink_};
  const std::vector<int> nodesBefore = getNodeIds();
  BoardComponentBody::applyDataSet(next, previous, record);
  if (const auto* const kept = std::any_cast<PackageChange>(&now->modelData.previousPackage.value)) {
    std::vector<NetworkJunctionSpec> junctions = getJunctions();
    std::vector<NetworkLinkSpec> links = getLinks();
    kept->junctions.takeBack(junctions);
    kept->links.takeBack(links);
    tables_.setContent(std::move(junctions), std::move(links));
    record_ = kept->record;
    begunLink_ = kept->begun;
  } else {
    takeJunctions(*now);
    takeLinks(*now);
    if (!now->holdsPrevious) dropWhatIsGone(before, nodesBefore, now->isCompactAllModified());
  }

  const bool hasOtherTables = tables_ != before.tables || begunLink_ != before.begun;
  if (hasOtherTables) record.mark(Change::power, Change::parameter);
  if (hasOtherTables || record_.modelType != before.record.modelType ||
      record_.leadsInterconnect != before.record.leadsInterconnect) {
    old->modelData.previousPackage.setStoredValue(PackageChange{before.record,
                                                                {before.tables.getNodes(), getJunctions()},
                                                                {before.tables.getLinks(), getLinks()},
                                                                before.begun});
  }
  tellChanges(before, *now);
  rebuildLater();
}

// Of the rows that a user deletes, only the last ones go, and never the only one.
void GONetwork::takeJunctions(const CompactComponentDataSet& next) {
  std::vector<IndexedValue> junctions, rows;
  getJunctionPowers(junctions);
  const zyndata::JunctionPowerTable& edited = next.modelData.junctionPowerTable;
  if (next.isCompactAllModified()) {
    edited.getJunctionPowers(rows);
    std::erase_if(rows, [](const IndexedValue& row) { return row.index == NetworkLink::noNode; });
  } else {
    rows = junctions;
    if (!edited.takeEdits(rows)) return;
    const auto isKept = [&](const IndexedValue& junction) {
      return std::ranges::find(rows, junction.index, &IndexedValue::index) != rows.end();
    };
    for (; junctions.size() > 1 && !isKept(junctions.back()); junctions.pop_back()) {
      tables_.removeNode({static_cast<int32_t>(junctions.back().index)});
    }
  }
  uint64_t highest = junctions.empty() ? 0 : junctions.back().index;
  for (const IndexedValue& row : rows) {
    const bool isNew = row.index == NetworkLink::noNode;
    if (std::abs(row.value) <= largest)
      setJunctionPower(static_cast<int32_t>(isNew ? ++highest : row.index), row.value);
  }
}

void GONetwork::takeLinks(const CompactComponentDataSet& next) {
  std::vector<NetworkLink> rows = listLinks();
  if (next.isCompactAllModified()) {
    next.networkData.generalResistanceTable.collectLinks(rows);
  } else {
    next.networkData.generalResistanceTable.takeEdits(rows);
    const auto& more = next.networkData.linksToAdd;
    rows.insert(rows.end(), more.begin(), more.end());
  }
  if (rows != listLinks()) replaceLinks(rows);
}

// Of several between the same nodes the last one counts, as of several that lack a node.
void GONetwork::replaceLinks(const std::vector<NetworkLink>& rows) {
  NetworkTables tables = tables_;
  while (!tables.getLinks().empty()) tables.removeLinkAt(tables.getLinks().size() - 1);
  for (const NetworkLinkSpec& link : getLinks()) {
    if (!isShown(link)) tables.addLink(link);
  }
  begunLink_.reset();
  for (NetworkLink row : rows) {
    if (row.fromNode == row.toNode) row.toNode = NetworkLink::noNode;
    if (row.isComplete()) {
      tables.addLink(linkOf(row));
    } else if (row != NetworkLink()) {
      begunLink_ = row;
    }
  }
  tables_ = std::move(tables);
}

// What another kind of package or network takes away: junctions, leads that are too high, and the links of nodes that
// are no longer there.
void GONetwork::dropWhatIsGone(const Content& before, const std::vector<int>& nodesBefore, bool isWhole) {
  const Package package(record_);
  const bool isNowRaised = package.hasRaisedCore && record_.topStyle != before.record.topStyle;
  if (isNowRaised && !isWhole && package.hasFullHeightLeads) --record_.leadsInterconnect;

  const bool wasGeneral = before.record.modelType != 0;
  if (wasGeneral && !package.isGeneral) {
    while (getJunctions().size() > 1) tables_.removeNodeAt(getJunctions().size() - 1);
  }
  if (!wasGeneral && package.isGeneral && !getJunctions().empty() && getJunctionAt(0).junctionId == 0) {
    const float power = getJunctionAt(0).power;
    tables_.removeNodeAt(0);
    tables_.setNode({1, power});
  }

  const std::vector<int> nodes = getNodeIds();
  const auto isGone = [&](uint64_t node) {
    const auto isIn = [node](const std::vector<int>& list) {
      return std::ranges::any_of(list, [node](int id) { return static_cast<uint64_t>(id) == node; });
    };
    return isIn(nodesBefore) && !isIn(nodes);
  };
  std::vector<NetworkLink> rows = listLinks();
  if (std::erase_if(rows, [&](const NetworkLink& row) { return isGone(row.fromNode) || isGone(row.toNode); }) > 0) {
    replaceLinks(rows);
  }
}

// The host hears of every junction and link that is another one by now.
void GONetwork::tellChanges(const Content& before, CompactComponentDataSet& set) {
  if (before.tables == tables_) return;
  if (zyndata::AttributeResolver* const resolver = set.getAttributeResolver()) {
    const auto tell = [&](JunctionChange change, auto number, float power) {
      resolver->notifyJunction(*this, change, static_cast<unsigned>(number), power);
    };
    const auto &was = before.tables.getNodes(), &is = getJunctions();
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

// As the body of a board component, whose sheet shows the two resistances

void GONetwork::fillEDAComponentData(zyndata::GenObjSizeDataSet& all) {
  BoardComponentBody::fillEDAComponentData(all);
  auto* const set = dynamic_cast<EDAComponentDataSet*>(&all);
  if (!set) return;
  set->resistanceUnit.initValue(record_.resistanceUnit);
  set->junctionToCaseResistance.initValue(record_.junctionToCaseResistance);
  set->junctionToBoardResistance.initValue(record_.junctionToBoardResistance);
}

void GONetwork::applyEDAComponentData(zyndata::GenObjSizeDataSet& next, zyndata::GenObjSizeDataSet& previous,
                                      zyndata::DataChangeRecord& record) {
  BoardComponentBody::applyEDAComponentData(next, previous, record);
  auto* const now = dynamic_cast<EDAComponentDataSet*>(&next);
  auto* const old = dynamic_cast<EDAComponentDataSet*>(&previous);
  if (!now || !old) return;
  const auto exchangeOne = [&record](const auto& setting, auto& before, auto& field) {
    const auto held = field;
    if (!zyndata::take(setting, field)) return;
    zyndata::keep(before, held);
    record.mark(Change::parameter);
  };
  exchangeOne(now->resistanceUnit, old->resistanceUnit, record_.resistanceUnit);
  exchangeOne(now->junctionToCaseResistance, old->junctionToCaseResistance, record_.junctionToCaseResistance);
  exchangeOne(now->junctionToBoardResistance, old->junctionToBoardResistance, record_.junctionToBoardResistance);
  rebuildLater();
}
