#include "HostNodes.h"

#include <algorithm>
#include <vector>

#include "model/operations/GeometryTypes.h"

namespace {

constexpr unsigned geometryTree = 1;

template <class Base>
class HostNode final : public Base {
 public:
  HostNode(const HostNodes& nodes, PRJTransfObj& object, zynguinodes::GuiNodeId id)
      : nodes_(nodes), object_(object), id_(id) {}

  zynguinodes::GuiNodeId getId() const override { return id_; }
  std::string getNodeName() const override { return object_.getName(); }
  zynguinodes::GuiNode* getParent() const override {
    return object_.getParent() ? nodes_.nodeOf(*object_.getParent()) : nullptr;
  }
  std::vector<zynguinodes::GuiNode*> getChildren() const override {
    std::vector<zynguinodes::GuiNode*> children;
    if (PRJComposite* const composite = object_.asComposite()) {
      for (const auto& child : composite->children()) children.push_back(nodes_.nodeOf(*child));
    }
    return children;
  }
  unsigned getRow() const override { return object_.getParent() ? object_.getSiblingPosition() - 1 : 0; }
  unsigned getNameCount() const override { return nodes_.countNamesakesBefore(object_); }

  PRJTransfObj* getPrjTransfObj() override { return &object_; }
  ZYNDoubleBox getAbsoluteBoundingBox() override { return object_.getGlobalBounds(); }
  std::unique_ptr<zyndata::DataSet> getGeometryDataSet(bool) override {
    const GeometryType* const type = geometryTypeOf(object_.getTypeCode());
    if (!type) return nullptr;
    auto set = type->makeDataSet(&nodes_.getResolver());
    object_.fillDataSet(*set);
    return set;
  }
  zyncoreinterface::GuiGeometryNodeInterfaceType getNodeType() override {
    const GeometryType* const type = geometryTypeOf(object_.getTypeCode());
    return type ? type->interfaceType : zyncoreinterface::noInterfaceType;
  }

 private:
  const HostNodes& nodes_;
  PRJTransfObj& object_;
  zynguinodes::GuiNodeId id_;
};

}  // namespace

std::vector<PRJTransfObj*> withContent(PRJTransfObj& object) {
  std::vector<PRJTransfObj*> all{&object};
  object.appendDescendants(all);
  return all;
}

void HostNodes::enter(PRJTransfObj& object) {
  for (PRJTransfObj* one : withContent(object)) enterOne(*one);
}

void HostNodes::leave(PRJTransfObj& object) {
  for (const PRJTransfObj* one : withContent(object)) leaveOne(*one);
}

void HostNodes::rename(PRJTransfObj& object) {
  const unsigned number = numbers_.at(object.getSerial());
  forgetName(number);
  noteName(number, object.getName());
}

void HostNodes::enterOne(PRJTransfObj& object) {
  const unsigned number =
      numbers_.try_emplace(object.getSerial(), static_cast<unsigned>(numbers_.size() + 1)).first->second;
  Entry& entry = entries_[number];
  const Id id{geometryTree, number};
  if (!entry.node && object.asComposite()) {
    entry.node = std::make_unique<HostNode<zyninterface::GuiCompositeNodeInterface>>(*this, object, id);
  } else if (!entry.node) {
    entry.node = std::make_unique<HostNode<Node>>(*this, object, id);
  }
  noteName(number, object.getName());
}

void HostNodes::leaveOne(const PRJTransfObj& object) {
  const unsigned number = numbers_.at(object.getSerial());
  forgetName(number);
  entries_.erase(number);
}

void HostNodes::noteName(unsigned number, const char* name) {
  entries_.at(number).name = name;
  byName_[name].insert(number);
}

void HostNodes::forgetName(unsigned number) {
  const auto named = byName_.find(entries_.at(number).name);
  named->second.erase(number);
  if (named->second.empty()) byName_.erase(named);
}

HostNodes::Node* HostNodes::find(Id id) const {
  const auto entry = entries_.find(id.number);
  return id.type == geometryTree && entry != entries_.end() ? entry->second.node.get() : nullptr;
}

const HostNodes::Entry* HostNodes::entryOf(const ZYNSerial& serial) const {
  const auto number = numbers_.find(serial);
  const auto entry = number == numbers_.end() ? entries_.end() : entries_.find(number->second);
  return entry == entries_.end() ? nullptr : &entry->second;
}

HostNodes::Node* HostNodes::nodeOf(const PRJTransfObj& object) const {
  const Entry* const entry = entryOf(object.getSerial());
  return entry ? entry->node.get() : nullptr;
}

PRJTransfObj* HostNodes::findObject(const ZYNSerial& serial) const {
  const Entry* const entry = entryOf(serial);
  return entry ? entry->node->getPrjTransfObj() : nullptr;
}

zyncoreinterface::Nodes HostNodes::findByName(const std::string& name) const {
  zyncoreinterface::Nodes nodes;
  if (const auto named = byName_.find(name); named != byName_.end()) {
    for (const unsigned number : named->second) nodes.push_back(entries_.at(number).node.get());
  }
  return nodes;
}

bool HostNodes::hasChildNamed(const PRJComposite& parent, const std::string& name) const {
  const auto named = byName_.find(name);
  return named != byName_.end() && std::ranges::any_of(named->second, [&](unsigned number) {
           return entries_.at(number).node->getPrjTransfObj()->getParent() == &parent;
         });
}

unsigned HostNodes::countNamesakesBefore(const PRJTransfObj& object) const {
  const auto named = byName_.find(object.getName());
  if (named == byName_.end()) return 0;
  unsigned before = 0;
  for (const unsigned number : named->second) {
    const PRJTransfObj& other = *entries_.at(number).node->getPrjTransfObj();
    before += other.getParent() == object.getParent() && other.getSiblingPosition() < object.getSiblingPosition();
  }
  return before;
}
