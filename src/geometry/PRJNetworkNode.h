// A node of a thermal network. Its content, network cuboids and monitor points, gives it its place; it has a thermal
// attribute as a whole, and may have a capacitance. The resistances between nodes belong to the network that contains
// them. A node outside its network keeps those that it had, each with its place, and brings them back.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "datasets/NodeIdLink.h"
#include "geometry/SpecialAssembly.h"

class PRJNetworkAssembly;
namespace zyndata {
class NetworkNodeDataSet;
class NodeResistance;
}  // namespace zyndata

class PRJNetworkNode : public SpecialAssembly<PRJNetworkNode, TypeCode::networkNode, &ZYNVisitor::visitPRJNetworkNode,
                                              &ZYNVisitor::leavePRJNetworkNode> {
 public:
  static constexpr AttachRule attachRules[] = {{AttributeType::thermal, "thermal"}};
  using SpecialAssembly::SpecialAssembly;
  PRJNetworkNode(const PRJNetworkNode& other);  // of no network yet
  PRJNetworkNode& operator=(const PRJNetworkNode& other);

  // The capacitance, in J/K. It keeps its value while it is switched off.
  bool hasFixedValue() const { return hasFixedValue_; }
  double getFixedValue() const { return hasFixedValue_ ? fixedValue_ : 0; }
  void setFixedValue(double value) { fixedValue_ = value, switchFixedValue(true); }
  bool clearFixedValue() { return std::exchange(hasFixedValue_, false); }  // whether there was one
  void copyNodeSettings(const PRJNetworkNode& other);

  int32_t getNodeIndex() const { return nodeIndex_; }  // in the part that made it; -1: none
  void setNodeIndex(int32_t index) { nodeIndex_ = index; }

  PRJNetworkAssembly* getNetwork() const;                   // null outside
  bool belongsTo(const PRJNetworkAssembly& network) const;  // or could: it was in no other one

  struct SavedLink {
    NodeIdLink link;
    std::size_t place;  // among those of the network, when the node left it
  };
  std::vector<SavedLink> savedLinks;  // the network fills and empties it

  void setName(const char* name) override;  // the network's links follow
  bool canContainType(uint32_t type) const override;
  bool canBeDeactivated() const override { return false; }
  bool canResizeInDirection(int) const override { return false; }
  bool canHaveGridConstraint() const override { return false; }
  ZYNDoubleBox getInflatedBox() override;  // not valid without a volume, unless it is flat
  bool getTotalPower(double& power, PowerMemo* memo = nullptr) override {
    return PRJTransfObj::getTotalPower(power, memo);  // its own, not that of its content
  }
  bool getFixedPower(double& power) override { return PRJTransfObj::getFixedPower(power); }

  void offerSettings(zyndata::LocationDataSet& set) const override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;
  void appendEditedAlong(std::vector<PRJEntity*>& list) override;  // its network
  void fillDataSet(zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;

 protected:
  bool takeChild(std::unique_ptr<PRJTransfObj>& child, std::optional<std::size_t> place) override;

 private:
  friend PRJNetworkAssembly;

  std::vector<zyndata::NodeResistance> listResistances(zyndata::AttributeResolver* resolver) const;
  void applyResistances(const zyndata::NetworkNodeDataSet& next, zyndata::NetworkNodeDataSet& previous);
  void switchFixedValue(bool on);

  bool hasFixedValue_ = false;
  double fixedValue_ = 0;
  std::optional<std::size_t> tablePlace_;  // outside: its place in the network's table of capacitances
  int32_t nodeIndex_ = -1;
  ZYNSerial formerNetwork_;  // outside: that which it came from
};
