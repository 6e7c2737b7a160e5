#include "HostGeometryManager.h"

#include <algorithm>
#include <map>
#include <unordered_set>

#include "HostResolver.h"
#include "attributes/PRJGridConstraintP.h"
#include "data/DataChangeRecord.h"
#include "datasets/LocationDataSet.h"
#include "model/operations/GeometryTypes.h"
#include "smartparts/GOGenericObject.h"
#include "zynscript/Command.h"

using zyndata::ChangedSettings;
using zyndata::LocationDataSet;
using zynguinodes::GuiNodeId;
using zynscript::note;

// An object outside the model, with the way back to its place. It holds its attributes by serial: meanwhile they count
// as unused.
struct RemovedNode {
  struct HeldAttribute {
    PRJTransfObj* holder;  // the object, or one below it
    AttachKind kind;
    AttachFace face;
    ZYNSerial attribute;
  };
  ZYNSerial parent;
  std::size_t row = 0;
  std::unique_ptr<PRJTransfObj> object;  // null while it stands in the model
  std::vector<HeldAttribute> attributes;
};

namespace {

// What a command keeps of a node that it deleted.
class NodeSnapshot final : public zyndata::DataSet {
 public:
  explicit NodeSnapshot(std::shared_ptr<RemovedNode> node) : node(std::move(node)) {}
  std::unique_ptr<DataSet> clone() const override { return std::make_unique<NodeSnapshot>(node); }
  void fillPropertySheet(zyndata::PropertySheet&) override {}

  std::shared_ptr<RemovedNode> node;
};

// What a command keeps of a node that it created.
struct CreatedNode final : zyninterface::NodeConstructionData {
  std::shared_ptr<RemovedNode> node = std::make_shared<RemovedNode>();
};

PRJTransfObj& objectOf(zyncoreinterface::GuiInterface& node) { return *node.asGeometry()->getPrjTransfObj(); }

std::string quoted(const PRJTransfObj& object) { return '"' + std::string(object.getName()) + '"'; }

// Where new geometry of a type stands: inside a source that can contain it, otherwise behind the source.
struct NewPlace {
  PRJComposite* parent;  // null: nowhere
  PRJTransfObj* before;  // null: it is the last child
};
NewPlace placeAt(PRJTransfObj& source, uint32_t type) {
  PRJComposite* const inside = source.canContainType(type) ? source.asComposite() : nullptr;
  if (inside) return {inside, nullptr};
  PRJComposite* const around = source.getParent();
  return {around && around->canContainType(type) ? around : nullptr, &source};
}

}  // namespace

HostGeometryManager::HostGeometryManager(HostProject& project, HostNodes& nodes) : project_(project), nodes_(nodes) {
  nodes_.enter(project_.root);
  selection_ = getRootNodes();
}

HostGeometryManager::~HostGeometryManager() = default;

HostGeometryManager::Nodes HostGeometryManager::getRootNodes() { return {nodes_.nodeOf(project_.root)}; }

void HostGeometryManager::select(Nodes nodes) {
  selection_ = std::move(nodes);
  isStateCurrent_ = false;
}

// Values

HostGeometryManager::SelectionDependantState* HostGeometryManager::getSelectionDependantStatePtr() {
  if (selection_.empty()) return nullptr;
  if (!isStateCurrent_) getSelectionDependantState(selection_, selectionState_);
  return &selectionState_;
}

void HostGeometryManager::getSelectionDependantState(const Nodes& nodes, SelectionDependantState& state) {
  if (&state == &selectionState_) isStateCurrent_ = true;
  if (nodes.empty()) return state.setDataSet(nullptr);
  const uint32_t type = objectOf(*nodes.front()).getTypeCode();
  const bool sameType = std::ranges::all_of(nodes, [&](auto* node) { return objectOf(*node).getTypeCode() == type; });
  const auto filled = [&](PRJTransfObj& object) {
    std::unique_ptr<LocationDataSet> set = sameType ? geometryTypeOf(type)->makeDataSet(&nodes_.getResolver())
                                                    : std::make_unique<LocationDataSet>(&nodes_.getResolver());
    object.fillDataSet(*set);
    return set;
  };
  std::unique_ptr<LocationDataSet> merged = filled(objectOf(*nodes.front()));
  for (auto* node : Nodes(nodes.begin() + 1, nodes.end())) merged->merge(*filled(objectOf(*node)));
  state.setDataSet(std::move(merged));
}

