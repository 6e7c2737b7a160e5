// What an imported net shows of itself in the tree: an object for each layer that gives off power, and one for all
// vias. They have neither shape nor settings, and their attributes are those of the net.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "geometry/Primitive.h"

namespace qx {
class layer;
class net;
}  // namespace qx

class QXNetPart : public PRJTransfObj {
 public:
  using PRJTransfObj::PRJTransfObj;

  bool canResizeInDirection(int) const override { return false; }
  bool canHaveGridConstraint() const override { return false; }
  // The net's; none without one.
  Interface::IProperty* getAttribute(uint32_t type, int face = 0) const override;
  int getAttributeOrigin(uint32_t type, int face = 0) const override;
  ZYNDoubleBox getLocalBoundingBox() override { return ZYNDoubleBox(0, 1, 0, 1, 0, 1, false, 3); }
  void offerSettings(zyndata::LocationDataSet& set) const override;
  std::ostream& print(std::ostream& stream) const override { return stream; }
  // What gives off power, in the frame of the net: a layer as a whole, and each via.
  virtual std::vector<ZYNDoubleBox> getHeatedBoxes() const = 0;
  ZYNDoubleBox getHeatedBox() const;  // around all of that; not valid when there is nothing

 protected:
  std::shared_ptr<const qx::net> getMap() const;  // null without one
};

class PRJQXNetLayer : public Primitive<PRJQXNetLayer, QXNetPart, TypeCode::netLayer, &ZYNVisitor::visitPRJQXNetLayer> {
 public:
  static constexpr std::array<AttachRule, 0> attachRules{};
  using Primitive::Primitive;

  // The layer of the net's map: the first child shows the topmost one with power. Null when there are fewer.
  const qx::layer* getPowerLayer() const;
  bool getTotalPower(double& power, PowerMemo* memo = nullptr) override;  // of all its cells
  std::vector<ZYNDoubleBox> getHeatedBoxes() const override;
};

class PRJQXNetVias : public Primitive<PRJQXNetVias, QXNetPart, TypeCode::netVias, &ZYNVisitor::visitPRJQXNetVias> {
 public:
  static constexpr std::array<AttachRule, 0> attachRules{};
  using Primitive::Primitive;

  bool hasThinFlags() const override { return false; }
  bool hasThinFlag(uint32_t) const override { return false; }
  bool getTotalPower(double& power, PowerMemo* memo = nullptr) override;
  std::vector<ZYNDoubleBox> getHeatedBoxes() const override;
};
