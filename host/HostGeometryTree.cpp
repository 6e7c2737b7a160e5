// How the geometry manager adds, removes and moves nodes.
#include <algorithm>
#include <ranges>
#include <unordered_set>

#include "HostGeometryManager.h"
#include "HostResolver.h"
#include "base/NearlyEqual.h"
#include "commands/NodeUtilities.h"
#include "datasets/PatternDataSet.h"
#include "geometry/PRJSolidCuboid.h"
#include "model/operations/GeometryTypes.h"
#include "model/operations/ObjectFactory.h"
#include "smartparts/GOBlockWithHoles.h"
#include "zynscript/Command.h"

using zynguinodes::GuiNodeId;
using zynscript::note;

// An object that was taken out, with the way back to its place.
struct RemovedNode {
  ZYNSerial parent;
  std::size_t row = 0;
  DetachedObject object;                        // none while it stands in the model
  std::vector<PRJVarControl::TakenStop> stops;  // of the solver, at its monitor points
  DetachedObject block;                         // that became a plain one when this, its last hole, was deleted
};

// What a command keeps of a node that it created.
struct CreatedNode final : zyninterface::NodeConstructionData {
  std::shared_ptr<RemovedNode> node = std::make_shared<RemovedNode>();
  // Of a hole for which a plain block made way: that block, or after undo the one with holes.
  DetachedObject otherBlock;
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

std::size_t rowOf(const PRJTransfObj& object) { return object.getSiblingPosition() - 1; }

// Takes the stops off the monitor points in an object that is about to go.
std::vector<PRJVarControl::TakenStop> takeStops(PRJTransfObj& object, Project& project) {
  std::vector<PRJVarControl::TakenStop> stops;
  for (PRJTransfObj* const one : withContent(object)) {
    if (one->getTypeCode() != TypeCode::monitorPoint) continue;
    if (const auto taken = project.solver.takeTemperatureStop(*one)) stops.push_back(*taken);
  }
  return stops;
}

// A plain block, in which a hole can be made.
bool makesRoomForHole(const PRJTransfObj& source, uint32_t type) {
  return type == TypeCode::hole && source.getTypeCode() == TypeCode::solidCuboid;
}

// Where new geometry of a type stands: inside a source that can contain it, otherwise behind the source.
struct NewPlace {
  PRJComposite* parent;  // null: nowhere
  std::size_t row;
};
NewPlace placeAt(PRJTransfObj& source, uint32_t type) {
  PRJComposite* const inside = source.canContainType(type) ? source.asComposite() : nullptr;
  if (inside) return {inside, inside->userChildren().size()};
  PRJComposite* const around = source.getTypeCode() == TypeCode::overallDomain ? nullptr : source.getParent();
  return {around && around->canContainType(type) ? around : nullptr, source.getSiblingPosition()};
}

// False, with a note: a type that is made from a file comes without one, or any other with one.
bool isMadeFrom(const std::string& file, const GeometryType& type) {
  const bool needsFile = type.makeFromFile != nullptr;
  if (file.empty() != needsFile) return true;
  note(needsFile ? "geometry of this type is made from a file" : "geometry of this type is not made from a file");
  return false;
}

// Turns flat geometry, fans and cylinders, which are made normal to an axis of their parent, until they face the
// direction in which they were drawn.
void turnTo(PRJTransfObj& object, zyncoreinterface::PrincipalDirections direction) {
  ZYNDoubleBox box = object.computeGlobalExtentBox();
  const bool isRound = object.getTypeCode() == TypeCode::fan || object.getTypeCode() == TypeCode::cylinder;
  const int normal = isRound ? object.toGlobalAxis(3).axis : box.flatAxis(), code = static_cast<int>(direction);
  if (normal == 0 || code < 1 || code > 6 || box.isLineOrPoint()) return;
  const int wanted = (code - 1) % 3 + 1;
  const bool isNegative = code > 3;
  if (wanted != normal) {
    const bool isNext = wanted == normal % 3 + 1;  // so that a positive turn leads there
    object.applyGlobalTransform(Transform3D::makeRotation(6 - wanted - normal, isNext != isNegative ? 90 : -90));
  } else if (isNegative) {
    object.applyGlobalTransform(Transform3D::makeRotation(normal % 3 + 1, 180));
  }
}

}  // namespace

