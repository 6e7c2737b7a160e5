// Requests about attributes that a smart assembly keeps for itself: they look there or in the library, never in both.
#include <gmock/gmock.h>

#include "attributes/PRJCircuitP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJSourceP.h"
#include "attributes/PRJSurfaceP.h"
#include "attributes/PRJThermalP.h"
#include "attributes/PRJTransientP.h"
#include "geometry/PRJSolidCuboid.h"
#include "geometry/PRJWirePoint.h"
#include "project/operations/AttributeAssignment.h"
#include "project/operations/AttributeItems.h"
#include "project/operations/DomainDetails.h"
#include "project/operations/ObjectRecords.h"
#include "project/operations/ObjectTree.h"
#include "records/CompactComponentRecord.h"
#include "records/ComponentRecord.h"
#include "records/DieRecord.h"
#include "records/EDARecord.h"
#include "records/FanRecord.h"
#include "records/FixedFlowRecord.h"
#include "records/HeatSinkRecord.h"
#include "records/HoleRecord.h"
#include "records/PCBRecord.h"
#include "records/RecirculationRecords.h"
#include "records/SquareDiffuserRecord.h"
#include "records/TECRecord.h"
#include "records/WirePointRecord.h"
#include "records/WireRecord.h"
#include "smartparts/GOBlockWithHoles.h"
#include "smartparts/GOWire.h"
#include "smartparts/electronics/SmartAssembly.h"
#include "support/RecordedModel.h"

namespace {

// Puts a smart assembly, lamp, below the root of the recorded model. The members are initialised
// in the order written: owner reads the serial of lamp, so lamp has to stand before it.
class SmartAssemblyRequests : public RecordedModel {
 protected:
  // Builds an attribute from a default record in which just the name is filled in. The caller
  // decides who owns it, the library or an assembly.
  template <class Attribute, class Record>
  static std::unique_ptr<Attribute> make(const char* name) {
    Record record;
    record.identity.setName(name);
    return std::make_unique<Attribute>(record);
  }
  // Gives the new attribute to lamp and returns its serial. The library does not learn of it, so a
  // request finds it only by way of the assembly.
  template <class Attribute, class Record>
  zynserial keep(const char* name) {
    return lamp.addAttribute(make<Attribute, Record>(name)).getSerial();
  }

