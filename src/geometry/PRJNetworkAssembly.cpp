/*
 * Holds the resistances between a network's nodes and the order of its capacitances, and keeps
 * both in step as nodes join, leave, are copied or loaded. childLeft moves a leaving node's pairs
 * into the node, and bringBackPairs merges them in again when it returns. Searches use two indices
 * filled on demand: nodes_ by serial and places_ by pair. Appended pairs are picked up by the next
 * search, but code that removes, moves or re-ties pairs must call forgetPlaces, or a search
 * returns a wrong place. After loading, resolveNodeIndices ties stored positions to nodes.
 */
#include "geometry/PRJNetworkAssembly.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "base/DeveloperLines.h"
#include "geometry/PRJNetworkNode.h"
#include "records/RecordExchange.h"

namespace {

// A zero serial at either end marks a pair that is only begun. It is stored like the others, but
// getNodePairCount and placeOf pass over it.
bool isComplete(const NodeIdLink& link) {
  return link.first.serial != zynserial{} && link.second.serial != zynserial{};
}

bool names(const NodeIdLink& link, const zynserial& node) {
  return link.first.serial == node || link.second.serial == node;
}

}  // namespace

PRJNetworkAssembly::PRJNetworkAssembly(const PRJNetworkAssembly& other) : BoardComponentBody(other) {
  assignNodePairs(other);
}

PRJNetworkAssembly& PRJNetworkAssembly::operator=(const PRJNetworkAssembly& other) {
  if (this == &other) return *this;
  // Cleared first, so that a node that leaves during the base assignment finds no pairs to save.
  clearNodePairs();
  BoardComponentBody::operator=(other);
  assignNodePairs(other);
  return *this;
}

// The own nodes are copies of the source's, in their order.
void PRJNetworkAssembly::assignNodePairs(const PRJNetworkAssembly& source) {
  clearNodePairs();
  capacitances_.clear();
  listed_.clear();
  std::unordered_map<ZYNSerial, EntityRecord> copies;
  // Copies are matched with their originals by position; an original without a partner gets no
  // entry, so its pairs are left out below.
  const std::size_t count = std::min(children_.size(), source.children_.size());
  for (std::size_t i = 0; i < count; ++i) {
    copies.emplace(source.children_[i]->getSerial(), children_[i]->getIdentity());
  }
  tellDevelopers("assign theNodePairList size: " + std::to_string(source.getNodePairCount()) + '\n');
  for (const NodeIdLink& pair : source.pairs_) {
    const auto first = copies.find(ZYNSerial(pair.first.serial)), second = copies.find(ZYNSerial(pair.second.serial));
    if (first == copies.end() || second == copies.end()) continue;
    pairs_.push_back({first->second, second->second, pair.value, std::nullopt});
  }
  for (const zyndata::NodeCapacitance& row : source.capacitances_) {
    const auto copy = copies.find(row.node);
    const PRJNetworkNode* const node = copy == copies.end() ? nullptr : findNode(ZYNSerial(copy->second.serial));
    // The copied node is listed without a value, so only the order of the rows is carried over.
    if (node) listCapacitance(*node);
  }
  capacitanceUnit_ = source.capacitanceUnit_;
  resistanceUnit_ = source.resistanceUnit_;
}

void PRJNetworkAssembly::setCapacitanceUnit(uint32_t unit) {
  constexpr uint32_t count = 2;
  if (unit < count) capacitanceUnit_ = unit;
}

void PRJNetworkAssembly::setResistanceUnit(uint32_t unit) {
  constexpr uint32_t count = 3;
  if (unit < count) resistanceUnit_ = unit;
}

void PRJNetworkAssembly::setFromRecord(const NetworkAssemblyRecord& record) {
  setName(std::string(record.identity.getName()).c_str());
  setCapacitanceUnit(record.capacitanceUnit);
  setResistanceUnit(record.resistanceUnit);
}

