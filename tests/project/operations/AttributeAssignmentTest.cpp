/*
 * Tests how attributes from the project library are put on objects and taken off again through
 * records that name the object, the attribute, a face and an axis. Each call returns 1 or 0 and
 * may leave a status. The tests also follow the use count of the attribute, the marks for what has
 * gone out of date and the reports to the observer, because a change must keep these in step.
 */
#include "attributes/PRJAmbientP.h"
#include "attributes/PRJFluidP.h"
#include "attributes/PRJGridConstraintP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJRadiationP.h"
#include "attributes/PRJSourceP.h"
#include "attributes/PRJSurfExchP.h"
#include "attributes/PRJSurfaceP.h"
#include "attributes/PRJThermalP.h"
#include "attributes/PRJTransientP.h"
#include "geometry/PRJOverAll.h"
#include "geometry/PRJSourceCuboid.h"
#include "project/operations/AttributeAssignment.h"
#include "project/operations/GeometryTypes.h"
#include "project/operations/PartTypes.h"
#include "support/RecordedModel.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class AttributeAssignmentTest : public RecordedModel {
 protected:
  // The record type follows from the init function, so a caller names just the attribute class.
  // The library owns the new attribute, and the returned reference is valid while the library
  // keeps it.
  template <class Attribute, class Record>
  Attribute& add(Record& (*init)(Record&, const char*, const UnitSettings*), const char* name) {
    Record record;
    return *project.attributeLibrary.add(std::make_unique<Attribute>(init(record, name, nullptr)));
  }
  // Face 0 stands for the whole object and axis 0 for all three axes. Faces 1 to 6 are the sides
  // of a cuboid.
  AssignmentRecord recordFor(const PRJTransfObj& object, const PRJProperty& attribute, int face = 0, int axis = 0) {
    return {object.getSerial(), attribute.getIdentity(), attribute.getTypeCode(), face, axis};
  }

  AttributeAssignment assignment{project};
};

TEST_F(AttributeAssignmentTest, PutsAnAttributeOnAnObjectAndTakesItOff) {
  PRJTransfObj& block = *create(TypeCode::solidCuboid, "Block");
  const PRJMaterialP& copper = add<PRJMaterialP>(initMaterialRecord, "Copper");
  clearMarks();
  // A material belongs to the whole object, so face 3 must act just like face 0, both when it is
  // put on and when it is taken off.
  for (const int face : {0, 3}) {
    EXPECT_EQ(assignment.assignAttribute(recordFor(block, copper, face)), 1);
    EXPECT_EQ(block.getAttribute(AttributeType::material), &copper);
    EXPECT_EQ(marks(), "ms1");
    EXPECT_THAT(observer.take(), ElementsAre("object attributes changed Block"));
    EXPECT_TRUE(observer.changes.isAttributeChanged(AttributeType::material));
    EXPECT_EQ(assignment.unassignAttribute(recordFor(block, copper, face)), 1);
    EXPECT_FALSE(block.getAttribute(AttributeType::material));
    observer.take();
  }
  // Nothing is left to take off: the call returns 0 with a status, and the observer hears nothing.
  EXPECT_EQ(assignment.unassignAttribute(recordFor(block, copper)), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::notDetached);
  EXPECT_THAT(observer.take(), IsEmpty());
}

TEST_F(AttributeAssignmentTest, TakesASurfaceOffOneFaceAndLeavesTheOthers) {
  PRJTransfObj& block = *create(TypeCode::solidCuboid, "Block");
  const PRJSurfaceP &paint = add<PRJSurfaceP>(initSurfaceRecord, "Paint"),
                    &gold = add<PRJSurfaceP>(initSurfaceRecord, "Gold");
  EXPECT_EQ(assignment.assignAttribute(recordFor(block, gold, 2)), 1);
  // Without a face the paint covers all six sides and displaces the gold on side 2, whose use
  // count falls to zero.
  EXPECT_EQ(assignment.assignAttribute(recordFor(block, paint)), 1);
  EXPECT_EQ(gold.getUseCount(), 0u);
  // Removes one side of six. The later call without a face clears the other five, and only then is
  // the paint unused.
  EXPECT_EQ(assignment.unassignAttribute(recordFor(block, paint, 4)), 1);
  for (int face = 1; face <= 6; ++face) {
    EXPECT_EQ(block.getAttribute(AttributeType::surface, face), face == 4 ? nullptr : &paint) << face;
  }
  EXPECT_EQ(assignment.unassignAttribute(recordFor(block, paint)), 1);
  EXPECT_EQ(paint.getUseCount(), 0u);
  EXPECT_EQ(assignment.assignAttribute(recordFor(block, paint, 7)), 0);  // it has no slope
  EXPECT_EQ(project.state.status, ProjectStatus::notAttached);
}

