/*
 * Turns the record of a compact component into a tree of network nodes, joined by resistances,
 * with the blocks and plates through which they meet their surroundings. The model type decides
 * between a fixed network of two resistors and a general one, whose nodes follow from the package
 * and its tables. Both collect their attributes and their network in a common base, which hands
 * them over together at the end. The general network makes its nodes first, since links, blocks
 * and plates look them up by number, and then puts leads or balls beside itself where the package
 * has them.
 */
#include "smartparts/electronics/NetworkBuilder.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <utility>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJRadiationP.h"
#include "attributes/PRJSurfaceP.h"
#include "attributes/PRJThermalP.h"
#include "geometry/PRJMonitorPoint.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkCuboid.h"
#include "geometry/PRJNetworkNode.h"
#include "geometry/PRJSolidCuboid.h"
#include "smartparts/electronics/Package.h"

namespace {

enum class Body { none, sides, top };  // what a block of a node carries: the top can radiate, too

// A block of a node, or one of its faces as a plate.
struct NodeBlock {
  const char* name;
  Vector3D position, size;
  Body body = Body::none;
  int axis = 0;  // of a plate: that its face is normal to
  int face = 0;  // 1 the low one, 3 the high one
};

EntityRecord named(std::string_view name) {
  EntityRecord identity;
  identity.setName(name);
  return identity;
}

// What both kinds of networks are made of.
class TreeMaker {
 public:
  // The name is read from record_ while network_ is being made, so record_ has to stay declared
  // before it.
  TreeMaker(const CompactComponentRecord& record, const PackageAttributes& given)
      : record_(record), given_(given), network_(std::make_unique<PRJNetworkAssembly>(named(name()))) {
    body_ = &generate<PRJMaterialP>(getCompactComponentMaterial());
    // Without radiation the pointer stays null, and addBlock then attaches none.
    if (record.radiationOn != 0) radiation_ = &generate<PRJRadiationP>(getCompactComponentRadiation());
  }

 protected:
  std::string_view name() const { return record_.identity.getName(); }

  // The list owns the attribute, and nodes and blocks are given a reference to it. As each is
  // allocated on its own, the reference holds while the list grows.
  template <class Attribute, class Record>
  Attribute& generate(const Record& record) {
    auto made = std::make_unique<Attribute>(record);
    Attribute& kept = *made;
    attributes_.push_back(std::move(made));
    return kept;
  }

  PRJNetworkNode& addNode(std::string_view name, int number) {
    PRJNetworkNode& node = *network_->addChild(std::make_unique<PRJNetworkNode>(named(name)));
    node.setNodeIndex(number);
    return node;
  }

  PRJNetworkCuboid& addBlock(PRJNetworkNode& node, const NodeBlock& block) {
    auto& made = *node.addChild(std::make_unique<PRJNetworkCuboid>(named(block.name), block.position, block.size));
    // A plate is given with the size of the whole block and then collapsed onto one of its faces:
    // axis 3 with face 3 leaves the top, with face 1 the bottom.
    if (block.axis != 0) made.setCollapse(block.face, block.axis);
    // Such a block gets neither the body material nor a finish, so this return has to come before
    // both.
    if (block.body == Body::none) return made;
    if (block.body == Body::top && radiation_) made.attachAttribute(*radiation_, topFace);
    made.attachAttribute(*body_);
    // Finishes are indexed by face number, which starts at 1; entry 0 is not read.
    for (int face = 1; face <= bottomFace; ++face) {
      if (PRJSurfaceP* const finish = given_.finishes[static_cast<std::size_t>(face)]) {
        made.attachAttribute(*finish, face);
      }
    }
    return made;
  }

