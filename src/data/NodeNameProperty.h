// The choice of one model object by name: a network node or a monitor point. The setting keeps the object's serial; a
// parent, which cells of a table share, lists what can be chosen.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "data/DataSet.h"
#include "data/ListedChoice.h"
#include "data/References.h"

namespace zyndata {

class NodeNameProperty;

// What both kinds of node names share, this one and the junctions of a network part (StringNodeNameProperty).
class NodeNamePropertyInterface : public AbstractNameChoiceProperty {
 public:
  explicit NodeNamePropertyInterface(std::string_view name = "UNSEENSTRING");  // a table cell
  NodeNamePropertyInterface(DataSet& owner, unsigned id, std::string_view name);

  bool isNodeNameProperty() const;  // whether a model object stands behind the name
  virtual PRJTransfObj* getSelectedNode() const { return nullptr; }

  // Of several selected objects the setting is shown only where all name the same node; it is never mixed.
  bool merge(const Property& other) override;

 protected:
  bool refuse() override;
};

// Lists the objects that a cell may choose from. No setting itself.
class NodeNamePropertyParentInterface {
 public:
  virtual ~NodeNamePropertyParentInterface() = default;
  virtual std::vector<NamedObject> listNodes(const NodeNameProperty& asking) const = 0;  // a null serial: no object
};

class NodeNameProperty : public Cloned<NodeNameProperty, ListedChoice<NamedObject, NodeNamePropertyInterface>> {
 public:
  // A table cell. Without a resolver, what is chosen reads as no object.
  explicit NodeNameProperty(std::string_view name = "UNSEENSTRING", AttributeResolver* resolver = nullptr)
      : Cloned(name), node_(resolver, {}) {}
  NodeNameProperty(DataSet& owner, unsigned id, std::string_view name);

  void setParent(std::shared_ptr<const NodeNamePropertyParentInterface> parent) { parent_ = std::move(parent); }

  // From the model, and as a change. A null serial is no object.
  void initNodeReference(const ZYNSerial& node, AttributeResolver* resolver);
  void setNodeReference(const ZYNSerial& node, AttributeResolver* resolver);

  bool hasValue() const override { return node_.isSet(); }
  const ZynNodeId& getNodeReference() const { return node_; }
  PRJTransfObj* getSelectedNode() const override { return node_.getNode(); }
  bool getModifiedNode(PRJTransfObj*& node) const;
  bool copyValue(const Property& from) override;
  // Counts the equal names that a cell without a node is offered, since a script chooses the node there.
  void getValueString(std::string& text, unsigned* occurrence = nullptr) const override;

 protected:
  std::vector<NamedObject> list(unsigned& chosen) const override;
  void choose(const NamedObject& entry) override { node_.setNode(entry.serial); }

 private:
  ZynNodeId node_;
  std::shared_ptr<const NodeNamePropertyParentInterface> parent_;
};

// Offers the objects of one type code. Exclusive: those that nothing uses yet, and to a cell that has its object that
// one alone. Otherwise all of them, after "noAssociation".
class SimpleNodeNamePropertyParent : public NodeNamePropertyParentInterface {
 public:
  SimpleNodeNamePropertyParent(unsigned typeCode, const AttributeResolver* resolver)
      : typeCode_(typeCode), resolver_(resolver) {}

  const AttributeResolver* getProvider() const { return resolver_; }
  bool isExclusive() const { return exclusive_; }
  void setExclusive(bool exclusive) { exclusive_ = exclusive; }

  std::vector<NamedObject> listNodes(const NodeNameProperty& asking) const override;

 private:
  unsigned typeCode_;
  const AttributeResolver* resolver_;
  bool exclusive_ = true;
};

// A node in an object's list of fields.
void load(NodeNameProperty& setting, const ZYNSerial& field);
void keep(NodeNameProperty& setting, const ZYNSerial& field);
bool take(const NodeNameProperty& setting, ZYNSerial& field);

}  // namespace zyndata
