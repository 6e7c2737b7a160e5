/*
 * Edits the resistances between pairs of nodes and the capacitances of single nodes of a network.
 * When a row is created, its node cells get parents that look up the network through the resolver
 * each time they list nodes, so the offer follows the current links. In a resistance row both
 * cells share a RowEnds, through which the list for one end takes the node at the other into
 * account. The network has to be set before rows are created, because the parents copy its serial
 * then.
 */
#include "datasets/NetworkAssemblyDataSet.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "data/AttributeResolver.h"
#include "data/NodeNameProperty.h"

namespace zyndata {
namespace {

// The node cells of a row. Each may go before the other, and copies of them are none of the row's.
struct RowEnds {
  const NodeNameProperty* cells[2] = {};
};

// Enters its own address in the shared RowEnds while it lives, so that the cell at the other end
// can be found without owning it.
class EndCell : public Cloned<EndCell, NodeNameProperty> {
 public:
  EndCell(std::string_view name, AttributeResolver* resolver, std::shared_ptr<RowEnds> ends, int end)
      : Cloned(name, resolver), ends_(std::move(ends)), end_(end) {
    ends_->cells[end_] = this;
  }
  // A copy shares the RowEnds but does not register, so the row's own cell stays the one on
  // record.
  EndCell(const EndCell&) = default;
  ~EndCell() override {
    // The comparison keeps a dying copy from removing the entry of the original.
    if (ends_->cells[end_] == this) ends_->cells[end_] = nullptr;
  }

 private:
  std::shared_ptr<RowEnds> ends_;
  int end_;
};

class NetworkNodeParent : public NodeNamePropertyParentInterface {
 public:
  NetworkNodeParent(const AttributeResolver* resolver, const ZYNSerial& network)
      : resolver_(resolver), network_(network) {}

  // A cell that already holds a node of the network gets just that node. An empty cell, or one
  // whose node has left the network, gets the nodes that fit.
  std::vector<NamedObject> listNodes(const NodeNameProperty& asking) const final {
    if (!resolver_) return {};
    const NetworkNodes network = resolver_->getNetwork(network_);
    const auto chosen = std::ranges::find(network.nodes, asking.getNodeReference().getSerial(), &NetworkNode::serial);
    if (chosen != network.nodes.end()) return {{chosen->serial, chosen->name}};
    std::vector<NamedObject> offered;
    const auto fits = findFitting(network);
    for (const NetworkNode& node : network.nodes) {
      if (fits(node)) offered.push_back({node.serial, node.name});
    }
    return offered;
  }

 protected:
  // Called once for a listing. The returned test is then applied to each node, so costly
  // preparation belongs here and not in the test.
  virtual std::function<bool(const NetworkNode&)> findFitting(const NetworkNodes& network) const = 0;

 private:
  const AttributeResolver* resolver_;
  ZYNSerial network_;
};

struct CapacitanceParent : NetworkNodeParent {
  using NetworkNodeParent::NetworkNodeParent;
  std::function<bool(const NetworkNode&)> findFitting(const NetworkNodes&) const override {
    return [](const NetworkNode& node) { return !node.hasCapacitance; };
  }
};

// A node can be linked to each other one once.
class LinkParent : public NetworkNodeParent {
 public:
  // The ends are 0 and 1, so 1 - end is the other one.
  LinkParent(const AttributeResolver* resolver, const ZYNSerial& network, std::shared_ptr<const RowEnds> ends, int end)
      : NetworkNodeParent(resolver, network), ends_(std::move(ends)), partner_(1 - end) {}

 protected:
  std::function<bool(const NetworkNode&)> findFitting(const NetworkNodes& network) const override {
    const NodeNameProperty* const cell = ends_->cells[partner_];
    const ZYNSerial partner = cell ? cell->getNodeReference().getSerial() : ZYNSerial();
    // A partner that is empty or no longer in the network says nothing about links, so the choice
    // then falls back to leaving out nodes already linked to every other one.
    const bool hasPartner = std::ranges::find(network.nodes, partner, &NetworkNode::serial) != network.nodes.end();
    return [taken = hasPartner ? joinedTo(partner, network) : joinedToAll(network)](const NetworkNode& node) {
      return !taken.contains(node.serial);
    };
  }

 private:
  using Serials = std::unordered_set<ZYNSerial>;

  static Serials joinedTo(const ZYNSerial& node, const NetworkNodes& network) {
    // Starts with the node itself, which rules out a link from a node to itself.
    Serials joined{node};
    for (const auto& [a, b] : network.links) {
      if (a == node) joined.insert(b);
      if (b == node) joined.insert(a);
    }
    return joined;
  }

  // A link may be listed twice, so the partners are told apart, but only of nodes that have links enough.
  static Serials joinedToAll(const NetworkNodes& network) {
    // With one node, others would be 0, but without links the node would never get into partners
    // and would still be offered.
    if (network.nodes.size() == 1) return {network.nodes.front().serial};  // there is no other
    const std::size_t others = network.nodes.size() - 1;
    std::unordered_map<ZYNSerial, std::size_t> links;
    // Counts listings, repeats included, so this is an upper bound on the number of different
    // partners.
    for (const auto& [a, b] : network.links) ++links[a], ++links[b];
    std::unordered_map<ZYNSerial, Serials> partners;
    for (const auto& [a, b] : network.links) {
      // Saves building sets for nodes that cannot reach the number. With nodes A, B and C and the
      // links A-B, A-B and A-C, others is 2 and the counts are 3, 2 and 1. Only A and B get sets:
      // A has B and C and is full, B has just A and stays on offer.
      if (links[a] >= others) partners[a].insert(b);
      if (links[b] >= others) partners[b].insert(a);
    }
    Serials joined;
    for (const auto& [node, all] : partners) {
      if (all.size() >= others) joined.insert(node);
    }
    return joined;
  }

