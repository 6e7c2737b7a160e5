/*
 * Carries out tree edits so that they can be undone: what leaves is kept detached, with its row
 * and a reference to its parent. `take` and `bringBack` are a pair; `move` wraps `moveTogether`
 * and changes blocks between plain and holed around it. Both ways use `changeForm` for blocks and
 * `leaveAttributes` for attributes that are out of reach at the new place. Parents are kept by
 * number or serial and looked up when needed, since a change of form puts another object behind
 * the same serial, and a pointer held across it refers to the one taken out.
 */
#include "project/operations/TreeChanges.h"

#include <unordered_set>
#include <utility>

#include "base/Axis.h"
#include "geometry/HoleHost.h"
#include "geometry/PRJSolidCuboid.h"
#include "model/GeometrySearch.h"
#include "model/Successor.h"
#include "model/Uses.h"
#include "project/AttributeNames.h"
#include "project/operations/AttributeAssignment.h"
#include "project/operations/ObjectRecords.h"
#include "project/operations/PartTypes.h"
#include "smartparts/GOBlockWithHoles.h"
#include "smartparts/GOWire.h"
#include "smartparts/electronics/GOComponent.h"
#include "smartparts/electronics/SmartAssembly.h"

namespace {

// Sibling positions count from 1, rows from 0.
std::size_t rowOf(const PRJTransfObj& object) { return object.getSiblingPosition() - 1; }

// Null, and nothing has changed: a wire keeps two ends, and is asked by serial.
std::unique_ptr<PRJTransfObj> release(PRJTransfObj& object) {
  PRJComposite& parent = *object.getParent();
  return dynamic_cast<const GOWire*>(&parent) ? parent.removeChild(object.getSerial()) : parent.removeChild(object);
}

// Without a row at the end, under a name that no other child has.
PRJTransfObj* put(std::unique_ptr<PRJTransfObj>& object, PRJComposite& parent, std::optional<std::size_t> row) {
  return row ? insertAtRow(parent, *row, std::move(object)) : parent.addChild(std::move(object));
}

// The walk starts at the object itself, so a smart assembly counts as being in one; null gives
// false.
bool isInSmartAssembly(const PRJTransfObj* object) {
  while (object && object->getTypeCode() != TypeCode::smartAssembly) object = object->getParent();
  return object != nullptr;
}

// Two blocks of one form. A direction counts for a plate alone, since else it is that of the holes.
bool standSame(PRJTransfObj& one, PRJTransfObj& other) {
  const int to = one.getCollapsedTo();
  return to == other.getCollapsedTo() && (to == 0 || one.getCollapseDirection() == other.getCollapseDirection()) &&
         one.getRelativeExtentBox().equals(other.getRelativeExtentBox()) &&
         one.getRelativeTransform().rotationOnly() == other.getRelativeTransform().rotationOnly();
}

// The direction of the holes is that of the block around them. 0 for anything else, also for a
// hole whose parent is no `HoleHost`.
int holeAxisOf(const PRJTransfObj& object) {
  const bool isHole = object.getTypeCode() == TypeCode::hole && dynamic_cast<const HoleHost*>(object.getParent());
  return isHole ? object.getParent()->getCollapseDirection() : 0;
}

// The transform with what the object has from its parent, taken from another one: the depth of a hole, and how high a
// component lies on its board.
Transform3D withParentsPart(const Transform3D& transform, const PRJTransfObj& object, const Transform3D& other) {
  Transform3D::Rows rows{transform.row(0), transform.row(1), transform.row(2)};
  Vector3D translation = transform.translation();
  const int along = axisToIndex(holeAxisOf(object));
  if (along >= 0) rows[along] = other.row(along);
  if (object.getParent()->getTypeCode() == TypeCode::board) translation.z = other.translation().z;
  return {rows, translation, transform.scale()};
}

// What the parent decides is set to fixed values here, so that two standings compare equal when
// just that part differs. A hole is thus recorded with collapse 0 and direction 1, whatever it has
// itself.
Standing standingOf(const PRJTransfObj& object) {
  Standing standing{withParentsPart(object.getRelativeTransform(), object, {}), object.getCollapsedTo(),
                    object.getCollapseDirection(), holeAxisOf(object)};
  if (standing.holeAxis != 0) standing.collapsedTo = 0, standing.collapseDirection = 1;
  if (const auto* const component = dynamic_cast<const GOComponent*>(&object)) {
    const ComponentRecord record = component->getRecord();
    standing.length = record.lengthX, standing.width = record.widthY;
    standing.pitchInX = record.pitchInX, standing.pitchInY = record.pitchInY;
    standing.numberInX = record.numberInX, standing.numberInY = record.numberInY;
  }
  return standing;
}

}  // namespace

