// A thermal network in the sheet, of its own or of the board component that it models.
#include <algorithm>
#include <array>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/DataSetContext.h"
#include "datasets/EDAComponentDataSet.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkNode.h"

using zyndata::Change;
using zyndata::EDAComponentDataSet;
using zyndata::NetworkAssemblyDataSet;
using zyndata::NodeCapacitance;
using zyndata::RowChange;
using zyndata::RowOperation;

namespace {

// What a row says, for both tables: the nodes that it is about, of which each pair and each single one has one row; and
// whether it says nothing yet. A row that is left open lacks a node.
using Nodes = std::pair<ZYNSerial, ZYNSerial>;
Nodes nodesOf(const NodeIdLink& row) { return std::minmax(ZYNSerial(row.first.serial), ZYNSerial(row.second.serial)); }
Nodes nodesOf(const NodeCapacitance& row) { return {row.node, row.node}; }
bool isOpen(const NodeIdLink& row) { return nodesOf(row).first.isInvalid(); }
bool isOpen(const NodeCapacitance& row) { return row.node.isInvalid(); }
void leaveOpen(NodeIdLink& row) { row.second = {}; }
void leaveOpen(NodeCapacitance& row) { row.node = {}; }
const NodeIdLink blankLink{{}, {}, NetworkAssemblyDataSet::newResistance, std::nullopt};
constexpr NodeCapacitance blankCapacitance{{}, NetworkAssemblyDataSet::newCapacitance};
bool isBlank(const NodeIdLink& row) { return nodesOf(row).second.isInvalid() && row.value == blankLink.value; }
bool isBlank(const NodeCapacitance& row) { return isOpen(row) && row.capacitance == blankCapacitance.capacitance; }

// A table without rows shows a blank one, which is the sheet's alone.
template <class Row>
std::vector<Row> shownFor(std::vector<Row> rows, const Row& blank) {
  if (rows.empty()) rows.push_back(blank);
  return rows;
}

// Gives the rows the changes of their table. What has a row already is left open in another one.
template <class Row, class FillOld, class Read>
void takeRows(zyndata::TableProperty& next, zyndata::TableProperty& previous, bool isUndo, std::vector<Row>& rows,
              const Row& blank, FillOld fillOld, Read read) {
  const RowChange& first = next.getRowChanges().front();
  const bool bringsFirstRow = isUndo && first.operation == RowOperation::added && first.index == 0;
  if (!bringsFirstRow) rows = shownFor(std::move(rows), blank);
  std::map<Nodes, int> count;
  for (const Row& row : rows) ++count[nodesOf(row)];
  applyRowChanges(next, previous, fillOld, [&](const RowChange& change) {
    const auto place = rows.begin() + static_cast<std::ptrdiff_t>(std::min(change.index, rows.size()));
    const bool isNew = change.operation == RowOperation::added;
    if (!isNew) --count[nodesOf(*place)];
    if (change.operation == RowOperation::deleted) {
      rows.erase(place);
      return;
    }
    Row row = read(*change.row);
    if (!isUndo && !isOpen(row) && count[nodesOf(row)] > 0) leaveOpen(row);
    ++count[nodesOf(row)];
    if (isNew) {
      rows.insert(place, row);
    } else {
      *place = row;
    }
  });
  previous.deleteAllRows();  // undo needs the changed ones alone, which their changes hold
  if (std::ranges::all_of(rows, [](const Row& row) { return isBlank(row); })) rows.clear();
}

}  // namespace

// With those that a user has begun, but not those of nodes that are not there.
std::vector<NodeIdLink> PRJNetworkAssembly::listRows() const {
  std::vector<NodeIdLink> rows;
  std::ranges::copy_if(pairs_, std::back_inserter(rows), [this](const NodeIdLink& pair) { return hasRow(pair); });
  return rows;
}

