// How the geometry manager adds, removes and moves nodes.
#include <algorithm>
#include <cmath>
#include <optional>
#include <ranges>
#include <unordered_set>

#include "HostGeometryManager.h"
#include "HostResolver.h"
#include "base/NearlyEqual.h"
#include "commands/NodeUtilities.h"
#include "data/ChosenUnits.h"
#include "datasets/PatternDataSet.h"
#include "files/NumberText.h"
#include "geometry/PRJSolidCuboid.h"
#include "host/findings/Heat.h"
#include "host/findings/Lengths.h"
#include "project/operations/GeometryTypes.h"
#include "project/operations/ObjectFactory.h"
#include "smartparts/GOBlockWithHoles.h"
#include "smartparts/OwnSize.h"
#include "zynscript/Command.h"

using zynguinodes::GuiNodeId;
using zynscript::note;

// What a command keeps of a node that it created.
struct CreatedNode final : zyninterface::NodeConstructionData {
  std::shared_ptr<KeptObject> object = std::make_shared<KeptObject>();
  // Of a hole for which a plain block made way: that block, or after undo the one with holes.
  FormerBlock otherBlock;
};

namespace {

// What a command keeps of a node that it deleted.
class NodeSnapshot final : public zyndata::DataSet {
 public:
  NodeSnapshot(GuiNodeId id, std::shared_ptr<KeptObject> object) : id(id), object(std::move(object)) {}
  std::unique_ptr<DataSet> clone() const override { return std::make_unique<NodeSnapshot>(id, object); }
  void fillPropertySheet(zyndata::PropertySheet&) override {}

