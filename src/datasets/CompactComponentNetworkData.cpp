/*
 * Provides the two tables of thermal resistances and shows the one that fits the chosen model. The
 * table for two resistors is built complete, with fixed rows, and its changes pass between the
 * table and its cells. The table of links builds its rows on demand and turns them into
 * `NetworkLink` values and back. Its node cells need the provider given by `setNetwork`, so that
 * call comes before the filling.
 */
#include "datasets/CompactComponentNetworkData.h"

#include "data/StringNodeNameProperty.h"
#include "data/StringProperty.h"
#include "datasets/CompactComponentDataSet.h"

namespace zyndata {
namespace {

// A previous value that is stored in it counts as a change of the table.
class ResistanceCell : public Number {
 public:
  ResistanceCell(TableProperty& table, const UnitProxy* unit)
      : Number(0, "resistance", unit, above(0)), table_(table) {}
  void markModified() override {
    Number::markModified();
    // The qualified call skips the table's own `markModified`, which marks the cells and would
    // lead straight back here without end.
    table_.Property::markModified();
  }

 private:
  TableProperty& table_;
};

}  // namespace

TwoResistanceTable::TwoResistanceTable(DataSet& owner, unsigned id, const UnitProxy* resistanceUnit)
    : TableProperty(owner, id, "twoRResistanceTable") {
  // The columns come before the rows, because `addResistance` expects a row with cells for them.
  // Both rows have to exist from here on: `resistanceOf` reaches into them without a check.
  setRowsCountAsContent(false);
  setMergeable(true);
  setRowFlag(true);
  addColumn({"fromNode", ValueType::text});
  addColumn({"toNode", ValueType::text});
  addColumn({"resistance", resistanceUnit, above(0)});
  addResistance("Top", resistanceUnit);
  addResistance("Bottom", resistanceUnit);
  setMaximumNumberOfRows(2);
  setRowCountFixed(true);
}

void TwoResistanceTable::addResistance(std::string_view side, const UnitProxy* resistanceUnit) {
  TableRow& row = createRow();
  for (const auto& [column, name] : {std::pair{0, std::string_view("Junction")}, {1, side}}) {
    auto& node = cellOf<StringProperty>(row, column);
    node.initValue(std::string(name));
    node.setForceChanged(true);
  }
  // Replaces the cell for the resistance by one that reports its changes to this table.
  row[2] = std::make_unique<ResistanceCell>(*this, resistanceUnit);
}

// The top resistance answers for the whole table.
bool TwoResistanceTable::hasValue() const { return resistanceOf(0).state != ValueState::none; }

void TwoResistanceTable::markModified() {
  // Marking the cells is enough, as each of them marks the table in turn.
  for (std::size_t row : {0, 1}) resistanceOf(row).markModified();
}

void TwoResistanceTable::resetState() {
  TableProperty::resetState();
  for (std::size_t row : {0, 1}) resistanceOf(row).resetState();
}

NetworkLinkTable::NetworkLinkTable(DataSet& owner, unsigned id, const UnitProxy* resistanceUnit)
    : RowTable(owner, id, "generalResistanceTable") {
  setRowsCountAsContent(false);
  offersBlankRow_ = true;
  addColumn({"fromNode", ValueType::junctionName});
  addColumn({"toNode", ValueType::junctionName});
  addColumn({"resistance", resistanceUnit, above(0)});
}

void NetworkLinkTable::createRowCells(TableRow& row) const {
  TableProperty::createRowCells(row);
  // The table does not keep the provider alive. The lock holds it for the length of the loop; if
  // it is already gone, the cells get a null pointer.
  const auto provider = provider_.lock();
  for (std::size_t end : {0, 1}) {
    auto& node = cellOf<StringNodeNameProperty>(row, end);
    node.setNode(provider.get(), NetworkLink::noNode, NetworkLink::noNode, propertyId);
    // Comes after `setNode`, so that the preset of an empty row does not linger as a state of the
    // cell.
    node.resetState();
  }
}

void NetworkLinkTable::setNetwork(const StringNodeProviderInterface& provider, std::size_t maximumNumberOfRows) {
  provider_ = provider.watch();
  setMaximumNumberOfRows(maximumNumberOfRows);
}

void NetworkLinkTable::show(const TableRow& cells, const NetworkLink& link) const {
  const auto provider = provider_.lock();
  const std::uint64_t ends[] = {link.fromNode, link.toNode};
  for (std::size_t end : {0, 1}) {
    auto& node = cellOf<StringNodeNameProperty>(cells, end);
    // Each cell is told its own node and then the one at the other end: a link from 3 to 7 gives
    // (3, 7) to the first cell and (7, 3) to the second.
    node.setNode(provider.get(), ends[end], ends[1 - end], propertyId);
    if (ends[end] != NetworkLink::noNode) node.setForceChanged(true);
  }
  cellOf<Number>(cells, 2).initValue(link.resistance);
}

void NetworkLinkTable::read(const TableRow& cells, NetworkLink& link) const {
  const auto nodeOf = [&](std::size_t end) { return cellOf<StringNodeNameProperty>(cells, end).getNodeIndex(); };
  const NetworkLink entered{nodeOf(0), nodeOf(1)};
  // A complete link keeps its nodes just as long as the cells are complete too. If it runs from 3
  // to 7 and the cells say 3 and 9, it stays as it is; if an end in the cells is missing, it takes
  // over both ends from them. The resistance is read in either case.
  if (!link.isComplete() || !entered.isComplete()) link.fromNode = entered.fromNode, link.toNode = entered.toNode;
  readCell<Number>(cells, 2, link.resistance);
}

void NetworkLinkTable::collectLinks(std::vector<NetworkLink>& links) const {
  // A null row marks the end of the table.
  for (std::size_t i = 0; const TableRow* const row = getRow(i); ++i) read(*row, links.emplace_back());
}

CompactComponentNetworkData::CompactComponentNetworkData(CompactComponentDataSet& owner)
    : twoRResistanceTable(owner, 189, owner.resistanceUnit),
      generalResistanceTable(owner, 190, owner.resistanceUnit),
      owner_(owner) {}

void CompactComponentNetworkData::appendTo(LogicalGroup& group) {
  append(group, owner_.resistanceUnit, twoRResistanceTable, generalResistanceTable);
}

void CompactComponentNetworkData::updatePropertyStates() {
  const bool general = owner_.modelData.modelType.isGeneral();
  show(!general, twoRResistanceTable);
  show(general, generalResistanceTable);
}

}  // namespace zyndata
