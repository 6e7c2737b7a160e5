/*
 * Keeps a lookup of the geometry tree in step with the model and shows its objects to the user
 * interface as nodes. Changes arrive through enter, leave, enterPlace, leavePlace and rename,
 * which update three maps together: nodes by object number, siblings by name and parent, and the
 * numbers used behind names. Searches and the choice of free names read these maps instead of
 * walking the tree. Siblings are sorted and found by row, so a name has to be forgotten while its
 * object still stands in its old place.
 */
#include "HostNodes.h"

#include <algorithm>
#include <array>
#include <optional>
#include <ranges>

#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkNode.h"
#include "geometry/PRJOverAll.h"
#include "model/PRJAssembly.h"
#include "project/operations/GeometryTypes.h"
#include "project/operations/ObjectPlacement.h"
#include "smartparts/GOBlockWithHoles.h"
#include "zynscript/Command.h"

namespace {

constexpr unsigned geometryTree = 1;

// A node of one thermal network does not go into another.
bool canTake(const PRJTransfObj& container, const PRJTransfObj& object) {
  // Each cast gives null for other types, so the rule about networks applies where a network meets
  // a network node. Elsewhere the type decides alone.
  const auto* const network = dynamic_cast<const PRJNetworkAssembly*>(&container);
  const auto* const node = dynamic_cast<const PRJNetworkNode*>(&object);
  return container.canContainType(object.getTypeCode()) && (!network || !node || node->belongsTo(*network));
}

// Presents one object of the model through the interface given as Base, which is that of a plain
// or of a composite node. Apart from the id, no value is kept here: name, parent and row are read
// from the object at each call, so a move needs no update of the node. It holds the object by
// reference and must not be used after the object is gone.
template <class Base>
class HostNode : public Base {
 public:
  HostNode(const HostNodes& nodes, PRJTransfObj& object, zynguinodes::GuiNodeId id)
      : nodes_(nodes), object_(object), id_(id) {}

  zynguinodes::GuiNodeId getId() const override { return id_; }
  std::string getNodeName() const override { return object_.getName(); }
  zynguinodes::GuiNode* getParent() const override {
    return object_.getParent() ? nodes_.nodeOf(*object_.getParent()) : nullptr;
  }
  std::vector<zynguinodes::GuiNode*> getChildren() const override {
    std::vector<zynguinodes::GuiNode*> children;
    if (PRJComposite* const composite = object_.asComposite()) {
      for (const auto& child : composite->userChildren()) children.push_back(nodes_.nodeOf(*child));
    }
    return children;
  }
  // Sibling positions count from 1 and rows from 0. An object without a parent is on row 0.
  unsigned getRow() const override { return object_.getParent() ? object_.getSiblingPosition() - 1 : 0; }
  unsigned getNameCount() const override { return nodes_.countNamesakesBefore(object_); }
  zynguinodes::GuiNode* findChild(const std::string& name, unsigned nameCount) const override {
    return nodes_.findChild(object_, name, nameCount);
  }

  // The root and the walls of enclosures stay where they are. Assemblies have no size of their own.
  bool canRotate(zyncoreinterface::DirectionType axis) override {
    return isPlaced() && canTurnAbout(object_, static_cast<int>(axis));
  }
  bool canPattern() override { return isPlaced(); }
  bool canGraphicallyModify() override { return isPlaced(); }
  bool canResize() override {
    const auto canResizeAlong = [this](int axis) { return object_.canResizeInDirection(axis); };
    return isPlaced() && !dynamic_cast<const PRJAssembly*>(&object_) &&
           std::ranges::any_of(std::array{1, 2, 3}, canResizeAlong);
  }

  PRJTransfObj* getPrjTransfObj() override { return &object_; }
  ZYNDoubleBox getAbsoluteBoundingBox() override { return placedBoxOf(object_); }
  std::unique_ptr<zyndata::DataSet> getGeometryDataSet(bool) override {
    const GeometryType* const type = geometryTypeOf(object_.getTypeCode());
    if (!type) return nullptr;
    auto set = type->makeDataSet(&nodes_.getResolver());
    object_.fillDataSet(*set);
    return set;
  }
  zyncoreinterface::GuiGeometryNodeInterfaceType getNodeType() override {
    const GeometryType* const type = geometryTypeOf(object_.getTypeCode());
    return type ? type->interfaceType : zyncoreinterface::noInterfaceType;
  }

 private:
  bool isPlaced() const { return object_.getParent() && !isWall(object_); }

  const HostNodes& nodes_;
  PRJTransfObj& object_;
  zynguinodes::GuiNodeId id_;
};

class HostCompositeNode final : public HostNode<zyninterface::GuiCompositeNodeInterface> {
 public:
  using HostNode::HostNode;

