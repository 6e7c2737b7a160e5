// The thermal attribute of one side of a thermo-electric cooler, which makes and keeps it. To others it is the built-in
// conducting attribute; the thermal model that it reports tells the side, and the cooler's ratings travel with it.
#pragma once

#include <memory>

#include "attributes/PRJThermalP.h"
#include "records/TECThermalRecord.h"

class PRJTECThermalP : public PRJThermalP {
 public:
  explicit PRJTECThermalP(const TECThermalRecord& record);
  PRJTECThermalP(const PRJTECThermalP& other) : PRJTECThermalP(other.tecData_) {}  // under a serial of its own

  static ThermalAttributeRecord& makeBaseRecord(ThermalAttributeRecord& record) {
    return initThermalRecord(record, conductingName);
  }

  std::unique_ptr<PRJTECThermalP> copy() const { return std::make_unique<PRJTECThermalP>(*this); }
  std::unique_ptr<Interface::IProperty> clone() const override { return copy(); }

  void setTECRecord(const TECThermalRecord& record);  // serial and name stay
  // With the attribute's own identity.
  const TECThermalRecord& getTECRecord() const { return tecData_; }
  uint32_t getThermalModel() const override { return tecData_.side; }

 private:
  TECThermalRecord tecData_;
};
