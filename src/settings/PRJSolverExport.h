// Whether the solver exports a reduced-order model of the project, to which file, and how exact it has to be.
#pragma once

#include <string>
#include <string_view>

#include "records/SolverExportRecord.h"
#include "settings/SettingsEntity.h"

namespace zyndata {
class BciRomDataSet;
}

class PRJSolverExport
    : public SettingsEntity<PRJSolverExport, SolverExportRecord, thermalAnalysis, &ZYNVisitor::visitPRJSolverExport> {
 public:
  using SettingsEntity::SettingsEntity;

  bool isExportRequested() const { return data.mode != 0; }
  std::string getExportName() const;
  // Names are cut to 255 characters. The first also notes whether it is a VHDL file.
  void setExportFile(std::string_view file);
  void setAlternateExportFile(std::string_view file);
  void clearExport();

  void fillDataSet(zyndata::DataSet& set);
  void applyDataSet(zyndata::DataSet& next);  // the file's name is always taken
  void applyDataSet(zyndata::BciRomDataSet& next, zyndata::BciRomDataSet& previous);
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set);
  void exchangeRecords(RecordExchange& x) override;
  std::ostream& print(std::ostream& stream) const override;  // leaves the stream writing 1.500000e+00

 private:
  uint32_t coefficientUnit_ = 0;
};
