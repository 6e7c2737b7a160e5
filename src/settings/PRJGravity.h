// How gravity acts on the project, and the unit vector that follows from it.
#pragma once

#include "base/Vector3D.h"
#include "records/GravityRecord.h"
#include "settings/SettingsEntity.h"

namespace zyndata {
class ModelSetupChangeRecord;
}

class PRJGravity : public SettingsEntity<PRJGravity, GravityRecord, thermalAnalysis, &ZYNVisitor::visitPRJGravity> {
 public:
  PRJGravity() : PRJGravity(GravityRecord()) {}
  explicit PRJGravity(const GravityRecord& record) : SettingsEntity(record) { updateDirection(); }

  void setRecord(const GravityRecord& record);  // with the standard value, unless the user's own is chosen
  // Also without gravity, which then counts as pointing to -y. An unknown axis leaves it as it was.
  const Vector3D& getDirection() const { return direction_; }
  void updateDirection();

  void fillDataSet(zyndata::DataSet& set);
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::ModelSetupChangeRecord& changes);
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set);
  void exchangeRecords(RecordExchange& x) override;          // the value as it stands, in force or not
  std::ostream& print(std::ostream& stream) const override;  // leaves the stream writing 1.500000e+00

 private:
  Vector3D direction_;
};
