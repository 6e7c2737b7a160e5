// How holes come into blocks and walls, and what becomes of the blocks.
#include "attributes/PRJMaterialP.h"
#include "project/operations/NumberedRequests.h"
#include "project/operations/ObjectTree.h"
#include "project/operations/PartTypes.h"
#include "smartparts/GOEnclosure.h"
#include "support/RecordedModel.h"

namespace {

using testing::ElementsAre;

class Holes : public RecordedModel {
 protected:
  // Gives null for a plain block too, so a null result means that the serial has no block with
  // holes behind it at the moment.
  GOBlockWithHoles* blockOf(const zynserial& serial) {
    return dynamic_cast<GOBlockWithHoles*>(project.findEntity(serial));
  }
  HoleRecord hole(const char* name) {
    // Only the name is filled in. The request that makes the hole writes the serial into the
    // record, from where the tests take it.
    HoleRecord record;
    record.identity.setName(name);
    return record;
  }

  ObjectFactory factory{project};
  ObjectTree tree{project};
};

TEST_F(Holes, TurnAPlainBlockIntoOneWithHolesAndBack) {
  // Neighbours on both sides show whether the exchanged block returns to its own place among the
  // children.
  create(TypeCode::solidCuboid, "First");
  PRJTransfObj& plain = *create(TypeCode::solidCuboid, "Block");
  create(TypeCode::solidCuboid, "Last");
  MaterialAttributeRecord record;
  auto& copper = *project.attributeLibrary.add(std::make_unique<PRJMaterialP>(initMaterialRecord(record, "Copper")));
  plain.attachAttribute(copper);
  // Copied now because the first hole puts another object in the place of this one, after which
  // the reference must not be used. The serial is what stays the same.
  const zynserial serial = plain.getSerial();
  const ZYNDoubleBox box = plain.getGlobalBox();
  clearMarks();

  HoleRecord first = hole("Vent"), second = hole("Window");
  // The first hole exchanges the plain block for a GOBlockWithHoles that takes over serial,
  // material, box and position. The last argument, 1, becomes the collapse direction.
  EXPECT_EQ(factory.addBlockHole(serial, first, 1), 1);
  EXPECT_EQ(project.state.status, ProjectStatus::becameHoleBlock);
  EXPECT_THAT(observer.take(), ElementsAre("object removed Block", "object added Block"));
  GOBlockWithHoles* const block = blockOf(serial);
  ASSERT_TRUE(block);
  EXPECT_EQ(block->getCollapseDirection(), 1);
  EXPECT_EQ(block->getAttribute(AttributeType::material), &copper);
  // Positions count from one: "First" is 1 and the block is 2.
  EXPECT_EQ(block->getSiblingPosition(), 2u);
  EXPECT_EQ(block->computeGlobalExtentBox().size(), box.size());
  EXPECT_EQ(project.findEntity(first.identity.serial)->getParent(), block);

  clearMarks();
  // The block has holes already, so it is kept as it is. The direction 2 asked for here is ignored
  // and 1 remains.
  EXPECT_EQ(factory.addBlockHole(serial, second, 2), 1);
  EXPECT_EQ(block->getCollapseDirection(), 1);
  EXPECT_EQ(project.state.status, ProjectStatus::none);
  EXPECT_EQ(marks(), "mg");
  EXPECT_THAT(observer.take(), ElementsAre("object changing Block", "object added Window"));
  EXPECT_EQ(factory.addBlockHole(serial, second, 0), 0);  // its serial is taken
  EXPECT_EQ(project.state.status, ProjectStatus::objectExists);

  // One hole is left after this, so the block is still the same object.
  EXPECT_EQ(tree.deleteObject(first.identity.serial), 1);
  EXPECT_EQ(blockOf(serial), block);
  observer.take();
  // With its last hole gone the block is exchanged for a plain one, and the observer hears of that
  // before it hears of the hole. The pointer to the old block must not be used from here on.
  EXPECT_EQ(tree.deleteObject(second.identity.serial), 1);
  EXPECT_THAT(observer.take(), ElementsAre("object changing Block", "object removed Block", "object added Block",
                                           "object removed Window"));
  const PRJTransfObj* const again = project.findEntity(serial);
  EXPECT_EQ(again->getTypeCode(), uint32_t{TypeCode::solidCuboid});
  EXPECT_EQ(again->getAttribute(AttributeType::material), &copper);
  EXPECT_THAT(content(root()), ElementsAre("First", "Block", "Last"));
}

TEST_F(Holes, LeaveAPlateInItsPlane) {
  PRJTransfObj& plate = *create(TypeCode::solidCuboid, "Plate");
  // The plate is already collapsed in direction 3, which wins over the 1 that comes with the hole.
  plate.setCollapse(1, 3);
  const zynserial serial = plate.getSerial();
  HoleRecord vent = hole("Vent");
  EXPECT_EQ(factory.addBlockHole(serial, vent, 1), 1);
  EXPECT_EQ(blockOf(serial)->getCollapseDirection(), 3);
}

TEST_F(Holes, AreMadeLikeAnyObjectToo) {
  PRJTransfObj& plain = *create(TypeCode::solidCuboid, "Block");
  const zynserial serial = plain.getSerial();
  PartRecord part = findPartType(TypeCode::hole)->makeRecord("", nullptr);
  ObjectRecord record = recordOf(TypeCode::hole, "Vent");
  observer.take();
  // The parent is named by the serial of a plain block. That block is exchanged first, so the
  // hole's parent is the new object. Here the hole is reported as well, unlike the first hole of
  // addBlockHole.
  const PRJTransfObj* const made = factory.createObject(serial, record, &part);
  ASSERT_TRUE(made);
  EXPECT_EQ(made->getParent(), blockOf(serial));
  EXPECT_EQ(project.state.status, ProjectStatus::becameHoleBlock);
  EXPECT_THAT(observer.take(), ElementsAre("object removed Block", "object added Block", "object added Vent"));
  HoleRecord other = hole("Slot");
  // An assembly cannot be turned into a block with holes, so nothing is made.
  EXPECT_EQ(factory.addBlockHole(create(TypeCode::assembly, "Case")->getSerial(), other, 0), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::notMade);
}

TEST_F(Holes, GoIntoTheWallsOfAnEnclosure) {
  PartRecord part = findPartType(TypeCode::enclosure)->makeRecord("", nullptr);
  ObjectRecord record = recordOf(TypeCode::enclosure, "Cabinet");
  auto& cabinet = dynamic_cast<GOEnclosure&>(*factory.createObject({}, record, &part));
  NumberedRequests requests(project);
  const auto add = [&](int32_t place, const char* name) {
    auto request = makeRequest(zynserial(cabinet.getSerial()), place, hole(name));
    // The request is changed in place, which is why the new serial can be read from it afterwards.
    EXPECT_EQ(requests.objectRecordOperation(307, NumberedRequests::bytesOf(request)), 1);
    return request.rest.rest.first.identity.serial;
  };
  const zynserial window = add(3, "Window");
  // There is no wall 9, and the hole lands in wall 0.
  add(9, "Vent");
  EXPECT_EQ(project.findEntity(window)->getParent(), &cabinet.getWall(3));
  EXPECT_THAT(content(cabinet.getWall(0)), ElementsAre("Vent"));
  // Request 301 carries no part values of its own and takes them from the remembered part, which
  // therefore has to be that of a hole.
  project.rememberedPart = findPartType(TypeCode::hole)->makeRecord("", nullptr);
  // With an enclosure as parent, the number at the end picks the wall.
  auto request = makeRequest(zynserial(cabinet.getSerial()), recordOf(TypeCode::hole, "Door"), uint32_t{3});
  EXPECT_EQ(requests.objectRecordOperation(301, NumberedRequests::bytesOf(request)), 1);
  EXPECT_THAT(content(cabinet.getWall(3)), ElementsAre("Window", "Door"));

  const zynserial wall = cabinet.getWall(3).getSerial();
  for (const zynserial& serial : {window, request.rest.first.identity.serial}) {
    EXPECT_EQ(tree.deleteObject(serial), 1);
  }
  EXPECT_EQ(blockOf(wall), &cabinet.getWall(3));  // a wall stays what it is
  // A wall can be neither deleted nor moved by itself. It goes only with its enclosure.
  EXPECT_EQ(tree.deleteObject(wall), 0);
  EXPECT_EQ(tree.reparentObject(wall, root().getSerial(), 1, false), 0);
  EXPECT_EQ(tree.deleteObject(cabinet.getSerial()), 1);
  EXPECT_FALSE(project.findEntity(wall));
}

}  // namespace
