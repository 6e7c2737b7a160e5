/*
 * Turns the names and counts that lead from a tree's top to a node into elements and back, and
 * finds the node again among live trees. A path is read from an element or climbed from a node.
 * Lookups then follow its steps from the top and stop at the first that fits nothing, while
 * ambiguous names and counts that are too high are passed on as notes.
 */
#include "zynscript/NodePath.h"

#include <algorithm>

#include "zynscript/Command.h"

namespace zynscript {

using zynguinodes::GuiNode;

// Nested steps win over a `name` attribute, which counts only where there are none. With neither,
// the path stays empty.
NodePath::NodePath(const XMLNode& element, std::string_view stepName) {
  const OptionalLookups optional;
  const XMLNode* step = element.getChild(stepName);
  std::string name;
  if (!step && element.getAttribute("name", name)) {
    steps_.push_back({name, 0});
    isNameAlone_ = true;
  }
  for (; step; step = step->getChild(stepName)) {
    Step& read = steps_.emplace_back();
    step->getAttribute("name", read.name);
    read.isCounted = step->getAttribute("count", read.count);
  }
}

NodePath::NodePath(const GuiNode* node) {
  for (; node; node = node->getParent())
    steps_.push_back({node->getNodeName(), static_cast<int>(node->getNameCount()), true});
  std::reverse(steps_.begin(), steps_.end());
}

void NodePath::write(XMLNode& element, std::string_view stepName) const {
  if (isNameAlone_) return element.addAttribute("name", steps_.front().name);
  XMLNode* parent = &element;
  for (const Step& step : steps_) {
    parent = &parent->addChild(XMLNode(stepName));
    parent->addAttribute("name", step.name);
    if (step.count > 0) parent->addAttribute("count", step.count);
  }
}

bool NodePath::isEndOf(const GuiNode& node) const {
  const GuiNode* at = &node;
  // Compares from the last step upwards. A path longer than the node's ancestry runs into null and
  // does not match.
  for (std::size_t i = steps_.size(); i-- > 0; at = at->getParent()) {
    if (!at || at->getNodeName() != steps_[i].name) return false;
  }
  return !isEmpty();
}

std::string NodePath::asText(std::string_view elementName, std::string_view stepName) const {
  const std::string element(elementName), opening = '<' + std::string(stepName) + " name=\"",
                                          closing = "</" + std::string(stepName) + '>';
  // `end` grows at its front, so that the step opened last is closed first.
  std::string text = '<' + element + '>', end = "</" + element + '>';
  for (std::size_t i = 0; i < steps_.size(); ++i) {
    text += opening + steps_[i].name + '"';
    if (steps_[i].count > 0) text += " count=\"" + std::to_string(steps_[i].count) + '"';
    const bool isLast = i + 1 == steps_.size();
    text += isLast ? "/>" : ">";
    if (!isLast) end.insert(0, closing);
  }
  return text + end;
}

namespace {

GuiNode* findNext(const GuiNode* parent, const std::vector<GuiNode*>& roots, const std::string& name, unsigned count) {
  return parent ? parent->findChild(name, count) : zynguinodes::findNamed(roots, name, count);
}

}  // namespace

GuiNode* NodePath::findBelow(const std::vector<GuiNode*>& roots) const {
  if (isNameAlone_) return nullptr;
  GuiNode* found = nullptr;
  for (const Step& step : steps_) {
    const GuiNode* const parent = found;
    found = findNext(parent, roots, step.name, static_cast<unsigned>(step.count));
    if (!found) return nullptr;
    // A step without a count has found number 0; if number 1 exists too, the name was ambiguous.
    if (!step.isCounted && findNext(parent, roots, step.name, 1)) noteFirstOfSeveral(step.name);
  }
  return found;
}

bool NodePath::noteMiscount(const std::vector<GuiNode*>& roots) const {
  const GuiNode* parent = nullptr;
  for (const Step& step : steps_) {
    const GuiNode* const next = findNext(parent, roots, step.name, static_cast<unsigned>(step.count));
    if (!next) {
      // With two siblings of the name, a count of 2 fits none and the note says 2. With no such
      // sibling the name is at fault, not the count.
      unsigned there = 0;
      while (findNext(parent, roots, step.name, there)) ++there;
      if (there > 0) noteFewerNamed(step.name, there);
      return there > 0;
    }
    parent = next;
  }
  return false;
}

}  // namespace zynscript
