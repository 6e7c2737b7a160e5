// How scripts and the log name a node: by the names from the top of its tree down to it, since ids do not outlive a
// session. Written as nested elements:
//
//   <geometry_name><node name="Root Assembly"><node name="Chip" count="1"/></node></geometry_name>
//
// `count` tells siblings of one name apart: it says how many of them stand before. A script written by hand may say
// <geometry_name name="Chip"/> for the only node of that name, wherever it stands.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "zynguinodes/GuiNode.h"
#include "zynscript/XMLNode.h"

namespace zynscript {

class NodePath {
 public:
  // `stepName` is the name of the nested elements: "node" for geometry, "library" for libraries.
  NodePath(const XMLNode& element, std::string_view stepName);
  explicit NodePath(const zynguinodes::GuiNode* node);  // null gives an empty path
  // Of one of several trees, whose tops may share a name.
  template <class Node>
  NodePath(const zynguinodes::GuiNode* node, const std::vector<Node*>& tops) : NodePath(node) {
    const zynguinodes::GuiNode* top = node;
    while (top && top->getParent()) top = top->getParent();
    for (const Node* const other : tops) {
      if (!top || other == top) break;
      if (other->getNodeName() == steps_.front().name) ++steps_.front().count;
    }
  }

  bool isEmpty() const { return steps_.empty(); }
  std::string getLastName() const { return isEmpty() ? std::string() : steps_.back().name; }
  // Whether the node's own path ends with these names.
  bool isEndOf(const zynguinodes::GuiNode& node) const;

  void write(XMLNode& element, std::string_view stepName) const;
  std::string asText(std::string_view elementName, std::string_view stepName) const;  // as a script has it

  // One name, for a node at any place.
  bool isNameAlone() const { return isNameAlone_; }
  // Null when a step fits no node, and for a name alone.
  template <class Node>
  zynguinodes::GuiNode* findBelow(const std::vector<Node*>& roots) const {
    return findBelow(std::vector<zynguinodes::GuiNode*>(roots.begin(), roots.end()));
  }
  zynguinodes::GuiNode* findBelow(const std::vector<zynguinodes::GuiNode*>& roots) const;
  // Tells whoever has given a count beyond the last one of its name how many there are. False: that is not what is
  // wrong.
  bool noteMiscount(const std::vector<zynguinodes::GuiNode*>& roots) const;

 private:
  struct Step {
    std::string name;
    int count = 0;
    bool isCounted = false;  // else a script means the first one, and may not know of others
  };
  std::vector<Step> steps_;  // from the top
  bool isNameAlone_ = false;
};

}  // namespace zynscript
