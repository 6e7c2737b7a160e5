/*
 * Turns records into model objects and puts them into the project's object tree. A general object
 * is built detached by `make`, gets free serials, is completed by `furnish`, goes into the tree
 * through `insert`, and is finally placed by `settle`, which also writes the final identity back
 * to the record. Assemblies and holes have shorter routes of their own, and devices are built
 * without being inserted. A refusal comes back as null or 0 with the reason in the status, but
 * null can also mean that an existing object was updated instead. The highest wire point number is
 * kept in the project between calls, so a failed insertion has to reset it.
 */
#include "project/operations/ObjectFactory.h"

#include <algorithm>
#include <exception>
#include <limits>
#include <set>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJResistanceP.h"
#include "attributes/TypicalMaterials.h"
#include "board/PRJQXNet.h"
#include "data/TypeSet.h"
#include "data/Units.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJWirePoint.h"
#include "project/operations/AttributeAssignment.h"
#include "project/operations/GeometryTypes.h"
#include "project/operations/ModelQueries.h"
#include "project/operations/ObjectPlacement.h"
#include "project/operations/ObjectRecords.h"
#include "project/operations/ObjectTree.h"
#include "project/operations/PartTypes.h"
#include "project/operations/TreeChanges.h"
#include "smartparts/GOBlockWithHoles.h"
#include "smartparts/GOCRACUnit.h"
#include "smartparts/GORack.h"
#include "smartparts/GORecircDev.h"

namespace {

// Without a part, these types are refused with `missingPartRecord`. The three types taken out do
// not get that answer: a hole without a part has its own check in `createObject`.
constexpr TypeSet madeFromRecord =
    typesWithRecord - TypeSet{TypeCode::hole, TypeCode::electricalVias, TypeCode::controller};
constexpr TypeSet madeElsewhere{TypeCode::assembly, TypeCode::overallDomain, TypeCode::initialSubDomain};
// `createAssembly` dereferences `asComposite()` of a parent whose type is in this set, so a type
// that cannot have children must not get in.
constexpr TypeSet parentsOfAssemblies =
    (containers | typesOf(TypeKind::smartAssembly)) - TypeSet{TypeCode::net, TypeCode::controller};
// `settle` leaves the transform of these as it came, even where the project uses global
// coordinates.
constexpr TypeSet placedByTheirParent{TypeCode::component, TypeCode::hole};

// Size and origin follow from the transform.
bool canBeMade(const ObjectRecord& record) {
  // One NaN or infinity in any of these refuses the whole record, before anything is built from
  // it.
  return isFinite(record.transform) && isFinite(record.rotation.degrees) && isFinite(record.state.transparency);
}

// Behind the highest. Where that is the last one that there can be, the first that is free.
int32_t nextPointNumber(Project& project, int32_t highest) {
  // The last possible number has no successor, and adding 1 to it would overflow a signed integer,
  // so the gaps are searched instead.
  if (highest < std::numeric_limits<int32_t>::max()) return highest + 1;
  FoundObjects points;
  ModelQueries(project).collectObjects(points, {.pattern = {}, .substring = true, .type = TypeCode::wirePoint});
  std::set<int32_t> taken;
  for (const PRJTransfObj* const point : points) {
    const WirePointValues& values = static_cast<const PRJWirePoint*>(point)->values;
    // Points whose flag is 0 do not occupy a number.
    if (values.flag != 0) taken.insert(values.getNumber());
  }
  // With 1, 2, 4 and the highest possible number taken, this gives 3.
  int32_t next = 1;
  while (taken.contains(next)) ++next;
  return next;
}

}  // namespace

// Objects

