#include "HostAttributeManager.h"

#include <algorithm>

#include "zynscript/Command.h"

using zynguinodes::GuiNodeId;

namespace {

class AttributeNode final : public zyninterface::GuiAttributeInterface {
 public:
  AttributeNode(const PRJProperty& attribute, GuiNodeId id) : attribute_(attribute), id_(id) {}
  GuiNodeId getId() const override { return id_; }
  std::string getNodeName() const override { return attribute_.getName(); }
  GuiNode* getParent() const override { return nullptr; }
  std::vector<GuiNode*> getChildren() const override { return {}; }

 private:
  const PRJProperty& attribute_;
  GuiNodeId id_;
};

// What a command keeps of an attribute that it deleted: the attribute itself.
class AttributeSnapshot final : public zyndata::DataSet {
 public:
  explicit AttributeSnapshot(std::unique_ptr<PRJProperty> attribute) : attribute(std::move(attribute)) {}
  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  void fillPropertySheet(zyndata::PropertySheet&) override {}

  std::unique_ptr<PRJProperty> attribute;  // null while it stands in the project
};

}  // namespace

template <class Rule>
HostAttributeManager::Nodes HostAttributeManager::those(Rule rule) {
  Nodes nodes;
  for (const auto& attribute : project_.getAttributes()) {
    if (rule(*attribute)) nodes.push_back(&nodeOf(*attribute));
  }
  return nodes;
}

zyninterface::GuiAttributeInterface& HostAttributeManager::nodeOf(const PRJProperty& attribute) {
  const unsigned number = resolver_.numberOf(attribute.getSerial());
  auto& node = nodes_[number];
  if (!node) node = std::make_unique<AttributeNode>(attribute, GuiNodeId{attribute.getTypeCode(), number});
  return *node;
}

HostAttributeManager::Nodes HostAttributeManager::getRootNodes() {
  return those([](const PRJProperty&) { return true; });
}

HostAttributeManager::Nodes HostAttributeManager::findByName(const std::string& name) {
  return those([&](const PRJProperty& attribute) { return attribute.hasName(name.c_str()); });
}

HostAttributeManager::Nodes HostAttributeManager::getAttributes(zyncoreinterface::GuiAttributeInterfaceType type) {
  return those([&](const PRJProperty& attribute) { return attribute.getTypeCode() == type; });
}

zyncoreinterface::GuiInterface* HostAttributeManager::getGuiNodeInterface(GuiNodeId id) {
  const PRJProperty* const attribute = resolver_.findByNumber(id.number);
  return attribute && attribute->getTypeCode() == id.type ? &nodeOf(*attribute) : nullptr;
}

bool HostAttributeManager::deleteAttributes(const zyncoreinterface::Ids& ids, zyncoreinterface::DataSets* removed) {
  for (const GuiNodeId id : ids) {
    const PRJProperty* const attribute = resolver_.findByNumber(id.number);
    if (attribute && attribute->getUseCount() == 0) continue;
    zynscript::note(attribute ? '"' + std::string(attribute->getName()) + "\" is in use" : "no such attribute");
    return false;
  }
  for (const GuiNodeId id : ids) {
    const PRJProperty* const attribute = resolver_.findByNumber(id.number);
    if (!attribute) continue;  // named twice
    nodes_.erase(id.number);
    auto snapshot = std::make_unique<AttributeSnapshot>(project_.removeAttribute(attribute->getSerial()));
    if (removed) removed->push_back(std::move(snapshot));
  }
  return true;
}

bool HostAttributeManager::createAttributes(const zyncoreinterface::DataSets& removed) {
  const auto snapshotOf = [](const auto& data) -> AttributeSnapshot& {
    return dynamic_cast<AttributeSnapshot&>(*data);
  };
  if (!std::ranges::all_of(removed, [&](const auto& data) { return snapshotOf(data).attribute != nullptr; })) {
    return false;
  }
  for (const auto& data : removed) project_.addAttribute(std::move(snapshotOf(data).attribute));
  return true;
}
