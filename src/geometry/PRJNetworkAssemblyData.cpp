// A thermal network in the sheet, of its own or of the board component that it models.
#include <algorithm>
#include <array>
#include <iterator>
#include <map>
#include <set>
#include <span>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/DataSetContext.h"
#include "datasets/EDAComponentDataSet.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkNode.h"

using zyndata::Access;
using zyndata::Change;
using zyndata::EDAComponentDataSet;
using zyndata::NetworkAssemblyDataSet;
using zyndata::NodeCapacitance;

namespace {

// Only the second end is dropped; the first end and the resistance stay in the row.
void leaveOpen(NodeIdLink& row) { row.second = {}; }
void leaveOpen(NodeCapacitance& row) { row.node = {}; }

// Without those at either end that are as before.
template <class Row>
std::span<Row> changedAmong(std::vector<Row>& rows, const std::vector<Row>& before) {
  // The common start is cut first, and the search from the back stops there, so that no row counts
  // in both. With A, B, C before and A, X, C now, the span is X alone; when one row is merely
  // deleted, it is empty. It points into `rows` and ends its use when those are resized.
  const auto [first, was] = std::ranges::mismatch(rows, before);
  const auto last =
      std::mismatch(rows.rbegin(), std::make_reverse_iterator(first), before.rbegin(), std::make_reverse_iterator(was));
  return {first, last.first.base()};
}

// Each pair of nodes, and each single one, has one row. What has one already is left open in another. Those that have
// changed are among `rows`.
template <class Row>
void leaveTwinsOpen(std::span<Row> changed, const std::vector<Row>& rows, const std::vector<Row>& before) {
  using Key = decltype(keyOf(rows[0]));
  std::map<Key, int> count;
  // Only keys of changed rows are counted, but over all rows, so that a new row is also held
  // against an untouched one.
  for (const Row& row : changed) count[keyOf(row)] = 0;
  // Rows with the empty key are no twins of each other, however many there are.
  count.erase(Key());
  for (const Row& row : rows) {
    if (const auto twins = count.find(keyOf(row)); twins != count.end()) ++twins->second;
  }
  for (Row& row : changed) {
    const auto twins = count.find(keyOf(row));
    // A row that stands in `before` just as it is keeps its nodes, even if it has moved into the
    // span. Each row opened lowers the count, so that one remains: of two equal new pairs, the
    // first is opened at count 2 and the second stays at count 1.
    if (twins == count.end() || twins->second < 2 || std::ranges::find(before, row) != before.end()) continue;
    --twins->second;
    leaveOpen(row);
  }
}

}  // namespace

// With those that a user has begun, but not those of nodes that are not there.
std::vector<NodeIdLink> PRJNetworkAssembly::listRows() const {
  if (haveAllRows()) return pairs_;
  std::vector<NodeIdLink> rows;
  std::ranges::copy_if(pairs_, std::back_inserter(rows), [this](const NodeIdLink& pair) { return hasRow(pair); });
  return rows;
}

bool PRJNetworkAssembly::hasRow(const NodeIdLink& pair) const {
  // An open end, with serial 0, does not keep a pair out of the table; an end whose node is not
  // found does.
  return std::ranges::all_of(std::array{&pair.first, &pair.second}, [this](const EntityRecord* end) {
    return end->serial == zynserial{} || findNode(ZYNSerial(end->serial));
  });
}

// `withRow_` counts the pairs from the start that are known to have a row. The search resumes
// there and does not look again at those passed, so a change that takes a node away or reorders
// `pairs_` has to set it back.
bool PRJNetworkAssembly::haveAllRows() const {
  while (withRow_ < pairs_.size() && hasRow(pairs_[withRow_])) ++withRow_;
  return withRow_ == pairs_.size();
}

void PRJNetworkAssembly::takeResistances(std::vector<NodeIdLink> rows, const NetworkAssemblyDataSet& from) {
  const std::vector<NodeIdLink> before = listRows();
  const std::span<NodeIdLink> changed = changedAmong(rows, before);
  // Rows outside the span came from `pairs_` and need no work. In the others each end takes the
  // identity of the node with its serial, and a row that links a node to itself is left open.
  for (NodeIdLink& row : changed) {
    for (EntityRecord* const end : {&row.first, &row.second}) *end = identityOf(findNode(ZYNSerial(end->serial)));
    if (row.first.serial == row.second.serial) leaveOpen(row);
  }
  // Undo brings back rows that were accepted earlier, so they go in without the check for twins.
  if (!from.holdsPrevious) leaveTwinsOpen(changed, rows, before);
  const std::size_t count = rows.size();
  if (!haveAllRows()) {
    // Pairs of absent nodes have no row, and would be lost with the edit. Take A-B, A-X, B-C with
    // X absent: the table shows A-B and B-C. When the user deletes B-C, `pairs_` becomes A-B, A-X
    // and `withRow_` becomes 1.
    std::ranges::copy_if(pairs_, std::back_inserter(rows), [this](const NodeIdLink& pair) { return !hasRow(pair); });
  }
  pairs_ = std::move(rows);
  forgetPlaces();
  withRow_ = count;
  publishNodePairs(from.getContext());
}

