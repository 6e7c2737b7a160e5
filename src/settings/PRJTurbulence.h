// Whether the flow of the project is turbulent, and the inputs of the turbulence model.
#pragma once

#include "records/TurbulenceRecord.h"
#include "settings/SettingsEntity.h"

namespace zyndata {
class ModelSetupChangeRecord;
}

class PRJTurbulence
    : public SettingsEntity<PRJTurbulence, TurbulenceRecord, thermalAnalysis, &ZYNVisitor::visitPRJTurbulence> {
 public:
  using SettingsEntity::SettingsEntity;

  bool isLaminar() const { return data.type == 0; }
  bool isLvelKEpsilon() const { return (data.type == 1 || data.type == 2) && data.model == 3; }

  void fillDataSet(zyndata::DataSet& set);
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::ModelSetupChangeRecord& changes);
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set);
  std::ostream& print(std::ostream& stream) const override;
};
