// Binds commands to the project's attributes. The number in an attribute's id is the resolver's.
#pragma once

#include <memory>
#include <unordered_map>

#include "HostResolver.h"
#include "model/project/Project.h"
#include "zyninterface/GuiAttributeInterfaceManager.h"

class HostAttributeManager final : public zyninterface::GuiAttributeInterfaceManager {
 public:
  using Nodes = zyncoreinterface::Nodes;

  HostAttributeManager(Project& project, HostResolver& resolver) : project_(project), resolver_(resolver) {}

  Nodes getRootNodes() override;
  Nodes findByName(const std::string& name) override;
  Nodes getAttributes(zyncoreinterface::GuiAttributeInterfaceType type) override;
  zyncoreinterface::GuiInterface* getGuiNodeInterface(zynguinodes::GuiNodeId id) override;

  // Refused, and all stay, when one of them is used.
  bool deleteAttributes(const zyncoreinterface::Ids& ids, zyncoreinterface::DataSets* removed) override;
  bool createAttributes(const zyncoreinterface::DataSets& removed) override;

  zyninterface::GuiAttributeInterface* transfer(zyninterface::GuiLibraryEntryInterface& entry, bool& isNew) override;
  bool saveToLibrary(zyninterface::GuiAttributeInterface& attribute,
                     zyninterface::GuiLibraryInterface& library) override;

 private:
  template <class Rule>
  Nodes those(Rule rule);
  zyninterface::GuiAttributeInterface& nodeOf(const PRJProperty& attribute);
  void takeOut(const std::vector<PRJProperty*>& attributes, zyncoreinterface::DataSets* removed);

  Project& project_;
  HostResolver& resolver_;
  std::unordered_map<unsigned, std::unique_ptr<zyninterface::GuiAttributeInterface>> nodes_;  // made when asked for
  // What came from a library because the attribute of that number uses it, and goes with it when nothing else does.
  std::unordered_map<unsigned, std::vector<unsigned>> companions_;
};