// On refusal the object stays with the caller; the overload below rests on this to fill its
// `DetachedObject` again.
PRJTransfObj* TreeChanges::insert(std::unique_ptr<PRJTransfObj>& object, PRJComposite& parent, std::size_t row) {
  PRJTransfObj* const placed = insertAtRow(parent, row, std::move(object));
  if (!placed) return nullptr;
  state.removed(*placed);  // what comes puts as much out of date as what goes
  project.highestWirePointNumber.reset();
  return placed;
}

PRJTransfObj* TreeChanges::insert(DetachedObject& object, PRJComposite& parent, std::size_t row) {
  std::unique_ptr<PRJTransfObj> whole = object.release(project);
  PRJTransfObj* const placed = insert(whole, parent, row);
  if (!placed) object = DetachedObject(std::move(whole), project);
  return placed;
}

// Row, serials and solver stops are read while the object still stands in the tree, as its
// position is lost once it is out. `taken` is filled only after the parent has let go, so a
// refusal has just the stops to give back.
bool TreeChanges::take(PRJTransfObj& object, TakenObject& taken, bool closesBlocks) {
  PRJComposite& parent = *object.getParent();
  const std::size_t row = rowOf(object);
  std::vector<TakenSerial> serials = project.objects.keepSerials(object);
  std::vector<SolverControls::Stop> stops;
  for (const PRJTransfObj* const one : withContent(object)) {
    if (one->getTypeCode() == TypeCode::monitorPoint) project.solver.takeStops(*one, stops);
    if (one->getTypeCode() == TypeCode::wirePoint) project.highestWirePointNumber.reset();
  }
  std::unique_ptr<PRJTransfObj> out = release(object);
  if (!out) {
    project.solver.returnStops(stops);
    return false;
  }
  state.removed(*out);
  taken.parent = project.objects.numberOf(parent.getSerial());
  taken.row = row;
  taken.stops = std::move(stops);
  taken.serials = std::move(serials);
  taken.object = DetachedObject(std::move(out), project);
  taken.copies.takeOut(project);
  auto* const block = dynamic_cast<GOBlockWithHoles*>(&parent);
  // A wall of an enclosure keeps its form even without holes.
  const bool isLastHole = block && !block->isEnclosureWall() && block->userChildren().empty();
  if (closesBlocks && isLastHole) changeForm(*block, taken.block);
  return true;
}

// The order matters: attributes that the object may use return first, then the block gets the form
// that can take a hole, and only then the object goes in. If the parent refuses it, `taken` still
// holds the object.
PRJTransfObj* TreeChanges::bringBack(TakenObject& taken) {
  PRJTransfObj* parent = project.objects.find(project.objects.serialOf(taken.parent));
  if (!parent || !taken.object) return nullptr;
  std::exchange(taken.along, {}).bringBack(project);
  taken.copies.bringBack(project);  // which may use it
  // The old parent has left the tree here, so the pointer must move on to its successor.
  if (makesRoomFor((*taken.object).getTypeCode(), *parent)) parent = &changeForm(*parent, taken.block);
  PRJTransfObj* const placed =
      parent->asComposite() ? insert(taken.object, *parent->asComposite(), taken.row) : nullptr;
  if (!placed) return nullptr;
  taken.serials.clear();
  project.solver.returnStops(std::exchange(taken.stops, {}));
  PropertyCopies copies;
  // Attributes may have gone from the library or the assembly while the object was out. Copies
  // made for them are noted in `taken.copies`, so that the next `take` removes them again.
  leaveAttributes(*placed, copies, taken.copies);
  return placed;
}

bool TreeChanges::makesRoomFor(uint32_t type, const PRJTransfObj& parent) {
  return type == TypeCode::hole && parent.getTypeCode() == TypeCode::solidCuboid;
}

