// A material in the sheet.
#include "attributes/ChartOwner.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJSurfaceP.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/EDABoardMaterialProperties.h"
#include "hostdata/MaterialDataSet.h"

using zyndata::Access;
using zyndata::Change;
using zyndata::Checked;
using zyndata::MaterialDataSet;

void PRJMaterialP::fillDataSet(zyndata::DataSet& all) {
  // A data set of another kind skips the charts and goes straight to the base class, which does
  // its own check.
  if (auto* const set = dynamic_cast<MaterialDataSet*>(&all)) {
    for (uint32_t i = 0; i < components; ++i) {
      // Makes this material the owner of each component's chart. The callback holds its own copy
      // of i and gets the material as an argument, so it depends on neither the loop variable nor
      // a captured pointer.
      setChartOwner(set->conductivity.directions[i].chart, *this, set->getAttributeResolver(),
                    [i](const PRJMaterialP& material, zyndata::CurveDataSet& chart) {
                      material.fillCurveDataSet(static_cast<Component>(i), chart);
                    });
    }
  }
  PRJProperty::fillDataSet(all);
}

void PRJMaterialP::fillCurveDataSet(Component component, zyndata::CurveDataSet& chart) const {
  // Loads the component's curve whatever its flag says, so a chart can show points while the
  // constant is in use.
  loadChart(chart, data.curveTemperatureUnit, data.conductivityUnit, getCurve(component));
}

// Pairs settings with fields, so one list serves both reading and writing. A new field needs its
// line here or in one of the helpers.
void PRJMaterialP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<MaterialDataSet*>(&all)) {
    exchangeConductivity(x, *set);
    exchangeResistivity(x, *set);
    exchangeTransparency(x, *set);
    exchangeAttached(x, set->surfaceFinish, "surfacefinish");
    x(set->specificHeatUnit, data.specificHeatUnit);
    x(set->specificHeat, data.specificHeat);
    x(set->densityUnit, data.densityUnit);
    x(set->density, data.density);
    exchangePhaseChange(x, *set);
  }
  PRJProperty::exchange(x, all);
}

void PRJMaterialP::exchangeConductivity(zyndata::Exchange& x, MaterialDataSet& set) {
  // The type goes first, so that isBiaxial(), which exchangeComponent asks, already answers for
  // the new type.
  x(set.conductivity.type, data.conductivityType);
  for (uint32_t i = 0; i < components; ++i) exchangeComponent(x, set, static_cast<Component>(i));
  x(set.conductivityUnit, data.conductivityUnit);
  x(set.curveTemperatureUnit, data.curveTemperatureUnit);
}

// In-plane and normal values are those of x and z, so from a user they count only while the material has them. Undo
// data brings everything back as it was.
void PRJMaterialP::exchangeComponent(zyndata::Exchange& x, MaterialDataSet& set, Component component) {
  zyndata::ConductivityInputProperties& direction = set.conductivity.directions[component];
  uint32_t& fromCurve = data.fromCurve[component];
  // For inPlane and normal this is the very float of alongX and alongZ, as constantOf shares the
  // slots.
  float& constant = constantOf(component);
  OrderedCurve& curve = curves_[component];
  const bool isUndo = set.holdsPrevious;
  // The comparison relies on the enum order: components before inPlane are accepted for any type,
  // inPlane and normal just for a biaxial material. A setter that returns false leaves its field
  // alone.
  const auto counts = [=, this] { return isUndo || component < inPlane || isBiaxial(); };

  x(direction.inputMethod, Access{[&] { return fromCurve; },
                                  [&](uint32_t next) {
                                    if (!counts()) return false;
                                    // Switching to a curve with fewer than two points starts it
                                    // flat at the constant held at this moment, since the
                                    // conductivity is exchanged afterwards. A chart in the same
                                    // change comes later still and replaces the seed.
                                    if (!isUndo && next == 1 && curve.size() < 2) seedCurve(component, constant);
                                    return fromCurve = next, true;
                                  }});
  x(direction.conductivity, Access{[&] { return constant; },
                                   [&](float next) {
                                     if (!counts()) return false;
                                     // Keeps y equal to x: an in-plane value of 7 goes to
                                     // directional[1] here and to directional[0] through constant.
                                     // Undo must not do this, because y has its own stored value,
                                     // which was restored earlier in the loop and would be
                                     // overwritten.
                                     if (!isUndo && component == inPlane) constantOf(alongY) = next;
                                     return constant = next, true;
                                   }});
  // An empty curve is refused, and the component keeps the points it has.
  x(direction.chart, Checked{curve, [&](const OrderedCurve& next) { return counts() && !next.empty(); }});
}