PRJTransfObj* ObjectFactory::createObject(const zynserial& parentSerial, ObjectRecord& record, PartRecord* part,
                                          const SerialTranslationMap* translation) {
  project.attributes.adoptBuiltIns();
  const uint32_t type = record.typeCode;
  const bool isBareHole = type == TypeCode::hole && !part;
  // This comes before the search for the parent, so an existing object is updated even if the
  // parent serial is unknown. A hole without a part can only be updated here, whether or not
  // duplicates are checked. If no such hole exists, it is refused as missing below.
  if ((project.checkDuplicateSerials || isBareHole) && updateExisting(record)) return nullptr;
  PRJTransfObj* const parent = findObject(parentSerial);
  if (isBareHole || !parent) return refuse(ProjectStatus::missing);
  if (!part && madeFromRecord.contains(type)) return refuse(ProjectStatus::missingPartRecord);
  // The refusals above leave the solution as it was, so this must stay behind them.
  if (type != TypeCode::monitorPoint) state.lowerSolutionTo(0);

  std::unique_ptr<PRJTransfObj> made;
  try {
    made = make(record, part, translation, parent);
  } catch (const std::exception&) {  // what a record refers to outside the project cannot be read
    // `record` is still the caller's here, so the path names the object that failed by its
    // intended parent and its own name.
    project.textList.push_back(parent->getPathName() + "->" + std::string(record.identity.getName()));
    return refuse(ProjectStatus::missing);
  }
  if (!made) return nullptr;
  project.objects.giveFreeSerials(*made);  // as to the walls of an enclosure that is made like another
  // The object must not be in the tree yet: for a component, `getBlockCorrectionFor` takes the
  // group of the board's first child, which could otherwise be this object itself, still without a
  // group.
  furnish(*made, *parent);
  const GeometryType* const row = geometryTypeOf(type);
  // This has to follow `furnish`, which is where a starting material is attached.
  if (part && row && row->attachments.material) findPartType(type)->get(*made, *part);
  PRJTransfObj* const object = insert(*parent, std::move(made));
  if (!object) {
    project.highestWirePointNumber.reset();  // it may have been that of the refused one
    return nullptr;
  }
  // Observers are told further down, so that they find the object with its final placement and
  // identity.
  settle(*object, record);
  // The serial may have been replaced by `giveFreeSerials`, so the part must get the identity
  // again that `settle` left in the record.
  if (part) part->set(record.identity);
  state.removed(*object);  // a new object puts as much out of date as one that goes
  state.gridOutOfDate = 1;
  tell(&ProjectObserver::objectAdded, *object);
  return object;
}

// Builds an object without inserting it, so the result belongs to the caller. A type with a part
// table row is built from the part, any other from its geometry row. Null means refused, with the
// reason in the status.
std::unique_ptr<PRJTransfObj> ObjectFactory::make(const ObjectRecord& record, PartRecord* part,
                                                  const SerialTranslationMap* translation, const PRJTransfObj* parent) {
  const uint32_t type = record.typeCode;
  // Both records are checked before `prepare`, so that a refused wire point does not use up a
  // number.
  if (!canBeMade(record) || (part && !isFinite(*part))) return refuse(ProjectStatus::missing);
  std::unique_ptr<PRJTransfObj> object;
  const PartType* const row = part ? findPartType(type) : nullptr;
  if (row) {
    // The row reads the part as the record of its own type, so a part of another type must not
    // reach it.
    if (part->type != type) return refuse(ProjectStatus::missingPartRecord);
    part->set(record.identity);
    prepare(*part);
    // A net needs the project directory, which the common signature of the table does not pass on.
    // The other types get a lookup for the attributes that their part refers to.
    object = type == TypeCode::net
                 ? std::make_unique<PRJQXNet>(record, part->get<QXNetRecord>(), project.projectDirectory)
                 : row->make(record, *part, AttributeAssignment(project).references(parent, translation));
  } else {
    const bool needsRecord = madeFromRecord.contains(type);
    if (!part && needsRecord) return refuse(ProjectStatus::missingPartRecord);
    // An assembly, for example, gets no row here and ends as `notMade`, since it has to go through
    // `createAssembly`.
    const GeometryType* const plain = madeElsewhere.contains(type) ? nullptr : geometryTypeOf(type);
    if (!plain || needsRecord) return refuse(ProjectStatus::notMade);
    object = plain->make(record);
  }
  ObjectRecords(project).joinGroups(*object, record);
  return object;
}

// Numbers a wire point before it is built and keeps the cached highest number up to date. Other
// types pass unchanged.
void ObjectFactory::prepare(PartRecord& part) {
  if (part.type != TypeCode::wirePoint) return;
  auto point = part.get<WirePointRecord>();
  std::optional<int32_t>& highest = project.highestWirePointNumber;
  if (point.values.getNumber() == WirePointValues::newNumber) {
    // The model is searched just once. Afterwards the cached value serves until `createObject`
    // resets it.
    if (!highest) highest = ModelQueries(project).getHighestWirePointNumber();
    point.values.setNumber(nextPointNumber(project, *highest));
    part.set(point);
  }
  // This also counts a number that the record brought along. With a highest of 7, a point numbered
  // 12 raises it to 12, and the next new one gets 13. If nothing is cached yet, the later search
  // finds the point in the model.
  if (highest && point.values.flag != 0) highest = std::max(*highest, point.values.getNumber());
}

