/*
 * Deletes, moves, converts and takes apart objects in the tree of a project, and puts them into
 * groups. `TreeChanges` does the structural work; the methods here check beforehand whether the
 * object may go, then mark the project and tell the observer. What has been taken out belongs to a
 * `TakenObject` until it is released, to the caller or to `deleteObjectTree`, which also clears
 * groups that are no longer used. Where a removal is told, the object still exists at that moment,
 * so deletion has to come last.
 */
#include "project/operations/ObjectTree.h"

#include <algorithm>
#include <iterator>

#include "attributes/PRJProperty.h"
#include "base/ModelMessageSink.h"
#include "model/GeometrySearch.h"
#include "project/operations/ObjectFactory.h"
#include "project/operations/ObjectRecords.h"
#include "project/operations/TreeChanges.h"
#include "smartparts/GOBlockWithHoles.h"

namespace {

// Relies on `groupKeys` having one entry for each kind, in that its length is the number of kinds
// tried.
bool isInGroup(const PRJTransfObj& object) {
  for (std::size_t kind = 0; kind < std::size(groupKeys); ++kind) {
    if (object.getGroup(static_cast<GroupKind>(kind))) return true;
  }
  return false;
}

}  // namespace

// Deleting

PRJTransfObj* ObjectTree::findRemovable(const zynserial& serial) const {
  // Only content of the Root Assembly can be removed: the assembly itself, walls, and objects that
  // hang elsewhere or nowhere give null.
  PRJTransfObj* const object = project.objects.find(serial);
  const PRJAssembly* const root = project.geometricModel.getRootAssembly();
  const bool isContent = object && root && object != root && object->isSelfOrDescendantOf(*root);
  return isContent && !isWall(*object) ? object : nullptr;
}

// Null, and nothing has changed, when its parent keeps it.
std::unique_ptr<PRJTransfObj> ObjectTree::takeOut(PRJTransfObj& object) {
  TakenObject taken;
  // Noted before the taking, because that may put another form of the block in the parent's place.
  // The serial still finds the one that stands there afterwards, while a pointer to the old parent
  // would not.
  const ZYNSerial parent = object.getParent()->getSerial();
  if (!TreeChanges(project).take(object, taken)) return nullptr;
  state.gridOutOfDate = 1;
  // For the observer the block has been exchanged: the old form goes and the one now in the tree
  // comes.
  if (taken.block) {
    tell(&ProjectObserver::objectRemoved, *taken.block.form);
    tell(&ProjectObserver::objectAdded, *project.objects.find(parent));
  }
  return taken.object.release(project);
}

int ObjectTree::deleteObject(const zynserial& serial) {
  PRJTransfObj* const object = findRemovable(serial);
  if (!object) return state.fail(ProjectStatus::missing);
  // Has to be told before `takeOut`, as long as the hole still has its parent.
  if (object->getTypeCode() == TypeCode::hole) tell(&ProjectObserver::objectChanging, *object->getParent());
  std::unique_ptr<PRJTransfObj> taken = takeOut(*object);
  if (!taken) return state.fail(ProjectStatus::missing);
  tell(&ProjectObserver::objectRemoved, *taken);
  return deleteObjectTree(std::move(taken));
}

std::unique_ptr<PRJTransfObj> ObjectTree::removeObject(const zynserial& serial) {
  const PRJAssembly* const root = project.geometricModel.getRootAssembly();
  // Only explains the null that follows, since `findRemovable` does not accept the root either.
  if (root && root->hasSerial(serial)) state.status = ProjectStatus::rootAssembly;
  PRJTransfObj* const object = findRemovable(serial);
  return object ? takeOut(*object) : nullptr;
}

int ObjectTree::deleteObjectTree(std::unique_ptr<PRJTransfObj> object) {
  if (!object) return state.fail(ProjectStatus::missing);
  // Asked of the object and all its content before they are deleted, for afterwards nobody could
  // tell. The groups are searched for unused ones only if one was in use here.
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
  // Positions count from 1, so 0 is refused and not taken as the first place.
  if (position == 0) return state.fail(ProjectStatus::positionZero);
  PRJTransfObj* const found = findObject(parentSerial);
  if (!found) return 0;
  PRJComposite* const parent = found->asComposite();
  if (!parent) return state.fail(ProjectStatus::cannotContain);

  PRJTransfObj* const object = project.objects.find(serial);
  Project::Place from, to;
  project.findEntity(serial, &from);
  project.findEntity(parentSerial, &to);
  // Both must be in the system or both outside it. An object without a parent cannot be moved
  // either, which also makes the dereference below valid.
  const bool isInThatTree =
      object && object->getParent() && (from == Project::Place::system) == (to == Project::Place::system);
  if (!isInThatTree) return state.fail(ProjectStatus::missing);
  PRJComposite& before = *object->getParent();
  // Within the same parent only the order changes, so the type is not checked again.
  const bool mayGo = !isWall(*object) && (&before == parent || parent->canContainType(object->getTypeCode()));
  // Keeps an object from being put into itself or its own content, which would cut a ring off the
  // tree.
  if (!mayGo || parent->isSelfOrDescendantOf(*object)) return state.fail(ProjectStatus::childRefused);

  std::optional<std::size_t> row;
  // Without a row the object goes to the end. Under a new parent with 3 children, position 3 gives
  // row 2 and position 4 none. Under its own parent with 3 children only 2 others count, so
  // position 3 already means the end.
  if (position <= parent->userChildren().size() - (&before == parent ? 1 : 0)) row = position - 1;
  Companions copies;  // of attributes, which stay
  const bool isDone = !TreeChanges(project).move({{object->getSerial(), parent->getSerial(), row}}, copies).empty();
  if (!isDone) return state.fail(ProjectStatus::childRefused);
  state.gridOutOfDate = 1;
  if (notify) tell(&ProjectObserver::objectReparented, *object, *parent);
  return 1;
}

