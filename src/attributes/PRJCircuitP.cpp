/*
 * Keeps the elements of a circuit, which it owns, and passes visits, record exchange and replaced
 * transients on to them. Elements are reached by position or compared by value, and node numbers
 * are gathered from them on request.
 */
#include "attributes/PRJCircuitP.h"

#include <algorithm>

#include "records/RecordExchange.h"

void PRJCircuitP::accept(ZYNVisitor& visitor) {
  visitor.visitPRJCircuitP(*this);
  // Elements are visited only in traversal modes above 1, but the circuit is left in any mode.
  if (visitor.getTraversalMode() > 1) elements_.accept(visitor);
  visitor.leaveEntity(*this);
}

bool PRJCircuitP::isEqual(const PRJCircuitP& other) const {
  return data.circuitWord1 == other.data.circuitWord1 && data.circuitWord2 == other.data.circuitWord2;
}

PRJCircuitElementP* PRJCircuitP::getElement(int i) const {
  // A negative index has to be caught first, as the cast would turn -1 into a huge position.
  return i < 0 ? nullptr : elements_.at(static_cast<std::size_t>(i));
}

CircuitElementAttributeRecord& PRJCircuitP::getElementRecord(int i, CircuitElementAttributeRecord& record) const {
  const PRJCircuitElementP* const element = getElement(i);
  return element ? element->toRecord(record) : record;
}

bool PRJCircuitP::hasElement(const CircuitElementAttributeRecord& record) const {
  // The wanted element gets no transient, so a match rests on nodes, kind and values.
  const PRJCircuitElementP wanted(record);
  return std::ranges::any_of(elements_, [&](const auto& element) { return element->isEqual(wanted); });
}

void PRJCircuitP::addElement(CircuitElementAttributeRecord& record, PRJTransientP* transient) {
  record.identity.serial = elements_.add(std::make_unique<PRJCircuitElementP>(record, transient)).getSerial();
}

std::vector<int32_t> PRJCircuitP::getNodeNumbers() const {
  std::vector<int32_t> nodes;
  for (const auto& element : elements_) {
    for (const uint32_t node : {element->getNodeA(), element->getNodeB()}) nodes.push_back(static_cast<int32_t>(node));
  }
  std::ranges::sort(nodes);
  // Removes neighbouring repeats only, hence the sort before: 1, 2, 2, 0 becomes 0, 1, 2.
  nodes.erase(std::unique(nodes.begin(), nodes.end()), nodes.end());
  return nodes;
}

void PRJCircuitP::exchangeRecords(RecordExchange& x) {
  using Record = CircuitElementAttributeRecord;
  elements_.exchangeRecords<Record>(x, "elements", [&x](const Record& record) {
    return std::make_unique<PRJCircuitElementP>(record, dynamic_cast<PRJTransientP*>(x.find(record.transient)));
  });
}

void PRJCircuitP::replaceUses(const ReplaceUse& replace) {
  for (const auto& element : elements_) {
    element->attachTransient(dynamic_cast<PRJTransientP*>(replace(element->getTransient())));
  }
}
