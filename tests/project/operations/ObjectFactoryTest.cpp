/*
 * Checks what is made from object and part records, and what a refused record leaves behind. A
 * test fills an ObjectRecord, for many types with a PartRecord beside it, gives them to the
 * factory and looks at the object, the tree, the status of the project, the marks and the
 * observer's messages. The factory writes into the records it is given, so tests read identities
 * and numbers from them after a call. An empty parent serial means the Root Assembly, and {{7}} is
 * a serial that no object here has.
 */
#include <cmath>
#include <limits>
#include <sstream>

#include "attributes/PRJAmbientP.h"
#include "attributes/PRJFluidP.h"
#include "attributes/PRJGridConstraintP.h"
#include "attributes/PRJMaterialP.h"
#include "board/PRJQXNet.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJSolidCuboid.h"
#include "project/operations/GeometryTypes.h"
#include "project/operations/ObjectFactory.h"
#include "project/operations/ObjectRecords.h"
#include "project/operations/ObjectTree.h"
#include "project/operations/PartTypes.h"
#include "project/operations/TreeChanges.h"
#include "records/DieRecord.h"
#include "records/PCBRecord.h"
#include "records/RecordText.h"
#include "records/WirePointRecord.h"
#include "smartparts/GORack.h"
#include "smartparts/GORecircDev.h"
#include "support/RecordedModel.h"
#include "support/SettingText.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ObjectFactoryTest : public RecordedModel {
 protected:
  ObjectFactory factory{project};
};

// All that a user sees of an object in its sheet, its attributes and its groups.
std::string describe(PRJTransfObj& object) {
  // The settings of the sheet come first as key=value pairs and the attachments after them, so
  // comparing two of these texts compares both at once.
  std::ostringstream text;
  if (const GeometryType* const type = geometryTypeOf(object.getTypeCode())) {
    const auto set = type->makeDataSet(nullptr);
    object.fillDataSet(*set);
    std::vector<zyndata::Property*> settings;
    set->getProperties(settings);
    for (const zyndata::Property* const setting : settings) text << setting->key.name << '=' << textOf(*setting) << ' ';
  }
  for (const auto& [kind, face, entity] : object.attachments().getOwn())
    text << kind.text() << ' ' << entity->getName();
  return text.str();
}

// Makes an object, reads its records back, makes a second one from these and compares the two by
// describe. A value lost on the way makes the texts differ.
TEST_F(ObjectFactoryTest, MakesEachPartFromItsRecordAndAgainFromWhatIsRead) {
  AmbientAttributeRecord ambient;
  FluidAttributeRecord fluid;
  const auto& air = *project.attributeLibrary.add(std::make_unique<PRJAmbientP>(initAmbientRecord(ambient, "Hall")));
  const auto& water = *project.attributeLibrary.add(std::make_unique<PRJFluidP>(initFluidRecord(fluid, "Water")));
  for (const PartType& type : getPartTypes()) {
    SCOPED_TRACE(type.typeCode);
    ObjectRecord record = recordOf(type.typeCode, "Part");
    for (EntityRecord& group : record.groups) group.setName("Row 5");
    PartRecord part = type.makeRecord("Part", nullptr);
    if (type.typeCode == TypeCode::recirculationDevice) {
      // get gives a copy here, so the changes reach part through the set below.
      auto device = part.get<RecircDevRecord>();
      device.pressure = 70;
      device.treatment.ambient = air.getIdentity();
      device.treatment.fluid = water.getIdentity();
      part.set(device);
    }
    const auto first = factory.make(record, &part);
    ASSERT_TRUE(first);
    PartRecord read;
    if (!type.get) continue;
    type.get(*first, read);
    EXPECT_EQ(read.type, type.typeCode);
    EXPECT_EQ(read.get<EntityRecord>(), first->getIdentity());
    // From here on the second object depends on what was read from the first: record is
    // overwritten, and read takes the place of part.
    record = first->getObjectRecord(false);
    const auto second = factory.make(record, &read);
    EXPECT_EQ(describe(*second), describe(*first));
  }
  // The objects of the loop are gone by now. A count above 0 would mean that one of them has not
  // let go of the ambient.
  EXPECT_EQ(air.getUseCount(), 0u);
}

