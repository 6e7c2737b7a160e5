// Binds the geometry commands to the project's model objects. Values change through the objects' own data sets; what is
// deleted waits in a slot of the command that deleted it, and comes back as it was. What comes along with new nodes,
// such as the attributes of an imported assembly, goes and returns with them, so no command gets its ids.
// HostNewGeometry.cpp makes nodes, HostGeometryCopies.cpp copies them, and HostGeometryTree.cpp takes them out, brings
// them back and moves them.
#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <unordered_set>
#include <vector>

#include "HostNodes.h"
#include "NodeValues.h"
#include "project/Project.h"
#include "project/operations/TreeChanges.h"
#include "zyninterface/GuiGeometryNodeInterfaceManager.h"
#include "zynscript/XMLNode.h"

struct GeometryType;

// What a command keeps of a node that it created.
struct CreatedNode final : zyninterface::NodeConstructionData {
  std::shared_ptr<TakenObject> object = std::make_shared<TakenObject>();
  // Of a hole for which a plain block made way: that block, or after undo the one with holes.
  FormerBlock otherBlock;
};

class HostGeometryManager final : public NodeValues<zyninterface::GuiGeometryNodeInterfaceManager>,
                                  private TreeWatcher {
 public:
  using DataSets = zyncoreinterface::DataSets;
  using Ids = zyncoreinterface::Ids;
  using ConstructionRecords = zyninterface::ConstructionRecords;
  using MoveRecords = zyninterface::MoveRecords;

  HostGeometryManager(Project& project, HostNodes& nodes);  // at first the root is selected
  ~HostGeometryManager() override;

  Nodes getRootNodes() override;
  Nodes findByName(const std::string& name) override { return nodes_.findByName(name); }
  zyncoreinterface::GuiInterface* getGuiNodeInterface(zynguinodes::GuiNodeId id) override { return nodes_.find(id); }

  // The item changes each object itself, and marks the record where the object has taken that; else the change is taken
  // back. Other hosts undo with the values that the item hands back; here undo follows from what the object holds.
  bool modifyNodes(Nodes& nodes, zyninterface::ModifyItem& item, KeptData& replaced) override;
  bool attachAttribute(zyncoreinterface::GuiInterface& node, zyninterface::GuiAttributeInterface* attribute,
                       KeptData& replaced) override;

  bool inflateGrid(Nodes& nodes, zyndata::InflateDataSet& inflation, KeptData& replaced) override;
  bool deflateGrid(Nodes& nodes, zyndata::InflateDataSet& inflation, KeptData& replaced) override;
  bool undoInflateGrid(const KeptData& kept, KeptData& replaced) override { return setData(kept, replaced); }
  bool undoDeflateGrid(const KeptData& kept, KeptData& replaced) override { return setData(kept, replaced); }

  bool createNodes(zyncoreinterface::GuiGeometryNodeInterfaceType type, const Nodes& sources,
                   ConstructionRecords& created, const std::string& file) override;
  bool createNodes(const ConstructionRecords& created, const std::string& file) override;
  bool createNodes(const DataSets& removed) override;
  // A block that loses its last hole becomes a plain one, under the same id, and a plain block that gets one a block
  // with holes.
  bool deleteNodes(const Ids& ids, DataSets* removed) override;
  bool undoCreateNodes(const ConstructionRecords& created) override;
  bool undoCreateNodes(const Ids& ids, DataSets& removed) override;

  // The clipboard holds copies, so it outlasts the originals, and does not keep their attributes in use.
  bool cutNodes(const Ids& ids, DataSets& removed) override;
  bool copyNodes(const Nodes& nodes) override;
  bool pasteNodes(const Nodes& targets, Ids& created) override;

  // What `exportAssembly` has written, below each target as it is pasted. Attributes that the project has already are
  // taken from there.
  bool importAssembly(const Nodes& targets, const std::string& file, const std::string& type, Ids& created,
                      Ids& attributes) override;

  zyninterface::GuiGeometryNodeInterface* getDefaultTarget() override { return nodes_.nodeOf(root_); }
  zyninterface::GuiGeometryNodeInterface* transfer(zyncoreinterface::GuiInterface& target,
                                                   zyninterface::GuiLibraryEntryInterface& entry, int row,
                                                   Ids& attributes) override;
  bool saveToLibrary(const Nodes& nodes, zyninterface::GuiLibraryInterface& library) override;

  bool dragCreateNode(zyncoreinterface::GuiInterface& source, zyncoreinterface::GuiGeometryNodeInterfaceType type,
                      const Vector3D& position, const Vector3D& size, zyncoreinterface::PrincipalDirections direction,
                      Ids& created) override;
  bool transformCreateNodes(const Nodes& sources, zyninterface::AbstractCopyCreateItem& item, Ids& copies) override;
  bool patternNode(zyncoreinterface::GuiInterface& node, const zyndata::PatternDataSet& pattern, Ids& copies) override;
  bool decomposeNode(zyncoreinterface::GuiInterface& node, DataSets& source, zynguinodes::GuiNodeId& result,
                     Ids& attributes) override;

  bool moveGeometryNodes(const Nodes& nodes, zyninterface::GuiCompositeNodeInterface& parent, int row,
                         MoveRecords& moved) override;
  bool promoteNode(zyncoreinterface::GuiInterface& node, MoveRecords& moved) override;
  bool demoteNode(zyncoreinterface::GuiInterface& node, MoveRecords& moved) override;
  bool moveGeometryNodes(const MoveRecords& moved, MoveRecords& back) override;

 private:
  using Copies = std::vector<DetachedObject>;

  void leave(PRJTransfObj& object) override;  // the selection, too

  ProjectState& state() override { return project_.state; }
  EditResult edit(const Nodes& nodes, DataSet& next, KeptData& replaced) override;
  uint32_t getTypeCode(const Node& node) const override;
  bool canReturn(zynguinodes::GuiNodeId id) const override { return canReturn(id.number); }
  bool canReturn(unsigned object) const;  // by its number, as all that follows
  bool canChange(const Node* node) override;
  std::unique_ptr<DataSet> makeDataSet(const Node& node, bool isOwn) override;
  void fillDataSet(Node& node, DataSet& set) override;
  void loadFields(Node& node, DataSet& set) override;
  void applyDataSet(Node& node, DataSet& next, DataSet& previous, Record& record) override;
  std::vector<PRJEntity*> thingsOf(Node& node) override;
  FindEntity finderAt(Node& node) override;
  void changed(Node& node, const std::string& formerName, const Record& record) override;
  void takeBack(Node& node, DataSet& kept, KeptData& replaced) override;
  void beginWithChosenUnits(const Newcomers& made);
  // Keeps what came along with a change, in front of what is kept of that change itself, which begins at `first`.
  void keepAlong(Companions along, KeptData& replaced, std::size_t first);
  bool changeInflation(Nodes& nodes, KeptData& replaced, bool inflates);

  const GeometryType* findType(zyncoreinterface::GuiGeometryNodeInterfaceType type);  // null, and a note: none is made
  // If not, a note says where it can. With `canCutBlocks`, it names plain blocks as places for holes, too.
  bool canStandAt(const Nodes& targets, uint32_t typeCode, bool canCutBlocks = false);
  // Where new geometry of a type stands: inside a source that can contain it, otherwise behind the source.
  struct NewPlace {
    PRJComposite* parent;  // null: nowhere
    std::size_t row;
  };
  static NewPlace placeAt(PRJTransfObj& source, uint32_t type);
  std::vector<std::string> findPlacesFor(const GeometryType& type,
                                         bool canCutBlocks) const;  // the types in which it can stand
  std::unique_ptr<PRJTransfObj> make(const GeometryType& type, const Vector3D* size = nullptr) const;
  // The objects of one command: all are there before the first is placed. Empty, with a note: the file makes none.
  std::vector<std::unique_ptr<PRJTransfObj>> make(const GeometryType& type, const std::string& file, std::size_t count);
  zynguinodes::GuiNodeId place(std::unique_ptr<PRJTransfObj> made, PRJTransfObj& source);
  zynguinodes::GuiNodeId idOf(const PRJTransfObj& object) const { return nodes_.nodeOf(object)->getId(); }
  void furnish(PRJTransfObj& object, PRJComposite& parent);
  void replaceLost(PRJTransfObj& copy, PRJComposite& parent, const std::vector<LostAttachment>& lost);
  zynguinodes::GuiNodeId insert(std::unique_ptr<PRJTransfObj>& made, PRJComposite& parent, std::size_t row,
                                const Newcomers& came);
  void cameWith(zynguinodes::GuiNodeId id, std::set<unsigned> things) {  // by their numbers
    if (!things.empty()) companions_[id.number].merge(things);
  }
  bool isFixed(const PRJTransfObj& object, const char* what);  // and says that it cannot be moved, or the like
  bool canCopy(const Nodes& nodes);
  void noteOwnAttributes(PRJTransfObj& original, const char* who = "a copy of ");
  bool canTakeOut(const Ids& ids);
  // Whether the node is out of the tree together with one that contains it.
  bool isOutWithAnother(zynguinodes::GuiNodeId id) const { return !nodes_.find(id) && canReturn(id); }
  // Null: its parent needs it. Where the object is gone for good, only what had come along with it is taken out.
  std::shared_ptr<TakenObject> takeOut(zynguinodes::GuiNodeId id, bool isDeletion);
  bool takeOut(const Ids& ids, DataSets* removed, bool isDeletion);
  void takeBack(CreatedNode& created);
  // True: the object or its place is gone for good, so there is nothing to bring back. What was kept of it is dropped,
  // and what had come along with it is in the project again, since others may use that.
  bool letGo(TakenObject& taken);
  bool bringBack(TakenObject& taken);
  bool bringBack(CreatedNode& created);

  // What is selected is set aside while a command changes the tree, and stays so as far as it is still there.
  class KeptSelection {
   public:
    explicit KeptSelection(HostGeometryManager& manager);
    KeptSelection(const KeptSelection&) = delete;
    KeptSelection& operator=(const KeptSelection&) = delete;
    ~KeptSelection();

   private:
    HostGeometryManager& manager_;
    Ids ids_;
  };

  // Every way of copying comes here: the copies get free names, and the attributes of their originals. A target takes
  // them inside or behind it, as it takes new geometry, and in their order. All targets do, or none.
  Copies copiesOf(const Nodes& nodes);  // of the topmost
  struct FormerPlace {
    ZYNDoubleBox box;      // in the domain
    std::string material;  // from what was around
  };
  static std::vector<FormerPlace> placesOf(const Nodes& nodes);  // of the topmost
  // Geometry keeps its position in what contains it, and so may stand elsewhere in another container. It may also have
  // had its material from there. Notes say so.
  void noteOtherPlaces(const Ids& moved, const std::vector<FormerPlace>& former);
  zynguinodes::GuiNodeId insertCopy(DetachedObject copy, PRJComposite& parent, std::size_t row);
  // Each target gets copies of its own. A row below 0 is the end of the target.
  bool paste(std::vector<Copies> copies, const Nodes& targets, Ids& created, int row = -1);
  // Reads the objects in the element (ModelText.h) and pastes them. Throws XMLError where they cannot be read.
  bool pasteStored(const zynscript::XMLNode& stored, const Nodes& targets, Ids& created, int row = -1);

  zyninterface::GuiCompositeNodeInterface& compositeNodeOf(const PRJComposite& object) const;
  bool canMove(const MoveRecords& moved);

  Project& project_;
  PRJAssembly& root_;  // of the user's geometry
  HostNodes& nodes_;
  TreeChanges changes_{project_};
  Copies clipboard_;
  std::vector<FormerPlace> takenFrom_;  // of the geometry on it; without a box when it was copied
  std::map<zynguinodes::GuiNodeId, std::weak_ptr<TakenObject>> slots_;  // of those that commands keep
  std::unordered_set<unsigned> undone_;                                 // out, since their making was undone
  CompanionsOfThings companions_;                                       // of objects
};
