// A small project for tests of settings: lists of names with the pointers that go with them, the facts as members, and
// a record of what it was told. It never looks behind a pointer, so any address will do.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "data/AttributeResolver.h"

// Answers queries by searching lists that a test fills through the add functions, and appends each
// notification to one list of notices in the order they arrive. Queries lead from a type, kind, id
// or serial to a name or pointer, and back from a pointer to its id. Facts, units and results are
// answered just as the test set them. Notifications do not alter the lists, so what a query
// answers depends on the test's setup alone.
class FakeResolver final : public zyndata::AttributeResolver {
 public:
  struct Attribute {
    unsigned type;
    zyndata::NamedId named;
    Interface::IProperty* attribute;
  };
  struct Object {
    unsigned typeCode;
    zyndata::NamedObject named;
    PRJTransfObj* object;
  };
  struct Group {
    unsigned kind;
    zyndata::NamedId named;
    PRJGroup* group;
  };

  // A notice with the name of its operation; what it does not tell stays empty.
  struct Notice {
    // Only a view, so the text must outlive the notice; the names used below are literals, which
    // do.
    std::string_view operation;
    const void* owner = nullptr;                          // the object, or what was changed
    const void* attribute = nullptr;                      // or the group
    unsigned type = 0, axis = 0, face = 0, junction = 0;  // or the entry, or the step of a curve
    double power = 0;

    // Compares every field, power exactly, so an expected notice must name each value that differs
    // from its default and may leave out the rest.
    friend bool operator==(const Notice&, const Notice&) = default;
  };

  // An address that stands for something of the model, which the test never looks into.
  template <class T>
  static T* address(std::size_t number) {
    // Each T has an array of its own, shared by all resolvers. Addresses lie one byte apart,
    // whatever alignment T needs, so they serve for comparison and not for access. The number has
    // to stay below 4096. A second resolver counts from the start again and repeats the addresses
    // of the first.
    static char memory[4096];
    return reinterpret_cast<T*>(memory + number);
  }

  std::vector<Attribute> attributes;
  std::vector<Object> objects;
  std::vector<Group> groups;
  zyndata::ModelFacts modelFacts;
  zyndata::ProductFacts productFacts;
  UnitSettings unitSettings{};
  // One value for all objects: getResults ignores both the serial and the number it is asked for.
  zyndata::ObjectResults results;
  std::vector<Notice> notices;

  // Each adds an entry with an id or serial of its own and, unless the test brings the real thing, an address.
  Interface::IProperty* addAttribute(unsigned type, std::string name, Interface::IProperty* attribute = nullptr) {
    if (!attribute) attribute = address<Interface::IProperty>(++made_);
    // The counter is shared by attributes, objects and groups. Adding one of each in that order
    // gives id 1, a serial ending in 2 and id 3. It is raised before use, so no attribute gets 0,
    // which getAttributeId keeps for an unknown one.
    attributes.push_back({type, {++lastId_, std::move(name)}, attribute});
    return attribute;
  }
  // Answers the serial and not the pointer, because objects are looked up by serial; getObject
  // leads from there to the pointer.
  ZYNSerial addObject(unsigned typeCode, std::string name, PRJTransfObj* object = nullptr, unsigned useCount = 0) {
    if (!object) object = address<PRJTransfObj>(++made_);
    const ZYNSerial serial(0, 0, 0, ++lastId_);
    objects.push_back({typeCode, {serial, std::move(name), useCount}, object});
    return serial;
  }
  PRJGroup* addGroup(unsigned kind, std::string name, PRJGroup* group = nullptr) {
    if (!group) group = address<PRJGroup>(++made_);
    groups.push_back({kind, {++lastId_, std::move(name)}, group});
    return group;
  }

