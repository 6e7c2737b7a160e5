// How the project's solver works as a whole.
#pragma once

#include "base/UnitSettings.h"
#include "records/OverallControlRecord.h"
#include "settings/SettingsEntity.h"

class PRJOverallControl : public SettingsEntity<PRJOverallControl, OverallControlRecord, thermalAnalysis,
                                                &ZYNVisitor::visitPRJOverallControl> {
 public:
  PRJOverallControl() = default;
  explicit PRJOverallControl(const OverallControlRecord& record) { setRecord(record); }

  void setRecord(const OverallControlRecord& record);  // codes that are out of use get their successors

  // The unit of the accuracy is the one that the user prefers.
  void fillDataSet(zyndata::DataSet& set, const UnitSettings* units, bool showMonitorPoints);
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous);
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set);
  std::ostream& print(std::ostream& stream) const override;
};
