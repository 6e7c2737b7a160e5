/*
 * Takes objects out of the project's tree, moves and replaces them, and puts them into groups.
 * Deletion goes through findRemovable, then takeOut, which also turns a block that has lost its
 * last hole into a cuboid, then deleteObjectTree, which destroys the object and clears groups left
 * unused. Conversion and decomposition build the successor first and hand it to replace, which
 * sets it beside the old object before that one goes. A parent may refuse at either step, so
 * observers hear of a removal only after both have succeeded.
 */
#include "model/operations/ObjectTree.h"

#include <algorithm>

#include "attributes/PRJProperty.h"
#include "base/ModelMessageSink.h"
#include "geometry/PRJSolidCuboid.h"
#include "model/GeometrySearch.h"
#include "model/operations/ObjectFactory.h"
#include "model/operations/ObjectRecords.h"
#include "smartparts/GOBlockWithHoles.h"

namespace {

constexpr TypeSet containers{{5, 5}, {52, 54}, {70, 70}, {102, 114}};

bool isWall(const PRJTransfObj& object) {
  const auto* const block = dynamic_cast<const GOBlockWithHoles*>(&object);
  return block && block->isEnclosureWall();
}

bool isInGroup(const PRJTransfObj& object) {
  for (std::size_t kind = 0; kind < std::size(groupKeys); ++kind) {
    if (object.getGroup(static_cast<GroupKind>(kind))) return true;
  }
  return false;
}

// A part may keep what it cannot do without. It is asked by serial.
std::unique_ptr<PRJTransfObj> release(PRJTransfObj& object) {
  PRJComposite& parent = *object.getParent();
  const bool isPart = dynamic_cast<const GOGenericObject*>(&parent) != nullptr;
  return isPart ? parent.removeChild(object.getSerial()) : parent.removeChild(object);
}

// Positions count from one, and those past the end mean last: with three children, 3 inserts and 4
// appends. The pointer comes by reference, because reparentObject needs the object again when the
// parent refuses it.
PRJTransfObj* putAt(PRJComposite& parent, uint32_t position, std::unique_ptr<PRJTransfObj>& object) {
  return position <= parent.userChildren().size() ? parent.insertChild(position, std::move(object))
                                                  : parent.addChild(std::move(object));
}

}  // namespace

// Deleting

PRJTransfObj* ObjectTree::findRemovable(const zynserial& serial) const {
  PRJTransfObj* const object = project.objects.find(serial);
  const PRJAssembly* const root = project.geometricModel.getRootAssembly();
  const bool isContent = object && root && object != root && object->isSelfOrDescendantOf(*root);
  return isContent && !isWall(*object) ? object : nullptr;
}

// Null, and nothing has changed, when its parent keeps it.
std::unique_ptr<PRJTransfObj> ObjectTree::takeOut(PRJTransfObj& object) {
  auto* const block = dynamic_cast<GOBlockWithHoles*>(object.getParent());
  std::unique_ptr<PRJTransfObj> taken = takeOutAlone(object);
  const bool wasLastHole = taken && block && !isWall(*block) && block->userChildren().empty();
  // This comes back through replace to takeOutAlone, not to takeOut, so that swapping the block
  // sets off no further conversion.
  if (wasLastHole) convertObject(*block, TypeCode::solidCuboid);
  return taken;
}

std::unique_ptr<PRJTransfObj> ObjectTree::takeOutAlone(PRJTransfObj& object) {
  std::unique_ptr<PRJTransfObj> taken = release(object);
  if (!taken) return nullptr;
  // The whole subtree counts: a monitor point deep inside a removed assembly takes its solver
  // stops along, and a wire point may have had the highest number, which is therefore forgotten.
  for (const PRJTransfObj* const one : withContent(*taken)) {
    if (one->getTypeCode() == TypeCode::monitorPoint) project.solver.removeStops(*one);
    if (one->getTypeCode() == TypeCode::wirePoint) project.highestWirePointNumber.reset();
  }
  state.removed(*taken);
  state.gridOutOfDate = 1;
  return taken;
}