// The block must be one of the two forms: the cast to a reference throws for any other object.
std::unique_ptr<PRJTransfObj> TreeChanges::otherFormOf(const PRJTransfObj& block) {
  if (const auto* const plain = dynamic_cast<const PRJSolidCuboid*>(&block)) {
    return std::make_unique<GOBlockWithHoles>(*plain);
  }
  const auto& holed = dynamic_cast<const GOBlockWithHoles&>(block);
  auto plain = std::make_unique<PRJSolidCuboid>(holed, holed.getRecord());
  passOnFinish(*plain, holed);
  return plain;
}

// Callers must go on with the returned reference, since `block` itself is out of the tree
// afterwards. A former form that does not cover the same space is dropped when `former` is
// overwritten.
PRJTransfObj& TreeChanges::changeForm(PRJTransfObj& block, FormerBlock& former) {
  std::unique_ptr<PRJTransfObj> next = otherFormOf(block);
  if (former && standSame(*former.form, *next)) {
    std::unique_ptr<PRJTransfObj> again = former.form.release(project);
    // The kept form still has the attachments of the time when it left. They go first, so that it
    // ends up with what the block has now.
    for (const auto& [kind, face, entity] : again->attachments().getOwn()) again->attachments().detach(kind, face);
    again->setName(next->getName());
    succeed(*again, *next);
    passOnFinish(*again, *next);
    next = std::move(again);
  }
  const std::vector<TakenSerial> serials = project.objects.keepSerials(block);  // to all who know it, it is the same
  PRJComposite& parent = *block.getParent();
  const std::size_t row = rowOf(block);
  // Braces evaluate from left to right, so the serial is read before the block is removed.
  former = {project.objects.numberOf(block.getSerial()), DetachedObject(parent.removeChild(block), project)};
  PRJTransfObj* const placed = insert(next, parent, row);
  // If the parent refuses the new form, the old one returns to its row, and `former` is left
  // without a form.
  return placed ? *placed : *insert(former.form, parent, row);
}

// A block that has been deleted since is not found, and nothing happens. After a change `former`
// holds the form just given up, so a second call can turn the block back.
void TreeChanges::returnForm(FormerBlock& former) {
  PRJTransfObj* const block = former ? project.objects.find(project.objects.serialOf(former.block)) : nullptr;
  if (!block || block->getTypeCode() == (*former.form).getTypeCode()) return;
  if (!block->asComposite() || block->asComposite()->userChildren().empty()) changeForm(*block, former);
}

// `holeAxis` is compared first because a standing recorded for holes along one axis does not fit a
// block whose holes run along another.
void TreeChanges::standAgain(PRJTransfObj& object, const Standing& standing) {
  const auto& [transform, to, direction, holeAxis, length, width, pitchInX, pitchInY, numberInX, numberInY] = standing;
  if (holeAxis != holeAxisOf(object)) return;
  if (object.getTypeCode() == TypeCode::component) {
    PartRecord record;
    // The present record is read first, so that fields beyond the six restored ones keep their
    // values.
    ObjectRecords(project).getSmartPartRecord(record, object);
    auto component = record.get<ComponentRecord>();
    component.lengthX = length, component.widthY = width;
    component.pitchInX = pitchInX, component.pitchInY = pitchInY;
    component.numberInX = numberInX, component.numberInY = numberInY;
    record.set(component);
    findPartType(record.type)->set(object, record, AttributeAssignment(project).references(&object));
  }
  const bool isCollapsedSo = object.getCollapsedTo() == to && object.getCollapseDirection() == direction;
  // Holes are passed over: their standing holds the fixed values from `standingOf`, not a real
  // collapse.
  if (!isCollapsedSo && holeAxis == 0) object.setCollapse(to, direction);
  // What the parent decides is taken from the object as it stands now, so a hole keeps the fit to
  // its present block.
  object.setRelativeTransform(withParentsPart(transform, object, object.getRelativeTransform()));
}

