// The settings of an export that the solver writes. The host derives its own from it; here there is the file alone.
#pragma once

#include <string>

#include "data/DataSet.h"

namespace zyndata {

class SolverExportDataSet : public Cloned<SolverExportDataSet, DataSet> {
 public:
  SolverExportDataSet() = default;
  explicit SolverExportDataSet(AttributeResolver* resolver) : Cloned(resolver) {}

  SolverExportDataSet& operator=(const SolverExportDataSet& other) {  // the path alone
    exportFilePath_ = other.exportFilePath_;
    return *this;
  }

  const std::string& getExportFilePath() const { return exportFilePath_; }
  void setExportFilePath(std::string path) { exportFilePath_ = std::move(path); }

  void fillPropertySheet(PropertySheet&) override {}

 private:
  std::string exportFilePath_;
};

}  // namespace zyndata
