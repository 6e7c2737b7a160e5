#include "project/operations/TreeChanges.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

#include "geometry/PRJSolidCuboid.h"
#include "model/GeometrySearch.h"
#include "model/Successor.h"
#include "project/operations/AttributeAssignment.h"
#include "project/operations/ObjectRecords.h"
#include "project/operations/PartTypes.h"
#include "smartparts/GOBlockWithHoles.h"
#include "smartparts/GOWire.h"
#include "smartparts/electronics/SmartAssembly.h"

namespace {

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

bool isInSmartAssembly(const PRJTransfObj* object) {
  while (object && object->getTypeCode() != TypeCode::smartAssembly) object = object->getParent();
  return object != nullptr;
}

std::unique_ptr<PRJProperty> asAttribute(std::unique_ptr<Interface::IProperty> made) {
  return std::unique_ptr<PRJProperty>(dynamic_cast<PRJProperty*>(made.release()));
}

}  // namespace

PRJTransfObj* TreeChanges::insert(std::unique_ptr<PRJTransfObj>& object, PRJComposite& parent, std::size_t row) {
  PRJTransfObj* const placed = insertAtRow(parent, row, std::move(object));
  if (placed) state.removed(*placed);  // what comes puts as much out of date as what goes
  return placed;
}

PRJTransfObj* TreeChanges::insert(DetachedObject& object, PRJComposite& parent, std::size_t row) {
  std::unique_ptr<PRJTransfObj> whole = object.release(project);
  PRJTransfObj* const placed = insert(whole, parent, row);
  if (!placed) object = DetachedObject(std::move(whole), project);
  return placed;
}

bool TreeChanges::take(PRJTransfObj& object, TakenObject& taken, bool closesBlocks) {
  PRJComposite& parent = *object.getParent();
  const std::size_t row = rowOf(object);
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
  taken.parent = parent.getSerial();
  taken.row = row;
  taken.stops = std::move(stops);
  taken.serials = project.objects.keepSerials(*out);
  taken.object = DetachedObject(std::move(out), project);
  auto* const block = dynamic_cast<GOBlockWithHoles*>(&parent);
  if (closesBlocks && block && !block->isEnclosureWall() && block->userChildren().empty()) {
    if (!taken.block) taken.block = otherFormOf(*block);
    exchange(*block, taken.block);
  }
  return true;
}

PRJTransfObj* TreeChanges::bringBack(TakenObject& taken) {
  PRJTransfObj* parent = project.objects.find(taken.parent);
  if (!parent || !taken.object) return nullptr;
  if (makesRoomFor((*taken.object).getTypeCode(), *parent)) {
    makeRoom(*parent, taken.block);
    parent = project.objects.find(taken.parent);
  }
  PRJTransfObj* const placed =
      parent->asComposite() ? insert(taken.object, *parent->asComposite(), taken.row) : nullptr;
  if (!placed) return nullptr;
  taken.serials.clear();
  project.solver.returnStops(std::exchange(taken.stops, {}));
  PropertyCopies copies;
  leaveAttributes(*placed, copies);  // where its parent stands elsewhere by now
  return placed;
}

bool TreeChanges::exchange(PRJTransfObj& present, DetachedObject& other) {
  PRJComposite& parent = *present.getParent();
  const std::size_t row = rowOf(present);
  DetachedObject before(parent.removeChild(present), project);
  const bool isDone = insert(other, parent, row);
  isDone ? std::swap(other, before) : static_cast<void>(insert(before, parent, row));
  return isDone;
}

bool TreeChanges::makesRoomFor(uint32_t type, const PRJTransfObj& parent) {
  return type == TypeCode::hole && parent.getTypeCode() == TypeCode::solidCuboid;
}

void TreeChanges::makeRoom(PRJTransfObj& plainBlock, DetachedObject& other) {
  if (!other || (*other).getTypeCode() != TypeCode::blockWithHoles) other = otherFormOf(plainBlock);
  exchange(plainBlock, other);
}

DetachedObject TreeChanges::otherFormOf(const PRJTransfObj& block) const {
  if (const auto* const plain = dynamic_cast<const PRJSolidCuboid*>(&block)) {
    return {std::make_unique<GOBlockWithHoles>(*plain), project};
  }
  const auto& holed = dynamic_cast<const GOBlockWithHoles&>(block);
  auto plain = std::make_unique<PRJSolidCuboid>(holed, holed.getRecord());
  passOnFinish(*plain, holed);
  return {std::move(plain), project};
}

std::shared_ptr<Standing> TreeChanges::standingOf(PRJTransfObj& object) const {
  auto standing = std::make_shared<Standing>(
      Standing{object.getRelativeTransform(), object.getCollapsedTo(), object.getCollapseDirection(), nullptr});
  if (object.getTypeCode() == TypeCode::component) {
    auto record = std::make_shared<PartRecord>();
    ObjectRecords(project).getSmartPartRecord(*record, object);
    standing->component = std::move(record);
  }
  return standing;
}

void TreeChanges::standAgain(PRJTransfObj& object, const Standing& standing) {
  const auto& [transform, to, direction, component, attributes] = standing;
  if (component) {
    findPartType(component->type)->set(object, *component, AttributeAssignment(project).references(&object));
  }
  if (object.getCollapsedTo() != to || object.getCollapseDirection() != direction) object.setCollapse(to, direction);
  object.setRelativeTransform(transform);
}