TEST_F(ObjectFactoryTest, MakesNetsFromTheFilesOfTheProject) {
  const TemporaryDirectory directory;
  project.projectDirectory = directory.path;
  writeTextFile(
      directory.path / "PDProject/net.csv",
      "Net VCC\nLayerCount = 1\nLayer: 0,TOP,0,1\nDx = 0.2\nDy = 0.1\nN_x = 1\nN_y = 1\nLayer = 0\nRow 0: 3\n");
  ObjectRecord record = recordOf(TypeCode::net, "Supply");
  QXNetRecord net;
  putText(net.fileName, "gone.csv");
  PartRecord part(TypeCode::net, net);
  // The file does not exist, so the net is refused and not added to the root. The text list names
  // the place in the tree that it would have had.
  EXPECT_FALSE(factory.createObject({}, record, &part));
  EXPECT_EQ(project.state.status, ProjectStatus::missing);
  EXPECT_THAT(project.textList, ElementsAre("Root Assembly->Supply"));
  EXPECT_TRUE(root().userChildren().empty());

  putText(net.fileName, "net.csv");
  part.set(net);
  auto* const made = dynamic_cast<PRJQXNet*>(factory.createObject({}, record, &part));
  ASSERT_TRUE(made && made->getNet());
  EXPECT_TRUE(create(TypeCode::netLayer, "TOP", made));

  GridConstraintAttributeRecord own;
  // Attached along axis 2 before those of the net are added: an object's own constraint stays, and
  // axes 1 and 3 get the net's.
  made->attachGridConstraint(
      *project.attributeLibrary.add(std::make_unique<PRJGridConstraintP>(initGridConstraintRecord(own, "Own"))), 2);
  // The sizes are in metres, here 0.2, 0.1 and 1 inch. The minimum along axis 1 comes to half the
  // smaller of the first two, 0.1 / 2 = 0.05 inch, and along axis 3 to half the third, 1 / 2 = 0.5
  // inch.
  project.attributes.addNetGridConstraints(*made, made->getNet()->getName(), {0.2 * 0.0254, 0.1 * 0.0254, 0.0254});
  const auto constraintAlong = [&](int axis) { return made->getGridConstraint(axis, thermalAnalysis)->getRecord(); };
  EXPECT_EQ(constraintAlong(1).identity.getName(), "VCC_xy");
  EXPECT_NEAR(constraintAlong(1).minimumSize, 0.05 * 0.0254, 1e-8);
  EXPECT_EQ(constraintAlong(2).identity.getName(), "Own");
  EXPECT_EQ(constraintAlong(3).identity.getName(), "VCC_z");
  EXPECT_NEAR(constraintAlong(3).minimumSize, 0.5 * 0.0254, 1e-8);
}

TEST_F(ObjectFactoryTest, PlacesWhatItMakesAndSaysSo) {
  PRJTransfObj* const assembly = create(TypeCode::assembly, "Case");
  ASSERT_TRUE(assembly);
  EXPECT_EQ(marks(), "m");
  ObjectRecord record = recordOf(TypeCode::solidCuboid, "Board");
  // The groups of a record are indexed by GroupKind, so the kind has to be cast. A name is enough
  // to get the group.
  record.groups[static_cast<std::size_t>(GroupKind::blockCorrection)].setName("Solids");
  PRJTransfObj* const block = factory.createObject(assembly->getSerial(), record);
  ASSERT_TRUE(block);
  // The identity of the new object is written back into the record, so a caller can go on with its
  // serial.
  EXPECT_EQ(record.identity, block->getIdentity());
  EXPECT_EQ(block->getParent(), assembly);
  EXPECT_STREQ(block->getGroup(GroupKind::blockCorrection)->getName(), "Solids");
  EXPECT_EQ(marks(), "mgs0");
  EXPECT_THAT(observer.take(), ElementsAre("object added Case", "object added Board"));

  clearMarks();
  create(TypeCode::monitorPoint, "Probe");
  EXPECT_EQ(marks(), "mg");
}

