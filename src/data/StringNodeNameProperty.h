// The choice of one node of a thermal network, kept as its number. It offers what its provider lists; once the provider
// is gone, nothing.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "data/NodeNameProperty.h"
#include "data/StringNodeProviderInterface.h"

namespace zyndata {

class StringNodeNameProperty
    : public Cloned<StringNodeNameProperty, ListedChoice<NodeNameEntry, NodeNamePropertyInterface>> {
 public:
  static constexpr std::uint64_t noNode = ~std::uint64_t{0};

  using Cloned::Cloned;

  // From the model. A cell that is loaded already keeps its node and takes the provider and the table's id.
  void setNode(const StringNodeProviderInterface* provider, std::uint64_t node, std::uint64_t otherNode,
               unsigned tableId);
  void changeNode(const StringNodeProviderInterface* provider, std::uint64_t node);

  // Whether a setting that has a node offers the others too, after its own.
  void setListAllNodes(bool all) { listAllNodes_ = all; }

  bool hasValue() const override;  // whether the provider knows the node
  std::uint64_t getNodeIndex() const { return node_; }
  bool getModifiedNode(std::uint64_t& node) const;
  bool copyValue(const Property& from) override;

 protected:
  std::vector<NodeNameEntry> list(unsigned& chosen) const override;
  void choose(const NodeNameEntry& entry) override { node_ = entry.index; }
  bool hasValueAt(unsigned chosen) const override { return chosen != noChoice; }

 private:
  friend void load(StringNodeNameProperty&, std::uint64_t);
  friend void keep(StringNodeNameProperty&, std::uint64_t);

  std::weak_ptr<const StringNodeProviderInterface> provider_;
  std::uint64_t node_ = noNode;
  std::uint64_t otherNode_ = noNode;
  unsigned tableId_ = 0;
  bool listAllNodes_ = false;
};

// A junction in an object's list of fields. The provider stays.
void load(StringNodeNameProperty& setting, std::uint64_t field);
void keep(StringNodeNameProperty& setting, std::uint64_t field);
bool take(const StringNodeNameProperty& setting, std::uint64_t& field);

}  // namespace zyndata
