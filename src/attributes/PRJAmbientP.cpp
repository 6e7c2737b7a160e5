/*
 * Implements an attribute that consists of a record of ambient conditions and two transients, one
 * for the ambient and one for the radiant side. Transients come in as pointers and go out as
 * identities, which writeReferences puts into a record. The exchange method links the record to
 * the fields of an AmbientDataSet, where a single concentration field stands for whichever species
 * shownSpecies_ selects. Comparison and printing read the same record and transients.
 */
#include "attributes/PRJAmbientP.h"

#include <algorithm>
#include <ostream>

#include "attributes/AttributeDump.h"
#include "attributes/PRJTransientP.h"
#include "base/NearlyEqual.h"
#include "data/Exchange.h"
#include "datasets/AmbientDataSet.h"
#include "records/RecordExchange.h"

using zyndata::Access;

PRJAmbientP::PRJAmbientP(const AmbientAttributeRecord& record, PRJTransientP* ambient, PRJTransientP* radiant)
    : RecordAttribute(record) {
  // The same word is handed to exchangeAttached for both transients, so change them together.
  attachments().addKey("transient");
  setAmbientTransient(ambient);
  setRadiantTransient(radiant);
}

void PRJAmbientP::setFromRecord(const AmbientAttributeRecord& record, PRJTransientP* ambient, PRJTransientP* radiant) {
  // Replaces the whole record, units and concentrations included. The transients follow from the
  // pointers, where null is passed on as it is.
  data = record;
  setAmbientTransient(ambient);
  setRadiantTransient(radiant);
}

void PRJAmbientP::writeReferences(AmbientAttributeRecord& record) const {
  // Uses the transients attached now, which may differ from those the record once named.
  record.ambientTransient = identityOf(getAmbientTransient());
  record.radiantTransient = identityOf(getRadiantTransient());
}

void PRJAmbientP::collectTransients(std::vector<PRJTransientP*>& transients) const {
  for (PRJTransientP* const transient : {getAmbientTransient(), getRadiantTransient()}) {
    // A transient that serves both sides is added twice.
    if (transient) transients.push_back(transient);
  }
}

// Numbers may differ within the tolerance of nearlyEqual, but the concentrations must also agree
// in count. The transients must be the same objects, not just equal ones. Units and shownSpecies_
// do not take part.
bool PRJAmbientP::isEqual(const PRJAmbientP& other) const {
  const AmbientAttributeRecord &a = data, &b = other.data;
  return a.solarActive == b.solarActive &&
         allNearlyEqual({{a.temperature, b.temperature},
                         {a.heatTransferCoefficient, b.heatTransferCoefficient},
                         {a.radiantTemperature, b.radiantTemperature},
                         {a.wind[0].value, b.wind[0].value},
                         {a.wind[1].value, b.wind[1].value},
                         {a.wind[2].value, b.wind[2].value},
                         {a.turbulentKineticEnergy, b.turbulentKineticEnergy},
                         {a.turbulentDissipation, b.turbulentDissipation},
                         {a.pressure, b.pressure}}) &&
         std::ranges::equal(a.concentrations, b.concentrations, nearlyEqual) &&
         getAmbientTransient() == other.getAmbientTransient() && getRadiantTransient() == other.getRadiantTransient();
}

void PRJAmbientP::exchangeRecords(RecordExchange& x) { x("shownSpecies", shownSpecies_); }

void PRJAmbientP::showEach(const std::function<void()>& look) {
  showEachOf(shownSpecies_, placesOfValues(data.concentrations), look);
}

// Callers have to test for null, since shownSpecies_ can lie past the end, for instance when there
// are no concentrations.
float* PRJAmbientP::findConcentration(uint32_t index) {
  return index < data.concentrations.size() ? &data.concentrations[index] : nullptr;
}

