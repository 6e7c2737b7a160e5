// What a cooling unit says of its air, its capacity and how it holds a temperature, alone or with the others of its
// group.
#pragma once

#include "attributes/ChartOwner.h"
#include "attributes/PRJRecircDevBaseP.h"

class PRJCRACUnitP : public RecircAttribute<PRJCRACUnitP, CRACUnitRecord, &ZYNVisitor::visitPRJCRACUnitP> {
 public:
  enum FlowType : uint32_t { byTemperature = 4, byGroupTemperature = 5 };  // beside those of all devices
  using RecircAttribute::RecircAttribute;

  uint32_t getThermalType() const override { return 4; }
  float getPower() const override { return data.cooling.capacity; }
  float getRequestedPower() const { return data.cooling.requestedPower; }
  void setRequestedPower(float power) { data.cooling.requestedPower = power; }

  // What the unit can cool over the temperature of the air that returns to it. A point takes the place of those at its
  // temperature.
  std::size_t getCapacityPointCount() const { return capacityCurve_.size(); }
  CurvePoint getCapacityPoint(std::size_t index) const { return capacityCurve_.at(index); }  // (0, 0): none
  CurvePoint findCapacityPoint(float temperature) const { return capacityCurve_.find(temperature); }
  void addCapacityPoint(CurvePoint point) { capacityCurve_.addAll({&point, 1}); }
  void applyCapacityCurveDataSet(const zyndata::CurveDataSet& next, zyndata::CurveDataSet& previous) {
    applyChart(next, previous, capacityCurve_);
  }
  void removeCapacityPointAt(std::size_t index);  // nothing where there is none
  void removeCapacityPointsAt(float temperature) { capacityCurve_.removeAtX(temperature); }

  // For programs: units of one group that hold a temperature together have to agree in it, and in their flow of air.
  bool isGroupCompatible(const PRJCRACUnitP& other) const;
  bool getCRACGroupIdentity(EntityRecord& group) const;  // of a unit that does so; else false, and no change
  bool isGroupSettingValid() const;                      // whether a unit of a group may run as this one does

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;
  void fillCurveDataSet(zyndata::DataSet& set) const override;

 private:
  const EntityRecord& getCRACGroup() const { return getGroup(GroupKind::cooler); }
  bool isInGroup() const { return getCRACGroup().serial != zynserial{}; }

  OrderedCurve capacityCurve_;
};
