// What the host's managers of geometry and of attributes have in common: which nodes are selected, and their values.
// These are shown and changed through the data sets of the nodes' own classes. Whether an edit has changed anything,
// and what undo gives back, follows from what the model holds (Step.h). An edit that its nodes do not take is refused,
// and leaves nothing behind.
#pragma once

#include <algorithm>
#include <memory>
#include <utility>

#include "host/edits/EditReview.h"
#include "host/edits/Step.h"
#include "model/ShownInTurn.h"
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
    if (replaced.size() == first) state() = before;
    return result != EditResult::refused;
  }
  // What is gone for good is passed over.
  bool setData(const KeptData& kept, KeptData& replaced) override {
    const auto nodeOf = [this](const auto& entry) { return this->getGuiNodeInterface(entry.id); };
    const auto isRefused = [&](const auto& entry) { return canReturn(entry.id) && !canChange(nodeOf(entry)); };
    if (std::ranges::any_of(kept, isRefused)) return false;
    for (auto entry = kept.rbegin(); entry != kept.rend(); ++entry) {
      if (Node* const node = nodeOf(*entry)) takeBack(*node, *entry->dataSet, replaced);
    }
    return true;
  }

 protected:
  using Record = zyndata::DataChangeRecord;

  virtual uint32_t getTypeCode(const Node& node) const = 0;
  virtual bool canReturn(zynguinodes::GuiNodeId id) const = 0;  // true also while it is there; false: gone for good
  virtual bool canChange(const Node* node) = 0;                 // null: it is gone. If not, a note says why
  // Of the node's own class, or the one that the classes of all nodes share.
  virtual std::unique_ptr<DataSet> makeDataSet(const Node& node, bool isOwn) = 0;
  virtual void fillDataSet(Node& node, DataSet& set) = 0;
  virtual void loadFields(Node& node, DataSet& set) = 0;  // those of the object's list, and nothing that follows
  virtual void applyDataSet(Node& node, DataSet& next, DataSet& previous, Record& record) = 0;
  virtual std::vector<PRJEntity*> thingsOf(Node& node) = 0;  // that an edit of the node can change, its own one first
  virtual FindEntity finderAt(Node& node) = 0;               // of these, and of what hangs on them
  // What follows from an edit, its undo and its redo.
  virtual void changed(Node& node, const std::string& formerName, const Record& record) = 0;

  virtual ProjectState& state() = 0;
  // Keeps what undoes it. What a node refuses is taken back there, and notes say why.
  virtual EditResult edit(const Nodes& nodes, DataSet& next, KeptData& replaced) {
    EditResult best = EditResult::refused;
    const EditReview edit(next);
    for (Node* node : nodes) {
      const std::unique_ptr<DataSet> old = makeDataSet(*node, true);
      EditReview::Sheets inTurn;
      if (edit.asksForHidden()) showInTurn(*node, inTurn);
      EditResult result = EditResult::taken;
      const auto review = [&] {
        if (!isPlainlyHeld(*node, next)) {
          if (edit.asksForHidden()) showInTurn(*node, inTurn);
          result = edit.tell(*old, *showValues(*node, true), inTurn).best;
        }
        return result == EditResult::taken;
      };
      change(
          *node, replaced, [&](Record& record) { applyDataSet(*node, next, *old, record); }, review);
      best = std::max(best, result);
    }
    return best;
  }
  // Makes a change to a node, and keeps what undoes it, unless nothing is different. Where `counts` then answers false,
  // the change is taken back.
  template <class Change, class Counts>
  void change(Node& node, KeptData& replaced, Change change, Counts counts) {
    const std::string name = node.getNodeName();
    Record record;
    edited_.start(thingsOf(node));
    change(record);
    std::unique_ptr<Step> step = edited_.end();
    const bool isTaken = counts();
    if (!step) return;
    if (!isTaken) return static_cast<void>(step->takeBack(finderAt(node)));
    changed(node, name, record);
    step->record = std::move(record);
    isStateCurrent_ = false;
    replaced.push_back({node.getId(), std::move(step)});
  }
  virtual void takeBack(Node& node, DataSet& kept, KeptData& replaced) {
    const std::string name = node.getNodeName();
    const auto& step = dynamic_cast<const Step&>(kept);
    replaced.push_back({node.getId(), step.takeBack(finderAt(node))});
    changed(node, name, step.record);
    isStateCurrent_ = false;
  }
  std::unique_ptr<DataSet> showValues(Node& node, bool isOwn) {
    std::unique_ptr<DataSet> set = makeDataSet(node, isOwn);
    fillDataSet(node, *set);
    return set;
  }

  Nodes selection_;
  bool isStateCurrent_ = false;  // holds the present values of the selection

 private:
  void showInTurn(Node& node, EditReview::Sheets& sheets) {  // appends them
    auto* const holder = dynamic_cast<ShownInTurn*>(thingsOf(node).front());
    if (holder) holder->showEach([&] { sheets.push_back(showValues(node, true)); });
  }
  bool isPlainlyHeld(Node& node, const DataSet& next) {
    const uint32_t type = getTypeCode(node);
    if (!readBack_ || type != readBackType_) readBack_ = std::make_unique<ReadBack>(makeDataSet(node, true));
    readBackType_ = type;
    return readBack_->holds(next, [&](DataSet& set) { loadFields(node, set); });
  }

  std::unique_ptr<ReadBack> readBack_;
  uint32_t readBackType_ = 0;  // of the objects that it serves
  EditedThings edited_;
  SelectionDependantState selectionState_;
};