  GuiNodeId id;
  std::shared_ptr<KeptObject> object;
};

// What a command keeps of each node that it moved.
struct FormerStanding {
  std::shared_ptr<MovedObject> object;
  std::shared_ptr<Companions> made;  // by the move, for all of them; or null
};

constexpr const char *placeIsGone = "the place of deleted geometry is not there any more",
                     *placeOfMovedIsGone = "the place of moved geometry is not there any more";

std::string nameOf(const GeometryType& type) {
  return std::string(zyncoreinterface::getGuiGeometryNodeInterfaceTypeName(type.interfaceType));
}

// A block with holes shows no surface finish, and keeps the one that it had for the day when it is plain again.
void noteIdleFinish(const PRJTransfObj& block) {
  std::vector<std::string> finishes;
  for (const auto& [kind, face, entity] : block.attachments().getOwn()) {
    const std::string name = '"' + std::string(entity->getName()) + '"';
    if (kind == "surfacefinish" && std::ranges::find(finishes, name) == finishes.end()) finishes.push_back(name);
  }
  if (finishes.empty()) return;
  note("the surface finish " + listNames(finishes) + " of " + quoted(block) + " has no effect while it has holes");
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

bool facesSomewhere(uint32_t type) {
  static constexpr TypeSet types = typesWith(facesItsZ);
  return types.contains(type);
}

// Where geometry is to face that was drawn in a direction: along a global axis, 0 without a direction.
struct Facing {
  explicit Facing(zyncoreinterface::PrincipalDirections direction) {
    const int code = static_cast<int>(direction);
    if (code < 1 || code > 6) return;
    axis = (code - 1) % 3 + 1;
    isReversed = code > 3;
  }
  int axis = 0;
  bool isReversed = false;
};

// The turn, in global coordinates, after which the z axis of what stands in a parent as that does leads there. None
// where it does already.
std::optional<Transform3D> turnTo(const Facing& wanted, const PRJTransfObj& parent) {
  const auto [axis, isReversed] = parent.toGlobalAxis(3);
  const bool isOpposite = wanted.isReversed != isReversed;
  if (wanted.axis == 0 || (wanted.axis == axis && !isOpposite)) return {};
  if (wanted.axis == axis) return Transform3D::makeRotation(axis % 3 + 1, 180);
  const bool isNext = wanted.axis == axis % 3 + 1;  // so that a positive turn leads there
  return Transform3D::makeRotation(6 - wanted.axis - axis, isNext != isOpposite ? 90 : -90);
}

// What is flat stands at the back of the box, since it gets a thickness towards its front.
void placeAsDrawn(PRJTransfObj& object, const Vector3D& position, const Vector3D& size, const Facing& facing,
                  const Project& project) {
  const Vector3D taken = object.getGlobalExtentSize();
  Vector3D corner = position;
  bool isAsDrawn = true;
  for (int i = 0; i < 3; ++i) {
    const bool isFlat = nearlyZero(taken[i]);
    const bool isAcross = indexToAxis(i) == facing.axis && facesSomewhere(object.getTypeCode());
    if (isFlat && isAcross && facing.isReversed) corner[i] += size[i];
    constexpr double rounding = 1e-5;
    isAsDrawn = isAsDrawn && (isFlat || std::abs(taken[i] - size[i]) <= rounding * size[i]);
  }
  object.setGlobalPosition(corner);
  if (!isAsDrawn) note(quoted(object) + " has another size than drawn: " + shownSize(taken, project));
}

// In the domain, of the topmost.
std::vector<ZYNDoubleBox> boxesOf(const zyncoreinterface::Nodes& nodes) {
  zyncoreinterface::Nodes topmost;
  zyncmd::filterTopmostNodes(nodes, topmost);
  std::vector<ZYNDoubleBox> boxes;
  for (auto* node : topmost) boxes.push_back(objectOf(*node).computeGlobalExtentBox());
  return boxes;
}

}  // namespace

// Creating

const GeometryType* HostGeometryManager::findType(zyncoreinterface::GuiGeometryNodeInterfaceType interfaceType) {
  const GeometryType* const type = geometryTypeOfInterface(interfaceType);
  if (type || interfaceType == zyncoreinterface::noInterfaceType) return type;  // whoever read its name has told
  std::vector<std::string> known;
  for (const GeometryType& row : geometryTypes()) {
    if (row.interfaceType == zyncoreinterface::noInterfaceType) continue;
    known.push_back(nameOf(row));
  }
  zynscript::noteUnknown("there can be no new", zyncoreinterface::getGuiGeometryNodeInterfaceTypeName(interfaceType),
                         std::move(known));
  return nullptr;
}

std::vector<std::string> HostGeometryManager::findPlacesFor(const GeometryType& type, bool canCutBlocks) const {
  std::vector<std::string> places;
  for (const GeometryType& row : geometryTypes()) {
    if (row.interfaceType == zyncoreinterface::noInterfaceType || row.makeFromFile) continue;
    const std::unique_ptr<PRJTransfObj> sample = make(row);
    const bool isContainer = sample->asComposite() && sample->canContainType(type.typeCode);
    if (isContainer || (canCutBlocks && TreeChanges::makesRoomFor(type.typeCode, *sample))) {
      places.push_back(nameOf(row));
    }
  }
  return places;
}

bool HostGeometryManager::canStandAt(const Nodes& targets, uint32_t typeCode, bool canCutBlocks) {
  for (auto* target : targets) {
    if (!canChange(target)) return false;
    if (placeAt(objectOf(*target), typeCode).parent) continue;
    const GeometryType& type = *geometryTypeOf(typeCode);
    const std::vector<std::string> places = findPlacesFor(type, canCutBlocks);
    note("no " + nameOf(type) + " can stand at " + quoted(objectOf(*target)) +
         (places.empty() ? "" : ", only in " + listNames(places, std::string::npos)));
    return false;
  }
  return true;
}

std::unique_ptr<PRJTransfObj> HostGeometryManager::make(const GeometryType& type, const Vector3D* size) const {
  ObjectRecord record;
  initGeometryRecord(record, type.typeCode, type.defaultName, nullptr, &project_.getUnitSettings());
  if (size) record.size = *size;
  std::unique_ptr<PRJTransfObj> made = type.make(record);
  zyndata::beginWithChosenUnits(*made, type, nodes_.getResolver());
  return made;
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
        initGeometryRecord(record, type.typeCode, type.defaultName, nullptr, &project_.getUnitSettings());
        made.push_back(type.makeFromFile(record, file, project_.projectDirectory));
        zyndata::beginWithChosenUnits(*made.back(), type, nodes_.getResolver());
      } else {
        made.push_back(made.front()->clone());
      }
    }
  } catch (const std::exception& error) {
    note(zynscript::shownPath(error.what()));
    made.clear();
  }
  return made;
}

