// The settings of a printed circuit board that carries its components as a smart part does, and a summary of them.
#pragma once

#include "datasets/LocationDataSet.h"
#include "datasets/PCBConstructionData.h"
#include "datasets/PCBSummaryData.h"

namespace zyndata {

class PCBDataSet : public Cloned<PCBDataSet, LocationDataSet> {
 public:
  explicit PCBDataSet(AttributeResolver* resolver);
  ~PCBDataSet() override;

  PCBConstructionData construction{*this};
  PCBSummaryData summary{*this};  // never applied

  void updateVisibility() override { construction.updateVisibility(); }
  void fillPropertySheet(PropertySheet& sheet) override;

  static void appendFindProperties(FindProperties& list, AttributeResolver* resolver);

 private:
  LogicalGroup constructionData_{"constructionData", "PCB"}, summaryData_{"summaryData", "PCB"};
};

}  // namespace zyndata