// A record whose serial is already in the project changes that object and adds none. The call then
// returns null with the status objectExists, so null alone does not mean that nothing was done.
// Without the check for duplicates the same record adds a second object.
TEST_F(ObjectFactoryTest, ChangesTheObjectThatHasTheSerial) {
  PRJTransfObj* const block = create(TypeCode::solidCuboid, "Block");
  ObjectRecord record = block->getObjectRecord(false);
  record.identity.setName("Plate");
  observer.take();
  EXPECT_FALSE(factory.createObject({}, record));
  EXPECT_EQ(project.state.status, ProjectStatus::objectExists);
  EXPECT_STREQ(block->getName(), "Plate");
  EXPECT_THAT(observer.take(), ElementsAre("object changing Block", "object modified Plate"));
  project.checkDuplicateSerials = false;
  EXPECT_TRUE(factory.createObject({}, record));
  EXPECT_EQ(root().userChildren().size(), 2u);
}

TEST_F(ObjectFactoryTest, LeavesNothingOfWhatIsRefused) {
  PRJTransfObj* const block = create(TypeCode::solidCuboid, "Block");
  PRJTransfObj* const row = create(TypeCode::assembly, "Row");
  ObjectRecord notFinite = recordOf(TypeCode::solidCuboid, "Lost");
  notFinite.transform = notFinite.transform.withTranslation({0, NAN, 0});
  // The status tells the reasons apart. The two supplies differ in their part record alone: with
  // one the parent is what refuses them, without one the lack of the record is reported first.
  struct {
    ObjectRecord record;
    zynserial parent;
    bool hasPart;
    uint32_t status;
  } cases[] = {{recordOf(TypeCode::solidCuboid, "In a block"), block->getSerial(), false, ProjectStatus::cannotContain},
               {recordOf(TypeCode::networkNode, "Node"), row->getSerial(), false, ProjectStatus::childRefused},
               {recordOf(TypeCode::supply, "Vent"), row->getSerial(), true, ProjectStatus::childRefused},
               {recordOf(TypeCode::supply, "Vent"), row->getSerial(), false, ProjectStatus::missingPartRecord},
               {recordOf(TypeCode::hole, "Hole"), block->getSerial(), false, ProjectStatus::missing},
               {recordOf(TypeCode::overallDomain, "Domain"), {}, false, ProjectStatus::notMade},
               {recordOf(TypeCode::assembly, "Assembly"), {}, false, ProjectStatus::notMade},
               {recordOf(999, "Unknown"), {}, false, ProjectStatus::notMade},
               {notFinite, {}, false, ProjectStatus::missing},
               {recordOf(TypeCode::solidCuboid, "Nowhere"), {{7}}, false, ProjectStatus::missing}};
  for (auto& [record, parent, hasPart, status] : cases) {
    SCOPED_TRACE(record.identity.getName());
    // Drops what the two creations and earlier rounds left, so that the checks below speak of the
    // refused call alone.
    clearMarks();
    // Made anew in each round, as a call may write into the part record it is given.
    PartRecord part = findPartType(TypeCode::supply)->makeRecord("", nullptr);
    EXPECT_FALSE(factory.createObject(parent, record, hasPart ? &part : nullptr));
    EXPECT_EQ(project.state.status, status);
    EXPECT_EQ(project.state.modified, 0u);
    EXPECT_THAT(observer.take(), IsEmpty());
  }
  EXPECT_THAT(content(root()), ElementsAre("Block", "Row"));
  PartRecord part = findPartType(TypeCode::rack)->makeRecord("", nullptr);
  ObjectRecord cooler = recordOf(TypeCode::coolingUnit, "Of another type");
  EXPECT_FALSE(factory.createObject({}, cooler, &part));
}

// While the project uses global coordinates, the transform of a record is meant globally, and the
// turn and shift of the assembly must not show in the result.
TEST_F(ObjectFactoryTest, TakesGlobalPlacesUnderATurnedAssembly) {
  PRJTransfObj* const assembly = create(TypeCode::assembly, "Case");
  assembly->applyTransform(Transform3D::makeRotation(3, 90) * Transform3D::makeTranslation({5, 0, 1}));
  project.setGlobalCoordinates(true);
  ObjectRecord record = recordOf(TypeCode::solidCuboid, "Board");
  // The left factor acts first: the unit box is scaled to 1, 2, 3 and then moved to 7, 8, 9. The
  // other way round its corner would come to 7, 16, 27.
  record.transform = Transform3D::makeScaling({1, 2, 3}) * Transform3D::makeTranslation({7, 8, 9});
  PRJTransfObj* const block = factory.createObject(assembly->getSerial(), record);
  const ZYNDoubleBox box = block->getGlobalBox();
  EXPECT_EQ(box.lowerCorner(), (Vector3D{7, 8, 9}));
  EXPECT_EQ(box.size(), (Vector3D{1, 2, 3}));
  // A new assembly stands in the global frame too, so its relative transform undoes that of its
  // parent.
  PRJTransfObj* const inner = create(TypeCode::assembly, "Inner", assembly);
  EXPECT_EQ(inner->getGlobalTransform(), Transform3D());
}