  bool canAcceptNodes(const zyncoreinterface::Nodes& nodes) override {
    PRJTransfObj& own = *getPrjTransfObj();
    for (auto* node : nodes) {
      const PRJTransfObj& object = objectOf(*node);
      // A container is refused if it is the moved object itself or stands inside it, since the
      // tree would otherwise close into a ring.
      if (canTake(own, object) && !own.isSelfOrDescendantOf(object)) continue;
      zynscript::note('"' + node->getNodeName() + "\" cannot stand in \"" + getNodeName() + '"');
      return false;
    }
    return true;
  }
};

// What is kept under a name and a parent goes when nothing is left of it.
template <class Kept, class Change>
void changeOrErase(std::unordered_map<std::string, std::map<unsigned, Kept>>& all, const std::string& name,
                   unsigned parent, Change change) {
  // Both lookups have to succeed, as their results are used without a test. Callers therefore pass
  // a name and parent under which noteName has stored something.
  const auto named = all.find(name);
  const auto inside = named->second.find(parent);
  change(inside->second);
  if (inside->second.empty()) named->second.erase(inside);
  if (named->second.empty()) all.erase(named);
}

// What the model and its records call "Domain", users know as its sheet calls it.
void nameDomain(PRJTransfObj& object) {
  if (object.getTypeCode() == TypeCode::overallDomain && object.hasName("Domain")) object.setName("System");
}

// A name that ends with a number as siblings get it: "Block:12", but not "Block:012".
std::optional<NumberedName> numberedName(const std::string& name) {
  const NumberedName split = splitNameIndex(name);
  // The length shows whether the number was written in its plain form. "Block:12" has 5 + 1 + 2 =
  // 8 characters and passes; "Block:012" has 9 where 8 are expected, and counts as a name without
  // a number.
  if (split.number <= 0 || name.size() != split.base.size() + 1 + std::to_string(split.number).size()) return {};
  return split;
}

}  // namespace

PRJTransfObj& objectOf(zyncoreinterface::GuiInterface& node) { return *node.asGeometry()->getPrjTransfObj(); }

std::string quoted(const PRJTransfObj& object) { return '"' + std::string(object.getName()) + '"'; }

HostNodes::HostNodes(Project& project, HostResolver& resolver)
    : TreeWatcher(project.objects), resolver_(resolver), objects_(project.objects) {
  for (PRJTransfObj* const one : withContent(*project.geometricModel.getRootAssembly())) enterOne(*one);
  enterOne(*project.getThermalDomain());
}

// What else the System assembly has is shown to nobody.
void HostNodes::enter(PRJTransfObj& object) {
  const bool isDomain =
      object.getTypeCode() == TypeCode::overallDomain && (object.getAvailabilityMask() & thermalAnalysis) != 0;
  // Apart from the domain, an object gets a node if its parent has one, so whatever is added below
  // something that is not shown stays out as well.
  if (!isDomain && !(object.getParent() && nodeOf(*object.getParent()))) return;
  for (PRJTransfObj* one : withContent(object)) enterOne(*one);
}

void HostNodes::leave(PRJTransfObj& object) {
  if (!nodeOf(object)) return;
  for (PRJTransfObj* one : withContent(object) | std::views::reverse) leaveOne(*one);
}

// First half of a move: the name is forgotten, but the entry and its node stay for enterPlace,
// which files them under the new parent. It has to be called before the object moves, because
// forgetName searches by the present row.
void HostNodes::leavePlace(PRJTransfObj& object) {
  const unsigned number = numberOf(&object);
  if (entries_.contains(number)) forgetName(number);
}

void HostNodes::enterPlace(PRJTransfObj& object) {
  const unsigned number = numberOf(&object);
  const auto entry = entries_.find(number);
  if (entry == entries_.end()) return;
  entry->second.parent = numberOf(object.getParent());
  noteName(number, object.getName());
}

void HostNodes::rename(PRJTransfObj& object) {
  if (!nodeOf(object)) return;
  nameDomain(object);
  const unsigned number = numberOf(&object);
  if (entries_.at(number).name == object.getName()) return;
  // The entry still holds the old name here, and forgetName needs it. If noteName came first, it
  // would overwrite that name, and the node would stay listed under it.
  forgetName(number);
  noteName(number, object.getName());
}

void HostNodes::enterOne(PRJTransfObj& object) {
  nameDomain(object);
  const unsigned number = numberOf(&object);
  Entry& entry = entries_[number];
  const Id id{geometryTree, number};
  // An entry that already has a node keeps it, so pointers to that node remain good when an object
  // is entered twice.
  if (!entry.node && object.asComposite()) {
    entry.node = std::make_unique<HostCompositeNode>(*this, object, id);
  } else if (!entry.node) {
    entry.node = std::make_unique<HostNode<Node>>(*this, object, id);
  }
  enterPlace(object);
}

void HostNodes::leaveOne(PRJTransfObj& object) {
  leavePlace(object);
  entries_.erase(numberOf(&object));
}

