/*
 * Moves, turns, resizes and stretches objects and checks their geometry, marks and messages. The
 * operations return 1 when done and 0 when refused, and a refused turn leaves its reason in
 * project.state.status. Objects come from create or the factory, or are added to a parent
 * directly. Two limits get tests of their own: a carried object turns about its carrier's axis
 * alone, and some parents put a moved child back into place.
 */
#include "geometry/PRJMonitorPoint.h"
#include "project/operations/ObjectPlacement.h"
#include "project/operations/PartTypes.h"
#include "smartparts/electronics/GOComponent.h"
#include "support/ModelObjects.h"
#include "support/RecordedModel.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ObjectPlacementTest : public RecordedModel {
 protected:
  // Puts a bare TestBlock with the given type code below the parent without using the factory. The
  // parent owns it, so the reference lasts while it stays there.
  PRJTransfObj& add(uint32_t type, PRJComposite& parent) {
    return *parent.addChild(std::make_unique<TestBlock>("Carried", type));
  }
  ObjectPlacement placement{project};
};

TEST_F(ObjectPlacementTest, MovesToAPointOrBringsTheCornerThere) {
  PRJTransfObj& block = *create(TypeCode::solidCuboid, "Block");
  // Turned by 180 degrees about z, the block reaches from its origin towards negative x and y.
  // Origin and lowest corner are then different points, and the two kinds of move can be told
  // apart.
  block.applyTransform(Transform3D::makeRotation(3, 180));
  clearMarks();
  EXPECT_EQ(placement.moveObject(block, {1, 2, 3}, ObjectPlacement::Point::origin), 1);
  EXPECT_EQ(block.getGlobalOrigin(), (Vector3D{1, 2, 3}));
  EXPECT_EQ(marks(), "mg0");
  EXPECT_EQ(placement.moveObject(block, {1, 2, 3}, ObjectPlacement::Point::corner), 1);
  EXPECT_EQ(block.computeGlobalExtentBox().lowerCorner(), (Vector3D{1, 2, 3}));
  EXPECT_EQ(placement.resizeObject(block, {1, 1, 2}), 1);
  EXPECT_EQ(block.getGlobalExtentSize(), (Vector3D{1, 1, 2}));
  EXPECT_EQ(placement.resizeObject(block, {1, NAN, 2}), 0);

  PRJTransfObj& area = *create(TypeCode::regionRectangle, "Area");
  PRJTransfObj& probe = *create(TypeCode::monitorPoint, "Probe");
  clearMarks();
  placement.moveObject(area, {1, 0, 0}, ObjectPlacement::Point::origin);
  EXPECT_EQ(marks(), "m0");
  clearMarks();
  placement.moveObject(probe, {1, 0, 0}, ObjectPlacement::Point::origin);
  EXPECT_EQ(marks(), "mg");
}

TEST_F(ObjectPlacementTest, TurnsAboutALineOfEitherFrame) {
  PRJTransfObj& assembly = *create(TypeCode::assembly, "Case");
  PRJTransfObj& block = *create(TypeCode::solidCuboid, "Block", &assembly);
  assembly.applyTransform(Transform3D::makeTranslation({10, 0, 0}));
  placement.resizeObject(block, {1, 2, 3});
  clearMarks();
  EXPECT_EQ(placement.rotateObject(block.getSerial(), {{0, 0, 0}, 3, 90}, false), 1);
  // In the frame of the assembly the 1 by 2 box turns to x from -2 to 0 and y from 0 to 1. The
  // assembly adds 10 to x, which gives 8.
  EXPECT_EQ(block.getGlobalBox().lowerCorner(), (Vector3D{8, 0, 0}));
  EXPECT_EQ(placement.rotateObject(block.getSerial(), {{0, 0, 0}, 3, 90}, true), 1);
  // About the global z a point (x, y) goes to (-y, x), so x from 8 to 10 and y from 0 to 1 become
  // x from -1 to 0 and y from 8 to 10.
  EXPECT_EQ(block.getGlobalBox().lowerCorner(), (Vector3D{-1, 8, 0}));
  EXPECT_EQ(marks(), "mg0");
  EXPECT_THAT(observer.take(), ElementsAre("object changing Block", "object modified Block", "object changing Block",
                                           "object modified Block"));
  EXPECT_EQ(placement.rotateObject(block.getSerial(), {{0, 0, 0}, 0, 90}, true), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::noRotationAxis);
  EXPECT_EQ(placement.rotateObject(block.getSerial(), {{0, 0, 0}, 3, NAN}, true), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::missing);
}

