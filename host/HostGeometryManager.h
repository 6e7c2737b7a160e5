// Binds the geometry commands to the project's model objects. Every change goes through the objects' own data sets;
// what is deleted waits in a slot of the command that deleted it, and comes back as it was.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "HostNodes.h"
#include "HostProject.h"
#include "zyninterface/GuiGeometryNodeInterfaceManager.h"

struct RemovedNode;

class HostGeometryManager final : public zyninterface::GuiGeometryNodeInterfaceManager {
 public:
  using DataSet = zyndata::DataSet;
  using DataSets = zyncoreinterface::DataSets;
  using Ids = zyncoreinterface::Ids;
  using KeptData = zyncoreinterface::KeptData;
  using Nodes = zyncoreinterface::Nodes;
  using SelectionDependantState = zyncoreinterface::SelectionDependantState;
  using ConstructionRecords = zyninterface::ConstructionRecords;

  // At first the root is selected.
  HostGeometryManager(HostProject& project, HostNodes& nodes);
  ~HostGeometryManager() override;

  Nodes getRootNodes() override;
  Nodes findByName(const std::string& name) override { return nodes_.findByName(name); }
  zyncoreinterface::GuiInterface* getGuiNodeInterface(zynguinodes::GuiNodeId id) override { return nodes_.find(id); }
  const Nodes& getSelection() override { return selection_; }
  void select(Nodes nodes);

  SelectionDependantState* getSelectionDependantStatePtr() override;
  void getSelectionDependantState(const Nodes& nodes, SelectionDependantState& state) override;
  bool setData(const Nodes& nodes, DataSet& dataSet, KeptData& replaced) override;
  bool setData(const KeptData& kept, KeptData& replaced) override;
  bool attachAttribute(zyncoreinterface::GuiInterface& node, zyninterface::GuiAttributeInterface* attribute,
                       KeptData& replaced) override;

  bool inflateGrid(const Nodes& nodes, zyndata::InflateDataSet& inflation, KeptData& replaced) override;
  bool deflateGrid(const Nodes& nodes, zyndata::InflateDataSet& inflation, KeptData& replaced) override;
  bool undoInflateGrid(const KeptData& kept, KeptData& replaced) override { return setData(kept, replaced); }
  bool undoDeflateGrid(const KeptData& kept, KeptData& replaced) override { return setData(kept, replaced); }

  bool createNodes(zyncoreinterface::GuiGeometryNodeInterfaceType type, const Nodes& sources,
                   ConstructionRecords& created, const std::string& file) override;
  bool createNodes(const ConstructionRecords& created, const std::string& file) override;
  bool createNodes(const DataSets& removed) override;
  bool deleteNodes(const Ids& ids, DataSets* removed) override;
  bool cutNodes(const Ids& ids, DataSets& removed) override { return deleteNodes(ids, &removed); }

 private:
  using Slot = std::shared_ptr<RemovedNode>;

  bool canChange(const zyncoreinterface::GuiInterface* node);
  void apply(PRJTransfObj& object, DataSet& dataSet, KeptData& replaced);
  bool changeInflation(const Nodes& nodes, KeptData& replaced, bool inflates);
  Slot takeOut(PRJTransfObj& object, zynguinodes::GuiNodeId id);
  bool bringBack(RemovedNode& removed);
  bool bringBack(const std::vector<RemovedNode*>& removed);  // the last first; all of them or none

  HostProject& project_;
  HostNodes& nodes_;
  Nodes selection_;
  SelectionDependantState selectionState_;
  bool isStateCurrent_ = false;                                         // holds the present values of the selection
  std::map<zynguinodes::GuiNodeId, std::weak_ptr<RemovedNode>> slots_;  // of those that commands keep
};
