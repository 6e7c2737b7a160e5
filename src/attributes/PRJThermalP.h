// What a solid does thermally: it conducts and has a power, is kept at a temperature, gives off a heat flow or is
// heated by a current. Objects carry it as their thermal attribute and ask it for their power. Every project has two
// built-in ones, known by their names, that never change.
#pragma once

#include <cstdint>
#include <iosfwd>
#include <string_view>
#include <vector>

#include "attributes/VaryingAttribute.h"
#include "records/ThermalAttributeRecord.h"

class PRJThermalP : public VaryingAttribute<PRJThermalP, ThermalAttributeRecord, AttributeType::thermal,
                                            &ZYNVisitor::visitPRJThermalP> {
 public:
  static constexpr const char* conductingName = "Conducting, power=0";
  static constexpr const char* nonConductingName = "Non-conducting";
  static bool isBuiltInName(std::string_view name) { return name == conductingName || name == nonConductingName; }

  using VaryingAttribute::VaryingAttribute;

  // The same values and units; the transient does not count.
  bool equalsRecord(const ThermalAttributeRecord& record) const;
  // The same thermal behaviour, with the very same transient; units do not count.
  bool isEqual(const PRJThermalP& other) const;

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  bool isValidName(std::string_view name) const override { return !isBuiltInName(name); }
  bool isBuiltIn() const override { return isBuiltInName(getName()); }
  std::ostream& print(std::ostream& stream) const override;

  uint32_t getThermalModel() const override { return data.thermalModel; }
  int getElectricalFlowDirection() const override { return static_cast<int>(data.electricalDirection); }
  // What belongs to the model: a power in W, a power per area in W/m^2, a current in A or a voltage in V; else 0.
  float getPower() const override;
  bool getFixedPower(double& power) const override;  // false, and no change, for all models but conduction
  bool hasPositiveFixedPower() const { return data.thermalModel == ThermalModel::conduction && data.totalPower > 0; }
  float getTemperature() const { return data.temperature; }
  void setPower(double power) {
    data.totalPower = static_cast<float>(power);
    valuesChanged();
  }
  uint32_t getTotalPowerUnit() const { return data.totalPowerUnit; }
  void setTotalPowerUnit(uint32_t unit) { data.totalPowerUnit = unit; }

  void detachTransient() { attachTransient(nullptr); }
  void collectAttachedAttributes(std::vector<Interface::IProperty*>& attributes) const;
};