int ObjectTree::deleteObject(const zynserial& serial) {
  PRJTransfObj* const object = findRemovable(serial);
  if (!object) return state.fail(ProjectStatus::missing);
  // Told before the hole goes, since takeOut may replace the block by a cuboid and destroy it.
  if (object->getTypeCode() == TypeCode::hole) tell(&ProjectObserver::objectChanging, *object->getParent());
  std::unique_ptr<PRJTransfObj> taken = takeOut(*object);
  if (!taken) return state.fail(ProjectStatus::missing);
  tell(&ProjectObserver::objectRemoved, *taken);
  return deleteObjectTree(std::move(taken));
}

std::unique_ptr<PRJTransfObj> ObjectTree::removeObject(const zynserial& serial) {
  const PRJAssembly* const root = project.geometricModel.getRootAssembly();
  if (root && root->hasSerial(serial)) state.status = ProjectStatus::rootAssembly;
  PRJTransfObj* const object = findRemovable(serial);
  return object ? takeOut(*object) : nullptr;
}

int ObjectTree::deleteObjectTree(std::unique_ptr<PRJTransfObj> object) {
  if (!object) return state.fail(ProjectStatus::missing);
  // Asked while the object lives, but the groups are cleared only after it is destroyed, because a
  // group with members stays.
  const bool usedGroups = std::ranges::any_of(withContent(*object), [](auto* one) { return isInGroup(*one); });
  object.reset();
  if (usedGroups) {
    project.groups.removeUnusedBlockCorrections();
    project.groups.removeUnusedAisles();
    project.groups.removeUnusedAisleSubs();
  }
  return 1;
}

// Moving

int ObjectTree::reparentObject(const zynserial& serial, const zynserial& parentSerial, uint32_t position, bool notify) {
  if (position == 0) return state.fail(ProjectStatus::positionZero);
  PRJTransfObj* const found = findObject(parentSerial);
  if (!found) return 0;
  PRJComposite* const parent = found->asComposite();
  if (!parent) return state.fail(ProjectStatus::cannotContain);

  PRJTransfObj* const object = project.objects.find(serial);
  Project::Place from, to;
  project.findEntity(serial, &from);
  project.findEntity(parentSerial, &to);
  // A move stays on one side: both in the system place or both outside it. Something without a
  // parent cannot be moved.
  const bool isInThatTree =
      object && object->getParent() && (from == Project::Place::system) == (to == Project::Place::system);
  if (!isInThatTree) return state.fail(ProjectStatus::missing);
  PRJComposite& before = *object->getParent();
  // Under the same parent only the order changes, so walls may move there too and the type is not
  // asked again.
  const bool mayGo = &before == parent || (!isWall(*object) && parent->canContainType(object->getTypeCode()));
  if (!mayGo || parent->isSelfOrDescendantOf(*object)) return state.fail(ProjectStatus::childRefused);

  const uint32_t formerPosition = object->getSiblingPosition();
  // The position counts the children without the object: moving A of A, B, C to 3 leaves two, and
  // as 3 is more than 2, A is appended and the result is B, C, A.
  std::unique_ptr<PRJTransfObj> taken = &before == parent ? before.removeChild(*object) : release(*object);
  if (!taken) return state.fail(ProjectStatus::childRefused);
  if (!putAt(*parent, position, taken)) {
    // Has to live until the object is back at its former position, so that the failed move leaves
    // its name alone.
    const ChildNaming::KeepNames keepNames;
    putAt(before, formerPosition, taken);
    return state.fail(ProjectStatus::childRefused);
  }
  state.changed(*object);
  state.gridOutOfDate = 1;
  if (notify) tell(&ProjectObserver::objectReparented, *object, *parent);
  return 1;
}

// Replacing

PRJTransfObj* ObjectTree::convertObject(PRJTransfObj& object, uint32_t typeCode, bool tellsAdded) {
  // The serial must lead back to this very object, which shuts out the root, enclosure walls and
  // objects outside the root assembly.
  if (findRemovable(object.getSerial()) != &object) return state.fail(ProjectStatus::missing), nullptr;
  std::unique_ptr<PRJTransfObj> made;
  const auto* const block = dynamic_cast<const GOBlockWithHoles*>(&object);
  const auto* const solid = dynamic_cast<const PRJSolidCuboid*>(&object);
  if (block && typeCode == TypeCode::solidCuboid) {
    made = std::make_unique<PRJSolidCuboid>(*block, block->getRecord());
  } else if (solid && typeCode == TypeCode::blockWithHoles) {
    made = std::make_unique<GOBlockWithHoles>(*solid);
  } else {
    ObjectRecord record = object.getObjectRecord(false);
    record.typeCode = typeCode;
    made = ObjectFactory(project).make(record);
  }
  PRJTransfObj* const replacement = made ? replace(object, made) : nullptr;
  if (!replacement) return state.fail(ProjectStatus::missing), nullptr;
  if (tellsAdded) tell(&ProjectObserver::objectAdded, *replacement);
  return replacement;
}

