// The body of a node of a compact thermal network. It is a solid block without material and thermal attributes of its
// own: the network gives it its behaviour.
#pragma once

#include "geometry/PRJSolidCuboid.h"

class PRJNetworkCuboid
    : public Primitive<PRJNetworkCuboid, PRJSolidCuboid, TypeCode::networkCuboid, &ZYNVisitor::visitPRJNetworkCuboid> {
 public:
  using Primitive::Primitive;
  // Takes over what a network cuboid may carry.
  explicit PRJNetworkCuboid(const PRJSolidCuboid& solid);

  bool canBeDeactivated() const override { return false; }
  bool canAttachAttribute(uint32_t type, int face = 0) const override;
  bool canJoin(GroupKind) const override { return false; }
  uint32_t getSolidRegionCode() const override { return 10; }
  void offerSettings(zyndata::LocationDataSet& set) const override;

  void exchangeRecords(RecordExchange& x) override;

  bool isBuiltByNetwork() const { return builtByNetwork_; }
  void setBuiltByNetwork(bool built) { builtByNetwork_ = built; }
  int32_t getNodeIndex() const { return nodeIndex_; }
  void setNodeIndex(int32_t index) { nodeIndex_ = index; }

 private:
  bool builtByNetwork_ = false;
  int32_t nodeIndex_ = -1;  // -1: of no node
};
