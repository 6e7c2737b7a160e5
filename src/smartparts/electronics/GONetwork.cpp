/*
 * Turns the junctions and links of a package, with its record and attachments, into a network
 * object, solid blocks and a monitor point. Methods that edit a junction or a link change the
 * tables and end in rebuildLater, while readers of the built network go through getNetwork, which
 * builds first. The tree of network nodes is a second product, held apart from the primitives. If
 * it is there when the primitives are made again, its objects live on where their classes match.
 * For a grid, prepareNetworkForGrid has to run before getGridObject, because it sets the flag that
 * the latter reads.
 */
#include "smartparts/electronics/GONetwork.h"

#include <algorithm>
#include <cmath>
#include <typeinfo>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJRadiationP.h"
#include "attributes/PRJSurfaceP.h"
#include "base/EnvironmentSetup.h"
#include "base/NearlyEqual.h"
#include "data/AttributeResolver.h"
#include "geometry/PRJMonitorPoint.h"
#include "geometry/PRJNetwork.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkNode.h"
#include "geometry/PRJSolidCuboid.h"
#include "model/PRJNotes.h"
#include "records/RecordExchange.h"
#include "smartparts/electronics/Package.h"
#include "smartparts/electronics/PackageBlocks.h"

namespace {

constexpr int sideFaces[] = {2, 1, 4, 3};

// Read once a process.
enum class Conversion { off, whereCut, always };
// An unset variable counts as "1". The value is held in a static, so a change to the environment
// after the first call has no effect.
Conversion getConversion() {
  static const Conversion conversion = [] {
    const std::string text = readEnvironment("ZYNTEST_CC_CONVERT").value_or("1");
    return text == "1" ? Conversion::whereCut : text == "2" ? Conversion::always : Conversion::off;
  }();
  return conversion;
}

// A finished grid refers to what the former tree consists of. So that stays, and takes the values of the one that was
// made in its place. False: it is of another class.
bool takeOn(PRJTransfObj& former, PRJTransfObj& made) {
  // The exact class is compared, not a common base, and the static casts of the made object
  // further down rely on that.
  if (typeid(former) != typeid(made)) return false;
  PRJComposite *const tree = former.asComposite(), *const from = made.asComposite();
  if (!tree) return former.becomeLike(made);

  auto* const network = dynamic_cast<PRJNetworkAssembly*>(tree);
  std::vector<NodeIdLink> pairs;
  if (network) {
    auto& other = static_cast<PRJNetworkAssembly&>(*from);
    // The pairs are set aside before any child moves, and are added again only once the tree has
    // its final children.
    pairs = other.getNodePairs();
    other.clearNodePairs();
    network->clearNodePairs();
    other.setSerial(network->getSerial());  // by which its nodes know it
  }
  PRJComposite::Objects parts, content;
  tree->releaseChildrenInto(parts);
  from->releaseChildrenInto(content);
  // The assignment below would overwrite the grid state with that of the new tree, so the known
  // one is put back after it.
  const GridState known = tree->grid;
  tree->PRJComposite::operator=(*from);
  tree->grid = known;
  // The qualified assignment above copies only the composite part, so what a node has beyond that
  // is copied here.
  if (auto* const node = dynamic_cast<PRJNetworkNode*>(tree)) {
    node->copyNodeSettings(static_cast<PRJNetworkNode&>(*from));
    node->setNodeIndex(static_cast<PRJNetworkNode&>(*from).getNodeIndex());
  }
  // Children are matched by position. After a swap the former object is in the list that goes into
  // the tree, and its replacement is dropped with the other list. With 3 former and 4 new
  // children, the first three pairs are tried and the fourth new one comes in as it is. With 4 and
  // 3, the last former one goes.
  for (std::size_t i = 0; i < std::min(parts.size(), content.size()); ++i) {
    if (takeOn(*parts[i], *content[i])) std::swap(parts[i], content[i]);
  }
  tree->addAll(std::move(content));
  for (const NodeIdLink& pair : pairs) network->addNodePair(pair);
  return true;
}

}  // namespace

// The tables are still empty here, so a general network gets junction 1 with no power.
GONetwork::GONetwork(const CompactComponentRecord& record, PRJMaterialP* underfill) : BoardComponentBody(record) {
  setUnderfill(underfill);
  if (record.modelType == 1) resetFirstJunction();
}

