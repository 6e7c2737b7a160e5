// Binds commands to the project's attributes. The number in an attribute's id is the resolver's.
#pragma once

#include <memory>
#include <unordered_map>

#include "HostResolver.h"
#include "NodeValues.h"
#include "data/Exchange.h"
#include "project/Project.h"
#include "zyninterface/GuiAttributeInterfaceManager.h"

class HostAttributeManager final : public NodeValues<zyninterface::GuiAttributeInterfaceManager>, private TreeWatcher {
 public:
  using Type = zyncoreinterface::GuiAttributeInterfaceType;

  HostAttributeManager(Project& project, HostResolver& resolver)
      : TreeWatcher(project.objects), project_(project), resolver_(resolver) {}

  Nodes getRootNodes() override;
  Nodes findByName(const std::string& name) override;
  Nodes getAttributes(Type type) override;
  zyncoreinterface::GuiInterface* getGuiNodeInterface(zynguinodes::GuiNodeId id) override;

  // Under free names. A copy has the notes of its original.
  zyninterface::GuiAttributeInterface* createAttribute(Type type, bool flag) override;
  zyninterface::GuiAttributeInterface* copyAttribute(zyninterface::GuiAttributeInterface& attribute) override;
  // Refused, and all stay, when one of them is used. What is gone for good is passed over.
  bool deleteAttributes(const zyncoreinterface::Ids& ids, zyncoreinterface::DataSets* removed) override;
  bool createAttributes(const zyncoreinterface::DataSets& removed) override;  // what has come back is passed over
  bool undoCreateAttributes(const zyncoreinterface::Ids& ids, zyncoreinterface::DataSets& removed) override;
  // Takes out the attributes that nothing uses. One that only these have used goes with the next flush.
  void flush(Type type, zyncoreinterface::DataSets& removed) override;
  void flushAll(zyncoreinterface::DataSets& removed) override;
  bool flushAgain(const zyncoreinterface::DataSets& removed) override;

  zyninterface::GuiAttributeInterface* transfer(zyninterface::GuiLibraryEntryInterface& entry, bool& isNew) override;
  bool saveToLibrary(zyninterface::GuiAttributeInterface& attribute,
                     zyninterface::GuiLibraryInterface& library) override {
    return saveAllToLibrary({&attribute}, library);
  }
  bool saveAllToLibrary(const Nodes& attributes, zyninterface::GuiLibraryInterface& library) override;

 private:
  void leaveList(PRJProperty& attribute) override;  // and the selection

  ProjectState& state() override { return project_.state; }
  uint32_t getTypeCode(const Node& node) const override { return node.getId().type; }
  bool canReturn(zynguinodes::GuiNodeId id) const override;
  bool canChange(const Node* node) override;
  std::unique_ptr<DataSet> makeDataSet(const Node& node, bool isOwn) override;
  void fillDataSet(Node& node, DataSet& set) override { attributeOf(node).fillDataSet(set); }
  void loadFields(Node& node, DataSet& set) override { zyndata::fill(attributeOf(node), set); }
  void applyDataSet(Node& node, DataSet& next, DataSet& previous, Record& record) override {
    attributeOf(node).applyDataSet(next, previous, record);
  }
  std::vector<PRJEntity*> thingsOf(Node& node) override { return {&attributeOf(node)}; }
  FindEntity finderAt(Node&) override {
    return [this](const ZYNSerial& serial) { return resolver_.findEntity(serial); };
  }
  void changed(Node& node, const std::string& formerName, const Record& record) override;

  unsigned numberOf(const PRJProperty& attribute) const { return attribute.getNumber(); }
  PRJProperty& attributeOf(const Node& node) const { return *resolver_.findByNumber(node.getId().number); }
  zyninterface::GuiAttributeInterface& nodeOf(PRJProperty& attribute);
  // Appends each attribute once. False, with a note: one is out now, but can return. What is gone for good is passed
  // over.
  bool find(const zyncoreinterface::Ids& ids, std::vector<PRJProperty*>& found) const;
  void appendUnused(Type type, std::vector<PRJProperty*>& unused) const;
  void takeOut(const std::vector<PRJProperty*>& going, zyncoreinterface::DataSets* removed);

  Project& project_;
  HostResolver& resolver_;
  std::unordered_map<unsigned, std::unique_ptr<zyninterface::GuiAttributeInterface>> nodes_;  // made when asked for
  CompanionsOfThings companions_;  // which came from a library because an attribute uses them
};
