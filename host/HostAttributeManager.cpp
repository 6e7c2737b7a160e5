#include "HostAttributeManager.h"

#include <algorithm>
#include <map>
#include <unordered_set>

#include "DetachedObject.h"
#include "HostLibraries.h"
#include "ModelText.h"
#include "StoredFile.h"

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

// What a command keeps of an attribute that it deleted: the attribute itself, and what hung on it.
class AttributeSnapshot final : public zyndata::DataSet {
 public:
  explicit AttributeSnapshot(PRJProperty& attribute) : attachments(attribute) {}
  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  void fillPropertySheet(zyndata::PropertySheet&) override {}

  HeldAttachments attachments;
  std::unique_ptr<PRJProperty> attribute;  // null while it stands in the project
};

}  // namespace

template <class Rule>
HostAttributeManager::Nodes HostAttributeManager::those(Rule rule) {
  Nodes nodes;
  for (const AttributeRule& type : attributeRules) {
    for (const PRJProperty* const attribute : project_.attributeLibrary.all(type.type)) {
      if (rule(*attribute)) nodes.push_back(&nodeOf(*attribute));
    }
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
  std::vector<PRJProperty*> going;
  std::unordered_set<const PRJProperty*> seen;
  std::map<const PRJEntity*, unsigned> usesAmongThem;  // such as that of a transient by a thermal attribute
  for (const GuiNodeId id : ids) {
    PRJProperty* const attribute = resolver_.findByNumber(id.number);
    if (!attribute) {
      zynscript::note("no such attribute");
      return false;
    }
    if (!seen.insert(attribute).second) continue;
    going.push_back(attribute);
    for (const auto& attached : attribute->attachments().getOwn()) ++usesAmongThem[attached.entity];
  }
  for (const PRJProperty* attribute : going) {
    if (attribute->getUseCount() == usesAmongThem[attribute]) continue;
    zynscript::note('"' + std::string(attribute->getName()) + "\" is in use");
    return false;
  }
  std::vector<unsigned> companions;
  for (const PRJProperty* attribute : going) {
    const auto along = companions_.find(resolver_.numberOf(attribute->getSerial()));
    if (along != companions_.end()) companions.insert(companions.end(), along->second.begin(), along->second.end());
  }
  takeOut(going, removed);
  for (const unsigned number : companions) {
    PRJProperty* const companion = resolver_.findByNumber(number);
    if (companion && companion->getUseCount() == 0) takeOut({companion}, removed);
  }
  project_.state.modified = 1;
  return true;
}

void HostAttributeManager::takeOut(const std::vector<PRJProperty*>& attributes, zyncoreinterface::DataSets* removed) {
  std::vector<std::unique_ptr<AttributeSnapshot>> snapshots;
  for (PRJProperty* attribute : attributes) snapshots.push_back(std::make_unique<AttributeSnapshot>(*attribute));
  for (std::size_t i = 0; i < attributes.size(); ++i) {
    nodes_.erase(resolver_.numberOf(attributes[i]->getSerial()));
    snapshots[i]->attribute = project_.attributeLibrary.remove(*attributes[i]);
    if (removed) removed->push_back(std::move(snapshots[i]));
  }
}

bool HostAttributeManager::createAttributes(const zyncoreinterface::DataSets& removed) {
  const auto snapshotOf = [](const auto& data) -> AttributeSnapshot& {
    return dynamic_cast<AttributeSnapshot&>(*data);
  };
  if (!std::ranges::all_of(removed, [&](const auto& data) { return snapshotOf(data).attribute != nullptr; })) {
    return false;
  }
  project_.state.modified = 1;
  std::vector<PRJProperty*> returned;
  for (const auto& data : removed) {
    returned.push_back(project_.attributeLibrary.add(std::move(snapshotOf(data).attribute)));
  }
  for (std::size_t i = 0; i < returned.size(); ++i) {
    snapshotOf(removed[i]).attachments.attachAgain(*returned[i], project_);
  }
  return true;
}

zyninterface::GuiAttributeInterface* HostAttributeManager::transfer(zyninterface::GuiLibraryEntryInterface& entry,
                                                                    bool& isNew) {
  PRJProperty* attribute = nullptr;
  noteErrorsOf(entry.getNodeName(), [&] {
    ModelReader reader(project_, resolver_, ModelReader::Purpose::add);
    reader.readEntities(storedIn(entry));
    attribute = reader.getLastAttribute();
    isNew = reader.isLastAttributeNew();
    if (!isNew) return attribute != nullptr;
    std::vector<unsigned> along;
    for (const PRJProperty* const one : reader.keep()) {
      if (one != attribute) along.push_back(resolver_.numberOf(one->getSerial()));
    }
    companions_[resolver_.numberOf(attribute->getSerial())] = std::move(along);
    return attribute != nullptr;
  });
  if (isNew) project_.state.modified = 1;
  return attribute ? &nodeOf(*attribute) : nullptr;
}

bool HostAttributeManager::saveToLibrary(zyninterface::GuiAttributeInterface& node,
                                         zyninterface::GuiLibraryInterface& library) {
  PRJProperty* const attribute = resolver_.findByNumber(node.getId().number);
  return attribute && noteErrorsOf("", [&] {
           ModelWriter writer(project_, resolver_);
           writer.add(*attribute);
           std::vector<NewEntry> entries{{EntryKind::attribute, attribute->getName()}};
           writer.moveInto(entries.front().stored);
           return addToLibrary(library, std::move(entries));
         });
}
