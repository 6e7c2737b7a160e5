// A compact thermal network in the geometry tree: nodes, and the thermal resistances between pairs of them. Nodes are
// known by their serials, so a resistance stays with its nodes whatever they are called. A node that leaves takes its
// resistances along, and brings them back to their places.
//
// A network of two resistances can be the body of a board component: they are those from its junction to the case and
// to the board.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "datasets/NetworkAssemblyDataSet.h"
#include "datasets/NodeIdLink.h"
#include "geometry/BoardComponentBody.h"
#include "geometry/SpecialAssembly.h"
#include "records/NetworkRecords.h"

class DataSetContext;
class PRJNetworkCuboid;
class PRJNetworkNode;

class PRJNetworkAssembly
    : public BoardComponentBody<
          SpecialAssembly<PRJNetworkAssembly, TypeCode::networkAssembly, &ZYNVisitor::visitPRJNetworkAssembly,
                          &ZYNVisitor::leavePRJNetworkAssembly>> {
 public:
  static constexpr std::array<AttachRule, 0> attachRules{};
  using BoardComponentBody::BoardComponentBody;
  PRJNetworkAssembly(const PRJNetworkAssembly& other);  // with resistances between its own nodes
  PRJNetworkAssembly& operator=(const PRJNetworkAssembly& other);

  // How the sheet shows them. A unit that there is not is ignored.
  uint32_t getCapacitanceUnit() const { return capacitanceUnit_; }
  uint32_t getResistanceUnit() const { return resistanceUnit_; }
  void setCapacitanceUnit(uint32_t unit);
  void setResistanceUnit(uint32_t unit);
  void setFromRecord(const NetworkAssemblyRecord& record);  // the serial stays
  void getRecord(NetworkAssemblyRecord& record) const;      // the name and the units

  // Nodes.
  PRJNetworkNode* findNode(const ZYNSerial& serial) const;  // a direct child; null when there is none
  bool hasChild(const PRJTransfObj& object) const { return object.getParent() == this; }
  bool hasChildWithIdentity(const EntityRecord& node) const;
  bool getChildIdentityAt(std::size_t index, EntityRecord& node) const;  // from 0; false past the last
  std::optional<std::size_t> getChildIndex(const EntityRecord& node) const;
  std::map<ZYNSerial, PRJTransfObj*> collectChildrenBySerial() const;

  // Pairs of nodes, with the resistance between them, in K/W. Between two nodes there is one, whichever way round.
  // Setting it changes that one or adds a new one as the last; refused are a node with itself, and what is no node of
  // this network. `appendAlways` is for loading: the nodes may come later.
  bool setNodePair(const PRJTransfObj* a, const PRJTransfObj* b, double value, bool appendAlways = false);
  bool setNodePairById(const EntityRecord& a, const EntityRecord& b, double value, bool appendAlways = false,
                       std::optional<std::pair<uint32_t, uint32_t>> positions = std::nullopt);
  bool removeNodePair(const PRJTransfObj& a, const PRJTransfObj& b) {
    return takeOutPair(a.getSerial(), b.getSerial()).has_value();
  }
  bool removeNodePairById(const EntityRecord& a, const EntityRecord& b) {
    return takeOutPair(ZYNSerial(a.serial), ZYNSerial(b.serial)).has_value();
  }
  void clearNodePairs();
  bool addNodePair(const NodeIdLink& pair);  // false when there is one, or it is a node with itself
  std::optional<NodeIdLink> detachNodePair(const NodeIdLink& pair) {
    return takeOutPair(ZYNSerial(pair.first.serial), ZYNSerial(pair.second.serial));
  }
  const NodeIdLink* getNodePairAt(std::size_t index) const;  // null past the last, as where there is none
  const NodeIdLink* findNodePair(const PRJTransfObj& a, const PRJTransfObj& b) const {
    return findPair(a.getSerial(), b.getSerial());
  }
  const NodeIdLink* findNodePairById(const EntityRecord& a, const EntityRecord& b) const {
    return findPair(ZYNSerial(a.serial), ZYNSerial(b.serial));
  }
  std::vector<NodeIdLink> getNodePairs() const;
  std::size_t getNodePairCount() const;

  void updateNodeName(const PRJNetworkNode& node);   // in all its pairs; the node says so when it is renamed
  void listCapacitance(const PRJNetworkNode& node);  // as the last, if it is new; the node says so when it gets one
  // After loading: the pairs that came with positions are tied to the nodes that stand there, and those with none at
  // either position go, unless they are to be kept.
  void resolveNodeIndices(bool keepUnresolved = false);
  void updateNodeIndices();  // gives all pairs the present positions of their nodes, to be stored

  // Where flat cuboids of the nodes overlap in one plane, the larger of two is cut around the smaller one. `created`
  // stand in the nodes, `removed` have left the model. False, and nothing is cut, when one of them overlaps several.
  struct SplitCuboids {
    std::vector<PRJNetworkCuboid*> created;
    std::vector<std::unique_ptr<PRJTransfObj>> removed;
    bool multipleOverlap = false;
  };
  bool splitOverlappingNetworkCuboids(SplitCuboids& result);
  std::vector<PRJNetworkCuboid*> collectPlanarNetworkCuboids() const;

  bool canContainType(uint32_t type) const override { return type == TypeCode::networkNode; }
  void setRelativeSize(const Vector3D&, int) override {}  // its content has a size
  void setGlobalSize(const Vector3D&, int) override {}

  void fillDataSet(zyndata::DataSet& set) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;
  void fillEDAComponentData(zyndata::GenObjSizeDataSet& set) override;
  void applyEDAComponentData(zyndata::GenObjSizeDataSet& next, zyndata::GenObjSizeDataSet& previous,
                             zyndata::DataChangeRecord& record) override;

 protected:
  bool takeChild(std::unique_ptr<PRJTransfObj>& child, std::optional<std::size_t> place) override;
  void childLeft(PRJTransfObj& child) override;

 private:
  using PairKey = std::pair<ZYNSerial, ZYNSerial>;  // the smaller one first
  struct HashOfPair {
    std::size_t operator()(const PairKey& key) const;
  };
  static PairKey keyOf(const ZYNSerial& a, const ZYNSerial& b);
  static constexpr std::size_t nowhere = SIZE_MAX;

  void assignNodePairs(const PRJNetworkAssembly& source);
  std::size_t placeOf(const ZYNSerial& a, const ZYNSerial& b) const;
  const NodeIdLink* findPair(const ZYNSerial& a, const ZYNSerial& b) const;
  std::optional<NodeIdLink> takeOutPair(const ZYNSerial& a, const ZYNSerial& b);
  void forgetPlaces() const;
  void bringBackPairs(PRJNetworkNode& node);

  std::vector<NodeIdLink> listRows() const;
  bool hasRow(const NodeIdLink& pair) const;
  bool haveAllRows() const;
  std::vector<zyndata::NodeCapacitance> listCapacitances() const;
  void takeResistances(std::vector<NodeIdLink> rows, const zyndata::NetworkAssemblyDataSet& from);
  void takeCapacitances(std::vector<zyndata::NodeCapacitance> rows, const zyndata::NetworkAssemblyDataSet& from);
  std::array<NodeIdLink*, 2> findJunctionPairs();  // null unless there are two
  void publishNodePairs(DataSetContext* context) const;
  void publishNodeValues(DataSetContext* context) const;

  std::vector<NodeIdLink> pairs_;  // also those that a user has begun, which lack a node
  // The order of the capacitances in the sheet, and those that a user has begun. The nodes have the values.
  std::vector<zyndata::NodeCapacitance> capacitances_;
  std::unordered_set<ZYNSerial> listed_;  // the nodes in it
  uint32_t capacitanceUnit_ = 0, resistanceUnit_ = 0;
  bool hasWaitingPairs_ = false;  // nodes may have come back before those that they were joined to

  // Where pairs and nodes are found, brought up to date by the next search.
  mutable std::unordered_map<PairKey, std::size_t, HashOfPair> places_;
  mutable std::size_t placed_ = 0;   // so many pairs, from the first, are in it
  mutable std::size_t withRow_ = 0;  // so many, from the first, have a row
  mutable std::unordered_map<ZYNSerial, PRJNetworkNode*> nodes_;
};