bool PRJNetworkAssembly::hasRow(const NodeIdLink& pair) const {
  return std::ranges::all_of(std::array{&pair.first, &pair.second}, [this](const EntityRecord* end) {
    return end->serial == zynserial{} || findNode(ZYNSerial(end->serial));
  });
}

// In the order that the sheet had, then those that came another way.
std::vector<NodeCapacitance> PRJNetworkAssembly::listCapacitances() const {
  std::vector<NodeCapacitance> rows;
  std::unordered_map<ZYNSerial, bool> listed;
  for (const NodeCapacitance& row : capacitances_) {
    const PRJNetworkNode* const node = findNode(row.node);
    if (node && node->hasFixedValue()) {
      rows.push_back({row.node, node->getFixedValue()});
      listed.emplace(row.node, true);
    } else if (row.node.isInvalid()) {
      rows.push_back(row);
    }
  }
  for (const auto& child : children_) {
    const auto& node = static_cast<const PRJNetworkNode&>(*child);
    if (node.hasFixedValue() && !listed.contains(node.getSerial())) {
      rows.push_back({node.getSerial(), node.getFixedValue()});
    }
  }
  return rows;
}

void PRJNetworkAssembly::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<NetworkAssemblyDataSet*>(&all)) {
    x(set->resistanceUnit, resistanceUnit_, Change::parameter);
    x(set->capacitanceUnit, capacitanceUnit_, Change::parameter);
  }
  BoardComponentBody::exchange(x, all);
}

void PRJNetworkAssembly::fillDataSet(zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<NetworkAssemblyDataSet*>(&all)) {
    set->fillResistanceTable(getSerial(), children_.size(), shownFor(listRows(), blankLink));
    set->fillCapacitanceTable(getSerial(), children_.size(), shownFor(listCapacitances(), blankCapacitance));
  }
  BoardComponentBody::fillDataSet(all);
}

void PRJNetworkAssembly::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous,
                                      zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<NetworkAssemblyDataSet*>(&next);
  auto* const old = dynamic_cast<NetworkAssemblyDataSet*>(&previous);
  if (now && old) {
    if (!now->resistanceTable.getRowChanges().empty()) takeResistances(*now, *old);
    if (!now->capacitanceTable.getRowChanges().empty()) takeCapacitances(*now, *old);
  }
  BoardComponentBody::applyDataSet(next, previous, record);
}

void PRJNetworkAssembly::takeResistances(NetworkAssemblyDataSet& next, NetworkAssemblyDataSet& previous) {
  std::vector<NodeIdLink> rows = listRows();
  takeRows(
      next.resistanceTable, previous.resistanceTable, next.holdsPrevious, rows, blankLink,
      [&] { previous.fillResistanceTable(getSerial(), children_.size(), rows); },
      [this](const zyndata::TableRow& row) {
        NodeIdLink link = NetworkAssemblyDataSet::getLink(row);
        for (EntityRecord* const end : {&link.first, &link.second}) {
          const PRJNetworkNode* const node = findNode(ZYNSerial(end->serial));
          *end = node ? node->getIdentity() : EntityRecord();
        }
        if (link.first.serial == link.second.serial) leaveOpen(link);
        return link;
      });
  std::vector<NodeIdLink> hidden;
  std::ranges::copy_if(pairs_, std::back_inserter(hidden), [this](const NodeIdLink& pair) { return !hasRow(pair); });
  pairs_ = std::move(rows);
  pairs_.insert(pairs_.end(), hidden.begin(), hidden.end());
  forgetPlaces();
  publishNodePairs(next.getContext());
}