  // The second argument is ignored, so the list is narrowed by type alone.
  std::vector<zyndata::NamedId> listAttributes(unsigned type, unsigned) const override {
    return list<zyndata::NamedId>(attributes, &Attribute::type, type);
  }
  Interface::IProperty* getAttribute(unsigned type, unsigned id) const override {
    for (const Attribute& a : attributes) {
      // Both have to match: an existing id asked for under another type gives null.
      if (a.type == type && a.named.id == id) return a.attribute;
    }
    return nullptr;
  }
  unsigned getAttributeId(const Interface::IProperty& attribute) const override {
    for (const Attribute& a : attributes) {
      // Goes by address, so an attribute that was never added is unknown even if its content
      // equals that of a listed one.
      if (a.attribute == &attribute) return a.named.id;
    }
    return 0;
  }
  std::vector<zyndata::NamedObject> listObjects(unsigned typeCode) const override {
    return list<zyndata::NamedObject>(objects, &Object::typeCode, typeCode);
  }
  PRJTransfObj* getObject(const ZYNSerial& serial) const override {
    for (const Object& o : objects) {
      if (o.named.serial == serial) return o.object;
    }
    return nullptr;
  }
  std::string getObjectName(const ZYNSerial& serial) const override {
    for (const Object& o : objects) {
      if (o.named.serial == serial) return o.named.name;
    }
    return {};
  }
  std::vector<zyndata::NamedId> listGroups(unsigned kind) const override {
    return list<zyndata::NamedId>(groups, &Group::kind, kind);
  }
  PRJGroup* getGroup(unsigned kind, unsigned id) const override {
    for (const Group& g : groups) {
      if (g.kind == kind && g.named.id == id) return g.group;
    }
    return nullptr;
  }
  // An unknown group gives a default NamedId.
  zyndata::NamedId identify(const PRJGroup& group) const override {
    for (const Group& g : groups) {
      if (g.group == &group) return g.named;
    }
    return {};
  }

  zyndata::ModelFacts getModelFacts() const override { return modelFacts; }
  zyndata::ProductFacts getProductFacts() const override { return productFacts; }
  UnitSettings getUnitSettings() const override { return unitSettings; }
  zyndata::ObjectResults getResults(const ZYNSerial&, unsigned) const override { return results; }

  void notifyAttached(Interface::IProperty& attribute, PRJEntity& owner, unsigned axis, unsigned face) override {
    // The owner is kept as the address of its PRJEntity part. If that part does not lie at the
    // start of the object, an expected notice must convert its pointer to PRJEntity first.
    notices.push_back(
        {.operation = "notifyAttached", .owner = &owner, .attribute = &attribute, .axis = axis, .face = face});
  }
  void notifyDetached(PRJEntity& owner, unsigned type, unsigned axis, unsigned face) override {
    // Only the type is told here, so the attribute stays null.
    notices.push_back({.operation = "notifyDetached", .owner = &owner, .type = type, .axis = axis, .face = face});
  }
  void notifyMaterialChange() override { notices.push_back({.operation = "notifyMaterialChange"}); }
  void notifyAttributeChange(bool materialOrSurface) override {
    // The flag becomes 1 or 0 in type, so a notice for false looks like one that leaves type out.
    notices.push_back({.operation = "notifyAttributeChange", .type = materialOrSurface});
  }
  void notifyChanged(PRJEntity& changed) override {
    notices.push_back({.operation = "notifyChanged", .owner = &changed});
  }
  void notifyJunction(PRJEntity& part, zyndata::JunctionChange change, unsigned junction, double power) override {
    // The kind of change goes into type as the number of its enumerator.
    notices.push_back({.operation = "notifyJunction",
                       .owner = &part,
                       .type = static_cast<unsigned>(change),
                       .junction = junction,
                       .power = power});
  }
  void notifyEntry(PRJEntity& attribute, zyndata::EntryChange change, unsigned entry) override {
    // The entry goes into the junction field, so an expected notice must look for it there.
    notices.push_back(
        {.operation = "notifyEntry", .owner = &attribute, .type = static_cast<unsigned>(change), .junction = entry});
  }
  void notifyCurve(PRJEntity& attribute, bool overTime, zyndata::CurveStep step) override {
    // Type holds 1 for a curve over time and 0 otherwise, and junction holds the step.
    notices.push_back(
        {.operation = "notifyCurve", .owner = &attribute, .type = overTime, .junction = static_cast<unsigned>(step)});
  }
  void addGroupMember(PRJGroup& group, PRJTransfObj& object) override {
    // Object and group swap places: the object is the owner and the group goes into attribute. The
    // address is that of the PRJTransfObj here, not of its PRJEntity part.
    notices.push_back({.operation = "addGroupMember", .owner = &object, .attribute = &group});
  }
  void removeGroupMember(PRJGroup& group, PRJTransfObj& object) override {
    notices.push_back({.operation = "removeGroupMember", .owner = &object, .attribute = &group});
  }

 private:
  // The pointer to member lets one loop serve the three lists, whose key is called type, typeCode
  // or kind. Named cannot be deduced from the arguments, so callers spell it out. Matches are
  // copied in the order they were added.
  template <class Named, class Entry>
  static std::vector<Named> list(const std::vector<Entry>& entries, unsigned Entry::*kind, unsigned wanted) {
    std::vector<Named> found;
    for (const Entry& entry : entries) {
      if (entry.*kind == wanted) found.push_back(entry.named);
    }
    return found;
  }

  unsigned lastId_ = 0;
  // Counts only addresses made here; an entry that brings its own pointer does not raise it.
  std::size_t made_ = 0;
};
