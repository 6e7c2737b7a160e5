// What the host's managers of geometry and of attributes have in common: which nodes are selected, and their values.
// These are shown, changed and given back through the data sets of the nodes' own classes; of a change only the
// settings that it touched are kept. An edit that its nodes do not take is refused, and leaves nothing behind.
#pragma once

#include <algorithm>
#include <memory>
#include <utility>

#include "EditReview.h"
#include "project/ProjectState.h"
#include "zyninterface/GuiNodeInterfaceManager.h"

template <class Manager>
class NodeValues : public Manager {
 public:
  using DataSet = zyndata::DataSet;
  using KeptData = zyncoreinterface::KeptData;
  using Node = zyncoreinterface::GuiInterface;
  using Nodes = zyncoreinterface::Nodes;
  using SelectionDependantState = zyncoreinterface::SelectionDependantState;

  const Nodes& getSelection() override { return selection_; }
  void select(Nodes nodes) {
    selection_ = std::move(nodes);
    isStateCurrent_ = false;
  }

  SelectionDependantState* getSelectionDependantStatePtr() override {
    if (selection_.empty()) return nullptr;
    if (!isStateCurrent_) getSelectionDependantState(selection_, selectionState_);
    return &selectionState_;
  }
  void getSelectionDependantState(const Nodes& nodes, SelectionDependantState& state) override {
    if (&state == &selectionState_) isStateCurrent_ = true;
    if (nodes.empty()) return state.setDataSet(nullptr);
    const bool isOneClass =
        std::ranges::all_of(nodes, [&](const Node* node) { return getTypeCode(*node) == getTypeCode(*nodes.front()); });
    std::unique_ptr<DataSet> merged = showValues(*nodes.front(), isOneClass);
    for (Node* node : Nodes(nodes.begin() + 1, nodes.end())) merged->merge(*showValues(*node, isOneClass));
    state.setDataSet(std::move(merged));
  }

  bool setData(const Nodes& nodes, DataSet& dataSet, KeptData& replaced) override {
    if (!std::ranges::all_of(nodes, [this](const Node* node) { return canChange(node); })) return false;
    const ProjectState before = state();
    const std::size_t first = replaced.size();
    const EditResult result = edit(nodes, dataSet, replaced);
    if (result != EditResult::taken) {
      KeptData ignored;
      for (std::size_t i = replaced.size(); i-- > first;) {
        restore(*this->getGuiNodeInterface(replaced[i].id), *replaced[i].dataSet, ignored);
      }
      replaced.resize(first);
    }
    if (replaced.size() == first) state() = before;
    return result != EditResult::refused;
  }
  bool setData(const KeptData& kept, KeptData& replaced) override {
    const auto nodeOf = [this](const auto& entry) { return this->getGuiNodeInterface(entry.id); };
    if (!std::ranges::all_of(kept, [&](const auto& entry) { return canChange(nodeOf(entry)); })) return false;
    for (auto entry = kept.rbegin(); entry != kept.rend(); ++entry) {
      restore(*nodeOf(*entry), *entry->dataSet, replaced);
    }
    return true;
  }

 protected:
  virtual uint32_t getTypeCode(const Node& node) const = 0;
  virtual bool canChange(const Node* node) = 0;  // null: it is gone. If not, a note says why
  // Of the node's own class, or the one that the classes of all nodes share.
  virtual std::unique_ptr<DataSet> makeDataSet(const Node& node, bool isOwn) = 0;
  virtual void fillDataSet(Node& node, DataSet& set) = 0;
  virtual void loadFields(Node& node, DataSet& set) = 0;  // those of the object's list, and nothing that follows
  // Lets the node take the changes, and sees to what follows from them.
  virtual void applyDataSet(Node& node, DataSet& next, DataSet& previous) = 0;
  virtual void restore(Node& node, DataSet& kept, KeptData& replaced) {
    const auto* const changes = dynamic_cast<const zyndata::ChangedSettings*>(&kept);
    if (!changes) return apply(node, kept, replaced);
    const std::unique_ptr<DataSet> whole = showValues(node, true);  // offers what the node has
    changes->putInto(*whole);
    apply(node, *whole, replaced);
  }

  virtual ProjectState& state() = 0;
  // Keeps what it replaced, also of an edit that is refused; notes say why. One that has changed nothing leaves
  // nothing.
  virtual EditResult edit(const Nodes& nodes, DataSet& next, KeptData& replaced) {
    EditResult result = EditResult::refused;
    for (Node* node : nodes) {
      std::unique_ptr<DataSet> old = makeDataSet(*node, true);
      applyDataSet(*node, next, *old);
      bool hasChanged = true;
      if (isPlainlyHeld(*node, next, *old)) {
        result = EditResult::taken;
      } else {
        const std::unique_ptr<DataSet> now = showValues(*node, true);
        const EditReview review{next, *old, *now};
        result = std::max(result, review.tell());
        hasChanged = review.hasChanged();
      }
      if (hasChanged) keep(*node, std::move(old), replaced);
    }
    return result;
  }
  void apply(Node& node, DataSet& next, KeptData& replaced) {
    std::unique_ptr<DataSet> old = makeDataSet(node, true);
    applyDataSet(node, next, *old);
    keep(node, std::move(old), replaced);
  }
  void keep(const Node& node, std::unique_ptr<DataSet> old, KeptData& replaced) {
    isStateCurrent_ = false;
    std::unique_ptr<DataSet> changes = zyndata::ChangedSettings::of(std::move(old));
    const bool isEmpty = dynamic_cast<zyndata::ChangedSettings*>(changes.get()) && !changes->isModified();
    if (!isEmpty) replaced.push_back({node.getId(), std::move(changes)});
  }
  std::unique_ptr<DataSet> showValues(Node& node, bool isOwn) {
    std::unique_ptr<DataSet> set = makeDataSet(node, isOwn);
    fillDataSet(node, *set);
    return set;
  }

  Nodes selection_;
  bool isStateCurrent_ = false;  // holds the present values of the selection

 private:
  bool isPlainlyHeld(Node& node, const DataSet& next, const DataSet& previous) {
    const uint32_t type = getTypeCode(node);
    if (!readBack_ || type != readBackType_) readBack_ = std::make_unique<ReadBack>(makeDataSet(node, true));
    readBackType_ = type;
    return readBack_->holds(next, previous, [&](DataSet& set) { loadFields(node, set); });
  }

  std::unique_ptr<ReadBack> readBack_;
  uint32_t readBackType_ = 0;  // of the objects that it serves
  SelectionDependantState selectionState_;
};
