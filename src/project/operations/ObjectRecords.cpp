/*
 * Carries values from records into objects and back, and finds out by comparing before and after
 * what the observer and the project state must hear. An ObjectRecord goes through `update`, which
 * takes its fields in groups, collects the marks and leaves place and size to `ObjectPlacement`. A
 * PartRecord is matched by its type word to the row of that type, whose functions read or set it.
 * Numbers that are not finite are refused before anything is changed.
 */
#include "project/operations/ObjectRecords.h"

#include <string>
#include <tuple>

#include "data/TypeSet.h"
#include "project/operations/AttributeAssignment.h"
#include "project/operations/ObjectPlacement.h"
#include "smartparts/GOGenericObject.h"
#include "smartparts/GroupMembership.h"

using zyndata::Change;

namespace {

// Whose records are read; those of heat pipes are only set. The types between that have none tell their type word.
constexpr const TypeSet& readableTypes = typesWithRecord;
// Which put the grid out of date with their records.
constexpr TypeSet griddedTypes = typesWithRecord - TypeSet{TypeCode::controller};

// What the grid depends on of all that an ObjectRecord changes.
auto griddedStateOf(const PRJTransfObj& object) {
  // `update` compares this tuple from before its changes with one from after them. The transforms
  // are in it as plain numbers, so that even a difference in the last bits counts. The size is
  // missing because `resizeObject` marks the project itself.
  return std::tuple(object.getAvailabilityMask(), object.state.deactivated, object.state.localizedGrid,
                    object.getCollapsedTo(), object.getCollapseDirection(), object.getOrientation().toPlainRecord(),
                    object.getRelativeTransform().toPlainRecord());
}

// The size of a plate that can tilt is that of the box around it, which follows its angle. So only those lengths of a
// record count that it did not show before.
void resizePlate(PRJTransfObj& plate, const Vector3D& size, const Vector3D& shown, ObjectPlacement& placement) {
  // Expects that the rotation of the record is already set, so this is the new tilt, while `shown`
  // is the size from before the update.
  const AxisTurn tilt = plate.getRotation();
  const bool isLevel = nearlyZero(tilt.degrees);
  if (isLevel) plate.setRotation({});  // it shows the size of the whole block, whose depth tilts nothing
  Vector3D wanted = plate.getBoxToResize().size();
  for (int i = 0; i < 3; ++i) {
    // If the plate showed 2, 1, 1 and the record says 2, 1, 1.5, only the third length is a wish.
    // The other two come from the box as it is now, which the new angle may have changed.
    if (!nearlyEqual(size[i], shown[i])) wanted[i] = size[i];
  }
  placement.resizeObject(plate, wanted);
  // The turn was cleared only for measuring and resizing. Without this line the plate would lose
  // the rotation that `update` has just given it.
  if (isLevel) plate.setRotation(tilt);
}

void takeName(PRJTransfObj& object, const ObjectRecord& record, zyndata::DataChangeRecord& changes) {
  // `before` is a copy, so it still holds the old name after `setName`.
  const std::string name(record.identity.getName()), before = object.getName();
  if (name == before) return;
  object.setName(name.c_str());
  // Marked only if the object no longer answers to its old name, not merely because another one
  // was asked for.
  if (!object.hasName(before.c_str())) changes.mark(Change::name);
}

void takeState(PRJTransfObj& object, const ObjectRecord& record, zyndata::DataChangeRecord& changes) {
  const uint32_t type = object.getTypeCode();
  const bool wasOff = object.state.deactivated == 1, isOff = record.state.deactivated != 0;
  object.state.deactivated = isOff;
  if (wasOff != isOff) changes.mark(Change::flag2, Change::flag3, Change::flag5);
  // For these types the activation is marked with every record, whether or not it differs from
  // before.
  if (type == TypeCode::assembly || type == TypeCode::monitorPoint || type == TypeCode::networkPart) {
    changes.mark(Change::activation);
  }
  // `hidden` is passed on as 0 or 1, so any other number in the record means the same as 1.
  takeDisplay(
      object,
      {record.state.hidden != 0, record.state.visualizationState, record.state.transparency, record.lightweight},
      changes);
  const bool hadOwnGrid = object.state.localizedGrid != 0, hasOwnGrid = record.state.localizedGrid != 0;
  object.state.localizedGrid = hasOwnGrid;
  if (hadOwnGrid != hasOwnGrid) changes.mark(Change::flag2);
}

void takeCollapse(PRJTransfObj& object, const ObjectRecord& record, zyndata::DataChangeRecord& changes) {
  // Reads the object anew at each call, which lets the last line compare with what `setCollapse`
  // really brought about.
  const auto collapsed = [&object] { return std::pair(object.getCollapsedTo(), object.getCollapseDirection()); };
  const std::pair before = collapsed(),
                  wanted(static_cast<int>(record.collapsedTo), static_cast<int>(record.collapseDirection));
  const PRJTransfObj* const parent = object.getParent();
  // What stands directly in an enclosure does not take the collapse of its record; the values it
  // has stay, and nothing is marked.
  const bool followsItsEnclosure = parent && parent->getTypeCode() == TypeCode::enclosure;
  if (before != wanted && !followsItsEnclosure) object.setCollapse(wanted.first, wanted.second);
  if (before != collapsed()) changes.mark(Change::geometry);
}

}  // namespace

