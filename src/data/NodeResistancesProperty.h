// The thermal resistances that join a network node to the other nodes of its network. The node fills the list and sets
// the changed links on its network; what they were goes back into the old data set.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "data/Property.h"
#include "data/References.h"

namespace zyndata {

class NodeResistance {
 public:
  NodeResistance(AttributeResolver* resolver, const ZYNSerial& node, double resistance)
      : node_(resolver, node), resistance_(resistance) {}

  PRJTransfObj* getNode() const { return node_.getNode(); }  // null when it is gone
  const ZynNodeId& getNodeReference() const { return node_; }
  double getResistance() const { return resistance_; }  // K/W

 private:
  ZynNodeId node_;
  double resistance_;
};

class NodeResistancesProperty : public Property {
 public:
  explicit NodeResistancesProperty(unsigned id);
  NodeResistancesProperty(DataSet& owner, unsigned id);

  void clearResistances() { resistances_.clear(); }
  void addResistance(AttributeResolver* resolver, const ZYNSerial& node, double resistance) {
    resistances_.emplace_back(resolver, node, resistance);
  }
  void setStoredResistances(std::vector<NodeResistance> previous);  // as a change: undo data

  const std::vector<NodeResistance>& getResistances() const { return resistances_; }
  const std::vector<NodeResistance>* getModifiedResistances() const;  // null when they were not changed

  std::unique_ptr<Property> clone() const override;  // without entries
  bool merge(const Property& other) override;        // those of several nodes are never combined

 private:
  std::vector<NodeResistance> resistances_;
};

}  // namespace zyndata
