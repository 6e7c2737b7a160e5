// The nodes of the application's trees: geometry, attributes and libraries.
#pragma once

#include <compare>
#include <string>
#include <vector>

namespace zynguinodes {

// What a node is known by when it may have gone meanwhile: the kind of its tree or its type, and a number.
struct GuiNodeId {
  unsigned type = 0, number = 0;
  auto operator<=>(const GuiNodeId&) const = default;
};

// A node belongs to its manager; only its id outlives it.
class GuiNode {
 public:
  virtual ~GuiNode() = default;

  virtual GuiNodeId getId() const = 0;  // the same after deletion and re-creation
  virtual std::string getNodeName() const = 0;
  virtual GuiNode* getParent() const = 0;  // null at the top
  virtual std::vector<GuiNode*> getChildren() const = 0;

  // How many siblings stand before it, and how many of these have its name; 0 at the top. Here they are counted, so a
  // host with an index overrides both.
  virtual unsigned getRow() const;
  virtual unsigned getNameCount() const;
  // The child of that name with that name count, or null. Here they are searched, so a host with an index overrides it.
  virtual GuiNode* findChild(const std::string& name, unsigned nameCount) const;
};

// The same among any nodes.
GuiNode* findNamed(const std::vector<GuiNode*>& nodes, const std::string& name, unsigned nameCount);

// Whether `a` stands before `b` in their tree. A parent stands before its children.
bool OrderByNodeTree(const GuiNode* a, const GuiNode* b);

}  // namespace zynguinodes
