// Much of a model follows from other values: boxes, the pieces of parts, the air of openings. Whatever was edited
// before, in whatever order, it is the same as in the project opened again, and looking at it changes nothing.
#include <gtest/gtest.h>

#include <map>
#include <ranges>
#include <sstream>

#include "AnyEdits.h"
#include "EveryObject.h"
#include "attributes/PRJMaterialP.h"
#include "host/stored/ProjectText.h"
#include "smartparts/GOBlockWithHoles.h"
#include "smartparts/GOEnclosure.h"
#include "smartparts/GOFixedFlow.h"
#include "smartparts/GORecircDev.h"
#include "smartparts/electronics/GOComponent.h"
#include "smartparts/electronics/GOPCB.h"
#include "smartparts/electronics/SmartAssembly.h"

namespace {

// Extends the editing helpers with content for the parts, the whole project as one text for
// comparing states, and a random step. Tests compare two such texts, or describe the objects one
// by one and match them by serial.
struct WhatFollows : AnyEdits {
  // Components on boards, openings in devices and holes in blocks and walls, each of which follows from that.
  void fillParts() {
    for (GOGenericObject* const part : listParts()) {
      // Smart assemblies are passed over, so the filling goes into the other parts.
      if (dynamic_cast<SmartAssembly*>(part)) continue;
      for (const GeometryType& type : geometryTypes()) {
        zyninterface::ConstructionRecords made;
        // A type without an interface type has no code to pass to createNodes, and one made from a
        // file would need that file.
        const bool canBeMade = type.interfaceType != zyncoreinterface::noInterfaceType && !type.makeFromFile;
        if (!canBeMade || !part->canContainType(type.typeCode)) continue;
        // Two of each kind, so a part also holds siblings of the same type.
        for (int i = 0; i < 2; ++i) geometry.createNodes(type.interfaceType, {nodeOf(*part)}, made, "");
      }
    }
  }
  std::string stored() { return zynscript::writeXML(writeProject({}, host.project)); }