  // Watts. Those from 555 up to 556 stand for a temperature: 555.025 for 25 degrees.
  void heat(PRJNetworkNode& node, float power) {
    // Written this way round, the test also turns away a power that is not a number. The node then
    // gets no thermal attribute.
    if (!(power > 0)) return;
    constexpr float fixedTemperature = 555;
    ThermalAttributeRecord record;
    initThermalRecord(record, std::string(name()).c_str());
    // The fraction carries the temperature, from 0 up to just below 1000 degrees. A float near 555
    // has steps of about 0.00006, so the temperature comes in steps of about 0.06.
    if (std::trunc(power) == fixedTemperature) {
      record.thermalModel = ThermalModel::temperature;
      record.temperature = (power - fixedTemperature) * 1000;
    } else {
      record.totalPower = power;
      record.totalPowerUnit = record_.powerUnit;
    }
    node.attachAttribute(generate<PRJThermalP>(record));
  }

  void watch(PRJNetworkNode& node, const Vector3D& position) {
    node.addChild(std::make_unique<PRJMonitorPoint>(named(name()), position));
  }

  // Moves the attributes out, so it has to be the last call: what is generated afterwards would
  // not reach the tree.
  NetworkTree finish(std::unique_ptr<PRJAssembly> object) { return {std::move(attributes_), std::move(object)}; }

  const CompactComponentRecord& record_;
  const PackageAttributes& given_;
  std::vector<std::unique_ptr<Interface::IProperty>> attributes_;  // end after the network
  std::unique_ptr<PRJNetworkAssembly> network_;

 private:
  PRJMaterialP* body_;
  PRJRadiationP* radiation_ = nullptr;
};

// --- Two resistors

class TwoResistorTree : TreeMaker {
 public:
  using TreeMaker::TreeMaker;

  NetworkTree build(const NetworkTables& tables) {
    const double length = record_.bodyLengthX0, width = record_.bodyWidthY0, low = record_.twoResistorBottomThicknessZ0,
                 high = record_.twoResistorTopThicknessZ0;
    // The junction block fills the height from 0 to low and the case block the next part up to low
    // + high. Only the junction is linked to both others; case and board have no resistance
    // between them.
    PRJNetworkNode &junction = addNode("Junction", 0), &top = addNode("Case", 1), &board = addNode("Board", 2);
    heat(junction, tables.getNodeAt(0).power);
    add(junction, {"Junction Temp Block", {}, {length, width, low}, Body::sides});
    watch(junction, {length / 2, width / 2, low / 2});
    add(top, {"Case Temp Block", {0, 0, low}, {length, width, high}, Body::top});
    // Collapsed onto its low face, so it lies at low + high, on top of the body: at 1.5 for a low
    // of 0.5 and a high of 1. The board's plate lies at 0 in the same way.
    add(top, {"Top-to-External", {0, 0, low + high}, {length, width, high}, Body::top, 3, 1});
    addBlock(board, {"PCB-to-External", {}, {length, width, high}, Body::none, 3, 1});
    network_->setNodePair(&junction, &top, record_.junctionToCaseResistance);
    network_->setNodePair(&junction, &board, record_.junctionToBoardResistance);
    return finish(std::move(network_));
  }

 private:
  void add(PRJNetworkNode& node, const NodeBlock& block) { addBlock(node, block).setBuiltByNetwork(true); }
};

// --- The general network

class GeneralTree : TreeMaker {
 public:
  // Without a standoff the underfill counts as 0, whatever its material, and then neither its
  // surface nor the balls are made.
  GeneralTree(const CompactComponentRecord& record, const NetworkTables& tables, const PackageAttributes& given)
      : TreeMaker(record, given),
        tables_(tables),
        package_(record),
        underfill_(record.standoffThickness > 0 ? given.getUnderfillConductivity() : 0) {}

  NetworkTree build() {
    if (!package_.hasKnownNodes()) return {};
    // This has to precede the blocks and plates, since add attaches the surface to those on the
    // standoff only if it is there already. Other packages get their underfill with the balls.
    if (package_.isPeripheral && underfill_ > 0) makeUnderfillSurface();
    makeNodes();
    makeLinks();
    makeBlocks();
    makePlates();
    std::unique_ptr<PRJAssembly> beside = makeInterconnects();
    if (!beside) return finish(std::move(network_));
    // The leads are laid out from the origin, so the network moves by the room they take before
    // the body. Without interconnects it is returned as it is, with no outer assembly.
    network_->translateLocal(package_.leadsBefore);
    auto outer = std::make_unique<PRJAssembly>(named(name()));
    outer->addChild(std::move(network_));
    outer->addChild(std::move(beside));
    return finish(std::move(outer));
  }

