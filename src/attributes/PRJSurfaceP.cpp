/*
 * Keeps the finish of a surface in its record and converts where the outside sees it differently.
 * The colour lies in the record as an index and three components, and construction,
 * `setFromRecord` and the exchange all write it through `setColour`. The two display fractions
 * pass through the exchange as percentages, while comparison and printing use them as stored.
 */
#include "attributes/PRJSurfaceP.h"

#include <ostream>

#include "attributes/AttributeDump.h"
#include "base/NearlyEqual.h"
#include "data/Exchange.h"
#include "hostdata/SurfaceDataSet.h"

namespace {

// The index that marks a record without a colour; the constructor tests for it.
constexpr int noColour = -1;

// The sheet shows a fraction as a percentage.
auto percentage(float& fraction) {
  // The accessor keeps a reference to the fraction, which must outlive it; here that is a field of
  // the attribute's own record. A stored 0.25 is shown as 25, and a typed 40 is stored as 0.4.
  return zyndata::Access{[&fraction] { return fraction * 100.0; },
                         [&fraction](double percent) { fraction = static_cast<float>(percent / 100); }};
}

}  // namespace

PRJSurfaceP::PRJSurfaceP(const SurfaceAttributeRecord& record) : RecordAttribute(record) {
  // An index of -1 gives black with index -1, whatever components the record brought. The base is
  // built before this body runs, so `getColour` reads the new record and any other colour is kept.
  setColour(record.colourIndex == noColour ? Colour(noColour, 0, 0, 0) : getColour());
}

void PRJSurfaceP::setFromRecord(const SurfaceAttributeRecord& record) {
  // The old colour has to be taken before the base takes over the new record, because `getColour`
  // reads from `data`. The new components and index are then merged into this copy.
  Colour colour = getColour();
  colour.setRGB(record.red, record.green, record.blue);
  colour.setIndex(record.colourIndex);
  RecordAttribute::setFromRecord(record);
  // Must come after the base call, which brings in the record's own colour fields; in the other
  // order the merged colour would be lost.
  setColour(colour);
}

void PRJSurfaceP::setColour(const Colour& colour) {
  data.red = colour.getRed();
  data.green = colour.getGreen();
  data.blue = colour.getBlue();
  data.colourIndex = colour.getIndex();
}

bool PRJSurfaceP::isEqual(const PRJSurfaceP& other) const {
  const SurfaceAttributeRecord &a = data, &b = other.data;
  // The numbers are compared through `allNearlyEqual`, but the colour by its own equality. The
  // display values take part too, so two finishes that differ only in how they look are not equal.
  return allNearlyEqual({{a.roughnessHeight, b.roughnessHeight},
                         {a.rSurfFluid, b.rSurfFluid},
                         {a.rSurfSolid, b.rSurfSolid},
                         {a.areaFactor, b.areaFactor},
                         {a.emissivity, b.emissivity},
                         {a.displayAbsorptivity, b.displayAbsorptivity},
                         {a.displayReflectivity, b.displayReflectivity},
                         {a.solarReflectivity, b.solarReflectivity},
                         {a.electricalResistance, b.electricalResistance}}) &&
         getColour() == other.getColour();
}

void PRJSurfaceP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::SurfaceDataSet*>(&all)) {
    x(set->roughnessHeightUnit, data.roughnessHeightUnit);
    x(set->roughnessHeight, data.roughnessHeight);
    x(set->surfaceResistanceUnit, data.surfaceResistanceUnit);
    x(set->rSurfFluid, data.rSurfFluid);
    x(set->rSurfSolid, data.rSurfSolid);
    x(set->emissivity, data.emissivity);
    x(set->areaFactor, data.areaFactor);
    x(set->solarReflectivity, data.solarReflectivity);
    x(set->electricalResistanceUnit, data.electricalResistanceUnit);
    x(set->electricalResistance, data.electricalResistance);
    // The record has no `Colour` that a row could refer to, only four separate fields, so reading
    // assembles one and writing takes it apart.
    x(set->colour,
      zyndata::Access{[this] { return getColour(); }, [this](const Colour& colour) { setColour(colour); }});
    x(set->displayReflectivity, percentage(data.displayReflectivity));
    x(set->displayAbsorptivity, percentage(data.displayAbsorptivity));
  }
  // Runs for each data set, also when the cast above gave null, so the part common to all
  // attributes is exchanged either way.
  PRJProperty::exchange(x, all);
}

std::ostream& PRJSurfaceP::print(std::ostream& stream) const {
  AttributeDump dump(stream, *this);
  // Writes a value without a unit. The parameter is generic because floats, a double and the
  // colour components all pass through it.
  const auto line = [&](std::string_view name, auto value) { dump.label(1, name) << " = " << value << '\n'; };
  dump.value(1, "RoughnessHeight", data.roughnessHeight, data.roughnessHeightUnit);
  dump.value(1, "RSurfFluid", data.rSurfFluid, data.surfaceResistanceUnit);
  dump.value(1, "RSurfSolid", data.rSurfSolid, data.rSurfSolidUnit);
  stream << '\n';
  line("AreaFactor", data.areaFactor);
  line("Emissivity", data.emissivity);
  stream << '\n';
  line("Display-Absorptivity", data.displayAbsorptivity);
  line("Display-Reflectivity", data.displayReflectivity);
  line("Solar Reflectivity", data.solarReflectivity);
  line("Electrical Resistance", data.electricalResistance);
  stream << '\n';
  line("Colour R", data.red);
  line("Colour G", data.green);
  line("Colour B", data.blue);
  dump.rule();
  return stream;
}
