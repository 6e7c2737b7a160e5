/*
 * Keeps a node's capacitance and gives the sheet a view of resistances that the network owns.
 * Edits of resistances go to the network pair by pair, while the capacitance stays in the node and
 * the network is told when it is switched on. Most of these paths start with getNetwork(), which
 * is null for a node outside, and then leave the network's part out.
 */
#include "geometry/PRJNetworkNode.h"

#include <algorithm>

#include "base/NearlyEqual.h"
#include "data/Exchange.h"
#include "geometry/PRJNetworkAssembly.h"
#include "hostdata/NetworkNodeDataSet.h"
#include "records/NetworkRecords.h"
#include "records/RecordExchange.h"

using zyndata::NetworkNodeDataSet;
using zyndata::NodeResistance;

// The saved links, the table place and the former network are not copied, so the copy has no ties
// to the network of its source.
PRJNetworkNode::PRJNetworkNode(const PRJNetworkNode& other)
    : SpecialAssembly(other),
      hasFixedValue_(other.hasFixedValue_),
      fixedValue_(other.fixedValue_),
      nodeIndex_(other.nodeIndex_) {}

PRJNetworkNode& PRJNetworkNode::operator=(const PRJNetworkNode& other) {
  if (isSameEntity(other)) return *this;
  SpecialAssembly::operator=(other);
  copyNodeSettings(other);
  return *this;
}

void PRJNetworkNode::copyNodeSettings(const PRJNetworkNode& other) {
  // The value is set before the switch, so that the network finds the new one when it is told of
  // the node.
  fixedValue_ = other.fixedValue_;
  switchFixedValue(other.hasFixedValue_);
}

void PRJNetworkNode::switchFixedValue(bool on) {
  hasFixedValue_ = on;
  // Switching on enters the node in the network's table. Switching off tells the network nothing.
  if (PRJNetworkAssembly* const network = on ? getNetwork() : nullptr) network->listCapacitance(*this);
}

PRJNetworkAssembly* PRJNetworkNode::getNetwork() const { return dynamic_cast<PRJNetworkAssembly*>(getParent()); }

bool PRJNetworkNode::belongsTo(const PRJNetworkAssembly& network) const {
  // Inside a network, that one alone counts. Outside, it is the one the node came from, and a node
  // that has had none could go to any.
  if (const PRJNetworkAssembly* const present = getNetwork()) return present == &network;
  return formerNetwork_.isInvalid() || formerNetwork_ == network.getSerial();
}

void PRJNetworkNode::setName(const char* name) {
  // The name changes first, so that the network passes on the new one.
  SpecialAssembly::setName(name);
  if (PRJNetworkAssembly* const network = getNetwork()) network->updateNodeName(*this);
}

bool PRJNetworkNode::canContainType(uint32_t type) const {
  return type == TypeCode::monitorPoint || type == TypeCode::networkCuboid;
}

bool PRJNetworkNode::takeChild(std::unique_ptr<PRJTransfObj>& child, std::optional<std::size_t> place) {
  return child && canContainType(child->getTypeCode()) && SpecialAssembly::takeChild(child, place);
}

ZYNDoubleBox PRJNetworkNode::getInflatedBox() {
  ZYNDoubleBox box = SpecialAssembly::getInflatedBox();
  // A box without volume that is not flat, as of a node with no extent, is marked not valid.
  if (!box.planar && nearlyZero(box.volume())) box.valid = false;
  return box;
}

void PRJNetworkNode::offerSettings(zyndata::LocationDataSet& set) const {
  SpecialAssembly::offerSettings(set);
  set.position.setValid(false);
  set.localizeGrid.setValid(false);
  set.deActivate.setValid(false);
}