GuiNodeId HostGeometryManager::place(std::unique_ptr<PRJTransfObj> made, PRJTransfObj& source) {
  const auto [parent, row] = placeAt(source, made->getTypeCode());
  nodes_.makeNameFree(*made, *parent);
  Companions along;
  furnish(*made, *parent, along);
  return insert(made, *parent, row, std::move(along));
}

GuiNodeId HostGeometryManager::insert(std::unique_ptr<PRJTransfObj>& made, PRJComposite& parent, std::size_t row,
                                      Companions along) {
  const GuiNodeId id = idOf(*changes_.insert(made, parent, row));
  if (!along.attributes.empty() || !along.groups.empty()) companions_[id.number] = std::move(along);
  return id;
}

void HostGeometryManager::furnish(PRJTransfObj& object, PRJComposite& parent, Companions& along) {
  const StartingAttachments& start = geometryTypeOf(object.getTypeCode())->attachments;
  const bool canBringAny = start.material || start.group != StartingAttachments::Group::none;
  const AttributeCounts before = canBringAny ? project_.attributeLibrary.count() : AttributeCounts();
  const std::size_t groups = project_.groups.count(GroupKind::blockCorrection);
  ObjectFactory(project_).furnish(object, parent);
  if (!canBringAny) return;
  const Ids made = attributesSince(before);
  beginWithChosenUnits(made);
  along.attributes.insert(along.attributes.end(), made.begin(), made.end());
  if (project_.groups.count(GroupKind::blockCorrection) == groups) return;
  along.groups.push_back(project_.objects.numberOf(object.getGroup(GroupKind::blockCorrection)->getSerial()));
}

// As what came with the original of a copy, and went when that was undone.
void HostGeometryManager::replaceLost(PRJTransfObj& copy, PRJComposite& parent, const std::vector<LostAttachment>& lost,
                                      Companions& along) {
  const auto startsWith = [](const PRJTransfObj& object, const AttachKind& kind) {
    const StartingAttachments& start = geometryTypeOf(object.getTypeCode())->attachments;
    return (start.material && kind == "material") || (start.thermal && kind == "thermal") ||
           (start.group != StartingAttachments::Group::none &&
            kind == groupKeys[static_cast<std::size_t>(GroupKind::blockCorrection)]);
  };
  std::vector<std::string> missing;
  for (const auto& [holder, kind, face, name] : lost) {
    auto* const object = holder->asObject();
    if (object && startsWith(*object, kind)) {
      furnish(*object, object == &copy ? parent : *object->getParent(), along);
    }
    const bool isReplaced = holder->attachments().getOrigin(kind, face) == AttachOrigin::local;
    const std::string text = '"' + name + '"';
    if (!isReplaced && std::ranges::find(missing, text) == missing.end()) missing.push_back(text);
  }
  if (!missing.empty()) note(quoted(copy) + " comes without " + listNames(missing) + ", no longer in the project");
}

HostGeometryManager::Ids HostGeometryManager::copiesFor(PRJTransfObj& object, PropertyCopies& copies) {
  Ids made;
  for (const auto& [copy, left] : changes_.leaveAttributes(object, copies)) {
    made.push_back({project_.attributeLibrary.find(copy)->getTypeCode(), project_.objects.numberOf(copy)});
  }
  return made;
}

void HostGeometryManager::takeOut(Companions& along) {
  along.areOut = true;
  for (const unsigned number : along.groups) {
    PRJGroup* const group = project_.groups.find(project_.objects.serialOf(number));
    auto taken = group ? project_.groups.take(*group) : nullptr;
    if (taken) along.takenGroups.push_back(std::move(taken));
  }
  for (bool isAnyTaken = attributes_ != nullptr; isAnyTaken;) {  // each can free others, as a material its finish
    isAnyTaken = false;
    for (const GuiNodeId id : along.attributes) {
      const PRJProperty* const attribute = nodes_.getResolver().findByNumber(id.number);
      const bool isFree = attribute && attribute->getUseCount() == 0;
      if (isFree && attributes_->deleteAttributes({id}, &along.takenAttributes)) isAnyTaken = true;
    }
  }
}