void PRJAmbientP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  // Any other kind of data set skips this block and goes to the base class alone.
  if (auto* const set = dynamic_cast<zyndata::AmbientDataSet*>(&all)) {
    x(set->pressureUnit, data.pressureUnit);
    x(set->gaugePressure, data.pressure);
    // One unit field serves two temperatures: it reads the unit of the ambient one and writes a
    // new unit to both, so that they do not drift apart.
    x(set->temperatureUnit,
      Access{[this] { return data.temperatureUnit; },
             [this](uint32_t unit) { data.temperatureUnit = data.radiantTemperatureUnit = unit; }});
    x(set->ambientTemperature, data.temperature);
    x(set->radiantTemperature, data.radiantTemperature);
    x(set->turbulentKineticEnergy, data.turbulentKineticEnergy);
    x(set->specificEnergyUnit, data.turbulentKineticEnergyUnit);
    x(set->turbulentDissipationRate, data.turbulentDissipation);
    x(set->specificPowerUnit, data.turbulentDissipationUnit);
    x(set->htcUnit, data.heatTransferCoefficientUnit);
    x(set->heatTransferCoefficient, data.heatTransferCoefficient);
    // Likewise one unit for the wind, read from the first component and written to all three.
    x(set->velocityUnit, Access{[this] { return data.wind[0].unit; },
                                [this](uint32_t unit) {
                                  for (auto& component : data.wind) component.unit = unit;
                                }});
    for (int i = 0; i < 3; ++i) x(set->externalVelocity[i], data.wind[i].value);
    exchangeAttached(x, set->radiantTransient, "transient", "radproperty");
    exchangeAttached(x, set->ambientTransient, "transient", "ambproperty");

    // Has to come before the concentration, whose setter writes to the species selected at that
    // moment. When the sheet changes from species 0 to 2 and brings the value 0.5, shownSpecies_
    // becomes 2 first and 0.5 lands in concentrations[2]; the other way round it would overwrite
    // species 0.
    x(set->concentrationName, shownSpecies_);
    x(set->concentrationUnit, data.concentrationUnit);
    x(set->ambientConcentration,
      Access{[this, set] {  // of the species on offer, which the sheet shows in place of one that is gone
               // Until the name field has a value, shownSpecies_ decides; after that its current
               // code does, so that the number fits the name beside it. A species that is not
               // there reads as 0.
               const bool isLoaded = set->concentrationName.hasValue();
               const float* const value =
                   findConcentration(isLoaded ? set->concentrationName.getCurrentCode() : shownSpecies_);
               return value ? *value : 0;
             },
             [this](float value) {
               float* const shown = findConcentration(shownSpecies_);
               if (shown) *shown = value;
               // False when the selected species does not exist and nothing was written.
               return shown != nullptr;
             }});
    x(*set, data.concentrations);  // last: undo gives back those of all species
  }
  PRJProperty::exchange(x, all);
}

std::ostream& PRJAmbientP::print(std::ostream& stream) const {
  AttributeDump dump(stream, *this);
  dump.value(1, "Pressure", data.pressure, data.pressureUnit);
  dump.value(1, "Temperature", data.temperature, data.temperatureUnit);
  dump.value(1, "TurbKE", data.turbulentKineticEnergy, data.turbulentKineticEnergyUnit);
  dump.value(1, "TurbDiss", data.turbulentDissipation, data.turbulentDissipationUnit);
  dump.value(1, "HTC", data.heatTransferCoefficient, data.heatTransferCoefficientUnit);
  constexpr const char* winds[] = {"X-dir Wind", "Y-dir Wind", "Z-dir Wind"};
  for (int i = 0; i < 3; ++i) dump.value(1, winds[i], data.wind[i].value, data.wind[i].unit);
  // One entry for each species, all in the shared unit; an empty list prints nothing.
  for (const float value : data.concentrations) dump.value(1, "Concentration", value, data.concentrationUnit);
  dump.value(1, "Radiant Temperature", data.radiantTemperature, data.radiantTemperatureUnit);
  stream << " Solar active : " << data.solarActive << '\n';
  const struct {
    const PRJTransientP* transient;
    const char* missing;
  } transients[] = {{getAmbientTransient(), "    No Ambient Transient\n"},
                    {getRadiantTransient(), "    No Radiant Transient\n"}};
  // The ambient transient comes first. Each is either dumped in full or replaced by its own
  // message, so the output shows which of the two is absent.
  for (const auto& [transient, missing] : transients) {
    if (transient) {
      transient->dump(stream);
    } else {
      stream << missing;
    }
  }
  return stream;
}