 private:
  using Size = std::pair<double, double>;

  // Nodes, by their numbers; a junction by its position in the table.

  void makeNodes() {
    using namespace PackageNode;
    const auto add = [this](int number, const char* name) { nodes_[number] = &addNode(name, number); };
    add(topOuter, "Top Outer");
    add(topInner, "Top Inner");
    add(bottomOuter, "Bottom Outer");
    add(bottomInner, "Bottom Inner");
    const int leads = package_.leadsNodes;
    // One node stands for all leads. Two are a side and an end where there are four rows, so that
    // opposite rows share one, and otherwise the two sides. Four give each row its own.
    if (leads > 0) add(leadsSide1, leads == 1 ? "Leadframe" : "Leads Side 1");
    if (leads > 1 && package_.leadRows == 4) add(leadsEnd1, "Leads End 1");
    if (leads == 4 || (leads == 2 && package_.leadRows < 4)) add(leadsSide2, "Leads Side 2");
    if (leads == 4) add(leadsEnd2, "Leads End 2");
    if (package_.sideNodes > 0) add(side, "Sides");
    if (package_.sideNodes == 2) add(end, "Ends");

    constexpr int places = 6;  // that every package has
    // Junctions are numbered after the places, leads and sides: with 4 lead nodes and 1 side node,
    // fixed is 11 and the first junction gets 12. A single junction keeps 0.
    const int fixed = places + leads + package_.sideNodes;
    const std::size_t count = tables_.getNodeCount();
    // An empty table still gives one junction, so that junctions_.front() can be relied on later.
    if (count < 2) junctions_.push_back(&addNode("Junction", 0));
    for (std::size_t i = 0; count > 1 && i < count; ++i) {
      const std::string name = "Junction " + std::to_string(tables_.getNodeAt(i).junctionId);
      junctions_.push_back(&addNode(name, fixed + static_cast<int>(i) + 1));
    }
    for (std::size_t i = 0; i < junctions_.size(); ++i) heat(*junctions_[i], tables_.getNodeAt(i).power);
  }

  // Takes the number from the table, not the position: with junctions 3 and 1 in it, number 1
  // finds the second node. Null where the table does not have it.
  PRJNetworkNode* findJunction(int32_t number) const {
    if (tables_.getNodeCount() == 0) return number <= 1 ? junctions_.front() : nullptr;
    const auto& table = tables_.getNodes();
    const auto found = std::ranges::find(table, number, &NetworkJunctionSpec::junctionId);
    return found == table.end() ? nullptr : junctions_[static_cast<std::size_t>(found - table.begin())];
  }

  // The internal ones are there when a link needs them.
  PRJNetworkNode* findNode(uint32_t number, int32_t junction) {
    using namespace PackageNode;
    // Number 0 means a junction, told by the second argument, where 0 counts as 1. Numbers from
    // firstJunction on hold the junction themselves: firstJunction + 2 is junction 3.
    if (number == 0) return findJunction(std::max(junction, 1));
    if (number >= firstJunction) return findJunction(static_cast<int32_t>(number - firstJunction + 1));
    // A reference into the map, so that an internal node made below is stored and the next link
    // finds the same one. Any other number without a node stays null.
    PRJNetworkNode*& node = nodes_[static_cast<int>(number)];
    if (!node && (number == internal1 || number == internal2)) {
      node = &addNode(number == internal1 ? "Internal 1" : "Internal 2", static_cast<int>(number));
    }
    return node;
  }