// Replacing

PRJTransfObj* ObjectTree::convertObject(PRJTransfObj& object, uint32_t typeCode, bool tellsAdded) {
  if (findRemovable(object.getSerial()) != &object) return state.fail(ProjectStatus::missing), nullptr;
  std::unique_ptr<PRJTransfObj> made;
  const uint32_t present = object.getTypeCode();
  // Between these two forms of a block the conversion has its own way. Any other type is made from
  // the ObjectRecord alone, so values of a part record are not carried over.
  if ((present == TypeCode::solidCuboid && typeCode == TypeCode::blockWithHoles) ||
      (present == TypeCode::blockWithHoles && typeCode == TypeCode::solidCuboid)) {
    made = TreeChanges::otherFormOf(object);
  } else {
    // Read in the parent's coordinates, whatever the project uses, as the replacement will stand
    // under the same parent.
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
  TreeChanges changes(project);
  PRJComposite& parent = *object.getParent();
  TakenObject old;
  if (!changes.take(object, old, false)) return nullptr;
  // The new object gets the row of the old one, which must therefore be out of the tree first. If
  // the parent refuses, the old one is brought back.
  PRJTransfObj* const placed = changes.insert(next, parent, old.row);
  if (!placed) {
    changes.bringBack(old);
    return nullptr;
  }
  // Told once the replacement is in place, and before `convertObject` announces that one.
  tell(&ProjectObserver::objectRemoved, *old.object);
  deleteObjectTree(old.object.release(project));
  return placed;
}

int ObjectTree::decomposeObject(const zynserial& serial, ObjectRecord& record, std::vector<PRJProperty*>* attributes) {
  auto* const part = findObject<GOGenericObject>(serial);
  // Separates a serial that finds nothing from an object of another class, which gets its own
  // status below.
  if (!findObject(serial)) return 0;
  if (!part || !part->canDecompose()) return state.fail(ProjectStatus::unsupportedGeometry);
  PRJComposite* const parent = part->getParent();
  if (!parent || !containers.contains(parent->getTypeCode())) return state.fail(ProjectStatus::notDecomposed);
  if (!findRemovable(serial)) return state.fail(ProjectStatus::nothingToRemove);

  // Read now because the part is deleted before the type is needed for the last time.
  const uint32_t type = part->getTypeCode();
  if (type == TypeCode::heatSink) state.gridOutOfDate = 1;
  GOGenericObject::Pieces pieces = part->decompose();
  state.modified = 1;
  // Checked before the part is taken out: if the parent cannot hold the assembly, the part stays
  // and the pieces are dropped.
  const bool canStandThere = pieces.assembly && parent->canContainType(pieces.assembly->getTypeCode());
  TreeChanges changes(project);
  TakenObject old;
  if (!canStandThere || !changes.take(*part, old, false)) return state.fail(ProjectStatus::notDecomposed);
  // The part is already out of the tree, but `old` still owns it, so it can be told and deleted
  // after its pieces have moved in.
  PRJTransfObj* const assembly = changes.insertPieces(pieces, old, attributes);
  tell(&ProjectObserver::objectRemoved, *old.object);
  deleteObjectTree(old.object.release(project));
  tell(&ProjectObserver::objectReparented, *assembly, *parent);

  ObjectRecords(project).fillGeometryRecord(record, *assembly);
  constexpr TypeSet announced = typesWith(toldWhenApart);
  if (announced.contains(type)) {
    ModelMessageSink::post(ModelMessageSink::general, ModelMessageSink::warning, 13, assembly->getName());
  }
  return 1;
}

// Groups

int ObjectTree::setGroup(const zynserial& serial, GroupKind kind, const EntityRecord& group) {
  PRJTransfObj* const object = findObject(serial);
  if (!object) return state.fail(ProjectStatus::missing);
  // Tested before `add`, so that an object that cannot join does not cause a new group to be made.
  if (!object->canJoin(kind)) return state.fail(ProjectStatus::notOfGroupKind);
  return project.groups.set(*object, kind, project.groups.add(kind, group));
}

int ObjectTree::setObjectBlockCorrection(const zynserial& serial, const EntityRecord& group) {
  return setGroup(serial, GroupKind::blockCorrection, group);
}

int ObjectTree::setObjectHotAisle(const zynserial& serial, const EntityRecord& group) {
  return setGroup(serial, GroupKind::hotAisle, group);
}