bool HostGeometryManager::canChange(const zyncoreinterface::GuiInterface* node) {
  auto* const geometry = node ? const_cast<zyncoreinterface::GuiInterface*>(node)->asGeometry() : nullptr;
  if (!geometry) note("the geometry is not there any more");
  if (geometry && geometry->isReadOnly()) note('"' + geometry->getNodeName() + "\" cannot be changed");
  return geometry && !geometry->isReadOnly();
}

void HostGeometryManager::apply(PRJTransfObj& object, DataSet& dataSet, KeptData& replaced) {
  std::unique_ptr<DataSet> old = geometryTypeOf(object.getTypeCode())->makeDataSet(&nodes_.getResolver());
  zyndata::DataChangeRecord record;
  object.applyDataSet(dataSet, *old, record);
  if (record.has(zyndata::Change::name)) nodes_.rename(object);
  replaced.push_back({nodes_.nodeOf(object)->getId(), ChangedSettings::of(std::move(old))});
  isStateCurrent_ = false;
}

bool HostGeometryManager::setData(const Nodes& nodes, DataSet& dataSet, KeptData& replaced) {
  if (!std::ranges::all_of(nodes, [this](const auto* node) { return canChange(node); })) return false;
  for (auto* node : nodes) apply(objectOf(*node), dataSet, replaced);
  return true;
}

bool HostGeometryManager::setData(const KeptData& kept, KeptData& replaced) {
  for (const auto& entry : kept) {
    if (!canChange(nodes_.find(entry.id))) return false;
  }
  for (auto entry = kept.rbegin(); entry != kept.rend(); ++entry) {
    auto* const node = nodes_.find(entry->id);
    if (const auto* const changes = dynamic_cast<const ChangedSettings*>(entry->dataSet.get())) {
      const std::unique_ptr<DataSet> whole = node->getGeometryDataSet(false);  // offers what the object has
      changes->putInto(*whole);
      apply(objectOf(*node), *whole, replaced);
    } else {
      apply(objectOf(*node), *entry->dataSet, replaced);
    }
  }
  return true;
}

bool HostGeometryManager::attachAttribute(zyncoreinterface::GuiInterface& node,
                                          zyninterface::GuiAttributeInterface* attribute, KeptData& replaced) {
  if (!attribute || !canChange(&node)) return false;
  PRJTransfObj& object = objectOf(node);
  const GuiNodeId id = attribute->getId();
  const std::unique_ptr<DataSet> set = node.asGeometry()->getGeometryDataSet(false);
  auto& attachments = dynamic_cast<LocationDataSet&>(*set).getAttachmentDataSet();
  const zyndata::Property* const offered = attachments.settingFor(id.type);
  if (!offered || !offered->valid) {
    note(quoted(object) + " takes no " + std::string(zyncoreinterface::getGuiAttributeInterfaceTypeName(id.type)) +
         " attribute");
    return false;
  }
  attachments.setAttachment(nodes_.getResolver().getAttribute(id.type, id.number));
  apply(object, *set, replaced);
  return true;
}

// Grid constraints: each node gets copies of those that it has, with the inflation on or off. What shared a constraint
// shares its copy.

bool HostGeometryManager::inflateGrid(const Nodes& nodes, zyndata::InflateDataSet&, KeptData& replaced) {
  return changeInflation(nodes, replaced, true);
}

