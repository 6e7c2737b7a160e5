// Programs around the library read an object or an attribute as plain records, and change it by sending them back.
#include <gtest/gtest.h>

#include "EveryObject.h"
#include "attributes/PRJMaterialP.h"
#include "host/HeadlessHost.h"
#include "host/stored/ProjectText.h"
#include "project/operations/ObjectFactory.h"
#include "project/operations/ObjectRecords.h"

namespace {

// Objects of all types in an assembly.
class RecordsSentBack : public testing::Test {
 protected:
  // Keeps what was read of one object together with the object itself, so that a test can alter a
  // copy and send it back later.
  struct Sent {
    PRJTransfObj* object = nullptr;
    ObjectRecord record;
    PartRecord part;
    bool hasPart;
  };

  // The surrounding assembly is kept out of the list of objects, because the tests move it to
  // change the coordinates in which the others stand.
  void SetUp() override {
    ObjectRecord record;
    initGeometryRecord(record, TypeCode::assembly, "Around");
    around = host.project.geometricModel.getRootAssembly()->addChild(std::make_unique<PRJAssembly>(record));
    makeEveryObject(host.project, *around, [this](PRJTransfObj& object) {
      ObjectFactory(host.project).furnish(object, *object.getParent());
      objects.push_back(&object);
    });
    // The tests loop over this list, so an empty or short one would let them pass with little
    // compared.
    EXPECT_GT(objects.size(), 40u);
  }

  std::vector<Sent> read() {
    std::vector<Sent> all;
    for (PRJTransfObj* const object : objects) {
      Sent sent{object, {}, {}, false};
      records.fillGeometryRecord(sent.record, *object);
      sent.hasPart = records.getSmartPartRecord(sent.part, *object);
      all.push_back(sent);
    }
    return all;
  }
  // Objects are addressed by serial, as a caller without pointers would do it. The part record
  // follows the geometry record, and is left out where reading gave none.
  void sendBack(const std::vector<Sent>& all) {
    for (const Sent& sent : all) {
      const ZYNSerial serial = sent.object->getSerial();
      EXPECT_EQ(records.updateObjectBySerial(serial, sent.record), 1) << sent.object->getName();
      if (sent.hasPart) records.setSmartPartRecordBySerial(serial, sent.part);
    }
  }
  // Comparing the whole project as text also notices changes outside the fields of the records.
  std::string stored() { return zynscript::writeXML(writeProject({}, host.project)); }

  HeadlessHost host;
  // Must stay below the host, since members are built in the order of their declaration and this
  // one takes the host's project.
  ObjectRecords records{host.project};
  PRJTransfObj* around = nullptr;
  std::vector<PRJTransfObj*> objects;
};

// The turn by 37 degrees about a slanted axis leaves edges parallel to no axis, and the mirror
// changes handedness, which no rotation can imitate.
const Transform3D placesAround[] = {{},
                                    Transform3D::makeRotation(3, 90) * Transform3D::makeTranslation({0.1, 0.2, 0.3}),
                                    Transform3D::makeRotation({1, 2, 3}, {0.1, 0.3, 0.2}, 37),
                                    Transform3D::makeMirror({1, 0, 0}, {0.1, 0.3, 0.2})};
// The first entry changes nothing, so objects are also compared just after the assembly moved.
void (*const changes[])(PRJTransfObj& object) = {
    [](PRJTransfObj&) {}, [](PRJTransfObj& object) { object.resizeTo(object.getRelativeExtentSize() * 1.3); },
    [](PRJTransfObj& object) { object.rotateAboutAxis('z', 90); },
    [](PRJTransfObj& object) {
      object.rotateAboutLine({1, 2, 3}, {0.1, 0, 0}, 30);
    },
    [](PRJTransfObj& object) {
      object.mirror({1, 0, 0}, {0.1, 0, 0});
    }};

TEST_F(RecordsSentBack, LeaveObjectsAsTheyAreToTheLastBit) {
  for (const bool isGlobal : {false, true}) {
    host.project.setGlobalCoordinates(isGlobal);
    for (const Transform3D& place : placesAround) {
      around->setRelativeTransform(place);
      for (const auto& change : changes) {
        // Changes pile up, as nothing is reset between rounds: two modes, four places and five
        // changes make 40 round trips on ever more distorted objects.
        std::ranges::for_each(objects, [&](PRJTransfObj* object) { change(*object); });
        const std::string before = stored();
        sendBack(read());
        EXPECT_EQ(stored(), before);
      }
    }
  }
}

TEST_F(RecordsSentBack, BringBackTheSizeAndThePlaceWithWhichTheyWereRead) {
  for (const bool isGlobal : {false, true}) {
    host.project.setGlobalCoordinates(isGlobal);
    for (const Transform3D& place : placesAround) {
      around->setRelativeTransform(place);
      const std::string before = stored();
      const std::vector<Sent> all = read();
      // Taken by value, so that the records in the list keep what was read. A size read as 0.1 is
      // sent as 0.17.
      for (Sent sent : all) {
        sent.record.origin += {0.1, -0.2, 0.3};
        sent.record.size = sent.record.size * 1.7;
        EXPECT_EQ(records.updateObjectBySerial(sent.object->getSerial(), sent.record), 1);
      }
      // Reads in the same coordinates as the project setting of this round, which makes the new
      // records comparable with the kept ones.
      const auto expectPlaces = [&] {
        for (const Sent& sent : all) {
          const ObjectRecord now = sent.object->getObjectRecord(isGlobal);
          for (int i = 0; i < 3; ++i) {
            EXPECT_NEAR(now.origin[i], sent.record.origin[i], 1e-9) << sent.object->getName();
            EXPECT_NEAR(now.size[i], sent.record.size[i], 1e-6) << sent.object->getName();
          }
        }
      };
      for (const Sent& sent : all) {  // without their parts
        EXPECT_EQ(records.updateObjectBySerial(sent.object->getSerial(), sent.record), 1);
      }
      // In global coordinates the check waits until the part records have been sent as well.
      if (!isGlobal) expectPlaces();
      sendBack(all);
      expectPlaces();
      if (!isGlobal) {
        // An equal text is asked for in relative coordinates; in global ones the tolerances above
        // have to do.
        EXPECT_EQ(stored(), before);
      }
    }
  }
}

TEST_F(RecordsSentBack, LeaveObjectsTheMaterialOfTheAssemblyAroundThem) {
  around->attachAttribute(
      *host.project.attributeLibrary.add(std::make_unique<PRJMaterialP>(MaterialAttributeRecord())));
  // With no material of their own, the objects have just the one of the assembly around them. If
  // sending back attached that to an object, the stored text would differ.
  for (PRJTransfObj* const object : objects) object->detachAttribute(AttributeType::material);
  const std::string before = stored();
  sendBack(read());
  EXPECT_EQ(stored(), before);
}

}  // namespace