// Creating

const GeometryType* HostGeometryManager::findType(zyncoreinterface::GuiGeometryNodeInterfaceType interfaceType) {
  const GeometryType* const type = geometryTypeOfInterface(interfaceType);
  if (type) return type;
  std::vector<std::string> known;
  for (const GeometryType& row : geometryTypes()) {
    if (row.interfaceType == zyncoreinterface::noInterfaceType) continue;
    known.emplace_back(zyncoreinterface::getGuiGeometryNodeInterfaceTypeName(row.interfaceType));
  }
  note("geometry of this type cannot be made, only " + listNames(known));
  return nullptr;
}

bool HostGeometryManager::canStandAt(const Nodes& targets, uint32_t typeCode) {
  for (auto* target : targets) {
    if (!canChange(target)) return false;
    if (placeAt(objectOf(*target), typeCode).parent) continue;
    note("no geometry of this type can stand at " + quoted(objectOf(*target)));
    return false;
  }
  return true;
}

GuiNodeId HostGeometryManager::enter(PRJTransfObj& object) {
  nodes_.enter(object);
  project_.state.removed(object);  // what comes puts as much out of date as what goes
  isStateCurrent_ = false;
  return nodes_.nodeOf(object)->getId();
}

std::unique_ptr<PRJTransfObj> HostGeometryManager::make(const GeometryType& type, const Vector3D* size) const {
  ObjectRecord record;
  initGeometryRecord(record, type.typeCode, type.defaultName, nullptr, &project_.unitSettings);
  if (size) record.size = *size;
  return type.make(record);
}

std::vector<std::unique_ptr<PRJTransfObj>> HostGeometryManager::make(const GeometryType& type, const std::string& file,
                                                                     std::size_t count) {
  std::vector<std::unique_ptr<PRJTransfObj>> made;
  try {
    while (made.size() < count) {
      if (file.empty()) {
        made.push_back(make(type));
      } else if (made.empty()) {
        ObjectRecord record;
        initGeometryRecord(record, type.typeCode, type.defaultName, nullptr, &project_.unitSettings);
        made.push_back(type.makeFromFile(record, file, project_.projectDirectory));
      } else {
        made.push_back(made.front()->clone());
      }
    }
  } catch (const std::exception& error) {
    note(zynscript::fromUTF8(error.what()).value_or(error.what()));
    made.clear();
  }
  return made;
}

GuiNodeId HostGeometryManager::place(std::unique_ptr<PRJTransfObj> made, PRJTransfObj& source) {
  const auto [parent, row] = placeAt(source, made->getTypeCode());
  nodes_.makeNameFree(*made, *parent);
  furnish(*made, *parent);
  return enter(insertAtRow(*parent, row, std::move(made)));
}

void HostGeometryManager::furnish(PRJTransfObj& object, PRJComposite& parent) {
  const StartingAttachments& start = geometryTypeOf(object.getTypeCode())->attachments;
  const bool canBringAny = start.material || start.group != StartingAttachments::Group::none;
  const AttributeCounts before = canBringAny ? countAttributes() : AttributeCounts();
  const std::size_t groups = project_.groups.count(GroupKind::blockCorrection);
  ObjectFactory(project_).furnish(object, parent);
  if (!canBringAny) return;
  Companions along;
  along.attributes = attributesSince(before);
  const bool isGroupNew = project_.groups.count(GroupKind::blockCorrection) > groups;
  if (isGroupNew) along.group = object.getGroup(GroupKind::blockCorrection)->getSerial();
  if (isGroupNew || !along.attributes.empty()) companions_[object.getSerial()] = std::move(along);
}

