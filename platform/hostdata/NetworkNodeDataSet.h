// The settings of a node of a thermal network: its capacitance and the resistances that join it to other nodes.
#pragma once

#include "data/NodeResistancesProperty.h"
#include "data/Units.h"
#include "datasets/LocationDataSet.h"

namespace zyndata {

class NetworkNodeDataSet : public Cloned<NetworkNodeDataSet, LocationDataSet> {
 public:
  explicit NetworkNodeDataSet(AttributeResolver* resolver);
  ~NetworkNodeDataSet() override;

  Switch hasCapacitance{*this, 147, "hasCapacitance"};
  ThermalCapacitanceUnit capacitanceUnit{*this, 148};
  Number capacitance{*this, 149, "capacitance", capacitanceUnit, atLeast(0)};
  NodeResistancesProperty resistances{*this, 150};

  void updateVisibility() override { capacitance.setVisible(hasCapacitance.value); }
  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  LogicalGroup constructionData_{"constructionData", "NetworkNode"};
};

}  // namespace zyndata