// Nothing here compares the values with one another, so a reference outside Tlow to Thigh can be
// stored. isResistivityValid and isResistivityReferenceInRange judge the set as a whole.
void PRJMaterialP::exchangeResistivity(zyndata::Exchange& x, MaterialDataSet& set) {
  zyndata::ElectricalResistivityProperties& block = set.resistivity;
  ResistivityRecord& r = data.resistivity;
  x(block.electricalResistivity, r.resistivityKind);
  x(block.resistanceUnit, r.resistivityUnit);
  x(block.coefficientUnit, r.resistivityCoeffUnit);
  // This unit lives in data itself, not in the resistivity record like the other two.
  x(block.temperatureUnit, data.resistivityTemperatureUnit);
  x(block.resistivity, r.resistivity);
  x(block.resistivityCoeff, r.resistivityCoeff);
  x(block.resistivityTref, r.resistivityTref);
  x(block.resistivityTlow, r.resistivityTlow);
  x(block.resistivityThigh, r.resistivityThigh);
}

void PRJMaterialP::exchangeTransparency(zyndata::Exchange& x, MaterialDataSet& set) {
  // The optical values are marked as changes to coefficients; the absorption unit at the end
  // carries no such mark.
  x(set.transparent, data.transparent, Change::coefficients);
  x(set.transparencyModel, data.transparencyModel, Change::coefficients);
  x(set.refractiveIndex, data.refractiveIndex, Change::coefficients);
  x(set.transmittance, data.transmittance, Change::coefficients);
  x(set.reflectance, data.reflectance, Change::coefficients);
  x(set.absorptionCoefficient, data.absorptionCoefficient, Change::coefficients);
  x(set.absorptionUnit, data.absorptionUnit);
}

void PRJMaterialP::exchangePhaseChange(zyndata::Exchange& x, MaterialDataSet& set) {
  // The values are exchanged whether or not phase change is enabled, so turning it off does not
  // drop them here.
  zyndata::PhaseChangeProperties& block = set.phaseChange;
  PhaseChangeRecord& melting = data.phaseChange;
  x(block.phaseChangeEnabled, melting.phaseChangeEnabled);
  x(block.liquidSpecificHeat, melting.liquidSpecificHeat);
  x(block.latentHeatUnit, melting.latentHeatUnit);
  x(block.latentHeat, melting.latentHeat);
  x(block.meltTemperature, melting.meltTemperature);
  x(block.bandUnit, melting.meltTemperatureBandUnit);
  x(block.meltTemperatureBand, melting.meltTemperatureBand);
}

void PRJMaterialP::fillMaterialSummary(zyndata::EDABoardMaterialProperties& summary) const {
  summary.specificHeatUnit.initValue(data.specificHeatUnit);
  summary.specificHeat.initValue(data.specificHeat);
  summary.densityUnit.initValue(data.densityUnit);
  summary.density.initValue(data.density);
  // Directions 1 and 3 give the in-plane and normal values of a biaxial material, x and z of an
  // orthotropic one, and the same number twice for an isotropic one. A component that follows a
  // curve is read at temperature 0.
  summary.inPlaneConductivity.initValue(getConductivityAt(1, 0));
  summary.normalConductivity.initValue(getConductivityAt(3, 0));
  summary.conductivityUnit.initValue(data.xConductivityUnit);
}

// Takes over units alone; changed numbers in the summary are ignored. The result tells whether any
// unit was modified.
bool PRJMaterialP::applyMaterialSummaryUnits(const zyndata::EDABoardMaterialProperties& next,
                                             zyndata::EDABoardMaterialProperties& previous) {
  const auto takeUnit = [](const zyndata::UnitEnum& unit, zyndata::UnitEnum& before, uint32_t& field) {
    uint32_t changed;
    // The variable has no value until this call succeeds, so it must not be read before the test.
    if (!unit.getModifiedValue(changed)) return false;
    // The old unit has to be saved before the next line overwrites it.
    before.setStoredValue(field);
    field = changed;
    return true;
  };
  // The three calls stand apart from the test below because joining them with || would stop at the
  // first modified unit and skip the rest.
  const bool conductivity = takeUnit(next.conductivityUnit, previous.conductivityUnit, data.xConductivityUnit);
  const bool specificHeat = takeUnit(next.specificHeatUnit, previous.specificHeatUnit, data.specificHeatUnit);
  const bool density = takeUnit(next.densityUnit, previous.densityUnit, data.densityUnit);
  if (!conductivity && !specificHeat && !density) return false;
  valuesChanged();
  return true;
}