void HostGeometryManager::takeCompanions(const ZYNSerial& object) {
  const auto found = companions_.find(object);
  if (found == companions_.end()) return;
  Companions& along = found->second;
  if (PRJGroup* const group = project_.groups.find(along.group)) along.takenGroup = project_.groups.take(*group);
  for (const GuiNodeId id : along.attributes) {  // a material stands before its finish
    const Interface::IProperty* const attribute = nodes_.getResolver().getAttribute(id.type, id.number);
    const bool isFree = attribute && attribute->entity().getUseCount() == 0;
    if (attributes_ && isFree) attributes_->deleteAttributes({id}, &along.takenAttributes);
  }
}

void HostGeometryManager::returnCompanions(const ZYNSerial& object) {
  const auto found = companions_.find(object);
  if (found == companions_.end()) return;
  if (found->second.takenGroup) project_.groups.putBack(std::move(found->second.takenGroup));
  const DataSets taken = std::exchange(found->second.takenAttributes, {});
  if (!taken.empty()) attributes_->createAttributes(taken);
}

bool HostGeometryManager::createNodes(zyncoreinterface::GuiGeometryNodeInterfaceType interfaceType,
                                      const Nodes& sources, ConstructionRecords& created, const std::string& file) {
  const GeometryType* const type = findType(interfaceType);
  if (!type || !isMadeFrom(file, *type)) return false;
  Nodes others;
  for (auto* source : sources) {
    if (!canChange(source)) return false;
    if (!makesRoomForHole(objectOf(*source), type->typeCode)) others.push_back(source);
  }
  if (!canStandAt(others, type->typeCode)) return false;
  Ids ids;
  for (const auto* source : sources) ids.push_back(source->getId());
  auto made = make(*type, file, ids.size());
  if (made.size() < ids.size()) return false;
  const Ids selected = getSelectedIds();
  for (std::size_t i = 0; i < ids.size(); ++i) {
    const GuiNodeId id = ids[i];
    auto node = std::make_unique<CreatedNode>();
    PRJTransfObj& source = *nodes_.find(id)->getPrjTransfObj();
    if (makesRoomForHole(source, type->typeCode)) {
      node->otherBlock =
          DetachedObject(std::make_unique<GOBlockWithHoles>(dynamic_cast<const PRJSolidCuboid&>(source)), project_);
      exchange(source, node->otherBlock);
    }
    node->id = place(std::move(made[i]), *nodes_.find(id)->getPrjTransfObj());
    slots_[node->id] = node->node;
    created.push_back(std::move(node));
  }
  selectAgain(selected);
  return true;
}

void HostGeometryManager::exchange(PRJTransfObj& present, DetachedObject& other) {
  PRJComposite& parent = *present.getParent();
  const std::size_t row = rowOf(present);
  nodes_.leave(present);
  DetachedObject before(parent.removeChild(present), project_);
  enter(other.insertInto(parent, row, project_));
  other = std::move(before);
}

bool HostGeometryManager::dragCreateNode(zyncoreinterface::GuiInterface& source,
                                         zyncoreinterface::GuiGeometryNodeInterfaceType interfaceType,
                                         const Vector3D& position, const Vector3D& size,
                                         zyncoreinterface::PrincipalDirections direction, Ids& created) {
  const GeometryType* const type = findType(interfaceType);
  if (!type || !isMadeFrom("", *type) || !canStandAt({&source}, type->typeCode)) return false;
  const bool fitsItsParts = type->typeCode == TypeCode::heatSink;  // else its fins are too thick for a small one
  const GuiNodeId id = place(make(*type, fitsItsParts ? &size : nullptr), objectOf(source));
  PRJTransfObj& object = *nodes_.find(id)->getPrjTransfObj();
  turnTo(object, direction);
  const Vector3D present = object.getGlobalExtentSize();
  bool isTaken = true;  // an axis without an extent, as of flat geometry, needs no size
  for (int i = 0; i < 3; ++i) isTaken = isTaken && (size[i] > 0 || nearlyZero(present[i]));
  if (isTaken) object.adjustGlobalSize(size, 0);  // values of its own follow, such as a fan's hub
  if (!isTaken || (object.getGlobalExtentSize() == present && !object.takeGlobalSize(size, 0))) {
    note(isTaken ? quoted(object) + " cannot have this size" : "the sizes have to be above 0");
    takeOut({id}, nullptr, false);
    return false;
  }
  object.setGlobalPosition(position);
  created.push_back(id);
  return true;
}

