// The settings of a network assembly: the resistances between its nodes and the capacitances of single nodes, a table
// each. A cell offers the nodes that still fit, as the project's resolver knows them at that moment.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "data/TableProperty.h"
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

struct NodeCapacitance {
  ZYNSerial node;  // null in a row that the user has begun
  double capacitance = 0;
};

class NetworkAssemblyDataSet : public Cloned<NetworkAssemblyDataSet, LocationDataSet> {
 public:
  explicit NetworkAssemblyDataSet(AttributeResolver* resolver);
  ~NetworkAssemblyDataSet() override;

  ResistanceUnit resistanceUnit{*this, 149};
  ThermalCapacitanceUnit capacitanceUnit{*this, 150};
  NetworkTableProperty resistanceTable{*this, 147, "resistanceTable"};
  NetworkTableProperty capacitanceTable{*this, 148, "capacitanceTable"};

  // By the network's serial. The links are those whose nodes are there; an incomplete one, which the user has begun,
  // stands last.
  void fillResistanceTable(const ZYNSerial& network, std::size_t numberOfNodes, std::span<const NodeIdLink> links,
                           const NodeIdLink* incomplete = nullptr);
  void fillCapacitanceTable(const ZYNSerial& network, std::size_t numberOfNodes, std::span<const NodeCapacitance> rows);

  // Of undo data alone: what the nodes without a capacitance keep for when it is switched on again.
  std::vector<NodeCapacitance> switchedOff;

  // What a row of each says, for the assembly that takes its change. A row starts with these values.
  static constexpr double newResistance = 1e10, newCapacitance = 1e-10;
  static NodeIdLink getLink(const TableRow& row);
  static NodeCapacitance getCapacitance(const TableRow& row);

  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  LogicalGroup resistanceData_{"resistanceData", "NetworkAssembly"};
  LogicalGroup capacitanceData_{"capacitanceData", "NetworkAssembly"};
};

}  // namespace zyndata
