// An electronic package as its maker has measured it: a thermal network of two resistances, or of junctions and the
// places of the package with links between them. In the model it stands as blocks that are the nodes of the network.
//
// The part keeps its junctions and links as plain tables. From these and its record each build makes the PRJNetwork
// that the solver reads, which is its first primitive, and a tree of network nodes when somebody asks for that
// (NetworkBuilder.h): where a local grid cuts the network, the grid generator takes the tree in place of the part.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/StringNodeProviderInterface.h"
#include "datasets/NetworkLink.h"
#include "geometry/BoardComponentBody.h"
#include "geometry/NetworkTables.h"
#include "records/CompactComponentRecord.h"
#include "smartparts/SmartPart.h"
#include "smartparts/electronics/NetworkBuilder.h"

class PRJNetwork;

namespace zyndata {
class CompactComponentDataSet;
}

class GONetwork : public BoardComponentBody<
                      SmartPart<GONetwork, CompactComponentRecord, TypeCode::networkPart, &ZYNVisitor::visitGONetwork>>,
                  public zyndata::StringNodeProviderInterface {
 public:
  enum Problem : uint32_t {
    largeBottomCore = 1,
    largeTopCore,
    highLeadsAtAllSides,  // these two below a raised core
    highLeadsAtTwoSides,
    highStandoff,
    longLeadsAlongX,
    longLeadsAlongY,
    largeInnerBalls,
    largeOuterBalls,
    varyingUnderfill = 11,  // over the temperature, or by direction
    noBody
  };
  static constexpr uint32_t fixedMask = thermalAnalysis | electronicsMarket;
  static constexpr AttachRule attachRules[] = {{AttributeType::surface, "surfacefinish", Scope::face, notOn(7)}};

  GONetwork() : GONetwork(CompactComponentRecord()) {}
  // The underfill is the one given, whatever the record names. A general network starts with one junction.
  explicit GONetwork(const CompactComponentRecord& record, PRJMaterialP* underfill = nullptr);
  explicit GONetwork(const ObjectRecord& object, const CompactComponentRecord& record = {},
                     PRJMaterialP* underfill = nullptr);
  GONetwork(const GONetwork& other);
  GONetwork& operator=(const GONetwork& other);

  // Takes the values; serial, name, junctions and links stay. Answers whether the part is valid.
  bool setFromRecord(const CompactComponentRecord& record, PRJMaterialP* underfill = nullptr);
  PRJMaterialP* getUnderfill() const;

  // Junctions, by their numbers from 1, and their powers in watts. With two resistors only the first one can have a
  // power.
  const std::vector<NetworkJunctionSpec>& getJunctions() const { return tables_.getNodes(); }
  NetworkJunctionSpec getJunctionAt(std::size_t index) const { return tables_.getNodeAt(index); }
  void getJunctionPowers(std::vector<IndexedValue>& powers) const;  // appends them
  double getFirstJunctionPower() const { return getJunctionAt(0).power; }
  void setJunctionPower(int32_t junction, double power);  // adds the junction if need be
  void setSingleJunctionPower(double power);              // of the first one, whatever its number is
  void resetFirstJunction();                              // of the general model
  void removeJunction(int32_t junction);
  void removeJunctionAt(std::size_t index);
  void scalePower(double factor);
  uint32_t getPowerUnit() const { return record_.powerUnit; }
  void setPowerUnit(uint32_t unit) { record_.powerUnit = unit; }
  void setDisplayedJunction(int32_t junction);  // or the one before it, if it is not there

  // Links, one between two nodes.
  const std::vector<NetworkLinkSpec>& getLinks() const { return tables_.getLinks(); }
  NetworkLinkSpec getLinkAt(std::size_t index);  // of the network, as the solver is given it
  void addLink(const NetworkLinkSpec& link);
  void removeLink(const NetworkLinkSpec& link);
  void setLinkResistance(const NetworkLinkSpec& link);

  static std::string getNodeName(std::uint64_t node);             // by its number in tables
  uint32_t getNetworkNodeIndex(uint32_t node, int32_t junction);  // without gaps
  bool isGeneralPeripheralModel() const { return record_.modelType != 0 && record_.packageType == 1; }
  bool hasSideNodes() const;  // whether its leads leave room for them
  PRJNetwork* getNetwork();   // null while the part has problems
  void getNodeNames(std::vector<zyndata::NodeNameEntry>& nodes, std::uint64_t otherNode,
                    unsigned tableId) const override;

  void reportJunctionPowers(zyndata::AttributeResolver& receiver);
  void forEachNetworkValue(zyndata::AttributeResolver& receiver) override;
  bool getTotalPower(double& power, PowerMemo* memo = nullptr) override;
  bool getFixedPower(double& power) override { return power = 0, false; }

  void exchangeRecords(RecordExchange& x) override;

  // --- Building, size and checks

  std::vector<uint32_t> validate() const override;
  uint32_t countPrimitives() override;
  void deletePrimitives() override;
  bool resize(const Vector3D& size) override;
  ZYNDoubleBox getLocalBoundingBox() override;
  void propagateTransform() override;

  // --- The tree in its place

  // For developers, ZYNTEST_CC_CONVERT decides where it is used: 1 where a grid cuts the network, 2 everywhere, any
  // other text nowhere.
  static bool isConversionEnabled();
  static bool isConversionForced();
  bool canDecompose() const override;
  Pieces decompose() override;
  bool isDecomposableForGrid() const override { return false; }
  void prepareNetworkForGrid(bool isCut);  // before the grid generator asks, and whether a local grid cuts the network
  PRJTransfObj* getGridObject();           // null: the grid takes the part itself
  void transferGridSettings(PRJTransfObj& object) const;

  // --- Settings

  void fillDataSet(zyndata::DataSet& set) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void fillEDAComponentData(zyndata::GenObjSizeDataSet& set) override;
  void applyEDAComponentData(zyndata::GenObjSizeDataSet& next, zyndata::GenObjSizeDataSet& previous,
                             zyndata::DataChangeRecord& record) override;

 protected:
  void makePrimitives() override;
  bool handsDown(uint32_t) const override { return false; }  // each block gets what is meant for it
  void writeReferences(CompactComponentRecord& record) const override;
  uint32_t& sizeUnit() override { return record_.constructionLengthUnit; }

 private:
  // All that settings can change.
  struct Content {
    CompactComponentRecord record;
    NetworkTables tables;
    std::optional<NetworkLink> begun;
  };

  PackageAttributes getGivenAttributes() const;
  void setUnderfill(Interface::IProperty* underfill);
  int32_t findDisplayed(int32_t wanted) const;
  std::vector<uint64_t> getNodeIds() const;
  NetworkTree makeTree() const { return buildNetworkTree(getRecord(), tables_, getGivenAttributes()); }
  PRJTransfObj* getTree();
  void enterTree(std::unique_ptr<PRJAssembly> former);  // which stays where it has the same content

  std::vector<NetworkLink> listLinks() const;
  void takeJunctions(const zyndata::CompactComponentDataSet& next);
  void takeLinks(const zyndata::CompactComponentDataSet& next);
  void replaceLinks(const std::vector<NetworkLink>& rows);
  void dropWhatIsGone(const Content& before, const std::vector<uint64_t>& nodesBefore, bool isWhole);
  void tellChanges(const Content& before, zyndata::CompactComponentDataSet& set);

  NetworkTables tables_;
  std::optional<NetworkLink> begunLink_;  // that a user has begun, and which lacks a node
  std::optional<NetworkTree> tree_;       // made when it is asked for
  bool isCut_ = false;
};
