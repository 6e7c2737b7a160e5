/*
 * Reads one thermal record according to its model: which field is the power, whether that power is
 * fixed, and which choices of a data set apply. Two comparisons serve different needs, one exact
 * and with units, the other tolerant and without them but with the transient. The exchange stores
 * the model first, and later rows consult that stored model to decide what they accept.
 */
#include "attributes/PRJThermalP.h"

#include <ostream>
#include <tuple>

#include "attributes/AttributeDump.h"
#include "base/NearlyEqual.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/ThermalDataSet.h"

namespace {

// Ties references and copies nothing, so the result must not outlive the record. A field that is
// missing from this list does not count in `equalsRecord`.
auto valuesAndUnits(const ThermalAttributeRecord& r) {
  return std::tie(r.thermalModel, r.temperature, r.temperatureUnit, r.powerPerArea, r.powerPerAreaUnit, r.totalPower,
                  r.totalPowerUnit, r.electricalFlowType, r.current, r.currentUnit, r.voltage, r.voltageUnit,
                  r.electricalDirection);
}

}  // namespace

// Compares exactly, so even a rounding difference tells two records apart.
bool PRJThermalP::equalsRecord(const ThermalAttributeRecord& record) const {
  return valuesAndUnits(data) == valuesAndUnits(record);
}

// Values that the model does not use count as well: two conducting attributes with different
// voltages are not equal.
bool PRJThermalP::isEqual(const PRJThermalP& other) const {
  const ThermalAttributeRecord &a = data, &b = other.data;
  return a.thermalModel == b.thermalModel && a.electricalFlowType == b.electricalFlowType &&
         a.electricalDirection == b.electricalDirection &&
         allNearlyEqual({{a.powerPerArea, b.powerPerArea},
                         {a.totalPower, b.totalPower},
                         {a.temperature, b.temperature},
                         {a.current, b.current},
                         {a.voltage, b.voltage}}) &&
         getTransient() == other.getTransient();
}

void PRJThermalP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::ThermalDataSet*>(&all)) {
    using enum zyndata::Change;
    // A fixed heat flow is given per area or in total, which `powerSpecification` chooses.
    const auto isHeatFlow = [this] {
      // Looks at the model at the moment of the call, so a row sees what the rows before it have
      // stored.
      return data.thermalModel == ThermalModel::totalPower || data.thermalModel == ThermalModel::powerPerArea;
    };
    // Turns down `powerPerArea` while the model is already a heat flow. With `totalPower` stored,
    // that value leaves the total in place, and the choice between the two forms is left to
    // `powerSpecification` below.
    x(set->thermalModel,
      zyndata::Checked{data.thermalModel,
                       [&](uint32_t model) { return model != ThermalModel::powerPerArea || !isHeatFlow(); }},
      power);
    x(set->powerAreaUnit, data.powerPerAreaUnit);
    x(set->powerArea, data.powerPerArea, power);
    x(set->powerUnit, data.totalPowerUnit);
    x(set->heatFlowPower, data.totalPower, power);
    // The same power. Of two that were typed, the one that the model shows counts.
    x(set->conductionPower,
      zyndata::Checked{data.totalPower, [&](float) { return !isHeatFlow() || !set->heatFlowPower.isModified(); }},
      power);
    x(set->temperatureUnit, data.temperatureUnit);
    x(set->fixedTemperature, data.temperature, power);
    x(set->electricalFlowType, data.electricalFlowType, power);
    // Needs the model row above it to have run. Going from conduction to a total heat flow, that
    // row can store `powerPerArea` first, and this one then changes it to `totalPower`. For a
    // model that is no heat flow the writer changes nothing and reports false.
    x(set->powerSpecification,
      zyndata::Access{[this] { return data.thermalModel; },
                      [&](uint32_t model) {
                        const bool applies = isHeatFlow();
                        if (applies) data.thermalModel = model;
                        return applies;
                      }},
      power);
    x(set->currentUnit, data.currentUnit);
    x(set->current, data.current, power);
    x(set->voltageUnit, data.voltageUnit);
    x(set->voltage, data.voltage, power);
    x(set->electricalFlowDirection, data.electricalDirection);
    exchangeAttached(x, set->transientAttribute, "transient");
  }
  PRJProperty::exchange(x, all);
}

// Conduction and a total heat flow share one field, so `setPower` changes what both return. Joule
// heating gives the current for flow type 0 and the voltage for any other type. A model without a
// case gives 0.
float PRJThermalP::getPower() const {
  switch (data.thermalModel) {
    case ThermalModel::conduction:
    case ThermalModel::totalPower:
      return data.totalPower;
    case ThermalModel::powerPerArea:
      return data.powerPerArea;
    case ThermalModel::jouleHeating:
      return data.electricalFlowType == 0 ? data.current : data.voltage;
    default:
      return 0;
  }
}

bool PRJThermalP::getFixedPower(double& power) const {
  // Narrower than `getPower`: a total heat flow of 5 gives 5 there, but false here.
  if (data.thermalModel != ThermalModel::conduction) return false;
  power = data.totalPower;
  return true;
}

void PRJThermalP::collectAttachedAttributes(std::vector<Interface::IProperty*>& attributes) const {
  // Appends to the caller's list without clearing it, and adds no null when there is no transient.
  if (PRJTransientP* const transient = getTransient()) attributes.push_back(transient);
}

std::ostream& PRJThermalP::print(std::ostream& stream) const {
  AttributeDump dump(stream, *this);
  dump.label(1, "ThermalModel = ") << data.thermalModel << '\n';
  // All three values are printed whatever the model is, so only the model line tells which of them
  // is in force.
  dump.value(2, "PowerPerArea", data.powerPerArea, data.powerPerAreaUnit);
  dump.value(2, "TotalPower", data.totalPower, data.totalPowerUnit);
  dump.value(2, "Temperature", data.temperature, data.temperatureUnit);
  stream << '\n';
  dump.transient(getTransient());
  dump.rule();
  return stream;
}
