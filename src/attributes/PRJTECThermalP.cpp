/*
 * Builds a cooler side's thermal attribute on the built-in conducting record and stamps its own
 * identity on ratings it takes.
 */
#include "attributes/PRJTECThermalP.h"

PRJTECThermalP::PRJTECThermalP(const TECThermalRecord& record)
    : PRJThermalP([] {
        ThermalAttributeRecord base;
        return makeBaseRecord(base);
      }()) {
  setTECRecord(record);
}

void PRJTECThermalP::setTECRecord(const TECThermalRecord& record) {
  tecData_ = record;
  tecData_.identity = getIdentity();
}