// createAssembly makes networks and their nodes as well. A network gets its resistance unit from
// the settings of the project, and accepts nodes but no plain assembly below it.
TEST_F(ObjectFactoryTest, MakesNetworksInTheUnitsOfTheProject) {
  UnitSettings units{};
  units[28] = 2;  // of resistances
  project.setUnitSettings(units);
  ObjectRecord record = recordOf(TypeCode::networkAssembly, "Package");
  auto* const made = dynamic_cast<PRJNetworkAssembly*>(factory.createAssembly({}, record));
  ASSERT_TRUE(made);
  EXPECT_EQ(made->getResistanceUnit(), 2u);
  ObjectRecord node = recordOf(TypeCode::networkNode, "Junction");
  EXPECT_TRUE(factory.createAssembly(made->getSerial(), node));
  ObjectRecord assembly = recordOf(TypeCode::assembly, "In a network");
  EXPECT_FALSE(factory.createAssembly(made->getSerial(), assembly));
  EXPECT_EQ(project.state.status, ProjectStatus::childRefused);
}

TEST_F(ObjectFactoryTest, MakesADeviceWithItsOpenings) {
  RecircWithOpeningsRecord values;
  values.device.pressure = 70;
  values.supply.position = {1, 2, 3};
  const ObjectRecord record = recordOf(TypeCode::recirculationDevice, "Cooler");
  const PartRecord combined(recircWithOpenings, values);
  EXPECT_EQ(factory.createRecircDeviceWithOpenings({{7}}, record, combined), 0);
  // An empty part record gives 1 and still makes nothing, so 1 alone does not say that there is a
  // new device.
  EXPECT_EQ(factory.createRecircDeviceWithOpenings({}, record, PartRecord()), 1);
  EXPECT_TRUE(root().userChildren().empty());
  EXPECT_EQ(factory.createRecircDeviceWithOpenings({}, record, combined), 1);
  auto& device = dynamic_cast<GORecircDev&>(*root().userChildren().front());
  EXPECT_EQ(device.getRecord().pressure, 70);
  EXPECT_THAT(content(device), ElementsAre("Supply", "Extract"));
  EXPECT_EQ(device.userChildren().front()->getGlobalOrigin(), (Vector3D{1, 2, 3}));

  ObjectFactory::Groups groups;
  groups[static_cast<std::size_t>(GroupKind::coldAisle)].setName("Row 5");
  RackRecord rack;
  rack.identity.setName("Rack");
  const auto made = factory.makeRack(rack, groups);
  EXPECT_EQ(rack.identity, made->getIdentity());
  EXPECT_STREQ(made->getGroup(GroupKind::coldAisle)->getName(), "Row 5");
  rack.heat.power = NAN;
  EXPECT_FALSE(factory.makeRack(rack, groups));
}

// A die gets the material that its record names by serial. If none is named, or nothing has that
// serial, it gets silicon.
TEST_F(ObjectFactoryTest, GivesDiesTheMaterialOfTheirRecordOrElseSilicon) {
  MaterialAttributeRecord material;
  const auto& own = *project.attributeLibrary.add(std::make_unique<PRJMaterialP>(initMaterialRecord(material, "GaN")));
  const auto materialOf = [&](const EntityRecord& named) {
    PartRecord part = findPartType(TypeCode::die)->makeRecord("", nullptr);
    auto die = part.get<DieRecord>();
    if (named.serial != zynserial()) die.material = named;
    part.set(die);
    ObjectRecord record = recordOf(TypeCode::die, "Die");
    const PRJTransfObj* const made = factory.createObject({}, record, &part);
    const PRJEntity& found = made->getAttribute(AttributeType::material)->entity();
    // The material that was settled on is written into the part record, also when it is silicon.
    EXPECT_EQ(part.get<DieRecord>().material, found.getIdentity());
    return &found;
  };
  EXPECT_EQ(materialOf(own.getIdentity()), &own);
  const PRJEntity* const silicon = materialOf({});
  EXPECT_STREQ(silicon->getName(), "Silicon (Pure)");
  // Compared by address, so this also shows that the silicon of the call before is used again.
  EXPECT_EQ(materialOf({{{7}}, "Gone"}), silicon);
}