  std::shared_ptr<const RowEnds> ends_;
  int partner_;
};

void setNode(const TableRow& row, std::size_t column, const ZYNSerial& node) {
  auto& cell = cellOf<NodeNameProperty>(row, column);
  // The cell keeps its resolver and only the serial changes.
  cell.initNodeReference(node, cell.getNodeReference().getResolver());
  cell.setForceChanged(node != ZYNSerial());
}

EntityRecord nodeOf(const TableRow& row, std::size_t column) {
  const ZynNodeId& chosen = cellOf<NodeNameProperty>(row, column).getNodeReference();
  EntityRecord node;
  node.serial = chosen.getSerial();
  node.setName(chosen.getName());
  return node;
}

}  // namespace

void NetworkTableProperty::createRowCells(TableRow& row) const {
  TableProperty::createRowCells(row);
  const auto resolverOf = [&](std::size_t column) {
    return cellOf<NodeNameProperty>(row, column).getNodeReference().getResolver();
  };
  // The number of node columns tells the two tables apart: one in the capacitance table, two in
  // the resistance table.
  const bool hasOneNode =
      std::ranges::count(getColumns(), ValueType::nodeName, &TableColumnSpecification::getValueType) == 1;
  if (hasOneNode) {  // capacitances
    AttributeResolver* const resolver = resolverOf(0);
    cellOf<NodeNameProperty>(row, 0).setParent(std::make_shared<CapacitanceParent>(resolver, network_));
    return;
  }
  const auto ends = std::make_shared<RowEnds>();
  for (int end : {0, 1}) {
    AttributeResolver* const resolver = resolverOf(end);
    // Takes name and resolver from the cell it replaces, so the old cell has to live until the new
    // one is built. The parent looks up the partner only when it lists nodes, so the first end may
    // be set up before the second exists.
    auto cell = std::make_unique<EndCell>(row[end]->key.name, resolver, ends, end);
    cell->setParent(std::make_shared<LinkParent>(resolver, network_, ends, end));
    row[end] = std::move(cell);
  }
}

ResistanceTable::ResistanceTable(DataSet& owner, unsigned id, const UnitProxy* unit)
    : RowTable(owner, id, "resistanceTable") {
  setRowsCountAsContent(false);
  offersBlankRow_ = true;
  for (std::string_view node : {"fromNode", "toNode"}) addColumn({node, owner.getAttributeResolver()});
  // The order of the columns is fixed: show, read and createRowCells reach nodes at 0 and 1 and
  // the resistance at 2.
  addColumn({"resistance", unit, above(0)});
}

void ResistanceTable::show(const TableRow& cells, const NodeIdLink& link) const {
  setNode(cells, 0, ZYNSerial(link.first.serial));
  setNode(cells, 1, ZYNSerial(link.second.serial));
  cellOf<Number>(cells, 2).initValue(link.value);
}

void ResistanceTable::read(const TableRow& cells, NodeIdLink& link) const {
  link.first = nodeOf(cells, 0), link.second = nodeOf(cells, 1);
  readCell<Number>(cells, 2, link.value);
  link.positions.reset();
}

CapacitanceTable::CapacitanceTable(DataSet& owner, unsigned id, const UnitProxy* unit)
    : RowTable(owner, id, "capacitanceTable") {
  setRowsCountAsContent(false);
  offersBlankRow_ = true;
  addColumn({"node", owner.getAttributeResolver()});
  addColumn({"capacitance", unit, above(0)});
}

void CapacitanceTable::show(const TableRow& cells, const NodeCapacitance& row) const {
  setNode(cells, 0, row.node);
  cellOf<Number>(cells, 1).initValue(row.capacitance);
}

void CapacitanceTable::read(const TableRow& cells, NodeCapacitance& row) const {
  row.node = ZYNSerial(nodeOf(cells, 0).serial);
  readCell<Number>(cells, 1, row.capacitance);
}

NetworkAssemblyDataSet::NetworkAssemblyDataSet(AttributeResolver* resolver) : Cloned(resolver) {}
NetworkAssemblyDataSet::~NetworkAssemblyDataSet() = default;

void NetworkAssemblyDataSet::setNetwork(const ZYNSerial& network, std::size_t numberOfNodes) {
  resistanceTable.setNetwork(network);
  // Each pair of nodes can have one resistance: 4 nodes allow 4 * 3 / 2 = 6 rows, and fewer than
  // two nodes allow none.
  resistanceTable.setMaximumNumberOfRows(numberOfNodes < 2 ? 0 : numberOfNodes * (numberOfNodes - 1) / 2);
  capacitanceTable.setNetwork(network);
  capacitanceTable.setMaximumNumberOfRows(numberOfNodes);
}

void NetworkAssemblyDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, resistanceData_, resistanceUnit, resistanceTable);
  layOut(sheet, capacitanceData_, capacitanceUnit, capacitanceTable);
  // Comes last, yet its location group is inserted at the front of the sheet and so stands before
  // the two tables.
  LocationDataSet::fillPropertySheet(sheet);
}

}  // namespace zyndata