void PRJNetworkNode::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<NetworkNodeDataSet*>(&all)) {
    if (PRJNetworkAssembly* const network = getNetwork()) {  // all of its nodes have one unit
      x(set->capacitanceUnit, zyndata::Access{[=] { return network->getCapacitanceUnit(); },
                                              [=](uint32_t unit) { network->setCapacitanceUnit(unit); }});
    }
    // The number is exchanged before the switch, for the same reason as in copyNodeSettings(), and
    // can change while the capacitance is off.
    x(set->capacitance, fixedValue_);
    x(set->hasCapacitance,
      zyndata::Access{[this] { return hasFixedValue_; }, [this](bool on) { switchFixedValue(on); }});
  }
  SpecialAssembly::exchange(x, all);
}

void PRJNetworkNode::fillDataSet(zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<NetworkNodeDataSet*>(&all)) {
    // The list is emptied first, or a second filling would add the same resistances again.
    set->resistances.clearResistances();
    for (const NodeResistance& one : listResistances(set->getAttributeResolver())) {
      set->resistances.addResistance(set->getAttributeResolver(), one.getNodeReference().getSerial(),
                                     one.getResistance());
    }
  }
  SpecialAssembly::fillDataSet(all);
}

void PRJNetworkNode::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                  zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<NetworkNodeDataSet*>(&next);
  auto* const old = dynamic_cast<NetworkNodeDataSet*>(&previous);
  if (now && old) applyResistances(*now, *old);
  SpecialAssembly::applyDataSet(next, previous, record);
}

// Those to the other nodes of the network, in its order.
std::vector<NodeResistance> PRJNetworkNode::listResistances(zyndata::AttributeResolver* resolver) const {
  std::vector<NodeResistance> list;
  const PRJNetworkAssembly* const network = getNetwork();
  if (!network) return list;
  for (const NodeIdLink& pair : network->getNodePairs()) {
    // The node may be at either end of a pair, and the other end is listed: for node 7, a pair 3-7
    // of 0.5 gives 3 with 0.5. Pairs whose other end is open or absent are left out.
    const bool isFirst = hasSerial(pair.first.serial);
    if (!isFirst && !hasSerial(pair.second.serial)) continue;
    const ZYNSerial other(isFirst ? pair.second.serial : pair.first.serial);
    if (network->findNode(other)) list.emplace_back(resolver, other, pair.value);
  }
  return list;
}

void PRJNetworkNode::applyResistances(const NetworkNodeDataSet& next, NetworkNodeDataSet& previous) {
  const std::vector<NodeResistance>* const changed = next.resistances.getModifiedResistances();
  PRJNetworkAssembly* const network = getNetwork();
  if (!changed || !network) return;
  // The list is taken before the first change, as it serves both as undo data and to find what has
  // to go.
  const std::vector<NodeResistance> before = listResistances(next.getAttributeResolver());
  previous.resistances.setStoredResistances(before);
  for (const NodeResistance& one : *changed) {
    network->setNodePair(this, network->findNode(one.getNodeReference().getSerial()), one.getResistance());
  }
  // In an edit, a node missing from the list keeps its resistance. On undo, it loses it: if B had
  // 2 and the edit added C with 5, the undo list has B alone, and the pair with C is removed.
  if (!next.holdsPrevious) return;
  const auto nodeOf = [](const NodeResistance& one) { return one.getNodeReference().getSerial(); };
  for (const NodeResistance& one : before) {  // undo data is the whole list
    if (std::ranges::find(*changed, nodeOf(one), nodeOf) != changed->end()) continue;
    // findNode() gives a node here, since `before` lists just those that were found and removing
    // pairs leaves the nodes in place.
    network->removeNodePair(*this, *network->findNode(nodeOf(one)));
  }
}

void PRJNetworkNode::appendEditedAlong(std::vector<PRJEntity*>& list) {
  if (getNetwork()) list.push_back(getNetwork());
}

void PRJNetworkNode::exchangeRecords(RecordExchange& x) {
  // The record starts with the present values and is read back afterwards, so one path serves for
  // both saving and loading.
  NetworkNodeRecord record{hasFixedValue_, fixedValue_, nodeIndex_};
  x("node", record);
  hasFixedValue_ = record.hasCapacitance != 0;
  fixedValue_ = record.capacitance;
  nodeIndex_ = record.index;
}
