// What the managers of geometry, attributes and libraries have in common.
//
// Here and in every other manager: an operation that the host does not offer answers false, null or nothing, and `bool`
// means done; what is refused changes nothing. Lists at the end of the arguments are appended to and belong to the
// caller, as do data sets handed in.
#pragma once

#include <string>

#include "zyncoreinterface/GuiInterface.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace zyninterface {

using zyncoreinterface::DataSet;
using zyncoreinterface::DataSets;
using zyncoreinterface::GuiInterface;
using zyncoreinterface::Ids;
using zyncoreinterface::KeptData;
using zyncoreinterface::Nodes;
using zyncoreinterface::SelectionDependantState;
using zynguinodes::GuiNodeId;

class GuiNodeInterfaceManager {
 public:
  virtual ~GuiNodeInterfaceManager();

  virtual Nodes getRootNodes() { return {}; }
  virtual const Nodes& getSelection();
  // These two walk over all nodes below those, so a host with an index overrides them.
  virtual Nodes findByName(const std::string& name);        // wherever they stand
  virtual GuiInterface* getGuiNodeInterface(GuiNodeId id);  // null when the node is gone

  // What the property sheet edits, with its data set. Null when there is none. A command that applies it has it filled
  // again with the values of the selection.
  virtual SelectionDependantState* getSelectionDependantStatePtr() { return nullptr; }
  // Fills the state with the present values of exactly these nodes.
  virtual void getSelectionDependantState(const Nodes& nodes, SelectionDependantState& state) {}

  // Applies the changed settings to every node, and appends one entry a node with the values replaced.
  virtual bool setData(const Nodes& nodes, DataSet& dataSet, KeptData& replaced) { return false; }
  // Gives each entry's node its values back, from the last entry to the first: a node may have changed twice.
  virtual bool setData(const KeptData& kept, KeptData& replaced) { return false; }
};

}  // namespace zyninterface

#pragma GCC diagnostic pop
