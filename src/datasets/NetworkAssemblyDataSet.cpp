#include "datasets/NetworkAssemblyDataSet.h"

#include <algorithm>
#include <map>

#include "data/AttributeResolver.h"
#include "data/NodeNameProperty.h"

namespace zyndata {
namespace {

// The node cells of a row. Each may go before the other, and copies of them are none of the row's.
struct RowEnds {
  const NodeNameProperty* cells[2] = {};
};

class EndCell : public Cloned<EndCell, NodeNameProperty> {
 public:
  EndCell(std::string_view name, AttributeResolver* resolver, std::shared_ptr<RowEnds> ends, int end)
      : Cloned(name, resolver), ends_(std::move(ends)), end_(end) {
    ends_->cells[end_] = this;
  }
  EndCell(const EndCell&) = default;
  ~EndCell() override {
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

  std::vector<NamedObject> listNodes(const NodeNameProperty& asking) const final {
    if (!resolver_) return {};
    const NetworkNodes network = resolver_->getNetwork(network_);
    const ZYNSerial own = asking.getNodeReference().getSerial();
    std::vector<NamedObject> offered;
    const auto offer = [&](const NetworkNode& node) { offered.push_back({node.serial, node.name}); };
    if (asking.getNodeReference().isSet() && own != ZYNSerial()) {
      const auto chosen = std::ranges::find(network.nodes, own, &NetworkNode::serial);
      if (chosen != network.nodes.end()) offer(*chosen);
    } else {
      const auto fits = findFitting(network);
      for (const NetworkNode& node : network.nodes) {
        if (fits(node)) offer(node);
      }
    }
    return offered;
  }

 protected:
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
  LinkParent(const AttributeResolver* resolver, const ZYNSerial& network, std::shared_ptr<const RowEnds> ends, int end)
      : NetworkNodeParent(resolver, network), ends_(std::move(ends)), partner_(1 - end) {}

 protected:
  std::function<bool(const NetworkNode&)> findFitting(const NetworkNodes& network) const override {
    const NodeNameProperty* const cell = ends_->cells[partner_];
    const ZYNSerial partner = cell ? cell->getNodeReference().getSerial() : ZYNSerial();
    struct Links {
      std::size_t count = 0;
      bool toPartner = false;
    };
    std::map<ZYNSerial, Links> linked;
    for (const auto& [a, b] : network.links) {
      for (const auto& [end, other] : {std::pair(a, b), std::pair(b, a)}) {
        Links& links = linked[end];
        ++links.count;
        if (other == partner) links.toPartner = true;
      }
    }
    const std::size_t most = network.nodes.size() - 1;
    if (partner != ZYNSerial() && linked[partner].count >= most) {
      return [](const NetworkNode&) { return false; };
    }
    return [linked = std::move(linked), partner, most](const NetworkNode& node) {
      const auto links = linked.find(node.serial);
      if (node.serial == partner) return false;
      return links == linked.end() ? most > 0 : links->second.count < most && !links->second.toPartner;
    };
  }

 private:
  std::shared_ptr<const RowEnds> ends_;
  int partner_;
};

void setNode(const TableRow& row, std::size_t column, const ZYNSerial& node) {
  auto& cell = cellOf<NodeNameProperty>(row, column);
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
    auto cell = std::make_unique<EndCell>(row[end]->key.name, resolver, ends, end);
    cell->setParent(std::make_shared<LinkParent>(resolver, network_, ends, end));
    row[end] = std::move(cell);
  }
}

NetworkAssemblyDataSet::NetworkAssemblyDataSet(AttributeResolver* resolver) : Cloned(resolver) {
  resistanceTable.setRowsCountAsContent(false);
  resistanceTable.addColumn({"fromNode", resolver});
  resistanceTable.addColumn({"toNode", resolver});
  resistanceTable.addColumn({"resistance", resistanceUnit, above(0)});
  capacitanceTable.setRowsCountAsContent(false);
  capacitanceTable.addColumn({"node", resolver});
  capacitanceTable.addColumn({"capacitance", capacitanceUnit, above(0)});
}

NetworkAssemblyDataSet::~NetworkAssemblyDataSet() = default;

void NetworkAssemblyDataSet::fillResistanceTable(const ZYNSerial& network, std::size_t numberOfNodes,
                                                 std::span<const NodeIdLink> links, const NodeIdLink* incomplete) {
  resistanceTable.deleteAllRows();
  resistanceTable.setNetwork(network);
  const auto add = [&](const NodeIdLink& link) {
    const TableRow& row = resistanceTable.createRow();
    setNode(row, 0, ZYNSerial(link.first.serial));
    setNode(row, 1, ZYNSerial(link.second.serial));
    cellOf<Number>(row, 2).initValue(link.value);
  };
  for (const NodeIdLink& link : links) add(link);
  if (incomplete) add(*incomplete);
  resistanceTable.setMaximumNumberOfRows(numberOfNodes < 2 ? 0 : numberOfNodes * (numberOfNodes - 1) / 2);
  resistanceTable.setLoaded();
}

void NetworkAssemblyDataSet::fillCapacitanceTable(const ZYNSerial& network, std::size_t numberOfNodes,
                                                  std::span<const NodeCapacitance> rows) {
  capacitanceTable.deleteAllRows();
  capacitanceTable.setNetwork(network);
  for (const auto& [node, capacitance] : rows) {
    const TableRow& row = capacitanceTable.createRow();
    setNode(row, 0, node);
    cellOf<Number>(row, 1).initValue(capacitance);
  }
  capacitanceTable.setMaximumNumberOfRows(numberOfNodes);
  capacitanceTable.setLoaded();
}

NodeIdLink NetworkAssemblyDataSet::getLink(const TableRow& row) {
  NodeIdLink link;
  link.first = nodeOf(row, 0), link.second = nodeOf(row, 1);
  link.value = row[2]->hasValue() ? cellOf<Number>(row, 2).value : newResistance;
  return link;
}

NodeCapacitance NetworkAssemblyDataSet::getCapacitance(const TableRow& row) {
  return {ZYNSerial(nodeOf(row, 0).serial), row[1]->hasValue() ? cellOf<Number>(row, 1).value : newCapacitance};
}

void NetworkAssemblyDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, resistanceData_, resistanceUnit, resistanceTable);
  layOut(sheet, capacitanceData_, capacitanceUnit, capacitanceTable);
  LocationDataSet::fillPropertySheet(sheet);
}

}  // namespace zyndata