TEST_F(ObjectPlacementTest, TurnsWhatIsCarriedAboutTheAxisOfItsCarrierAlone) {
  PRJComposite& board = *create(TypeCode::assembly, "Board")->asComposite();
  board.applyTransform(Transform3D::makeRotation(1, 90));  // its z is -y outside
  PRJTransfObj& component = add(TypeCode::component, board);
  clearMarks();
  const Transform3D before = component.getRelativeTransform();
  // Axis 3 would be right on the board itself, but the axis of a carried object is named as seen
  // from outside, whichever flag is given.
  for (const bool isGlobal : {false, true}) {
    EXPECT_EQ(placement.rotateObject(component.getSerial(), {{}, 3, 90}, isGlobal), 0);
    EXPECT_EQ(project.state.status, ProjectStatus::wrongRotationAxis);
  }
  EXPECT_EQ(marks(), "");
  EXPECT_THAT(observer.take(), IsEmpty());
  EXPECT_EQ(placement.rotateObject(component.getSerial(), {{}, 2, 90}, false), 1);
  // Axis 2 is the outer y, and the board's z points against it, so 90 degrees about it are -90
  // about the component's own z.
  EXPECT_EQ(component.getRelativeTransform(), before * Transform3D::makeRotation(3, -90));
  EXPECT_EQ(placement.rotateObject(component.getSerial(), {{}, 2, -90}, true), 1);
  EXPECT_EQ(component.getRelativeTransform(), before);
  // A mirrored board reverses the sense of a turn. Both flags must allow for that alike, or
  // turning back would not end at the start.
  board.mirror({1, 0, 0}, {});
  EXPECT_EQ(placement.rotateObject(component.getSerial(), {{}, 2, 90}, false), 1);
  EXPECT_EQ(placement.rotateObject(component.getSerial(), {{}, 2, -90}, true), 1);
  EXPECT_EQ(component.getRelativeTransform(), before);

  PartRecord part = findPartType(TypeCode::board)->makeRecord("", nullptr);
  ObjectRecord record = recordOf(TypeCode::board, "PCB");
  PRJComposite& carrier = *ObjectFactory(project).createObject({}, record, &part)->asComposite();
  PRJTransfObj& mounted = *carrier.addChild(std::make_unique<GOComponent>());
  for (const double degrees : {45., 30., 90.1}) {  // to a board it stays square
    EXPECT_EQ(placement.rotateObject(mounted.getSerial(), {{}, 3, degrees}, false), 0);
  }
  EXPECT_EQ(project.state.status, ProjectStatus::wrongRotationAxis);
  // Accepted, as it is a whole multiple of 90 degrees.
  EXPECT_EQ(placement.rotateObject(mounted.getSerial(), {{}, 3, -270}, false), 1);

  PRJComposite& host = *create(TypeCode::assembly, "Host")->asComposite();  // its axis is x
  EXPECT_EQ(placement.rotateObject(add(TypeCode::hole, host).getSerial(), {{}, 1, 90}, false), 1);
}

TEST_F(ObjectPlacementTest, BringsBackWhatItsParentPutsIntoPlace) {
  const auto make = [this](uint32_t type) {
    PartRecord part = findPartType(type)->makeRecord("", nullptr);
    ObjectRecord record = recordOf(type, "Part");
    return ObjectFactory(project).createObject({}, record, &part)->asComposite();
  };
  ComponentRecord chip;
  chip.discrete = 1;
  PRJTransfObj& component = *make(TypeCode::board)->addChild(std::make_unique<GOComponent>(chip));
  PRJTransfObj& wall = *make(TypeCode::enclosure)->userChildren().front();
  for (PRJTransfObj* const object : {&component, &wall}) {
    const Vector3D before = object->getGlobalOrigin();
    for (const auto point : {ObjectPlacement::Point::origin, ObjectPlacement::Point::corner}) {
      // Shifts the object by 0.5 along z, which the parent then undoes. Whether the call reports
      // success is left open.
      placement.moveObject(*object, before + Vector3D{0, 0, 0.5}, point);
      EXPECT_EQ(object->getGlobalOrigin(), before) << object->getName();
    }
  }
}

TEST_F(ObjectPlacementTest, StretchesTwoFacesOfTheBox) {
  PRJTransfObj& block = *create(TypeCode::solidCuboid, "Block");
  placement.resizeObject(block, {1, 1, 1});
  clearMarks();
  EXPECT_EQ(placement.stretchObject(block.getSerial(), {{0.25, 0, 2}, {1, 3}, {1, 3}}), 1);
  const ZYNDoubleBox box = block.getGlobalBox();
  // The lower x face goes in by 0.25 and the upper z face out by 2, while their opposite faces
  // stay. So x runs from 0.25 to 1 and z from 0 to 3.
  EXPECT_EQ(box.lowerCorner(), (Vector3D{0.25, 0, 0}));
  EXPECT_EQ(box.size(), (Vector3D{0.75, 1, 3}));
  EXPECT_EQ(marks(), "mg0");
}

TEST_F(ObjectPlacementTest, ShowsAnObjectAsTheHostWants) {
  PRJTransfObj& assembly = *create(TypeCode::assembly, "Case");
  clearMarks();
  // A hidden of 2 is stored as 1, so the later record with 1 brings no change of the display.
  const DisplayRecord shown{.hidden = 2, .visualizationState = 1, .transparency = 0.5, .lightweight = 1};
  EXPECT_EQ(placement.setObjectDisplay(assembly.getSerial(), shown), 1);
  EXPECT_EQ(assembly.state.hidden, 1u);
  EXPECT_TRUE(assembly.isLightweight());
  for (const auto change : {zyndata::Change::flag15, zyndata::Change::display, zyndata::Change::lightweight}) {
    EXPECT_TRUE(observer.changes.has(change));
  }
  EXPECT_EQ(marks(), "");
  DisplayRecord same = shown;
  same.hidden = 1;
  EXPECT_EQ(placement.setObjectDisplay(assembly.getSerial(), same), 1);
  EXPECT_FALSE(observer.changes.has(zyndata::Change::display));
  EXPECT_EQ(observer.take().size(), 2u);
}

}  // namespace