  // Of the ten numbers drawn, two move an object into another one, one edits an attribute, two
  // undo, one redoes and the remaining four edit an object. The object is drawn before the choice,
  // so steps that don't use it take a random number for it too.
  void anyStep(int number) {
    const std::vector<PRJTransfObj*> objects = listObjects();
    PRJTransfObj& object = *objects[any(objects.size())];
    const auto nodes = attributes.getRootNodes();
    switch (any(10)) {
      case 0:
      case 1:
        return move(object, *objects[any(objects.size())]);
      case 2:
        return edit(attributes, nodes[any(nodes.size())]);
      case 3:
      case 4:
        return goBack(done, undone);
      case 5:
        // Redoing is undoing with the two stacks exchanged.
        return goBack(undone, done);
      default:
        // The step number in the name keeps names given at different steps apart.
        return edit(geometry, nodeOf(object), any(5) == 0 ? "Name " + std::to_string(number) : "");
    }
  }
};

// Puts seven boxes on one line, each got in another way, with "none " for an invalid one. An
// object without any box therefore gives seven times "none " and a line break, which the first
// test compares literally. The cache is new in each call, so nothing is carried over from an
// earlier look.
std::string boxesOf(PRJTransfObj& object) {
  std::ostringstream text;
  BoxCache cache;
  for (const ZYNDoubleBox& box :
       {object.getGlobalBox(), object.computeGlobalBoundingBox(), object.getCachedGlobalBox(cache),
        object.getGlobalBounds(), object.computeGlobalExtentBox(), object.getGlobalExtent(),
        object.getRelativeExtentBox()}) {
    box.valid ? text << box : text << "none ";
  }
  return text.str() + '\n';
}

// Writes name, boxes and attachments, then the names that flows and recirculation devices refer
// to, and calls itself for the pieces of a part. A difference deep inside a part thus shows up in
// the text of the part as well.
void describe(PRJTransfObj& object, std::ostream& text) {
  text << object.getName() << '\n' << boxesOf(object);
  for (const auto& [kind, face, entity] : object.attachments().getAll()) {
    const Interface::IProperty* const attribute = entity->asProperty();
    const bool isOwn = attribute && attribute->getTypeCode() == PRJProperty::ownedByPart;  // whose name says nothing
    text << kind.text() << ' ' << face.text() << ' ' << (isOwn ? "" : entity->getName()) << '\n';
  }
  if (auto* const flow = dynamic_cast<GOFixedFlow*>(&object)) text << flow->getFlow()->getAmbientIdentity().getName();
  if (auto* const device = dynamic_cast<GORecircDev*>(&object)) {
    const PRJRecircDevP& air = device->getRecircAttribute();
    text << air.getInflowAmbient().getName() << ' ' << air.getSecondaryFluid().getName() << '\n';
  }
  auto* const part = dynamic_cast<GOGenericObject*>(&object);
  if (!part) return;
  for (const auto& piece : part->children()) describe(*piece, text);
}

// What stands in others is asked before them.
std::map<ZYNSerial, std::string> describe(Project& project) {
  // Keyed by serial, since the same object has another address in the project opened again, while
  // its serial is stored with it.
  std::map<ZYNSerial, std::string> all;
  for (PRJTransfObj* const object : objectsOf(project) | std::views::reverse) {
    std::ostringstream text;
    describe(*object, text);
    all[object->getSerial()] = text.str();
  }
  return all;
}

TEST_F(WhatFollows, IsTheSameInTheProjectOpenedAgain) {
  makeOfEachType();
  fillParts();
  for (const AttributeClass& type : getAttributeClasses()) attributes.createAttribute(type.type, false);
  // Seeded after the model is filled, so the steps depend on the seed alone and not on what was
  // drawn before. With the flag at its default of 0 the seed is 1 and each run takes the same
  // steps.
  random.seed(1u + static_cast<unsigned>(GTEST_FLAG_GET(random_seed)));  // for other runs
  // Ends at the first failure, because later steps would build on a state already known to differ.
  for (int i = 0; i < 400 && !HasFailure(); ++i) {
    anyStep(i);
    // Most steps go unchecked, so several edits pile up before anything is asked for, and what
    // follows from them has to be right after all of them together.
    if (any(8) > 0) continue;
    // Storing and looking take turns at being first. If storing comes first, the comparison below
    // shows that looking changed nothing; if looking does, the stored text must already hold what
    // the look brought up to date.
    const bool looksFirst = any(2) == 0;
    std::string text = looksFirst ? "" : stored();
    const auto found = describe(host.project);
    if (looksFirst) text = stored();
    ASSERT_EQ(stored(), text) << "after step " << i;
    HeadlessHost again(zynscript::readXML(text));
    const auto expected = describe(again.project);
    for (PRJTransfObj* const object : objectsOf(host.project)) {
      const ZYNSerial serial = object->getSerial();
      // Looking up with at() throws if an object has been lost on the way through the text, which
      // fails the test too.
      EXPECT_EQ(found.at(serial), expected.at(serial)) << object->getTypeCode() << " after step " << i;
      auto* const part = dynamic_cast<GOGenericObject*>(object);
      // A part whose values cannot be built must have no box at all, rather than one left from its
      // last valid state. Rectangles are exempt from this.
      const bool isImpossible = part && !part->isValid() && !dynamic_cast<GORectangle*>(part);
      if (isImpossible) {
        EXPECT_EQ(boxesOf(*part), "none none none none none none none \n") << part->getName();
      }
    }
  }
}

TEST_F(WhatFollows, AndTheMaterialOfAnAssemblyIsNoneOfItsContent) {
  makeOfEachType();
  MaterialAttributeRecord record;
  PRJMaterialP& resin =
      *host.project.attributeLibrary.add(std::make_unique<PRJMaterialP>(initMaterialRecord(record, "Resin")));
  // Without the attachment the comparison below would pass and prove nothing.
  ASSERT_TRUE(root.attachAttribute(resin));
  const std::string text = stored();
  HeadlessHost again(zynscript::readXML(text));
  EXPECT_EQ(zynscript::writeXML(writeProject({}, again.project)), text);
}

TEST_F(WhatFollows, AndComponentsLieAsHighAsTheirBoardHasThemNow) {
  auto& board = *root.addChild(std::make_unique<GOPCB>());
  ComponentRecord component;
  component.discrete = 1;
  auto& one = *board.addChild(std::make_unique<GOComponent>(component));
  auto& other = *board.addChild(std::make_unique<GOComponent>(component));
  // Taken once and read after each change below, so the component has to keep this very piece
  // while it is brought up to date.
  const PRJTransfObj& piece = *one.children().front();
  PCBRecord record = board.getRecord();
  for (const uint32_t mode : {BoardMode::nonConducting, BoardMode::byPercentage}) {
    for (const float composition : {50.f, 200.f}) {  // the second one is impossible
      record.mode = mode;
      record.composition = composition;
      board.setFromRecord(record, nullptr, nullptr, nullptr);
      // Doubles in each of the four passes, to 2, 4, 8 and 16 times the first height. Only the
      // other component gets the new record, so the first one has to learn of the change through
      // the board.
      component.heightZ *= 2;
      other.setFromRecord(component, nullptr);
      // On a non-conducting board the pieces lie at the mean height of the components, otherwise
      // at the thickness of the board.
      const double height = mode == BoardMode::nonConducting ? board.getMeanComponentHeight(0) : record.thickness;
      const std::string text = stored();
      // The component is asked before its board, which must be enough to place the piece; asking
      // the board afterwards may not change the stored text.
      one.children();
      EXPECT_EQ(piece.getGlobalOrigin().z, height);
      EXPECT_EQ(one.getGlobalBox().lo[2], height);
      board.children();
      EXPECT_EQ(stored(), text);
    }
  }
}

TEST_F(WhatFollows, AndWallsStandWhereTheirEnclosureHasThemNow) {
  EnclosureRecord former, impossible;
  former.size = {2, 3, 4};
  impossible.wallThickness = 0;
  // One enclosure comes to the impossible record from a valid one of 2 by 3 by 4, the other starts
  // with it. Equal walls show that nothing of the former size is left behind.
  GOEnclosure changed(former), made(impossible);
  changed.setFromRecord(impossible);
  for (uint32_t i = 0; i < 6; ++i) {
    EXPECT_EQ(changed.getWall(i).getRelativeTransform(), made.getWall(i).getRelativeTransform()) << i;
  }
}

TEST_F(WhatFollows, AndAHoleComesBackFromEveryBlockAsItStood) {
  auto& assembly = *root.addChild(std::make_unique<SmartAssembly>());
  auto& block = *root.addChild(std::make_unique<GOBlockWithHoles>());
  for (const uint32_t level : {0, 2}) {
    HoleRecord record;
    record.holeModelLevel = level;
    PRJHole& hole = *assembly.addChild(std::make_unique<PRJHole>(record));
    hole.rotateAboutAxis('x', 90);
    hole.translateLocal({0.1, 0.2, 0.3});
    // A quarter turn about x exchanges the extents along y and z. The tolerance is for the
    // rounding in the rotation.
    EXPECT_NEAR(hole.getBoxInParent().size().z, 0.1, 1e-12);
    for (const int axis : {1, 2, 3}) {
      block.setCollapse(1, axis);
      // Stored after the collapse, which is thus no part of what is taken back.
      const std::string before = stored();
      move(hole, block);
      // Makes sure that the move did change something, or else undoing it would prove nothing.
      EXPECT_NE(stored(), before);
      goBack(done, undone);
      EXPECT_EQ(stored(), before) << axis;
    }
  }
}

}  // namespace
