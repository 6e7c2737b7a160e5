/*
 * Changes values of recirculation devices and networks in the tree, each reached by a serial.
 * Curve points and network values are handed as a change to onObject. The two methods for solver
 * results take the serial of a child, climb to the device that is its parent and go through
 * replaceValue, which leaves the project unmarked when the value is already there.
 */
#include "model/operations/PartParameters.h"

#include "base/NearlyEqual.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkNode.h"
#include "smartparts/GOCRACUnit.h"
#include "smartparts/GOExtractRectangle.h"

namespace {

// Handed to onObject, so that an object of another class sets no status.
constexpr uint32_t silent = ProjectStatus::none;

}  // namespace

// Recirculation devices

int PartParameters::addFanCurvePoint(const zynserial& serial, CurvePoint point) {
  return onObject<GORecircDevBase>(
      serial, [&](auto& device) { device.addFanCurvePoint(point); }, silent);
}

int PartParameters::addCRACCapacityPoint(const zynserial& serial, CurvePoint point) {
  return onObject<GOCRACUnit>(
      serial, [&](auto& unit) { unit.getRecircAttribute().addCapacityPoint(point); }, silent);
}

template <class Part>
int PartParameters::replaceValue(Part& part, float present, float value, void (Part::*set)(float)) {
  // Solver results that repeat must not mark the project as modified; 1 still reports success.
  if (nearlyEqual(present, value)) return 1;
  state.modified = 1;
  (part.*set)(value);
  return 1;
}

int PartParameters::setOperatingPressure(const zynserial& serial, float pressure) {
  PRJTransfObj* const object = findObject(serial);
  if (!object) return 0;
  // Of the device's children only the extract is accepted here; setCRACUnitValue below tests no
  // type.
  if (object->getTypeCode() != TypeCode::extract) return state.fail(ProjectStatus::missing);
  auto* const device = dynamic_cast<GORecircDevBase*>(object->getParent());
  if (!device) return 0;
  return replaceValue(*device, device->getOperatingPressure(), pressure, &GORecircDevBase::setOperatingPressure);
}

int PartParameters::setCRACUnitValue(const zynserial& serial, float power) {
  PRJTransfObj* const object = findObject(serial);
  if (!object) return 0;
  if (!dynamic_cast<GORecircDevBase*>(object->getParent())) return state.fail(ProjectStatus::missing);
  // A recirculation device that is no cooling unit gives 0 without a status.
  auto* const unit = dynamic_cast<GOCRACUnit*>(object->getParent());
  if (!unit) return 0;
  PRJCRACUnitP& air = unit->getRecircAttribute();
  return replaceValue(air, air.getRequestedPower(), power, &PRJCRACUnitP::setRequestedPower);
}

// Networks

int PartParameters::setNetworkNodeValue(const zynserial& serial, uint32_t mode, double value) {
  constexpr uint32_t fixed = 1;
  // The result of clearing is cast to void so that both branches have one type; the value is
  // ignored unless the mode is 1.
  return onObject<PRJNetworkNode>(
      serial, [&](auto& node) -> void { mode == fixed ? node.setFixedValue(value) : void(node.clearFixedValue()); },
      silent);
}

int PartParameters::addNetworkAssemblyNodePair(const zynserial& serial, const NodeIdLink& pair) {
  return onObject<PRJNetworkAssembly>(
      serial, [&](auto& network) { return network.addNodePair(pair); }, silent);
}

int PartParameters::setNetworkAssemblyFirstOption(const zynserial& serial, uint32_t value) {
  return onObject<PRJNetworkAssembly>(
      serial, [&](auto& network) { network.setCapacitanceUnit(value); }, silent);
}

int PartParameters::setNetworkAssemblySecondOption(const zynserial& serial, uint32_t value) {
  return onObject<PRJNetworkAssembly>(
      serial, [&](auto& network) { network.setResistanceUnit(value); }, silent);
}
