/*
 * Turns the stored flow of a supply opening into a direction vector and turbulence values, carries
 * it between the record and a data set, and prints it. The methods all work on the one
 * `data.flow`, so what the exchange stores there is what the getters and the dump show afterwards.
 */
#include "attributes/PRJSupplyRectangleP.h"

#include <ostream>

#include "attributes/AttributeDump.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/OpeningDataSet.h"

Vector3D PRJSupplyRectangleP::getDirectionVector() const {
  const auto& [x, y, z] = data.flow.direction;
  return {x, y, z};
}

float PRJSupplyRectangleP::getTurbulenceValue(uint32_t variable) const {
  return variable == 5 ? data.flow.turbKE : variable == 6 ? data.flow.turbDiss : 0;
}

void PRJSupplyRectangleP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  // A data set of another kind makes the pointer cast give null, and the flow then stays as it is.
  auto* const set = dynamic_cast<zyndata::SupplyDataSet*>(&all);
  if (!set) return;
  using enum zyndata::Change;
  SupplyFlow& flow = data.flow;
  x(set->freeAreaRatio, flow.freeAreaRatio, parameter);
  // The supply direction alone is passed as a geometry change. The other values count as
  // parameters, and the two units name no kind of change.
  x(set->supplyDirection, flow.supplyDirection, geometry);
  for (int i = 0; i < 3; ++i) x(set->direction[i], flow.direction[i], parameter);
  x(set->shearDirection, flow.shearDirection, parameter);
  x(set->maxVelocityLocation, flow.maxVelocityLocation, parameter);
  x(set->shearModel, flow.shearModel, parameter);
  x(set->turbulentKineticEnergy, flow.turbKE, parameter);
  x(set->specificEnergyUnit, flow.turbKEUnit);
  x(set->turbulentDissipationRate, flow.turbDiss, parameter);
  x(set->specificPowerUnit, flow.turbDissUnit);
}

std::ostream& PRJSupplyRectangleP::print(std::ostream& stream) const {
  const SupplyFlow& flow = data.flow;
  AttributeDump dump(stream, *this);
  dump.line(1, "Angle", flow.supplyDirection);
  // The components are printed only for a supply direction of 1. For any other number they stay in
  // the record but are left out here.
  if (flow.supplyDirection == 1) printVector3D(stream << "        Unit-Vector:\n", getDirectionVector());
  dump.value(1, "TurbKE", flow.turbKE, flow.turbKEUnit);
  dump.value(1, "TurbDiss", flow.turbDiss, flow.turbDissUnit);
  dump.line(1, "Free Area Ratio", flow.freeAreaRatio);
  dump.rule();
  return stream;
}