GONetwork::GONetwork(const ObjectRecord& object, const CompactComponentRecord& record, PRJMaterialP* underfill)
    : BoardComponentBody(object, record) {
  setUnderfill(underfill);
  if (record.modelType == 1) resetFirstJunction();
}

// A begun link, the tree and the cut flag are not copied: the copy starts without them and makes a
// tree of its own when asked.
GONetwork::GONetwork(const GONetwork& other)
    : BoardComponentBody(other), StringNodeProviderInterface(other), tables_(other.tables_) {}

GONetwork& GONetwork::operator=(const GONetwork& other) {
  // Without this test, assigning a part to itself would lose its begun link.
  if (this == &other) return *this;
  BoardComponentBody::operator=(other);
  tables_ = other.tables_;
  begunLink_.reset();
  return *this;
}

bool GONetwork::setFromRecord(const CompactComponentRecord& record, PRJMaterialP* underfill) {
  BoardComponentBody::setFromRecord(record);
  setUnderfill(underfill);
  return isValid();
}

// Fills in what the record cannot know by itself, and leaves record_ as it is. With junctions 1
// and 3 and a stored display number of 2, the written record names junction 1. Any model type but
// 0 is written as 1.
void GONetwork::writeReferences(CompactComponentRecord& record) const {
  record.underfill = identityOf(getUnderfill());
  record.junctionPower = getJunctionAt(0).power;
  record.displayedJunction = findDisplayed(record_.displayedJunction);
  record.modelType = record_.modelType != 0;
}

PRJMaterialP* GONetwork::getUnderfill() const {
  return dynamic_cast<PRJMaterialP*>(attachments().find("material", "fill"));
}

void GONetwork::setUnderfill(Interface::IProperty* underfill) {
  attachments().attach(underfill ? &underfill->entity() : nullptr, "material", "fill");
}

PackageAttributes GONetwork::getGivenAttributes() const {
  PackageAttributes given{.underfill = getUnderfill()};
  // Face numbers from 1 serve directly as indices, so entry 0 is not filled here.
  for (int face = 1; face <= bottomFace; ++face) {
    given.finishes[static_cast<std::size_t>(face)] = getAttributeAs<PRJSurfaceP>(AttributeType::surface, face);
  }
  return given;
}

// Junctions

void GONetwork::getJunctionPowers(std::vector<IndexedValue>& powers) const {
  for (const auto& [junction, power] : getJunctions()) powers.push_back({static_cast<uint64_t>(junction), power});
}

void GONetwork::setJunctionPower(int32_t junction, double power) {
  // With two resistors and a junction in the table, a call for another number is ignored without
  // notice. If the only junction is 4, a power for 1 changes nothing. While the table is empty,
  // any number is taken.
  const bool isLocked = record_.modelType == 0 && !getJunctions().empty();
  if (isLocked && getJunctionAt(0).junctionId != junction) return;
  tables_.setNode({junction, static_cast<float>(power)});
  rebuildLater();
}

void GONetwork::setSingleJunctionPower(double power) {
  setJunctionPower(getJunctions().empty() ? 1 : getJunctionAt(0).junctionId, power);
}

void GONetwork::resetFirstJunction() {
  // This goes by the number 1 and not by the place in the table, unlike setSingleJunctionPower.
  if (record_.modelType != 0) setJunctionPower(1, 0);
}

// Its links stay: another junction of that number has them again.
void GONetwork::removeJunction(int32_t junction) {
  tables_.removeNode({junction, 0});
  rebuildLater();
}

void GONetwork::removeJunctionAt(std::size_t index) {
  tables_.removeNodeAt(index);
  rebuildLater();
}

void GONetwork::scalePower(double factor) {
  tables_.scaleNodePowers(factor);
  rebuildLater();
}

// A negative number is taken as one past the last.
int32_t GONetwork::findDisplayed(int32_t wanted) const {
  int32_t found = getJunctions().empty() ? 1 : getJunctionAt(0).junctionId;
  for (const auto& [junction, power] : getJunctions()) {
    // Both sides are compared as unsigned. With junctions 1, 3 and 5, a wanted 4 gives 3, a wanted
    // 0 keeps the first one, and -1 becomes the largest number and gives 5. The last match wins,
    // so the table has to be in ascending order for this to be the nearest one below.
    if (static_cast<uint32_t>(junction) <= static_cast<uint32_t>(wanted)) found = junction;
  }
  return found;
}