// A senseless number is refused, or gives an object whose pieces can be read.
TEST_F(ObjectFactoryTest, MakesNoneOfANumberThatIsNone) {
  constexpr double infinite = std::numeric_limits<double>::infinity(), none = std::numeric_limits<double>::quiet_NaN();
  for (const PartType& type : getPartTypes()) {
    const PartRecord usual = type.makeRecord("Part", nullptr);
    const RecordLayout& layout = type.getLayout();
    for (const RecordLayout::Field& field : layout.fields) {
      const bool isDouble = field.type == RecordLayout::typeOf<double>;
      if (!isDouble && field.type != RecordLayout::typeOf<float>) continue;
      for (const double number : {infinite, none, 1e18, -1e18, 1e-30, 0.}) {
        SCOPED_TRACE(std::to_string(type.typeCode) + ' ' + field.name + ' ' + std::to_string(number));
        PartRecord part = usual;
        // The finite numbers above fit a float as well, whose range ends near 3.4e38, so isfinite
        // of number holds for both types. With 1e39 among them it would not.
        const RecordLayout::Value value =
            isDouble ? RecordLayout::Value(number) : RecordLayout::Value(static_cast<float>(number));
        layout.set(field, part.data(), value);
        ObjectRecord record = recordOf(type.typeCode, "Part");
        const auto made = factory.make(record, &part);
        EXPECT_EQ(made != nullptr, std::isfinite(number));
        // Asks a composite for its children because extreme sizes must not stop it from building
        // them. The result itself is not checked.
        if (made && made->asComposite()) made->asComposite()->children();
      }
    }
  }
}

// Points with their flag set count for the numbering, and -1 asks for the number after the highest
// of them.
TEST_F(ObjectFactoryTest, NumbersNewWirePointsOnFromTheHighest) {
  ObjectRecord record = recordOf(TypeCode::wire, "Wire");
  PartRecord part = findPartType(TypeCode::wire)->makeRecord("", nullptr);
  PRJComposite& wire = *factory.createObject({}, record, &part)->asComposite();
  const auto add = [&](int32_t number, uint32_t isNumbered) {
    WirePointRecord point;
    point.values.setNumber(number);
    point.values.flag = isNumbered;
    part = PartRecord(TypeCode::wirePoint, point);
    record = recordOf(TypeCode::wirePoint, "Corner");
    EXPECT_TRUE(factory.createObject(wire.getSerial(), record, &part));
    return part.get<WirePointRecord>().values.getNumber();
  };
  EXPECT_EQ(add(5, 1), 5);
  EXPECT_EQ(add(9, 0), 9);  // which does not count
  EXPECT_EQ(add(-1, 1), 6);
  EXPECT_EQ(add(-1, 1), 7);
  EXPECT_EQ(add(12, 1), 12);
  EXPECT_EQ(add(-1, 1), 13);
  ObjectTree tree(project);
  // The wire has six points by now: 5, 9, 6, 7, 12 and 13. Deleting four from the back leaves 5
  // and 9.
  for (std::size_t left = 6; left > 2; --left) {
    EXPECT_EQ(tree.deleteObject(wire.userChildren().back()->getSerial()), 1);
  }
  EXPECT_EQ(tree.deleteObject(wire.userChildren().back()->getSerial()), 0);  // a wire has two ends
  EXPECT_EQ(tree.reparentObject(wire.userChildren().back()->getSerial(), wire.getSerial(), 1, false), 1);
  EXPECT_EQ(wire.userChildren().size(), 2u);
  // The highest is taken from the points that are left. After the deletions that is 5 again, as 9
  // does not count.
  EXPECT_EQ(add(-1, 1), 6);
  // What comes back counts again.
  EXPECT_EQ(add(20, 1), 20);
  // With 20 taken out the highest is the 6 added above, hence 7. Brought back, 20 is the highest
  // again, hence 21.
  TakenObject taken;
  ASSERT_TRUE(TreeChanges(project).take(*wire.userChildren().back(), taken));
  EXPECT_EQ(add(-1, 1), 7);
  ASSERT_TRUE(TreeChanges(project).bringBack(taken));
  EXPECT_EQ(add(-1, 1), 21);
  // Behind the last number there can be there is none.
  constexpr int32_t last = std::numeric_limits<int32_t>::max();
  EXPECT_EQ(add(last, 1), last);
  // One more than the highest would overflow int32_t. Numbering goes on with 1 and 2 instead,
  // although the point with the last number is still in the wire.
  EXPECT_EQ(add(-1, 1), 1);
  EXPECT_EQ(add(-1, 1), 2);
}