  void makeLinks() {
    for (const NetworkLinkSpec& link : tables_.getLinks()) {
      PRJNetworkNode *const a = findNode(link.nodeA, link.junctionA), *const b = findNode(link.nodeB, link.junctionB);
      // A link is left out when one of its ends does not exist in this package, as with a lead
      // node where there are no leads.
      if (a && b) network_->setNodePair(a, b, link.resistance);
    }
  }

  void add(PRJNetworkNode* node, const NodeBlock& block, bool isOnStandoff = false) {
    PRJNetworkCuboid& made = addBlock(*node, block);
    made.setBuiltByNetwork(true);
    made.setNodeIndex(node->getNodeIndex());
    if (isOnStandoff && underfillSurface_) made.attachAttribute(*underfillSurface_, bottomFace);
  }

  // The blocks of the nodes. The faces of each that other nodes leave free are plates, through which heat goes out.

  void makeBlocks() {
    using namespace PackageNode;
    // With layers of 0.2, 0.5 and 0.3 from below, a raised core goes up to 1.0 and the outer block
    // ends at 0.7. Otherwise both reach 1.0, the core a trace less.
    const double outerHeight = raised_ ? middle_ : high_ + middle_;
    const double innerHeight = raised_ ? high_ : high_ * 0.999999;  // just inside the outer block
    add(nodes_[topOuter], {"Top Outer", {0, 0, low_}, {length_, width_, outerHeight}, Body::top});
    add(nodes_[topInner], {"Top Inner", {mx_, my_, upTo_}, {coreX_, coreY_, innerHeight}, Body::top});
    add(nodes_[bottomOuter], {"Bottom Outer", {}, {length_, width_, low_}, Body::sides}, true);
    add(nodes_[bottomInner], {"Bottom Inner", {bx_, by_, 0}, {baseX_, baseY_, low_}, Body::sides});

    // Only one junction gets a block and a monitor point. If the record names one that is not
    // there, it is the first.
    PRJNetworkNode* displayed = findJunction(record_.displayedJunction);
    if (!displayed) displayed = junctions_.front();
    add(displayed, {displayed->getName(), {mx_, my_, low_}, {coreX_, coreY_, middle_}});
    watch(*displayed, {length_ / 2, width_ / 2, low_ + middle_ / 2});
  }

