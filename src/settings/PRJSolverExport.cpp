/*
 * Keeps whether and where a reduced model is exported, with its accuracy and its range of
 * coefficients. The mode tells the kind of request: 0 for none, 1 for the export file, 2 for the
 * alternate one. The numbers travel to and from the sheet through exchange, while the file name is
 * carried by hand beside it.
 */
#include "settings/PRJSolverExport.h"

#include <filesystem>
#include <ostream>

#include "base/CutText.h"
#include "datasets/ModelSetupChangeRecord.h"
#include "hostdata/BciRomDataSet.h"
#include "records/RecordExchange.h"
#include "records/RecordText.h"
#include "settings/SettingsDump.h"

namespace {

// One character less than the field holds, which leaves room for the closing null.
void putName(SolverExportRecord& record, std::string_view file) {
  putText(record.name, cutText(file, sizeof record.name - 1, "the name of the exported file"));
}

}  // namespace

std::string PRJSolverExport::getExportName() const { return std::string(textIn(data.name)); }

void PRJSolverExport::setExportFile(std::string_view file) {
  putName(data, file);
  data.mode = 1;
  // Reads the stored name, so the name has to be put first, and one that was cut may have lost its
  // extension. The comparison heeds case: "model.vhd" counts, "model.VHD" does not.
  data.isVhdlFile = std::filesystem::path(textIn(data.name)).extension() == ".vhd";
}

void PRJSolverExport::setAlternateExportFile(std::string_view file) {
  putName(data, file);
  data.mode = 2;
}

void PRJSolverExport::clearExport() {
  putText(data.name, "");
  data.mode = 0;
}

void PRJSolverExport::fillDataSet(zyndata::DataSet& set) {
  if (auto* const page = fillPage<zyndata::BciRomDataSet>(set)) page->setExportFilePath(getExportName());
}

void PRJSolverExport::applyDataSet(zyndata::DataSet& next) {
  zyndata::BciRomDataSet nobodyUndoes;
  if (auto* const page = dynamic_cast<zyndata::BciRomDataSet*>(&next)) applyDataSet(*page, nobodyUndoes);
}

void PRJSolverExport::applyDataSet(zyndata::BciRomDataSet& next, zyndata::BciRomDataSet& previous) {
  zyndata::ModelSetupChangeRecord nobodyAsks;
  zyndata::apply(*this, next, previous, nobodyAsks);
  // The old name has to reach the previous sheet before the next line overwrites it, or undo would
  // bring back the new one. The result of apply is not asked, and the mode stays as it was.
  previous.setExportFilePath(getExportName());
  putName(data, next.getExportFilePath());
}

void PRJSolverExport::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  auto* const set = dynamic_cast<zyndata::BciRomDataSet*>(&all);
  if (!set) return;
  x(set->bciRomExportFormat, data.format);
  x(set->requiredAccuracy, data.requiredAccuracy);
  x(set->coefficientUnit, coefficientUnit_);
  x(set->lowerHTC, data.lowerHTC);
  x(set->upperHTC, data.upperHTC);
}

// This unit lives outside the record, so it has to be exchanged under a name of its own.
void PRJSolverExport::exchangeRecords(RecordExchange& x) { x("reducedModelUnit", coefficientUnit_); }

std::ostream& PRJSolverExport::print(std::ostream& stream) const {
  stream << std::scientific;
  stream.precision(6);
  dumpSettings(stream, {{" Solver Export Mode ", data.mode}, {" Required Accuracy", data.requiredAccuracy}}, false);
  return stream << " HTC Exp Range" << data.lowerHTC << '-' << data.upperHTC << std::endl;
}