// The map leads from the attribute in use to the one it replaced: with {7: 3}, an object that uses
// number 7 gets number 3 again. An attribute without an entry answers null.
void TreeChanges::hangAgain(PRJTransfObj& object, const ReplacedAttributes& attributes) {
  if (attributes.empty()) return;
  const FindAttribute find = AttributeAssignment(project).references(&object);
  replaceAttributes(object, [&](Interface::IProperty& present) -> Interface::IProperty* {
    const auto former = attributes.find(project.objects.numberOf(present.entity().getSerial()));
    if (former == attributes.end()) return nullptr;
    EntityRecord identity;
    identity.serial = project.objects.serialOf(former->second);
    return find(identity, present.getTypeCode());
  });
}

ReplacedAttributes TreeChanges::leaveAttributes(PRJTransfObj& object, PropertyCopies& copies, Companions& made) {
  // Compares addresses, not just serials: another attribute that is found under the same serial
  // does not count as this one.
  const auto isWithinReach = [this](const PRJProperty& attribute, const PRJTransfObj& place) {
    const uint32_t type = attribute.getTypeCode();
    return project.attributeLibrary.find(attribute.getSerial(), type) == &attribute ||
           AttributeAssignment::findSmartAssemblyAttribute(attribute.getIdentity(), place, type) == &attribute;
  };
  std::vector<PRJProperty*> left;
  std::unordered_set<const PRJEntity*> seen;
  const auto look = [&](PRJEntity& holder, const PRJTransfObj& place) {
    for (PRJEntity* const used : usesOf(holder)) {
      auto* const attribute = dynamic_cast<PRJProperty*>(used);
      if (!attribute || !AttributeList::isListed(*attribute) || !seen.insert(attribute).second) continue;
      isWithinReach(*attribute, place) ? copies.keep(*attribute) : left.push_back(attribute);
    }
  };
  for (PRJTransfObj* const one : withContent(object)) {
    for (PRJEntity* const holder : attachmentHoldersOf(*one)) look(*holder, *one);
  }
  if (left.empty()) return {};  // or parts would be built anew for nothing

  // `look` appends to `left` during this loop, so it must run by index and ask for the size each
  // time; iterators would become invalid. Attributes used by attributes are found this way to any
  // depth, and `seen` ends cycles.
  for (std::size_t i = 0; i < left.size(); ++i) look(*left[i], object);  // and what hangs on them
  for (PRJProperty* const attribute : left) copies.copyOf(*attribute);
  const auto standInFor = [&](Interface::IProperty& present) {
    return copies.find(present.getTypeCode(), present.entity().getSerial());
  };
  replaceAttributes(object, standInFor);
  for (auto& copy : copies.take()) {
    tell(&ProjectObserver::attributeAdded, *addNew(project.attributeLibrary, asAttribute(std::move(copy))));
  }
  ReplacedAttributes replaced;
  for (PRJProperty* const attribute : left) {
    const unsigned copy = project.objects.numberOf(standInFor(*attribute)->entity().getSerial());
    // The key is the copy and the value its original, as `hangAgain` reads it.
    replaced.emplace(copy, project.objects.numberOf(attribute->getSerial()));
    made.all.insert(copy);
  }
  return replaced;
}

// On the way back, blocks make way for their holes first, and are plain again after these have gone.
std::vector<ObjectPlace> TreeChanges::move(const std::vector<ObjectPlace>& places, Companions& made) {
  std::vector<FormerBlock> plain(places.size());
  for (std::size_t i = 0; i < places.size(); ++i) {
    PRJTransfObj& parent = *project.objects.find(places[i].parent);
    const uint32_t type = project.objects.find(places[i].object)->getTypeCode();
    // Looked up anew for each place, as an earlier turn may have replaced the parent. If two holes
    // go to one plain block, the first changes it and keeps its plain form; the second finds it
    // holed and keeps none.
    if (makesRoomFor(type, parent)) changeForm(parent, plain[i]);
  }
  std::vector<ObjectPlace> before = moveTogether(places, made);
  for (std::size_t i = 0; i < places.size(); ++i) {
    if (before.empty()) {
      returnForm(plain[i]);
    } else {
      // The plain form goes with the way back. `returnForm` on the line below acts when this move
      // is itself a way back, and leaves blocks that still have holes.
      before[i].back->block = std::move(plain[i]);
      if (places[i].back) returnForm(places[i].back->block);
    }
  }
  return before;
}