  void makePlates() {
    using namespace PackageNode;
    constexpr int x = 1, y = 2, z = 3, lowFace = 1, highFace = 3;
    const double outer = raised_ ? middle_ : high_ + middle_;
    // Four strips around the core, without overlap: the first two take the whole width, the others
    // only the length of the core. For a body of 10 by 10 with a core of 6 by 6 they are two of 2
    // by 10 and two of 6 by 2, together 64, which is 100 less 36.
    const NodeBlock top[] = {
        {"Top Outer Top 1", {0, 0, low_}, {mx_, width_, outer}, Body::top, z, highFace},
        {"Top Outer Top 2", {coreX_ + mx_, 0, low_}, {mx_, width_, outer}, Body::top, z, highFace},
        {"Top Outer Top 3", {mx_, 0, low_}, {coreX_, my_, outer}, Body::top, z, highFace},
        {"Top Outer Top 4", {mx_, coreY_ + my_, low_}, {coreX_, my_, outer}, Body::top, z, highFace}};
    const NodeBlock bottom[] = {
        {"Bottom Outer Low 1", {}, {bx_, width_, low_}, Body::none, z, lowFace},
        {"Bottom Outer Low 2", {baseX_ + bx_, 0, 0}, {bx_, width_, low_}, Body::none, z, lowFace},
        {"Bottom Outer Low 3", {bx_, 0, 0}, {baseX_, by_, low_}, Body::none, z, lowFace},
        {"Bottom Outer Low 4", {bx_, baseY_ + by_, 0}, {baseX_, by_, low_}, Body::none, z, lowFace}};
    for (const NodeBlock& plate : top) add(nodes_[topOuter], plate);
    // From low_ with this height the high face is at the top of the body, whether the core is
    // raised or not.
    add(nodes_[topInner],
        {"Top Inner Top 1", {mx_, my_, low_}, {coreX_, coreY_, high_ + middle_}, Body::top, z, highFace});
    for (const NodeBlock& plate : bottom) add(nodes_[bottomOuter], plate, true);
    add(nodes_[bottomInner], {"Bottom Inner Low 1", {bx_, by_, 0}, {baseX_, baseY_, low_}, Body::none, z, lowFace},
        true);

    if (package_.leadRows > 0 && package_.leadsNodes > 0) {
      const auto leads = [&](int number, const char* name, int axis, int face) {
        PRJNetworkNode* const own = nodes_[number];
        // A row without a node of its own puts its plate on another: the second end on the first
        // end if there is one, everything else on side 1. With a single lead node all plates are
        // there.
        const int shared = number == leadsEnd2 && nodes_[leadsEnd1] ? leadsEnd1 : leadsSide1;
        add(own ? own : nodes_[shared], {name, {0, 0, low_}, {length_, width_, middle_}, Body::none, axis, face});
      };
      leads(leadsSide1, "Leads Side 1", y, lowFace);
      leads(leadsSide2, "Leads Side 2", y, highFace);
      if (package_.leadRows == 4) {
        leads(leadsEnd1, "Leads End 1", x, lowFace);
        leads(leadsEnd2, "Leads End 2", x, highFace);
      }
    }

    // Above leads at half the height of a side, its upper part is free.
    if (package_.sideNodes == 0) return;
    // In the order of package_.freeSides, which is read with the same index.
    const struct {
      const char* name;
      int axis, face;
    } sides[] = {{"Low X", x, lowFace}, {"High X", x, highFace}, {"Low Y", y, lowFace}, {"High Y", y, highFace}};
    for (std::size_t i = 0; i < std::size(sides); ++i) {
      if (!package_.freeSides[i]) continue;
      const auto& [name, axis, face] = sides[i];
      // Leads stand at the X sides only with four rows, at the Y sides from two on. A side without
      // them is whole, as is one with leads of full height.
      const bool isWhole = package_.hasFullHeightLeads || package_.leadRows < (axis == x ? 4 : 2);
      // With layers of 0.2, 0.5 and 0.3, a whole side reaches from 0 to 1.0, or to 0.7 below a
      // raised core, where the outer block ends. Above leads it is 0.7 to 1.0.
      const double from = isWhole ? 0 : upTo_, to = isWhole && raised_ ? upTo_ : upTo_ + high_;
      PRJNetworkNode* const node = nodes_[axis == x && package_.sideNodes == 2 ? end : side];
      add(node, {name, {0, 0, from}, {length_, width_, to - from}, Body::none, axis, face});
    }
  }

  // What joins the package to its board

  void makeUnderfillSurface() {
    SurfaceAttributeRecord record;
    initSurfaceRecord(record, std::string(name()).c_str());
    // Thickness over conductivity, the resistance of a unit of area: 0.0001 over 0.5 gives 0.0002.
    // The caller has made sure that the conductivity is above 0.
    record.rSurfSolid = static_cast<float>(record_.standoffThickness / underfill_);
    underfillSurface_ = &generate<PRJSurfaceP>(record);
  }

  std::unique_ptr<PRJAssembly> makeInterconnects() {
    constexpr float open = 1e10f;  // K/W
    // Leads take precedence; balls need an underfill and at least one resistance that is not open.
    // Null tells build that the network stands alone.
    if (package_.leadRows > 0) return makeLeads();
    const bool hasBalls = record_.firstInterconnectResistance < open || record_.secondInterconnectResistance < open;
    return !package_.isPeripheral && underfill_ > 0 && hasBalls ? makeBalls() : nullptr;
  }

