// The settings of an imported net: its place, and the file that its power map came with, which can only be read.
#pragma once

#include "datasets/LocationDataSet.h"

namespace zyndata {

class PowerMapDataSet : public Cloned<PowerMapDataSet, LocationDataSet> {
 public:
  explicit PowerMapDataSet(AttributeResolver* resolver);
  ~PowerMapDataSet() override;

  StringProperty fileName{*this, 147, "fileName"};

  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  LogicalGroup constructionData_{"constructionData", "PowerMap"};
};

}  // namespace zyndata
