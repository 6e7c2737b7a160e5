/*
 * Exchanges with the sheet what recirculation devices share: flow type, flow, pressure, their
 * units and the fan curve. The numbers lie in the record of each kind of device and are reached
 * through `shared()`, while the curve is a member beside them.
 */
#include "attributes/PRJRecircDevBaseP.h"

#include "attributes/AttributeDump.h"
#include "attributes/ChartOwner.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/RecircBaseDataSet.h"

using zyndata::Access;

float PRJRecircDevBaseP::getFlowRate() const {
  // Type 1 gives 0 even where the record holds a flow of 5; `getVolumeFlowRate` still tells the 5.
  const uint32_t type = getFlowType();
  return type == 0 || type == 2 || type == 3 ? getVolumeFlowRate() : 0;
}

void PRJRecircDevBaseP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  auto* const set = dynamic_cast<zyndata::RecircBaseDataSet*>(&all);
  if (!set) return;
  using enum zyndata::Change;
  RecirculationRecord& data = shared();
  const bool isUndo = set->holdsPrevious;
  x(set->getFlowType(), data.flowType, parameter);
  // A user's flow goes through `setMaximumFlow`, while an undo writes the number back as it was.
  // The pressure below does likewise.
  x(set->volumeFlowRate,
    Access{[&] { return data.volumeFlowRate; },
           [&](float flow) { isUndo ? void(data.volumeFlowRate = flow) : setMaximumFlow(flow); }},
    parameter);
  x(set->pressure,
    Access{[&] { return data.pressure; },
           [&](float pressure) { isUndo ? void(data.pressure = pressure) : setStagnationPressure(pressure); }},
    parameter);
  if (set->getModeFlag()) return;  // the short form
  x(set->pressureUnit, data.pressureUnit, parameter);
  x(set->volRateUnit, data.volumeFlowRateUnit, parameter);
  x(set->fanCurve, Access{[this] { return curve_; }, [&](const OrderedCurve& next) { takeCurve(next, isUndo); }});
}

void PRJRecircDevBaseP::fillCurveDataSet(zyndata::DataSet& set) const {
  if (auto* const chart = dynamic_cast<zyndata::FanCurveDataSet*>(&set)) {
    loadChart(*chart, shared().volumeFlowRateUnit, shared().pressureUnit, curve_);
  }
}

std::ostream& PRJRecircDevBaseP::print(std::ostream& stream) const {
  // The temporary writes all that the base prints; a kind with more to tell overrides this.
  AttributeDump(stream, *this);
  return stream;
}