void HostGeometryManager::bringBack(Companions& along) {
  along.areOut = false;
  for (auto& group : std::exchange(along.takenGroups, {})) project_.groups.putBack(std::move(group));
  const DataSets taken = std::exchange(along.takenAttributes, {});
  if (!taken.empty()) attributes_->createAttributes(taken);
}

void HostGeometryManager::takeCompanions(unsigned object) {
  if (const auto found = companions_.find(object); found != companions_.end()) takeOut(found->second);
}

void HostGeometryManager::returnCompanions(unsigned object) {
  if (const auto found = companions_.find(object); found != companions_.end()) bringBack(found->second);
}

bool HostGeometryManager::createNodes(zyncoreinterface::GuiGeometryNodeInterfaceType interfaceType,
                                      const Nodes& sources, ConstructionRecords& created, const std::string& file) {
  const GeometryType* const type = findType(interfaceType);
  if (!type || !isMadeFrom(file, *type)) return false;
  Nodes others;
  for (auto* source : sources) {
    if (!canChange(source)) return false;
    if (!TreeChanges::makesRoomFor(type->typeCode, objectOf(*source))) others.push_back(source);
  }
  if (!canStandAt(others, type->typeCode, true)) return false;
  Ids ids;
  for (const auto* source : sources) ids.push_back(source->getId());
  auto made = make(*type, file, ids.size());
  if (made.size() < ids.size()) return false;
  const KeptSelection selection(*this);
  for (std::size_t i = 0; i < ids.size(); ++i) {
    const GuiNodeId id = ids[i];
    auto node = std::make_unique<CreatedNode>();
    PRJTransfObj& source = *nodes_.find(id)->getPrjTransfObj();
    if (TreeChanges::makesRoomFor(type->typeCode, source)) {
      noteIdleFinish(source);
      changes_.changeForm(source, node->otherBlock);
    }
    node->id = place(std::move(made[i]), *nodes_.find(id)->getPrjTransfObj());
    slots_[node->id] = node->object;
    created.push_back(std::move(node));
  }
  return true;
}

static std::string_view reasonForSize(uint32_t typeCode) {
  switch (typeCode) {
    case TypeCode::fan:
      return ": it is round, and as wide as it is high";
    case TypeCode::component:
      return ": it is made without one, and then gets its length, width and height";
    case TypeCode::rack:
    case TypeCode::coolingUnit:
    case TypeCode::recirculationDevice:
      return ": it is made without one, and is as large as its openings";
    default:
      return "";
  }
}

bool HostGeometryManager::dragCreateNode(zyncoreinterface::GuiInterface& source,
                                         zyncoreinterface::GuiGeometryNodeInterfaceType interfaceType,
                                         const Vector3D& position, const Vector3D& size,
                                         zyncoreinterface::PrincipalDirections direction, Ids& created) {
  const GeometryType* const type = findType(interfaceType);
  if (!type || !isMadeFrom("", *type) || !canStandAt({&source}, type->typeCode)) return false;
  const Facing facing(direction);
  const PRJTransfObj& parent = *placeAt(objectOf(source), type->typeCode).parent;
  const auto turn = facesSomewhere(type->typeCode) ? turnTo(facing, parent) : std::nullopt;
  Vector3D own = ownSizeFor(size, {}, parent.getGlobalRotation() * turn.value_or(Transform3D()));
  const bool fitsItsParts = type->typeCode == TypeCode::heatSink;  // else its fins are too thick for a small one
  const GuiNodeId id = place(make(*type, fitsItsParts ? &own : nullptr), objectOf(source));
  PRJTransfObj& object = *nodes_.find(id)->getPrjTransfObj();
  if (turn) object.applyGlobalTransform(*turn);
  const bool hasHolesAlong = type->typeCode == TypeCode::blockWithHoles && facing.axis != 0;
  if (hasHolesAlong) object.setCollapse(0, object.toLocalAxis(facing.axis).axis);
  const Vector3D present = object.getGlobalExtentSize();
  bool isTaken = true;  // an axis without an extent, as of flat geometry, needs no size
  for (int i = 0; i < 3; ++i) isTaken = isTaken && (size[i] > 0 || nearlyZero(present[i]));
  if (isTaken) object.adjustGlobalSize(size, 0);  // values of its own follow, such as a fan's hub
  if (!isTaken || (object.getGlobalExtentSize() == present && !object.takeGlobalSize(size, 0))) {
    note(isTaken ? quoted(object) + " cannot have this size" + std::string(reasonForSize(type->typeCode))
                 : "the sizes have to be above 0");
    takeOut({id}, nullptr, false);
    return false;
  }
  placeAsDrawn(object, position, size, facing, project_);
  created.push_back(id);
  return true;
}

