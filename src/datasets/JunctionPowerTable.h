// How much heat each junction of a package gives off: a row a junction, with its name and its power.
#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <vector>

#include "data/RowTable.h"
#include "data/StringNodeProviderInterface.h"
#include "datasets/NetworkLink.h"

namespace zyndata {

class JunctionPowerTable : public RowTable<IndexedValue> {
 public:
  JunctionPowerTable(DataSet& owner, unsigned id, const UnitProxy* powerUnit);

  // From the model. The provider names the junctions.
  void setJunctionPowers(std::span<const IndexedValue> powers, const StringNodeProviderInterface& provider,
                         std::size_t maximumNumberOfRows);
  void getJunctionPowers(std::vector<IndexedValue>& powers) const;  // appends them
  static IndexedValue getJunctionPower(const TableRow& row);
  void show(const TableRow& cells, const IndexedValue& power) const override;
  void read(const TableRow& cells, IndexedValue& power) const override;  // a junction keeps its number
  std::string getRowKey(std::size_t index) const override;

  bool merge(const Property& other) override;
  void scalePower(double factor);  // as a change of every row that the selected components share

 private:
  std::weak_ptr<const StringNodeProviderInterface> provider_;
};

}  // namespace zyndata
