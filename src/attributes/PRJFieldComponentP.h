// Which components of the fields a monitor point records.
#pragma once

#include "attributes/RecordAttribute.h"
#include "records/ElectromagneticAttributeRecords.h"

// Keeps a set of component flags as a record attribute; two compare equal when their flags match
// exactly, whatever else their records hold, and startMask gives emAnalysis for each record.
class PRJFieldComponentP : public RecordAttribute<PRJFieldComponentP, FieldComponentAttributeRecord,
                                                  AttributeType::fieldComponent, &ZYNVisitor::visitPRJFieldComponentP> {
 public:
  using RecordAttribute::RecordAttribute;
  static uint32_t startMask(const FieldComponentAttributeRecord&) { return emAnalysis; }

  bool isEqual(const PRJFieldComponentP& other) const { return data.componentFlags == other.data.componentFlags; }
};