// Null, and nothing has changed, when the parent does not take it or keeps the old one.
PRJTransfObj* ObjectTree::replace(PRJTransfObj& object, std::unique_ptr<PRJTransfObj>& next) {
  PRJComposite& parent = *object.getParent();
  // Beside the old one, so that its place in the order is kept; for a moment the parent holds
  // both.
  PRJTransfObj* const placed = parent.insertChildAfter(&object, std::move(next));
  if (!placed) return nullptr;
  std::unique_ptr<PRJTransfObj> old = takeOutAlone(object);
  if (!old) {
    next = parent.removeChild(*placed);
    return nullptr;
  }
  tell(&ProjectObserver::objectRemoved, *old);
  deleteObjectTree(std::move(old));
  return placed;
}

int ObjectTree::decomposeObject(const zynserial& serial, ObjectRecord& record, std::vector<PRJProperty*>* attributes) {
  auto* const part = findObject<GOGenericObject>(serial);
  if (!findObject(serial)) return 0;
  if (!part || !part->canDecompose()) return state.fail(ProjectStatus::unsupportedGeometry);
  PRJComposite* const parent = part->getParent();
  if (!parent || !containers.contains(parent->getTypeCode())) return state.fail(ProjectStatus::notDecomposed);
  // The last refusal before decompose, after which the project counts as modified even if no
  // assembly results.
  if (!findRemovable(serial)) return state.fail(ProjectStatus::nothingToRemove);

  // Kept now, because replace destroys the part before the type is needed again.
  const uint32_t type = part->getTypeCode();
  if (type == TypeCode::heatSink) state.gridOutOfDate = 1;
  GOGenericObject::Pieces pieces = part->decompose();
  state.modified = 1;
  if (!pieces.assembly) return state.fail(ProjectStatus::notDecomposed);
  pieces.assembly->makeNewSerial();  // or there would be two of that serial
  std::unique_ptr<PRJTransfObj> made = std::move(pieces.assembly);
  PRJTransfObj* const assembly = replace(*part, made);
  if (!assembly) return state.fail(ProjectStatus::notDecomposed);
  tell(&ProjectObserver::objectReparented, *assembly, *parent);

  ObjectRecords(project).fillGeometryRecord(record, *assembly);
  constexpr TypeSet announced{{22, 23}, {25, 27}, {32, 32}};
  // With these ranges a part of type 25 brings warning 13 and one of type 24 does not.
  if (announced.contains(type)) {
    ModelMessageSink::post(ModelMessageSink::general, ModelMessageSink::warning, 13, assembly->getName());
  }
  for (auto& attribute : pieces.attributes) {
    std::unique_ptr<PRJProperty> made(dynamic_cast<PRJProperty*>(attribute.release()));
    // With a serial that an attribute of the same type already has, a search in the library could
    // not tell the two apart, so the newcomer gets another.
    if (project.attributeLibrary.find(made->getSerial(), made->getTypeCode())) made->makeNewSerial();
    PRJProperty* const kept = project.attributeLibrary.add(std::move(made));
    if (attributes) attributes->push_back(kept);
  }
  return 1;
}

// Groups

int ObjectTree::setGroup(const zynserial& serial, GroupKind kind, const EntityRecord& group) {
  PRJTransfObj* const object = findObject(serial);
  if (!object) return state.fail(ProjectStatus::missing);
  // Tested before the group is added, or a refusal could leave a new group without members.
  if (!object->canJoin(kind)) return state.fail(ProjectStatus::notOfGroupKind);
  // A record without a name whose serial is unknown gives null, and set then takes the object out
  // of its group of this kind.
  return project.groups.set(*object, kind, project.groups.add(kind, group));
}

int ObjectTree::setObjectBlockCorrection(const zynserial& serial, const EntityRecord& group) {
  return setGroup(serial, GroupKind::blockCorrection, group);
}

int ObjectTree::setObjectHotAisle(const zynserial& serial, const EntityRecord& group) {
  return setGroup(serial, GroupKind::hotAisle, group);
}