  SmartAssembly& lamp = *root().addChild(std::make_unique<SmartAssembly>());
  const zynserial owner = lamp.getSerial();
  AttributeItems items{project};
};

TEST_F(SmartAssemblyRequests, ChangeItemsWhereTheOwnerSays) {
  SourceAttributeRecord option;
  option.settings.variable = PRJSourceP::temperature;
  option.settings.active = 1;
  SubFunctionAttributeRecord function;
  CircuitElementAttributeRecord element;
  DebyeAttributeRecord term;
  const zynserial source = keep<PRJSourceP, SourceAttributeRecord>("Source"),
                  transient = keep<PRJTransientP, TransientAttributeRecord>("Transient"),
                  material = keep<PRJMaterialP, MaterialAttributeRecord>("Material");
  CircuitAttributeRecord wanted;
  // The call writes the new serial into the record, which is how the test can ask the assembly for
  // the circuit afterwards. The library must still list no circuit.
  EXPECT_EQ(items.createCircuitFromRecord(wanted, owner), 1);
  const zynserial circuit = wanted.identity.serial;
  EXPECT_TRUE(lamp.findAttributeBySerial(circuit));
  EXPECT_EQ(project.attributeLibrary.list(AttributeType::circuit).size(), 0u);

  // The same requests run twice. With the serial of lamp they find the attributes and return 1.
  // With an empty serial they look in the library, find nothing and return 0.
  for (const zynserial& named : {owner, zynserial()}) {
    const int expected = named == owner;
    // Needed in both rounds, since the status is compared at the end of each and must not come
    // from the round before.
    clearMarks();
    EXPECT_EQ(items.addSourceOption(source, option, named), expected);
    EXPECT_EQ(items.compareSourceOption(source, option, named), expected);
    EXPECT_EQ(items.addTransientSubFunction(transient, function, named), expected);
    EXPECT_EQ(items.addCircuitElement(circuit, element, named), expected);
    EXPECT_EQ(items.addDebyeTerm(material, term, named), expected);
    // In the first round the status stems from compareSourceOption, which met the option added
    // just before it. The three successful calls after it leave that status alone.
    EXPECT_EQ(project.state.status, expected ? ProjectStatus::equalExists : ProjectStatus::missing);
  }
  const PRJSourceP& ofLibrary = *project.attributeLibrary.add(make<PRJSourceP, SourceAttributeRecord>("Source"));
  // An attribute of the library is not found when the request names a smart assembly, even though
  // the serial is right. Naming the root, which keeps no attributes, leads to the library again.
  EXPECT_EQ(items.addSourceOption(ofLibrary.getSerial(), option, owner), 0);
  EXPECT_EQ(items.addSourceOption(ofLibrary.getSerial(), option, root().getSerial()), 1);  // which owns none

  // The library has one of that serial already: the assembly gets another one.
  CircuitAttributeRecord known;
  EXPECT_EQ(items.createCircuitFromRecord(known), 1);
  const zynserial first = known.identity.serial;
  // After the first call the record carries the serial of the circuit in the library, so sending
  // it again is refused as equal.
  EXPECT_EQ(items.createCircuitFromRecord(known), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::equalExists);
  EXPECT_EQ(items.createCircuitFromRecord(known, owner), 1);
  EXPECT_FALSE(known.identity.serial == first);
}

TEST_F(SmartAssemblyRequests, AssignWhatAnAssemblyAroundTheObjectKeeps) {
  // The cuboid lies two levels below lamp, inside a second smart assembly that keeps nothing. The
  // search therefore has to go on outwards past the nearest assembly.
  auto& bulb = *lamp.addChild(std::make_unique<SmartAssembly>())->addChild(std::make_unique<PRJSolidCuboid>());
  PRJTransfObj& outside = *create(TypeCode::solidCuboid, "Outside");
  PRJProperty& own = lamp.addAttribute(make<PRJThermalP, ThermalAttributeRecord>("Heat"));
  // Has the same name as the attribute of lamp but is a different object, so comparing addresses
  // tells which of the two was assigned.
  PRJProperty& namesake = *project.attributeLibrary.add(make<PRJThermalP, ThermalAttributeRecord>("Heat"));
  AttributeAssignment assignment(project);
  const auto assign = [&](const PRJTransfObj& object, uint32_t type = AttributeType::thermal) {
    // The request names the attribute of lamp for either object. An object inside lamp gets that
    // very attribute. One outside cannot reach it and gets the namesake from the library, found by
    // its name. A type that does not fit the attribute makes the request fail.
    return assignment.assignAttribute({object.getSerial(), own.getIdentity(), type});
  };
  EXPECT_EQ(assign(bulb), 1);
  EXPECT_EQ(bulb.getAttribute(AttributeType::thermal), &own);
  EXPECT_EQ(project.state.status, ProjectStatus::unsupportedAttribute);  // the library does not have it
  EXPECT_EQ(assign(outside), 1);
  EXPECT_EQ(outside.getAttribute(AttributeType::thermal), &namesake);
  EXPECT_EQ(assign(bulb, AttributeType::material), 0);
}

TEST_F(SmartAssemblyRequests, FindTheTransientThatARecordNamesWhereItIsKept) {
  const PRJProperty& transient = lamp.addAttribute(make<PRJTransientP, TransientAttributeRecord>("Pulse"));
  SourceAttributeRecord option;
  option.settings.variable = PRJSourceP::temperature;
  option.settings.active = 1;
  option.transient = transient.getIdentity();
  // Both the source and the transient it names are kept by lamp. The use count shows that the
  // option was tied to the kept transient and did not lose it on the way.
  EXPECT_EQ(items.addSourceOption(keep<PRJSourceP, SourceAttributeRecord>("Source"), option, owner), 1);
  EXPECT_EQ(transient.getUseCount(), 1u);
  auto& point = *lamp.addChild(std::make_unique<GOWire>())->addChild(std::make_unique<PRJWirePoint>());
  WirePointRecord record = point.getRecord();
  record.transient = transient.getIdentity();
  // No owner is passed here. The point lies in a wire inside lamp, and the transient is found from
  // that place, which brings the second use.
  EXPECT_EQ(DomainDetails(project).setWirePoint(point.getSerial(), record), 1);
  EXPECT_EQ(transient.getUseCount(), 2u);
}

// Deduces from a pointer to member the class that the member belongs to. It is used inside
// decltype alone and is not called, so it needs no body.
template <class Record, class Field>
Record holderOf(Field Record::*);

// Enters an attribute in one field of the record inside a part. The record is taken out as a copy,
// so without the final set the change would be lost.
template <auto member>
void name(PartRecord& part, const EntityRecord& attribute) {
  auto record = part.get<decltype(holderOf(member))>();
  record.*member = attribute;
  part.set(record);
}

// Does the same one level deeper. The pointer belongs to AirTreatment and not to the record in the
// part, so holderOf would deduce the wrong class and RecircDevRecord is written out.
template <auto member>
void nameInTreatment(PartRecord& part, const EntityRecord& attribute) {
  auto record = part.get<RecircDevRecord>();
  record.treatment.*member = attribute;
  part.set(record);
}

// This record refers to its ambient by the serial alone and not by a whole identity, which is why
// the template above does not fit.
void nameAmbientOfDiffuser(PartRecord& part, const EntityRecord& attribute) {
  auto record = part.get<SquareDiffuserRecord>();
  record.ambient = attribute.serial;
  part.set(record);
}

TEST_F(SmartAssemblyRequests, KeepWhatHangsOnAPartWhoseRecordComesBackUnchanged) {
  // A row holds the type of the part, the type of the attribute and the function that enters such
  // an attribute in the right field. Parts with several attribute fields have a row for each one
  // tested, so a field that gets lost shows up by itself. A new field of this kind needs a row of
  // its own.
  const struct {
    uint32_t part, attribute;
    void (*name)(PartRecord& part, const EntityRecord& attribute);
  } cases[] = {{TypeCode::wirePoint, AttributeType::transient, name<&WirePointRecord::transient>},
               {TypeCode::hole, AttributeType::material, name<&HoleRecord::material>},
               {TypeCode::hole, AttributeType::resistance, name<&HoleRecord::resistance>},
               {TypeCode::board, AttributeType::material, name<&PCBRecord::dielectric>},
               {TypeCode::board, AttributeType::material, name<&PCBRecord::conductor>},
               {TypeCode::component, AttributeType::material, name<&ComponentRecord::material>},
               {TypeCode::networkPart, AttributeType::material, name<&CompactComponentRecord::underfill>},
               {TypeCode::die, AttributeType::material, name<&DieRecord::material>},
               {TypeCode::thermoElectricCooler, AttributeType::material, name<&TECRecord::ceramicMaterial>},
               {TypeCode::fan, AttributeType::transient, name<&FanRecord::transient>},
               {TypeCode::fan, AttributeType::material, name<&FanRecord::baseMaterial>},
               {TypeCode::fan, AttributeType::material, name<&FanRecord::hubMaterial>},
               {TypeCode::wire, AttributeType::circuit, name<&WireRecord::firstCircuit>},
               {TypeCode::wire, AttributeType::circuit, name<&WireRecord::secondCircuit>},
               {TypeCode::heatSink, AttributeType::material, name<&HeatSinkRecord::adhesive>},
               {TypeCode::heatSink, AttributeType::material, name<&HeatSinkRecord::finMaterial>},
               {TypeCode::fixedFlow, AttributeType::ambient, name<&FixedFlowRecord::ambient>},
               {TypeCode::squareDiffuser, AttributeType::ambient, nameAmbientOfDiffuser},
               {TypeCode::recirculationDevice, AttributeType::ambient, nameInTreatment<&AirTreatment::ambient>},
               {TypeCode::recirculationDevice, AttributeType::fluid, nameInTreatment<&AirTreatment::fluid>},
               {TypeCode::designLayer, AttributeType::material, name<&EDALayerRecord::dielectricMaterial>},
               {TypeCode::designPowerLayer, AttributeType::material, name<&EDALayerRecord::dielectricMaterial>},
               {TypeCode::thermalVia, AttributeType::material, name<&EDAThermalViaRecord::platingMaterial>},
               {TypeCode::thermalVia, AttributeType::material, name<&EDAThermalViaRecord::fillMaterial>}};
  ObjectRecords records(project);
  for (const auto& [type, attribute, name] : cases) {
    SCOPED_TRACE(testing::Message() << "part " << type << ", attribute " << attribute);
    const AttributeClass& made = *findAttributeClass(attribute);
    // The attribute starts in the library under the name "Own". It is made through the class found
    // for its type, so the loop needs no code for single types.
    const PRJProperty& original = *project.attributeLibrary.add(made.make(made.makeRecord("Own", nullptr), {}));
    auto& assembly = *root().addChild(std::make_unique<SmartAssembly>());
    PRJTransfObj* parent = &assembly;
    // A hole is created inside a block with holes and a wire point inside a wire. The other parts
    // go straight into the assembly.
    if (type == TypeCode::hole) parent = assembly.addChild(std::make_unique<GOBlockWithHoles>());
    if (type == TypeCode::wirePoint) parent = assembly.addChild(std::make_unique<GOWire>());
    PartRecord part = findPartType(type)->makeRecord("Part", nullptr);
    name(part, original.getIdentity());
    ObjectRecord record = recordOf(type, "Part");
    const PRJTransfObj* const object = ObjectFactory(project).createObject(parent->getSerial(), record, &part);
    ASSERT_TRUE(object);
    // Afterwards the assembly has an attribute "Own" itself, and the part uses that one. The
    // original in the library is left with no uses, which is checked below.
    assembly.collectAllAttributes();
    const PRJProperty* const copy = assembly.findAttributeByName("Own", attribute);
    ASSERT_TRUE(copy);
    // How many uses a part makes of its attribute is left open, so the number is remembered and
    // compared with itself. It merely has to be above 0.
    const std::size_t uses = copy->getUseCount();
    EXPECT_GT(uses, 0u);

    // The record is read and written back without a change. If writing dropped the attribute the
    // count would fall, if it took a use twice the count would rise, and if it looked in the
    // library by name the original would gain a use.
    EXPECT_EQ(records.getSmartPartRecordBySerial(object->getSerial(), part), 1);
    EXPECT_EQ(records.setSmartPartRecordBySerial(object->getSerial(), part), 1);
    EXPECT_EQ(copy->getUseCount(), uses);
    EXPECT_EQ(original.getUseCount(), 0u);
    record = recordOf(type, "Twin");
    // The part still carries the identity of the first object and gets that of the twin before it
    // is used again. The attribute it names is found in the assembly, so the second object doubles
    // the count: one use becomes two.
    part.set(record.identity);
    EXPECT_TRUE(ObjectFactory(project).createObject(parent->getSerial(), record, &part));
    EXPECT_EQ(copy->getUseCount(), 2 * uses);
  }
}

TEST_F(SmartAssemblyRequests, GiveWhatLeavesItCopiesInTheLibrary) {
  PRJTransfObj& block = *create(TypeCode::solidCuboid, "Block", &lamp);
  // Asks the block afresh on each call, because its material is a different object after it has
  // left lamp.
  const auto materialOf = [&] { return dynamic_cast<PRJMaterialP*>(block.getAttribute(AttributeType::material)); };
  auto& finish = lamp.addAttribute(make<PRJSurfaceP, SurfaceAttributeRecord>("Shiny"));
  auto& copper = lamp.addAttribute(make<PRJMaterialP, MaterialAttributeRecord>("Copper"));
  // The surface hangs on the material and not on the block, so it has to be followed when the
  // material is copied.
  copper.attachments().attach(&finish, "surfacefinish", "property");
  ASSERT_TRUE(block.attachAttribute(copper));
  clearMarks();
  ObjectTree tree(project);
  const zynserial serial = block.getSerial();
  // A move within lamp leaves the material alone. The move to the root takes the block out of
  // reach of what lamp keeps, so copies of the material and of its surface are added to the
  // library, and the observer hears of them before it hears of the move.
  EXPECT_EQ(tree.reparentObject(serial, lamp.getSerial(), 1, true), 1);
  EXPECT_EQ(materialOf(), &copper);
  EXPECT_EQ(tree.reparentObject(serial, root().getSerial(), 1, true), 1);
  EXPECT_THAT(observer.take(), testing::ElementsAre("object reparented Block", "added Copper", "added Shiny",
                                                    "object reparented Block"));
  EXPECT_EQ(materialOf(), project.attributeLibrary.findByName<PRJMaterialP>("Copper"));
  EXPECT_EQ(materialOf()->getSurfaceFinish(), project.attributeLibrary.findByName<PRJSurfaceP>("Shiny"));
}

}  // namespace
