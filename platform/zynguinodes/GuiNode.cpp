#include "zynguinodes/GuiNode.h"

#include <algorithm>

namespace zynguinodes {
namespace {

std::vector<GuiNode*> siblingsBefore(const GuiNode& node) {
  const GuiNode* parent = node.getParent();
  if (!parent) return {};
  std::vector<GuiNode*> siblings = parent->getChildren();
  siblings.erase(std::find(siblings.begin(), siblings.end(), &node), siblings.end());
  return siblings;
}

std::vector<const GuiNode*> pathFromTop(const GuiNode* node) {
  std::vector<const GuiNode*> path;
  for (; node; node = node->getParent()) path.push_back(node);
  std::reverse(path.begin(), path.end());
  return path;
}

}  // namespace

unsigned GuiNode::getRow() const { return static_cast<unsigned>(siblingsBefore(*this).size()); }

unsigned GuiNode::getNameCount() const {
  const std::vector<GuiNode*> before = siblingsBefore(*this);
  const std::string name = getNodeName();
  return static_cast<unsigned>(
      std::count_if(before.begin(), before.end(), [&](const GuiNode* node) { return node->getNodeName() == name; }));
}

GuiNode* GuiNode::findChild(const std::string& name, unsigned nameCount) const {
  return findNamed(getChildren(), name, nameCount);
}

GuiNode* findNamed(const std::vector<GuiNode*>& nodes, const std::string& name, unsigned nameCount) {
  for (GuiNode* node : nodes) {
    if (node->getNodeName() == name && nameCount-- == 0) return node;
  }
  return nullptr;
}

bool OrderByNodeTree(const GuiNode* a, const GuiNode* b) {
  const auto pathA = pathFromTop(a), pathB = pathFromTop(b);
  const auto [inA, inB] = std::mismatch(pathA.begin(), pathA.end(), pathB.begin(), pathB.end());
  if (inA == pathA.end() || inB == pathB.end()) return inA == pathA.end() && inB != pathB.end();
  return (*inA)->getRow() < (*inB)->getRow();
}

}  // namespace zynguinodes