TEST_F(AttributeAssignmentTest, LeavesAnObjectThatDoesNotTakeTheType) {
  // A rack needs a part record besides its object record, so it is made through the factory and
  // not through create.
  PartRecord part = findPartType(TypeCode::rack)->makeRecord("", nullptr);
  ObjectRecord record = recordOf(TypeCode::rack, "Rack");
  PRJTransfObj& rack = *ObjectFactory(project).createObject({}, record, &part);
  const PRJMaterialP& copper = add<PRJMaterialP>(initMaterialRecord, "Copper");
  for (PRJTransfObj* const object : {&rack, create(TypeCode::sourceCuboid, "Heat")}) {
    clearMarks();
    EXPECT_EQ(assignment.assignAttribute(recordFor(*object, copper)), 0);
    EXPECT_EQ(project.state.status, ProjectStatus::notAttached);
    // The mark m is set even though the assignment is refused. The observer and the use count stay
    // untouched.
    EXPECT_EQ(marks(), "m");
    EXPECT_THAT(observer.take(), IsEmpty());
  }
  EXPECT_EQ(copper.getUseCount(), 0u);
}

// Tries seven attributes on the geometry types, whichever of them a type accepts. The rule under
// test is that whatever was put on can be taken off again with no use left over.
TEST_F(AttributeAssignmentTest, TakesOffWhatItHasPutOnWhateverTheClass) {
  const PRJProperty* const attributes[] = {
      &add<PRJMaterialP>(initMaterialRecord, "Copper"),      &add<PRJSurfaceP>(initSurfaceRecord, "Paint"),
      &add<PRJSurfExchP>(initSurfaceExchangeRecord, "Fins"), &add<PRJThermalP>(initThermalRecord, "Warm"),
      &add<PRJRadiationP>(initRadiationRecord, "Shining"),   &add<PRJAmbientP>(initAmbientRecord, "Outside"),
      &add<PRJTransientP>(initTransientRecord, "Day")};
  constexpr int noFace = 9;
  for (const GeometryType& type : geometryTypes()) {
    if (type.typeCode == TypeCode::networkPart) continue;  // which keeps a material
    PRJTransfObj& object = *root().addChild(type.make(recordOf(type.typeCode, type.defaultName)));
    for (const PRJProperty* const attribute : attributes) {
      SCOPED_TRACE(std::string(type.defaultName) + ' ' + attribute->getName());
      // Face 9 exists on no object, so putting an attribute there must fail, even for attributes
      // that ignore the face when they are taken off.
      EXPECT_EQ(assignment.assignAttribute(recordFor(object, *attribute, noFace)), 0);
      if (!assignment.assignAttribute(recordFor(object, *attribute))) continue;
      for (const int face : {1, 2, noFace}) {
        const unsigned uses = attribute->getUseCount();
        const int isOff = assignment.unassignAttribute(recordFor(object, *attribute, face));
        // A removal that reports success must leave that face empty, and one that reports failure
        // must not have changed the use count. For a material, face 1 already removes it, so face
        // 2 must fail and release nothing more.
        EXPECT_TRUE(isOff ? !object.getAttribute(attribute->getTypeCode(), face) : attribute->getUseCount() == uses);
      }
      // Clears whatever the single faces left. Its result is not checked, since the attribute may
      // be off already.
      assignment.unassignAttribute(recordFor(object, *attribute));
      EXPECT_EQ(attribute->getUseCount(), 0u);
    }
  }
}

TEST_F(AttributeAssignmentTest, FindsAnUnknownSerialByItsName) {
  PRJTransfObj& block = *create(TypeCode::solidCuboid, "Block");
  add<PRJMaterialP>(initMaterialRecord, "Copper");
  const PRJMaterialP& later = add<PRJMaterialP>(initMaterialRecord, "Copper");
  const PRJThermalP& thermal = add<PRJThermalP>(initThermalRecord, "Copper");
  AssignmentRecord record = recordFor(block, later);
  // No attribute has this serial, so the search falls back on the name and type in the record. Of
  // the two materials called Copper, the one added later is found.
  record.attribute.serial = {{7}};
  EXPECT_EQ(assignment.assignAttribute(record), 1);
  // This status remains although the call returned 1, so success must be read from the return
  // value.
  EXPECT_EQ(project.state.status, ProjectStatus::unsupportedAttribute);
  EXPECT_EQ(block.getAttribute(AttributeType::material), &later);
  // Without a type, the name alone finds the thermal attribute, which was added last.
  EXPECT_EQ(assignment.findAttributeByName("Copper"), &thermal);
  record.attribute.setName("Tin");
  EXPECT_EQ(assignment.assignAttribute(record), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::missing);
  record = recordFor(block, later);
  // An object is given by serial alone, so there is no name to fall back on. Taking off from an
  // unknown object returns 0 and leaves the status as it was.
  record.object = {{7}};
  EXPECT_EQ(assignment.assignAttribute(record), 0);
  project.state.status = ProjectStatus::none;
  EXPECT_EQ(assignment.unassignAttribute(record), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::none);
}