void PRJNetworkAssembly::getRecord(NetworkAssemblyRecord& record) const {
  record.identity.setName(getName());
  record.capacitanceUnit = capacitanceUnit_;
  record.resistanceUnit = resistanceUnit_;
}

// Nodes

PRJNetworkNode* PRJNetworkAssembly::findNode(const ZYNSerial& serial) const {
  // The index is taken as current when its size fits, which would miss one node exchanged for
  // another. That is why takeChild and childLeft must update it themselves.
  if (nodes_.size() != children_.size()) {
    nodes_.clear();
    for (const auto& child : children_) nodes_.emplace(child->getSerial(), static_cast<PRJNetworkNode*>(child.get()));
  }
  const auto found = nodes_.find(serial);
  return found == nodes_.end() ? nullptr : found->second;
}

bool PRJNetworkAssembly::hasChildWithIdentity(const EntityRecord& node) const {
  const PRJNetworkNode* const found = findNode(ZYNSerial(node.serial));
  return found && found->getIdentity() == node;
}

bool PRJNetworkAssembly::getChildIdentityAt(std::size_t index, EntityRecord& node) const {
  if (index >= children_.size()) return false;
  node = children_[index]->getIdentity();
  return true;
}

std::optional<std::size_t> PRJNetworkAssembly::getChildIndex(const EntityRecord& node) const {
  const auto found = std::ranges::find_if(children_, [&](const auto& child) { return child->getIdentity() == node; });
  if (found == children_.end()) return std::nullopt;
  return children_.indexOf(**found);
}

std::map<ZYNSerial, PRJTransfObj*> PRJNetworkAssembly::collectChildrenBySerial() const {
  std::map<ZYNSerial, PRJTransfObj*> bySerial;
  for (const auto& child : children_) bySerial.emplace(child->getSerial(), child.get());
  return bySerial;
}

bool PRJNetworkAssembly::takeChild(std::unique_ptr<PRJTransfObj>& child, std::optional<std::size_t> place) {
  auto* const node = dynamic_cast<PRJNetworkNode*>(child.get());
  if (!node || !node->belongsTo(*this)) return false;
  // Asked before the base adds the child, since the counts differ afterwards. A complete index
  // gets the one new entry; otherwise findNode builds it anew.
  const bool knowsNodes = nodes_.size() == children_.size();
  if (!BoardComponentBody::takeChild(child, place)) return false;
  if (knowsNodes) nodes_.emplace(node->getSerial(), node);
  bringBackPairs(*node);
  // The saved place serves once and is capped at the end of the table: 4 in a table of 2 rows
  // becomes 2. A node that saved none but has a fixed value is listed last.
  if (const auto place = std::exchange(node->tablePlace_, {}); place && listed_.insert(node->getSerial()).second) {
    capacitances_.insert(capacitances_.begin() + std::min(*place, capacitances_.size()), {node->getSerial()});
  } else if (node->hasFixedValue_) {
    listCapacitance(*node);
  }
  return true;
}

void PRJNetworkAssembly::childLeft(PRJTransfObj& child) {
  auto& node = static_cast<PRJNetworkNode&>(child);
  nodes_.erase(node.getSerial());
  node.formerNetwork_ = getSerial();
  if (listed_.erase(node.getSerial()) > 0) {
    const auto row = std::ranges::find(capacitances_, node.getSerial(), &zyndata::NodeCapacitance::node);
    node.tablePlace_ = row - capacitances_.begin();
    capacitances_.erase(row);
  }
  node.savedLinks.clear();
  std::vector<NodeIdLink> others;
  // Places are those in the list before the node left. With A-B, B-C and C-D, a leaving B saves
  // A-B at 0 and B-C at 1, and C-D stays.
  for (std::size_t place = 0; place < pairs_.size(); ++place) {
    if (names(pairs_[place], node.getSerial())) {
      node.savedLinks.push_back({pairs_[place], place});
    } else {
      others.push_back(pairs_[place]);
    }
  }
  pairs_ = std::move(others);
  forgetPlaces();
}

