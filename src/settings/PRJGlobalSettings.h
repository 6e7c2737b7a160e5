// What surrounds the project: pressure, temperatures and species, and the transient attributes that vary the two
// temperatures in time. Those belong to the attribute library and are counted here.
#pragma once

#include <vector>

#include "model/UseRef.h"
#include "records/GlobalSettingsRecord.h"
#include "settings/SettingsEntity.h"

class PRJGlobalSettings : public SettingsEntity<PRJGlobalSettings, GlobalSettingsRecord, availabilityUnset,
                                                &ZYNVisitor::visitPRJGlobalSettings> {
 public:
  PRJGlobalSettings() = default;
  // The transients are those given, whatever the record names.
  explicit PRJGlobalSettings(const GlobalSettingsRecord& record, PRJEntity* ambientTransient = nullptr,
                             PRJEntity* radiantTransient = nullptr)
      : SettingsEntity(record), ambientTransient_(ambientTransient), radiantTransient_(radiantTransient) {}
  void setRecord(const GlobalSettingsRecord& record, PRJEntity* ambientTransient, PRJEntity* radiantTransient);
  GlobalSettingsRecord& getRecord(GlobalSettingsRecord& record) const;

  void setAmbientTransient(PRJEntity* transient) { ambientTransient_ = transient; }
  void setRadiantTransient(PRJEntity* transient) { radiantTransient_ = transient; }
  PRJEntity* getAmbientTransient() const { return ambientTransient_.get(); }
  PRJEntity* getRadiantTransient() const { return radiantTransient_.get(); }
  void collectTransients(std::vector<PRJEntity*>& transients) const;  // appends them
  void exchangeRecords(RecordExchange& x) override;

  void fillDataSet(zyndata::DataSet& set);
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous);
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set);
  std::ostream& print(std::ostream& stream) const override;

 private:
  UseRef<PRJEntity> ambientTransient_, radiantTransient_;
  uint32_t selectedConcentration_ = 0;  // the species on show
};