int ObjectRecords::getGeometryRecord(const zynserial& serial, ObjectRecord& record) const {
  PRJTransfObj* const object = findObject(serial);
  if (!object) return state.fail(ProjectStatus::missing);
  fillGeometryRecord(record, *object);
  return 1;
}

// Changing objects

int ObjectRecords::updateObjectBySerial(const zynserial& serial, const ObjectRecord& record, bool keepsPlace) {
  PRJTransfObj* const object = findObject(serial);
  return object ? update(*object, record, keepsPlace) : state.fail(ProjectStatus::missing);
}

int ObjectRecords::updateObjectFromRecord(const ObjectRecord& record) {
  // Answers 0 without touching the status, so the caller can go on as for a new object. An invalid
  // serial identifies nothing that could be looked up.
  if (!project.checkDuplicateSerials || ZYNSerial(record.identity.serial).isInvalid()) return 0;
  PRJTransfObj* const object = findObject(record.identity.serial);
  if (!object || !update(*object, record, false)) return 0;
  // Set only after the update has succeeded. If the record was refused, the status keeps the
  // reason from `update`.
  state.status = ProjectStatus::objectExists;
  return 1;
}

// Place and size are checked only if they will be used: with `keepsPlace` a record passes even if
// its origin is NaN. Angle and transparency are taken in either case and must be finite.
bool ObjectRecords::isUsable(const ObjectRecord& record, bool keepsPlace) const {
  return isFinite(record.rotation.degrees) && isFinite(record.state.transparency) &&
         (keepsPlace || (isFinite(record.transform) && isFinite(record.origin) && isFinite(record.size)));
}