bool HostGeometryManager::deflateGrid(const Nodes& nodes, zyndata::InflateDataSet&, KeptData& replaced) {
  return changeInflation(nodes, replaced, false);
}

bool HostGeometryManager::changeInflation(const Nodes& nodes, KeptData& replaced, bool inflates) {
  if (!std::ranges::all_of(nodes, [this](const auto* node) { return canChange(node); })) return false;
  for (auto* node : nodes) {
    if (objectOf(*node).canHaveGridConstraint()) continue;
    note(quoted(objectOf(*node)) + " takes no grid constraint");
    return false;
  }
  std::map<const Interface::IProperty*, PRJGridConstraintP*> copies;
  const auto copyOf = [&](const Interface::IProperty* present) -> PRJGridConstraintP* {
    if (!present && !inflates) return nullptr;
    PRJGridConstraintP*& copy = copies[present];
    if (copy) return copy;
    const auto* const original = dynamic_cast<const PRJGridConstraintP*>(present);
    GridConstraintAttributeRecord record;
    auto made = original ? original->copy()
                         : std::make_unique<PRJGridConstraintP>(initGridConstraintRecord(record, "Grid Constraint"));
    inflates ? made->setDefaultInflation() : made->clearInflation();
    copy = made.get();
    project_.addAttribute(std::move(made));
    return copy;
  };
  for (auto* node : nodes) {
    const std::unique_ptr<DataSet> set = node->asGeometry()->getGeometryDataSet(false);
    auto& constraints = dynamic_cast<LocationDataSet&>(*set).getAttachmentDataSet().gridConstraint;
    for (int axis = 1; axis <= 3; ++axis) {
      const auto* const present = objectOf(*node).getGridConstraintAttribute(axis, currentProductMode().analysis);
      if (auto* const copy = copyOf(present)) constraints.setMemberAttachment(axis - 1, copy);
    }
    apply(objectOf(*node), *set, replaced);
  }
  return true;
}

// Creating and deleting

bool HostGeometryManager::createNodes(zyncoreinterface::GuiGeometryNodeInterfaceType interfaceType,
                                      const Nodes& sources, ConstructionRecords& created, const std::string& file) {
  const GeometryType* const type = geometryTypeOfInterface(interfaceType);
  if (!type) {
    std::vector<std::string> known;
    for (const GeometryType& row : geometryTypes()) {
      known.emplace_back(zyncoreinterface::getGuiGeometryNodeInterfaceTypeName(row.interfaceType));
    }
    note("geometry of this type cannot be made, only " + listNames(known));
    return false;
  }
  if (!file.empty()) {
    note("no type of geometry is made from a file");
    return false;
  }
  for (auto* source : sources) {
    if (!canChange(source)) return false;
    if (placeAt(objectOf(*source), type->typeCode).parent) continue;
    note("no geometry of this type can stand at " + quoted(objectOf(*source)));
    return false;
  }
  for (auto* source : sources) {
    const auto [parent, before] = placeAt(objectOf(*source), type->typeCode);
    ObjectRecord record;
    std::unique_ptr<PRJTransfObj> made = type->make(initGeometryRecord(record, type->typeCode, type->defaultName));
    // Which looks at all siblings, so only where the name is taken.
    if (nodes_.hasChildNamed(*parent, made->getName())) {
      PRJComposite::makeChildNameUnique(*made, parent->userChildren());
    }
    PRJTransfObj* const object =
        before ? parent->insertChildAfter(before, std::move(made)) : parent->addChild(std::move(made));
    nodes_.enter(*object);
    auto node = std::make_unique<CreatedNode>();
    node->id = nodes_.nodeOf(*object)->getId();
    slots_[node->id] = node->node;
    created.push_back(std::move(node));
  }
  isStateCurrent_ = false;
  return true;
}

bool HostGeometryManager::createNodes(const ConstructionRecords& created, const std::string&) {
  std::vector<RemovedNode*> nodes;
  for (const auto& record : created) nodes.push_back(static_cast<const CreatedNode&>(*record).node.get());
  return bringBack(nodes);
}

