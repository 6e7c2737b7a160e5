#include "zynscript/NodePath.h"

#include <algorithm>

namespace zynscript {

using zynguinodes::GuiNode;

NodePath::NodePath(const XMLNode& element, std::string_view stepName) {
  const MissedLookups optional;
  const XMLNode* step = element.getChild(stepName);
  std::string name;
  if (!step && element.getAttribute("name", name)) {
    steps_.push_back({name, 0});
    isAnywhere_ = true;
  }
  for (; step; step = step->getChild(stepName)) {
    Step& read = steps_.emplace_back();
    step->getAttribute("name", read.name);
    step->getAttribute("count", read.count);
  }
}

NodePath::NodePath(const GuiNode* node) {
  for (; node; node = node->getParent())
    steps_.push_back({node->getNodeName(), static_cast<int>(node->getNameCount())});
  std::reverse(steps_.begin(), steps_.end());
}

void NodePath::write(XMLNode& element, std::string_view stepName) const {
  if (isAnywhere_) return element.addAttribute("name", steps_.front().name);
  XMLNode* parent = &element;
  for (const Step& step : steps_) {
    parent = &parent->addChild(XMLNode(stepName));
    parent->addAttribute("name", step.name);
    if (step.count > 0) parent->addAttribute("count", step.count);
  }
}

bool NodePath::names(const GuiNode& node) const {
  if (isAnywhere_) return node.getNodeName() == steps_.front().name;
  const GuiNode* at = &node;
  for (auto step = steps_.rbegin(); step != steps_.rend(); ++step, at = at->getParent()) {
    if (!at || at->getNodeName() != step->name || static_cast<int>(at->getNameCount()) != step->count) return false;
  }
  return !isEmpty() && !at;
}

GuiNode* NodePath::findBelow(std::vector<GuiNode*> candidates) const {
  if (isAnywhere_) return nullptr;
  GuiNode* found = nullptr;
  for (const Step& step : steps_) {
    int left = step.count;
    const auto fits = [&](const GuiNode* node) { return node->getNodeName() == step.name && left-- == 0; };
    const auto at = std::find_if(candidates.begin(), candidates.end(), fits);
    if (at == candidates.end()) return nullptr;
    found = *at;
    candidates = found->getChildren();
  }
  return found;
}

}  // namespace zynscript
