#include "data/NodeNameProperty.h"

#include <algorithm>
#include <cstdint>
#include <string>

namespace zyndata {

NodeNamePropertyInterface::NodeNamePropertyInterface(std::string_view name)
    : AbstractNameChoiceProperty(0, name, ValueType::nodeName) {}

NodeNamePropertyInterface::NodeNamePropertyInterface(DataSet& owner, unsigned id, std::string_view name)
    : AbstractNameChoiceProperty(owner, id, name, ValueType::nodeName) {}

bool NodeNamePropertyInterface::isNodeNameProperty() const {
  return dynamic_cast<const NodeNameProperty*>(this) != nullptr;
}

bool NodeNamePropertyInterface::merge(const Property& other) {
  struct Choice {
    explicit Choice(const NodeNamePropertyInterface& setting) { hasValue = setting.getChoices(index, names); }
    bool hasValue;
    std::uint64_t index = noChoice;
    std::vector<std::string> names;
  };
  bool same = false;
  if (const auto* node = dynamic_cast<const NodeNamePropertyInterface*>(&other)) {
    const Choice own(*this), its(*node);
    same = own.index == its.index && own.names.size() == its.names.size();
    if (same && own.hasValue && its.hasValue && own.index < own.names.size()) {
      same = own.names[own.index] == its.names[its.index];
    }
  }
  setValid(valid && other.valid && same);  // also when a third object agrees with the first again
  setVisible(visibility != Visibility::hidden && other.visibility != Visibility::hidden);
  return same;
}

bool NodeNamePropertyInterface::refuse() {
  markModified();
  return false;
}

NodeNameProperty::NodeNameProperty(DataSet& owner, unsigned id, std::string_view name)
    : Cloned(owner, id, name), node_(owner.getAttributeResolver(), {}) {}

void NodeNameProperty::initNodeReference(const ZYNSerial& node, AttributeResolver* resolver) {
  if (isLoaded()) return;
  node_.setNode(node, resolver);
  markLoaded();
}

void NodeNameProperty::setNodeReference(const ZYNSerial& node, AttributeResolver* resolver) {
  node_.setNode(node, resolver);
  markChanged();
}

bool NodeNameProperty::getModifiedNode(PRJTransfObj*& node) const {
  if (!isModified()) return false;
  node = getSelectedNode();
  return true;
}

bool NodeNameProperty::copyValue(const Property& from) {
  const auto* other = dynamic_cast<const NodeNameProperty*>(&from);
  if (!other || !Cloned::copyValue(from)) return false;
  node_.setNode(other->node_.getSerial(), node_.getResolver() ? node_.getResolver() : other->node_.getResolver());
  return true;
}

void NodeNameProperty::getValueString(std::string& text, unsigned* occurrence) const {
  Cloned::getValueString(text, occurrence);
  if (!occurrence || !parent_ || !getSelectedNode()) return;
  NodeNameProperty empty(*this);
  empty.node_.setNode({});
  const std::vector<NamedObject> offered = parent_->listNodes(empty);
  const auto own = std::ranges::find(offered, node_.getSerial(), &NamedObject::serial);
  if (own == offered.end()) return;
  *occurrence = static_cast<unsigned>(std::ranges::count(offered.begin(), own, own->name, &NamedObject::name));
}

std::vector<NamedObject> NodeNameProperty::list(unsigned& chosen) const {
  std::vector<NamedObject> nodes;
  if (parent_) nodes = parent_->listNodes(*this);
  const ZYNSerial selected = getSelectedNode() ? node_.getSerial() : ZYNSerial();  // what is gone reads as no object
  const auto at =
      std::find_if(nodes.begin(), nodes.end(), [&](const NamedObject& node) { return node.serial == selected; });
  chosen = at == nodes.end() ? noChoice : static_cast<unsigned>(at - nodes.begin());
  return nodes;
}

std::vector<NamedObject> SimpleNodeNamePropertyParent::listNodes(const NodeNameProperty& asking) const {
  const ZynNodeId& own = asking.getNodeReference();
  if (exclusive_ && own.getNode()) return {{own.getSerial(), own.getName()}};
  std::vector<NamedObject> nodes;
  if (resolver_) nodes = resolver_->listObjects(typeCode_);
  if (!exclusive_) {
    nodes.insert(nodes.begin(), {ZYNSerial(), "noAssociation"});
    return nodes;
  }
  std::erase_if(nodes, [](const NamedObject& node) { return node.useCount != 0; });
  return nodes;
}

void load(NodeNameProperty& setting, const ZYNSerial& field) {
  setting.initNodeReference(field, setting.getNodeReference().getResolver());
}

void keep(NodeNameProperty& setting, const ZYNSerial& field) {
  setting.setNodeReference(field, setting.getNodeReference().getResolver());
}

bool take(const NodeNameProperty& setting, ZYNSerial& field) {
  if (!setting.isModified()) return false;
  field = setting.getNodeReference().getSerial();
  return true;
}

}  // namespace zyndata