void TreeChanges::hangAgain(PRJTransfObj& object, const ReplacedAttributes& attributes) {
  if (attributes.empty()) return;
  const FindAttribute find = AttributeAssignment(project).references(&object);
  replaceAttributes(object, [&](Interface::IProperty& present) -> Interface::IProperty* {
    const auto former = attributes.find(present.entity().getSerial());
    if (former == attributes.end()) return nullptr;
    EntityRecord identity;
    identity.serial = former->second;
    return find(identity, present.getTypeCode());
  });
}

ReplacedAttributes TreeChanges::leaveAttributes(PRJTransfObj& object, PropertyCopies& copies) {
  const auto isWithinReach = [this](const PRJProperty& attribute, const PRJTransfObj& place) {
    const uint32_t type = attribute.getTypeCode();
    return project.attributeLibrary.find(attribute.getSerial(), type) == &attribute ||
           AttributeAssignment::findSmartAssemblyAttribute(attribute.getIdentity(), place, type) == &attribute;
  };
  std::vector<PRJProperty*> left;
  std::unordered_set<const PRJEntity*> seen;
  const auto look = [&](const PRJEntity& holder, const PRJTransfObj& place) {
    for (const auto& attached : holder.attachments().getOwn()) {
      auto* const attribute = dynamic_cast<PRJProperty*>(attached.entity);
      if (!attribute || !AttributeList::isListed(*attribute) || !seen.insert(attribute).second) continue;
      isWithinReach(*attribute, place) ? copies.keep(*attribute) : left.push_back(attribute);
    }
  };
  for (PRJTransfObj* const one : withContent(object)) {
    for (const PRJEntity* const holder : attachmentHoldersOf(*one)) look(*holder, *one);
  }
  if (left.empty()) return {};  // or parts would be built anew for nothing

  for (std::size_t i = 0; i < left.size(); ++i) look(*left[i], object);  // and what hangs on them
  for (PRJProperty* const attribute : left) copies.copyOf(*attribute);
  const auto standInFor = [&](Interface::IProperty& present) {
    return copies.find(present.getTypeCode(), present.entity().getSerial());
  };
  replaceAttributes(object, standInFor);
  for (auto& copy : copies.take()) {
    tell(&ProjectObserver::attributeAdded, *project.attributeLibrary.add(asAttribute(std::move(copy))));
  }
  ReplacedAttributes replaced;
  for (PRJProperty* const attribute : left) {
    replaced.emplace(standInFor(*attribute)->entity().getSerial(), attribute->getSerial());
  }
  return replaced;
}

std::vector<ObjectPlace> TreeChanges::move(const std::vector<ObjectPlace>& places) {
  const ObjectRegistry::Moving moving(project.objects);
  std::vector<ObjectPlace> before;
  std::vector<std::unique_ptr<PRJTransfObj>> outside;
  std::vector<PRJTransfObj*> objects;
  before.reserve(places.size()), outside.reserve(places.size()), objects.reserve(places.size());
  for (const ObjectPlace& place : places) {
    PRJTransfObj& object = *project.objects.find(place.object);
    PRJComposite& parent = *object.getParent();
    const std::size_t row = rowOf(object);
    std::shared_ptr<Standing> standing = standingOf(object);
    auto out = parent.hasSerial(place.parent) ? parent.removeChild(object) : release(object);
    if (!out) break;
    before.push_back({place.object, parent.getSerial(), row, std::move(standing)});
    objects.push_back(outside.emplace_back(std::move(out)).get());
  }
  const auto place = [&](std::size_t i, const ObjectPlace& at) {
    PRJTransfObj* const placed = put(outside[i], *project.objects.find(at.parent)->asComposite(), at.row);
    if (placed && at.standing) standAgain(*placed, *at.standing);
    return placed != nullptr;
  };
  const bool areAllOut = outside.size() == places.size();
  std::size_t left = outside.size();
  while (areAllOut && left > 0 && place(left - 1, places[left - 1])) --left;
  if (areAllOut && left == 0) {
    std::map<const PRJTransfObj*, PropertyCopies> copies;  // by the new parent
    for (std::size_t i = 0; i < objects.size(); ++i) {
      PRJTransfObj& object = *objects[i];
      ReplacedAttributes& back = before[i].standing->attributes;
      if (places[i].standing) {
        hangAgain(object, places[i].standing->attributes);
        for (const auto& [now, former] : places[i].standing->attributes) back.emplace(former, now);
      }
      if (isInSmartAssembly(project.objects.find(before[i].parent))) {
        back.merge(leaveAttributes(object, copies[object.getParent()]));
      }
      state.changed(object);
    }
    return before;
  }

  for (std::size_t i = left; areAllOut && i < places.size(); ++i) {
    outside[i] = objects[i]->getParent()->removeChild(*objects[i]);
  }
  for (std::size_t i = outside.size(); i-- > 0;) place(i, before[i]);
  return {};
}

PRJTransfObj* TreeChanges::insertPieces(GOGenericObject::Pieces& pieces, const TakenObject& part,
                                        std::vector<PRJProperty*>& attributes) {
  for (auto& attribute : pieces.attributes) {
    attributes.push_back(project.attributeLibrary.add(asAttribute(std::move(attribute))));
  }
  pieces.assembly->makeNewSerial();  // or there would be two of that serial, once the part returns
  std::unique_ptr<PRJTransfObj> assembly = std::move(pieces.assembly);
  return insert(assembly, *project.objects.find(part.parent)->asComposite(), part.row);
}
