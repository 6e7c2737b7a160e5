#include "attributes/PRJTECThermalP.h"

PRJTECThermalP::PRJTECThermalP(const TECThermalRecord& record)
    : PRJThermalP([] {
        ThermalAttributeRecord base;
        return makeBaseRecord(base);
      }()),
      tecData_(record) {
  tecData_.identity = getIdentity();
}