int ObjectRecords::update(PRJTransfObj& object, const ObjectRecord& record, bool keepsPlace) {
  if (!isUsable(record, keepsPlace)) return state.fail(ProjectStatus::missing);
  const uint32_t type = object.getTypeCode();
  state.modified = 1;
  // A monitor point leaves the solution valid, though the project counts as modified.
  if (type != TypeCode::monitorPoint) state.solutionOutOfDate = 1;
  tell(&ProjectObserver::objectChanging, object);
  zyndata::DataChangeRecord changes;
  // This snapshot and `shown` must be taken before the first change below, or there would be
  // nothing left to compare with.
  const auto gridded = griddedStateOf(object);
  const bool isGlobal = project.usesGlobalCoordinates(), couldTilt = object.canTilt();
  const bool isOfPlate = couldTilt || record.collapsedTo != 0;
  const Vector3D shown = isOfPlate ? object.getObjectRecord(isGlobal).size : Vector3D();

  const bool wasIgnored = object.getAvailabilityMask() == ignoredGeometry;
  // A domain cannot simply get its new mask, because it has to leave the project's objects and
  // enter them again; `setAnalysis` sees to that.
  type == TypeCode::overallDomain ? setAnalysis(object, record.availabilityMask)
                                  : object.setAvailabilityMask(maskFromRecord(record.availabilityMask));
  if (wasIgnored != (object.getAvailabilityMask() == ignoredGeometry)) {
    changes.mark(Change::flag2, Change::flag4, Change::flag5, Change::availability);
  }
  takeName(object, record, changes);
  takeState(object, record, changes);
  {
    // The inner scope ends the life of `groups` right after the joining, before collapse and place
    // are changed.
    const GroupChanges groups(object, changes);
    joinGroups(object, record);
  }
  takeCollapse(object, record, changes);

  // Taken after the collapse, which has marked its own change, and before the rotation, so that
  // `hasMoved` covers turning, moving and resizing.
  const Transform3D orientation = object.getOrientation(), place = object.getRelativeTransform();
  object.setRotation(record.rotation);
  object.constructionLengthUnit = record.constructionLengthUnit;
  if (!keepsPlace) {
    ObjectPlacement placement(project);
    // Components and holes do not get the transform of the record, only its origin and size.
    if (type != TypeCode::component && type != TypeCode::hole) placement.setTransform(object, record.transform);
    placement.moveObject(object, record.origin, ObjectPlacement::Point::origin);
    // A plate counts here if it could tilt before or can now, since the collapse may just have
    // changed that. In the parent's coordinates the size is used as it stands.
    if (isGlobal && (couldTilt || object.canTilt())) {
      resizePlate(object, record.size, shown, placement);
    } else {
      placement.resizeObject(object, record.size);
    }
    // For an object that the resizing left in place this does nothing, as `moveObject` skips an
    // origin that agrees exactly.
    placement.moveObject(object, record.origin, ObjectPlacement::Point::origin);  // some have moved with their size
    object.state.lengthUnit = record.state.lengthUnit;
  }
  object.state.localizationFailed = record.state.localizationFailed;
  // This equality forgives small differences and decides only about the mark for the observer. The
  // grid is judged by the exact numbers below.
  const bool hasMoved = !(object.getOrientation() == orientation) || !(object.getRelativeTransform() == place);
  if (hasMoved) changes.mark(Change::geometry);
  // Matters above all with `keepsPlace`; otherwise `moveObject` has marked the project already.
  if (griddedStateOf(object) != gridded) state.changed(object);

  object.valuesChanged();
  if (auto* const part = dynamic_cast<GOGenericObject*>(&object)) part->rebuildLater();
  tell(&ProjectObserver::objectModified, object, changes);
  return 1;
}

// A domain belongs to an analysis, whatever the market, and also where the record leaves it open. For whoever follows
// the tree, that of another analysis is another one.
void ObjectRecords::setAnalysis(PRJTransfObj& domain, uint32_t mask) {
  const uint32_t analysis = maskFromRecord(mask) & allAnalysesMask;
  // Bits outside the analyses are dropped first. If none remains, the domain keeps the analysis it
  // has.
  if (analysis == 0 || analysis == domain.getAvailabilityMask()) return;
  // The serials are kept before the domain is removed, and held until it has been entered again
  // under its new mask.
  const std::vector<TakenSerial> serials = project.objects.keepSerials(domain);  // to undo it is the same
  project.objects.remove(domain);
  domain.setAvailabilityMask(analysis);
  project.objects.add(domain);
  project.objects.entered(domain);
}

