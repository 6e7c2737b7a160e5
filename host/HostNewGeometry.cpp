// How the geometry manager makes new geometry: of which types, where it can stand, and how large it was drawn.
#include <algorithm>
#include <cmath>
#include <optional>

#include "HostGeometryManager.h"
#include "HostResolver.h"
#include "base/NearlyEqual.h"
#include "data/ChosenUnits.h"
#include "data/Lengths.h"
#include "project/operations/GeometryTypes.h"
#include "project/operations/ObjectFactory.h"
#include "smartparts/GOBlockWithHoles.h"
#include "smartparts/OwnSize.h"
#include "zynscript/Command.h"

using zynguinodes::GuiNodeId;
using zynscript::note;

namespace {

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

// False, with a note: a type that is made from a file comes without one, or any other with one.
bool isMadeFrom(const std::string& file, const GeometryType& type) {
  const bool needsFile = type.makeFromFile != nullptr;
  // Passes when exactly one of the two holds: the file is empty, or the type needs one. An empty
  // name for a type that needs a file makes both true, and a name for a type that needs none makes
  // both false.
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
    // Codes 1 to 3 are the axes in their positive direction and 4 to 6 the same axes reversed: 5
    // gives (5 - 1) % 3 + 1 = 2, reversed. Other codes leave the axis at 0, which the users of
    // this type take as no direction.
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
  // The three axis numbers add up to 6, so the subtraction leaves the axis that is neither. From 3
  // to 1 that is axis 2, turned by 90 degrees because 1 follows 3 in the cycle; the opposite sense
  // makes it -90.
  return Transform3D::makeRotation(6 - wanted.axis - axis, isNext != isOpposite ? 90 : -90);
}

// What is flat stands at the back of the box, since it gets a thickness towards its front.
void placeAsDrawn(PRJTransfObj& object, const Vector3D& position, const Vector3D& size, const Facing& facing,
                  const Project& project) {
  const Vector3D taken = object.getGlobalExtentSize();
  if (object.asComposite() && taken == Vector3D() && size != Vector3D()) {
    note(quoted(object) + " has no size of its own: it is as large as what stands in it");
  }
  Vector3D corner = position;
  bool isAsDrawn = true;
  for (int i = 0; i < 3; ++i) {
    const bool isFlat = nearlyZero(taken[i]);
    const bool isAcross = indexToAxis(i) == facing.axis && facesSomewhere(object.getTypeCode());
    // The back of something that faces in the negative direction is the far side of the box. Drawn
    // at 2 with a size of 10 along that axis, it stands at 12; facing the other way, it stays at
    // 2.
    if (isFlat && isAcross && facing.isReversed) corner[i] += size[i];
    constexpr double rounding = 1e-5;
    // A flat axis is left out, since it has no extent to compare. Elsewhere the tolerance grows
    // with the drawn size, so a size of 2 may be missed by 0.00002 without a note.
    isAsDrawn = isAsDrawn && (isFlat || std::abs(taken[i] - size[i]) <= rounding * size[i]);
  }
  object.setGlobalPosition(corner);
  if (!isAsDrawn) note(quoted(object) + " has another size than drawn: " + shownSize(taken, project));
}

}  // namespace

// Prefers a place inside the source, behind its last child, and otherwise takes the one right
// behind the source among its siblings. Sibling positions count from 1 and rows from 0, so a
// source on row 2 has position 3, which is the row for the newcomer. The parent is null where
// neither place takes the type, and canStandAt tests for that.
HostGeometryManager::NewPlace HostGeometryManager::placeAt(PRJTransfObj& source, uint32_t type) {
  PRJComposite* const inside = source.canContainType(type) ? source.asComposite() : nullptr;
  if (inside) return {inside, inside->userChildren().size()};
  PRJComposite* const around = source.getTypeCode() == TypeCode::overallDomain ? nullptr : source.getParent();
  return {around && around->canContainType(type) ? around : nullptr, source.getSiblingPosition()};
}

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
    // What can be contained is asked of an object and not of a type, so a sample is made for the
    // question and dropped after it. It is made without a file, hence the test above.
    const std::unique_ptr<PRJTransfObj> sample = make(row);
    const bool isContainer = sample->asComposite() && sample->canContainType(type.typeCode);
    // The comparison is with the last name kept, so it relies on rows that share a name following
    // each other in the table.
    if (!places.empty() && places.back() == nameOf(row)) continue;  // two rows can share their name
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
  // The size has to be in the record before the object is made from it, because dragCreateNode
  // counts on parts being fitted to that size.
  if (size) record.size = *size;
  std::unique_ptr<PRJTransfObj> made = type.make(record);
  zyndata::beginWithChosenUnits(*made, type, nodes_.getResolver());
  return made;
}

std::vector<std::unique_ptr<PRJTransfObj>> HostGeometryManager::make(const GeometryType& type, const std::string& file,
                                                                     std::size_t count) {
  std::vector<std::unique_ptr<PRJTransfObj>> made;
  try {
    // Without a file, each round makes a fresh object. With one, the first round reads the file
    // and the later ones clone its result, so three objects mean one reading and two clones.
    while (made.size() < count) {
      if (file.empty()) {
        made.push_back(make(type));
      } else if (made.empty()) {
        ObjectRecord record;
        initGeometryRecord(record, type.typeCode, type.defaultName, nullptr, &project_.getUnitSettings());
        made.push_back(type.makeFromFile(record, file, project_.projectDirectory));
        zyndata::beginWithChosenUnits(*made.back(), type, nodes_.getResolver());
        const ZYNDoubleBox box = made.back()->computeGlobalBoundingBox();
        if (box.isFlat())
          note(quoted(*made.back()) + " has no body: by its file it is " + shownSize(box.size(), project_));
      } else {
        made.push_back(made.front()->clone());
      }
    }
  } catch (const std::exception& error) {
    note(zynscript::shownPath(error.what()));
    // After an error the list goes back empty, even if some objects were finished, and createNodes
    // sees from the count that it has to stop.
    made.clear();
  }
  return made;
}

