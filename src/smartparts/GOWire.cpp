/*
 * Keeps a wire's circuits as attachments named "one" and "two", and its course as an ordered list
 * of child points. Circuits are looked up among the attachments when needed, so the record's
 * references are written from there. The length and the limit on removing points both work on the
 * children.
 */
#include "smartparts/GOWire.h"

#include "attributes/PRJCircuitP.h"

GOWire::GOWire(const ObjectRecord& object, const WireRecord& record, PRJCircuitP* first, PRJCircuitP* second)
    : SmartPart(object, record) {
  attachCircuits(first, second);
  // Must follow the attaching: it looks the circuits up, and would otherwise clear both settings.
  forgetSettingsWithoutCircuit();
}

GOWire::GOWire(const GOWire& other) : SmartPart(other) { forgetSettingsWithoutCircuit(); }

void GOWire::setFromRecord(const WireRecord& record, PRJCircuitP* first, PRJCircuitP* second) {
  SmartPart::setFromRecord(record);
  attachCircuits(first, second);
  setOwnerSerial(ZYNSerial(record.identity.serial));
}

PRJCircuitP* GOWire::findCircuit(AttachFace end) const {
  return dynamic_cast<PRJCircuitP*>(attachments().find("circuit", end));
}

void GOWire::attachCircuits(PRJCircuitP* first, PRJCircuitP* second) {
  attachments().attach(first, "circuit", "one");
  attachments().attach(second, "circuit", "two");
}

void GOWire::forgetSettingsWithoutCircuit() {
  if (!getFirstCircuit()) record_.firstCircuitSetting = 0;
  if (!getSecondCircuit()) record_.secondCircuitSetting = 0;
}

void GOWire::writeReferences(WireRecord& record) const {
  record.firstCircuit = identityOf(getFirstCircuit());
  record.secondCircuit = identityOf(getSecondCircuit());
}

// Adds the straight distances between neighbours: (0,0,0), (3,4,0), (3,4,2) give 5 + 2 = 7. Fewer
// than two points give 0.
float GOWire::getLength() const {
  float length = 0;
  for (std::size_t i = 1; i < userChildren().size(); ++i) {
    const Vector3D from = userChildren()[i - 1]->getRelativeOrigin(), to = userChildren()[i]->getRelativeOrigin();
    length += static_cast<float>((to - from).length());
  }
  return length;
}

std::unique_ptr<PRJTransfObj> GOWire::removeChild(const zynserial& serial) {
  return userChildren().size() > 2 ? SmartPart::removeChild(serial) : nullptr;
}

void GOWire::accept(ZYNVisitor& visitor) {
  visitor.visitGOWire(*this);
  // In modes 0 and 1 the points are not visited, but leaveEntity still follows.
  if (const uint32_t mode = visitor.getTraversalMode(); mode != 0 && mode != 1) {
    for (std::size_t i = 0; i < userChildren().size(); ++i) userChildren()[i]->accept(visitor);
  }
  visitor.leaveEntity(*this);
}
