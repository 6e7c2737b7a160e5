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
      for (const auto& child : composite->userChildren()) children.push_back(nodes_.nodeOf(*child));
    }
    return children;
  }
  unsigned getRow() const override { return object_.getParent() ? object_.getSiblingPosition() - 1 : 0; }
  unsigned getNameCount() const override { return nodes_.countNamesakesBefore(object_); }
  zynguinodes::GuiNode* findChild(const std::string& name, unsigned nameCount) const override {
    return nodes_.findChild(object_, name, nameCount);
  }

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
  std::vector<PRJTransfObj*> all;
  const auto append = [&all](const auto& self, PRJTransfObj& one) -> void {
    all.push_back(&one);
    PRJComposite* const composite = one.asComposite();
    if (!composite) return;
    for (const auto& child : composite->userChildren()) self(self, *child);
  };
  append(append, object);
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
  entry.parent = object.getParent() ? numbers_.at(object.getParent()->getSerial()) : 0;
  noteName(number, object.getName());
}

void HostNodes::leaveOne(const PRJTransfObj& object) {
  const unsigned number = numbers_.at(object.getSerial());
  forgetName(number);
  entries_.erase(number);
}

void HostNodes::noteName(unsigned number, const char* name) {
  Entry& entry = entries_.at(number);
  entry.name = name;
  byName_[name][entry.parent].insert(number);
}

void HostNodes::forgetName(unsigned number) {
  const Entry& entry = entries_.at(number);
  const auto named = byName_.find(entry.name);
  const auto inside = named->second.find(entry.parent);
  inside->second.erase(number);
  if (inside->second.empty()) named->second.erase(inside);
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
    for (const auto& [parent, numbers] : named->second) {
      for (const unsigned number : numbers) nodes.push_back(entries_.at(number).node.get());
    }
  }
  return nodes;
}

const HostNodes::Numbers& HostNodes::childrenNamed(const PRJTransfObj* parent, const std::string& name) const {
  static const Numbers none;
  const auto named = byName_.find(name);
  if (named == byName_.end()) return none;
  const auto inside = named->second.find(parent ? numbers_.at(parent->getSerial()) : 0);
  return inside == named->second.end() ? none : inside->second;
}

bool HostNodes::hasChildNamed(const PRJComposite& parent, const std::string& name) const {
  return !childrenNamed(&parent, name).empty();
}

unsigned HostNodes::countNamesakesBefore(const PRJTransfObj& object) const {
  const auto standsBefore = [&](unsigned number) {
    return entries_.at(number).node->getPrjTransfObj()->getSiblingPosition() < object.getSiblingPosition();
  };
  return static_cast<unsigned>(
      std::ranges::count_if(childrenNamed(object.getParent(), object.getName()), standsBefore));
}

HostNodes::Node* HostNodes::findChild(const PRJTransfObj& parent, const std::string& name,
                                      unsigned namesakesBefore) const {
  std::vector<Node*> named;
  for (const unsigned number : childrenNamed(&parent, name)) named.push_back(entries_.at(number).node.get());
  if (namesakesBefore >= named.size()) return nullptr;
  const auto sought = named.begin() + namesakesBefore;
  std::ranges::nth_element(named, sought, {}, &Node::getRow);
  return *sought;
}
