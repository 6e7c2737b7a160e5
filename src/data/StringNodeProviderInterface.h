// Hands out the named nodes of a thermal network: a network part, or the data set of a board component. Cells that
// choose among them may outlive it, so they keep a handle that ends with it.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace zyndata {

struct NodeNameEntry {
  std::string name;
  std::uint64_t index = 0;  // in the provider's numbering
  bool excluded = false;    // offered only where it is chosen already
};

// "Junction 1", "Junction 2" and so on, where the base is "Junction".
inline std::vector<NodeNameEntry> createNumberedStringNodes(std::string_view base, std::uint64_t count) {
  std::vector<NodeNameEntry> nodes;
  nodes.reserve(count);
  for (std::uint64_t n = 1; n <= count; ++n) nodes.push_back({std::string(base) + ' ' + std::to_string(n), n});
  return nodes;
}

class StringNodeProviderInterface {
 public:
  // Replaces the list by the nodes that can be chosen in a table; `otherNode` is the one at the other end of the row.
  virtual void getNodeNames(std::vector<NodeNameEntry>& nodes, std::uint64_t otherNode, unsigned tableId) const = 0;
  std::weak_ptr<const StringNodeProviderInterface> watch() const { return self_; }

 protected:
  StringNodeProviderInterface() = default;
  StringNodeProviderInterface(const StringNodeProviderInterface&) {}  // a copy has a handle of its own
  StringNodeProviderInterface& operator=(const StringNodeProviderInterface&) { return *this; }
  ~StringNodeProviderInterface() = default;

 private:
  // Ends with the object and deletes nothing.
  std::shared_ptr<const StringNodeProviderInterface> self_{this, [](const void*) {}};
};

}  // namespace zyndata