// Adds what the type starts with, but only where it is lacking: attributes or a block correction
// that came with the record stay.
void ObjectFactory::furnish(PRJTransfObj& object, PRJTransfObj& parent) {
  const GeometryType* const type = geometryTypeOf(object.getTypeCode());
  if (!type) return;
  const auto& [initMaterial, hasThermal, groupOf] = type->attachments;
  if (hasThermal && !object.getAttribute(AttributeType::thermal)) {
    project.attributes.adoptBuiltIns();
    AttributeAssignment(project).attachDefaultThermal(object);
  }
  if (initMaterial && !object.getAttribute(AttributeType::material)) {
    MaterialAttributeRecord material;
    SurfaceAttributeRecord finish;
    initMaterial(material, finish);
    // Equal starting values share one material of the project. If there is none to be had, the
    // object simply stays without.
    if (PRJMaterialP* const typical = project.attributes.findOrCreateMaterial(material, finish)) {
      object.attachAttribute(*typical);
    }
  }
  if (groupOf == StartingAttachments::Group::none || object.getGroup(GroupKind::blockCorrection)) return;
  // A board and its components are corrected together, each as a whole.
  PRJGroup* group = nullptr;
  if (groupOf == StartingAttachments::Group::own) group = addNamedBlockCorrection(object, "-");
  // Under a parent that is not a board, such an object gets no block correction.
  if (groupOf == StartingAttachments::Group::ofBoard && parent.getTypeCode() == TypeCode::board) {
    group = getBlockCorrectionFor(parent);
  }
  if (group) project.groups.set(object, GroupKind::blockCorrection, group);
}

// Tells whether the serial belongs to an existing object, not whether the update succeeded.
// Callers stop on true in either case, so no second object with that serial is made, and the
// status tells the rest.
bool ObjectFactory::updateExisting(const ObjectRecord& record) {
  const ZYNSerial serial(record.identity.serial);
  if (serial.isInvalid() || !findObject(serial)) return false;
  if (ObjectRecords(project).updateObjectBySerial(serial, record)) state.status = ProjectStatus::objectExists;
  return true;
}

PRJTransfObj* ObjectFactory::insert(PRJTransfObj& parent, std::unique_ptr<PRJTransfObj> object) {
  // The parent first has to become a block with holes. The conversion returns the object to go on
  // with, so `parent` is not used after it. If the hole is then refused, the status of the inner
  // call remains.
  if (TreeChanges::makesRoomFor(object->getTypeCode(), parent)) {
    PRJTransfObj* const block = ObjectTree(project).convertObject(parent, TypeCode::blockWithHoles);
    PRJTransfObj* const hole = block ? insert(*block, std::move(object)) : nullptr;
    if (hole) state.status = ProjectStatus::becameHoleBlock;
    return hole;
  }
  PRJComposite* const composite = parent.asComposite();
  if (!composite || !parent.canContainType(object->getTypeCode())) {
    return refuse(parent.getTypeCode() == TypeCode::assembly ? ProjectStatus::childRefused
                                                             : ProjectStatus::cannotContain);
  }
  // The object has been handed over, so only the returned pointer may be used from here on.
  PRJTransfObj* const taken = composite->addChild(std::move(object));
  return taken ? taken : refuse(ProjectStatus::childRefused);
}

// The placement that the object came with is meant in the project's coordinates.
void ObjectFactory::settle(PRJTransfObj& object, ObjectRecord& record) {
  // The object must already be in the tree, because its parent counts here. Under an unrotated
  // parent at x = 1, a record with x = 3 has to end with a relative x of 2; left alone, it would
  // stand at 4.
  if (project.usesGlobalCoordinates() && !placedByTheirParent.contains(object.getTypeCode())) {
    ObjectPlacement(project).setTransform(object, object.getRelativeTransform());
  }
  record.identity = object.getIdentity();
}

// Assemblies

PRJTransfObj* ObjectFactory::createAssembly(const zynserial& parentSerial, ObjectRecord& record) {
  // `createAssemblyUnder` checks this again, but here it comes before the parent is looked up, so
  // an existing assembly is updated even if the parent is missing.
  if (project.checkDuplicateSerials && updateExisting(record)) return nullptr;
  PRJTransfObj* const parent = findObject(parentSerial);
  if (!parent) return refuse(ProjectStatus::missing);
  if (!parentsOfAssemblies.contains(parent->getTypeCode())) return refuse(ProjectStatus::cannotContain);
  if (!parent->canContainType(record.typeCode)) return refuse(ProjectStatus::childRefused);
  PRJTransfObj* const made = createAssemblyUnder(*parent->asComposite(), record);
  if (made) tell(&ProjectObserver::objectAdded, *made);
  return made;
}