// Deleting, and the way back

bool HostGeometryManager::isFixed(const PRJTransfObj& object, const char* what) {
  if (&object != &root_ && object.isSelfOrDescendantOf(root_) && !isWall(object)) return false;
  note(quoted(object) + " cannot be " + what);
  return true;
}

bool HostGeometryManager::canTakeOut(const Ids& ids) {
  return std::ranges::all_of(ids, [this](GuiNodeId id) {
    auto* const node = nodes_.find(id);
    if (!canChange(node)) return false;
    return !isFixed(*node->getPrjTransfObj(), "deleted");
  });
}

bool HostGeometryManager::deleteNodes(const Ids& ids, DataSets* removed) { return takeOut(ids, removed, true); }

bool HostGeometryManager::undoCreateNodes(const Ids& ids, DataSets& removed) { return takeOut(ids, &removed, false); }

bool HostGeometryManager::undoCreateNodes(const ConstructionRecords& created) {
  Ids ids;
  for (const auto& record : created) ids.push_back(record->id);
  if (!canTakeOut(ids)) return false;
  const Ids selected = getSelectedIds();
  for (const auto& record : created | std::views::reverse) takeBack(static_cast<CreatedNode&>(*record));
  selectAgain(selected);
  return true;
}

void HostGeometryManager::takeBack(CreatedNode& created) {
  auto* const node = nodes_.find(created.id);
  if (!node) return;
  PRJTransfObj& object = *node->getPrjTransfObj();
  PRJComposite& parent = *object.getParent();
  const ZYNSerial serial = object.getSerial();
  takeOut(object, created.id);
  takeCompanions(serial);
  if (created.otherBlock) exchange(parent, created.otherBlock);
}

// From the back, where it costs least.
bool HostGeometryManager::takeOut(const Ids& ids, DataSets* removed, bool isDeletion) {
  if (!canTakeOut(ids)) return false;
  const Ids selected = getSelectedIds();
  DataSets taken;
  for (const GuiNodeId id : ids | std::views::reverse) {
    auto* const node = nodes_.find(id);
    if (!node) continue;  // went with an object around it, and comes back with that
    PRJTransfObj& object = *node->getPrjTransfObj();
    auto* const block = dynamic_cast<GOBlockWithHoles*>(object.getParent());
    const ZYNSerial serial = object.getSerial();
    const std::shared_ptr<RemovedNode> slot = takeOut(object, id);
    if (!isDeletion) takeCompanions(serial);
    if (isDeletion && block && !block->isEnclosureWall() && block->userChildren().empty()) {
      slot->block = DetachedObject(std::make_unique<PRJSolidCuboid>(*block, block->getRecord()), project_);
      exchange(*block, slot->block);
    }
    taken.push_back(std::make_unique<NodeSnapshot>(slot));
  }
  if (removed) std::ranges::move(taken | std::views::reverse, std::back_inserter(*removed));
  selectAgain(selected);
  return true;
}

HostGeometryManager::Ids HostGeometryManager::getSelectedIds() const {
  Ids ids;
  for (const auto* node : selection_) ids.push_back(node->getId());
  return ids;
}

void HostGeometryManager::selectAgain(const Ids& ids) {
  Nodes nodes;
  for (const GuiNodeId id : ids) {
    if (auto* const node = nodes_.find(id)) nodes.push_back(node);
  }
  select(std::move(nodes));
}

std::shared_ptr<RemovedNode> HostGeometryManager::takeOut(PRJTransfObj& object, GuiNodeId id) {
  std::shared_ptr<RemovedNode> slot = slots_[id].lock();
  if (!slot) slot = std::make_shared<RemovedNode>();
  slots_[id] = slot;
  PRJComposite& parent = *object.getParent();
  slot->parent = parent.getSerial();
  slot->row = rowOf(object);
  nodes_.leave(object);
  slot->stops = takeStops(object, project_);
  project_.state.removed(object);
  slot->object = DetachedObject(parent.removeChild(object), project_);
  return slot;
}

