// The species concentrations of the model: one table.
#pragma once

#include "data/DataSet.h"
#include "datasets/ConcentrationsTableProperty.h"

namespace zyndata {

class ConcentrationsDataSet : public Cloned<ConcentrationsDataSet, DataSet> {
 public:
  explicit ConcentrationsDataSet(AttributeResolver* resolver) : Cloned(resolver) {}

  ConcentrationsTableProperty& getConcentrationsTableProperty() { return table_; }
  void updateRowStates() { table_.updateRowStates(); }  // after the table was loaded
  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  ConcentrationsTableProperty table_{*this, 9600};
  LogicalGroup group_{"concentrations", "Dialog_Concentrations"};
};

}  // namespace zyndata