// Works in three steps: all objects out, all in at their new places, then attributes and marks.
// The last step waits until no parent can refuse any more, so that a failure has only positions to
// restore.
std::vector<ObjectPlace> TreeChanges::moveTogether(const std::vector<ObjectPlace>& places, Companions& made) {
  const ObjectRegistry::Moving moving(project.objects);
  std::vector<ObjectPlace> before;
  std::vector<std::unique_ptr<PRJTransfObj>> outside;
  std::vector<PRJTransfObj*> objects;
  before.reserve(places.size()), outside.reserve(places.size()), objects.reserve(places.size());
  for (const ObjectPlace& place : places) {
    PRJTransfObj& object = *project.objects.find(place.object);
    PRJComposite& parent = *object.getParent();
    // Rows are read after the earlier objects have left, so they hold only when restored from last
    // to first. Of A, B, C, taking A and B records row 0 twice; putting back B at 0 and then A at
    // 0 gives A, B, C again.
    const std::size_t row = rowOf(object);
    auto back = std::make_shared<MovedObject>(MovedObject{standingOf(object), {}});
    // Within one parent the object is removed directly, past the rule that a wire keeps two ends,
    // since the same parent is to get it back.
    auto out = parent.hasSerial(place.parent) ? parent.removeChild(object) : release(object);
    if (!out) break;
    before.push_back({place.object, parent.getSerial(), row, std::move(back)});
    objects.push_back(outside.emplace_back(std::move(out)).get());
  }
  const auto place = [&](std::size_t i, const ObjectPlace& at) {
    PRJTransfObj* const placed = put(outside[i], *project.objects.find(at.parent)->asComposite(), at.row);
    // True in two cases: when a failed move is rolled back, where `at` is the entry of `before`
    // itself, and on a way back where the object still stands as the former move left it.
    const bool isReturning = at.back && (at.back == before[i].back || at.back->after == before[i].back->before);
    if (placed && isReturning) standAgain(*placed, at.back->before);  // else others have changed it since
    return placed != nullptr;
  };
  const bool areAllOut = outside.size() == places.size();
  // Counts the objects still outside. When a parent refuses, entry `left - 1` is the refused one,
  // and those from `left` on are already in place.
  std::size_t left = outside.size();
  while (areAllOut && left > 0 && place(left - 1, places[left - 1])) --left;
  if (areAllOut && left == 0) {
    std::map<const PRJTransfObj*, PropertyCopies> copies;  // by the new parent
    for (std::size_t i = 0; i < objects.size(); ++i) {
      PRJTransfObj& object = *objects[i];
      ReplacedAttributes& back = before[i].back->attributes;
      if (places[i].back) {
        hangAgain(object, places[i].back->attributes);
        // The pairs are turned round for the next way back: {7: 3} is kept as {3: 7}.
        for (const auto& [now, former] : places[i].back->attributes) back.emplace(former, now);
      }
      if (isInSmartAssembly(project.objects.find(before[i].parent))) {
        // Objects with the same new parent share one set of copies.
        back.merge(leaveAttributes(object, copies[object.getParent()], made));
      }
      before[i].back->after = standingOf(object);
      state.removed(object);  // it puts as much out of date as one that goes
    }
    return before;
  }

  // What was already placed comes out again first, because the old rows hold only with all of
  // these objects outside. If one could not be taken out, none has been placed yet.
  for (std::size_t i = left; areAllOut && i < places.size(); ++i) {
    outside[i] = objects[i]->getParent()->removeChild(*objects[i]);
  }
  for (std::size_t i = outside.size(); i-- > 0;) place(i, before[i]);
  return {};
}

// The parent of `part` must stand in the model and be able to have children. `attributes`, if
// given, gets pointers to what the library now holds.
PRJTransfObj* TreeChanges::insertPieces(GOGenericObject::Pieces& pieces, const TakenObject& part,
                                        std::vector<PRJProperty*>* attributes) {
  for (auto& attribute : pieces.attributes) {
    PRJProperty* const added = addNew(project.attributeLibrary, asAttribute(std::move(attribute)));
    if (attributes) attributes->push_back(added);
  }
  pieces.assembly->makeNewSerial();  // or there would be two of that serial, once the part returns
  std::unique_ptr<PRJTransfObj> assembly = std::move(pieces.assembly);
  return insert(assembly, *project.objects.find(project.objects.serialOf(part.parent))->asComposite(), part.row);
}