namespace {

constexpr const char* placeIsGone = "the place of deleted geometry is not there any more";

}  // namespace

bool HostGeometryManager::createNodes(const ConstructionRecords& created, const std::string&) {
  const Ids selected = getSelectedIds();
  std::size_t count = 0;
  while (count < created.size() && bringBack(static_cast<CreatedNode&>(*created[count]))) ++count;
  const bool isDone = count == created.size();
  if (!isDone) note(placeIsGone);
  while (!isDone && count-- > 0) takeBack(static_cast<CreatedNode&>(*created[count]));
  selectAgain(selected);
  return isDone;
}

bool HostGeometryManager::bringBack(CreatedNode& created) {
  PRJTransfObj* const parent = project_.objects.find(created.node->parent);
  if (parent && created.node->object && created.otherBlock) exchange(*parent, created.otherBlock);
  return bringBack(*created.node);
}

bool HostGeometryManager::createNodes(const DataSets& removed) {
  struct Returned {
    RemovedNode& node;
    PRJTransfObj& object;
  };
  const Ids selected = getSelectedIds();
  std::vector<Returned> returned;
  for (const auto& data : removed) {
    RemovedNode& node = *dynamic_cast<const NodeSnapshot&>(*data).node;
    PRJTransfObj* const object = node.object ? &*node.object : nullptr;
    PRJTransfObj* const parent = project_.objects.find(node.parent);
    if (object && parent && node.block) exchange(*parent, node.block);
    if (!bringBack(node)) break;
    returned.push_back({node, *object});
  }
  const bool isDone = returned.size() == removed.size();
  if (!isDone) note(placeIsGone);
  for (auto& [node, object] : returned | std::views::reverse) {
    PRJComposite& parent = *object.getParent();
    if (!isDone) takeOut(object, nodes_.nodeOf(object)->getId());
    if (!isDone && node.block) exchange(parent, node.block);
    if (isDone) node.block = {};
  }
  selectAgain(selected);
  return isDone;
}

bool HostGeometryManager::bringBack(RemovedNode& removed) {
  PRJTransfObj* const found = project_.objects.find(removed.parent);
  PRJComposite* const parent = found ? found->asComposite() : nullptr;
  if (!parent || !removed.object) return false;
  returnCompanions((*removed.object).getSerial());
  enter(removed.object.insertInto(*parent, removed.row, project_));
  for (const auto& taken : removed.stops | std::views::reverse) project_.solver.returnTemperatureStop(taken);
  removed.stops.clear();
  return true;
}

// Copying

HostGeometryManager::Copies HostGeometryManager::copiesOf(const Nodes& nodes) {
  Nodes topmost;
  zyncmd::filterTopmostNodes(nodes, topmost);
  Copies copies;
  for (auto* node : topmost) copies.emplace_back(objectOf(*node).clone(), project_);
  return copies;
}

bool HostGeometryManager::cutNodes(const Ids& ids, DataSets& removed) {
  if (!canTakeOut(ids)) return false;
  Nodes nodes;
  for (const GuiNodeId id : ids) nodes.push_back(nodes_.find(id));
  clipboard_ = copiesOf(nodes);
  return deleteNodes(ids, &removed);
}

bool HostGeometryManager::copyNodes(const Nodes& nodes) {
  if (std::ranges::any_of(nodes, [this](auto* node) { return isFixed(objectOf(*node), "copied"); })) return false;
  clipboard_ = copiesOf(nodes);
  return true;
}

GuiNodeId HostGeometryManager::insertCopy(const DetachedObject& original, PRJComposite& parent, std::size_t row) {
  DetachedObject copy = original.clone();
  nodes_.makeNameFree(*copy, parent);
  return enter(copy.insertInto(parent, row, project_));
}