  static void addSolid(PRJAssembly& parent, const char* name, const Vector3D& position, const Vector3D& size,
                       PRJMaterialP* material, bool isPlate) {
    auto& block = *parent.addChild(std::make_unique<PRJSolidCuboid>(named(name), position, size));
    if (isPlate) block.setCollapse(1, 3);
    if (material) block.attachAttribute(*material);
  }

  // That conducts along one axis of the board and down to it. Null: without a resistance, it is left to others.
  PRJMaterialP* makeLeadsMaterial(int across, double conductivity) {
    // A resistance or an extent of 0 makes the quotient infinite, which ends here. The block is
    // then made without a material.
    if (!std::isfinite(conductivity)) return nullptr;
    MaterialAttributeRecord record;
    initMaterialRecord(record, "Leads Material").conductivityType = ConductivityType::orthotropic;
    record.directional.fill(static_cast<float>(conductivity));
    record.directional[static_cast<std::size_t>(across)] = 0;
    return &generate<PRJMaterialP>(record);
  }

  std::unique_ptr<PRJAssembly> makeLeads() {
    auto leads = std::make_unique<PRJAssembly>(named("Physical Leads"));
    const int rows = package_.leadRows;
    const double height = package_.hasFullHeightLeads ? upTo_ + high_ : upTo_;
    const double x = record_.xoExtent, y = record_.yoExtent, dx = package_.leadsBefore.x;
    const double first = record_.firstInterconnectResistance,
                 second = package_.leadsNodes > 1 ? static_cast<double>(record_.secondInterconnectResistance) : first;
    // Conductivity is height over resistance times area. A height of 0.001, a resistance of 10 and
    // a row of 0.01 by 0.001 give 10. Two rows share the heat, so each gets half, 5, and together
    // they have the given resistance.
    PRJMaterialP* const sides = makeLeadsMaterial(0, height / (first * length_ * y) / (rows > 1 ? 2 : 1));
    addSolid(*leads, "Low Y", {dx, 0, 0}, {length_, y, height}, sides, false);
    if (rows > 1) addSolid(*leads, "High Y", {dx, y + width_, 0}, {length_, y, height}, sides, false);
    if (rows < 4) return leads;
    PRJMaterialP* const ends = makeLeadsMaterial(1, height / (second * width_ * x) / 2);
    addSolid(*leads, "Low X", {0, y, 0}, {x, width_, height}, ends, false);
    addSolid(*leads, "High X", {length_ + dx, y, 0}, {x, width_, height}, ends, false);
    return leads;
  }

  // Of the underfill, with what the balls in it conduct. Null where they are open, or have no resistance.
  PRJMaterialP* makeBallsMaterial(const char* name, double area, float interconnects) {
    constexpr float open = 9e9f;
    const double resistance =
        StandoffRegion{area, record_.standoffThickness, underfill_, interconnects}.getResistance();
    if (!(interconnects < open) || !(resistance > 0)) return nullptr;
    MaterialAttributeRecord record;
    // The underfill's record comes first and is then overwritten in part; the other way round it
    // would undo the new conductivity. The curve is cleared so that the single value counts.
    given_.underfill->toRecord(record);
    record.identity = named(name);
    record.conductivityType = ConductivityType::isotropic;
    // The conductivity at which a solid of this thickness and area has that resistance: 0.0005
    // over 0.0001 times 2 gives 2.5.
    record.conductivity = static_cast<float>(record_.standoffThickness / (area * resistance));
    record.fromCurve = {};
    return &generate<PRJMaterialP>(record);
  }

  // A rectangle of this area, of the proportions of the body.
  Size inProportion(double area) const {
    if (!(area > 0)) return {0, 0};
    // For a body of 20 by 10 and an area of 50, x is the root of 100, so 10, and the other side 5.
    const double x = std::sqrt(length_ * area / width_);
    return {x, area / x};
  }