void ObjectRecords::joinGroups(PRJTransfObj& object, const ObjectRecord& record) {
  // The order is part of the behaviour: where two kinds exclude each other, the one further back
  // in this list wins.
  for (const GroupKind kind : {GroupKind::blockCorrection, GroupKind::coldAisle, GroupKind::coldAisleSub,
                               GroupKind::hotAisle, GroupKind::cooler, GroupKind::hotAisleSub}) {
    if (!object.canJoin(kind)) continue;
    PRJGroup* const group = project.groups.add(kind, record.groups[static_cast<std::size_t>(kind)]);
    // A null group means that the record names none of this kind, and the membership stays as it
    // is.
    if (group) project.groups.set(object, kind, group);
  }
}

// Records of parts

int ObjectRecords::getSmartPartRecord(PartRecord& record, const PRJTransfObj& object) const {
  const uint32_t type = object.getTypeCode();
  record = PartRecord();
  if (!readableTypes.contains(type)) return state.fail(ProjectStatus::unsupportedGeometry);
  record.type = type;
  const PartType* const row = findPartType(type);
  // At this point the record already holds its type word, so a type without a reader answers 0 but
  // can still be recognised by it.
  if (!row || !row->get) return state.fail(ProjectStatus::unsupportedGeometry);
  row->get(object, record);
  return 1;
}

int ObjectRecords::getSmartPartRecordBySerial(const zynserial& serial, PartRecord& record) const {
  const PRJTransfObj* const object = findObject(serial);
  return object ? getSmartPartRecord(record, *object) : state.fail(ProjectStatus::missing);
}

int ObjectRecords::setSmartPartRecord(PRJTransfObj& object, const PartRecord& record) {
  if (!isFinite(record)) return state.fail(ProjectStatus::missing);
  if (record.type != object.getTypeCode() || !findPartType(record.type)) {
    return state.fail(ProjectStatus::unsupportedGeometry);
  }
  // Comes after the checks, so a refused record marks nothing.
  state.modified = state.gridOutOfDate = 1;
  return apply(object, record);
}

int ObjectRecords::setSmartPartRecordBySerial(const zynserial& serial, const PartRecord& record) {
  PRJTransfObj* const object = findObject(serial);
  const uint32_t type = object ? object->getTypeCode() : 0;
  // An object whose type has no part record at all is reported like a missing one. A type that has
  // one, but not the type of this record, gets the other status below.
  if (!object || (!griddedTypes.contains(type) && !findPartType(type))) return state.fail(ProjectStatus::missing);
  if (record.type != type || !findPartType(type)) return state.fail(ProjectStatus::unsupportedGeometry);
  if (!isFinite(record)) return state.fail(ProjectStatus::missing);
  state.lowerSolutionTo(0);
  tell(&ProjectObserver::objectChanging, *object);
  // The gridded types take the way that also puts the grid out of date; the rest, such as
  // controllers, go straight to `apply`. The observer is told afterwards even if the answer is 0.
  const int isDone = griddedTypes.contains(type) ? setSmartPartRecord(*object, record) : apply(*object, record);
  tell(&ProjectObserver::objectUpdated, *object);
  return isDone;
}

// Both callers have made sure that the type has a row, which is used here without a test.
int ObjectRecords::apply(PRJTransfObj& object, const PartRecord& record) {
  if (record.type == TypeCode::wirePoint) project.highestWirePointNumber.reset();
  PartRecord own = record;
  auto identity = own.get<EntityRecord>();
  // The serial in the record is replaced by the object's own in a copy, so that setting a record
  // taken from another object cannot change the identity of this one.
  identity.serial = object.getSerial();  // under which the project knows it
  own.set(identity);
  const bool isValid = findPartType(record.type)->set(object, own, AttributeAssignment(project).references(&object));
  if (record.type == TypeCode::board) {
    // A board that is switched off leaves the level of the solution alone.
    if (object.state.deactivated == 0) state.lowerSolutionTo(1);
    AttributeAssignment(project).attachDefaultThermal(object);
  }
  return isValid;
}
