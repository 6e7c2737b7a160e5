// The geometry of the project as a tree of nodes, and all that commands do with it.
#pragma once

#include <any>
#include <cstddef>
#include <memory>
#include <string>
#include <vector>

#include "base/Vector3D.h"
#include "base/ZYNBox.h"
#include "zyncoreinterface/InterfaceTypes.h"
#include "zyninterface/GuiAttributeInterfaceManager.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

class PRJTransfObj;
namespace zyndata {
class DataChangeRecord;
class InflateDataSet;
class PatternDataSet;
}  // namespace zyndata

namespace zyninterface {

using zyncoreinterface::DirectionType;
using zyncoreinterface::GuiGeometryNodeInterfaceType;
using zyncoreinterface::PrincipalDirections;

// The model object behind a node.
class GuiCommonGeometryInterface {
 public:
  virtual PRJTransfObj* getPrjTransfObj() { return nullptr; }
  virtual ZYNDoubleBox getAbsoluteBoundingBox() { return {}; }
  virtual bool canRotate(DirectionType axis) { return false; }

 protected:
  ~GuiCommonGeometryInterface() = default;
};

class GuiGeometryNodeInterface : public GuiInterface, public GuiCommonGeometryInterface {
 public:
  GuiGeometryNodeInterface* asGeometry() override { return this; }

  virtual std::unique_ptr<DataSet> getGeometryDataSet(bool flag) { return nullptr; }  // a new one with its values
  virtual GuiGeometryNodeInterfaceType getNodeType() { return zyncoreinterface::noInterfaceType; }
  virtual bool isReadOnly() { return false; }
  virtual bool canResize() { return false; }
  virtual bool canPattern() { return false; }
  virtual bool canGraphicallyModify() { return false; }
  virtual bool canTransferToEdaBridge() { return false; }
};

class GuiCompositeNodeInterface : public GuiGeometryNodeInterface {
 public:
  virtual bool canAcceptNodes(const Nodes& nodes) { return false; }  // never one that contains it
};

// What the last turn or resize of a command did to an object; each command says how it fills it.
struct rotateObj {
  Vector3D vector;
  int axis = 0;
  double angle = 0;
  int flags[4] = {};
};

// What a command does to each model object of `modifyNodes`.
class ModifyItem {
 public:
  virtual bool canModify(GuiGeometryNodeInterface& node) const = 0;
  // Changes the object, marks the record, and answers the node's values of before; null when none are kept.
  virtual std::unique_ptr<DataSet> modify(GuiGeometryNodeInterface& node, zyndata::DataChangeRecord& record) = 0;
  virtual rotateObj getRotateObj() const { return {}; }
  virtual rotateObj getResizeObj() const { return {}; }

 protected:
  ~ModifyItem() = default;
};

// What a command does to each copy of `transformCreateNodes`.
class AbstractCopyCreateItem {
 public:
  virtual void applyTransformation(GuiGeometryNodeInterface& copy) = 0;

 protected:
  ~AbstractCopyCreateItem() = default;
};

// From which a created node is made again. The host derives its own record.
struct NodeConstructionData {
  virtual ~NodeConstructionData() = default;
  GuiNodeId id;
};
using ConstructionRecords = std::vector<std::unique_ptr<NodeConstructionData>>;

// Where a node that has moved goes back to. Of several, all leave before the last one arrives, then the one before it.
struct MoveNodeData {
  GuiNodeId node, parent;
  std::size_t row = 0;
  std::any standing = {};  // how it stood there, which is the manager's
};
using MoveRecords = std::vector<MoveNodeData>;

class GuiGeometryNodeInterfaceManager : public GuiNodeInterfaceManager {
 public:
  // Where geometry of a library goes when a command names no target.
  virtual GuiGeometryNodeInterface* getDefaultTarget() { return nullptr; }

