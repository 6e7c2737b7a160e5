// The settings of a network assembly: the resistances between its nodes and the capacitances of single nodes, a table
// each. A cell offers the nodes that still fit, as the project's resolver knows them at that moment.
#pragma once

#include <cstddef>
#include <optional>

#include "data/RowTable.h"
#include "data/Units.h"
#include "datasets/LocationDataSet.h"
#include "datasets/NodeIdLink.h"

namespace zyndata {

// A table whose node cells ask for the nodes of one network.
class NetworkTableProperty : public TableProperty {
 public:
  using TableProperty::TableProperty;

  void setNetwork(const ZYNSerial& network) { network_ = network; }

 protected:
  // Cells without a node offer what can still be linked to the partner, or without one what has no capacitance.
  void createRowCells(TableRow& row) const override;

 private:
  ZYNSerial network_;  // null: there are no nodes
};

class ResistanceTable : public RowTable<NodeIdLink, NetworkTableProperty> {
 public:
  ResistanceTable(DataSet& owner, unsigned id, const UnitProxy* unit);

  void show(const TableRow& cells, const NodeIdLink& link) const override;
  void read(const TableRow& cells, NodeIdLink& link) const override;
  NodeIdLink makeRow() const override { return {{}, {}, 1e10, std::nullopt}; }
};

struct NodeCapacitance {
  ZYNSerial node;              // null in a row that the user has begun
  double capacitance = 1e-10;  // J/K
  bool isOn = true;            // else the node keeps it for the day when it is switched on

  friend bool operator==(const NodeCapacitance&, const NodeCapacitance&) = default;
};
inline ZYNSerial keyOf(const NodeCapacitance& row) { return row.node; }

class CapacitanceTable : public RowTable<NodeCapacitance, NetworkTableProperty> {
 public:
  CapacitanceTable(DataSet& owner, unsigned id, const UnitProxy* unit);

  void show(const TableRow& cells, const NodeCapacitance& row) const override;
  void read(const TableRow& cells, NodeCapacitance& row) const override;
  bool isShown(const NodeCapacitance& row) const override { return row.isOn; }
};

class NetworkAssemblyDataSet : public Cloned<NetworkAssemblyDataSet, LocationDataSet> {
 public:
  explicit NetworkAssemblyDataSet(AttributeResolver* resolver);
  ~NetworkAssemblyDataSet() override;

  ResistanceUnit resistanceUnit{*this, 149};
  ThermalCapacitanceUnit capacitanceUnit{*this, 150};
  ResistanceTable resistanceTable{*this, 147, resistanceUnit};
  CapacitanceTable capacitanceTable{*this, 148, capacitanceUnit};

  void setNetwork(const ZYNSerial& network, std::size_t numberOfNodes);  // before its tables are filled

  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  LogicalGroup resistanceData_{"resistanceData", "NetworkAssembly"};
  LogicalGroup capacitanceData_{"capacitanceData", "NetworkAssembly"};
};

}  // namespace zyndata