void GONetwork::setDisplayedJunction(int32_t junction) {
  record_.displayedJunction = findDisplayed(junction);
  rebuildLater();
}

void GONetwork::reportJunctionPowers(zyndata::AttributeResolver& receiver) {
  for (const auto& [junction, power] : getJunctions()) {
    receiver.notifyJunction(*this, zyndata::JunctionChange::power, static_cast<unsigned>(junction), power);
  }
}

void GONetwork::forEachNetworkValue(zyndata::AttributeResolver& receiver) {
  for (const auto& [junction, power] : getJunctions()) {
    receiver.notifyJunction(*this, zyndata::JunctionChange::added, static_cast<unsigned>(junction), power);
  }
}

bool GONetwork::getTotalPower(double& power, PowerMemo* memo) {
  power = tables_.sumNodePowers();
  if (!memo) return true;
  // The first entry for a serial wins, because try_emplace leaves an existing one alone. If the
  // memo holds 5 W for this part and the tables now add up to 7 W, the answer is 5 W.
  const auto& [known, hasPower] = memo->try_emplace(getSerial(), power, true).first->second;
  power = known;
  return hasPower;
}

// Links and nodes

NetworkLinkSpec GONetwork::getLinkAt(std::size_t index) {
  // The index counts the links of the built network, which need not be those of the tables. A part
  // that cannot be built gives an empty link.
  const PRJNetwork* const network = getNetwork();
  return network ? network->getLinkAt(index) : NetworkLinkSpec();
}

void GONetwork::addLink(const NetworkLinkSpec& link) {
  tables_.addLink(link);
  rebuildLater();
}

void GONetwork::removeLink(const NetworkLinkSpec& link) {
  tables_.removeLink(link);
  rebuildLater();
}

void GONetwork::setLinkResistance(const NetworkLinkSpec& link) {
  tables_.setLinkValue(link);
  rebuildLater();
}

// The cast relies on makePrimitives adding the network before anything else. Another primitive
// ahead of it would break every caller.
PRJNetwork* GONetwork::getNetwork() { return build() ? static_cast<PRJNetwork*>(primitives().front().get()) : nullptr; }

uint32_t GONetwork::getNetworkNodeIndex(uint32_t node, int32_t junction) {
  const PRJNetwork* const network = getNetwork();
  return network ? network->getNodeCode(node, junction) : 0;
}

std::vector<uint64_t> GONetwork::getNodeIds() const {
  std::vector<int> junctions;
  // Numbers below 1 are passed on as 1: junctions 0 and 3 become 1 and 3.
  for (const auto& [junction, power] : getJunctions()) junctions.push_back(std::max(junction, 1));
  return Package(record_).nodeIds(junctions);
}

bool GONetwork::hasSideNodes() const {
  const Package package(record_);
  // With fewer than four rows of leads the answer is yes. With four, a raised core and leads of
  // full height must either both be there or both be missing.
  return package.leadRows < 4 || package.hasRaisedCore == package.hasFullHeightLeads;
}

// Building

