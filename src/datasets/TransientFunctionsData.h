// The functions of time from which the user picks some, and a chart of each picked one over the whole span of the
// transient solution. Part of the solution's data set.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "data/ListProperty.h"
#include "datasets/TransientAttributeMap.h"
#include "datasets/TransientOverallDataSet.h"
#include "datasets/TransientTimeCurveDataSet.h"

namespace zyndata {

class TransientFunctionsData {
 public:
  TransientFunctionsData(TransientOverallDataSet& overall, const TransientAttributeMap& attributes)
      : overall_(overall), attributes_(attributes) {
    functions_.setListOption(true);
  }
  TransientFunctionsData(const TransientFunctionsData&) = delete;
  TransientFunctionsData& operator=(const TransientFunctionsData&) = delete;

  TransientSolutionDataSet* getTransientSolutionDataSet() const { return overall_.getTransientSolutionDataSet(); }

  ListProperty& getFunctionsList() { return functions_; }  // its marked items are the picked functions
  void addFunction(const ZYNSerial& serial, std::string_view name) {
    functions_.appendItem(std::make_unique<EntityListPropertyItem>(serial, name));
  }
  Interface::IProperty* findFunction(const ZYNSerial& serial) const {
    return attributes_.findTransientAttribute(serial);
  }
  void clear();

  // The charts live until the next of these; one whose function goes keeps its last curve.
  void buildCurves();
  void clearCurves() { curves_.clear(); }
  std::vector<TransientTimeCurveDataSet*> getCurveDataSets() const;  // in the order of serials

 private:
  void draw(const ZYNSerial& serial, CurveDataSet& chart) const;

  TransientOverallDataSet& overall_;
  const TransientAttributeMap& attributes_;
  ListProperty functions_{401, "UNSEEN_STRING"};
  std::map<ZYNSerial, std::unique_ptr<TransientTimeCurveDataSet>> curves_;
};

}  // namespace zyndata