void PRJNetworkAssembly::listCapacitance(const PRJNetworkNode& node) {
  if (listed_.insert(node.getSerial()).second) capacitances_.push_back({node.getSerial()});
}

// What the node has saved, and what nodes have saved that left before it and came back earlier.
void PRJNetworkAssembly::bringBackPairs(PRJNetworkNode& node) {
  std::vector<PRJNetworkNode::SavedLink> back;
  const auto takeFrom = [&](PRJNetworkNode& holder) {
    // A saved pair is released once each node it names is present; until then it stays with its
    // holder. Ends get the node's present identity, which covers a new name.
    std::erase_if(holder.savedLinks, [&](PRJNetworkNode::SavedLink& saved) {
      for (EntityRecord* const end : {&saved.link.first, &saved.link.second}) {
        if (end->serial == zynserial{}) continue;
        const PRJNetworkNode* const present = findNode(ZYNSerial(end->serial));
        if (!present) return false;
        *end = present->getIdentity();
      }
      // A pair set anew between the same nodes in the meantime wins over the saved one, which is
      // dropped.
      const bool isKnown = isComplete(saved.link) && findNodePairById(saved.link.first, saved.link.second);
      if (!isKnown) back.push_back(saved);
      return true;
    });
  };
  takeFrom(node);
  bool isWaiting = !node.savedLinks.empty();
  // If A left before B, the pair A-B is saved in A alone. When A returns first it waits there, and
  // the return of B must search the other nodes for it. The flag spares that walk when nothing
  // waits.
  if (hasWaitingPairs_) {
    for (const auto& child : children_) {
      auto& other = static_cast<PRJNetworkNode&>(*child);
      takeFrom(other);
      isWaiting |= !other.savedLinks.empty();
    }
  }
  hasWaitingPairs_ = isWaiting;
  if (back.empty()) return;

  std::ranges::stable_sort(back, {}, &PRJNetworkNode::SavedLink::place);
  std::vector<NodeIdLink> all;
  all.reserve(pairs_.size() + back.size());
  auto other = pairs_.begin();
  // Present pairs fill the list up to each saved place. With P, Q, R present and S saved at 2 the
  // result is P, Q, S, R; a place beyond the end puts S last.
  for (const auto& [link, place] : back) {
    while (all.size() < place && other != pairs_.end()) all.push_back(*other++);
    all.push_back(link);
  }
  all.insert(all.end(), other, pairs_.end());
  pairs_ = std::move(all);
  forgetPlaces();
}

// Pairs

std::size_t PRJNetworkAssembly::HashOfPair::operator()(const PairKey& key) const {
  const std::hash<ZYNSerial> hash;
  return hash(key.first) * 31 + hash(key.second);
}

PRJNetworkAssembly::PairKey PRJNetworkAssembly::keyOf(const ZYNSerial& a, const ZYNSerial& b) {
  return a < b ? PairKey(a, b) : PairKey(b, a);
}

void PRJNetworkAssembly::forgetPlaces() const {
  places_.clear();
  placed_ = withRow_ = 0;
}

std::size_t PRJNetworkAssembly::placeOf(const ZYNSerial& a, const ZYNSerial& b) const {
  // Goes on where the last search stopped, so appended pairs need no rebuild. A begun pair is
  // passed over and not visited again, hence completing one in place calls for forgetPlaces. Of
  // two pairs with one key the earlier keeps the entry.
  for (; placed_ < pairs_.size(); ++placed_) {
    const NodeIdLink& pair = pairs_[placed_];
    if (isComplete(pair))
      places_.try_emplace(keyOf(ZYNSerial(pair.first.serial), ZYNSerial(pair.second.serial)), placed_);
  }
  const auto found = places_.find(keyOf(a, b));
  return found == places_.end() ? nowhere : found->second;
}

const NodeIdLink* PRJNetworkAssembly::findPair(const ZYNSerial& a, const ZYNSerial& b) const {
  const std::size_t place = placeOf(a, b);
  return place == nowhere ? nullptr : &pairs_[place];
}

