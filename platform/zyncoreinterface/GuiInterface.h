// What commands are given to act on: nodes of the application, their values, and the values that a change replaced.
#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "data/DataSet.h"
#include "data/PropertySheet.h"
#include "zynguinodes/GuiNode.h"

namespace zyninterface {
class GuiGeometryNodeInterface;
}

namespace zyncoreinterface {

using zyndata::DataSet;
using zyndata::PropertySheet;
using zynguinodes::GuiNodeId;

// A node of the geometry, an attribute or an entry of a library.
class GuiInterface : public zynguinodes::GuiNode {
 public:
  virtual bool exportToCSV(const std::string& /*file*/) { return false; }
  virtual zyninterface::GuiGeometryNodeInterface* asGeometry() { return nullptr; }  // in place of casts
};

using Nodes = std::vector<GuiInterface*>;  // never owned
using Ids = std::vector<GuiNodeId>;
using DataSets = std::vector<std::unique_ptr<DataSet>>;

struct NodeIdDataSet {
  GuiNodeId id;
  std::unique_ptr<DataSet> dataSet;
};
using KeptData = std::vector<NodeIdDataSet>;  // what a change replaced

// The values of some selected nodes, folded into one data set, and the sheet that shows them.
class SelectionDependantState {
 public:
  DataSet* getDataSet() const { return dataSet_.get(); }  // null before a manager has filled the state
  const PropertySheet* getPropertySheet();                // laid out when first asked for
  void setDataSet(std::unique_ptr<DataSet> dataSet);

 private:
  std::unique_ptr<DataSet> dataSet_;
  std::unique_ptr<PropertySheet> sheet_;
};
using SelectionDependantStateBase = SelectionDependantState;

}  // namespace zyncoreinterface
