// How settings refer to attributes, objects and groups: by id, through the project's resolver, at every read. A
// reference may outlive what it names and then reads as none; it holds again when an undo has brought the target back.
// Without a resolver everything reads as none.
#pragma once

#include <string>
#include <utility>

#include "data/AttributeResolver.h"
#include "zynssv/ZYNSerial.h"

namespace zyndata {

// An attribute of one type.
class PropertyId {
 public:
  PropertyId() = default;
  PropertyId(AttributeResolver* resolver, unsigned typeCode, unsigned id = 0)
      : resolver_(resolver), typeCode_(typeCode), id_(id) {}

  Interface::IProperty* getAttribute() const;
  void setAttribute(const Interface::IProperty* attribute);
  void assignFrom(const PropertyId& other);  // its id and type; the own resolver stays
  bool hasSameId(const PropertyId& other) const { return id_ == other.id_; }

  AttributeResolver* getResolver() const { return resolver_; }
  unsigned getTypeCode() const { return typeCode_; }
  unsigned getId() const { return id_; }  // 0: no attribute

 private:
  AttributeResolver* resolver_ = nullptr;
  unsigned typeCode_ = 0;
  unsigned id_ = 0;
};

// An object of the model: a network node or a monitor point.
class ZynNodeId {
 public:
  ZynNodeId() = default;
  ZynNodeId(AttributeResolver* resolver, const ZYNSerial& node) : resolver_(resolver), serial_(node) {}

  PRJTransfObj* getNode() const;
  std::string getName() const;  // as it is now
  void setNode(const ZYNSerial& node) { serial_ = node; }
  void setNode(const ZYNSerial& node, AttributeResolver* resolver) { *this = ZynNodeId(resolver, node); }
  bool isSet() const { return !serial_.isInvalid(); }
  bool hasSameId(const ZynNodeId& other) const { return serial_ == other.serial_; }

  AttributeResolver* getResolver() const { return resolver_; }
  const ZYNSerial& getSerial() const { return serial_; }

 private:
  AttributeResolver* resolver_ = nullptr;
  ZYNSerial serial_;
};

// A group of one kind, with the name that it had when it was set.
class GroupId {
 public:
  GroupId(AttributeResolver* resolver, unsigned groupType, NamedId group = {})
      : resolver_(resolver), groupType_(groupType), group_(std::move(group)) {}

  PRJGroup* getGroup() const;
  void setGroup(const PRJGroup* group);
  const std::string& getName() const { return group_.name; }
  friend bool operator==(const GroupId& a, const GroupId& b) { return a.group_.id == b.group_.id; }

  AttributeResolver* getResolver() const { return resolver_; }
  unsigned getGroupType() const { return groupType_; }
  unsigned getId() const { return group_.id; }  // 0: no group

 private:
  AttributeResolver* resolver_;
  unsigned groupType_;
  NamedId group_;
};

}  // namespace zyndata