bool HostGeometryManager::paste(const Copies& originals, const Nodes& targets, Ids& created, int wantedRow) {
  if (originals.empty()) {
    note("nothing was copied");
    return false;
  }
  for (const DetachedObject& original : originals) {
    if (!canStandAt(targets, (*original).getTypeCode())) return false;
  }
  for (auto* target : targets) {
    std::size_t behind = 0;
    for (const DetachedObject& original : originals) {
      auto [parent, row] = placeAt(objectOf(*target), (*original).getTypeCode());
      const bool isInside = parent == &objectOf(*target);
      if (isInside && wantedRow >= 0) row = static_cast<std::size_t>(wantedRow);
      if (!isInside || wantedRow >= 0) row += behind++;
      created.push_back(insertCopy(original, *parent, row));
    }
  }
  return true;
}

// Each copy stands behind its original.
bool HostGeometryManager::transformCreateNodes(const Nodes& sources, zyninterface::AbstractCopyCreateItem& item,
                                               Ids& copies) {
  if (std::ranges::any_of(sources, [this](auto* node) { return isFixed(objectOf(*node), "copied"); })) return false;
  for (auto* source : sources) {
    PRJTransfObj& original = objectOf(*source);
    const DetachedObject copy(original.clone(), project_);
    const GuiNodeId id = insertCopy(copy, *original.getParent(), original.getSiblingPosition());
    item.applyTransformation(*nodes_.find(id));
    project_.state.changed(*nodes_.find(id)->getPrjTransfObj());
    copies.push_back(id);
  }
  return true;
}

bool HostGeometryManager::patternNode(zyncoreinterface::GuiInterface& node, const zyndata::PatternDataSet& pattern,
                                      Ids& copies) {
  constexpr int64_t mostCopies = 100'000;
  PRJTransfObj& original = objectOf(node);
  if (isFixed(original, "copied")) return false;
  struct Row {
    int64_t count;
    Vector3D pitch;
  };
  const auto rowOf = [](const zyndata::PatternDataSet::Pattern_Dir& along) {
    const unsigned direction = along.direction.getStoredModelValue();  // positive and negative x, y and z in turn
    Vector3D pitch;
    pitch[static_cast<int>(direction / 2)] = direction % 2 == 0 ? along.pitch.value : -along.pitch.value;
    return Row{along.copies.value, pitch};
  };
  const Row first = rowOf(pattern.first), second = rowOf(pattern.second);
  for (const Row& row : {first, second}) {
    if (row.count == 1 || row.pitch != Vector3D()) continue;
    note("without a pitch all copies would stand in one place");
    return false;
  }
  const int64_t count = first.count * second.count;
  if (count == 1 || count > mostCopies) {
    note(count == 1 ? "a pattern needs more than one copy" : "a pattern has at most 100000 copies");
    return false;
  }
  const DetachedObject copy(original.clone(), project_);
  PRJComposite& parent = *original.getParent();
  std::size_t row = original.getSiblingPosition();
  for (int64_t i = 1; i < count; ++i) {
    const GuiNodeId id = insertCopy(copy, parent, row++);
    PRJTransfObj& object = *nodes_.find(id)->getPrjTransfObj();
    object.translate(first.pitch * static_cast<double>(i % first.count) +
                     second.pitch * static_cast<double>(i / first.count));
    project_.state.changed(object);
    copies.push_back(id);
  }
  return true;
}

bool HostGeometryManager::decomposeNode(zyncoreinterface::GuiInterface& node, DataSets& source, GuiNodeId& result,
                                        Ids& attributes) {
  auto* const part = dynamic_cast<GOGenericObject*>(&objectOf(node));
  GOGenericObject::Pieces pieces = part ? part->decompose() : GOGenericObject::Pieces();
  if (!pieces.assembly) {
    note(quoted(objectOf(node)) + " cannot be taken apart");
    return false;
  }
  PRJComposite& parent = *part->getParent();
  if (!parent.canContainType(pieces.assembly->getTypeCode())) {  // as a board, which takes components alone
    note(quoted(parent) + " cannot contain the pieces of " + quoted(*part));
    return false;
  }
  const std::size_t row = rowOf(*part);
  if (!deleteNodes({node.getId()}, &source)) return false;
  for (auto& attribute : pieces.attributes) {
    std::unique_ptr<PRJProperty> made(dynamic_cast<PRJProperty*>(attribute.release()));
    if (project_.attributeLibrary.find(made->getSerial(), made->getTypeCode())) made->makeNewSerial();
    const PRJProperty& kept = *project_.attributeLibrary.add(std::move(made));
    attributes.push_back({kept.getTypeCode(), nodes_.getResolver().getAttributeId(kept)});
  }
  pieces.assembly->makeNewSerial();  // or it would be the same node as the part
  result = enter(insertAtRow(parent, row, std::move(pieces.assembly)));
  return true;
}