// What does not apply to the package, and stands on no sheet, is no problem.
std::vector<uint32_t> GONetwork::validate() const {
  const CompactComponentRecord& r = record_;
  const Package package(r);
  const PRJMaterialP* const underfill = getUnderfill();
  // The core and lead checks below are written as negated comparisons, so that a value that is not
  // a number counts as wrong too.
  const float length = r.bodyLengthX0, width = r.bodyWidthY0, low = r.bottomLayerThicknessZ0 + r.middleLayerThicknessZ0,
              area = length * width;
  const bool isLeaded = package.isPeripheral, isHigh = isLeaded && package.hasRaisedCore;
  const uint32_t balls = isLeaded ? 0 : r.ballPinsCoverage;  // 1 outer, 2 inner, 3 both
  const auto isLength = [](double value) { return std::isfinite(value) && value > 0; };
  const struct {
    int group;  // of which the first one counts
    bool isWrong;
    uint32_t code;
  } rules[] = {{0, !(r.bottomCoreLengthX0 <= length && r.bottomCoreWidthY0 <= width), largeBottomCore},
               {0, !(r.topCoreLengthX0 < length && r.topCoreWidthY0 < width), largeTopCore},
               {1, isHigh && r.leadsInterconnect == 1, highLeadsAtAllSides},
               {1, isHigh && r.leadsInterconnect == 3, highLeadsAtTwoSides},
               {1, isLeaded && underfill && !atLeastNearly(low, r.standoffThickness), highStandoff},
               {1, package.leadRows == 4 && !(r.xoExtent <= length), longLeadsAlongX},
               {1, isLeaded && !(r.yoExtent <= width), longLeadsAlongY},
               {2, (balls & 2) != 0 && !atLeastNearly(area, r.standoffAreaInnerBallsPins), largeInnerBalls},
               {2, (balls & 1) != 0 && !atLeastNearly(area, r.standoffAreaOuterBallsPins), largeOuterBalls},
               {3, underfill && !underfill->isSimpleConductivity(0), varyingUnderfill}};
  std::vector<uint32_t> problems;
  // Only the first wrong rule of a group is reported: if both cores are too large, the list has
  // largeBottomCore alone, and group 1 is still looked at. This compares with the last reported
  // group only, so rules of one group must stay together in the table.
  for (int last = -1; const auto& [group, isWrong, code] : rules) {
    if (!package.isGeneral || !isWrong || group == last) continue;
    problems.push_back(code);
    last = group;
  }
  // Unlike the rules above, this holds for every package. resize divides by these three lengths.
  const bool hasBody = isLength(package.body.x) && isLength(package.body.y) && isLength(package.body.z);
  if (!hasBody) problems.push_back(noBody);
  return problems;
}

// With the network and the monitor point, and a standoff also where none is made.
uint32_t GONetwork::countPrimitives() {
  return isValid() ? static_cast<uint32_t>(listBlockCodes(record_).size() + 2) : 0;
}

// The tree goes with the primitives, as it came from the same record and tables. The cut flag goes
// too, so prepareNetworkForGrid has to be called again before a grid can get the tree.
void GONetwork::deletePrimitives() {
  tree_.reset();
  isCut_ = false;
  BoardComponentBody::deletePrimitives();
}

void GONetwork::makePrimitives() {
  // Taken out first, so that the end of this method can tell whether there was a tree and hand its
  // objects on.
  std::optional<NetworkTree> former = std::exchange(tree_, std::nullopt);
  const CompactComponentRecord record = getRecord();
  ObjectRecord object;
  object.identity = record.identity;
  object.state = {.hidden = state.hidden,
                  .visualizationState = state.visualizationState,
                  .localizedGrid = state.localizedGrid,
                  .lengthUnit = state.lengthUnit};
  object.size = getLocalBoundingBox().size();
  object.transform = Transform3D::makeScaling(object.size);
  // Must stay the first primitive, since getNetwork takes the front one.
  const PRJNetwork& network = add(std::make_unique<PRJNetwork>(object, record, tables_));

  // Heat leaves the core through other blocks alone, and a package of two resistances through its top and its bottom.
  const PackageAttributes given = getGivenAttributes();
  PRJSurfaceP& closed = generate(std::make_unique<PRJSurfaceP>(getCompactComponentSurfaceFinish()));
  PackageAttributes closedSides = given;
  for (const int face : sideFaces) {
    // A finish given for a side is copied, and only the two resistances of the copy are replaced.
    // Its other settings still show on the block, and the user's own finish is not changed. Sides
    // without one share the closed finish.
    PRJSurfaceP*& finish = closedSides.finishes[static_cast<std::size_t>(face)];
    if (finish) {
      SurfaceAttributeRecord own;
      finish->toRecord(own);
      own.rSurfFluid = own.rSurfSolid = closed.getRSurfSolid();
      finish = &generate(std::make_unique<PRJSurfaceP>(own));
    } else {
      finish = &closed;
    }
  }

  PRJMaterialP& body = generate(std::make_unique<PRJMaterialP>(getCompactComponentMaterial()));
  PRJRadiationP* const radiation =
      record.radiationOn != 0 ? &generate(std::make_unique<PRJRadiationP>(getCompactComponentRadiation())) : nullptr;
  const PackageBlocks blocks(record, given.getUnderfillConductivity(), body.getConductivityAt(3, 0));
  for (const int code : blocks.getCodes()) {
    if (!blocks.isMade(code)) continue;
    const PackageBlock& block = blocks.at(code);
    auto& made = add<PRJSolidCuboid>(block.name, block.position, block.size);
    if (block.node != PackageBlock::none)
      made.setNodeCode(network.getNodeCodeTriple(static_cast<uint32_t>(block.node)));
    // The code is asked from the block, so this covers both a block without a node and one whose
    // node has code 0 in the network.
    if (made.getNodeCode() == 0) made.setCollapse(1, 3);
    // A standoff takes the underfill and nothing else: no body material, radiation or finish. The
    // dereference requires that a standoff is made only where there is an underfill.
    if (PackageBlocks::isStandoff(code)) {
      made.attachAttribute(*given.underfill);
      continue;
    }
    const bool isAtTop = code == 2 || code == 4 || code == 5 || code == 19;
    if (isAtTop && radiation) made.attachAttribute(*radiation, topFace);
    made.attachAttribute(body);
    // With two resistors every block has closed sides. In the general model only code 2 has, and a
    // block of code 4 takes the given finishes on all its faces.
    const auto& finishes = (record.modelType == 0 || code == 2 ? closedSides : given).finishes;
    for (int face = 1; face <= bottomFace; ++face) {
      if (PRJSurfaceP* const finish = finishes[static_cast<std::size_t>(face)]) made.attachAttribute(*finish, face);
    }
  }
  add<PRJMonitorPoint>(getName(), blocks.getJunctionCentre());
  // A tree is made here only if there was one before. Otherwise it waits for getTree.
  if (former) enterTree(std::move(former->object));
}