// Does not tell the observers; `createAssembly` does that for its own calls. The parent is not
// checked for its type here, only by what `addChild` accepts.
PRJTransfObj* ObjectFactory::createAssemblyUnder(PRJComposite& parent, ObjectRecord& record) {
  constexpr TypeSet ofTheirOwn = typesOf(TypeKind::ownAssembly);
  if (project.checkDuplicateSerials && updateExisting(record)) return nullptr;
  if (!canBeMade(record)) return refuse(ProjectStatus::missing);
  // Any type code outside that kind gives a plain `PRJAssembly`, so the caller decides what may
  // come here.
  std::unique_ptr<PRJTransfObj> made = ofTheirOwn.contains(record.typeCode)
                                           ? geometryTypeOf(record.typeCode)->make(record)
                                           : std::make_unique<PRJAssembly>(record);
  // A network takes its units from the project's current settings.
  if (auto* const network = dynamic_cast<PRJNetworkAssembly*>(made.get())) {
    network->setCapacitanceUnit(project.getUnitSettings()[zyndata::ThermalCapacitanceUnit::category]);
    network->setResistanceUnit(project.getUnitSettings()[zyndata::ResistanceUnit::category]);
  }
  project.objects.giveFreeSerials(*made);
  PRJTransfObj* const taken = parent.addChild(std::move(made));
  if (!taken) return refuse(ProjectStatus::childRefused);
  settle(*taken, record);
  state.modified = 1;
  return taken;
}

// Holes

int ObjectFactory::addWallHole(const zynserial& serial, uint32_t wall, HoleRecord& record) {
  constexpr uint32_t walls = 6;
  // Unlike in `createObject`, a serial that exists is refused here and its object is not updated.
  if (isTaken(record.identity.serial)) return state.fail(ProjectStatus::objectExists);
  if (!isFinite(PartRecord(TypeCode::hole, record))) return state.fail(ProjectStatus::missing);
  PRJTransfObj* const enclosure = findObject(serial);
  const bool isEnclosure = enclosure && enclosure->getTypeCode() == TypeCode::enclosure;
  // Walls count from 0 and the children used from position 1: wall 0 is child 1 and wall 5 is
  // child 6. A number of 6 or more falls back to child 1. The cast gives null if that child is not
  // a block with holes, which is refused below.
  auto* const block =
      isEnclosure
          ? dynamic_cast<GOBlockWithHoles*>(enclosure->asComposite()->findChildByPosition(wall < walls ? wall + 1 : 1))
          : nullptr;
  if (!block || !addHole(*block, record)) return state.fail(ProjectStatus::missing);
  state.modified = state.gridOutOfDate = 1;
  return 1;
}

// Puts a hole into a block, and converts a plain cuboid first. Any other type is refused as
// `notMade`.
int ObjectFactory::addBlockHole(const zynserial& serial, HoleRecord& record, uint32_t direction) {
  if (isTaken(record.identity.serial)) return state.fail(ProjectStatus::objectExists);
  if (!isFinite(PartRecord(TypeCode::hole, record))) return state.fail(ProjectStatus::missing);
  PRJTransfObj* object = findObject(serial);
  if (!object) return state.fail(ProjectStatus::missing);
  const bool wasPlain = object->getTypeCode() == TypeCode::solidCuboid;
  if (wasPlain) object = ObjectTree(project).convertObject(*object, TypeCode::blockWithHoles, false);
  auto* const block = dynamic_cast<GOBlockWithHoles*>(object);
  if (!block) return state.fail(object ? ProjectStatus::notMade : ProjectStatus::missing);
  const bool isPlate = block->getCollapsedTo() != 0;  // which is flat in that direction
  // The direction counts only for a block that was converted just now. One that already had holes
  // keeps its setting, and so does any block for values such as 0 or 4.
  if (wasPlain && !isPlate && direction >= 1 && direction <= 3) block->setCollapse(0, static_cast<int>(direction));
  // Observers hear of a change to an existing block before the hole is in it. A converted block is
  // instead announced as a whole at the end, even if the hole was refused, because the conversion
  // remains.
  if (!wasPlain) tell(&ProjectObserver::objectChanging, *block);
  PRJTransfObj* const hole = addHole(*block, record);
  state.modified = state.gridOutOfDate = 1;
  if (wasPlain) state.status = ProjectStatus::becameHoleBlock;
  if (PRJTransfObj* const added = wasPlain ? block : hole) tell(&ProjectObserver::objectAdded, *added);
  return hole != nullptr;
}

// With the duplicate check switched off this is false even for a serial in use. `addHole` then
// replaces that serial, so two objects do not end up sharing it.
bool ObjectFactory::isTaken(const zynserial& serial) const {
  return project.checkDuplicateSerials && !ZYNSerial(serial).isInvalid() && findObject(serial);
}