TEST_F(AttributeAssignmentTest, ReplacesGridConstraintsByAxis) {
  PRJTransfObj &assembly = *create(TypeCode::assembly, "Case"),
               &block = *create(TypeCode::solidCuboid, "Block", &assembly);
  const PRJGridConstraintP &fine = add<PRJGridConstraintP>(initGridConstraintRecord, "Fine"),
                           &coarse = add<PRJGridConstraintP>(initGridConstraintRecord, "Coarse");
  clearMarks();
  // Axis 2 alone is one use. The next call, without an axis, fills all three axes, so coarse has
  // three uses and fine has none.
  EXPECT_EQ(assignment.assignAttribute(recordFor(block, fine, 0, 2)), 1);
  EXPECT_EQ(fine.getUseCount(), 1u);
  EXPECT_EQ(assignment.assignAttribute(recordFor(block, coarse)), 1);
  EXPECT_EQ(fine.getUseCount(), 0u);
  EXPECT_EQ(coarse.getUseCount(), 3u);
  EXPECT_EQ(marks(), "mg");
  std::vector<ZYNSerial> users;
  assignment.collectGridConstraintUsers(coarse.getSerial(), users);
  // The block is listed once despite its three uses, and the assembly around it is not listed.
  EXPECT_THAT(users, ElementsAre(block.getSerial()));
  EXPECT_EQ(assignment.unassignAttribute(recordFor(block, coarse, 0, 1)), 1);
  EXPECT_EQ(coarse.getUseCount(), 2u);
  EXPECT_TRUE(observer.changes.has(zyndata::Change::gridConstraint));
}

TEST_F(AttributeAssignmentTest, PutsOutOfDateWhatDependsOnTheType) {
  PRJTransfObj &block = *create(TypeCode::solidCuboid, "Block"), &heat = *create(TypeCode::sourceCuboid, "Heat");
  PRJTransfObj& off = *create(TypeCode::solidCuboid, "Off");
  off.state.deactivated = 1;
  const PRJThermalP& warm = add<PRJThermalP>(initThermalRecord, "Warm");
  const PRJSourceP& source = add<PRJSourceP>(initSourceRecord, "Source");
  const struct {
    PRJTransfObj& object;
    const PRJProperty& attribute;
    const char* marks;
  } cases[] = {{block, warm, "mg0"}, {off, warm, "mg"}, {heat, source, "mg"}};
  for (const auto& [object, attribute, expected] : cases) {
    clearMarks();
    EXPECT_EQ(assignment.assignAttribute(recordFor(object, attribute)), 1);
    EXPECT_EQ(marks(), expected);
    clearMarks();
    EXPECT_EQ(assignment.unassignAttribute(recordFor(object, attribute)), 1);
    EXPECT_EQ(marks(), expected);
  }
  // Once the source is collapsed, the face in the record decides its side: face 1 gives side 1 and
  // face 2 gives side 0.
  heat.setCollapse(1, 3);
  assignment.assignAttribute(recordFor(heat, source, 1));
  EXPECT_EQ(dynamic_cast<PRJSourceCuboid&>(heat).getSide(), 1u);
  assignment.assignAttribute(recordFor(heat, source, 2));
  EXPECT_EQ(dynamic_cast<PRJSourceCuboid&>(heat).getSide(), 0u);
}

TEST_F(AttributeAssignmentTest, FillsTheDomain) {
  const PRJFluidP& air = add<PRJFluidP>(initFluidRecord, "Air");
  // A fluid on the thermal domain becomes the fluid of the project, and is reported as a change of
  // the model settings, not of an object.
  EXPECT_EQ(assignment.assignAttribute(recordFor(*project.getThermalDomain(), air)), 1);
  EXPECT_EQ(project.getDomainFluid(), &air);
  EXPECT_THAT(observer.take(), ElementsAre("model settings changed"));
}

TEST_F(AttributeAssignmentTest, TakesOverTheLibraryOfAnotherProject) {
  auto other = std::make_unique<Project>(Project::Roots::standard);
  // Copied before the library changes hands, so the lookup below does not depend on the other
  // project.
  const zynserial serial = other->attributes.getConductingThermal()->getSerial();
  auto here = std::make_unique<Project>(Project::Roots::none);
  AttributeAssignment(*here).takeOverAttributes(*other);
  EXPECT_TRUE(here->attributeLibrary.find<PRJThermalP>(serial));
  // The uses that the attribute had in the other project must not come along.
  EXPECT_EQ(here->attributeLibrary.find<PRJThermalP>(serial)->getUseCount(), 0u);
  // The project that took the attributes goes first, so destroying the other one must work after
  // they are gone.
  here.reset();
  other.reset();
}

}  // namespace