void HostNodes::noteName(unsigned number, const char* name) {
  Entry& entry = entries_.at(number);
  entry.name = name;
  Siblings& siblings = byName_[entry.name][entry.parent];
  // The numbers are a set without counts, so a number is added with the first sibling of a name
  // and removed with the last. Of two children called "Block:2", the second adds nothing, and 2
  // stays in use until both are gone.
  const auto numbered = siblings.empty() ? numberedName(entry.name) : std::nullopt;
  if (numbered) usedNumbers_[std::string(numbered->base)][entry.parent].add(numbered->number);
  siblings.insert(std::ranges::lower_bound(siblings, entry.node->getRow(), {}, &Node::getRow), entry.node.get());
}

void HostNodes::forgetName(unsigned number) {
  const Entry& entry = entries_.at(number);
  bool wasLast = false;
  changeOrErase(byName_, entry.name, entry.parent, [&](Siblings& siblings) {
    // The node is found by its row and not by its address, which works while the list is sorted
    // and the object has not moved yet.
    siblings.erase(std::ranges::lower_bound(siblings, entry.node->getRow(), {}, &Node::getRow));
    wasLast = siblings.empty();
  });
  const auto numbered = wasLast ? numberedName(entry.name) : std::nullopt;
  if (!numbered) return;
  changeOrErase(usedNumbers_, std::string(numbered->base), entry.parent,
                [&](Numbers& used) { used.subtract(numbered->number); });
}

HostNodes::Node* HostNodes::find(Id id) const {
  const auto entry = entries_.find(id.number);
  return id.type == geometryTree && entry != entries_.end() ? entry->second.node.get() : nullptr;
}

unsigned HostNodes::numberOf(const PRJTransfObj* object) const {
  return object ? objects_.numberOf(object->getSerial()) : 0;
}

HostNodes::Node* HostNodes::nodeOf(const PRJTransfObj& object) const { return find({geometryTree, numberOf(&object)}); }

zyncoreinterface::Nodes HostNodes::findByName(const std::string& name) const {
  zyncoreinterface::Nodes nodes;
  if (const auto named = byName_.find(name); named != byName_.end()) {
    // Namesakes come grouped by the number of their parent, in ascending order, and within a
    // parent in the order in which they stand.
    for (const auto& [parent, siblings] : named->second) nodes.insert(nodes.end(), siblings.begin(), siblings.end());
  }
  return nodes;
}

const HostNodes::Siblings& HostNodes::childrenNamed(const PRJTransfObj* parent, const std::string& name) const {
  static const Siblings none;
  const auto named = byName_.find(name);
  if (named == byName_.end()) return none;
  const auto inside = named->second.find(numberOf(parent));
  return inside == named->second.end() ? none : inside->second;
}

// Where there is no room for the number, the name is cut, and the shorter one may be taken as well.
void HostNodes::makeNameFree(PRJTransfObj& object, const PRJComposite& parent) const {
  while (!childrenNamed(&parent, object.getName()).empty()) {
    const std::string base(splitNameIndex(object.getName()).base);
    PRJComposite::applyNameIndex(object, firstFreeNumber(parent, base));
  }
}

int HostNodes::firstFreeNumber(const PRJComposite& parent, const std::string& base) const {
  const auto numbered = usedNumbers_.find(base);
  if (numbered == usedNumbers_.end()) return 1;
  const auto inside = numbered->second.find(numberOf(&parent));
  if (inside == numbered->second.end()) return 1;
  // There is a first interval, because changeOrErase drops a set that becomes empty. Neighbouring
  // numbers are joined into one half-open interval: with 1, 2 and 4 in use the first is [1, 3),
  // and its upper end 3 is free. With 2 and 3 in use it begins at 2, so 1 is free.
  const auto& lowest = *inside->second.begin();
  return lowest.lower() == 1 ? lowest.upper() : 1;
}

unsigned HostNodes::countNamesakesBefore(const PRJTransfObj& object) const {
  const bool isDomain = object.getTypeCode() == TypeCode::overallDomain;  // which stands behind the root
  if (isDomain) return static_cast<unsigned>(childrenNamed(nullptr, object.getName()).size());
  const Siblings& siblings = childrenNamed(object.getParent(), object.getName());
  const unsigned row = object.getParent() ? object.getSiblingPosition() - 1 : 0;
  // The siblings are sorted by row, so the place where the object's own row belongs is the count
  // of those before it. With namesakes on rows 1, 4 and 6, the object on row 4 gets 1, and
  // findChild leads back from 1 to it.
  return static_cast<unsigned>(std::ranges::lower_bound(siblings, row, {}, &Node::getRow) - siblings.begin());
}

HostNodes::Node* HostNodes::findChild(const PRJTransfObj& parent, const std::string& name,
                                      unsigned namesakesBefore) const {
  const Siblings& siblings = childrenNamed(&parent, name);
  return namesakesBefore < siblings.size() ? siblings[namesakesBefore] : nullptr;
}