// Deleting, and the way back

bool HostGeometryManager::isFixed(const PRJTransfObj& object, const char* what) {
  if (&object != &root_ && object.isSelfOrDescendantOf(root_) && !isWall(object)) return false;
  note(quoted(object) + " cannot be " + what);
  return true;
}

// What was taken along when its container was undone comes back with that, later than any step that is about it.
bool HostGeometryManager::canReturn(unsigned object) const {
  const ZYNSerial serial = project_.objects.serialOf(object);
  return !serial.isInvalid() && (project_.objects.find(serial) || !undone_.contains(object));
}

bool HostGeometryManager::canTakeOut(const Ids& ids) {
  return std::ranges::all_of(ids, [this](GuiNodeId id) {
    if (!canReturn(id)) return true;  // it is out for good
    auto* const node = nodes_.find(id);
    return canChange(node) && !isFixed(*node->getPrjTransfObj(), "deleted");
  });
}

bool HostGeometryManager::deleteNodes(const Ids& ids, DataSets* removed) { return takeOut(ids, removed, true); }

bool HostGeometryManager::undoCreateNodes(const Ids& ids, DataSets& removed) { return takeOut(ids, &removed, false); }

bool HostGeometryManager::undoCreateNodes(const ConstructionRecords& created) {
  Ids ids;
  for (const auto& record : created) ids.push_back(record->id);
  if (!canTakeOut(ids)) return false;
  const KeptSelection selection(*this);
  for (const auto& record : created | std::views::reverse) takeBack(static_cast<CreatedNode&>(*record));
  return true;
}

void HostGeometryManager::takeBack(CreatedNode& created) {
  if (isOutWithAnother(created.id)) return;
  takeOut(created.id, false);
  changes_.returnForm(created.otherBlock);  // it is plain again, unless others have made holes in it
}

// From the back, where it costs least.
bool HostGeometryManager::takeOut(const Ids& ids, DataSets* removed, bool isDeletion) {
  if (!canTakeOut(ids)) return false;
  const KeptSelection selection(*this);
  DataSets taken;
  for (const GuiNodeId id : ids | std::views::reverse) {
    if (isOutWithAnother(id)) continue;
    if (auto object = takeOut(id, isDeletion)) {
      taken.push_back(std::make_unique<NodeSnapshot>(id, std::move(object)));
      continue;
    }
    note(quoted(objectOf(*nodes_.find(id))) + " is needed where it stands");
    std::ranges::reverse(taken);
    createNodes(taken);
    return false;
  }
  if (removed) std::ranges::move(taken | std::views::reverse, std::back_inserter(*removed));
  return true;
}

std::shared_ptr<KeptObject> HostGeometryManager::takeOut(GuiNodeId id, bool isDeletion) {
  std::shared_ptr<KeptObject> taken = slots_[id].lock();
  if (!taken) taken = std::make_shared<KeptObject>();
  auto* const node = nodes_.find(id);
  if (!node) taken->parent = 0;
  if (node && !changes_.take(objectOf(*node), *taken, isDeletion)) return nullptr;
  slots_[id] = taken;
  takeOut(taken->copies);
  if (!node && !isDeletion) takeCompanions(id.number);
  for (const TakenSerial& one : taken->serials) {
    const unsigned number = project_.objects.numberOf(one.get());
    if (isDeletion) {
      undone_.erase(number);
    } else {
      undone_.insert(number);
      takeCompanions(number);
    }
  }
  return taken;
}