// Components that name no block correction share one, which is not that of the board itself. One
// that names its own keeps it.
TEST_F(ObjectFactoryTest, GivesBoardsTheirThermalAttributeAndOneCorrectionWithTheirComponents) {
  PartRecord part = findPartType(TypeCode::board)->makeRecord("", nullptr);
  ObjectRecord record = recordOf(TypeCode::board, "Board");
  PRJTransfObj& board = *factory.createObject({}, record, &part);
  const ProjectAttributes& attributes = project.attributes;
  EXPECT_EQ(board.getAttribute(AttributeType::thermal), attributes.getNonConductingThermal());
  EXPECT_STREQ(board.getGroup(GroupKind::blockCorrection)->getName(), "Board-1");

  const auto addComponent = [&](const char* name, const EntityRecord& group) {
    PartRecord component = findPartType(TypeCode::component)->makeRecord("", nullptr);
    ObjectRecord its = recordOf(TypeCode::component, name);
    its.groups[static_cast<std::size_t>(GroupKind::blockCorrection)] = group;
    return factory.createObject(board.getSerial(), its, &component)->getGroup(GroupKind::blockCorrection);
  };
  PRJGroup* const shared = addComponent("Chip", {});
  EXPECT_STREQ(shared->getName(), "Board Comp-2");
  EXPECT_EQ(addComponent("Coil", {}), shared);
  EntityRecord own;
  own.setName("Own");
  own = project.groups.add(GroupKind::blockCorrection, own)->getIdentity();
  EXPECT_STREQ(addComponent("Fuse", own)->getName(), "Own");

  auto conducting = part.get<PCBRecord>();
  conducting.mode = BoardMode::byPercentage;
  part.set(conducting);
  ObjectRecords records(project);
  // While the board is deactivated, the change leaves no 1 among the marks. They are not cleared
  // in between, so the second call adds just that one.
  board.state.deactivated = 1;
  clearMarks();
  records.setSmartPartRecord(board, part);
  EXPECT_EQ(marks(), "mg");
  EXPECT_EQ(board.getAttribute(AttributeType::thermal), attributes.getConductingThermal());
  board.state.deactivated = 0;
  records.setSmartPartRecord(board, part);
  EXPECT_EQ(marks(), "mg1");
}

// The name is cut to make room for the suffix: 30 characters become 25, and with the 7 of "
// Comp-1" the group name has 32.
TEST_F(ObjectFactoryTest, NamesBlockCorrectionsAfterParts) {
  PRJTransfObj* const block = create(TypeCode::solidCuboid, "A name of thirty characters ab");
  PRJGroup* const group = factory.getBlockCorrectionFor(*block);
  EXPECT_STREQ(group->getName(), "A name of thirty characte Comp-1");
  // Given a serial, the method returns the group that has it. Given none, it makes another with
  // the next number.
  EXPECT_EQ(factory.getBlockCorrectionFor(*block, group->getSerial()), group);
  EXPECT_STREQ(factory.getBlockCorrectionFor(*block)->getName(), "A name of thirty characte Comp-2");
  // One that another part has by its number is not taken over.
  PRJTransfObj* const named = create(TypeCode::solidCuboid, group->getName());
  EXPECT_NE(factory.getBlockCorrectionFor(*named), group);
}

}  // namespace