void PRJNetworkAssembly::takeCapacitances(NetworkAssemblyDataSet& next, NetworkAssemblyDataSet& previous) {
  for (const auto& child : children_) {
    const auto& node = static_cast<const PRJNetworkNode&>(*child);
    if (!node.hasFixedValue()) previous.switchedOff.push_back({node.getSerial(), node.fixedValue_});
  }
  const std::vector<NodeCapacitance> before = listCapacitances();
  std::vector<NodeCapacitance> rows = before;
  takeRows(
      next.capacitanceTable, previous.capacitanceTable, next.holdsPrevious, rows, blankCapacitance,
      [&] { previous.fillCapacitanceTable(getSerial(), children_.size(), rows); },
      [this](const zyndata::TableRow& row) {
        NodeCapacitance capacitance = NetworkAssemblyDataSet::getCapacitance(row);
        if (!findNode(capacitance.node)) leaveOpen(capacitance);
        return capacitance;
      });
  for (const NodeCapacitance& row : before) {
    if (PRJNetworkNode* const node = findNode(row.node)) node->clearFixedValue();
  }
  for (const NodeCapacitance& row : rows) {
    if (PRJNetworkNode* const node = findNode(row.node)) node->setFixedValue(row.capacitance);
  }
  for (const NodeCapacitance& row : next.switchedOff) {
    PRJNetworkNode* const node = findNode(row.node);
    if (node && !node->hasFixedValue()) node->fixedValue_ = row.capacitance;
  }
  capacitances_ = std::move(rows);
  publishNodeValues(next.getContext());
}

void PRJNetworkAssembly::publishNodePairs(DataSetContext* context) const {
  if (context) context->setNetworkLinks(getIdentity(), getNodePairs());
}

void PRJNetworkAssembly::publishNodeValues(DataSetContext* context) const {
  if (!context) return;
  for (const auto& child : children_) {
    const auto& node = static_cast<const PRJNetworkNode&>(*child);
    context->setNodeValue(node.getIdentity(), node.hasFixedValue(), node.getFixedValue());
  }
}

// The board component that it models: its two resistances are those from the junction.

std::array<NodeIdLink*, 2> PRJNetworkAssembly::findJunctionPairs() {
  std::array<NodeIdLink*, 2> found{};
  if (getNodePairCount() != found.size()) return found;
  auto next = found.begin();
  for (NodeIdLink& pair : pairs_) {
    if (!isOpen(pair)) *next++ = &pair;
  }
  return found;
}

void PRJNetworkAssembly::fillEDAComponentData(zyndata::GenObjSizeDataSet& all) {
  BoardComponentBody::fillEDAComponentData(all);
  auto* const set = dynamic_cast<EDAComponentDataSet*>(&all);
  const auto [toCase, toBoard] = findJunctionPairs();
  if (!set || !toCase) return;
  set->resistanceUnit.initValue(resistanceUnit_);
  set->junctionToCaseResistance.initValue(toCase->value);
  set->junctionToBoardResistance.initValue(toBoard->value);
}

void PRJNetworkAssembly::applyEDAComponentData(zyndata::GenObjSizeDataSet& next, zyndata::GenObjSizeDataSet& previous,
                                               zyndata::DataChangeRecord& record) {
  BoardComponentBody::applyEDAComponentData(next, previous, record);
  auto* const now = dynamic_cast<EDAComponentDataSet*>(&next);
  auto* const old = dynamic_cast<EDAComponentDataSet*>(&previous);
  if (!now || !old) return;
  unsigned unit;
  if (now->resistanceUnit.getModifiedValue(unit)) {
    old->resistanceUnit.setStoredValue(resistanceUnit_);
    resistanceUnit_ = unit;
    record.mark(Change::parameter);
  }
  const auto [toCase, toBoard] = findJunctionPairs();
  if (!toCase) return;
  const auto take = [](const zyndata::Number& setting, zyndata::Number& before, NodeIdLink& pair) {
    double value;
    if (!setting.getModifiedValue(value)) return false;
    before.setStoredValue(pair.value);
    pair.value = value;
    return true;
  };
  const bool caseChanged = take(now->junctionToCaseResistance, old->junctionToCaseResistance, *toCase);
  const bool boardChanged = take(now->junctionToBoardResistance, old->junctionToBoardResistance, *toBoard);
  if (!caseChanged && !boardChanged) return;
  publishNodePairs(next.getContext());
  record.mark(Change::geometry);
}