// Moving

bool HostGeometryManager::moveGeometryNodes(const Nodes& nodes, zyninterface::GuiCompositeNodeInterface& parent,
                                            int row, MoveRecords& moved) {
  Nodes topmost;
  zyncmd::filterTopmostNodes(nodes, topmost);
  if (topmost.empty() || !parent.canAcceptNodes(topmost)) return false;
  const std::size_t last = parent.getPrjTransfObj()->asComposite()->userChildren().size();
  const std::size_t first = row < 0 ? last : std::min<std::size_t>(static_cast<std::size_t>(row), last);
  MoveRecords places;
  for (std::size_t i = topmost.size(); i-- > 0;) places.push_back({topmost[i]->getId(), parent.getId(), first + i});
  return moveGeometryNodes(places, moved);
}

bool HostGeometryManager::promoteNode(zyncoreinterface::GuiInterface& node, MoveRecords& moved) {
  PRJComposite* const parent = objectOf(node).getParent();
  PRJComposite* const above = parent ? parent->getParent() : nullptr;
  if (!above) {
    note(quoted(objectOf(node)) + " stands at the top already");
    return false;
  }
  return moveGeometryNodes({&node}, compositeNodeOf(*above), static_cast<int>(parent->getSiblingPosition()), moved);
}

bool HostGeometryManager::demoteNode(zyncoreinterface::GuiInterface& node, MoveRecords& moved) {
  const PRJTransfObj& object = objectOf(node);
  for (uint32_t position = object.getSiblingPosition(); position > 1; --position) {
    PRJTransfObj& sibling = *object.getParent()->findChildByPosition(position - 1);
    if (!sibling.asComposite() || !sibling.canContainType(object.getTypeCode())) continue;
    return moveGeometryNodes({&node}, compositeNodeOf(*sibling.asComposite()), -1, moved);
  }
  note("nothing before " + quoted(object) + " can contain it");
  return false;
}

zyninterface::GuiCompositeNodeInterface& HostGeometryManager::compositeNodeOf(const PRJComposite& object) const {
  return dynamic_cast<zyninterface::GuiCompositeNodeInterface&>(*nodes_.nodeOf(object));
}

bool HostGeometryManager::moveGeometryNodes(const MoveRecords& moved, MoveRecords& back) {
  std::unordered_set<const zynguinodes::GuiNode*> moving;
  for (const auto& record : moved) {
    auto* const node = nodes_.find(record.node);
    if (!canChange(node) || isFixed(objectOf(*node), "moved")) return false;
    moving.insert(node);
  }
  for (const auto& record : moved) {
    const zynguinodes::GuiNode* around = nodes_.find(record.parent);
    const bool isThere = around != nullptr;
    while (around && !moving.contains(around)) around = around->getParent();
    if (isThere && !around) continue;
    note("the place of moved geometry is not there any more");
    return false;
  }

  std::vector<std::unique_ptr<PRJTransfObj>> outside;
  for (const auto& record : moved) {
    PRJTransfObj& object = *nodes_.find(record.node)->getPrjTransfObj();
    PRJComposite& parent = *object.getParent();
    back.push_back({record.node, nodes_.nodeOf(parent)->getId(), rowOf(object)});
    nodes_.leavePlace(object);
    outside.push_back(parent.removeChild(object));
  }
  for (std::size_t i = moved.size(); i-- > 0;) {
    PRJComposite& parent = *nodes_.find(moved[i].parent)->getPrjTransfObj()->asComposite();
    PRJTransfObj& object = insertAtRow(parent, moved[i].row, std::move(outside[i]));
    nodes_.enterPlace(object);
    project_.state.changed(object);
  }
  isStateCurrent_ = false;
  return true;
}
