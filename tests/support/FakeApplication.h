// An application with a small tree of plates for the tests of commands: what a command does to it can be seen, undone
// and compared.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "data/Plate.h"
#include "zyninterface/GuiInterfaceManager.h"

// Keeps a tree of plates, a flat list of attributes and a set of running processes in memory, and
// hands them out through the manager interfaces. Lookups gather raw pointers and filter them. An
// edit pushes the replaced data of each plate, with the node's id, onto the caller's list, and the
// second setData plays such a list backwards. Parents own their children, so a pointer handed out,
// in the selection too, is good only until its node is removed.
class PlateNode : public zyninterface::GuiCompositeNodeInterface {
 public:
  PlateNode(PlateNode* parent, std::string name, unsigned number) : parent_(parent), number_(number) {
    plate.name = std::move(name);
  }

  // The number comes from the parent's number and its current count of children. Under the root,
  // which is 1, the first two children get 101 and 102, and the first child of 101 gets 10101.
  PlateNode& add(const std::string& name) {
    const auto number = static_cast<unsigned>(number_ * 100 + children_.size() + 1);
    // Children are held by pointer, so the reference answered stays good when the vector grows.
    return *children_.emplace_back(std::make_unique<PlateNode>(this, name, number));
  }
  // Goes by address, not by name, and destroys the child with everything below it. A node that is
  // not a direct child is left alone.
  void remove(const PlateNode& child) {
    std::erase_if(children_, [&](const auto& own) { return own.get() == &child; });
  }
  // Lists a parent before its children, and children in the order they were added, which is also
  // the order of what findByName answers.
  void collect(zyncoreinterface::Nodes& all) {
    all.push_back(this);
    for (const auto& child : children_) child->collect(all);
  }

  zynguinodes::GuiNodeId getId() const override { return {1, number_}; }
  std::string getNodeName() const override { return plate.name; }
  GuiNode* getParent() const override { return parent_; }
  std::vector<GuiNode*> getChildren() const override {
    std::vector<GuiNode*> nodes;
    for (const auto& child : children_) nodes.push_back(child.get());
    return nodes;
  }

  Plate plate;

 private:
  PlateNode* parent_;
  unsigned number_;
  std::vector<std::unique_ptr<PlateNode>> children_;
};

// Every node given to this manager has to be a PlateNode, as its plate is reached by an unchecked
// cast.
class PlateManager : public zyninterface::GuiGeometryNodeInterfaceManager {
 public:
  using Nodes = zyncoreinterface::Nodes;

  Nodes getRootNodes() override { return {&root}; }
  Nodes findByName(const std::string& name) override {
    Nodes all;
    root.collect(all);
    std::erase_if(all, [&](const auto* node) { return node->getNodeName() != name; });
    return all;
  }
  const Nodes& getSelection() override { return selection; }
  // Searches the tree afresh on each call, so an id whose node has been removed gives null rather
  // than a stale pointer.
  zyncoreinterface::GuiInterface* getGuiNodeInterface(zynguinodes::GuiNodeId id) override {
    Nodes all;
    root.collect(all);
    std::erase_if(all, [&](const auto* node) { return node->getId() != id; });
    return all.empty() ? nullptr : all.front();
  }
  zyncoreinterface::SelectionDependantState* getSelectionDependantStatePtr() override { return &state; }
  void getSelectionDependantState(const Nodes& nodes, zyncoreinterface::SelectionDependantState& filled) override {
    // The first node's set becomes the base and those of the others are merged into it. With no
    // nodes it stays null, and that is what the state receives.
    std::unique_ptr<PlateDataSet> merged;
    for (auto* node : nodes) {
      auto set = std::make_unique<PlateDataSet>();
      fill(plateOf(node), *set);
      if (merged)
        merged->merge(*set);
      else
        merged = std::move(set);
    }
    filled.setDataSet(std::move(merged));
  }
  // Selection and state have to change together, so tests should select through here rather than
  // assign to the selection. The state is a snapshot: a later setData does not refresh it.
  void select(Nodes nodes) {
    selection = std::move(nodes);
    getSelectionDependantState(selection, state);
  }

  bool setData(const Nodes& nodes, zyndata::DataSet& dataSet, zyncoreinterface::KeptData& replaced) override {
    // Refusing comes before the first plate is touched, so neither the plates nor the list of
    // replaced data change.
    if (refuses) return false;
    for (auto* node : nodes) applyTo(*node, dataSet, replaced);
    return true;
  }
  bool setData(const zyncoreinterface::KeptData& kept, zyncoreinterface::KeptData& replaced) override {
    // Backwards matters when a node occurs twice. If a name went from A to B and then to C, the
    // list holds A, then B; applying B first and A last ends at A, while going forwards would end
    // at B. The two lists must be different objects, because pushing to the one being walked could
    // invalidate its iterators.
    for (auto entry = kept.rbegin(); entry != kept.rend(); ++entry) {
      // Nodes are looked up by id, and an entry whose node is gone is skipped without making the
      // call fail.
      if (auto* node = getGuiNodeInterface(entry->id)) applyTo(*node, *entry->dataSet, replaced);
    }
    return true;
  }