HostGeometryManager::KeptSelection::KeptSelection(HostGeometryManager& manager) : manager_(manager) {
  for (const auto* node : std::exchange(manager.selection_, {})) ids_.push_back(node->getId());
}

HostGeometryManager::KeptSelection::~KeptSelection() {
  Nodes nodes;
  for (const GuiNodeId id : ids_) {
    if (auto* const node = manager_.nodes_.find(id)) nodes.push_back(node);
  }
  manager_.select(std::move(nodes));
}

bool HostGeometryManager::createNodes(const ConstructionRecords& created, const std::string&) {
  const KeptSelection selection(*this);
  std::size_t count = 0;
  while (count < created.size() && bringBack(static_cast<CreatedNode&>(*created[count]))) ++count;
  if (count == created.size()) return true;
  while (count-- > 0) takeBack(static_cast<CreatedNode&>(*created[count]));
  note(placeIsGone);
  return false;
}

bool HostGeometryManager::letGo(GuiNodeId id, KeptObject& taken) {
  const bool isPlaceGone = taken.object && !canReturn(taken.parent);
  const bool wasGone = !taken.object && taken.parent == 0;
  if (!isPlaceGone && !wasGone) return false;
  if (isPlaceGone) note(placeIsGone);
  if (wasGone) returnCompanions(id.number);  // others may use them
  for (const TakenSerial& one : taken.serials) returnCompanions(project_.objects.numberOf(one.get()));
  taken = {};
  return true;
}

// A block has room for holes again, also when this one is gone: steps that follow were made in such a block.
bool HostGeometryManager::bringBack(CreatedNode& created) {
  const bool isGone = letGo(created.id, *created.object);
  changes_.returnForm(created.otherBlock);
  return isGone || bringBack(*created.object);
}

bool HostGeometryManager::createNodes(const DataSets& removed) {
  const KeptSelection selection(*this);
  std::vector<const NodeSnapshot*> returned;
  for (const auto& data : removed) {
    const auto& snapshot = dynamic_cast<const NodeSnapshot&>(*data);
    if (letGo(snapshot.id, *snapshot.object)) continue;
    if (bringBack(*snapshot.object)) {
      returned.push_back(&snapshot);
      continue;
    }
    note(placeIsGone);
    for (const NodeSnapshot* const one : returned | std::views::reverse) takeOut(one->id, true);
    return false;
  }
  for (const NodeSnapshot* const one : returned) one->object->block = {};
  return true;
}

bool HostGeometryManager::bringBack(KeptObject& taken) {
  if (project_.objects.find(project_.objects.serialOf(taken.parent))) {
    bringBack(taken.copies);
    for (const TakenSerial& one : taken.serials) returnCompanions(project_.objects.numberOf(one.get()));
  }
  isStateCurrent_ = false;
  PRJTransfObj* const placed = changes_.bringBack(taken);
  if (!placed) return false;
  PropertyCopies copies;
  std::ranges::copy(copiesFor(*placed, copies), std::back_inserter(taken.copies.attributes));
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
  for (const GuiNodeId id : ids) {
    if (auto* const node = nodes_.find(id)) nodes.push_back(node);
  }
  if (!canCopy(nodes)) return false;
  clipboard_ = copiesOf(nodes);
  cutFrom_ = boxesOf(nodes);
  return deleteNodes(ids, &removed);
}

bool HostGeometryManager::canCopy(const Nodes& nodes) {
  return std::ranges::all_of(nodes, [this](auto* node) {
    const PRJTransfObj& object = objectOf(*node);
    const bool hasCopies = object.getTypeCode() != TypeCode::initialSubDomain;  // which the project alone makes
    if (!hasCopies) note(quoted(object) + " cannot be copied");
    return hasCopies && !isFixed(object, "copied");
  });
}

bool HostGeometryManager::copyNodes(const Nodes& nodes) {
  if (!canCopy(nodes)) return false;
  clipboard_ = copiesOf(nodes);
  cutFrom_.clear();
  return true;
}