bool PRJNetworkAssembly::setNodePair(const PRJTransfObj* a, const PRJTransfObj* b, double value, bool appendAlways) {
  return a && b && setNodePairById(a->getIdentity(), b->getIdentity(), value, appendAlways);
}

bool PRJNetworkAssembly::setNodePairById(const EntityRecord& a, const EntityRecord& b, double value, bool appendAlways,
                                         std::optional<std::pair<uint32_t, uint32_t>> positions) {
  const ZYNSerial from(a.serial), to(b.serial);
  // Two invalid serials are equal without being one node, so a pair begun with both ends empty
  // passes this test.
  if (from == to && !from.isInvalid()) return false;
  // With appendAlways neither the nodes nor an existing pair is looked for; avoiding duplicates is
  // up to the caller.
  if (!appendAlways) {
    if (!findNode(from) || !findNode(to)) return false;
    if (const std::size_t place = placeOf(from, to); place != nowhere) {
      pairs_[place].value = value;
      pairs_[place].positions = positions;
      return true;
    }
  }
  pairs_.push_back({a, b, value, positions});
  return true;
}

// By a search, since what comes behind the pair gets another place.
std::optional<NodeIdLink> PRJNetworkAssembly::takeOutPair(const ZYNSerial& a, const ZYNSerial& b) {
  const auto found = std::ranges::find_if(pairs_, [&](const NodeIdLink& pair) { return pair.connects(a, b); });
  if (found == pairs_.end()) return std::nullopt;
  const NodeIdLink pair = *found;
  pairs_.erase(found);
  forgetPlaces();
  return pair;
}

void PRJNetworkAssembly::clearNodePairs() {
  pairs_.clear();
  forgetPlaces();
}

bool PRJNetworkAssembly::addNodePair(const NodeIdLink& pair) {
  const bool joinsItself = pair.first == pair.second && !ZYNSerial(pair.first.serial).isInvalid();
  // Infinite values and those that are no number are refused too. The search knows complete pairs
  // only, so several begun ones can stand side by side.
  if (joinsItself || !std::isfinite(pair.value) || findNodePairById(pair.first, pair.second)) return false;
  pairs_.push_back(pair);
  return true;
}

const NodeIdLink* PRJNetworkAssembly::getNodePairAt(std::size_t index) const {
  for (const NodeIdLink& pair : pairs_) {
    // The index is lowered at complete pairs only. With a begun pair first, then A-B and C-D, 0
    // gives A-B and 1 gives C-D.
    if (isComplete(pair) && index-- == 0) return &pair;
  }
  return nullptr;
}

std::vector<NodeIdLink> PRJNetworkAssembly::getNodePairs() const {
  std::vector<NodeIdLink> complete;
  std::ranges::copy_if(pairs_, std::back_inserter(complete), isComplete);
  return complete;
}

std::size_t PRJNetworkAssembly::getNodePairCount() const {
  return static_cast<std::size_t>(std::ranges::count_if(pairs_, isComplete));
}

void PRJNetworkAssembly::updateNodeName(const PRJNetworkNode& node) {
  const EntityRecord identity = node.getIdentity();
  for (NodeIdLink& pair : pairs_) pair.updateNodeName(identity);
}

void PRJNetworkAssembly::resolveNodeIndices(bool keepUnresolved) {
  std::erase_if(pairs_, [&](NodeIdLink& pair) {
    if (!pair.positions) return false;
    const auto [first, second] = *pair.positions;
    EntityRecord from, to;
    const bool hasFirst = getChildIdentityAt(first, from), hasSecond = getChildIdentityAt(second, to);
    // One node found is enough to keep the pair. With three nodes and positions 1 and 9, the first
    // end is set from the child at 1 and the second stays as it was recorded.
    const bool isResolved = hasFirst || hasSecond;
    if (hasFirst && hasSecond && first != second) pair.second = to;  // it may have been the node that is now the first
    if (hasFirst) pair.setFirstNode(from);
    if (hasSecond) pair.setSecondNode(to);
    if (isResolved) pair.positions.reset();
    return !isResolved && !keepUnresolved;
  });
  forgetPlaces();
}