  PlateNode root{nullptr, "Root Assembly", 1};
  Nodes selection;
  zyncoreinterface::SelectionDependantState state;  // what the property sheet edits
  bool refuses = false;

 private:
  static Plate& plateOf(zyncoreinterface::GuiInterface* node) { return static_cast<PlateNode*>(node)->plate; }
  static void applyTo(zyncoreinterface::GuiInterface& node, zyndata::DataSet& dataSet,
                      zyncoreinterface::KeptData& replaced) {
    auto old = std::make_unique<PlateDataSet>();
    // Needed for the call to apply only; what it records is dropped.
    FlagRecord record;
    apply(plateOf(&node), dataSet, *old, record);
    replaced.push_back({node.getId(), std::move(old)});
  }
};

// Stands outside the plate tree, with neither parent nor children.
class FakeAttribute : public zyninterface::GuiAttributeInterface {
 public:
  FakeAttribute(zynguinodes::GuiNodeId id, std::string name) : name(std::move(name)), id_(id) {}
  zynguinodes::GuiNodeId getId() const override { return id_; }
  std::string getNodeName() const override { return name; }
  GuiNode* getParent() const override { return nullptr; }
  std::vector<GuiNode*> getChildren() const override { return {}; }

  std::string name;

 private:
  zynguinodes::GuiNodeId id_;
};

class FakeAttributeManager : public zyninterface::GuiAttributeInterfaceManager {
 public:
  using Nodes = zyncoreinterface::Nodes;

  // The second part of the id is the position in the one list for all types: if the first
  // attribute has type 5 and the next type 7, their ids are {5, 0} and {7, 1}.
  FakeAttribute& add(unsigned type, const std::string& name) {
    return *attributes.emplace_back(
        std::make_unique<FakeAttribute>(zynguinodes::GuiNodeId{type, static_cast<unsigned>(attributes.size())}, name));
  }
  Nodes getAttributes(unsigned type) override {
    return those([&](const FakeAttribute& attribute) { return attribute.getId().type == type; });
  }
  Nodes findByName(const std::string& name) override {
    return those([&](const FakeAttribute& attribute) { return attribute.name == name; });
  }
  zyncoreinterface::GuiInterface* getGuiNodeInterface(zynguinodes::GuiNodeId id) override {
    const Nodes found = those([&](const FakeAttribute& attribute) { return attribute.getId() == id; });
    return found.empty() ? nullptr : found.front();
  }

  std::vector<std::unique_ptr<FakeAttribute>> attributes;

 private:
  // Answers raw pointers in the order the attributes were added; the list keeps ownership.
  template <class Rule>
  Nodes those(Rule rule) const {
    Nodes found;
    for (const auto& attribute : attributes) {
      if (rule(*attribute)) found.push_back(attribute.get());
    }
    return found;
  }
};

// Other processes: which of them run, and what was sent to them.
class FakeComms : public zyninterface::GuiCommsInterfaceManager,
                  public zyninterface::GuiMessageHandler,
                  public zyninterface::ActiveProcessHandler {
 public:
  // This object is its own message and process handler, so a test sets the answers of both on its
  // members.
  GuiMessageHandler* getGuiMessageHandler() override { return this; }
  ActiveProcessHandler* getActiveProcessHandler() override { return this; }
  zyninterface::ProjectControlMessageHandler* getProjectControlMessageHandler() override { return &projectControl; }
  bool isProcessActive(zynscript::AppType process) const override { return running.contains(process); }
  // Answers only whether the request is accepted. It starts nothing and leaves the running set as
  // it is, so a test that needs an active process inserts it there.
  bool startSolve() override { return acceptsRequests; }

  std::set<zynscript::AppType> running;
  zyninterface::ProjectControlMessageHandler projectControl;
  bool acceptsRequests = true;
};

// Owns the three managers as public members, so a test can prepare and inspect the same objects
// that a command gets through the interface.
struct FakeApplication : zyninterface::GuiInterfaceManager {
  zyninterface::GuiGeometryNodeInterfaceManager& getGuiGeometryNodeInterfaceManager() override { return geometry; }
  zyninterface::GuiAttributeInterfaceManager& getGuiAttributeInterfaceManager() override { return attributes; }
  zyninterface::GuiCommsInterfaceManager& getGuiCommsInterfaceManager() override { return comms; }

  PlateManager geometry;
  FakeAttributeManager attributes;
  FakeComms comms;
};
