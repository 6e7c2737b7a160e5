// A directory of a solution, which owns the nodes of what is in it:
//
//   PDFile& status = directory.add<PDFile>("status", true);
//   status.build();
#pragma once

#include <algorithm>
#include <vector>

#include "files/JointChange.h"
#include "solution/PDFile.h"

class PDDirectory : public PDNode {
 public:
  explicit PDDirectory(std::string_view name, bool readOnly = false, int index = -1);

  // A child that is made here takes the read-only flag of its directory, and so does all that it has made itself.
  template <class Node, class... Args>
  Node& add(Args&&... arguments) {
    auto node = std::make_unique<Node>(std::forward<Args>(arguments)...);
    node->setReadOnly(isReadOnly());
    return static_cast<Node&>(*addChild(std::move(node)));
  }
  PDNode* addChild(std::unique_ptr<PDNode> child);  // null, as `takeChild` may give it, changes nothing
  PDNode* insertChildFirst(std::unique_ptr<PDNode> child);
  std::unique_ptr<PDNode> takeChild(const PDNode& child);  // without its files; null when it is not here
  void deleteChildren();                                   // the nodes, not what is on disk

  // In order. The kind of a child is its class.
  template <class Node = PDNode>
  std::vector<Node*> children() const {
    std::vector<Node*> found;
    for (const auto& child : children_) {
      if (Node* const node = dynamic_cast<Node*>(child.get())) found.push_back(node);
    }
    return found;
  }
  PDNode* findChild(std::string_view name) const;
  template <class Node>
  Node* find(int index) const {
    const std::vector<Node*> nodes = children<Node>();
    const auto found = std::ranges::find(nodes, index, &PDNode::getIndex);
    return found == nodes.end() ? nullptr : *found;
  }
  // The nearest of the same class after and before the child.
  template <class Node>
  Node* next(const Node& child) const {
    return neighbour(child, 1);
  }
  template <class Node>
  Node* previous(const Node& child) const {
    return neighbour(child, -1);
  }

  void setReadOnly(bool readOnly) override;  // with all that is in it

  // On a read-only node waits some seconds for another process to make the directory.
  bool create() override;
  void closeFiles() override;

  // On disk, and directly inside the directory.
  bool hasEntry(std::string_view name, bool& isDirectory) const;
  bool hasSubdirectory(std::string_view name, int index = -1) const;

  // The lock file stays, in these and in what is copied over: who holds the lock keeps it.
  bool purgeResults() override {
    return changing([this] { return removeFiles(); });
  }
  bool removeFiles();
  void removeFiles(JointChange& change) const;
  std::vector<std::string> listFiles() const;  // the paths of those that are purged
  // Each of these raises a PDError when it fails, and then the old directory is still complete. Those that copy need a
  // node that is built, and replace what is at the destination.
  bool remove();
  bool copyToPath(const std::string& destination, bool asGiven = false);  // as given, or inside what is there
  bool copyFrom(const std::string& parentOfSource, bool move = false);    // of this node's name
  bool copyFromPath(const std::string& source, bool move = false);

 protected:
  std::string makePath(const std::string& directory) const override;
  void updatePath() override;
  // The subject of all changes to the solution that this is a part of.
  std::string getHome() const { return getParent() ? getParent()->getPath() : getPath(); }

 private:
  template <class Node>
  Node* neighbour(const Node& child, int step) const {
    const std::vector<Node*> nodes = children<Node>();
    const auto found = std::ranges::find(nodes, &child);
    const auto at = found - nodes.begin() + step;
    return found != nodes.end() && at >= 0 && at < std::ssize(nodes) ? nodes[static_cast<std::size_t>(at)] : nullptr;
  }

  std::vector<std::unique_ptr<PDNode>> children_;
};
