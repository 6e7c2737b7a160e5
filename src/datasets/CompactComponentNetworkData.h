// The thermal resistances of a package: two, from its junction to its top and to its bottom, or with the general model
// a table of links between the nodes of its network.
#pragma once

#include <cstddef>
#include <memory>
#include <vector>

#include "data/PropertySheet.h"
#include "data/RowTable.h"
#include "data/StringNodeProviderInterface.h"
#include "datasets/NetworkLink.h"

namespace zyndata {

class CompactComponentDataSet;

// Always has its two rows, whose resistances an object exchanges as it does plain numbers.
class TwoResistanceTable : public TableProperty {
 public:
  TwoResistanceTable(DataSet& owner, unsigned id, const UnitProxy* resistanceUnit);

  Number& top() { return resistanceOf(0); }
  Number& bottom() { return resistanceOf(1); }

  void deleteRow(std::size_t) override {}
  bool hasValue() const override;
  void markModified() override;
  void resetState() override;

 private:
  void addResistance(std::string_view side, const UnitProxy* resistanceUnit);
  Number& resistanceOf(std::size_t row) const { return cellOf<Number>(*rows_[row], 2); }
};

// The cells for nodes offer what the network lists at that moment, also in a row that the user adds.
class NetworkLinkTable : public RowTable<NetworkLink> {
 public:
  NetworkLinkTable(DataSet& owner, unsigned id, const UnitProxy* resistanceUnit);

  void setNetwork(const StringNodeProviderInterface& provider, std::size_t maximumNumberOfRows);  // before it is filled
  void show(const TableRow& cells, const NetworkLink& link) const override;
  void read(const TableRow& cells, NetworkLink& link) const override;  // one that is complete keeps its nodes
  void collectLinks(std::vector<NetworkLink>& links) const;            // appends them

 protected:
  void createRowCells(TableRow& row) const override;

 private:
  std::weak_ptr<const StringNodeProviderInterface> provider_;
};

struct CompactComponentNetworkData {
  explicit CompactComponentNetworkData(CompactComponentDataSet& owner);

  TwoResistanceTable twoRResistanceTable;
  NetworkLinkTable generalResistanceTable;
  std::vector<NetworkLink> linksToAdd;  // by the host, beside the rows of the table

  void appendTo(LogicalGroup& group);
  void updatePropertyStates();

 private:
  CompactComponentDataSet& owner_;
};

}  // namespace zyndata
