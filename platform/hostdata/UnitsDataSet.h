// The units in which new things are shown: a choice for each quantity that has one.
#pragma once

#include <memory>
#include <vector>

#include "data/DataSet.h"
#include "data/Units.h"

namespace zyndata {

class UnitsDataSet : public Cloned<UnitsDataSet, DataSet> {
 public:
  explicit UnitsDataSet(AttributeResolver* resolver = nullptr);
  ~UnitsDataSet() override;

  const std::vector<std::unique_ptr<UnitEnum>>& getUnits() const { return units_; }

  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  std::vector<std::unique_ptr<UnitEnum>> units_;
  LogicalGroup group_{"units", "Units"};
};

}  // namespace zyndata
