/*
 * Times zyncmd::filterTopmostNodes on 1,000 and 10,000 siblings that share a chain of ten
 * unselected ancestors. No selected node lies below another.
 */
#include <deque>

#include "commands/NodeUtilities.h"
#include "support/AtTwoSizes.h"

namespace {

struct Node : zyncoreinterface::GuiInterface {
  explicit Node(Node* parent) : parent(parent) {}
  zynguinodes::GuiNodeId getId() const override { return {}; }
  std::string getNodeName() const override { return {}; }
  GuiNode* getParent() const override { return parent; }
  std::vector<GuiNode*> getChildren() const override { return {}; }
  Node* parent;
};

// All selected nodes stand at depth 10.
const AtTwoSizes filtering("commands/topmost nodes", 1'000, 10'000, [](benchmark::State& state) {
  // A deque keeps its elements in place when it grows at the end, which the parent pointers and
  // the selection rely on.
  std::deque<Node> nodes;
  Node* parent = nullptr;
  for (int depth = 0; depth < 10; ++depth) parent = &nodes.emplace_back(parent);
  zyncmd::Nodes selected;
  for (int64_t i = 0; i < state.range(); ++i) selected.push_back(&nodes.emplace_back(parent));
  for (auto _ : state) {
    zyncmd::Nodes topmost;
    zyncmd::filterTopmostNodes(selected, topmost);
    benchmark::DoNotOptimize(topmost.data());
  }
});

}  // namespace