void PRJNetworkAssembly::updateNodeIndices() {
  std::unordered_map<ZYNSerial, uint32_t> indices;
  for (const auto& child : children_) indices.emplace(child->getSerial(), static_cast<uint32_t>(indices.size()));
  for (NodeIdLink& pair : pairs_) {
    const auto first = indices.find(ZYNSerial(pair.first.serial)), second = indices.find(ZYNSerial(pair.second.serial));
    // A pair with neither node here keeps the positions it has, if any.
    if (first == indices.end() && second == indices.end()) continue;
    auto& [a, b] = pair.positions ? *pair.positions : pair.positions.emplace();
    if (first != indices.end()) a = first->second;
    if (second != indices.end()) b = second->second;
  }
}

void PRJNetworkAssembly::exchangeRecords(RecordExchange& x) {
  x("resistanceUnit", resistanceUnit_);
  x("capacitanceUnit", capacitanceUnit_);
  x(
      "resistances",
      [this] {
        std::vector<NodePairRecord> rows;
        rows.reserve(pairs_.size());
        for (const NodeIdLink& pair : pairs_) {
          // Without positions the row carries two zeros, which the flag before them tells from
          // real ones.
          const auto [first, second] = pair.positions.value_or(std::pair<uint32_t, uint32_t>());
          rows.push_back({pair.first, pair.second, pair.value, pair.positions.has_value(), {first, second}});
        }
        return rows;
      },
      [this](const std::vector<NodePairRecord>& rows) {
        clearNodePairs();
        for (const NodePairRecord& row : rows) {
          // Taken over without looking for the nodes; the positions wait for resolveNodeIndices.
          pairs_.push_back({row.first, row.second, row.resistance, std::nullopt});
          if (row.hasPositions != 0) pairs_.back().positions.emplace(row.positions[0], row.positions[1]);
        }
      });
  x(
      "capacitances",
      [&] {
        std::vector<NodeCapacitanceRecord> rows;
        for (const auto& [node, capacitance, isOn] : capacitances_) {
          const PRJNetworkNode* const present = findNode(node);
          // A node that is present but has no fixed value keeps its row only where the exchange
          // knows sheets. Rows with no node here are written either way.
          const bool hasValue = !present || present->hasFixedValue();
          if (hasValue || x.knowsSheets()) rows.push_back({node, capacitance, isOn});
        }
        return rows;
      },
      [this](const std::vector<NodeCapacitanceRecord>& rows) {
        // Both are emptied together, since listed_ has to match the rows. Rows without a node stay
        // out of it, so there can be several.
        capacitances_.clear();
        listed_.clear();
        for (const auto& [node, capacitance, isOn] : rows) {
          capacitances_.push_back({ZYNSerial(node), capacitance, isOn != 0});
          if (node != zynserial{}) listed_.insert(ZYNSerial(node));
        }
      });
  // Which an edit of the table changes in the nodes. What one of a node has changed is given back there and here, so
  // each node has a row of its own, also without a capacitance.
  x.ofSheet(
      "capacitancesOfNodes",
      [this] {
        std::vector<NodeCapacitanceRecord> rows;
        rows.reserve(children_.size());
        for (const auto& child : children_) {
          const auto& node = static_cast<const PRJNetworkNode&>(*child);
          rows.push_back({node.getSerial(), node.fixedValue_, node.hasFixedValue_});
        }
        return rows;
      },
      [this](const std::vector<NodeCapacitanceRecord>& rows) {
        // Changes the nodes alone; the order of the table stays, and a serial with no child here
        // is skipped.
        for (const auto& [serial, capacitance, isOn] : rows) {
          PRJNetworkNode* const node = findNode(ZYNSerial(serial));
          if (!node) continue;
          node->hasFixedValue_ = isOn != 0;
          node->fixedValue_ = capacitance;
        }
      });
}