PRJTransfObj* ObjectFactory::addHole(GOBlockWithHoles& block, HoleRecord& record) {
  if (project.objects.isTaken(record.identity.serial)) record.identity.serial = {};  // it gets another one
  const FindAttribute find = AttributeAssignment(project).references(&block);
  // The casts rely on the lookup being asked for the matching attribute type, so the two must be
  // changed together.
  PRJTransfObj* const hole =
      block.addHoleFromRecord(record, static_cast<PRJMaterialP*>(find(record.material, AttributeType::material)),
                              static_cast<PRJResistanceP*>(find(record.resistance, AttributeType::resistance)));
  if (hole) record.identity = hole->getIdentity();
  return hole;
}

// Devices

template <class Device>
std::unique_ptr<Device> ObjectFactory::makeDevice(typename Device::Record& record, const Groups& groups) {
  // The device is built outside the tree, with default geometry and no parent, and belongs to the
  // caller. A temporary device supplies the type code.
  ObjectRecord object;
  initGeometryRecord(object, Device().getTypeCode(), "");
  object.identity = record.identity;
  object.groups = groups;
  PartRecord part(object.typeCode, record);
  std::unique_ptr<PRJTransfObj> made = make(object, &part);
  if (!made) return nullptr;
  record.identity = made->getIdentity();
  // The static cast holds because `make` has built the object by the row for this device's own
  // type code.
  return std::unique_ptr<Device>(static_cast<Device*>(made.release()));
}

std::unique_ptr<GORecircDev> ObjectFactory::makeRecircDevice(RecircDevRecord& record, const Groups& groups) {
  return makeDevice<GORecircDev>(record, groups);
}
std::unique_ptr<GOCRACUnit> ObjectFactory::makeCRACUnit(CRACUnitRecord& record, const Groups& groups) {
  return makeDevice<GOCRACUnit>(record, groups);
}
std::unique_ptr<GORack> ObjectFactory::makeRack(RackRecord& record, const Groups& groups) {
  return makeDevice<GORack>(record, groups);
}

// Splits a combined record into a device and its supply and extract, each made by `createObject`.
// Another type of record makes nothing and counts as success. The caller's record is not changed,
// so it does not receive the new serial.
int ObjectFactory::createRecircDeviceWithOpenings(const zynserial& parent, const ObjectRecord& record,
                                                  const PartRecord& combined) {
  if (combined.type != recircWithOpenings) return 1;
  const auto parts = combined.get<RecircWithOpeningsRecord>();
  ObjectRecord object = record;
  object.typeCode = TypeCode::recirculationDevice;
  PartRecord part(object.typeCode, parts.device);
  const PRJTransfObj* const device = createObject(parent, object, &part);
  // Null also comes back when an existing device was merely updated, which keeps it from getting a
  // second pair of openings.
  if (!device) return 0;
  // Each opening reuses `object` and `part`, so both are filled anew before every call. Only the
  // position is taken over, as a pure shift.
  const auto addOpening = [&](uint32_t type, const char* name, const auto& opening) {
    const auto& [x, y, z] = opening.position;
    initGeometryRecord(object, type, name).transform = Transform3D::makeTranslation({x, y, z});
    part = PartRecord(type, opening);
    createObject(device->getSerial(), object, &part);
  };
  addOpening(TypeCode::supply, "Supply", parts.supply);
  addOpening(TypeCode::extract, "Extract", parts.extract);
  return 1;
}

// Block corrections

PRJGroup* ObjectFactory::addNamedBlockCorrection(const PRJTransfObj& object, std::string_view separator) {
  // Another group is added even if one of that name exists; the number behind the separator then
  // tells them apart.
  EntityRecord wanted;
  wanted.setName(object.getName());
  PRJGroup& group = project.groups.addAnother(GroupKind::blockCorrection, wanted);
  project.groups.addNumberToName(group, separator);
  return &group;
}

// With children present, the first child's group decides, which may be null, and `serial` is
// ignored. Without children, the group with that serial is used, or else a new one named after the
// part.
PRJGroup* ObjectFactory::getBlockCorrectionFor(PRJTransfObj& part, const zynserial& serial) {
  PRJComposite* const composite = part.asComposite();
  if (composite && !composite->userChildren().empty()) {
    return composite->userChildren().front()->getGroup(GroupKind::blockCorrection);
  }
  PRJGroup* const known = project.groups.find(GroupKind::blockCorrection, ZYNSerial(serial));
  return known ? known : addNamedBlockCorrection(part, " Comp-");
}
