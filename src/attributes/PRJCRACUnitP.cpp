/*
 * Decides whether cooling units of a group may run together, and carries a unit's values to and
 * from sheets, charts and records. The flow type and the group in the record data steer the group
 * rules. Sheet and record exchange both go on to the base class for what devices share, while a
 * chart is filled either here or there.
 */
#include "attributes/PRJCRACUnitP.h"

#include <tuple>

#include "attributes/ChartOwner.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "hostdata/CoolerDataSet.h"
#include "records/RecordExchange.h"

void PRJCRACUnitP::removeCapacityPointAt(std::size_t index) {
  if (index < capacityCurve_.size()) capacityCurve_.removeAt(index);
}

// Only a unit that holds its temperature by group can be incompatible, and only with a unit of the
// same group. The flow type asked is this unit's own. Both flow limits and the temperature are
// compared exactly, without tolerance.
bool PRJCRACUnitP::isGroupCompatible(const PRJCRACUnitP& other) const {
  const auto held = [](const PRJCRACUnitP& unit) {
    const CRACTemperatureControlBlock& control = unit.data.temperatureControl;
    return std::tuple(control.maximumFlowRate, control.minimumFlowRate, control.temperature);
  };
  return getFlowType() != byGroupTemperature || !(getCRACGroup() == other.getCRACGroup()) || held(*this) == held(other);
}

bool PRJCRACUnitP::getCRACGroupIdentity(EntityRecord& group) const {
  const bool sharesTemperature = getFlowType() == byGroupTemperature && isInGroup();
  if (sharesTemperature) group = getCRACGroup();
  return sharesTemperature;
}

bool PRJCRACUnitP::isGroupSettingValid() const {
  if (!isInGroup()) return true;
  // A unit in a group may not hold a temperature of its own. Types 0 and 3 need a set point
  // location, so type 3 with location 0 is refused and with location 1 accepted.
  switch (getFlowType()) {
    case byTemperature:
      return false;
    case 0:
    case 3:
      return data.unitSettings.setPointLocation != 0;
    default:
      return true;
  }
}

void PRJCRACUnitP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::CoolerDataSet*>(&all)) {
    using enum zyndata::Change;
    CRACUnitSettingsBlock& unit = data.unitSettings;
    CRACTemperatureControlBlock& control = data.temperatureControl;
    CoolingCapacity& cooling = data.cooling;
    x(set->temperatureDrop, unit.temperatureDrop, parameter);
    x(set->temperatureDropUnit, unit.temperatureDropUnit, parameter);
    x(set->maximumFlowRate, unit.maximumFlowRate, parameter);
    x(set->minimumFlowRate, unit.minimumFlowRate, parameter);
    x(set->inletTemperaturePoint, control.inletTemperaturePoint, parameter);
    x(set->groupMaximumFlowRate, control.maximumFlowRate, parameter);
    x(set->groupMinimumFlowRate, control.minimumFlowRate, parameter);
    x(set->groupTemperature, control.temperature, parameter);
    x(set->temperatureUnit, control.temperatureUnit, parameter);
    x(set->setPointLocation, unit.setPointLocation, parameter);
    x(set->setPoint, unit.setPoint, parameter);
    x(set->capacityLimit, cooling.limitType, parameter);
    x(set->coolingCapacity, cooling.capacity, parameter);
    x(set->capacityUnit, cooling.capacityUnit, parameter);
    x(set->coolingFlowRate, cooling.volumeFlowRate, parameter);
    x(set->extraValue, cooling.extraValue, parameter);
    x(set->capacityCurve, capacityCurve_);
  }
  // Stands outside the condition, so that a data set of another kind still reaches the base class.
  RecircAttribute::exchange(x, all);
}

void PRJCRACUnitP::fillCurveDataSet(zyndata::DataSet& set) const {
  if (auto* const chart = dynamic_cast<zyndata::CapacityCurveDataSet*>(&set)) {
    loadChart(*chart, data.temperatureControl.temperatureUnit, data.cooling.capacityUnit, capacityCurve_);
  } else {
    RecircAttribute::fillCurveDataSet(set);
  }
}

void PRJCRACUnitP::exchangeRecords(RecordExchange& x) {
  RecircAttribute::exchangeRecords(x);
  capacityCurve_.exchangeRecords(x, "capacityCurve");
}