// Size

ZYNDoubleBox GONetwork::getLocalBoundingBox() {
  if (!isValid()) return {};
  const Package package(record_);
  // A body 10 long with leads of 1 before and after it gives a box of 12.
  const Vector3D size = package.body + package.leadsBefore + package.leadsAfter;
  return {0, size.x, 0, size.y, 0, size.z, false, 3};
}

// Leads keep their length, and the standoff its height.
bool GONetwork::resize(const Vector3D& size) {
  if (nearlyZero(size.x) || nearlyZero(size.y) || nearlyZero(size.z)) return false;
  using Record = CompactComponentRecord;
  const Package package(record_);
  const Vector3D leads = package.leadsBefore + package.leadsAfter;
  Record wanted = record_;
  const auto scale = [&wanted](double factor, std::initializer_list<float Record::*> fields) {
    for (const auto field : fields) wanted.*field = static_cast<float>(wanted.*field * factor);
  };
  // The leads are taken off before the factor is formed. With a body of 10, a core of 5 and leads
  // of 2 in all, a new size of 14 gives a body of 12, a factor of 1.2 and a core of 6.
  wanted.bodyLengthX0 = static_cast<float>(std::abs(size.x) - leads.x);
  wanted.bodyWidthY0 = static_cast<float>(std::abs(size.y) - leads.y);
  scale(wanted.bodyLengthX0 / package.body.x, {&Record::topCoreLengthX0, &Record::bottomCoreLengthX0});
  scale(wanted.bodyWidthY0 / package.body.y, {&Record::topCoreWidthY0, &Record::bottomCoreWidthY0});
  // The height has no share of leads to take off, so the layers follow the ratio of the heights
  // directly.
  scale(std::abs(size.z) / package.body.z,
        {&Record::topLayerThicknessZ0, &Record::middleLayerThicknessZ0, &Record::bottomLayerThicknessZ0,
         &Record::twoResistorTopThicknessZ0, &Record::twoResistorBottomThicknessZ0});
  return tryRecord(wanted);
}

// The tree in its place

bool GONetwork::isConversionEnabled() { return getConversion() != Conversion::off; }
bool GONetwork::isConversionForced() { return getConversion() == Conversion::always; }

bool GONetwork::canDecompose() const {
  // A general network on a package of type 1 stays whole, even where a grid cuts it.
  return isConversionEnabled() && (record_.modelType == 0 || record_.packageType == 0);
}

PRJTransfObj* GONetwork::getTree() {
  if (!isConversionEnabled() || !build()) return nullptr;
  // If the builder gives no object, tree_ is still set, so later calls answer null without trying
  // again until the next rebuild.
  if (!tree_) enterTree(nullptr);
  return tree_->object.get();
}