bool HostGeometryManager::pasteNodes(const Nodes& targets, Ids& created) {
  const std::size_t first = created.size();
  if (!paste(clipboard_, targets, created)) return false;
  for (std::size_t i = first; !cutFrom_.empty() && i < created.size(); i += cutFrom_.size()) {  // in each target
    const auto begin = created.begin() + static_cast<std::ptrdiff_t>(i);
    noteOtherPlaces({begin, begin + static_cast<std::ptrdiff_t>(cutFrom_.size())}, cutFrom_);
  }
  return true;
}

void HostGeometryManager::noteOtherPlaces(const Ids& moved, const std::vector<ZYNDoubleBox>& former) {
  std::vector<std::string> names;
  for (std::size_t i = 0; i < moved.size(); ++i) {
    PRJTransfObj& object = objectOf(*nodes_.find(moved[i]));
    const ZYNDoubleBox box = object.computeGlobalExtentBox();
    if (box.valid && former[i].valid && !box.equals(former[i])) names.push_back(quoted(object));
  }
  if (names.empty()) return;
  const bool isOne = names.size() == 1;
  note(listNames(names) +
       (isOne ? " stands elsewhere now: its position counts" : " stand elsewhere now: their positions count") +
       " from " + quoted(*objectOf(*nodes_.find(moved.front())).getParent()));
}

GuiNodeId HostGeometryManager::insertCopy(const DetachedObject& original, PRJComposite& parent, std::size_t row) {
  DetachedObject copy = original.clone();
  nodes_.makeNameFree(*copy, parent);
  std::vector<LostAttachment> lost;
  std::unique_ptr<PRJTransfObj> object = copy.release(project_, &lost);
  Companions along;
  if (!lost.empty()) replaceLost(*object, parent, lost, along);
  return insert(object, parent, row, std::move(along));
}

bool HostGeometryManager::paste(const Copies& originals, const Nodes& targets, Ids& created, int wantedRow) {
  if (originals.empty()) {
    note("nothing was copied");
    return false;
  }
  for (const DetachedObject& original : originals) {
    if (!canStandAt(targets, (*original).getTypeCode())) return false;
  }
  std::map<const PRJComposite*, PropertyCopies> copies;  // by the parent
  for (auto* target : targets) {
    std::size_t behind = 0;
    for (const DetachedObject& original : originals) {
      auto [parent, row] = placeAt(objectOf(*target), (*original).getTypeCode());
      const bool isInside = parent == &objectOf(*target);
      if (isInside && wantedRow >= 0) row = static_cast<std::size_t>(wantedRow);
      if (!isInside || wantedRow >= 0) row += behind++;
      created.push_back(insertCopy(original, *parent, row));
      std::ranges::copy(copiesFor(objectOf(*nodes_.find(created.back())), copies[parent]),
                        std::back_inserter(companions_[created.back().number].attributes));
    }
  }
  return true;
}

