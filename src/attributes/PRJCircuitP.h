// An electromagnetic circuit: elements between numbered nodes. Wires carry it at their ends.
#pragma once

#include <cstdint>
#include <vector>

#include "attributes/OwnedAttributes.h"
#include "attributes/PRJCircuitElementP.h"
#include "attributes/RecordAttribute.h"
#include "records/ElectromagneticAttributeRecords.h"

class PRJCircuitP : public RecordAttribute<PRJCircuitP, CircuitAttributeRecord, AttributeType::circuit,
                                           &ZYNVisitor::visitPRJCircuitP> {
 public:
  using RecordAttribute::RecordAttribute;
  static uint32_t startMask(const CircuitAttributeRecord&) { return emAnalysis; }

  void accept(ZYNVisitor& visitor) override;
  bool isEqual(const PRJCircuitP& other) const;  // the elements do not count
  void exchangeRecords(RecordExchange& x) override;
  void replaceUses(const ReplaceUse& replace) override;  // the transients of its elements

  PRJCircuitElementP* getElement(int i) const;  // null when there is none
  CircuitElementAttributeRecord& getElementRecord(int i,
                                                  CircuitElementAttributeRecord& record) const;  // stays as it was
  bool hasElement(const CircuitElementAttributeRecord& record) const;                            // of the same values
  void addElement(CircuitElementAttributeRecord& record, PRJTransientP* transient);  // gives the record its serial
  bool removeElement(const ZYNSerial& serial) { return elements_.remove(serial) != nullptr; }
  std::vector<int32_t> getNodeNumbers() const;  // of all elements, each once, ascending

 private:
  OwnedAttributes<PRJCircuitElementP> elements_;
};
