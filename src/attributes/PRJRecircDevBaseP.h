// What racks, cooling units and other recirculation devices say of their air: the base of the attributes that they keep
// for themselves. It needs no kind of device, so whoever edits a flow, a fan curve or a group finds all of it here.
// Each kind is its record with a few questions:
//
//   class PRJRackP : public RecircAttribute<PRJRackP, RackRecord, &ZYNVisitor::visitPRJRackP> { ... };
#pragma once

#include <iosfwd>

#include "attributes/FanCurve.h"
#include "attributes/GroupIdentities.h"
#include "attributes/PartAttribute.h"
#include "records/RecirculationRecords.h"

class PRJRecircDevBaseP : public PRJProperty, public FanCurve, public GroupIdentities {
 public:
  explicit PRJRecircDevBaseP(const EntityRecord& identity) : PRJProperty(identity) {}

  uint32_t getFlowType() const { return shared().flowType; }
  float getVolumeFlowRate() const { return shared().volumeFlowRate; }
  float getFlowRate() const;  // the same; 0 unless flow or fan say how much air there is
  float getPressure() const { return shared().pressure; }
  float getOperatingPressure() const { return shared().operatingPressure; }
  void setOperatingPressure(float pressure) { shared().operatingPressure = pressure; }
  bool hasThermostat() const { return shared().thermostatTransientOnly != 0; }

  virtual uint32_t getThermalType() const = 0;  // what it does to the air's temperature
  virtual float getTemperatureRise() const { return 0; }

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override { exchangeCurve(x); }
  virtual void fillCurveDataSet(zyndata::DataSet& set) const;  // nothing but a chart of the device's
  std::ostream& print(std::ostream& stream) const override;

 protected:
  using R = RecirculationRecord;
  static constexpr std::tuple sharedFields{&R::flowType,         &R::volumeFlowRate,          &R::volumeFlowRateUnit,
                                           &R::secondSensorUnit, &R::thermostatTransientOnly, &R::pressure,
                                           &R::pressureUnit,     &R::operatingPressure};
  bool runsByCurve() const { return getFlowType() == 3; }

  virtual RecirculationRecord& shared() = 0;
  const RecirculationRecord& shared() const { return const_cast<PRJRecircDevBaseP*>(this)->shared(); }
  Ends curveEnds() override { return {shared().volumeFlowRate, shared().pressure}; }
};

// Of a record, the attribute has what all devices share and all that the kind adds.
template <class Self, class Record, auto Visit>
class RecircAttribute : public PartAttribute<Self, Record, Visit, PRJRecircDevBaseP> {
  using Attribute = PartAttribute<Self, Record, Visit, PRJRecircDevBaseP>;

 public:
  static constexpr auto own = std::tuple_cat(PRJRecircDevBaseP::sharedFields, Record::parts);

  explicit RecircAttribute(const Record& record) : Attribute(record) { this->startCurve(); }
  void setFromRecord(const Record& record) {
    Attribute::setFromRecord(record);
    if (this->runsByCurve()) this->followValues();
  }

 protected:
  RecirculationRecord& shared() override { return this->data; }
};
