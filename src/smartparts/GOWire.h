// A wire of the electromagnetic analysis: a way through the points that users put into it, in their order. It can carry
// a circuit at each end, and makes no primitives.
#pragma once

#include "records/WireRecord.h"
#include "smartparts/SmartPart.h"

class PRJCircuitP;

class GOWire : public SmartPart<GOWire, WireRecord, TypeCode::wire, &ZYNVisitor::visitGOWire> {
 public:
  static constexpr AttachRule attachRules[] = {{0, "circuit"}};  // by record alone
  static constexpr uint32_t fixedMask = emAnalysis;

  GOWire() = default;
  // The circuits are those given, whatever the record names.
  explicit GOWire(const ObjectRecord& object, const WireRecord& record = {}, PRJCircuitP* first = nullptr,
                  PRJCircuitP* second = nullptr);
  GOWire(const GOWire& other);
  GOWire& operator=(const GOWire&) = default;

  // Keeps serial and name, but stands for the object that the record names.
  void setFromRecord(const WireRecord& record, PRJCircuitP* first = nullptr, PRJCircuitP* second = nullptr);

  PRJCircuitP* getFirstCircuit() const { return findCircuit("one"); }
  PRJCircuitP* getSecondCircuit() const { return findCircuit("two"); }
  float getWireValue() const { return record_.wireValue; }
  float getLength() const;  // metres, along the points

  bool canContainType(uint32_t type) const override { return type == TypeCode::wirePoint; }
  using SmartPart::removeChild;
  // Null where only two points are left. To change its place, a point is taken out as an object.
  std::unique_ptr<PRJTransfObj> removeChild(const zynserial& serial) override;
  void accept(ZYNVisitor& visitor) override;
  ZYNDoubleBox getLocalBoundingBox() override { return boxOf(userChildren()); }
  ZYNDoubleBox getGlobalBounds() override { return getGlobalBox(); }
  std::ostream& print(std::ostream& stream) const override { return PRJComposite::print(stream); }

 protected:
  void makePrimitives() override {}
  void writeReferences(WireRecord& record) const override;

 private:
  PRJCircuitP* findCircuit(AttachFace end) const;
  void attachCircuits(PRJCircuitP* first, PRJCircuitP* second);
  void forgetSettingsWithoutCircuit();
};