void GONetwork::enterTree(std::unique_ptr<PRJAssembly> former) {
  tree_.emplace(makeTree());
  if (!tree_->object) return;
  // After a successful takeOn the former root holds the new content and goes back into place. The
  // fresh root is left in the parameter and ends with this call.
  if (former && takeOn(*former, *tree_->object)) std::swap(former, tree_->object);
  settle(*tree_->object, nullptr);
  std::vector<PRJTransfObj*> objects{tree_->object.get()};
  tree_->object->appendDescendants(objects);
  for (PRJTransfObj* const object : objects) {
    object->attachments().countNoUses();
    // Composites keep their own serials, and the objects without children take that of the part's
    // owner.
    if (!object->asComposite()) object->setSerial(getOwnerSerial());
  }
}

void GONetwork::propagateTransform() {
  BoardComponentBody::propagateTransform();
  // The tree is held in a member of its own and not among the primitives, so it has to be settled
  // separately when the part moves.
  if (tree_ && tree_->object) settle(*tree_->object, nullptr);
}

void GONetwork::prepareNetworkForGrid(bool isCut) {
  build();
  // Set only after build, because a rebuild that deletes the primitives clears the flag.
  isCut_ = isCut && canDecompose();
  const bool isUsed = isCut_ || isConversionForced();
  PRJTransfObj* const tree = isUsed || tree_ ? getTree() : nullptr;
  if (!tree) return;
  // Also where it is not used any more, and still knows the last ones. What hangs on it counts no use, or users could
  // not delete a constraint that they have taken off the part.
  tree->attachments().removeKey("gridconstraint");
  tree->attachments().addKey("gridconstraint");
  transferGridSettings(*tree);
  tree->attachments().countNoUses();
}

// build stands first in the condition, so the flag is read after any rebuild that may have cleared
// it.
PRJTransfObj* GONetwork::getGridObject() { return build() && (isCut_ || isConversionForced()) ? getTree() : nullptr; }

void GONetwork::transferGridSettings(PRJTransfObj& object) const {
  const uint32_t mode = currentProductMode().analysis;
  for (const int axis : {1, 2, 3}) {
    const auto& bounds = grid.bounds[static_cast<std::size_t>(axisToIndex(axis))];
    object.addKeyPoints(bounds[0], axis, Side::low);
    object.addKeyPoints(bounds[1], axis, Side::high);
    if (Interface::IProperty* const constraint = getGridConstraintAttribute(axis, mode)) {
      object.attachGridConstraint(*constraint, axis);
    } else {
      // A tree that is used again may still carry a constraint since taken off the part, so an
      // axis without one is cleared.
      object.detachGridConstraint(axis, mode);
    }
  }
  object.grid.axisSpaces.fill(grid.axisSpaces[0]);
  object.grid.space = grid.space;
}

GOGenericObject::Pieces GONetwork::decompose() {
  if (!canDecompose() || !build()) return {};
  // A fresh tree is made because the caller becomes its owner. The one in tree_ stays, as a grid
  // may refer to it.
  NetworkTree tree = makeTree();
  if (!tree.object) return {};
  transferGridSettings(*tree.object);
  Pieces pieces;
  // The blocks of the tree use these attributes, so they are handed over together with it.
  pieces.attributes = std::move(tree.attributes);
  EntityRecord identity;
  identity.setName(getName());
  pieces.assembly = std::make_unique<PRJAssembly>(identity);
  pieces.assembly->state = state;
  pieces.assembly->setAvailabilityMask(getAvailabilityMask());
  if (const PRJNotes* const notes = getNotes()) pieces.assembly->setNotes(notes->duplicate());
  // The new assembly takes the place of the part, and the tree inside it keeps its position
  // relative to that.
  pieces.assembly->setRelativeTransform(getRelativeTransform());
  pieces.assembly->addChild(std::move(tree.object));
  return pieces;
}

// The begun link travels as a list of one row, or of none if there is no such link. On reading,
// rows after the first are ignored.
void GONetwork::exchangeRecords(RecordExchange& x) {
  tables_.exchangeRecords(x);
  x(
      "begunLink", [this] { return std::vector<NetworkLink>(begunLink_ ? 1 : 0, begunLink_.value_or(NetworkLink())); },
      [this](const std::vector<NetworkLink>& rows) {
        begunLink_ = rows.empty() ? std::nullopt : std::optional(rows.front());
      });
}