// Puts an object into the tree where placeAt says and returns its new id. The parent is used
// without a test, so a place has to be certain before the call: through canStandAt, or through a
// change of form of the source.
GuiNodeId HostGeometryManager::place(std::unique_ptr<PRJTransfObj> made, PRJTransfObj& source) {
  const auto [parent, row] = placeAt(source, made->getTypeCode());
  // The name is settled while the object is still outside. Once it stood in the parent,
  // makeNameFree would find the object itself among the children of that name.
  nodes_.makeNameFree(*made, *parent);
  // Has to exist before furnish runs, so that what is made there is among the newcomers that
  // insert ties to the new node.
  Newcomers came(project_);
  furnish(*made, *parent);
  return insert(made, *parent, row, came);
}

GuiNodeId HostGeometryManager::insert(std::unique_ptr<PRJTransfObj>& made, PRJComposite& parent, std::size_t row,
                                      const Newcomers& came) {
  const GuiNodeId id = idOf(*changes_.insert(made, parent, row));
  cameWith(id, came.numbers);
  return id;
}

void HostGeometryManager::furnish(PRJTransfObj& object, PRJComposite& parent) {
  Newcomers made(project_);
  ObjectFactory(project_).furnish(object, parent);
  beginWithChosenUnits(made);
}

// As what came with the original of a copy, and went when that was undone.
void HostGeometryManager::replaceLost(PRJTransfObj& copy, PRJComposite& parent,
                                      const std::vector<LostAttachment>& lost) {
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
      // The copy itself is furnished for the parent that was passed in, and an object inside the
      // copy for the parent that it has there.
      furnish(*object, object == &copy ? parent : *object->getParent());
    }
    // Asked after furnish, so that an attachment which was just replaced is not reported. One
    // whose origin is not local still counts as missing.
    const bool isReplaced = holder->attachments().getOrigin(kind, face) == AttachOrigin::local;
    const std::string text = '"' + name + '"';
    if (!isReplaced && std::ranges::find(missing, text) == missing.end()) missing.push_back(text);
  }
  if (!missing.empty()) note(quoted(copy) + " comes without " + listNames(missing) + ", no longer in the project");
}

// Tests all sources and makes all objects before the tree is touched, so a refusal or a file that
// cannot be read leaves the tree as it was. After that, each source gets one object, and a record
// of the step goes into created.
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
  // Ids are kept instead of nodes, and each round looks its source up anew, because a change of
  // form can come before the placing.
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

// The text begins with a colon because dragCreateNode appends it to "cannot have this size"; an
// empty one lets the sentence end there.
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
    case TypeCode::smartAssembly:
      return ": it is made without one, and is as large as what stands in it";
    default:
      return "";
  }
}

// The object goes into the tree first and is sized there, since what was drawn is in global
// coordinates. It is turned, then sized, then positioned: the extents depend on the turn, and the
// corner on the extents. If it does not take the size, it is taken out again, and created stays
// unchanged.
bool HostGeometryManager::dragCreateNode(zyncoreinterface::GuiInterface& source,
                                         zyncoreinterface::GuiGeometryNodeInterfaceType interfaceType,
                                         const Vector3D& position, const Vector3D& size,
                                         zyncoreinterface::PrincipalDirections direction, Ids& created) {
  const GeometryType* const type = findType(interfaceType);
  if (!type || !isMadeFrom("", *type) || !canStandAt({&source}, type->typeCode)) return false;
  const Facing facing(direction);
  const PRJTransfObj& parent = *placeAt(objectOf(source), type->typeCode).parent;
  const auto turn = facesSomewhere(type->typeCode) ? turnTo(facing, parent) : std::nullopt;
  // The drawn size runs along the global axes, so it is carried over to the axes that the object
  // will have in its parent after the turn.
  Vector3D own = ownSizeFor(size, {}, parent.getGlobalRotation() * turn.value_or(Transform3D()));
  const bool fitsItsParts = type->typeCode == TypeCode::heatSink;  // else its fins are too thick for a small one
  const GuiNodeId id = place(make(*type, fitsItsParts ? &own : nullptr), objectOf(source));
  PRJTransfObj& object = *nodes_.find(id)->getPrjTransfObj();
  if (turn) object.applyGlobalTransform(*turn);
  const bool hasHolesAlong = type->typeCode == TypeCode::blockWithHoles && facing.axis != 0;
  if (hasHolesAlong) object.setCollapse(0, object.toLocalAxis(facing.axis).axis);
  const Vector3D present = object.getGlobalExtentSize();
  bool isTaken = true;  // an axis without an extent, as of flat geometry, needs no size
  // For a plate that is flat along z, a drawn size of (2, 3, 0) passes, because its present extent
  // there is zero as well. A body with some depth along z is refused for the same size.
  for (int i = 0; i < 3; ++i) isTaken = isTaken && (size[i] > 0 || nearlyZero(present[i]));
  if (isTaken) object.adjustGlobalSize(size, 0);  // values of its own follow, such as a fan's hub
  // Extents that did not change mean either a refusal or a size that was right from the start, and
  // takeGlobalSize tells the two apart. It is not called where the extents did change or a size
  // was missing.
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