  // What does not take the change leaves `nodes`, with a note of why. False: none of them can.
  virtual bool modifyNodes(Nodes& nodes, ModifyItem& item, KeptData& replaced) { return false; }
  virtual bool attachAttribute(GuiInterface& node, GuiAttributeInterface* attribute, KeptData& replaced) {
    return false;
  }
  virtual bool inflateGrid(Nodes& nodes, zyndata::InflateDataSet& inflation, KeptData& replaced) { return false; }
  virtual bool deflateGrid(Nodes& nodes, zyndata::InflateDataSet& inflation, KeptData& replaced) { return false; }
  virtual bool undoInflateGrid(const KeptData& kept, KeptData& replaced) { return false; }
  virtual bool undoDeflateGrid(const KeptData& kept, KeptData& replaced) { return false; }

  // Makes a node at each source. The file may be empty.
  virtual bool createNodes(GuiGeometryNodeInterfaceType type, const Nodes& sources, ConstructionRecords& created,
                           const std::string& file) {
    return false;
  }
  // Make nodes again, under the ids that they had.
  virtual bool createNodes(const ConstructionRecords& created, const std::string& file) { return false; }
  virtual bool createNodes(const DataSets& removed) { return false; }
  virtual bool deleteNodes(const Ids& ids, DataSets* removed) { return false; }
  // Take back that a command made nodes: all is as it was before, which a deletion need not bring about.
  virtual bool undoCreateNodes(const ConstructionRecords& created) {
    Ids ids;
    for (const auto& record : created) ids.push_back(record->id);
    return deleteNodes(ids, nullptr);
  }
  virtual bool undoCreateNodes(const Ids& ids, DataSets& removed) { return deleteNodes(ids, &removed); }

  virtual bool cutNodes(const Ids& ids, DataSets& removed) { return false; }  // the clipboard is the manager's
  virtual bool copyNodes(const Nodes& nodes) { return false; }
  virtual bool pasteNodes(const Nodes& targets, Ids& created) { return false; }

  virtual bool dragCreateNode(GuiInterface& source, GuiGeometryNodeInterfaceType type, const Vector3D& position,
                              const Vector3D& size, PrincipalDirections direction, Ids& created) {
    return false;
  }
  virtual bool transformCreateNodes(const Nodes& sources, AbstractCopyCreateItem& item, Ids& copies) { return false; }
  virtual bool patternNode(GuiInterface& node, const zyndata::PatternDataSet& pattern, Ids& copies) { return false; }
  // Replaces the node by the plain geometry that it is built of.
  virtual bool decomposeNode(GuiInterface& node, DataSets& source, GuiNodeId& result, Ids& attributes) { return false; }

  // Moved nodes stay the same nodes. The row counts among the children that are not moved; -1: behind them.
  virtual bool moveGeometryNodes(const Nodes& nodes, GuiCompositeNodeInterface& parent, int row, MoveRecords& moved) {
    return false;
  }
  // One level up, behind the parent, or down, into a sibling.
  virtual bool promoteNode(GuiInterface& node, MoveRecords& moved) { return false; }
  virtual bool demoteNode(GuiInterface& node, MoveRecords& moved) { return false; }
  // Takes any of these moves back.
  virtual bool moveGeometryNodes(const MoveRecords& moved, MoveRecords& back) { return false; }

  virtual bool importAssembly(const Nodes& targets, const std::string& file, const std::string& type, Ids& nodes,
                              Ids& attributes) {
    return false;
  }
  // The geometry of a library's entry below the target; null when nothing was made.
  virtual GuiGeometryNodeInterface* transfer(GuiInterface& target, GuiLibraryEntryInterface& entry, int row,
                                             Ids& attributes) {
    return nullptr;
  }
  virtual bool saveToLibrary(const Nodes& nodes, GuiLibraryInterface& library) { return false; }

  // Whether an export can hold it: that of the project, or of one composite, which may be null.
  virtual bool isGeometryBackwardsCompatible(bool flag) { return false; }
  virtual bool isGeometryBackwardsCompatible(GuiCompositeNodeInterface* composite, bool flag) { return false; }
  virtual void betaModeChange() {}
};

}  // namespace zyninterface

#pragma GCC diagnostic pop