// Each copy stands behind its original.
bool HostGeometryManager::transformCreateNodes(const Nodes& sources, zyninterface::AbstractCopyCreateItem& item,
                                               Ids& copies) {
  if (!canCopy(sources)) return false;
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
  if (!canCopy({&node})) return false;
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
  const PRJComposite& parent = *part->getParent();
  if (!parent.canContainType(pieces.assembly->getTypeCode())) {  // as a board, which takes components alone
    note(quoted(parent) + " cannot contain the pieces of " + quoted(*part));
    return false;
  }
  const GuiNodeId id = node.getId();
  if (!canTakeOut({id})) return false;
  const KeptSelection selection(*this);
  const std::string name = quoted(*part);
  const double watts = Heat(*part).of(*part);
  std::shared_ptr<KeptObject> taken = takeOut(id, true);
  std::vector<PRJProperty*> made;
  PRJTransfObj& assembly = *changes_.insertPieces(pieces, *taken, made);
  const double left = Heat(assembly).of(assembly);
  constexpr double rounding = 1e-4;  // each piece has its heat in single precision
  if (std::abs(left - watts) > rounding * std::abs(watts)) {
    note(name + " gave off " + toString(watts) + " W, and its pieces " + toString(left) + " W");
  }
  result = idOf(assembly);
  for (const PRJProperty* const one : made) {
    attributes.push_back({one->getTypeCode(), nodes_.getResolver().getAttributeId(*one)});
  }
  source.push_back(std::make_unique<NodeSnapshot>(id, std::move(taken)));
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
  Ids ids;
  for (const auto* node : topmost) ids.push_back(node->getId());
  const std::vector<ZYNDoubleBox> former = boxesOf(topmost);
  if (!moveGeometryNodes(places, moved)) return false;
  noteOtherPlaces(ids, former);
  return true;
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

bool HostGeometryManager::canMove(const MoveRecords& moved) {
  std::unordered_set<const zynguinodes::GuiNode*> moving;
  for (const auto& record : moved) {
    auto* const node = nodes_.find(record.node);
    if (!canChange(node) || isFixed(objectOf(*node), "moved")) return false;
    moving.insert(node);
  }
  std::optional<GuiNodeId> fitting;  // many go to one place
  for (const auto& record : moved) {
    if (record.parent == fitting) continue;
    const zynguinodes::GuiNode* around = nodes_.find(record.parent);
    const bool isThere = around != nullptr;
    while (around && !moving.contains(around)) around = around->getParent();
    if (isThere && !around) {
      fitting = record.parent;
      continue;
    }
    note(placeOfMovedIsGone);
    return false;
  }
  return true;
}

// What is gone for good is passed over, as is what has lost its place: their records go back and forth as they are.
bool HostGeometryManager::moveGeometryNodes(const MoveRecords& records, MoveRecords& back) {
  const auto* const last = records.empty() ? nullptr : std::any_cast<FormerStanding>(&records.back().standing);
  std::shared_ptr<Companions> made = last ? last->made : nullptr;
  MoveRecords moved;
  for (const auto& record : records) {
    const bool isThere = canReturn(record.node), hasPlace = canReturn(record.parent);
    (isThere && hasPlace ? moved : back).push_back(record);
    if (!isThere || hasPlace) continue;
    note(placeOfMovedIsGone);
    if (!made) continue;
    Ids& along = companions_[record.node.number].attributes;
    for (const GuiNodeId id : made->attributes) {  // once, however often this is undone
      if (std::ranges::find(along, id) == along.end()) along.push_back(id);
    }
  }
  if (!canMove(moved)) return false;
  const KeptSelection selection(*this);
  const auto standsAt = [](const PRJTransfObj* object) {
    return std::pair(object->getParent(), object->getSiblingPosition());
  };
  std::vector<const PRJTransfObj*> objects;
  std::vector<decltype(standsAt(nullptr))> present;
  std::vector<ObjectPlace> places;
  objects.reserve(moved.size()), present.reserve(moved.size()), places.reserve(moved.size());
  for (const auto& record : moved) {
    present.push_back(standsAt(objects.emplace_back(&objectOf(*nodes_.find(record.node)))));
    const PRJTransfObj& parent = objectOf(*nodes_.find(record.parent));
    const auto* const former = std::any_cast<FormerStanding>(&record.standing);
    places.push_back({objects.back()->getSerial(), parent.getSerial(), record.row, former ? former->object : nullptr});
  }
  const bool wasUndone = made && made->areOut;
  if (wasUndone) bringBack(*made);
  const ProjectState state = project_.state;
  const AttributeCounts count = project_.attributeLibrary.count();
  const std::vector<ObjectPlace> before = changes_.move(places);
  const bool isDone = before.size() == moved.size();
  const bool isSame = isDone && std::ranges::equal(objects, present, {}, standsAt);
  if (isSame) project_.state = state;
  if (made && wasUndone != isDone) takeOut(*made);
  if (isSame) return true;
  if (Ids ids = attributesSince(count); !made && !ids.empty()) {
    made = std::make_shared<Companions>(Companions{std::move(ids)});
  }
  back.reserve(back.size() + before.size());
  for (std::size_t i = 0; i < before.size(); ++i) {
    const auto& [serial, parent, row, object] = before[i];
    const bool isSameParent = i > 0 && parent == before[i - 1].parent;  // many come from one
    const GuiNodeId around = isSameParent ? back.back().parent : idOf(*project_.objects.find(parent));
    back.push_back({moved[i].node, around, *row, FormerStanding{object, made}});
  }
  isStateCurrent_ = false;
  if (!isDone) note("it cannot be moved there");
  return isDone;
}