bool HostGeometryManager::createNodes(const DataSets& removed) {
  std::vector<RemovedNode*> nodes;
  for (const auto& data : removed) nodes.push_back(dynamic_cast<const NodeSnapshot&>(*data).node.get());
  return bringBack(nodes);
}

bool HostGeometryManager::deleteNodes(const Ids& ids, DataSets* removed) {
  for (const GuiNodeId id : ids) {
    auto* const node = nodes_.find(id);
    if (!canChange(node)) return false;
    if (node->getPrjTransfObj() == &project_.root) {
      note(quoted(project_.root) + " cannot be deleted");
      return false;
    }
  }
  std::unordered_set<const zyncoreinterface::GuiInterface*> gone;
  for (const GuiNodeId id : ids) {
    auto* const node = nodes_.find(id);
    if (!node) continue;  // went with an object around it, and comes back with that
    PRJTransfObj& object = *node->getPrjTransfObj();
    for (const PRJTransfObj* one : withContent(object)) gone.insert(nodes_.nodeOf(*one));
    Slot slot = takeOut(object, id);
    if (removed) removed->push_back(std::make_unique<NodeSnapshot>(std::move(slot)));
  }
  std::erase_if(selection_, [&](const auto* node) { return gone.contains(node); });
  isStateCurrent_ = false;
  return true;
}

HostGeometryManager::Slot HostGeometryManager::takeOut(PRJTransfObj& object, GuiNodeId id) {
  Slot slot = slots_[id].lock();
  if (!slot) slot = std::make_shared<RemovedNode>();
  slots_[id] = slot;
  slot->parent = object.getParent()->getSerial();
  slot->row = object.getSiblingPosition() - 1;
  slot->attributes.clear();

  for (PRJTransfObj* one : withContent(object)) {
    for (const auto& [kind, face, entity] : one->attachments().getOwn()) {
      if (!entity->asProperty()) continue;
      slot->attributes.push_back({one, kind, face, entity->getSerial()});
      one->attachments().detach(kind, face);
    }
    one->grid = {.level = one->grid.level};
    // Its primitives know the attributes, which may be deleted meanwhile.
    if (auto* const part = dynamic_cast<GOGenericObject*>(one)) part->deletePrimitives();
  }
  nodes_.leave(object);
  slot->object = object.getParent()->removeChild(object);
  return slot;
}

bool HostGeometryManager::bringBack(const std::vector<RemovedNode*>& removed) {
  std::vector<GuiNodeId> returned;
  for (auto node = removed.rbegin(); node != removed.rend(); ++node) {
    const PRJTransfObj* const object = (*node)->object.get();
    if (bringBack(**node)) {
      returned.push_back(nodes_.nodeOf(*object)->getId());
      continue;
    }
    note("the place of deleted geometry is not there any more");
    while (!returned.empty()) {
      takeOut(*nodes_.find(returned.back())->getPrjTransfObj(), returned.back());
      returned.pop_back();
    }
    return false;
  }
  return true;
}

bool HostGeometryManager::bringBack(RemovedNode& removed) {
  PRJTransfObj* const found = nodes_.findObject(removed.parent);
  PRJComposite* const parent = found ? found->asComposite() : nullptr;
  if (!parent || !removed.object) return false;
  const PRJTransfObj* const before =
      removed.row > 0 ? parent->findChildByPosition(static_cast<uint32_t>(removed.row)) : nullptr;
  PRJTransfObj* const object = parent->insertChildAfter(before, std::move(removed.object));
  for (const auto& [holder, kind, face, serial] : removed.attributes) {
    if (PRJProperty* const attribute = project_.findAttribute(serial))
      holder->attachments().attach(attribute, kind, face);
  }
  object->propagateInheritedMaterial();
  nodes_.enter(*object);
  isStateCurrent_ = false;
  return true;
}
