/*
 * Ties the record of a fixed flow to its data sheet and to a text dump. In exchange each row pairs
 * a sheet field with a record field and the kind of change it counts as. print reads the same
 * record, and takes the aisle groups from getGroup.
 */
#include "attributes/PRJFixedFlowP.h"

#include <ostream>

#include "attributes/AttributeDump.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/FixedFlowDataSet.h"

// Both ranges include their ends: 12 and 84 are specified, 13 and 83 are not.
bool PRJFixedFlowP::isSpecifiedVariable(int variable) {
  return (variable >= 5 && variable <= 12) || (variable >= 84 && variable <= 93);
}

void PRJFixedFlowP::setAmbient(const PRJEntity* ambient) { data.ambient = identityOf(ambient); }

void PRJFixedFlowP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  auto* const set = dynamic_cast<zyndata::FixedFlowDataSet*>(&all);
  // A sheet of another type leaves the record untouched.
  if (!set) return;
  using enum zyndata::Change;
  x(set->fixedFlowType, data.flowType, parameter);
  x(set->normalVelocity, data.flowSpeed, parameter);
  x(set->velocityUnit, data.flowSpeedUnit, parameter);
  x(set->volumeFlowRate, data.flowRate, parameter);
  x(set->volRateUnit, data.flowRateUnit, parameter);
  x(set->freeAreaRatio, data.freeAreaRatio, parameter);
  x(set->fixedFlowAngle, data.flowDirection, parameter);
  // The order has to stay X, Y, Z, since getDirectionVector reads direction[0] to direction[2] as
  // x, y and z.
  zyndata::Number* const components[] = {&set->flowAngleX0N, &set->flowAngleY0N, &set->flowAngleZ0N};
  for (int i = 0; i < 3; ++i) x(*components[i], data.direction[i], parameter);
  // The one row that counts as a change of geometry; the others are parameters.
  x(set->fixedFlowDirectionType, data.flowDir, geometry);
  x(set->transparentToSolar, data.transparentToSolar, parameter);
}

std::ostream& PRJFixedFlowP::print(std::ostream& stream) const {
  AttributeDump dump(stream, *this);
  dump.line(1, "FlowType", data.flowType);
  dump.line(1, "FlowDir", data.flowDir);
  // Rate and speed are written as stored, whatever the flow type. With type 0 and a stored speed
  // of 2, this shows 2 where getFlowSpeed gives 0.
  dump.value(1, "FlowRate", data.flowRate, data.flowRateUnit);
  dump.value(1, "FlowSpeed", data.flowSpeed, data.flowSpeedUnit);
  stream << '\n';
  dump.flowDirection(data.flowDirection == 1, getDirectionVector());
  stream << '\n';
  dump.value(1, "TurbKE", data.turbKE, data.turbKEUnit);
  dump.value(1, "TurbDiss", data.turbDiss, data.turbDissUnit);
  dump.value(1, "SupplyTemperature", data.supplyTemperature, data.supplyTemperatureUnit);
  dump.line(1, "FreeAreaRatio", data.freeAreaRatio);
  stream << "Ambient=" << data.ambient.getName() << '\n'
         << "Cold Aisle Group=" << getGroup(GroupKind::coldAisle).getName() << '\n'
         << "Hot Aisle Group=" << getGroup(GroupKind::hotAisle).getName() << '\n'
         << "Cold Aisle Sub Group=" << getGroup(GroupKind::coldAisleSub).getName() << '\n'
         << "Hot Aisle Sub Group=" << getGroup(GroupKind::hotAisleSub).getName() << '\n';
  dump.rule();
  return stream;
}
