// One element of an electromagnetic circuit, between two of its nodes. It belongs to its circuit, and can vary in time.
#pragma once

#include <cstddef>
#include <cstdint>
#include <tuple>

#include "attributes/VaryingAttribute.h"
#include "records/ElectromagneticAttributeRecords.h"

class PRJCircuitElementP
    : public VaryingAttribute<PRJCircuitElementP, CircuitElementAttributeRecord, AttributeType::circuitElement,
                              &ZYNVisitor::visitPRJCircuitElementP> {
 public:
  using VaryingAttribute::VaryingAttribute;
  static uint32_t startMask(const CircuitElementAttributeRecord&) { return emAnalysis; }

  uint32_t getNodeA() const { return data.nodeA; }
  uint32_t getNodeB() const { return data.nodeB; }
  uint32_t getElementKind() const { return data.elementKind; }
  void setNodeA(uint32_t node) { data.nodeA = node; }
  void setNodeB(uint32_t node) { data.nodeB = node; }
  void setElementKind(uint32_t kind) { data.elementKind = kind; }

  // Four values, counted from 0, each with a word that goes with it.
  float getValue(std::size_t i) const { return data.values.at(i); }
  uint32_t getValueWord(std::size_t i) const { return data.valueWords.at(i); }
  void setValue(std::size_t i, float value) { data.values.at(i) = value; }
  void setValueWord(std::size_t i, uint32_t word) { data.valueWords.at(i) = word; }

  // The very same values. Transients count where both have one, words of values never.
  bool isEqual(const PRJCircuitElementP& other) const {
    const auto values = [](const CircuitElementAttributeRecord& r) {
      return std::tie(r.nodeA, r.nodeB, r.elementKind, r.extraWord, r.values);
    };
    return this == &other || (values(data) == values(other.data) && variesAlike(other));
  }
};