// With those that are switched off, which the sheet leaves out.
std::vector<NodeCapacitance> PRJNetworkAssembly::listCapacitances() const {
  std::vector<NodeCapacitance> rows = capacitances_;
  // The row of a node that is present stores just its serial, and the values come from the node.
  // They are read from its fields, as getFixedValue() gives 0 for one that is switched off.
  for (NodeCapacitance& row : rows) {
    if (const PRJNetworkNode* const node = findNode(row.node))
      row = {row.node, node->fixedValue_, node->hasFixedValue_};
  }
  for (const auto& child : children_) {
    const auto& node = static_cast<const PRJNetworkNode&>(*child);
    // A node with a value but no row gets one at the end: 2.5 switched off is listed as 2.5, off.
    // An unlisted node with 0 stays out.
    const bool isKept = node.fixedValue_ != 0 && !listed_.contains(node.getSerial());
    if (isKept) rows.push_back({node.getSerial(), node.fixedValue_, node.hasFixedValue_});
  }
  return rows;
}

void PRJNetworkAssembly::takeCapacitances(std::vector<NodeCapacitance> rows, const NetworkAssemblyDataSet& from) {
  const std::vector<NodeCapacitance> before = listCapacitances();
  for (NodeCapacitance& row : rows) {
    if (!findNode(row.node)) leaveOpen(row);
  }
  if (!from.holdsPrevious) {
    // Where a node has a row that is on, its rows that are off give way. If 2.5 is off and the
    // user adds 4, on, for the same node, only the 4 remains.
    std::set<ZYNSerial> on;
    for (const NodeCapacitance& row : rows) {
      if (row.isOn) on.insert(row.node);
    }
    std::erase_if(rows, [&](const NodeCapacitance& row) { return !row.isOn && on.contains(row.node); });
    // The span is taken after the erasure, which would invalidate it.
    leaveTwinsOpen(changedAmong(rows, before), rows, before);
  }
  // The old rows are cleared before the new ones are written, or new values would be wiped. After
  // an edit, a node whose row was deleted keeps its number and is listed again as off; on undo the
  // number goes too, or it would show up as an extra row.
  for (const NodeCapacitance& row : before) {
    PRJNetworkNode* const node = findNode(row.node);
    if (!node) continue;
    node->clearFixedValue();
    if (from.holdsPrevious) node->fixedValue_ = 0;  // what it keeps stands in the rows
  }
  listed_.clear();
  for (NodeCapacitance& row : rows) {
    PRJNetworkNode* const node = findNode(row.node);
    if (!node) continue;
    // The fields are set directly, because setFixedValue() would call listCapacitance() on this
    // network while its table is being rebuilt.
    node->hasFixedValue_ = row.isOn, node->fixedValue_ = row.capacitance;
    listed_.insert(row.node);
    row = {row.node};  // the node has the values
  }
  capacitances_ = std::move(rows);
  publishNodeValues(from.getContext());
}

void PRJNetworkAssembly::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<NetworkAssemblyDataSet*>(&all)) {
    x(set->resistanceUnit, resistanceUnit_, Change::parameter);
    x(set->capacitanceUnit, capacitanceUnit_, Change::parameter);
    // The data set goes along with the rows, as it tells whether they are undo data and which
    // context to inform.
    x(set->resistanceTable, Access{[this] { return listRows(); },
                                   [=, this](const std::vector<NodeIdLink>& rows) { takeResistances(rows, *set); }});
    x(set->capacitanceTable,
      Access{[this] { return listCapacitances(); },
             [=, this](const std::vector<NodeCapacitance>& rows) { takeCapacitances(rows, *set); }});
  }
  BoardComponentBody::exchange(x, all);
}

void PRJNetworkAssembly::fillDataSet(zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<NetworkAssemblyDataSet*>(&all)) set->setNetwork(getSerial(), children_.size());
  BoardComponentBody::fillDataSet(all);
}

void PRJNetworkAssembly::publishNodePairs(DataSetContext* context) const {
  if (context) context->setNetworkLinks(getIdentity(), getNodePairs());
}

void PRJNetworkAssembly::publishNodeValues(DataSetContext* context) const {
  if (!context) return;
  for (const auto& child : children_) {
    const auto& node = static_cast<const PRJNetworkNode&>(*child);
    // Nodes that are switched off are sent as well, as false and 0.
    context->setNodeValue(node.getIdentity(), node.hasFixedValue(), node.getFixedValue());
  }
}

// The board component that it models: its two resistances are those from the junction.

std::array<NodeIdLink*, 2> PRJNetworkAssembly::findJunctionPairs() {
  // Both pointers are set or neither, so callers test just the first. The order in `pairs_`
  // decides: the first complete pair is to the case, the second to the board. getNodePairCount()
  // and the test in the loop must agree on what is complete, or `next` would run past the array.
  // The pointers last until `pairs_` changes.
  std::array<NodeIdLink*, 2> found{};
  if (getNodePairCount() != found.size()) return found;
  auto next = found.begin();
  for (NodeIdLink& pair : pairs_) {
    if (!::keyOf(pair).first.isInvalid()) *next++ = &pair;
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
    // The present unit is stored for undo before it is replaced. The resistances themselves are
    // not converted.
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
  // Both are taken before either result is tested; joined in one condition, a changed case value
  // would skip that of the board.
  const bool caseChanged = take(now->junctionToCaseResistance, old->junctionToCaseResistance, *toCase);
  const bool boardChanged = take(now->junctionToBoardResistance, old->junctionToBoardResistance, *toBoard);
  if (!caseChanged && !boardChanged) return;
  publishNodePairs(next.getContext());
  record.mark(Change::geometry);
}
