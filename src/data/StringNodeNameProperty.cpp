/*
 * Keeps the chosen node by its number and asks the provider for the names each time the choices
 * are listed, so none are stored here. The model's value comes in by `setNode` or `load`, where
 * the first one stays until the state is reset. A change comes in by `changeNode` or `keep`, which
 * replace the node and mark the setting changed, and `take` then hands it back.
 */
#include "data/StringNodeNameProperty.h"

#include <algorithm>
#include <iterator>

namespace zyndata {
namespace {

std::weak_ptr<const StringNodeProviderInterface> watch(const StringNodeProviderInterface* provider) {
  return provider ? provider->watch() : std::weak_ptr<const StringNodeProviderInterface>();
}

}  // namespace

void StringNodeNameProperty::setNode(const StringNodeProviderInterface* provider, std::uint64_t node,
                                     std::uint64_t otherNode, unsigned tableId) {
  if (!isLoaded()) {
    node_ = node;
    otherNode_ = otherNode;
    markLoaded();
  }
  provider_ = watch(provider);
  tableId_ = tableId;
}

void StringNodeNameProperty::changeNode(const StringNodeProviderInterface* provider, std::uint64_t node) {
  keep(*this, node);
  provider_ = watch(provider);
}

bool StringNodeNameProperty::hasValue() const {
  unsigned chosen = noChoice;
  if (node_ != noNode) list(chosen);
  return chosen != noChoice;
}

bool StringNodeNameProperty::getModifiedNode(std::uint64_t& node) const {
  if (!isModified()) return false;
  node = node_;
  return true;
}

// `listAllNodes_` is not copied, so each setting keeps its own way of listing.
bool StringNodeNameProperty::copyValue(const Property& from) {
  const auto* other = dynamic_cast<const StringNodeNameProperty*>(&from);
  if (!other || !Cloned::copyValue(from)) return false;
  provider_ = other->provider_;
  node_ = other->node_;
  otherNode_ = other->otherNode_;
  tableId_ = other->tableId_;
  return true;
}

// The setting's own node goes first, so `chosen` is 0 whenever the provider knows it, even if its
// entry is excluded.
std::vector<NodeNameEntry> StringNodeNameProperty::list(unsigned& chosen) const {
  chosen = noChoice;
  std::vector<NodeNameEntry> nodes, offered;
  // The lock keeps the provider alive during the call. If it is gone, the list stays empty, while
  // `node_` keeps its number.
  if (const auto provider = provider_.lock()) provider->getNodeNames(nodes, otherNode_, tableId_);
  if (node_ != noNode) {
    const auto own =
        std::find_if(nodes.begin(), nodes.end(), [&](const NodeNameEntry& node) { return node.index == node_; });
    if (own != nodes.end()) {
      offered.push_back(*own);
      chosen = 0;
    }
    if (!listAllNodes_) return offered;
  }
  std::copy_if(nodes.begin(), nodes.end(), std::back_inserter(offered),
               [](const NodeNameEntry& node) { return !node.excluded; });
  return offered;
}

void load(StringNodeNameProperty& setting, std::uint64_t field) {
  if (setting.isLoaded()) return;
  setting.node_ = field;
  setting.markLoaded();
}

void keep(StringNodeNameProperty& setting, std::uint64_t field) {
  setting.node_ = field;
  setting.markChanged();
}

bool take(const StringNodeNameProperty& setting, std::uint64_t& field) { return setting.getModifiedNode(field); }

}  // namespace zyndata
