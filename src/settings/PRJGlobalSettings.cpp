/*
 * Keeps the record of the surroundings beside two counted references to transient attributes, and
 * carries both to and from records, the settings page and a text dump. The references decide which
 * transients are in use; the identities inside the record are only their form for exchange. The
 * page's fields are paired with the members in one place, and applying a page ends with word to
 * its listener.
 */
#include "settings/PRJGlobalSettings.h"

#include <sstream>

#include "datasets/GlobalDataSet.h"
#include "datasets/ModelSetupChangeRecord.h"
#include "model/IProperty.h"
#include "records/RecordExchange.h"
#include "settings/ModelSetupListener.h"
#include "settings/SettingsDump.h"

void PRJGlobalSettings::setRecord(const GlobalSettingsRecord& record, PRJEntity* ambientTransient,
                                  PRJEntity* radiantTransient) {
  data = record;
  ambientTransient_ = ambientTransient;
  radiantTransient_ = radiantTransient;
}

GlobalSettingsRecord& PRJGlobalSettings::getRecord(GlobalSettingsRecord& record) const {
  record = data;
  // The setters change the references alone, so the identities in the kept data may be out of date
  // and are written afresh here.
  record.ambientTransient = identityOf(ambientTransient_.get());
  record.radiantTransient = identityOf(radiantTransient_.get());
  return record;
}

void PRJGlobalSettings::exchangeRecords(RecordExchange& x) {
  GlobalSettingsRecord record;
  // When writing, the record has to be complete before it is handed over; when reading, it starts
  // with defaults and is filled by the exchange.
  if (!x.isReading()) getRecord(record);
  x("surroundings", record);
  // The entities can be looked up only now that the identities have been read.
  if (x.isReading()) setRecord(record, x.find(record.ambientTransient), x.find(record.radiantTransient));
  x.ofSheet("shownAmbientSpecies", selectedConcentration_);
}

void PRJGlobalSettings::collectTransients(std::vector<PRJEntity*>& transients) const {
  // Goes over pointers so that the counted references are not copied. An attribute used for both
  // temperatures is appended twice.
  for (const auto* const transient : {&ambientTransient_, &radiantTransient_}) {
    if (*transient) transients.push_back(transient->get());
  }
}

void PRJGlobalSettings::fillDataSet(zyndata::DataSet& set) {
  if (auto* const page = fillPage<zyndata::GlobalDataSet>(set)) page->updateConcentrationVisibility();
}

void PRJGlobalSettings::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous) {
  // Applying a page needs a record of changes, but this one is dropped on return: the caller
  // learns nothing from it.
  zyndata::ModelSetupChangeRecord nobodyAsks;
  const auto* const page = applyPage<zyndata::GlobalDataSet>(next, previous, nobodyAsks);
  if (page) tell(page->getListener(), &ModelSetupListener::globalSettingsChanged);
}

void PRJGlobalSettings::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  auto* const set = dynamic_cast<zyndata::GlobalDataSet*>(&all);
  if (!set) return;
  // The page deals in properties and the member in entities, so the two functions convert each way
  // and pass null through as null. They capture the member by reference, so that choosing on the
  // page changes it directly.
  const auto chosen = [](UseRef<PRJEntity>& transient) {
    return zyndata::Access{
        [&transient] { return transient ? transient->asProperty() : nullptr; },
        [&transient](Interface::IProperty* attribute) { transient = attribute ? &attribute->entity() : nullptr; }};
  };
  x(set->pressure, data.pressure);
  x(set->pressureUnit, data.pressureUnit);
  x(set->temperatureUnit, data.temperatureUnit);
  x(set->defaultRadiantTemperature, data.radiantTemperature);
  x(set->defaultAmbientTemperature, data.ambientTemperature);
  x(set->radiantTransient, chosen(radiantTransient_));
  x(set->ambientTransient, chosen(ambientTransient_));
  x(set->concentrationName, selectedConcentration_);
  // The kept array sets the bound, so the page needs at least as many entries.
  for (std::size_t i = 0; i < data.ambientConcentrations.size(); ++i) {
    x(set->ambientConcentrations[i], data.ambientConcentrations[i]);
  }
  x(set->concentrationUnit, data.concentrationUnit);
}

std::ostream& PRJGlobalSettings::print(std::ostream& stream) const {
  std::vector<DumpLine> lines{{" GlobalSettings "},
                              {"   Pressure                ", data.pressure},
                              {"   Ex Radiant Temp         ", data.radiantTemperature},
                              {"   Ex Radiant Temp Units   ", data.temperatureUnit},
                              {"   Ex reference temp       ", data.ambientTemperature},
                              {"   Ex reference temp Units ", data.ambientTemperatureUnit}};
  for (std::size_t i = 0; i < data.ambientConcentrations.size(); ++i) {
    lines.push_back({"   Concentration" + std::to_string(i) + "   ", data.ambientConcentrations[i]});
  }
  lines.push_back({"   Concentration Units     ", data.concentrationUnit});
  const auto addTransient = [&](const UseRef<PRJEntity>& transient, const char* none) {
    if (!transient) return lines.push_back({none});
    std::ostringstream text;
    text.copyfmt(stream);
    transient->print(text);
    // Trailing newlines are cut: of "a\nb\n\n" the last other character is at 2, so 3 characters
    // remain. Text of nothing but newlines becomes empty, as npos + 1 is 0.
    lines.push_back({text.str().substr(0, text.str().find_last_not_of('\n') + 1)});
  };
  addTransient(ambientTransient_, "    No Ambient Transient");
  addTransient(radiantTransient_, "    No Radiant Transient");
  return dumpSettings(stream, lines);
}