  std::unique_ptr<PRJAssembly> makeBalls() {
    enum : uint32_t { full, peripheral, inner, both };
    const double area = length_ * width_, innerArea = record_.standoffAreaInnerBallsPins,
                 outerArea = record_.standoffAreaOuterBallsPins;
    const float first = record_.firstInterconnectResistance, second = record_.secondInterconnectResistance;
    uint32_t coverage = record_.ballPinsCoverage;
    // A coverage whose area is missing falls back to full, which has one region for the whole body
    // and uses the first resistance.
    if (!(innerArea > 0) && (coverage == inner || coverage == both)) coverage = full;
    if (!(outerArea > 0) && (coverage == peripheral || coverage == both)) coverage = full;
    // The core holds the inner balls, and the hole is what the outer ones leave free. An area of
    // 100 with 16 inside and 64 outside gives a core of 16 in a hole of 36.
    const Size core = inProportion(innerArea), hole = inProportion(area - outerArea);
    PRJMaterialP* const plain = given_.underfill;

    auto balls = std::make_unique<PRJAssembly>(named("Balls/Pins"));
    const auto region = [&](const char* name, const Size& size, PRJMaterialP* material) {
      const Vector3D corner((length_ - size.first) / 2, (width_ - size.second) / 2, 0);
      addSolid(*balls, name, corner, {size.first, size.second, record_.standoffThickness}, material, true);
    };
    const Size whole(length_, width_);
    if (coverage == peripheral) {
      region("Outer Area", whole, makeBallsMaterial("Balls/Pins Outer", area - hole.first * hole.second, second));
      region("Inner Area", hole, plain);
    } else if (coverage == inner) {
      region("Outer Area", whole, plain);
      region("Inner Area", core, makeBallsMaterial("Balls/Pins", innerArea, first));
    } else if (coverage == both) {
      // The outer balls can leave less room than the inner ones take: with 90 of 100 outside, the
      // hole is 10 and the core 16. The outer material is then worked out for 84, and there is no
      // plain ring between them.
      const bool overlap = hole.first < core.first;
      const Size inside = overlap ? core : hole;
      region("Outer Area", whole, makeBallsMaterial("Balls/Pins Outer", area - inside.first * inside.second, second));
      if (!overlap) region("Middle", hole, plain);
      region("Inner Area", core, makeBallsMaterial("Balls/Pins", innerArea, first));
    } else {
      region("Outer Area", whole, makeBallsMaterial("Balls/Pins", area, first));
    }
    return balls;
  }

  const NetworkTables& tables_;
  // Has to stay above raised_, whose initial value is read from it; members are initialized in the
  // order of their declaration.
  const Package package_;
  const double underfill_;  // its conductivity; 0: there is none
  PRJSurfaceP* underfillSurface_ = nullptr;
  std::map<int, PRJNetworkNode*> nodes_;
  std::vector<PRJNetworkNode*> junctions_;  // at least one

  // The body, its layers from below, its cores, and where they begin.
  const bool raised_ = package_.hasRaisedCore;
  const double length_ = record_.bodyLengthX0, width_ = record_.bodyWidthY0;
  const double low_ = record_.bottomLayerThicknessZ0, middle_ = record_.middleLayerThicknessZ0,
               high_ = record_.topLayerThicknessZ0, upTo_ = low_ + middle_;
  const double coreX_ = record_.topCoreLengthX0, coreY_ = record_.topCoreWidthY0, baseX_ = record_.bottomCoreLengthX0,
               baseY_ = record_.bottomCoreWidthY0;
  // The margins that centre each core: a body of 10 with a core of 6 leaves 2 on either side.
  const double mx_ = (length_ - coreX_) / 2, my_ = (width_ - coreY_) / 2, bx_ = (length_ - baseX_) / 2,
               by_ = (width_ - baseY_) / 2;
};

}  // namespace

NetworkTree buildNetworkTree(const CompactComponentRecord& record, const NetworkTables& tables,
                             const PackageAttributes& given) {
  // Type 0 has two resistors, any other the general network. The makers keep references to the
  // arguments, which is enough as they end with this call.
  if (record.modelType == 0) return TwoResistorTree(record, given).build(tables);
  return GeneralTree(record, tables, given).build();
}
